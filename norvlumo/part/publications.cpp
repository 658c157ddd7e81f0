// Publications in the product structure of a part. Each has two objects: a connector with the path to what is
// published, and the publication with its name.
#include <string>
#include <string_view>
#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/part/geometry/cell_names.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/part/product_structure.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/feature_record.h"

using norvlumo::DigitsToLetters;
using norvlumo::ElementReference;
using norvlumo::kRootProduct;
using norvlumo::ProductKind;
using norvlumo::ProductRecord;
using norvlumo::ProductStructureOf;
using namespace norvlumo::attribute_forms;
using namespace norvlumo::releases;

namespace {

constexpr norvlumo::CatalogObject kConnectorType{norvlumo::catalogs::kProductModel, "CONNECTOR"};
constexpr norvlumo::CatalogObject kPublicationType{norvlumo::catalogs::kProductModel, "PUBLISHING"};

constexpr ProductKind kConnectorKind{.className = "CONNECTOR",
                                     .classFlags = norvlumo::kNumbered,
                                     .objectClass = 33,
                                     .nameSpelling = SpecSpelling::kAlways,
                                     .type = kConnectorType,
                                     .isDefinedByEach = true};
constexpr ProductKind kPublicationKind{.className = "PUBLISHING",
                                       .objectClass = 16,
                                       .nameSpelling = SpecSpelling::kAlways,
                                       .type = kPublicationType,
                                       .isDefinedByEach = true};

// The feature's number and the further hex text are joined first and turned into letters in one
// go.
std::string Letters(std::uint32_t feature, std::string_view hexText = {}) {
  std::string digits;
  norvlumo::AppendHexNumber(digits, feature);
  return DigitsToLetters(digits.append(hexText));
}

// The way from the product to the element; inside a body a name of the cell, in letters of letters, follows.
std::string LinkPath(Release release, const ElementReference& published) {
  const std::string path = "CtorToProd:Product!ProdToRep:Shape 1!RepToShape:Shape!Geometry:";
  const auto feature = static_cast<std::uint32_t>(published.featureId);
  // A whole feature is marked by "AJ" before its letters. For anything else the steps to the cell
  // follow the feature's number within the same run of letters.
  if (published.kind == ElementReference::kWhole) return path + "AJ" + Letters(feature) + "!";
  return path + Letters(feature, norvlumo::BytesToHex(CellSteps(release, published))) + "!";
}

}  // namespace

// Returns 0 once the element is queued for BuildProductStructure. A refused element changes
// neither the queue nor the two maps.
int CCatV5Part::Publish(ElementReference element) {
  // The position that the new element would get also serves as the answer "not found" in the
  // lookups below.
  const std::size_t next = publications.size();
  const auto positionIn = [&](const auto& positions, const auto& key) {
    const auto found = positions.find(key);
    return found == positions.end() ? next : found->second;
  };
  const bool isWhole = element.kind == ElementReference::kWhole;
  const std::size_t sameName = positionIn(publishedNames_, element.name);
  // Only whole features are compared. A cell may be published several times, as long as each
  // publication has a name of its own.
  const std::size_t sameElement = isWhole ? positionIn(publishedFeatures_, element.featureId) : next;
  // The earlier of two clashes decides the code, and a tie goes to the name. Take A for feature 10
  // at position 0 and B for feature 20 at position 1. B for feature 10 gives sameName 1 and
  // sameElement 0, hence kPublishedBefore; A for feature 20 gives 0 and 1, hence
  // kBadPublicationName.
  if (sameElement < sameName) return codes::kPublishedBefore;
  if (sameName < next || IsReservedName(element.name)) return codes::kBadPublicationName;

  // The maps copy the name and the feature id before the element is moved into the queue.
  publishedNames_.emplace(element.name, next);
  if (isWhole) publishedFeatures_.emplace(element.featureId, next);
  publications.push_back(std::move(element));
  return 0;
}

// The name stays reserved for as long as the caller keeps the returned pointer, since the map does
// not keep it alive. Reserving the same name again replaces the entry, and from then on the newer
// pointer alone counts.
std::shared_ptr<const std::string> CCatV5Part::ReserveName(const std::string& name) {
  auto held = std::make_shared<const std::string>(name);
  reservedNames_[name] = held;
  return held;
}

// An entry whose pointer has been released stays in the map but counts as free.
bool CCatV5Part::IsReservedName(const std::string& name) const {
  const auto found = reservedNames_.find(name);
  return found != reservedNames_.end() && !found->second.expired();
}

int CCatV5Part::AddConnectorRecord(const ElementReference& publication) {
  ProductRecord connector(ProductStructureOf(*this), kConnectorKind, "CONNECTOR");
  SpecObjectRecord& object = connector.entry.object;
  // Connectors are counted from 1: the first finds connectors_ empty and gets 1.
  object.instanceNumber = static_cast<std::int32_t>(connectors_.size()) + 1;
  norvlumo::AddAttributes(
      object.attributes,
      {{"_ShapeConnector", {1, norvlumo::kLinkForm[release]}},
       {"_geosynchrots",
        {968, kOutput | kInteger},
        norvlumo::IntegerValue(static_cast<int>(specStreams.main.ChangeOf(publication.featureId)))},
       {"_TechnoLinkAttr", {2893, kPath | kSpelled}, ""}});
  // Relies on "_TechnoLinkAttr" being the last attribute in the list above; one added behind it
  // would receive the path instead.
  SpecAttributeRecord& link = object.attributes.back();
  link.valueName = LinkPath(release, publication);
  link.valueNameSpelling = SpecSpelling::kAlways;
  // The object number is kept for the publication that follows and for both lists of the root.
  connectors_.push_back(connector.Append({.father = kRootProduct}));
  return 0;
}

int CCatV5Part::AddPublicationRecord(const ElementReference& publication) {
  ProductRecord record(ProductStructureOf(*this), kPublicationKind, publication.name);
  SpecObjectRecord& object = record.entry.object;
  norvlumo::AddAttributes(object.attributes, {{"_PubName", {1, kWithoutC0 | kString}, ""},
                                              {"_Pointage", {2, kWithoutC0 | kSource | kReference}},
                                              {"_Etiquette", {1, kString}}});
  // "_PubName" has to stay the first attribute for the name to reach it.
  object.attributes.front().valueName = publication.name;
  // The last connector is the one that AddConnectorRecord has just added for this same
  // publication.
  record.entry.data.Link("_Pointage", connectors_.back());
  record.Append({.father = kRootProduct});
  return 0;
}

// Adds to the root's data after the root was appended. Without publications the root gets no list,
// not an empty one.
int CCatV5Part::CompleteConnectorList() {
  if (connectors_.empty()) return 0;
  ProductStructureOf(*this).DataOf(kRootProduct).LinkAt(0, "_Connectors", connectors_);
  return 0;
}

// Each publication follows its connector.
int CCatV5Part::CompletePubConnectorList() {
  if (connectors_.empty()) return 0;
  std::vector<int> records;
  // Connectors 5 and 7 give the publications 6 and 8. This holds only while BuildProductStructure
  // appends the two records of a publication back to back.
  for (const int connector : connectors_) records.push_back(connector + 1);
  ProductStructureOf(*this).DataOf(kRootProduct).Link("_PubConnectors", std::move(records));
  return 0;
}
