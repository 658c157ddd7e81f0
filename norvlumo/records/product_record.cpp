#include "norvlumo/records/product_record.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "norvlumo/format/magnitudes.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/catalog_manager.h"
#include "norvlumo/records/feature_type.h"
#include "norvlumo/records/parameter_literal.h"
#include "norvlumo/records/plain_text.h"

namespace norvlumo {

namespace {

constexpr ProductKind kCatalogManager{.className = kCatalogManagerType,
                                      .classKind = 1,
                                      .classFlags = kUnused,
                                      .objectClass = 20,
                                      .nameSpelling = SpecSpelling::kAlways};

constexpr FeatureAttribute kPublicConnectors{"_PubConnectors", {0, kList | kComponent}};
constexpr FeatureAttribute kAttributeLiterals{"_AttrForLiterals", {0, kList | kComponent}};
constexpr FeatureAttribute kDisciplines{"_Disciplines", {0, kList | kComponent}};
constexpr Release kFirstWithDisciplines = kR18;

// An object has that of its type in its own part, unless it defines the type, and in its data part.
void SetTypeNumber(SpecEntry& entry, int number, std::string definition, Release release) {
  SpecObjectRecord& object = entry.object;
  SpecDataRecord& data = entry.data;
  const std::string known = EncodeInteger(static_cast<std::int32_t>(object.typeIndex));
  object.typeIndex = static_cast<std::uint32_t>(number);
  object.typeTag = definition.empty() ? SpecObjectRecord::kTypeByNumber : SpecObjectRecord::kDefinesType;
  object.typeHex = definition.empty() ? EncodeInteger(number) : std::move(definition);
  if (release < kR18) {
    constexpr std::uint32_t kRelations = (1U << RelationBits()) - 1;
    data.size = DataSize(release, object.typeIndex, data.size & kRelations);
  } else if (!data.hasPrototype) {
    data.firstHex.replace(0, known.size(), EncodeInteger(number));
  }
}

}  // namespace

std::vector<int> ObjectsAfter(int object, std::ptrdiff_t count) {
  std::vector<int> objects(static_cast<std::size_t>(count));
  std::iota(objects.begin(), objects.end(), object + 1);
  return objects;
}

int ProductStructure::NumberOf(const ObjectPlace& place) const {
  const int kept = identity.kept.Keep(place);
  return kept != 0 ? kept : stream.TakeNumber();
}

void ProductStructure::SkipNumbers() const {
  const std::size_t highest = identity.kept.GetHighest();
  if (highest > stream.entries.size()) stream.entries.resize(highest);
}

void ProductStructure::NumberTypes() const {
  std::map<std::uint32_t, std::string> definitions;
  for (const auto& entry : stream.entries) {
    if (entry != nullptr && entry->object.DefinesType())
      definitions.emplace(entry->object.typeIndex, entry->object.typeHex);
  }
  std::map<std::uint32_t, int> numbers;
  for (const auto& entry : stream.entries) {
    if (entry == nullptr || entry->object.typeIndex == 0) continue;
    const std::uint32_t known = entry->object.typeIndex;
    const auto [type, isFirst] = numbers.try_emplace(known, static_cast<int>(numbers.size()) + 1);
    SetTypeNumber(*entry, type->second, isFirst ? definitions.at(known) : "", release);
  }
}

void ProductStructure::WriteCatalogManager(std::span<const Catalog> further) const {
  std::vector<Catalog> listed{catalogs::kLiterals, catalogs::kProductModel};
  if (release < kR14) {
    listed.insert(listed.end(), {catalogs::kMechanicalModeler, catalogs::kAssemblyConstraints});
    listed.insert(listed.end(), further.begin(), further.end());
  }
  SpecEntry manager = ProductRecord(*this, kCatalogManager, "catalogManager").entry;
  manager.object.AddAttribute("catalogLinks", {0, kList | kLink},
                              FileLinksValue(links.List(stream, listed, release), release));
  MakeCatalogManager(manager, release);
  for (SpecLinkRecord& type : manager.data.links) type.nameSpelling = SpecSpelling::kAlways;
  stream.Append(std::move(manager));
}

void ProductStructure::WriteBom(const BomForm& form, const KvWFileProperties& properties, int owner,
                                std::string_view name) const {
  ProductRecord manager(*this, form.manager, std::string(name) + "-BOM-Properties",
                        NumberOf({owner, "_BOMRefLiterals"}));
  std::vector<int> numbers;
  for (const KvWAddedProperty& property : AddedProperties(properties)) {
    if (HasParameterType(property.valueType, release))
      numbers.push_back(NumberOf({manager.number, "Components", HostText(property.name)}));
  }
  manager.Attributes({{"Components", {4075, kList | kComponent}}});
  manager.entry.data.Link("Components", numbers);
  Link(owner, "_BOMRefLiterals", manager.Append({.father = owner}));

  auto number = numbers.begin();
  for (const KvWAddedProperty& property : AddedProperties(properties)) {
    if (!HasParameterType(property.valueType, release)) continue;
    auto literal = ProductRecord::Literal(*this, property.valueType, HostText(property.name),
                                          form.literalFlags, *number++);
    SpecObjectRecord& object = literal.entry.object;
    SetProperty(object, property, HostText(property.value.textValue), release);
    if (object.DefinesType()) {
      object.literal->typeNameSpelling = SpecSpelling::kAlways;
    } else {
      object.objectClass = form.laterLiteralClass;
    }
    literal.Append({.father = manager.number});
  }
}

void ProductStructure::Link(int product, std::string_view attribute, int object) const {
  std::vector<SpecLinkRecord>& ofProduct = DataOf(product).links;
  SpecLinkRecord& link =
      *ofProduct.emplace(std::ranges::find(ofProduct, "_RefProduct", &SpecLinkRecord::name));
  link.name = attribute;
  link.object = object;
}

ProductRecord::ProductRecord(const ProductStructure& structure, const ProductKind& kind,
                             std::string_view name, int objectNumber)
    : number(objectNumber), stream_(structure.stream), release_(structure.release) {
  SpecObjectRecord& object = entry.object;
  object.name = name;
  object.nameSpelling = kind.nameSpelling;
  object.objectClass = kind.objectClass;
  object.objectNumber = static_cast<std::uint32_t>(number);
  object.madeAt = structure.identity.KeptDate(number);
  if (release_ >= kR19) {
    object.className = kind.className;
    object.classKind = kind.classKind;
    object.classFlags = kind.classFlags;
  }
  AddStandardValues(entry, release_);

  if (!kind.type.name.empty())
    (kind.isDefinedByEach && release_ < kR21 ? DefineType : SetType)(object, kind.type, structure);
}

ProductRecord ProductRecord::Literal(const ProductStructure& structure, int type, std::string_view name,
                                     std::uint8_t classFlags, int objectNumber) {
  const Magnitude magnitude = MagnitudeOfCode(type);
  const bool isGeneral = type >= kFirstGeneralMagnitude;
  ProductRecord literal(structure,
                        {.className = isGeneral ? "Magnitude" : magnitude.name,
                         .classFlags = classFlags,
                         .type = LiteralType(type)},
                        name, objectNumber);
  literal.entry.object.kind = ObjectKind::kLiteral;
  if (isGeneral) literal.entry.AddValue("CkeType", "8F").valueName = magnitude.name;
  return literal;
}

void ProductRecord::EndReference(const KvWFileProperties& properties, int bag, bool hasMaterial) {
  Attributes({{"_BagRepsList", {1, kList | kComponent}},
              {"_PrdVersion", {1, kWithoutC0 | kInteger}, IntegerValue(3)},
              kPublicConnectors,
              kAttributeLiterals});
  if (!AddedProperties(properties).empty()) Attributes({{"_BOMRefLiterals", {1, kPrivate | kComponent}}});
  if (hasMaterial) Attributes({{"MaterialLiteral", {1, kReference}}});
  Attributes({{"_RefProduct", {906, kPrivate | kReference}}});
  if (release_ >= kFirstWithDisciplines) Attributes({kDisciplines});
  entry.data.Link("_BagRepsList", std::vector{bag});
  entry.data.Link("_RefProduct", number);
}

void ProductRecord::EndInstance(bool hasBag, const std::vector<int>& components) {
  if (hasBag) Attributes({{"_BagRepsList", {0, kList | kComponent | kFlag20}}});
  Attributes({kPublicConnectors, kAttributeLiterals});
  if (release_ >= kFirstWithDisciplines) Attributes({kDisciplines});
  if (!components.empty()) entry.data.Link("_Component", components);
}

int ProductRecord::Append(const ProductRelations& relations) {
  BeginData(relations);
  stream_.Place(std::move(entry));
  return number;
}

// From V5R21 on a prototype stands in the place of the type.
void ProductRecord::BeginData(const ProductRelations& relations) {
  const bool hasPrototype = !relations.prototype.empty();
  const bool hasNumber = relations.instanceNumber.has_value();
  const bool hasFather = relations.father != 0;
  const std::string first = relations.prototype + (hasNumber ? EncodeInteger(*relations.instanceNumber) : "");
  const std::string father = hasFather ? EncodeInteger(relations.father) : "";
  const std::uint32_t type = entry.object.typeIndex;
  if (hasPrototype && entry.object.kind == ObjectKind::kFeature) entry.object.catalogUses = 1;
  SpecDataRecord& data = entry.data;
  data.hasPrototype = hasPrototype && release_ >= kR21;
  data.size = DataSize(release_, type,
                       (hasPrototype && !data.hasPrototype ? kWithPrototype : kNoRelations) |
                           (hasNumber ? kWithInstanceNumber : kNoRelations) |
                           (hasFather ? kWithOwner : kNoRelations) |
                           (relations.isInherited ? kWithInheritedList : kNoRelations));
  if (release_ >= kR18) {
    data.firstHex =
        (data.hasPrototype ? "" : EncodeInteger(static_cast<std::int32_t>(type))) + first + father;
    return;
  }
  data.firstHex = first;
  if (relations.isInherited) data.name = "_BagRepsList";
  data.secondHex = (relations.isInherited ? "82" : "") + father + "FE";
}

}  // namespace norvlumo
