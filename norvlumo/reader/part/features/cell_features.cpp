// Which feature a cell comes from.
#include <ranges>

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/entity_types.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/spec/spec_walk.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/features/feature_model.h"

using namespace norvlumo::features;

namespace {

// Any other node only joins the cells of its children.
bool IsMadeByItsFeature(const CKvMfBrpNode& node) {
  // The callers branch on this. If true, GetEntityFeaturePathName takes the feature index stored
  // in the node and ResolveNodeFeature stops there; if false, both have to go down to the
  // children.
  return node.GetKind() == CKvMfBrpNode::kCell || node.GetCodeByteCount() == 5 ||
         node.GetCodeByteCount() == 7;
}

// Keys end with their outermost position. One that is the end of the other comes neither before nor after
// it.
bool ComesBefore(const std::vector<std::int32_t>& key, const std::vector<std::int32_t>& other) {
  // Compares from the back, outermost position first, and the first difference decides: {3, 2}
  // comes before {1, 4} because 2 < 4. For {5, 2} and {2} one range runs out first, so the answer
  // is false both ways round. The four-iterator form of mismatch is needed because the keys differ
  // in length.
  const auto [left, right] = std::mismatch(key.rbegin(), key.rend(), other.rbegin(), other.rend());
  return left != key.rend() && right != other.rend() && *left < *right;
}

}  // namespace

// Null when the body has no scope as well as when its scope has no such cell, so callers need a
// single test.
const CKvMfBrpNode* CKvPartFeatureModel::FindNodeOfScope(std::int32_t cellTag, std::int32_t bodyTag) const {
  const CKvMfBrpScope* scope = naming_.FindScope(bodyTag);
  return scope == nullptr ? nullptr : scope->FindFirstNodeByGuidTag(cellTag);
}

// A node with flag bytes answers for itself. One without them belongs to the feature as soon as
// one of its direct children does; deeper levels are not looked at.
bool CKvPartFeatureModel::IsCellOfFeature(std::int32_t cellTag, std::int32_t bodyTag, std::int32_t id) const {
  const auto isOfFeature = [&](const CKvMfBrpNode* node) {
    if (node == nullptr) return false;
    const Feature* maker = FindFeature(node->GetFeatureIndex());
    // The id may name the feature that made the node or the result that this feature puts out, so
    // both are compared. ShapeFeatureOut is read when there is no ResultOUT.
    const Feature* result = Referenced(maker, "ResultOUT");
    if (result == nullptr) result = Referenced(maker, "ShapeFeatureOut");
    return node->GetFeatureIndex() == id || (result != nullptr && IdOf(result) == id);
  };
  const CKvMfBrpNode* node = FindNodeOfScope(cellTag, bodyTag);
  if (node == nullptr) return false;
  return node->GetFlagByteCount() > 0 ? isOfFeature(node)
                                      : std::ranges::any_of(node->GetChildren(), isOfFeature);
}

// Gives 0 when there is no node or when a mirror or rectangular pattern made it. If the id is
// neither the maker nor its ResultOUT, or the node has flag bytes, the node's own tag is the
// answer; otherwise it is that of the first child, or 0 without one.
std::int32_t CKvPartFeatureModel::GetResultNodeTag(std::int32_t cellTag, std::int32_t id,
                                                   std::int32_t bodyTag) const {
  const CKvMfBrpNode* node = FindNodeOfScope(cellTag, bodyTag);
  if (node == nullptr) return 0;
  const Feature* maker = FindFeature(node->GetFeatureIndex());
  if (IsAnyOf(maker, {kMirror, kRectPattern})) return 0;
  const bool isOwn = id == node->GetFeatureIndex() || id == IdOf(Referenced(maker, "ResultOUT"));
  if (!isOwn || node->GetFlagByteCount() > 0) return node->GetTag();
  return node->GetChild(0) == nullptr ? 0 : node->GetChild(0)->GetTag();
}

