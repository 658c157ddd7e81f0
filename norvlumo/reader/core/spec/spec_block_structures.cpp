// What a block derives from its objects: the roots, the tool tree with its feature lists, the feature in work
// and two maps for other containers.
#include <algorithm>
#include <map>
#include <set>

#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/core/spec/spec_details.h"
#include "norvlumo/reader/core/spec/spec_offsets.h"
#include "norvlumo/reader/core/spec/spec_walk.h"

namespace {

using Object = CKvSpecObject;

// Feature 0 is the catalog manager, never a root.
template <typename Test>
Object* FindRoot(const CKvSpecBlock* block, Test passes) {
  // The match with the lowest index wins. A null block counts 0 features, so neither it nor a
  // block holding just feature 0 enters the loop.
  for (std::int32_t i = 1; i < CKvSpecBlock::GetFeatureCount(block); ++i) {
    if (Object* feature = CKvSpecBlock::GetFeature(block, i); passes(feature)) return feature;
  }
  return nullptr;
}

// Gives 0 when the object has no details or no offsets were recorded for it. CollectTypeOffsets
// skips features that answer 0, while CollectComponentOffsets stores the 0 as it comes.
std::uint32_t StartupNumberOf(const Object* object) {
  const Object::Details* details = DetailsOf(object);
  return details == nullptr || !details->offsets ? 0 : (*details->offsets)[SpecObjectSlot::kStartupNumber];
}

}  // namespace

// The order matters: BuildToolFtrLists walks the tools that BuildToolTree has made, so it would
// find nothing if it ran first. Kinds other than the three named here get a root object and no
// more; the tool tree and its feature lists are made for a part alone.
void CKvSpecBlock::BuildDerivedStructures() {
  SetRootObject();
  const std::int32_t kind = stream_.GetKind();
  if (kind == CKvSpecStream::kPart || kind == CKvSpecStream::kProductOfWriter ||
      kind == CKvSpecStream::kProduct) {
    FindProductRoot();
    if (offsets_) CollectTypeOffsets();
  }
  if (kind == CKvSpecStream::kPart) {
    BuildToolTree();
    BuildToolFtrLists();
  }
}

void CKvSpecBlock::SetRootObject() {
  rootObject_ = FindRoot(
      this, [](const Object* at) { return IsPart(at) || Object::IsOfType(at, spec_type::kProduct); });
  // Runs on the root found by type, before the lone-feature rule below can replace it. For a
  // product root mainTool_ stays as it was.
  if (IsPart(rootObject_)) mainTool_ = Object::GetReferencedObject(rootObject_, "MainTool", 0);
  // A lone feature is the root, whatever it is.
  if (GetFeatureCount(this) == 2) rootObject_ = GetFeature(this, 1);
}

void CKvSpecBlock::FindProductRoot() {
  productRoot_ = FindRoot(this, [](const Object* at) { return Object::HasProperty(at, "IsRoot"); });
  if (offsets_) CollectComponentOffsets();
}

// Keeps the startup number of the first component of each name, also when that number is 0. With
// two components named alike and numbered 5 and 9, the entry holds 5, because try_emplace leaves
// an existing entry alone.
void CKvSpecBlock::CollectComponentOffsets() {
  const Object* literals = Object::GetReferencedObject(productRoot_, "_BOMRefLiterals", 0);
  // productRoot_ is dereferenced further down, which is reached only when the literals were found
  // through it.
  if (literals == nullptr) return;
  const auto components = Object::GetReferencedObjects(literals, "Components");
  // The count is the length of the list as stored, repeated components included, and is written
  // only when the root has offsets of its own.
  if (const auto& offsets = productRoot_->EnsureDetails().offsets) {
    (*offsets)[SpecObjectSlot::kComponentCount] = static_cast<std::uint32_t>(components.size());
  }
  // A component is searched once and a name copied once, however often they are listed.
  std::set<const Object*> seen;
  // Compares addresses, not text. Two equal names at different addresses both pass this set, and
  // the string key of componentStartups then merges them.
  std::set<const char*> names;
  for (const Object* component : components) {
    const char* name = seen.insert(component).second ? Object::GetComponentTypeName(component) : nullptr;
    if (name == nullptr || !names.insert(name).second) continue;
    offsets_->componentStartups.try_emplace(name, StartupNumberOf(component));
  }
}

