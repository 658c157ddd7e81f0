// The geometry of a weld lies in parts that the product only links to.
#include <algorithm>

#include "norvlumo/reader/part/kv_part.h"
#include "norvlumo/reader/product/joints/weld.h"
#include "norvlumo/reader/product/product_neighbours.h"

namespace norvlumo::assembly {
namespace {

// Of an attribute that must list objects.
CKv_ERROR CheckList(const Object* object, const char* name) {
  // Tells the three failures apart, from the missing object to an attribute that holds something
  // other than objects, so that callers can pass the result on as it is.
  if (object == nullptr) return CKV_OBJECT_MISSING;
  if (!Has(object, name)) return CKV_ATTRIBUTE_MISSING;
  const bool isList = CKvSpecVal::GetValueKind(Object::FindValue(object, name)) == SpecValueKind::kObject;
  return isList ? CKV_DONE : CKV_VALUE_MISSING;
}

// The tags name features of the part. A result ends the preparation that it belongs to.
CKv_ERROR ReadPreparations(const CKvSpecBlock* features, std::span<const std::int32_t> tags,
                           std::vector<WeldPreparation>& preparations) {
  for (const std::int32_t tag : tags) {
    // CollectCellTags stores 0 for a tag that it could not decode. One such tag fails the whole
    // part instead of silently leaving out a cell.
    if (tag == 0) return CKV_NOTHING;
    const Object* feature = ObjectWithId(features, tag);
    const bool isRemoval = NameOf(feature) == "AssyPrtREMOVE";
    const char* list = isRemoval ? "ResultOUT" : "_FtrList";
    if (const CKv_ERROR result = CheckList(feature, list); result != CKV_DONE) return result;
    const Object* first = Referenced(feature, list);
    if (first == nullptr) return CKV_OBJECT_MISSING;
    // A new preparation starts only when there is none yet or the last one has its result. A
    // feature list A, a removal B and a feature list C thus give two preparations: A with B, and C
    // on its own. The order of the tags decides what belongs together.
    if (preparations.empty() || preparations.back().resultId != 0) preparations.emplace_back();
    (isRemoval ? preparations.back().resultId : preparations.back().featureId) = Object::GetSignedId(first);
  }
  return CKV_DONE;
}

// The feature whose body the result shape imports.
CKv_ERROR FindImport(CKvPart* part, std::int32_t shapeId, std::int32_t& featureId) {
  const CKvSpecBlock* features = part == nullptr ? nullptr : FeaturesOf(*part);
  if (features == nullptr) return CKV_NOTHING;
  const Object* import = Referenced(ObjectWithId(features, shapeId), "ListOfImports");
  if (import == nullptr) return CKV_OBJECT_MISSING;
  featureId = Object::GetSignedId(import);
  return featureId == 0 ? CKV_VALUE_MISSING : CKV_DONE;
}

}  // namespace

const CKvProdAsm* FindLinkedPartPath(const CKvProdAsm& root, std::string_view instances) {
  // The final '!' guarantees that each find in the loop succeeds, because what remains after a
  // step is empty or still ends with '!'. Empty text gives null, not the root.
  if (!instances.ends_with('!')) return nullptr;
  const CKvProdAsm* node = &root;
  while (!instances.empty()) {
    const std::size_t end = instances.find('!');
    // For "A!B!" this goes to child A of the root and then to child B of A. Each node on the way
    // is checked before its own children are asked for.
    node = node->FindChildByInstanceName(instances.substr(0, end));
    if (node == nullptr || !node->GetSource().isLoaded || node->GetSource().isFileMissing) return nullptr;
    instances.remove_prefix(end + 1);
  }
  return node;
}

CKv_ERROR CKvWeldInside::Loaded::Get(std::int32_t index, CKvEntity*& entity) const {
  // The key current must exist, as at() throws otherwise. Both callers load first, and a
  // successful load sets current to a key of the map.
  CKvEntity* const* found = ElementAt(entities.at(current), index);
  entity = found == nullptr ? nullptr : *found;
  return found == nullptr ? CKV_NOTHING : CKV_DONE;
}

CKvPart* CKvWeldInside::OpenPart(const CKvProdAsm* node) const {
  if (node == nullptr || node->GetKind() != CKvProduct::kPartDocument || node->GetSource().isFileMissing)
    return nullptr;
  return root_.GetLoader()->GetDocuments().OpenPart(node->GetSource());
}

// At most two parts are counted, however many links the group has: three links give 2, one link
// gives 1.
std::int32_t CKvWeldInside::GetPartCount() const { return IsValid() ? std::min(groupLinkCount_, 2) : 0; }

// One family of connectors lists the welded parts in order, the other the features made in them.
CKv_ERROR CKvWeldInside::CollectCellTags(std::int32_t part, std::int32_t& componentId,
                                         std::vector<std::int32_t>& tags) const {
  if (const CKv_ERROR result = CheckList(connection_, "_Connections"); result != CKV_DONE) return result;
  const auto componentOf = [](const Object* connector) {
    return Object::GetSignedId(Object::GetFather(connector));
  };
  std::multimap<std::int32_t, std::int32_t> byComponent;
  for (const Object* entry : ListedOnce(connection_, "_Connections")) {
    for (const Object* family : Listed(Referenced(entry, "_Connection"), "_ToConnectorsFamily")) {
      const auto connectors = Listed(family, "_ToConnectors");
      const Object* connector = nullptr;
      if (NameOf(family) == "Gen_Import_Ctor_Family") {
        // The part number picks the connector in this family, and the father of that connector
        // becomes the component that the feature family below searches for. The import family
        // therefore has to be met first.
        connector = ObjectAt(connectors, part);
        if (connector != nullptr) componentId = componentOf(connector);
      } else if (NameOf(family) == "Gen_Feat_Ctor_Family" && !connectors.empty()) {
        // The search stops before the last connector, so that the last one is taken when no
        // earlier one belongs to the component. The list must not be empty, or end() - 1 would be
        // invalid.
        connector = *std::ranges::find(connectors.begin(), connectors.end() - 1, componentId, componentOf);
      }
      if (connector != nullptr && Object::GetFather(connector) == nullptr) return CKV_OBJECT_MISSING;
      if (const auto name = GeometryNameIn(LinkTextOf(connector, "_TechnoLinkAttr"))) {
        // Filed under the component found so far, which a later entry can change.
        byComponent.emplace(componentId, DecodeCellTag(*name).value_or(0));
      }
    }
  }
  // Only the tags of the component found last are handed out. A multimap keeps equal keys in the
  // order of insertion, which ReadPreparations relies on to pair features with their results.
  for (auto [tag, end] = byComponent.equal_range(componentId); tag != end; ++tag) tags.push_back(tag->second);
  return CKV_DONE;
}

CKv_ERROR CKvWeldInside::LoadPart(std::int32_t part, std::int32_t& cellCount) {
  cellCount = 0;
  if (part < 0 || part >= GetPartCount()) return CKV_NOTHING;
  // Only a successful load is stored, so a part that failed is tried again at the next call, and
  // the part loaded before stays current.
  if (!parts_.entities.contains(part)) {
    std::int32_t componentId = 0;
    std::vector<std::int32_t> tags;
    if (const CKv_ERROR result = CollectCellTags(part, componentId, tags); result != CKV_DONE) return result;
    const CKvProdAsm* node = root_.FindNodeByObjectId(componentId);
    if (node == nullptr) return CKV_OBJECT_MISSING;
    CKvPart* document = OpenPart(node);
    if (document == nullptr) return CKV_VALUE_MISSING;
    if (FeaturesOf(*document) == nullptr) return CKV_NOTHING;

    std::vector<WeldPreparation> preparations;
    std::vector<CKvEntity*> cells;
    CKv_ERROR result = ReadPreparations(FeaturesOf(*document), tags, preparations);
    if (result == CKV_DONE) result = SelectPreparedCells(*document, preparations, cells);
    if (result != CKV_DONE) return result;
    parts_.entities[part] = std::move(cells);
  }
  parts_.current = part;
  cellCount = CountOf(parts_.entities[part]);
  return CKV_DONE;
}

CKv_ERROR CKvWeldInside::GetPartCell(std::int32_t index, CKvEntity*& cell, std::int32_t part) {
  cell = nullptr;
  std::int32_t count = 0;
  // Before any load current is -1, which LoadPart rejects as out of range. Whatever error LoadPart
  // gives, the caller sees CKV_NOTHING.
  return LoadPart(part == -1 ? parts_.current : part, count) == CKV_DONE ? parts_.Get(index, cell)
                                                                         : CKV_NOTHING;
}

// Counts the weld's own links, not those of its group, and includes entries of other types. These
// keep their index, but LoadLink answers CKV_NOTHING for them.
std::int32_t CKvWeldInside::GetLinkCount() const { return CountOf(Listed(described_, "_Links")); }

CKv_ERROR CKvWeldInside::LoadLink(std::int32_t link, std::int32_t& resultCount) {
  constexpr std::string_view kComponents = "Components:";
  resultCount = 0;
  if (!links_.entities.contains(link)) {
    const Object* object = ObjectAt(Listed(described_, "_Links"), link);
    const char* stored =
        Object::IsOfType(object, spec_type::kProductLink) ? LinkTextOf(object, "_TechnoPath") : nullptr;
    const auto name = GeometryNameIn(stored);
    // Has to stay ahead of the lines that cut the text: stored is null for an entry that is no
    // link, and a string_view cannot be made from null.
    if (!name) return CKV_NOTHING;
    // From "Components:A!B!ProdToRep:..." the head is "Components:A!B!", and the instance names
    // passed on are "A!B!". Without "ProdToRep:" the head is the whole text, which then must
    // itself end with '!'.
    const std::string_view head =
        std::string_view(stored).substr(0, std::string_view(stored).find("ProdToRep:"));
    const std::size_t mark = head.find(kComponents);
    if (mark == std::string_view::npos) return CKV_NOTHING;
    CKvPart* part = OpenPart(FindLinkedPartPath(root_, head.substr(mark + kComponents.size())));
    if (part == nullptr) return CKV_NOTHING;
    // An empty result is stored too, and gives CKV_DONE with a count of 0.
    links_.entities[link] = ResolveGeometryName(*part, *name);
  }
  links_.current = link;
  resultCount = CountOf(links_.entities[link]);
  return CKV_DONE;
}

CKv_ERROR CKvWeldInside::GetLinkResult(std::int32_t index, CKvEntity*& result, std::int32_t link) {
  result = nullptr;
  std::int32_t count = 0;
  return LoadLink(link == -1 ? links_.current : link, count) == CKV_DONE ? links_.Get(index, result)
                                                                         : CKV_NOTHING;
}

// The weld's group links to the part that holds the shapes of all its welds.
CKv_ERROR CKvWeldInside::OpenResultPart(CKvPart*& part, std::int32_t& shapeId) const {
  if (root_.GetLoader()->GetBlock(ContainerSlot::kWelds) == nullptr) return CKV_NOTHING;
  // Two steps up: the father of the weld is its joint, and the father of the joint its group.
  const Object* group = Object::GetFather(Object::GetFather(connection_));
  if (const CKv_ERROR result = CheckList(group, "_Links"); result != CKV_DONE) return result;
  const Objects links = LinksOf(group, "PrtR#");
  if (links.empty() || extension_ == nullptr) return CKV_VALUE_MISSING;
  std::string_view instances;
  // Only the missing attribute needs a test here. The other failures leave instances empty, for
  // which FindLinkedPartPath gives null, and the result is CKV_VALUE_MISSING.
  if (ReadLinkedInstances(links.back(), instances) == CKV_ATTRIBUTE_MISSING ||
      !Has(extension_, "AwmResultShape")) {
    return CKV_ATTRIBUTE_MISSING;
  }
  shapeId = RawIdOf(extension_, "AwmResultShape");
  part = shapeId == 0 ? nullptr : OpenPart(FindLinkedPartPath(root_, instances));
  return part == nullptr ? CKV_VALUE_MISSING : CKV_DONE;
}

CKv_ERROR CKvWeldInside::GetResultShape(CKvEntity*& body, CKvMaterialFeature*& material) {
  body = nullptr;
  material = nullptr;
  CKvPart* part = nullptr;
  std::int32_t id = 0;
  CKv_ERROR result = IsValid() ? OpenResultPart(part, id) : CKV_NOTHING;
  if (result != CKV_DONE) return result;
  // Fetched once and owned by the weld, so the pointer handed out lasts no longer than the weld.
  // It is set before the import is looked up and remains set when that fails.
  if (!material_ && part->HasPositionedMaterial()) part->GetMaterial(material_);
  material = material_.get();
  // The shape's id goes in by value and the same variable receives the id of the imported feature,
  // which the body is then looked up by.
  result = FindImport(part, id, id);
  if (result == CKV_DONE) body = FindResultBody(*part, id);
  return result;
}

CKv_ERROR CKvWeldInside::GetResultTessellation(const CKvBodyTess*& body) {
  body = nullptr;
  CKvPart* part = nullptr;
  std::int32_t id = 0;
  // Unlike GetResultShape, this does not ask for a known type; the way to the part needs only the
  // connection and its extension.
  CKv_ERROR result = OpenResultPart(part, id);
  if (result == CKV_DONE) result = FindImport(part, id, id);
  if (result == CKV_DONE) body = FindResultTessellation(*part, id);
  return result;
}

}  // namespace norvlumo::assembly