// The positions that lead from a feature to the root: in the chain of its body's results, then in the lists
// above. True when the feature is part of another one.
bool CKvPartFeatureModel::ComputeFeaturePositionKey(const Feature* feature, std::vector<std::int32_t>& key) {
  // Positions are pushed from the inside out, which is the order that ComesBefore relies on. Take
  // the third result in a body that is the operand of the fourth operation of another body, itself
  // second in the part's list: the key becomes {3, 1, 4, 2}.
  bool isInner = false;
  const Feature* origin = feature;
  std::int32_t position = 1;
  for (SpecWalk at(feature); at;) {
    const Feature* input = Referenced(at, "ResultIN");
    if (input == nullptr) input = Referenced(at, "ShapeFeatureIn");
    const Feature* father = FatherOf(at);
    origin = at;
    // Each step back along the inputs adds one, so a feature with two results before it ends at
    // position 3.
    if (input != nullptr) {
      ++position;
      at.MoveTo(OperationOf(input));
    } else {
      // A chain inside another feature pushes nothing, but the count still starts again at 1 for
      // the level above.
      if (father == nullptr || IsBody(father) || Is(father, kMechanicalPart)) key.push_back(position);
      position = 1;
      if (father == nullptr) return false;
      if (Is(father, kMechanicalPart)) break;
      isInner |= !IsBody(father);
      // An operand body is placed by the operation that uses it, so the walk goes on from that
      // operation and the extra 1 marks the level between. Any other father is simply climbed to.
      const auto operation = IsBody(father) ? FindOperandOperation(IdOf(father)) : std::nullopt;
      if (operation) key.push_back(1);
      origin = operation ? FindObject(*operation) : father;
      at.MoveTo(origin);
    }
    if (IsAnyOf(FatherOf(origin), {kMechanicalPart, kOpenBody})) break;
  }
  // Takes over where the result chains end. List indexes start at 0 and positions at 1; a member
  // missing from its father's list adds nothing, while a father without a list ends the key here
  // with false.
  for (SpecWalk at(origin); FatherOf(at) != nullptr; at.Up()) {
    if (Feature::FindValue(FatherOf(at), "_FtrList") == nullptr) return false;
    if (const std::int32_t index = GetFeatureListIndex(FatherOf(at), at); index != -1)
      key.push_back(index + 1);
  }
  return isInner;
}

// Goes down through the joining nodes and keeps the shown feature with the earliest position key.
// If none of those met is shown, the last one met is the answer, hidden or not.
const Feature* CKvPartFeatureModel::ResolveNodeFeature(const CKvMfBrpNode& node) {
  const Feature* first = nullptr;
  const Feature* last = nullptr;
  std::vector<std::int32_t> firstKey;
  // Seeding the set with null and the start node lets the one insert test below also drop missing
  // children and circles back to the start.
  std::unordered_set<const CKvMfBrpNode*> seen{nullptr, &node};
  // Reversed, because the stack is taken from the back and the children have to come out in their
  // stored order.
  std::vector<const CKvMfBrpNode*> pending(node.GetChildren().rbegin(), node.GetChildren().rend());
  while (!pending.empty()) {
    const CKvMfBrpNode* child = pending.back();
    pending.pop_back();
    if (!seen.insert(child).second) continue;
    if (!IsMadeByItsFeature(*child)) {
      pending.insert(pending.end(), child->GetChildren().rbegin(), child->GetChildren().rend());
      continue;
    }
    const Feature* maker = FindObject(child->GetFeatureIndex());
    // A maker that cannot be found ends the whole search, and what was found up to then stands.
    if (maker == nullptr) break;
    last = OperationOf(maker);
    if (!IsShownByVPGlobal(last)) continue;
    std::vector<std::int32_t> key;
    // The key stays that of the inner feature, while the feature it is part of is the one
    // reported.
    if (ComputeFeaturePositionKey(last, key)) last = FatherOf(last);
    // An empty firstKey leaves nothing to compare with, so the feature is taken. Later, equal keys
    // or keys of which one ends the other leave the earlier choice in place.
    if (!firstKey.empty() && !ComesBefore(key, firstKey)) continue;
    first = last;
    firstKey = std::move(key);
  }
  return first != nullptr ? first : last;
}

