// The product structure of a part: to others the part is a product with one shape, the properties that its
// host added, and its publications.
#include <algorithm>
#include <span>
#include <string>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/magnitudes.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/part/product_record.h"
#include "norvlumo/records/object_link.h"
#include "norvlumo/records/parameter_literal.h"
#include "norvlumo/records/product_types.h"

using norvlumo::AddedProperties;
using norvlumo::ByRelease;
using norvlumo::FeatureType;
using norvlumo::kProductCatalog;
using norvlumo::kRootProduct;
using norvlumo::ProductKind;
using norvlumo::ProductRecord;

namespace {

// Object numbers behind that of the root.
constexpr int kBagOfRepresentations = 3;
constexpr int kBomManager = 5;

// Below release index 8 numbers stand for types: two fixed ones, the others by their codes; see TypeIds.
constexpr int kBagTypeNumber = 36;
constexpr int kShapeTypeNumber = 52;
constexpr int kBomManagerId = 0;
constexpr int kFirstPropertyId = 1;  // and as many more as the magnitude has

constexpr ProductKind kCatalogManagerKind{.className = "CATCatalogManager",
                                          .classKind = 1,
                                          .classFlags = 4,
                                          .typeCode = "D847",
                                          .firstStamp = "8010234749",
                                          .secondStamp = "8010234749",
                                          .objectId = "FE",
                                          .identifier = "F04075B50000052C4163D9320000000B",
                                          .objectClass = 20};
constexpr ProductKind kRootKind{.className = "ASMPRODUCT",
                                .typeCode = "808E2A0000",
                                .firstStamp = "80E96A4749",
                                .secondStamp = "8015234749",
                                .objectId = "802067598F",
                                .nameSpelling = SpecSpelling::kApart};
constexpr ProductKind kBagKind{.className = "PRDBAGREP",
                               .classFlags = 4,
                               .typeCode = "802B2A0000",
                               .firstStamp = "8015234749",
                               .secondStamp = "8015234749",
                               .objectId = "802167598F",
                               .objectClass = 4};
constexpr ProductKind kShapeKind{.className = "PRDREP",
                                 .classFlags = 4,
                                 .typeCode = "802C2A0000",
                                 .firstStamp = "8015234749",
                                 .secondStamp = "8015234749",
                                 .objectId = "802267598F",
                                 .objectClass = 4};
constexpr ProductKind kBomManagerKind{.className = "BOMManager",
                                      .classFlags = 4,
                                      .typeCode = "802C2A0000",
                                      .firstStamp = "803DD96341",
                                      .secondStamp = "803DD96341",
                                      .objectId = "FE",
                                      .identifier = "AD82FA5200000EB44402904B0000052C",
                                      .objectClass = 20,
                                      .nameSpelling = SpecSpelling::kApart};

constexpr FeatureType kProductRootType{"Part1", kProductCatalog, norvlumo::product_types::kProduct};
constexpr FeatureType kBagType{"3DIC", kProductCatalog, norvlumo::product_types::kBag};
constexpr FeatureType kShapeType{"SHAPE1", kProductCatalog, norvlumo::product_types::kShape};
constexpr FeatureType kBomType{"BOM Properties", kProductCatalog, norvlumo::product_types::kBomManager};

// The number of the root's name, which the attribute refers to.
constexpr ByRelease<std::string_view> kPartNumberValue{
    {0, "3688818181818182E781FE"}, {5, "3888818181818182E781FE"}, {7, ""}};

// The part number, cut between two characters when it is too long; the file's name without one.
std::string RootName(const KvWFileProperties& properties, const std::string& path) {
  std::string name = HostText(properties.partNumber);
  std::size_t length = std::min<std::size_t>(name.size(), 255);
  const auto continuesCharacter = [&](std::size_t at) { return (name[at] & 0xC0) == 0x80; };
  while (length > 0 && continuesCharacter(length)) --length;
  name.resize(length);
  return name.empty() ? DocumentFiles::SplitPath(path).name : name;
}

}  // namespace

