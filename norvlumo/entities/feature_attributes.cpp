// Attributes of entities with a feature. They change the entity's feature, which is written when the part is
// closed, and the record of how the entity looks in the part's tessellation.
//
// An attribute can be set once. Colour, transparency, lines and visibility count as set as soon as their
// value was accepted, even when there is no feature to change: a handle whose entity was never created.
#include <utility>

#include "norvlumo/annotations/part_annotations.h"
#include "norvlumo/api/codes.h"
#include "norvlumo/entities/feature_entity.h"
#include "norvlumo/journal/attribute_entries.h"
#include "norvlumo/session/display_ranges.h"

namespace norvlumo {
template <typename Value>
void FeatureEntity::Journal(const EntityAttribute& attribute, const Value& value) const {
  const char* className = kind_->cloudJournalClass != nullptr ? kind_->cloudJournalClass : kind_->handleClass;
  JournalAttribute(Part(), className, attribute, static_cast<int>(geometryId_), value);
}

BodyGraphicRecord* FeatureEntity::GraphicRecord(int feature) const {
  auto& records = Part().graphicRecords;
  const auto found = records.find(feature);
  return found == records.end() ? nullptr : &found->second;
}

int FeatureEntity::ChangeStyle(std::string_view name, const GraphicStyle& change) {
  SpecEntry* entry = Entry();
  if (entry == nullptr) return -1;
  ChangeGraphicStyle(*entry, name, change);
  Merge(style_, change);
  if (BodyGraphicRecord* record = GraphicRecord(static_cast<int>(specId_))) record->style = style_;
  return 0;
}

int FeatureEntity::SetColor(const KvWColor& color) {
  if (!IsColor(color)) return codes::kBadColor;
  if (std::exchange(colorSet_, true)) return codes::kColorSetBefore;
  const int result = ChangeStyle(kind_->colorName, {.color = color});
  if (result == 0) Journal(kColorAttribute, color);
  return result;
}

int FeatureEntity::SetTransparency(int transparency) {
  if (!IsTransparency(transparency)) return codes::kBadTransparency;
  if (std::exchange(transparencySet_, true)) return codes::kTransparencySetBefore;
  const int result = ChangeStyle(kind_->colorName, {.opacity = 255 - transparency});
  if (result == 0)
    Journal(kind_->cloudJournalClass != nullptr ? kCloudTransparencyAttribute : kTransparencyAttribute,
            transparency);
  return result;
}

int FeatureEntity::SetCurveLineType(int lineType) {
  if (!IsLineType(lineType) || std::exchange(lineTypeSet_, true)) return codes::kBadLineType;
  const int result = ChangeStyle(kind_->lineStyleName, {.lineType = lineType});
  if (result == 0) Journal(kLineTypeAttribute, lineType);
  return result;
}

int FeatureEntity::SetCurveLineThickness(int thickness) {
  if (!IsLineThickness(thickness) || std::exchange(lineThicknessSet_, true)) return codes::kBadLineThickness;
  const int result = ChangeStyle(kind_->lineStyleName, {.lineThickness = thickness});
  if (result == 0) Journal(kLineThicknessAttribute, thickness);
  return result;
}

int FeatureEntity::SetLayer(int layer, const char* name) {
  if (Entry() == nullptr || !IsLayer(layer)) return -1;
  if (std::exchange(layerSet_, true)) return codes::kLayerSetBefore;
  norvlumo::SetLayer(Part().specStreams.main.At(Bearer()), layer);
  Part().AddLayer(layer, name);
  if (kind_->showsLayer) layer_ = layer;
  for (const int feature : {Bearer(), static_cast<int>(specId_)}) {
    if (BodyGraphicRecord* record = GraphicRecord(feature)) record->layer = layer_;
  }
  Journal(kLayerAttribute, layer);
  return 0;
}

int FeatureEntity::SetVisibility(KvWVisibility visibility) {
  if (!IsInRange(visibility, KvW_HIDE, KvW_SHOW)) return codes::kBadVisibility;
  if (std::exchange(visibilitySet_, true)) return codes::kVisibilitySetBefore;
  if (visibility == KvW_HIDE) {
    shown_ = false;
    SpecEntry* entry = Entry();
    if (entry == nullptr) return -1;
    HideFeature(*entry);
    Journal(kVisibilityAttribute, kHiddenValue);
  }
  if (BodyGraphicRecord* record = GraphicRecord(static_cast<int>(specId_)))
    record->shown = visibility == KvW_SHOW;
  return 0;
}

int FeatureEntity::AddToSelectionSet(int set) {
  CCatV5Part& part = Part();
  if (!IsInRange(set, 1, part.GetSelectionSetCount())) return codes::kSelectionRefused;
  if (Entry() == nullptr) return -1;
  const int feature = static_cast<int>(specId_);
  if (!part.selectedFeatures.emplace(feature, set).second) return codes::kSelectionRefused;
  part.AddSelectionSetMember(set, {.featureId = feature});
  Journal(kSelectionSetAttribute, set);
  return 0;
}

int FeatureEntity::SetPublication(const char* name) {
  if (Entry() == nullptr) return -1;
  const std::string stored = DuplicateTextBlankControls(name);
  const int result = Part().Publish({.featureId = static_cast<int>(specId_), .name = stored});
  if (result == 0) Journal(kPublicationAttribute, stored);
  return result;
}

int FeatureEntity::SetParameter(const KvWParameter& parameter) {
  if (Entry() == nullptr) return -1;
  return Part().AddEntityParameters(parameter, static_cast<int>(specId_));
}

int FeatureEntity::SetAnnotation(AnnotationPointer annotation) {
  if (Entry() == nullptr) return -1;
  return AnnotateEntity(Part(), annotation, {type_, static_cast<int>(specId_), Anchors()},
                        static_cast<int>(geometryId_));
}

}  // namespace norvlumo