CKvPartFeatureModel::Name CKvPartFeatureModel::GetEntityFeaturePathName(std::int32_t cellTag,
                                                                        std::int32_t bodyTag) {
  const CKvMfBrpScope* scope = naming_.FindScope(bodyTag);
  const CKvMfBrpNode* node = scope == nullptr ? nullptr : scope->FindNodeByGuidTag(cellTag);
  if (node == nullptr) return std::nullopt;
  const Body* body = FindBody(bodyTag);
  const Feature* maker = nullptr;
  // Outside a solid group the feature of the scope stands for all its cells; the node above has
  // merely shown that the cell exists.
  if (body == nullptr || body->kind != norvlumo::entity_type::kSolidGroup) {
    maker = MakerOf(FindObject(scope->GetFeatureIndex()));
  } else {
    maker = IsMadeByItsFeature(*node) ? OperationOf(FindFeature(node->GetFeatureIndex()))
                                      : ResolveNodeFeature(*node);
  }
  return GetFeaturePathName(IdOf(maker), kAnyResult, false);
}

bool CKvPartFeatureModel::IsSketchCell(std::int32_t tag) const { return IsAnySketch(FindFeatureOfTag(tag)); }

// Gives -1 for a cell that is not of a sketch, otherwise 1 or 0. The ids of all used sketches are
// collected on the first call and kept in usedSketches_.
std::int32_t CKvPartFeatureModel::IsUsedSketchCell(std::int32_t tag) {
  if (!IsSketchCell(tag)) return -1;
  const auto collect = [&] {
    std::unordered_set<std::int32_t> sketches;
    for (std::int32_t position = 0; position < CKvSpecBlock::GetObjectCount(block_); ++position) {
      const Feature* user = CKvSpecBlock::GetObject(block_, position);
      // A body or set refers to its sketches as members, which is no use of them.
      if (FatherOf(user) == nullptr || IsBodyOrSet(user)) continue;
      for (std::int32_t i = 0; i < Feature::GetAttributeCount(user); ++i) {
        const CKvSpecAttribute* attribute = Feature::GetAttribute(user, i);
        if (EqualTexts(CKvSpecAttribute::GetName(attribute), "CurrentFeature")) continue;
        for (const Feature* used : CKvSpecVal::GetObjects(CKvSpecAttribute::GetValue(attribute))) {
          // What lies inside a sketch may refer back to it; that does not count either.
          if (IsAnySketch(used) && used != FatherOf(user)) sketches.insert(IdOf(used));
        }
      }
    }
    return sketches;
  };
  return norvlumo::MadeOnce(usedSketches_, collect).contains(naming_.GetFeatureIndexOfTag(tag));
}

std::int32_t CKvPartFeatureModel::FindNeighbourCellTag(std::int32_t entity) const {
  // No path without a circle is longer.
  std::size_t steps = record_.entities.size() * 2;
  // Goes down by first children until a reference of the child has the type of the current entity
  // but another tag, then follows first references to their end. Both loops draw on the same
  // steps, 20 for 10 entities, so a circle in either ends with -1.
  for (; steps > 0 && !GetEntityChildren(entity, record_).empty(); --steps) {
    const std::int32_t child = GetEntityChildren(entity, record_).front();
    for (std::int32_t other : GetEntityReferences(child, record_)) {
      if (GetEntityTypeCode(other, record_) != GetEntityTypeCode(entity, record_) ||
          GetEntityTag(other, record_) == GetEntityTag(entity, record_)) {
        continue;
      }
      for (; steps > 0 && !GetEntityReferences(other, record_).empty(); --steps) {
        other = GetEntityReferences(other, record_).front();
      }
      return steps > 0 ? GetEntityTag(other, record_) : -1;
    }
    entity = child;
  }
  return -1;
}
