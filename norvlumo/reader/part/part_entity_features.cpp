#include "norvlumo/reader/part/part_entity_features.h"

#include "norvlumo/platform/lock.h"
#include "norvlumo/reader/core/base/object_collection.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "norvlumo/reader/materials/material_feature.h"
#include "norvlumo/reader/naming/persistent_id.h"
#include "norvlumo/reader/part/mass_property.h"
#include "norvlumo/reader/part/part_inside.h"

namespace norvlumo {
namespace {

class PartEntityFeatures final : public EntityFeatures {
public:
  explicit PartEntityFeatures(CKvPartInside& part) : part_(part), model_(part.Features()) {}

  Name GetFeatureDisplayName(std::int32_t feature, std::int32_t mode, bool isFeatureName,
                             std::int32_t kind) override {
    return model_.GetFeatureDisplayName(feature, mode, isFeatureName, kind);
  }
  Name GetFeaturePathName(std::int32_t feature) override {
    return model_.GetFeaturePathName(feature, CKvPartFeatureModel::kAnyResult, true);
  }
  Name GetOwningBodyName(std::int32_t feature) override { return model_.GetOwningBodyName(feature); }
  std::vector<FeatureLevel> GetFeatureAncestors(std::int32_t feature) override {
    return model_.GetFeatureAncestors(feature);
  }

  // The tables are in the order of GraphicOwner.
  std::int32_t GetColor(GraphicOwner owner, std::int32_t feature, KvRgb& color) override {
    constexpr std::array kQueries{&CKvPart::GetFeatureColor, &CKvPart::GetBodyColor, &CKvPart::GetEntityColor,
                                  &CKvPart::GetFeaturePropertyColor};
    return (part_.*kQueries[static_cast<std::size_t>(owner)])(feature, color);
  }
  std::int32_t GetTransparency(GraphicOwner owner, std::int32_t feature,
                               std::int32_t& transparency) override {
    constexpr std::array kQueries{&CKvPart::GetFeatureListTransparency, &CKvPart::GetBodyTransparency,
                                  &CKvPart::GetEntityTransparency, &CKvPart::GetFeaturePropertyTransparency};
    return (part_.*kQueries[static_cast<std::size_t>(owner)])(feature, transparency);
  }
  std::int32_t GetFeatureLineValue(LineValue which, bool isEdge, std::int32_t kind, std::int32_t feature,
                                   std::int32_t& value) override {
    return which == LineValue::kType ? part_.GetFeatureLineType(isEdge, kind, feature, value)
                                     : part_.GetFeatureLineThickness(isEdge, kind, feature, value);
  }
  std::int32_t GetSolidGroupLineValue(LineValue which, bool isEdge, std::int32_t feature,
                                      std::int32_t& value) override {
    return which == LineValue::kType ? part_.GetEntityLineType(isEdge, feature, value)
                                     : part_.GetEntityLineThickness(isEdge, feature, value);
  }
  std::int32_t GetFeatureLayer(std::int32_t feature) override { return part_.GetFeatureLayer(feature); }
  std::int32_t GetFeatureGlobalLayer(std::int32_t feature) override {
    return part_.GetFeatureGlobalLayer(feature);
  }
  std::int32_t GetSolidGroupLayer(std::int32_t feature) override { return part_.GetBodyLayer(feature); }
  void FindColorOfFeature(std::int32_t feature, const char* property, KvRgb& color) override {
    model_.FindColorOfFeature(feature, property, color);
  }
  DefaultColors GetDefaultColors() override {
    const auto rgb = [](const DefaultDisplay::Color& color) { return KvRgb{color[0], color[1], color[2]}; };
    const DefaultDisplay& display = model_.GetNaming().GetDefaultDisplay();
    const DefaultDisplay::Surfaces& surfaces = display.surfaces.front();
    const DefaultDisplay::Surfaces& solids = display.surfaces.back();
    return {rgb(display.pointColor), rgb(display.lineColor),    rgb(surfaces.color),
            rgb(solids.color),       rgb(surfaces.secondColor), rgb(solids.secondColor)};
  }