// Keeps the largest startup number for each type name: features numbered 4, 9 and 7 of one type
// leave 9. Features without a number are passed over, so a type that has no numbered feature gets
// no entry at all.
void CKvSpecBlock::CollectTypeOffsets() {
  // A name is copied once, however many features have it.
  std::map<const char*, std::uint32_t*> entries;
  for (std::int32_t i = 1; i < GetFeatureCount(this); ++i) {
    const Object* feature = GetFeature(this, i);
    const char* type = Object::GetTypeName(feature);
    if (type == nullptr || StartupNumberOf(feature) == 0) continue;
    // A reference to the cached pointer, so that the assignment below fills the cache too. The
    // pointer stays valid while more names are added because std::map never moves its elements,
    // and equal texts at different addresses end at the same entry.
    std::uint32_t*& largest = entries[type];
    if (largest == nullptr) largest = &offsets_->typeStartups[type];
    *largest = std::max(*largest, StartupNumberOf(feature));
  }
}

void CKvSpecBlock::BuildToolTree() {
  // Searches for the part anew, since rootObject_ may be a product or a lone feature of another
  // type. Without a part the tree is not built.
  if (const Object* part = FindRoot(this, IsPart)) toolTree_.Build(*this, *part);
}

void CKvSpecBlock::BuildToolFtrLists() {
  for (CKvSpecMechanicalTool& tool : toolTree_.tools) {
    const Object* body = CKvSpecMechanicalTool::GetBodyObject(&tool);
    for (const Object* listed : Object::GetReferencedObjects(body, "_FtrList")) {
      if (listed == nullptr) continue;
      // The entry is null when the object can't be found by its id, or when an earlier tool or an
      // earlier place in the same list has already claimed it. An object listed by two tools thus
      // has its entry with the first one.
      CKvSpecFtrList* entry = AddFtrList(FindObject(this, Object::GetId(listed)));
      tool.AddFtrList(CKvSpecFtrList::GetFeatureId(entry), entry);
    }
  }
}

CKvSpecFtrList* CKvSpecBlock::AddFtrList(CKvSpecObject* object) {
  if (object == nullptr) return nullptr;
  // The entry is constructed in place and only for a new id. Rehashing an unordered_map does not
  // move its elements, so the pointer handed out survives later additions.
  const auto [entry, isNew] = ftrLists_.try_emplace(Object::GetSignedId(object), object);
  return isNew ? &entry->second : nullptr;
}

const CKvSpecBlock* CKvSpecBlock::GetPartBlock(const CKvSpecBlock* block) {
  if (block == nullptr || block->isDrawing_ || block->document_ == nullptr) return nullptr;
  return block->document_->GetPartBlock();
}

CKvSpecObject* CKvSpecBlock::GetRootObject(const CKvSpecBlock* block) {
  return block == nullptr ? nullptr : block->rootObject_;
}

CKvSpecObject* CKvSpecBlock::GetMainTool(const CKvSpecBlock* block) {
  return block == nullptr ? nullptr : block->mainTool_;
}

CKvSpecObject* CKvSpecBlock::GetProductRoot(const CKvSpecBlock* block) {
  return block == nullptr ? nullptr : block->productRoot_;
}

// Leaves index and id untouched for a null block and when the search fails, so callers should set
// them beforehand. The search runs on the first call and its result is kept in currentFeature_.
void CKvSpecBlock::GetCurrentFeature(CKvSpecBlock* block, std::int32_t& index, std::int32_t& id) {
  if (block == nullptr) return;
  // Held over the comparison, the search and the copying out, so that no thread sees a
  // half-written pair.
  const std::lock_guard lock(block->currentFeatureLock_);
  const CurrentFeature& current = block->currentFeature_;
  // The default pair {-2, -1} means that nothing has been found yet. A search that finds no
  // feature leaves it so, and the next call searches again.
  if (current == CurrentFeature{} && !block->FindCurrentFeature()) return;
  index = current.index;
  id = current.id;
}

