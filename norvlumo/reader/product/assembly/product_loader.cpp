/*
 * Holds one product document and answers questions about its objects by pointer or by id.
 * ReadContainers has to succeed first, as the answers come from the blocks it loads. Near its end
 * it calls ReadMaterialBlock, ReadExtensionBlocks and LoadWeldExtensions, which index features of
 * other containers by their external link id; FindMaterialIndex, FindWeldExtension and
 * ReadInstanceExtensions then search these maps. Attributes, representations, parameters and
 * design tables are instead worked out on request and kept per object.
 */
#include "norvlumo/reader/product/assembly/product_loader.h"

#include <algorithm>
#include <unordered_set>

#include "norvlumo/format/type_table.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/container/document_survey.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/product/assembly/linked_documents.h"
#include "norvlumo/reader/product/manikin/manikin_records.h"

using namespace norvlumo::assembly;
using norvlumo::MadeOnce;

namespace {

using norvlumo::features::IsParameterSet;
using norvlumo::literal_type::kRelationSet;

// A set or list gives its size, then its members.
void AddParameterSet(const Object* top, std::unordered_set<const Object*>& seen, Objects& parameters) {
  if (!seen.insert(top).second) return;
  // The test decides only whether a nested set is opened: one seen before still gives its size,
  // but its members are not followed again. A top that is no set makes an empty tree and stands
  // for itself below.
  const ObjectTree tree(IsParameterSet(top) ? top : nullptr, "Components", [&](const Object* object) {
    return IsParameterSet(object) && seen.insert(object).second;
  });
  for (const Object* object : tree.All().empty() ? Objects{top} : tree.All()) {
    // A set S with the literals p and q gives the size of S, then p, then q. What is not in the
    // literals catalog is dropped.
    const Object* parameter = IsParameterSet(object) ? Referenced(object, "Size") : object;
    if (Object::GetCatalogIndex(parameter) == norvlumo::catalogs::kLiterals) parameters.push_back(parameter);
  }
}

// The kinds are tried in order: integer, real, text. A value with none of them gives a default
// result.
decltype(ExtensionAttributeStruct::value) FirstElementOf(const CKvSpecVal* value) {
  if (CKvSpecVal::CountOfKind(value, SpecValueKind::kInt) > 0) return CKvSpecVal::GetInt(value, 0);
  if (CKvSpecVal::CountOfKind(value, SpecValueKind::kDouble) > 0) return CKvSpecVal::GetDouble(value, 0);
  if (const char* text = CKvSpecVal::GetText(value, 0)) return text;
  return {};
}

}  // namespace

// The documents are kept by reference and search_ points to their finder, so they must outlive
// this object.
CKvProdApp::CKvProdApp(LinkedDocuments& documents, const char* path, bool isTopLevel)
    : DocumentContents(isTopLevel && documents.GetSettings().recordOffsets ? CKvDocProp::Mode::kKeptLinks
                                                                           : CKvDocProp::Mode::kProperties),
      documents_(documents),
      path_(documents.GetTexts().KeepPath(path)),
      isTopLevel_(isTopLevel) {
  record_.options = documents.GetSettings().options;
  record_.skipPreview = documents.GetSettings().structureOnly;
  search_.folder = norvlumo::platform::PlainFolderPath(FolderOf(path)).c_str();
  search_.finder = &documents.GetFinder();
}

CKvProdApp::~CKvProdApp() = default;

std::string CKvProdApp::GetReleaseText() const {
  const norvlumo::Release release = record_.release;
  const bool isKnown = release >= norvlumo::kOldestRelease && release <= norvlumo::kLatestRelease;
  return isKnown ? "Version 5 Release " + std::to_string(Number(release)) : "Unknown Version";
}

std::optional<KvIdentifier> CKvProdApp::GetIdentifier(ContainerSlot slot) const {
  const auto found = identifiers_.find(slot);
  return found == identifiers_.end() ? std::nullopt : std::optional(found->second);
}

const Object* CKvProdApp::FindObject(std::int32_t id) const {
  return ObjectWithId(GetBlock(ContainerSlot::kProduct), id);
}

const InstanceAttributes& CKvProdApp::AttributesOf(const Object& object) {
  // The attributes are built in place, on the first call for the object only. An unordered_map
  // does not move its elements when it grows, so references given out earlier stay valid.
  return attributes_.try_emplace(&object, *this, object).first->second;
}

const Representations& CKvProdApp::RepresentationsOf(const Object& product) {
  return MadeOnce(representations_, &product,
                  [&] { return ReadRepresentations(&product, GetDocProp(), documents_.GetTexts()); });
}

const Objects& CKvProdApp::CollectParameters(const Object& product) {
  return MadeOnce(parameters_, &product, [&] {
    Objects parameters;
    std::unordered_set<const Object*> seen;
    for (const Object* literal : Listed(&product, "_AttrForLiterals"))
      AddParameterSet(literal, seen, parameters);
    return parameters;
  });
}

const Objects& CKvProdApp::CollectDesignTables(const Object& product) {
  return MadeOnce(designTables_, &product, [&] { return FindDesignTables(product); });
}

