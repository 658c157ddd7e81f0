#include "norvlumo/records/product_record.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "norvlumo/records/member_list.h"
#include "norvlumo/records/parameter_literal.h"
#include "norvlumo/records/plain_text.h"

namespace norvlumo {

void ProductStructure::WriteCatalogManager(const ProductKind& kind, std::string_view linksTypeCode) const {
  SpecEntry manager = ProductRecord(*this, kind, "catalogManager").entry;
  manager.object.referenceFlag = 0x81;
  manager.object.AddAttribute("catalogLinks", linksTypeCode,
                              releaseIndex < 7 ? "858182E8016F83E8016F84E8016F85E8016FFE"
                                               : "858182E8016F8183E8016F8184E8016F8185E8016F81FE");
  manager.data.size = ByRelease<std::uint32_t>{{0, 222}, {7, 4}, {8, 1}}[releaseIndex];
  if (releaseIndex < 7) manager.data.firstHex = "04FEFE";
  manager.data.AddAttribute("CATCatalogManager", "FEFEFE").nameSpelling = SpecSpelling::kAlways;
  stream.Append(std::move(manager));
}

void ProductStructure::WriteBom(const BomForm& form, const KvWFileProperties& properties, int owner,
                                std::string_view name) const {
  const auto isKnown = [&](const KvWAddedProperty& property) {
    return HasParameterType(property.valueType, releaseIndex);
  };
  ProductRecord manager(*this, form.manager, std::string(name) + "-BOM-Properties");
  manager.Attributes({{"Components", "E0EBE8E01A", "FEFE"}});
  manager.entry.data.attributes.push_back(
      ListBehind("Components", manager.number, std::ranges::count_if(AddedProperties(properties), isKnown)));
  Link(owner, "_BOMRefLiterals", manager.Append({.father = owner}));

  for (const KvWAddedProperty& property : AddedProperties(properties)) {
    if (!isKnown(property)) continue;
    auto literal =
        ProductRecord::Literal(*this, property.valueType, HostText(property.name), form.literalFlags);
    SpecObjectRecord& object = literal.entry.object;
    SetProperty(object, property, HostText(property.value.textValue), releaseIndex);
    if (literal.DefinesType()) {
      object.literal->typeNameSpelling = SpecSpelling::kAlways;
    } else {
      object.objectClass = form.laterLiteralClass;
    }
    literal.Append({.father = manager.number});
  }
}

SpecAttributeRecord ProductStructure::ListOf(std::string_view name, const std::vector<int>& objects,
                                             std::string_view typeCode) const {
  MemberList list(releaseIndex);
  for (const int object : objects) list.Add(object, typeCode);
  SpecAttributeRecord attribute;
  attribute.name = name;
  attribute.typeCode = list.Head();
  attribute.value = list.Members();
  return attribute;
}

SpecAttributeRecord ProductStructure::ListBehind(std::string_view name, int object,
                                                 std::ptrdiff_t count) const {
  std::vector<int> objects(static_cast<std::size_t>(count));
  std::iota(objects.begin(), objects.end(), object + 1);
  return ListOf(name, objects);
}

void ProductStructure::Link(int product, std::string_view attribute, int object) const {
  SpecAttributeRecord link;
  link.name = attribute;
  link.typeCode = EncodeInteger(object);
  std::vector<SpecAttributeRecord>& data = DataOf(product);
  data.insert(std::ranges::find(data, "_RefProduct", &SpecAttributeRecord::name), std::move(link));
}

void ProductStructure::EndDataParts() const {
  for (int object = kRootProduct; object < static_cast<int>(stream.NextObjectNumber()); ++object) {
    SpecDataRecord& data = stream.At(object).data;
    if (!data.attributes.empty()) {
      data.attributes.back().value += "FE";
    } else if (releaseIndex < 7) {
      data.secondHex += "FE";
    }
  }
}

ProductRecord::ProductRecord(const ProductStructure& structure, const ProductKind& kind,
                             std::string_view name)
    : number(static_cast<int>(structure.stream.NextObjectNumber())),
      stream_(structure.stream),
      release_(structure.releaseIndex) {
  SpecObjectRecord& object = entry.object;
  object.name = name;
  object.nameSpelling = kind.nameSpelling;
  object.typeCode = kind.typeCode;
  object.firstStamp = kind.firstStamp;
  object.secondStamp = kind.secondStamp;
  object.objectId = kind.objectId;
  object.identifier = kind.identifier;
  if (!kind.identifier.empty()) object.idFlag = 0xF6;
  object.objectClass = kind.objectClass;
  object.objectNumber = static_cast<std::uint32_t>(number);
  if (release_ >= 9) {
    object.className = kind.className;
    object.osmxKind = kind.classKind;
    object.osmxFlags = kind.classFlags;
  }
  AddStandardValues(entry, release_);

  if (kind.definition[release_].empty()) return;
  const FeatureType type{kind.typeName.empty() ? kind.className : kind.typeName,
                         kind.isOfLiteralCatalog ? structure.literalCatalog : structure.productCatalog,
                         kind.definition};
  (kind.isDefinedByEach && release_ < 11 ? DefineType : SetType)(object, type, stream_.dictionary, release_);
}

ProductRecord ProductRecord::Literal(const ProductStructure& structure, int type, std::string_view name,
                                     std::uint8_t classFlags) {
  const ParamTypeInfo info = GetParamTypeInfo(type, structure.releaseIndex);
  const std::string definition = DefineParameterType(info, structure.releaseIndex);
  const bool isGeneral = type >= kFirstGeneralMagnitude;
  ProductRecord literal(structure,
                        {.className = isGeneral ? "Magnitude" : info.magnitudeName,
                         .classFlags = classFlags,
                         .definition = {{0, definition}},
                         .typeName = info.enumerator,
                         .isOfLiteralCatalog = true},
                        name);
  literal.entry.object.kind = static_cast<std::uint8_t>(ObjectKind::kLiteral);
  if (isGeneral) literal.entry.AddValue("CkeType", "8F").valueName = info.magnitudeName;
  return literal;
}

int ProductRecord::Append(const ProductRelations& relations) {
  SpecObjectRecord& object = entry.object;
  if (object.literal == nullptr && !object.attributes.empty()) object.attributes.back().value += "FE";
  if (object.literal == nullptr && object.attributes.empty() && release_ < 7) object.dataBlock += "FE";
  BeginData(relations);
  stream_.Append(std::move(entry));
  return number;
}

// The data part begins with flags that tell which relations follow. Up to release index 7 the type's number
// stands in the same byte; later it is the first of the relations, from 11 on only where there is no
// prototype.
void ProductRecord::BeginData(const ProductRelations& relations) {
  const bool hasPrototype = !relations.prototype.empty();
  const bool hasNumber = relations.instanceNumber.has_value();
  const bool hasFather = relations.father != 0;
  const std::string first = relations.prototype + (hasNumber ? EncodeInteger(*relations.instanceNumber) : "");
  const std::string father = hasFather ? EncodeInteger(relations.father) : "";
  const std::uint32_t type = entry.object.typeIndex;
  SpecDataRecord& data = entry.data;
  if (release_ >= 8) {
    data.hasPrototype = hasPrototype && release_ >= 11;
    data.size = 2 + (hasPrototype && !data.hasPrototype ? 4 : 0) + (hasNumber ? 8 : 0) + (hasFather ? 16 : 0);
    data.firstHex =
        (data.hasPrototype ? "" : EncodeInteger(static_cast<std::int32_t>(type))) + first + father;
    return;
  }
  data.size = 16 * type + (hasPrototype ? 1 : 0) + (hasNumber ? 2 : 0) + (hasFather ? 4 : 0);
  data.firstHex = first;
  if (relations.isInherited) {
    data.size += 8;
    data.inheritedList = "_BagRepsList";
  }
  data.secondHex = (relations.isInherited ? "82" : "") + father + "FE";
  if (release_ < 7) return;
  if (relations.isInherited)
    data.firstHex += EncodeNameIndex(stream_.dictionary.names.Number(data.inheritedList));
  data.firstHex += std::exchange(data.secondHex, {});
}

}  // namespace norvlumo
