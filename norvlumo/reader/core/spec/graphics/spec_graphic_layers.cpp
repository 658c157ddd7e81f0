// The layer of a feature: in its own "VPGlobal" record, or in that of a body or set above it.
#include "norvlumo/reader/core/spec/feature_types.h"
#include "norvlumo/reader/core/spec/graphics/spec_graphics.h"

using namespace spec_graphics;

namespace {

// A record of three bytes fails, one of four passes. As a search test this moves on to the next
// "VPGlobal"; GetFirstGlobalLayer applies it to the first one only.
bool HasWholeLayerRecord(const Property* record) {
  return Property::HasLayer(record) && CKvByteBuffer::GetSize(Property::GetBytes(record)) >= 4;
}

// Of the part container. A block that stands alone is its own.
norvlumo::SpecVersion PartVersionOf(const Object* object) {
  const Block* part = PartBlockOf(object);
  if (part == nullptr) part = Object::GetBlock(object);
  return part == nullptr ? norvlumo::SpecVersion{} : part->GetSpecVersion();
}

// The object itself or the ancestor that stands directly below the root. Null in a circle.
const Object* TopLevelOf(const Object* object) {
  return FindUpwards(object,
                     [](const Object* at) { return Object::GetFather(Object::GetFather(at)) == nullptr; });
}

// Whose layer an object within that body or set has.
const Object* FindLayerOwner(const Object* object, const Object* tool) {
  constexpr norvlumo::SpecVersion kFirstVersionOfHybridLayers = norvlumo::kSpecR15;

  // For an open body neither the object's type nor the release matters.
  if (HasIndexOf(tool, spec_type::kOpenBody)) return TopLevelOf(tool);
  const std::int32_t type = Object::GetTypeIndex(object);
  // Types from kGsmScaling to kGsmTranslate, both included, do not count as shapes here and take
  // the way of the solid body below.
  const bool isShape = Object::GetCatalogIndex(object) == norvlumo::catalogs::kHybridShape &&
                       (type < spec_type::kGsmScaling.index || type > spec_type::kGsmTranslate.index);
  if (isShape && HasIndexOf(tool, spec_type::kHybridBody) &&
      PartVersionOf(object) >= kFirstVersionOfHybridLayers) {
    // A hybrid body directly in the part owns the layer itself; a deeper one leaves it to its
    // ancestor below the root.
    return HasIndexOf(Object::GetFather(tool), spec_type::kMechanicalPart) ? tool : TopLevelOf(tool);
  }
  const Object* body = ShowingBody(tool);
  return Object::GetTypeIndex(Object::GetFather(body)) == 0 ? body : TopLevelOf(body);
}

}  // namespace

// Sets no preset, so a caller that must notice a missing layer has to put a value such as -1 there
// first.
void CKvSpecObject::GetLayer(const CKvSpecObject* object, std::int32_t& layer) {
  Property::ReadLayer(FindRecord(object, {"VPGlobal"}, Property::HasLayer), layer);
}

void CKvSpecObject::GetLayerChecked(const CKvSpecObject* object, std::int32_t& layer) {
  Property::ReadLayer(FindRecord(object, {"VPGlobal"}, HasWholeLayerRecord), layer);
}

// If the first "VPGlobal" is too short or has no layer, later ones are not tried and layer is not
// touched.
void CKvSpecObject::GetFirstGlobalLayer(const CKvSpecObject* object, std::int32_t& layer) {
  const Property* record = FindRecord(object, {"VPGlobal"});
  if (HasWholeLayerRecord(record)) Property::ReadLayer(record, layer);
}

void CKvSpecObject::FindLayer(const CKvSpecObject* object, std::int32_t& layer) {
  // A null object leaves layer as it was, while any other resets it to -1 before the search.
  if (object == nullptr) return;
  layer = -1;
  Property::ReadLayer(FindRecord(object, {"VPGlobal"}, Property::HasLayer), layer);
}

void CKvSpecObject::GetBodyLayer(const CKvSpecObject* object, std::int32_t& layer) {
  constexpr norvlumo::SpecVersion kFirstVersionOfFeatureLayers = norvlumo::kSpecR18;

  layer = -1;
  const Object* tool = FindUpwards(GetFather(object), IsTool);
  // Outside all bodies and sets, and in drawings, the answer is -1.
  if (tool == nullptr || IsInDrawing(object)) return;
  if (IsOpenBody(tool)) {
    // In an open body the feature keeps its own layer, looked up by its id in the block.
    GetLayerChecked(Block::FindFeature(GetBlock(object), GetId(object)), layer);
  } else if (IsOfType(tool, spec_type::kHybridBody) &&
             PartVersionOf(object) >= kFirstVersionOfFeatureLayers) {
    // From that release on, the first listed feature of the part design catalog speaks for the
    // hybrid body. Without one the layer stays -1.
    const auto features = GetReferencedObjects(tool, "_FtrList");
    const auto solid = std::ranges::find(features, norvlumo::catalogs::kPartDesign, GetCatalogIndex);
    if (solid != features.end()) GetLayer(*solid, layer);
  } else {
    GetLayer(ShowingBody(tool), layer);
  }
}

// The result is true while the layer is still open, so it is the reverse of found, except for an
// object without a father, where both are false. In a drawing it is true and found is false.
bool CKvSpecObject::GetInheritedLayer(const CKvSpecObject* object, std::int32_t& layer, bool& found) {
  found = false;
  if (GetFather(object) == nullptr) return false;
  if (IsInDrawing(object)) return true;
  const Object* tool = FindUpwards(GetFather(object), [](const Object* at) {
    return HasBodyIndex(at) || HasIndexOf(at, spec_type::kOpenBody);
  });
  const Object* owner = tool == nullptr ? nullptr : FindLayerOwner(object, tool);
  GetLayer(owner, layer);
  // Tells that there is an owner, not that the owner has a layer.
  found = owner != nullptr;
  return !found;
}
