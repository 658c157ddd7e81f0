#include "norvlumo/reader/core/spec/spec_tool_tree.h"

#include <algorithm>
#include <unordered_set>

#include "norvlumo/reader/core/spec/spec_block.h"

using Object = CKvSpecObject;

// A body lists either a feature or the solid that it makes.
CKvSpecFtrList::CKvSpecFtrList(CKvSpecObject* object) : object_(object), feature_(object) {
  Object* father = Object::GetFather(object);
  if (Object::IsOfType(object, spec_type::kSolid) && !Object::IsOfType(father, spec_type::kMechanicalTool)) {
    resultOut_ = object;
    feature_ = father;
  } else if (Object* result = Object::GetReferencedObject(object, "ResultOUT", 0);
             Object::IsOfType(result, spec_type::kSolid)) {
    resultOut_ = result;
  }
  if (resultOut_ != nullptr) resultIn_ = Object::GetReferencedObject(feature_, "ResultIN", 0);
  isInactive_ = Object::GetReferencedObject(feature_, "_MechModInactiveResultOUT", 0) != nullptr;
  isBooleanOperation_ = Object::IsBooleanOperation(feature_);
}

std::int32_t CKvSpecFtrList::GetObjectId(const CKvSpecFtrList* entry) {
  return entry == nullptr ? -1 : Object::GetSignedId(entry->object_);
}

CKvSpecObject* CKvSpecFtrList::GetFeature(const CKvSpecFtrList* entry) {
  return entry == nullptr ? nullptr : entry->feature_;
}

CKvSpecObject* CKvSpecFtrList::GetResultOut(const CKvSpecFtrList* entry) {
  return entry == nullptr ? nullptr : entry->resultOut_;
}

CKvSpecObject* CKvSpecFtrList::GetResultIn(const CKvSpecFtrList* entry) {
  return entry == nullptr ? nullptr : entry->resultIn_;
}

std::int32_t CKvSpecFtrList::GetFeatureId(const CKvSpecFtrList* entry) {
  return Object::GetSignedId(GetFeature(entry));
}
std::int32_t CKvSpecFtrList::GetResultOutId(const CKvSpecFtrList* entry) {
  return Object::GetSignedId(GetResultOut(entry));
}
std::int32_t CKvSpecFtrList::GetResultInId(const CKvSpecFtrList* entry) {
  return Object::GetSignedId(GetResultIn(entry));
}

std::int32_t CKvSpecFtrList::GetBodyId(const CKvSpecFtrList* entry) {
  return Object::GetBodyId(GetFeature(entry));
}

CKvSpecObject* CKvSpecFtrList::GetSecondOperand(const CKvSpecFtrList* entry) {
  return Object::GetReferencedObject(GetFeature(entry), "SecondOperand", 0);
}

CKvSpecObject* CKvSpecMechanicalTool::GetBodyObject(const CKvSpecMechanicalTool* tool) {
  return tool == nullptr ? nullptr : tool->body_;
}

const std::vector<CKvSpecMechanicalTool::KeyedEntry>& CKvSpecMechanicalTool::SortedEntries() const {
  if (isSorted_) return entries_;
  std::ranges::stable_sort(entries_, {}, &KeyedEntry::first);
  // From the back, so that the last of each key stays.
  const auto kept = std::unique(entries_.rbegin(), entries_.rend(),
                                [](const KeyedEntry& a, const KeyedEntry& b) { return a.first == b.first; });
  entries_.erase(entries_.begin(), kept.base());
  isSorted_ = true;
  return entries_;
}

CKvSpecFtrList* CKvSpecMechanicalTool::GetFtrListAt(std::int32_t index) const {
  const auto& entries = SortedEntries();
  const auto position = static_cast<std::size_t>(std::max(index, 0));
  return position < entries.size() ? entries[position].second : nullptr;
}

CKvSpecFtrList* CKvSpecMechanicalTool::FindFtrList(std::int32_t featureId) const {
  std::vector<const CKvSpecMechanicalTool*> pending{this};
  std::unordered_set<const CKvSpecMechanicalTool*> searched;
  while (!pending.empty()) {
    const CKvSpecMechanicalTool* tool = pending.back();
    pending.pop_back();
    const auto& entries = tool->SortedEntries();
    const auto found = std::ranges::lower_bound(entries, featureId, {}, &KeyedEntry::first);
    if (found != entries.end() && found->first == featureId) return found->second;
    if (searched.insert(tool).second) {
      pending.insert(pending.end(), tool->subTools_.rbegin(), tool->subTools_.rend());
    }
  }
  return nullptr;
}

CKvSpecFtrList* CKvSpecMechanicalTool::FindFtrListOfInput(const CKvSpecFtrList* entry) const {
  // Entries without a feature stand under the id that a missing input has.
  if (CKvSpecFtrList::GetResultIn(entry) == nullptr) return nullptr;
  return FindFtrList(CKvSpecFtrList::GetResultInId(entry));
}

bool CKvSpecMechanicalTool::HasSubToolBody(std::uint32_t id) const {
  return std::ranges::any_of(
      subTools_, [&](const CKvSpecMechanicalTool* tool) { return Object::GetId(tool->body_) == id; });
}

void CKvSpecMechanicalTool::AddSubTool(CKvSpecMechanicalTool* tool) {
  if (tool != nullptr) subTools_.push_back(tool);
}

void CKvSpecMechanicalTool::AddFtrList(CKvSpecFtrList* entry) {
  AddFtrList(CKvSpecFtrList::GetObjectId(entry), entry);
}

void CKvSpecMechanicalTool::AddFtrList(std::int32_t key, CKvSpecFtrList* entry) {
  if (entry == nullptr) return;
  if (!entries_.empty() && entries_.back().first >= key) isSorted_ = false;
  entries_.emplace_back(key, entry);
  ++entryCount_;
}

void CKvSpecMechanicalTool::AddFeature(CKvSpecObject* object) {
  // Templates, reference elements, rules, literals, materials and sketches make no solid.
  using namespace norvlumo::catalogs;
  constexpr norvlumo::Catalog kIgnoredCatalogs[] = {kUserFeatures, kWireframe, kRules,         kLiterals,
                                                    kMaterial,     kSketches,  kSketchElements};
  CKvSpecBlock* block = Object::GetBlock(object);
  if (block == nullptr || std::ranges::count(kIgnoredCatalogs, Object::GetCatalogIndex(object)) > 0) return;
  AddFtrList(block->AddFtrList(object));
}

const SpecToolTree::PathStep* SpecToolTree::FindPath(std::int32_t id) const {
  const auto found = paths.find(id);
  return found == paths.end() ? nullptr : found->second;
}