void CCatV5Part::BuildProductStructure() {
  const KvWFileProperties properties = fileProperties.value_or(KvWFileProperties());
  AddRootProductRecord(properties);
  AddBagRepRecord();
  AddShapeRepRecord();
  if (!AddedProperties(properties).empty()) {
    AddBomManagerRecord(properties);
    AddBomPropertyRecords(properties);
  }
  for (const norvlumo::ElementReference& publication : publications) {
    AddConnectorRecord(publication);
    AddPublicationRecord(publication);
  }
  CompleteConnectorList();
  CompletePubConnectorList();
  publications.clear();
}

int CCatV5Part::AddCatalogManagerRecord() {
  ProductRecord manager(*this, kCatalogManagerKind, "catalogManager");
  norvlumo::FillProductCatalogManager(manager.entry, "DD8CE8E018", releaseIndex);
  manager.Append();
  return 0;
}

int CCatV5Part::AddRootProductRecord(const KvWFileProperties& properties) {
  const std::string name = RootName(properties, path);
  ProductRecord root(*this, kRootKind, name);
  root.SetType(kProductRootType);
  SpecObjectRecord& object = root.entry.object;
  const bool newer = releaseIndex >= 7;
  const auto addText = [&](std::string_view attribute, std::string_view typeCode, const char* text) {
    if (text == nullptr) return;
    SpecAttributeRecord& added = object.AddAttribute(attribute, typeCode);
    added.valueName = HostText(text);
    added.valueNameSpelling = SpecSpelling::kApart;
  };
  object.AddAttribute("_ViewsList", "E0D0E8E01A", "FEFE");
  object.AddAttribute("_Connectors", "E0D1E8F41A", "FEFE");
  addText("_Revision", "E421E8C012", properties.revision);
  object.AddAttribute("_RepresentedBy", "E0D2E8F41A", "FEFE");
  object.AddAttribute("_Component", "E0D3E8F41A", "FEFE");
  addText("_Source", newer ? "E422E8C012" : "E422E80012", norvlumo::SourceWord(properties));
  SpecAttributeRecord& number = object.AddAttribute("_PartNumber", newer ? "E11EE8C112" : "E11EE9011205",
                                                    kPartNumberValue[releaseIndex]);
  if (newer) number.valueName = name;
  addText("_Definition", newer ? "E422E8C012" : "E422E80012", properties.definition);
  addText("_Nomenclature", newer ? "E423E8C012" : "E423E80012", properties.nomenclature);
  addText("_DescriptionRef", newer ? "E424E8C012" : "E424E80012", properties.description);
  object.AddAttribute("_BagRepsList", "E0DEE8E01A", "FEFE");
  object.AddAttribute("_PrdVersion", newer ? "E0DBE8C01C" : "E0DBE8001C", "84FE");
  object.AddAttribute("_PubConnectors", "E0D5E8E01A", "FEFE");
  object.AddAttribute("_AttrForLiterals", "E0D6E8E01A", "FEFE");
  const bool hasBom = !AddedProperties(properties).empty();
  if (hasBom) object.AddAttribute("_BOMRefLiterals", "E29EE8C11A", "FEFE");
  object.AddAttribute("_RefProduct", "E0D8E8C117", "FEFEFE");

  SpecDataRecord& data = root.entry.data;
  if (releaseIndex >= 8) {
    data.size = 2;
    data.firstHex = EncodeInteger(static_cast<std::int32_t>(object.typeIndex));
  } else {
    data.size = 16;
    data.firstHex = "FE";
  }
  // The lists of publications, the first and the last attribute, are completed when their objects exist.
  if (!publications.empty()) data.attributes.emplace_back();
  data.AddAttribute("_BagRepsList", newer ? "82818481" : "828184");
  if (hasBom) data.AddAttribute("_BOMRefLiterals", EncodeInteger(kBomManager));
  data.AddAttribute("_RefProduct", publications.empty() ? "83FE" : "83");
  if (!publications.empty()) data.attributes.emplace_back();

  root.entry.AddValue("FromCATPart", "8382");
  root.entry.AddValue("IsRoot", "8382");
  root.Append();
  return 0;
}