// What a failed search has found stays, and later calls hand it out.
bool CKvSpecBlock::FindCurrentFeature() {
  const auto isMechanical = [](const Object* at) {
    return Object::GetCatalogIndex(at) == norvlumo::catalogs::kMechanicalModeler;
  };
  const Object* feature = Object::GetReferencedObject(rootObject_, "CurrentFeature", 0);
  if (feature == nullptr) feature = Object::GetReferencedObject(rootObject_, "MainTool", 0);
  if (feature == nullptr) return false;
  // A body in work has no position in a list: body 40 gives index -1 and id 40.
  if (isMechanical(feature)) {
    currentFeature_ = {-1, Object::GetSignedId(feature)};
    return true;
  }

  // A provisional value: the index holds the feature's own id until a position in the list
  // replaces it. Feature 57 in body 40, when missing from that body's list, ends as index 57 and
  // id 40.
  currentFeature_.index = Object::GetSignedId(feature);
  // Climbs to the object whose father is a body. A feature nested deeper, such as one beneath a
  // listed operation, is represented by that object, which is what the list is searched for.
  const Object* listed =
      FindUpwards(feature, [&](const Object* at) { return isMechanical(Object::GetFather(at)); });
  if (listed == nullptr) return false;
  const Object* body = Object::GetFather(listed);
  currentFeature_.id = Object::GetSignedId(body);
  if (Object::FindAttribute(body, "_FtrList") == nullptr) return false;
  const auto list = Object::GetReferencedObjects(body, "_FtrList");
  // Searches from the back, so of several occurrences the last one counts. In a list of 5 with the
  // object at places 1 and 3, rend() - last is 4 and the index becomes 3.
  const auto last = std::find(list.rbegin(), list.rend(), listed);
  if (last != list.rend()) currentFeature_.index = static_cast<std::int32_t>(list.rend() - last - 1);
  return true;
}

std::int32_t CKvSpecBlock::GetBodyListCount(const CKvSpecBlock* block) {
  return block == nullptr ? 0 : static_cast<std::int32_t>(block->toolTree_.bodyList.size());
}

std::int32_t CKvSpecBlock::GetBodyListId(const CKvSpecBlock* block, std::int32_t index) {
  // Covers a null block as well, whose count of 0 leaves no valid index.
  if (index < 0 || index >= GetBodyListCount(block)) return -1;
  return block->toolTree_.bodyList[static_cast<std::size_t>(index)];
}

const SpecToolTree::PathStep* CKvSpecBlock::FindPath(const CKvSpecBlock* block, std::int32_t id) {
  return block == nullptr ? nullptr : block->toolTree_.FindPath(id);
}

std::int32_t CKvSpecBlock::GetToolPathLength(const CKvSpecBlock* block, std::int32_t id) {
  // A null block answers 0, unlike a block that has no path for the id, which answers -1.
  if (block == nullptr) return 0;
  const auto* path = FindPath(block, id);
  return path == nullptr ? -1 : path->length;
}

std::int32_t CKvSpecBlock::GetToolPathId(const CKvSpecBlock* block, std::int32_t id, std::int32_t index) {
  // The chain starts at the innermost step and leads outwards, and a step of length n stands at
  // index n - 1. For the path 10, 20, 30 the walk starts at 30 with length 3; index 0 goes out to
  // length 1 and gives 10, and index 3 matches no step and gives -1.
  const auto* step = FindPath(block, id);
  while (step != nullptr && step->length - 1 != index) step = step->outer;
  return step == nullptr ? -1 : step->id;
}

std::int32_t CKvSpecBlock::GetEnclosingToolId(const CKvSpecBlock* block, std::int32_t id) {
  const auto* path = FindPath(block, id);
  return path == nullptr ? -1 : path->id;
}

std::int32_t CKvSpecBlock::FindVisibleTool(const CKvSpecBlock* block, std::int32_t id) {
  const auto* path = FindPath(block, id);
  return path == nullptr ? -1 : path->visibleId;
}

std::int32_t CKvSpecBlock::GetMechanicalToolCount(const CKvSpecBlock* block) {
  return block == nullptr ? 0 : static_cast<std::int32_t>(block->toolTree_.tools.size());
}

CKvSpecMechanicalTool* CKvSpecBlock::GetMechanicalTool(const CKvSpecBlock* block, std::int32_t index) {
  if (index < 0 || index >= GetMechanicalToolCount(block)) return nullptr;
  // Hands out the block's own element, not a copy, so changes made through the pointer show in
  // later answers.
  return const_cast<CKvSpecMechanicalTool*>(&block->toolTree_.tools[static_cast<std::size_t>(index)]);
}

CKvSpecMechanicalTool* CKvSpecBlock::FindMechanicalTool(const CKvSpecBlock* block, std::int32_t bodyId) {
  if (block == nullptr) return nullptr;
  const auto found = block->toolTree_.toolsByBody.find(bodyId);
  return found == block->toolTree_.toolsByBody.end() ? nullptr : found->second;
}

