// The product structure of a part: to others the part is a product with one shape, the properties that its
// host added, and its publications.
#include "norvlumo/part/product_structure.h"

#include <algorithm>
#include <string>

#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/object_link.h"
#include "norvlumo/records/product_types.h"

using norvlumo::AddedProperties;
using norvlumo::AttributeHead;
using norvlumo::IntegerValue;
using norvlumo::kRootBag;
using norvlumo::kRootProduct;
using norvlumo::ProductKind;
using norvlumo::ProductRecord;
using norvlumo::ProductStructure;
using norvlumo::ProductStructureOf;
using namespace norvlumo::attribute_forms;
using namespace norvlumo::releases;
namespace product_types = norvlumo::product_types;

namespace {

// Has no classFlags or objectClass of its own, so both keep the defaults of ProductKind.
constexpr ProductKind kRootKind{
    .className = "ASMPRODUCT", .nameSpelling = SpecSpelling::kApart, .type = product_types::kProduct};
constexpr ProductKind kBagKind{.className = "PRDBAGREP",
                               .classFlags = norvlumo::kUnused,
                               .objectClass = 4,
                               .nameSpelling = SpecSpelling::kAlways,
                               .type = product_types::kBag};
constexpr ProductKind kShapeKind{.className = "PRDREP",
                                 .classFlags = norvlumo::kUnused,
                                 .objectClass = 4,
                                 .nameSpelling = SpecSpelling::kAlways,
                                 .type = product_types::kShape};
constexpr ProductKind kBomManagerKind{.className = "BOMManager",
                                      .classFlags = norvlumo::kUnused,
                                      .objectClass = 20,
                                      .nameSpelling = SpecSpelling::kApart,
                                      .type = product_types::kBomManager};

// The part number, cut between two characters when it is too long; the file's name without one.
std::string RootName(const KvWFileProperties& properties, const std::string& path) {
  // At most 255 bytes are kept. A byte of the form 10xxxxxx continues a UTF-8 character, so the
  // cut moves back until it stands before a character's first byte. If a two-byte character fills
  // bytes 254 and 255, the length drops from 255 to 254 and the character goes as a whole. In a
  // shorter name the byte at the length is the terminating null, which stops the loop at once, so
  // nothing is cut.
  std::string name = HostText(properties.partNumber);
  std::size_t length = std::min<std::size_t>(name.size(), 255);
  const auto continuesCharacter = [&](std::size_t at) { return (name[at] & 0xC0) == 0x80; };
  while (length > 0 && continuesCharacter(length)) --length;
  name.resize(length);
  return name.empty() ? DocumentFiles::SplitPath(path).name : name;
}

}  // namespace

// The order of the calls fixes the object numbers. Other records refer to the root and the bag by
// the constants kRootProduct and kRootBag, and to the shape as the bag's number plus 1, so a
// record put in between would turn these links to the wrong object.
void CCatV5Part::BuildProductStructure() {
  const KvWFileProperties properties = fileProperties.value_or(KvWFileProperties());
  const ProductStructure structure = ProductStructureOf(*this);
  AddRootProductRecord(properties);
  AddBagRepRecord();
  AddShapeRepRecord();
  // Without added properties no objects of the bill of materials are written, and the connectors
  // follow the shape directly.
  if (!AddedProperties(properties).empty()) {
    structure.WriteBom({.manager = kBomManagerKind, .literalFlags = norvlumo::kUnused}, properties,
                       kRootProduct, SplitPath(path).name);
  }
  // A publication links to the connector added last, so the two calls must stay paired and in this
  // order.
  for (const norvlumo::ElementReference& publication : publications) {
    AddConnectorRecord(publication);
    AddPublicationRecord(publication);
  }
  // Both lists go into the root's data, and they can be written only now that connectors_ holds
  // the number of each connector.
  CompleteConnectorList();
  CompletePubConnectorList();
  publications.clear();
}

// Has to run before the root product is added, as the root is expected at the fixed number
// kRootProduct.
int CCatV5Part::AddCatalogManagerRecord() {
  ProductStructureOf(*this).WriteCatalogManager();
  return 0;
}