int CCatV5Part::AddBagRepRecord() {
  ProductRecord bag(*this, kBagKind, "3DIC");
  bag.SetType(kBagType);
  const bool newer = releaseIndex >= 7;
  SpecObjectRecord& object = bag.entry.object;
  object.AddAttribute("_Version", newer ? "E0DDE8C01C" : "E0DDE8001C", "84FE");
  object.AddAttribute("_Reps", "E0E1E8E01A", "FEFE");
  object.AddAttribute("_DftRep", "E0E5E8C018",
                      "81" + norvlumo::ObjectLink(productContainer.hex, 4, "3DD96341") + "FEFE");
  bag.SetOwner(kRootProduct, kBagTypeNumber);
  bag.entry.data.AddAttribute("_Reps", newer ? "82818581FE" : "828185FE");
  bag.Append();
  return 0;
}

int CCatV5Part::AddShapeRepRecord() {
  ProductRecord shape(*this, kShapeKind, "Shape 1");
  shape.SetType(kShapeType);
  const bool newer = releaseIndex >= 7;
  SpecObjectRecord& object = shape.entry.object;
  object.AddAttribute("_Version", newer ? "E0DFE8C01C" : "E0DFE8001C", "84FE");
  object.AddAttribute("_Name", newer ? "E0E0E8C012" : "E0E0E80012").valueName = object.name;
  object.AddAttribute("_Shapes", newer ? "E0E2E8E018" : "E0E2E9201804",
                      "828181" + norvlumo::ObjectLink(specContainer.hex, 2, newer ? "4BD1AF47" : "00000000") +
                          (newer ? "81FEFE" : "FEFE"));
  object.attributes.back().nameSpelling = SpecSpelling::kApart;
  shape.SetOwner(kBagOfRepresentations, kShapeTypeNumber);
  shape.Append();
  return 0;
}

int CCatV5Part::AddBomManagerRecord(const KvWFileProperties& properties) {
  ProductRecord manager(*this, kBomManagerKind, SplitPath(path).name + "-BOM-Properties");
  manager.SetType(kBomType);
  manager.entry.object.AddAttribute("Components", "E0EBE8E01A", "FEFEFE");
  manager.SetOwner(kRootProduct, productTypeIds.Register(kBomManagerId));

  // The properties follow their manager.
  norvlumo::MemberList members(releaseIndex);
  int member = manager.number;
  for (const KvWAddedProperty& property : AddedProperties(properties)) {
    if (norvlumo::HasParameterType(property.valueType, releaseIndex)) members.Add(++member);
  }
  manager.entry.data.AddAttribute("Components", members.Head(), members.Members() + "FE");
  manager.Append();
  return 0;
}

int CCatV5Part::AddBomPropertyRecords(const KvWFileProperties& properties) {
  for (const KvWAddedProperty& property : AddedProperties(properties)) {
    if (!norvlumo::HasParameterType(property.valueType, releaseIndex)) continue;
    const norvlumo::ParamTypeInfo info = norvlumo::GetParamTypeInfo(property.valueType, releaseIndex);
    const bool isGeneral = property.valueType >= norvlumo::kFirstGeneralMagnitude;
    const std::string_view magnitude = info.magnitudeName;
    const std::string definition = norvlumo::DefineParameterType(info, releaseIndex);

    ProductRecord literal(*this,
                          {.className = isGeneral ? "Magnitude" : magnitude,
                           .classFlags = 4,
                           .typeCode = "81",
                           .firstStamp = "81",
                           .secondStamp = "81",
                           .objectId = "81",
                           .nameSpelling = SpecSpelling::kOnce},
                          HostText(property.name));
    literal.SetType({info.enumerator, norvlumo::kLiteralCatalog, {{0, definition}}});
    SpecObjectRecord& object = literal.entry.object;
    norvlumo::SetProperty(object, property, HostText(property.value.textValue), releaseIndex);
    const bool definesType = object.typeDetail != 0;
    if (definesType) object.literal->typeNameSpelling = SpecSpelling::kAlways;
    literal.SetOwner(kBomManager, productTypeIds.Register(kFirstPropertyId + property.valueType));
    if (isGeneral) literal.entry.AddValue("CkeType", "8F").valueName = magnitude;
    literal.Append();
  }
  return 0;
}