  std::int32_t IsFeatureVisible(CKvSpecObject* feature) override {
    const std::lock_guard lock(lock_);
    return model_.IsFeatureVisible(feature);
  }
  std::int32_t IsFeatureActive(CKvSpecObject* feature) override { return model_.IsFeatureActive(feature); }
  bool IsFeatureUsedUp(CKvSpecObject* feature) override {
    const std::lock_guard lock(lock_);
    return model_.States().FindUser(feature, true) != nullptr;
  }
  std::int32_t GetFeatureListIndex(CKvSpecObject* body, CKvSpecObject* feature) override {
    const std::lock_guard lock(lock_);
    return model_.GetFeatureListIndex(body, feature);
  }
  std::string GetLastSaveVersion() override {
    const std::lock_guard lock(lock_);
    if (!lastSave_) lastSave_ = ReadVersionProperty(part_.GetRecord()).value_or(LastSaveVersion());
    return lastSave_->version.value_or("");
  }
  std::int32_t GetTagShownState(std::int32_t tag) override {
    const std::lock_guard lock(lock_);
    return model_.CheckTagLists() && model_.GetTagShownState(tag);
  }

  std::int32_t FindFeatureIdOfTag(std::int32_t tag) override { return model_.FindFeatureIdOfTag(tag); }
  std::int32_t IsStandaloneResult(std::int32_t tag, std::int32_t mode) override {
    return model_.IsStandaloneResult(tag, mode);
  }
  bool IsSketchCell(std::int32_t tag) override { return model_.IsSketchCell(tag); }
  std::int32_t IsUsedSketchCell(std::int32_t tag) override { return model_.IsUsedSketchCell(tag); }
  std::unique_ptr<CKvPersistentID> BuildPersistentId(std::int32_t tag) override {
    auto parts = model_.BuildPersistentId(tag);
    return parts ? std::make_unique<CKvPersistentID>(*std::move(parts)) : nullptr;
  }
  bool CollectListParameters(std::span<const CKvSpecVal* const> lists,
                             std::unique_ptr<CKvObjectCollection>& parameters) override {
    parameters = part_.CollectListParameters(lists);
    return true;
  }

  std::int32_t GetMaterialOfBody(std::int32_t tag) override { return model_.GetMaterialOfBody(tag); }
  void MakeMaterial(std::int32_t id, std::unique_ptr<CKvMaterialFeature>& material) override {
    const CKvSpecBlock* block = part_.Block(ContainerSlot::kMaterial);
    material = id == 0 ? nullptr : std::make_unique<CKvMaterialFeature>(&part_, id, block, false);
  }
  std::int32_t CountMeasuresOfTag(std::int32_t tag) override {
    return static_cast<std::int32_t>(model_.GetMeasuresOfTag(tag).size());
  }
  void MakeMassProperty(std::int32_t index, std::int32_t tag,
                        std::unique_ptr<CKvMassProperty>& property) override {
    const auto measures = model_.GetMeasuresOfTag(tag);
    const std::int32_t* id = ElementAt(measures, index);
    property = id == nullptr ? nullptr : std::make_unique<CKvMassProperty>(*id, part_.GetContainers());
  }

private:
  CKvPartInside& part_;
  CKvPartFeatureModel& model_;
  std::optional<LastSaveVersion> lastSave_;
  platform::Lock lock_;  // held by what groups ask to know whether they are shown
};

}  // namespace

std::unique_ptr<EntityFeatures> NewEntityFeatures(CKvPartInside& part) {
  return std::make_unique<PartEntityFeatures>(part);
}

}  // namespace norvlumo

// A document without features has neither.
void EntityFeatures::MakeMaterial(std::int32_t, std::unique_ptr<CKvMaterialFeature>& material) {
  material.reset();
}
void EntityFeatures::MakeMassProperty(std::int32_t, std::int32_t,
                                      std::unique_ptr<CKvMassProperty>& property) {
  property.reset();
}