int CCatV5Part::AddRootProductRecord(const KvWFileProperties& properties) {
  const std::string name = RootName(properties, path);
  const ProductStructure structure = ProductStructureOf(*this);
  ProductRecord root(structure, kRootKind, name);
  SpecObjectRecord& object = root.entry.object;
  // An empty text adds no attribute at all, so a property that the host left out does not appear
  // in the record.
  const auto addText = [&](std::string_view attribute, const AttributeHead& head, std::string text) {
    if (text.empty()) return;
    SpecAttributeRecord& added = object.AddAttribute(attribute, head, "");
    added.valueName = std::move(text);
    added.valueNameSpelling = SpecSpelling::kApart;
  };
  object.AddAttribute("_ViewsList", {0, kList | kComponent});
  object.AddAttribute("_Connectors", {0, kList | kSource | kComponent});
  addText("_Revision", {4558, kString}, HostText(properties.revision));
  object.AddAttribute("_RepresentedBy", {0, kList | kSource | kComponent});
  object.AddAttribute("_Component", {0, kList | kSource | kComponent});
  addText("_Source", {4559, kWithoutC0 | kString}, HostText(norvlumo::SourceWord(properties)));
  // Added without the test for empty text, because RootName puts the file's name in place of a
  // missing part number.
  object.AddAttribute("_PartNumber", {4554, kWithoutC0 | kPrivate | kString}, "").valueName = name;
  addText("_Definition", {4556, kWithoutC0 | kString}, HostText(properties.definition));
  addText("_Nomenclature", {4557, kWithoutC0 | kString}, HostText(properties.nomenclature));
  addText("_DescriptionRef", {4555, kWithoutC0 | kString}, norvlumo::StoredDescription(properties));
  // The bag does not exist yet; its fixed number stands for it, and AddBagRepRecord must supply it
  // next.
  root.EndReference(properties, kRootBag);
  root.entry.AddValue("FromCATPart", "8382");
  root.entry.AddValue("IsRoot", "8382");
  // The root names no father, whereas the bag and the publications' objects name the root.
  root.Append({});
  return 0;
}

int CCatV5Part::AddBagRepRecord() {
  const ProductStructure structure = ProductStructureOf(*this);
  ProductRecord bag(structure, kBagKind, "3DIC");
  SpecObjectRecord& object = bag.entry.object;
  object.AddAttribute("_Version", {691, kWithoutC0 | kInteger}, IntegerValue(3));
  object.AddAttribute("_Reps", {1, kList | kComponent});
  object.AddAttribute(
      "_DftRep", {701, norvlumo::kLinkForm[release]},
      "81" + identity.LinkTo(norvlumo::part_containers::kProduct, norvlumo::kPartShape) + "FE");
  // The shape is not written yet either, so its number is foretold: a bag with number 3 would list
  // 4. AddShapeRepRecord must therefore be the next to append a record.
  bag.entry.data.Link("_Reps", std::vector{bag.number + 1});
  bag.Append({.father = kRootProduct});
  return 0;
}

int CCatV5Part::AddShapeRepRecord() {
  constexpr Release kFirstWithDate = kR12;
  // Below R12 the link to the part's root is composed from the container's hex text and kUndated;
  // from R12 on identity.LinkTo supplies it.
  const std::string toPart = release < kFirstWithDate
                                 ? norvlumo::ObjectLink(identity.Of(norvlumo::part_containers::kSpec).hex,
                                                        norvlumo::kPartRoot, norvlumo::kUndated)
                                 : identity.LinkTo(norvlumo::part_containers::kSpec, norvlumo::kPartRoot);
  // LinkPath in the publications spells this name out as "ProdToRep:Shape 1", so the two must
  // change together.
  ProductRecord shape(ProductStructureOf(*this), kShapeKind, "Shape 1");
  SpecObjectRecord& object = shape.entry.object;
  object.AddAttribute("_Version", {703, kWithoutC0 | kInteger}, IntegerValue(3));
  object.AddAttribute("_Name", {706, kWithoutC0 | kString}, "").valueName = object.name;
  // The link sits between a fixed head and an end that depends on the release: "81FE" from R17 on,
  // "FE" before.
  object.AddAttribute("_Shapes", {709, norvlumo::kLinkListForm[release]},
                      "828181" + toPart + (release >= kR17 ? "81FE" : "FE"));
  // Applies to "_Shapes", and so has to stay directly behind the call that adds it.
  object.attributes.back().nameSpelling = SpecSpelling::kApart;
  shape.Append({.father = kRootBag});
  return 0;
}
