#include "norvlumo/reader/topology/kv_axis.h"

#include "norvlumo/reader/brep/entity_graphics.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "norvlumo/reader/brep/shown_elements.h"
#include "norvlumo/reader/core/spec/spec_block.h"

using namespace norvlumo;

namespace {

std::int32_t TakeAxisVector(const std::optional<Coordinates>& stored, Coordinates& vector) {
  if (stored) vector = *stored;
  return stored.has_value();
}

}  // namespace

std::int32_t CKvAxis::GetOrigin(Coordinates& origin) const {
  return TakeAxisVector(GetAxisSystemOrigin(GetId(), Table()), origin);
}
std::int32_t CKvAxis::GetXDirection(Coordinates& direction) const {
  return TakeAxisVector(GetAxisSystemDirection1(GetId(), Table()), direction);
}
std::int32_t CKvAxis::GetYDirection(Coordinates& direction) const {
  return TakeAxisVector(GetAxisSystemDirection2(GetId(), Table()), direction);
}
std::int32_t CKvAxis::GetZDirection(Coordinates& direction) const {
  return TakeAxisVector(GetAxisSystemDirection3(GetId(), Table()), direction);
}

std::int32_t CKvAxis::GetAxisTag() const { return GetEntityChildTagOfType500(GetId(), Table()); }

std::int32_t CKvAxis::GetAxisFeatureId() const {
  const std::int32_t tag = GetAxisTag();
  return tag == -1 ? -1 : Document().GetCellNaming().FindCreatingFeatureId(tag);
}

std::int32_t CKvAxis::GetFeatureId(std::int32_t& id) const {
  const CKvSpecObject* feature =
      CKvSpecBlock::FindFeature(Document().GetPartBlock(), static_cast<std::uint32_t>(GetAxisFeatureId()));
  id = feature != nullptr ? CKvSpecObject::GetSignedId(feature) : 0;
  return feature != nullptr;
}

std::int32_t CKvAxis::IsShown() const {
  const std::int32_t tag = GetAxisTag();
  return tag != -1 && tag != 0 && IsTagInShownLists(tag, Document());
}

std::int32_t CKvAxis::GetColor(KvRgb& color, bool& isSet) const {
  isSet = false;
  color = kMissingColor;
  if (!AreGraphicsLoaded() || GetAxisTag() == -1) return 0;
  const std::int32_t feature = GetAxisFeatureId();
  if (CellGraphics* graphics = Document().GetCellGraphics()) {
    isSet = TakeColorOfWord(graphics->FindEntityColorWord(feature), color) ||
            TakeColorOfWord(graphics->FindCellColorWord(GetAxisTag(), feature), color);
    if (isSet) return 1;
  }
  return TakeFeatureColor(Document(), feature, color, isSet);
}

bool CKvAxis::GetLineValue(LineValue which, bool isEdge, std::int32_t& value) const {
  constexpr std::int32_t kAsCurves = 2;
  value = -1;
  const std::int32_t feature = (isEdge ? AreFeaturesLoaded() : AreGraphicsLoaded()) ? GetAxisFeatureId() : -1;
  return feature >= 1 &&
         Document().GetEntityFeatures().GetFeatureLineValue(which, isEdge, kAsCurves, feature, value) != 0;
}

std::int32_t CKvAxis::GetLayer() const {
  const std::int32_t feature = GetAxisFeatureId();
  return feature < 1 ? -1 : Document().GetEntityFeatures().GetFeatureLayer(feature);
}

std::int32_t GetAxisCount(const EntityContext& document) {
  return GetAppendedEntityCount(document.GetRecord());
}

std::unique_ptr<CKvAxis> NewAxis(std::int32_t index, EntityContext& document) {
  const std::int32_t entity = GetAppendedEntityIndex(index, document.GetRecord());
  return entity == kNotFound ? nullptr : std::make_unique<CKvAxis>(entity, &document, nullptr);
}
