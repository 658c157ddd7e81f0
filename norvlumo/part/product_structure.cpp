// The product structure of a part: to others the part is a product with one shape, the properties that its
// host added, and its publications.
#include "norvlumo/part/product_structure.h"

#include <algorithm>
#include <string>

#include "norvlumo/format/by_release.h"
#include "norvlumo/records/object_link.h"
#include "norvlumo/records/product_types.h"

using norvlumo::AddedProperties;
using norvlumo::ByRelease;
using norvlumo::kRootBag;
using norvlumo::kRootProduct;
using norvlumo::ProductKind;
using norvlumo::ProductRecord;
using norvlumo::ProductStructure;
using norvlumo::ProductStructureOf;
using namespace norvlumo::releases;
namespace product_types = norvlumo::product_types;

namespace {

constexpr ProductKind kCatalogManagerKind{.className = "CATCatalogManager",
                                          .classKind = 1,
                                          .classFlags = 4,
                                          .typeCode = "D847",
                                          .firstStamp = "8010234749",
                                          .secondStamp = "8010234749",
                                          .objectId = "FE",
                                          .identifier = "F04075B50000052C4163D9320000000B",
                                          .objectClass = 20,
                                          .nameSpelling = SpecSpelling::kAlways};
constexpr ProductKind kRootKind{.className = "ASMPRODUCT",
                                .typeCode = "808E2A0000",
                                .firstStamp = "80E96A4749",
                                .secondStamp = "8015234749",
                                .objectId = "802067598F",
                                .nameSpelling = SpecSpelling::kApart,
                                .definition = product_types::kProduct};
constexpr ProductKind kBagKind{.className = "PRDBAGREP",
                               .classFlags = 4,
                               .typeCode = "802B2A0000",
                               .firstStamp = "8015234749",
                               .secondStamp = "8015234749",
                               .objectId = "802167598F",
                               .objectClass = 4,
                               .nameSpelling = SpecSpelling::kAlways,
                               .definition = product_types::kBag};
constexpr ProductKind kShapeKind{.className = "PRDREP",
                                 .classFlags = 4,
                                 .typeCode = "802C2A0000",
                                 .firstStamp = "8015234749",
                                 .secondStamp = "8015234749",
                                 .objectId = "802267598F",
                                 .objectClass = 4,
                                 .nameSpelling = SpecSpelling::kAlways,
                                 .definition = product_types::kShape};
constexpr ProductKind kBomManagerKind{.className = "BOMManager",
                                      .classFlags = 4,
                                      .typeCode = "802C2A0000",
                                      .firstStamp = "803DD96341",
                                      .secondStamp = "803DD96341",
                                      .objectId = "FE",
                                      .identifier = "AD82FA5200000EB44402904B0000052C",
                                      .objectClass = 20,
                                      .nameSpelling = SpecSpelling::kApart,
                                      .definition = product_types::kBomManager};

// The number of the root's name, which the attribute refers to.
constexpr ByRelease<std::string_view> kPartNumberValue{
    {kR10, "3688818181818182E781FE"}, {kR15, "3888818181818182E781FE"}, {kR17, ""}};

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
  const ProductStructure structure = ProductStructureOf(*this);
  AddRootProductRecord(properties);
  AddBagRepRecord();
  AddShapeRepRecord();
  if (!AddedProperties(properties).empty()) {
    structure.WriteBom({.manager = kBomManagerKind, .literalFlags = 4}, properties, kRootProduct,
                       SplitPath(path).name);
  }
  for (const norvlumo::ElementReference& publication : publications) {
    AddConnectorRecord(publication);
    AddPublicationRecord(publication);
  }
  CompleteConnectorList();
  CompletePubConnectorList();
  structure.EndDataParts();
  publications.clear();
}

int CCatV5Part::AddCatalogManagerRecord() {
  ProductStructureOf(*this).WriteCatalogManager(kCatalogManagerKind, "DD8CE8E018");
  return 0;
}

int CCatV5Part::AddRootProductRecord(const KvWFileProperties& properties) {
  const std::string name = RootName(properties, path);
  const ProductStructure structure = ProductStructureOf(*this);
  ProductRecord root(structure, kRootKind, name);
  SpecObjectRecord& object = root.entry.object;
  const bool newer = release >= kR17;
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
  SpecAttributeRecord& number =
      object.AddAttribute("_PartNumber", newer ? "E11EE8C112" : "E11EE9011205", kPartNumberValue[release]);
  if (newer) number.valueName = name;
  addText("_Definition", newer ? "E422E8C012" : "E422E80012", properties.definition);
  addText("_Nomenclature", newer ? "E423E8C012" : "E423E80012", properties.nomenclature);
  addText("_DescriptionRef", newer ? "E424E8C012" : "E424E80012", properties.description);
  object.AddAttribute("_BagRepsList", "E0DEE8E01A", "FEFE");
  object.AddAttribute("_PrdVersion", newer ? "E0DBE8C01C" : "E0DBE8001C", "84FE");
  object.AddAttribute("_PubConnectors", "E0D5E8E01A", "FEFE");
  object.AddAttribute("_AttrForLiterals", "E0D6E8E01A", "FEFE");
  if (!AddedProperties(properties).empty()) object.AddAttribute("_BOMRefLiterals", "E29EE8C11A", "FEFE");
  object.AddAttribute("_RefProduct", "E0D8E8C117", "FEFE");

  root.entry.data.attributes.push_back(structure.ListOf("_BagRepsList", {kRootBag}));
  root.entry.data.AddAttribute("_RefProduct", EncodeInteger(kRootProduct));
  root.entry.AddValue("FromCATPart", "8382");
  root.entry.AddValue("IsRoot", "8382");
  root.Append({});
  return 0;
}

int CCatV5Part::AddBagRepRecord() {
  const ProductStructure structure = ProductStructureOf(*this);
  ProductRecord bag(structure, kBagKind, "3DIC");
  const bool newer = release >= kR17;
  SpecObjectRecord& object = bag.entry.object;
  object.AddAttribute("_Version", newer ? "E0DDE8C01C" : "E0DDE8001C", "84FE");
  object.AddAttribute("_Reps", "E0E1E8E01A", "FEFE");
  object.AddAttribute("_DftRep", "E0E5E8C018",
                      "81" + norvlumo::ObjectLink(productContainer.hex, 4, "3DD96341") + "FE");
  bag.entry.data.attributes.push_back(structure.ListBehind("_Reps", bag.number, 1));
  bag.Append({.father = kRootProduct});
  return 0;
}

int CCatV5Part::AddShapeRepRecord() {
  ProductRecord shape(ProductStructureOf(*this), kShapeKind, "Shape 1");
  const bool newer = release >= kR17;
  SpecObjectRecord& object = shape.entry.object;
  object.AddAttribute("_Version", newer ? "E0DFE8C01C" : "E0DFE8001C", "84FE");
  object.AddAttribute("_Name", newer ? "E0E0E8C012" : "E0E0E80012").valueName = object.name;
  object.AddAttribute("_Shapes", newer ? "E0E2E8E018" : "E0E2E9201804",
                      "828181" + norvlumo::ObjectLink(specContainer.hex, 2, newer ? "4BD1AF47" : "00000000") +
                          (newer ? "81FE" : "FE"));
  object.attributes.back().nameSpelling = SpecSpelling::kApart;
  shape.Append({.father = kRootBag});
  return 0;
}