// Those of the sets of relations that the product lists, then of those inside them in the order of the block.
Objects CKvProdApp::FindDesignTables(const Object& product) {
  // One pass over the block serves all products of the document. Sets with the same father keep
  // the order of the block, since a multimap adds equal keys at the end of their range.
  if (!relationSets_) {
    std::multimap<const Object*, const Object*> byFather;
    const CKvSpecBlock* block = GetBlock(ContainerSlot::kProduct);
    for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(block); ++i) {
      const Object* object = CKvSpecBlock::GetObject(block, i);
      if (Object::IsOfType(object, kRelationSet)) byFather.emplace(Object::GetFather(object), object);
    }
    relationSets_ = std::move(byFather);
  }

  Objects sets, tables;
  std::unordered_set<const Object*> seen;
  // One seen set serves both lists, drops duplicates and stops loops among nested sets.
  const auto add = [&](const Object* object, const SpecType& type, Objects& list) {
    if (Object::IsOfType(object, type) && seen.insert(object).second) list.push_back(object);
  };
  for (const Object* literal : Listed(&product, "_AttrForLiterals")) add(literal, kRelationSet, sets);
  const std::ptrdiff_t listed = std::ssize(sets);
  // add may append to sets during this walk, which is how deeper levels are reached. It goes by
  // index because growth would invalidate iterators.
  for (std::size_t i = 0; i < sets.size(); ++i) {
    for (auto [inner, end] = relationSets_->equal_range(sets[i]); inner != end; ++inner) {
      add(inner->second, kRelationSet, sets);
    }
  }
  // Only the part found by the walk is sorted. If the product lists A and B, and C at position 7
  // and D at 5 lie inside them, the order is A, B, D, C.
  std::ranges::sort(sets.begin() + listed, sets.end(), {}, &Object::GetPosition);
  for (const Object* set : sets) {
    for (const Object* relation : Listed(set, "Components")) add(relation, spec_type::kDesignTable, tables);
  }
  return tables;
}

// The material lies in this document's container, or in the document of a link.
bool CKvProdApp::HasMaterial(const Object* positionedMaterial) const {
  const auto container = ContainerOf(BytesOf(RawLinkOf(positionedMaterial, "MaterialLink")));
  if (!container || NameOf(positionedMaterial) != "PositionedMaterial") return false;
  // A missing AsLink counts as 0: the material must then be in the container loaded as kMaterial.
  if (Object::FindInt(positionedMaterial, "AsLink").value_or(0) == 0) {
    return container == GetIdentifier(ContainerSlot::kMaterial);
  }
  const auto linked = GetLinkIdentifier(Object::FindInt(positionedMaterial, "MaterialLink").value_or(-1));
  // The first byte of the link's identifier is not compared. The empty test has to come first, as
  // subspan(1) of an empty span is undefined.
  return !linked.empty() && std::ranges::equal(linked.subspan(1), *container);
}

void CKvProdApp::ReadMaterialBlock() {
  for (const Object* bearer : FeaturesOfType(GetBlock(ContainerSlot::kMaterial), spec_type::kExtension)) {
    for (const Object* extension : Listed(bearer, "ListOfExtensions")) {
      if (NameOf(extension) == "PositionedMaterialExtension" &&
          HasMaterial(Referenced(extension, "PositionedMaterialLink"))) {
        // If several extensions pass for one id, the last one read stays.
        materials_[bearer->GetExternalLinkId()] = Object::GetSignedId(extension);
      }
    }
  }
}

std::optional<std::int32_t> CKvProdApp::FindMaterialIndex(std::int32_t id) const {
  const auto found = materials_.find(id);
  return found == materials_.end() ? std::nullopt : std::optional(found->second);
}

void CKvProdApp::ReadExtensionBlocks() {
  using Attribute = ExtensionAttributeStruct;
  constexpr std::pair<ContainerSlot, Attribute::Discipline> kDisciplines[] = {
      {ContainerSlot::kPiping, Attribute::kPiping},
      {ContainerSlot::kHanger, Attribute::kHanger},
      {ContainerSlot::kMultiDiscipline, Attribute::kMultiDiscipline},
      {ContainerSlot::kEquipment, Attribute::kEquipment},
      {ContainerSlot::kElectrical, Attribute::kElectrical},
      {ContainerSlot::kHvac, Attribute::kHvac}};
  // Entries of equal id stay in the order of this table, and that decides conflicts in
  // ReadInstanceExtensions: a name found under both piping and hanger keeps the piping value.
  for (const auto& [slot, discipline] : kDisciplines) {
    for (const Object* feature : FeaturesOfType(GetBlock(slot), spec_type::kExtension)) {
      extensions_.emplace(feature->GetExternalLinkId(), Extension{discipline, feature});
    }
  }
}

void CKvProdApp::ReadInstanceExtensions(std::int32_t id,
                                        std::map<std::string_view, ExtensionAttributeStruct>& into) const {
  std::unordered_set<const Object*> seen;
  for (auto [entry, end] = extensions_.equal_range(id); entry != end; ++entry) {
    for (const Object* extension : Listed(entry->second.feature, "ListOfExtensions")) {
      // An extension listed by several features counts once, with the discipline of the first.
      if (!seen.insert(extension).second) continue;
      for (std::int32_t i = 0; i < Object::GetAttributeCount(extension); ++i) {
        const CKvSpecAttribute* attribute = Object::GetAttribute(extension, i);
        const char* name = CKvSpecAttribute::GetName(attribute);
        if (name == nullptr) continue;
        // The key only views the attribute's name, so that text must outlive the map.
        into.insert(
            {name, {name, entry->second.discipline, FirstElementOf(CKvSpecAttribute::GetValue(attribute))}});
      }
    }
  }
}

void CKvProdApp::LoadWeldExtensions() {
  for (const Object* bearer : FeaturesOfType(GetBlock(ContainerSlot::kWelds), spec_type::kExtension)) {
    const Object* extension = Referenced(bearer, "ListOfExtensions");
    if (Object::IsOfType(extension, spec_type::kWeld)) welds_[bearer->GetExternalLinkId()] = extension;
  }
}

const Object* CKvProdApp::FindWeldExtension(std::int32_t id) const {
  const auto found = welds_.find(id);
  return found == welds_.end() ? nullptr : found->second;
}
