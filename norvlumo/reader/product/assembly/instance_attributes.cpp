#include "norvlumo/reader/product/assembly/instance_attributes.h"

namespace norvlumo::assembly {
namespace {

// The first list of reals of a bag, whatever its name.
std::optional<KvPlacement> GetPosition(const Object* bag) {
  for (std::int32_t i = 0; i < Object::GetAttributeCount(bag); ++i) {
    const CKvSpecAttribute* attribute = Object::GetAttribute(bag, i);
    const auto* reals = SpecValueAs<CKvSpecValDouble>(CKvSpecAttribute::GetValue(attribute));
    if (attribute->GetTypeCode() == CKvSpecAttribute::kReal && CKvSpecVal::GetValueCount(reals) > 0) {
      return PlacementOf({reals->Elements().begin(), reals->Elements().end()});
    }
  }
  return std::nullopt;
}

std::int32_t PartnerIdOf(const Object* object) {
  const CKvRawData* reference = Object::GetReferenceRecord(object);
  return reference != nullptr ? CKvRawData::GetReferencedId(reference)
                              : static_cast<std::int32_t>(Object::GetReferenceId(object));
}

}  // namespace

Visibility Visibility::OfCode(std::int32_t showPickCode) {
  return {(showPickCode & CKvSpecProperty::kHiddenCode) == 0,
          (showPickCode & CKvSpecProperty::kNotPickableCode) == 0};
}

std::optional<VisibilityRecord> VisibilityRecord::Of(const Object* object) {
  const CKvSpecProperty* record = Object::FindProperty(object, "VPGlobal");
  if (record == nullptr) return std::nullopt;
  const Visibility told = Visibility::OfCode(CKvSpecProperty::GetShowPickCode(record));
  VisibilityRecord visibility;
  if (CKvSpecProperty::Tells(record, kWithShowState)) visibility.shown = told.shown;
  if (CKvSpecProperty::Tells(record, kWithPickState)) visibility.pickable = told.pickable;
  if (CKvSpecProperty::HasLayer(record)) CKvSpecProperty::ReadLayer(record, visibility.layer.emplace());
  return visibility;
}

std::optional<Look> Look::Of(const Object* object) {
  const CKvSpecProperty* record = Object::FindProperty(object, "VPAsm");
  if (record == nullptr) return std::nullopt;
  Look look;
  look.mode = static_cast<std::uint8_t>(CKvSpecProperty::GetExtendedFlags(record));
  look.fields = CKvSpecProperty::GetFields(record);
  if (KvRgb color; Object::GetAsmColor(object, color)) look.color = color;
  std::int32_t value = 0;
  if (const std::int32_t state = Object::GetTransparency(object, value); state >= 0) {
    look.transparency = value;
    if (state <= 1) look.isTransparencySet = state == 1;
  }
  if (CKvSpecProperty::GetLineType(record, value) && value >= 0) look.lineType = value;
  if (CKvSpecProperty::GetLineThickness(record, value) && value >= 0) look.lineThickness = value;
  return look;
}

std::string MakeInstanceName(const Object& instance) {
  // One long name may serve any number of objects.
  constexpr std::size_t kLongestName = 1024;
  // An object that stands for an instance of another document also tells the number that this has there.
  const std::int32_t there = Object::GetRelationNumber(&instance);
  return std::string(NameOf(&instance).substr(0, kLongestName)) + '.' +
         std::to_string(there > 0 ? there : instance.GetInstanceNumber());
}

InstanceAttributes::InstanceAttributes(CKvProdApp& itsDocument, const Object& itsObject)
    : document(&itsDocument),
      object(&itsObject),
      id(Object::GetSignedId(object)),
      partnerId(PartnerIdOf(object)),
      components(Listed(object, "_Component")),
      storedName(TextAt(object, "_InstanceName")),
      partNumber(TextAt(object, "_PartNumber")),
      description(TextAt(object, "_DescriptionInst")),
      isRoot(Object::HasProperty(object, "IsRoot")),
      isActive(Object::FindInt(object, "_ComponentActivationState") != 0),
      hasBag(Referenced(object, "_BagRepsList") != nullptr),
      position(GetPosition(Referenced(object, "_BagRepsList"))),
      hasPositionedComponents(Has(Referenced(ObjectAt(components, 0), "_BagRepsList"), "_Position")),
      visibility(VisibilityRecord::Of(object)),
      look(Look::Of(object)) {
  if (!isRoot && !Has(object, "_InstanceName")) madeName = MakeInstanceName(itsObject);
}

}  // namespace norvlumo::assembly
