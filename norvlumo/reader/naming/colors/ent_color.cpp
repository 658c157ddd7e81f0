/*
 * Reads colours and transparencies either from the feature of a scope or from the element which
 * that feature lists for one cell. For a cell, the GUID tag leads to a node, and the node's flag
 * bytes form the key under which CollectLabels has filed the elements; this map is made once for
 * each feature. Each read starts from a default, which comes back if the scope, the element or the
 * property is not there.
 */
#include "norvlumo/reader/naming/colors/ent_color.h"

#include "norvlumo/reader/brep/entity_graphics.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/spec/spec_object.h"

namespace {

// Null for a kind that does not exist.
const char* PropertyOf(VisualKind kind) {
  // The kind is used as the index, so the order here has to follow the values of VisualKind.
  constexpr std::array kProperties{"VPPoint", "VPLine", "VPMesh"};
  return norvlumo::ElementOr(kProperties, static_cast<std::int32_t>(kind), nullptr);
}

}  // namespace

KvRgb norvlumo::ReadPropertyColor(KvRgb color, const CKvSpecObject* object, const char* property) {
  CKvSpecProperty::ReadColor(CKvSpecObject::FindProperty(object, property), color);
  return color;
}

std::int32_t norvlumo::ReadPropertyTransparency(std::int32_t transparency, const CKvSpecObject* object,
                                                const char* property) {
  const CKvSpecProperty* record = CKvSpecObject::FindProperty(object, property);
  std::int32_t read = transparency;
  // A result of 0 or less counts as nothing read, and the default is returned even if read has
  // been written to.
  return CKvSpecProperty::GetTransparency(record, read) > 0 ? read : transparency;
}

const CKvSpecObject* CKvEntColor::FindFeature(std::int32_t scopeTag) const {
  const CKvMfBrpScope* scope = block_.FindScope(scopeTag);
  return scope == nullptr ? nullptr : scope->GetFeature();
}

// Of several with one location the first. The list counts up to a gap, or to a label without its support.
CKvEntColor::ElementsByLocation CKvEntColor::CollectLabels(const CKvSpecObject* feature) {
  ElementsByLocation elements;
  for (const CKvSpecObject* element : CKvSpecObject::GetReferencedObjects(feature, "_FtrList")) {
    if (element == nullptr) break;
    const CKvSpecObject* label = CKvSpecObject::GetReferencedObject(element, "Label", 0);
    // An element without a label, or with an empty list of supports, is passed over and the list
    // goes on. The breaks in this loop end the whole list, so elements after them are not found.
    if (label == nullptr) continue;
    if (CKvSpecObject::FindAttribute(label, "_Support") == nullptr) break;
    const auto supports = CKvSpecObject::GetReferencedObjects(label, "_Support");
    if (supports.empty()) continue;
    if (supports.front() == nullptr || CKvSpecObject::GetIntListCount(supports.front()) > 0) break;
    const CKvSpecObject::Details* details = supports.front()->GetDetails();
    // Only the first support gives the location. One without details is filed under an empty
    // location. As emplace does not overwrite, an earlier element keeps its place.
    elements.emplace(details == nullptr ? std::vector<std::int32_t>() : details->locationInts, element);
  }
  return elements;
}

const CKvSpecObject* CKvEntColor::FindLabelledElement(std::int32_t scopeTag, std::int32_t cellTag) {
  const CKvSpecObject* feature = FindFeature(scopeTag);
  if (feature == nullptr || cellTag == 0) return nullptr;
  const auto& labels = norvlumo::MadeOnce(labels_, feature, [&] { return CollectLabels(feature); });

  // A feature has been found for this tag, so the scope exists and needs no second test.
  const CKvMfBrpNode* node = block_.FindScope(scopeTag)->FindFirstNodeByGuidTag(cellTag);
  const auto flags = node == nullptr ? std::span<const std::uint8_t>() : node->GetFlagBytes();
  // The bytes are widened to match the integers of a location: flag bytes 1, 0, 3 find the element
  // filed under {1, 0, 3}. Without a node the key is empty.
  const auto found = labels.find(std::vector<std::int32_t>(flags.begin(), flags.end()));
  return found == labels.end() ? nullptr : found->second;
}

KvRgb CKvEntColor::GetColor(std::int32_t scopeTag, std::int32_t cellTag) {
  return norvlumo::ReadPropertyColor(norvlumo::kMissingColor, FindLabelledElement(scopeTag, cellTag),
                                     "VPMesh");
}

std::int32_t CKvEntColor::GetTransparency(std::int32_t scopeTag, std::int32_t cellTag) {
  return norvlumo::ReadPropertyTransparency(-1, FindLabelledElement(scopeTag, cellTag), "VPMesh");
}

KvRgb CKvEntColor::GetFeatureColor(std::int32_t scopeTag, VisualKind kind) const {
  // Lines are white whatever the part shows. For other kinds the preset depends on whether the
  // part uses its CGR geometry.
  const KvRgb preset = kind == VisualKind::kLine      ? KvRgb{255, 255, 255}
                       : part_.ShouldUseCgrGeometry() ? norvlumo::kMissingColor
                                                      : norvlumo::kPresetSurfaceColor;
  return norvlumo::ReadPropertyColor(preset, FindFeature(scopeTag), PropertyOf(kind));
}

std::int32_t CKvEntColor::GetFeatureTransparency(std::int32_t scopeTag, VisualKind kind) const {
  // Unlike the colour, the preset does not depend on the kind: -1 with CGR geometry, else 0.
  return norvlumo::ReadPropertyTransparency(part_.ShouldUseCgrGeometry() ? -1 : 0, FindFeature(scopeTag),
                                            PropertyOf(kind));
}

KvRgb CKvEntColor::GetMeshColor(std::int32_t scopeTag) const {
  return norvlumo::ReadPropertyColor(norvlumo::kMissingColor, FindFeature(scopeTag), "VPMesh");
}