// Goes from the feature to the id of its body and from there to the tool. Null means that either
// the feature or a tool for its body is absent.
CKvSpecMechanicalTool* CKvSpecBlock::FindMechanicalToolOfFeature(const CKvSpecBlock* block,
                                                                 std::int32_t featureId) {
  const Object* feature = FindFeature(block, static_cast<std::uint32_t>(featureId));
  return feature == nullptr ? nullptr : FindMechanicalTool(block, Object::GetBodyId(feature));
}

// Gives the object itself when no tool has it as a sub-body, so a result equal to the argument
// means that there is no parent.
const CKvSpecObject* CKvSpecBlock::FindParentToolBody(const CKvSpecBlock* block,
                                                      const CKvSpecObject* object) {
  if (block == nullptr) return nullptr;
  for (const CKvSpecMechanicalTool& tool : block->toolTree_.tools) {
    if (tool.HasSubToolBody(Object::GetId(object))) return CKvSpecMechanicalTool::GetBodyObject(&tool);
  }
  return object;
}

std::int32_t CKvSpecBlock::GetFtrListCount(const CKvSpecBlock* block) {
  return block == nullptr ? 0 : static_cast<std::int32_t>(block->ftrLists_.size());
}

CKvSpecFtrList* CKvSpecBlock::FindFtrList(const CKvSpecBlock* block, std::int32_t id) {
  if (block == nullptr) return nullptr;
  const auto found = block->ftrLists_.find(id);
  return found == block->ftrLists_.end() ? nullptr : const_cast<CKvSpecFtrList*>(&found->second);
}

CKvIdMap CKvSpecBlock::ListTechnoResults() const {
  CKvIdMap results;
  const ReaderError error = GetContainerErrorCode(*record_);
  // The error code serves here to tell the kind of container. For these two the map is empty, and
  // FindTechnoResult answers 0 for every body.
  if (error == ReaderError::kPartContainer || error == ReaderError::kTechnoResultContainer) return results;
  for (std::int32_t i = 0; i < GetFeatureCount(this); ++i) {
    const Object* feature = GetFeature(this, i);
    if (!Object::IsOfType(feature, spec_type::kTechnoResultBody)) continue;
    const auto body = Object::FindInt(feature, "TechnoResultBodyId");
    // A missing flag is an empty optional, which does not equal 0, so such a feature is left out
    // just like an imported one.
    if (body && Object::FindInt(feature, "TechnoResultIsImport") == 0)
      results.Insert(*body, Object::GetSignedId(feature));
  }
  return results;
}

std::int32_t CKvSpecBlock::FindTechnoResult(CKvSpecBlock* block, std::int32_t bodyId) {
  if (block == nullptr) return 0;
  return norvlumo::MadeOnce(block->technoResults_, [&] { return block->ListTechnoResults(); })
      .Find(bodyId)
      .value_or(0);
}

// Not part of BuildDerivedStructures: until it is called, FindMappedId answers -1. A feature
// enters the map only after passing each test below, and just its first extension is looked at.
void CKvSpecBlock::BuildRedirectionMap() {
  const ReaderError error = GetContainerErrorCode(*record_);
  if (error == ReaderError::kProductContainer || error == ReaderError::kProductTtrs) return;
  for (std::int32_t i = 0; i < GetFeatureCount(this); ++i) {
    const Object* feature = GetFeature(this, i);
    if (!Object::IsOfType(feature, spec_type::kExtension) || !Object::GetExternalLink(feature)) continue;
    const Object* extension = Object::GetReferencedObject(feature, "ListOfExtensions", 0);
    if (!EqualTexts(Object::GetName(extension), "CATTPSExtension")) continue;
    const CKvRawData* link = CKvSpecAttribute::GetRawData(Object::FindAttribute(extension, "TPSSets"), 0);
    const auto set = static_cast<std::uint32_t>(CKvRawData::GetReferencedId(link));
    // An id of 0 stands for no set. Any other must belong to a reference object of this block, or
    // the feature is not mapped.
    if (set != 0 && FindReference(this, set) != nullptr) {
      redirections_.Insert(feature->GetExternalLinkId(), Object::GetSignedId(feature));
    }
  }
}

std::int32_t CKvSpecBlock::FindMappedId(const CKvSpecBlock* block, std::int32_t linkId) {
  return block == nullptr ? -1 : block->redirections_.Find(linkId).value_or(-1);
}
