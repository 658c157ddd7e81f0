// Which body a feature made, and which feature's body stands for one that has none. A scope of the naming
// stream ties the two: it names a feature and the tag of a body.

#include "norvlumo/format/backwards.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/entity_types.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/spec/spec_walk.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/features/feature_model.h"

using namespace norvlumo::features;

namespace {

// Its list has the folded solid, then the flat one.
bool ListsItsSheetMetalResult(const Feature* feature) {
  return CatalogOf(feature) == kSheetMetalParts || CatalogOf(feature) == kSheetMetalDesign;
}

}  // namespace

// The first tag of a feature's scopes that passes the test, or 0.
template <typename Test>
std::int32_t CKvPartFeatureModel::FindTagOfFeature(std::int32_t id, Test passes) const {
  // The first null scope ends the loop. A tag of 0 is passed over, since 0 is also the answer for
  // nothing found. The test is given null when FindBody has no body for the tag, so it has to
  // check for that.
  for (std::int32_t i = 0; const CKvMfBrpScope* scope = naming_.GetScopeOfFeature(id, i); ++i) {
    const std::int32_t tag = scope->GetGuidTag();
    if (tag != 0 && passes(tag, FindBody(tag))) return tag;
  }
  return 0;
}

bool CKvPartFeatureModel::HasSolidResult(const Feature* feature) const {
  const auto isSolid = [](std::int32_t, const Body* body) {
    return body != nullptr && body->beginsWithSolid;
  };
  return feature != nullptr && FindTagOfFeature(IdOf(feature), isSolid) != 0;
}

bool CKvPartFeatureModel::IsSolidTransformation(const Feature* feature) const {
  return IsTransformation(feature) && HasSolidResult(feature);
}

// A group that stores no points does not count, even if it begins with a solid. ChooseResult needs
// that difference to pick between an operation and its output.
bool CKvPartFeatureModel::HasPointBodyResult(std::int32_t id) const {
  const auto hasBox = [&](std::int32_t, const Body* body) {
    return body != nullptr && body->kind == norvlumo::entity_type::kSolidGroup &&
           GetBodyPointCount(body->entity, record_) > 0;
  };
  return FindTagOfFeature(id, hasBox) != 0;
}

bool CKvPartFeatureModel::HaveSameSolidCells(std::int32_t firstId, std::int32_t secondId) const {
  const auto solidsOf = [&](std::int32_t id) {
    // Only the first scope is looked at. The children are sorted further down because order does
    // not matter: {12, 7} and {7, 12} are the same cells.
    const CKvMfBrpScope* scope = naming_.GetScopeOfFeature(id, 0);
    const Body* body = scope == nullptr ? nullptr : FindBody(scope->GetGuidTag());
    std::vector<std::int32_t> solids;
    if (body == nullptr || body->kind != norvlumo::entity_type::kSolidGroup) return solids;
    const auto children = GetEntityChildren(body->entity, record_);
    solids.assign(children.begin(), children.end());
    std::ranges::sort(solids);
    return solids;
  };
  const std::vector<std::int32_t> first = solidsOf(firstId);
  // Two features without a solid group both give an empty list and must not pass as equal.
  return !first.empty() && first == solidsOf(secondId);
}

std::int32_t CKvPartFeatureModel::FindBodyTagOfFeature(std::int32_t id) const {
  // A tag without a Body still counts when it belongs to a cloud or, in a drawing, when it has an
  // entity. The answer is 0 when no tag does.
  return FindTagOfFeature(id, [&](std::int32_t tag, const Body* body) {
    return body != nullptr || clouds_.contains(tag) || (record_.drawing && GetEntityIndexOfTag(tag) != -1);
  });
}

std::int32_t CKvPartFeatureModel::FindFeatureIdOfTag(std::int32_t tag) const {
  if (record_.error == ReaderError::kPartContainer || record_.error == ReaderError::kBrepContainer) {
    // A failed container gives the negated error code in place of an id, so callers should test
    // for a negative value and not just for -1.
    return -static_cast<std::int32_t>(record_.error);
  }
  const CKvMfBrpScope* scope = naming_.FindScope(tag);
  if (scope == nullptr) return -1;
  return IdOf(FindUpwards(FindFeature(scope->GetFeatureIndex()), IsBodyOrSet));
}

// Lofts and sheet-metal features hold their solid in a feature of their own. -1 for any other.
std::int32_t CKvPartFeatureModel::FindInnerResult(const Feature* feature) const {
  const auto firstSolid = [&](auto candidates) {
    const auto found =
        std::ranges::find_if(candidates, [&](const Feature* one) { return HasSolidResult(one); });
    return found == candidates.end() ? -1 : IdOf(*found);
  };
  // For a loft the last output with a solid wins. The sheet-metal lists are read from the front,
  // so the folded solid is taken if it has a body, else the flat one.
  if (Is(feature, kGsmLoft)) return firstSolid(norvlumo::Backwards(All(feature, "ShapeFeatureOut")));
  if (ListsItsSheetMetalResult(feature)) return firstSolid(MembersOf(feature));
  if (!IsWallFeature(feature)) return -1;
  // A wall can refer to another wall, so the chain is followed to the first feature that is not
  // one. With W1 to W2 to S the answer is S, if S has a solid.
  SpecWalk at(feature);
  while (IsWallFeature(at)) at.MoveTo(Referenced(at, "ResultOUT_ShmFD"));
  return HasSolidResult(at) ? IdOf(at) : -1;
}

std::int32_t CKvPartFeatureModel::FindResultFeatureId(const Feature* feature) {
  // The rule asks about other features through results_.Ask and not by calling this method again,
  // so nested questions stay with the solver.
  return results_.Solve(feature, [this](const Feature* at) { return ApplyResultRule(at); });
}

std::int32_t CKvPartFeatureModel::ApplyResultRule(const Feature* feature) {
  const std::int32_t own = FindOwnResult(feature);
  return own != -1 ? own : FindLastListedResult(feature);
}

std::int32_t CKvPartFeatureModel::AskResultOfOutputs(const Feature* userFeature) {
  for (const Feature* output : norvlumo::Backwards(All(userFeature, "UdfOutputs"))) {
    // A result of 0 or below is no feature, so the search goes on to the output listed before.
    if (const std::int32_t result = output == nullptr ? -1 : results_.Ask(output); result > 0) return result;
  }
  return -1;
}

// An operation and its output can both have a body. The one that stores its box is the one that is shown.
std::int32_t CKvPartFeatureModel::ChooseResult(const Feature* operation, const Feature* output) {
  // The order of these tests matters. An output with a stored box wins at once; equal cells come
  // next and favour the operation before its box or operand is looked at.
  if (HasPointBodyResult(IdOf(output))) return IdOf(output);
  if (HaveSameSolidCells(IdOf(operation), IdOf(output))) return IdOf(operation);
  const bool hasBox = HasPointBodyResult(IdOf(operation));
  if (!hasBox && HasSolidResult(output)) return IdOf(output);
  const auto operand = block_ == nullptr ? std::nullopt : block_->GetOperands().Find(IdOf(operation));
  // Reached when the operation has a box or the output has no solid. A recorded operand hands over
  // its own result, and goes before the operation's box.
  if (operand) return results_.Ask(FindFeature(*operand));
  return hasBox ? IdOf(operation) : -1;
}

std::int32_t CKvPartFeatureModel::FindOwnResult(const Feature* feature) {
  const Feature* last = Referenced(feature, "ResultOUT");
  if (last == nullptr || !IsActive(last) || CatalogOf(last) == kBroken) return -1;
  if ((IsTransformation(last) || Is(last, kSolid)) && HasSolidResult(last)) return IdOf(last);
  // A user feature with outputs is answered by them alone: a -1 from them is final here, and the
  // tests below are not tried.
  if (Is(last, kUdfFeature) && !All(last, "UdfOutputs").empty()) return AskResultOfOutputs(last);
  if (const std::int32_t inner = FindInnerResult(last); inner != -1) return inner;
  const Feature* output = Referenced(last, "ResultOUT");
  const std::int32_t chosen = output == nullptr ? -1 : ChooseResult(last, output);
  // A loft for which nothing was chosen still stands for itself if it has a solid.
  return chosen < 0 && Is(last, kGsmLoft) && HasSolidResult(last) ? IdOf(last) : chosen;
}

std::int32_t CKvPartFeatureModel::FindLastListedResult(const Feature* feature) {
  // It carries over to the inactive features before a candidate.
  bool isCandidate = false;
  // Goes from the last member to the first. An active member sets the flag anew; from
  // kInactiveResultsVersion on, an inactive one can only raise it. With A inactive and then B
  // active, a candidate B without a result leaves the flag set, so A is tried too.
  for (const Feature* member : norvlumo::Backwards(MembersOf(feature))) {
    if (member == nullptr) continue;
    if (FindObject(IdOf(member)) == nullptr) {
      // A member that FindObject does not find breaks the carry-over, while broken members and
      // sets are skipped with the flag kept.
      isCandidate = false;
      continue;
    }
    if (CatalogOf(member) == kBroken || IsSet(member)) continue;

    // Inner results are looked up before the flag is tested, so they count whether or not the
    // member is a candidate.
    const std::int32_t inner = Is(member, kUdfFeature) ? AskResultOfOutputs(member) : FindInnerResult(member);
    if (inner != -1) return inner;
    if (Is(member, kGsmLoft) && HasList(member, "ShapeFeatureOut") && HasSolidResult(member))
      return IdOf(member);

    const Feature* output = Referenced(member, "ResultOUT");
    if (IsActive(member)) {
      isCandidate =
          CatalogOf(member) == kHybridShape ? IsSolidTransformation(member) : CatalogOf(member) != kSketches;
    } else if (specVersion_ < kInactiveResultsVersion) {
      isCandidate = false;
    } else if (output != nullptr) {
      isCandidate |= output != member && FindBodyTagOfFeature(IdOf(output)) != 0;
    } else {
      isCandidate |= IsSolidTransformation(member);
    }
    if (!isCandidate) continue;

    if (output != nullptr) {
      if (const std::int32_t chosen = ChooseResult(member, output); chosen != -1) return chosen;
    } else if ((IsTransformation(member) || Is(member, kSolid)) && HasSolidResult(member)) {
      return IdOf(member);
    }
  }
  return -1;
}

// Nothing when the member before it decides.
std::optional<std::int32_t> CKvPartFeatureModel::FindResultOfMember(const Feature* member) const {
  if (member == nullptr || CatalogOf(member) == kBroken) return std::nullopt;
  const Feature* output = Referenced(member, "ResultOUT");
  // From kInactiveResultsVersion on, an inactive member still answers if it refers to another
  // feature as its output or, without an output, is a transformation with a solid.
  if (!IsActive(member)) {
    const bool passesOn = output != nullptr ? output != member : IsSolidTransformation(member);
    if (specVersion_ < kInactiveResultsVersion || !passesOn) return std::nullopt;
  }

  if (Is(member, kUdfFeature)) {
    // A missing list leaves the answer to the member before. A list without a solid gives -1
    // below, which ends the search in FindResultInFeatureList.
    if (!HasList(member, "UdfOutputs")) return std::nullopt;
    for (const Feature* made : norvlumo::Backwards(All(member, "UdfOutputs"))) {
      if (HasSolidResult(Referenced(made, "ResultOUT"))) return IdOf(Referenced(made, "ResultOUT"));
      if (HasSolidResult(made)) return IdOf(made);
    }
    return -1;
  }
  if (const std::int32_t inner = FindInnerResult(member); inner != -1) return inner;
  if (Is(member, kGsmLoft)) {
    if (!HasList(member, "ShapeFeatureOut")) return std::nullopt;
    return HasSolidResult(member) ? IdOf(member) : -1;
  }
  if (ListsItsSheetMetalResult(member) || IsWallFeature(member)) return std::nullopt;

  if (HasSolidResult(output)) return IdOf(output);
  if (!HasSolidResult(member)) return std::nullopt;
  const Feature* input = Referenced(member, "ResultIN");
  const Feature* before = Referenced(input, "ResultOUT");
  // The member's own solid counts when it has no input, when the input is its own result, or when
  // the input's result has a solid.
  if (input == nullptr || before == input || HasSolidResult(before)) return IdOf(member);
  return std::nullopt;
}

std::int32_t CKvPartFeatureModel::FindResultInFeatureList(const Feature* body, std::int32_t position) const {
  if (record_.error == ReaderError::kPartContainer || position < 0) return -1;
  const FeatureList members = MembersOf(body);
  // The position is included and is cut to the list: with 5 members, position 2 takes the first 3
  // and position 9 takes all 5.
  const FeatureList upToPosition = members.first(std::min(std::size_t(position) + 1, members.size()));
  for (const Feature* member : norvlumo::Backwards(upToPosition)) {
    if (const auto result = FindResultOfMember(member)) return *result;
  }
  return -1;
}

std::int32_t CKvPartFeatureModel::IsFeatureActive(const Feature* feature) const {
  if (feature == nullptr || block_ == nullptr) return -1;
  if (CatalogOf(feature) == kSketches) return IsActive(feature);
  if (CatalogOf(feature) == kMechanicalModeler || IsSolidTransformation(feature)) return 1;
  // Each step on the way to the root has to be active. A body that an operation consumes leads to
  // that operation and not to its father, so an inactive operation makes the features in that body
  // inactive as well.
  for (SpecWalk at(feature); at && at != GetRoot();) {
    if (!IsActive(at)) return 0;
    const auto operation =
        CatalogOf(at) == kMechanicalModeler ? FindConsumingOperation(IdOf(at)) : std::nullopt;
    at.MoveTo(operation ? FindFeature(*operation) : FatherOf(at));
  }
  return IsActive(feature);
}

bool CKvPartFeatureModel::CanStandAlone(const Feature* feature) {
  constexpr SpecType kFirstCellFeature{kMechanicalModeler, "FeatureFSUR"};
  constexpr SpecType kLastCellFeature{kMechanicalModeler, "FeatureWIREFVERTEX"};

  const std::int32_t kind = Feature::GetKind(feature);
  if ((kind != Feature::kFeature && kind != Feature::kLiteral) ||
      EqualTexts(Feature::GetName(feature), "AxisSystem") ||
      (!IsActive(feature) && specVersion_ < kInactiveResultsVersion)) {
    return false;
  }
  if (IsSolidFeature(feature) ||
      ((IsTransformation(feature) || Is(feature, kGsmLoft)) && HasSolidResult(feature))) {
    // Solids are settled here and do not reach the catalog tests below. One that IsResultFeature
    // refuses can still stand alone as a kSolid directly in a set.
    return IsResultFeature(IdOf(feature)) || (Is(feature, kSolid) && IsSet(FatherOf(feature)));
  }
  const std::int32_t catalog = CatalogOf(feature);
  if (catalog == kHybridShape) return !Is(feature, kGsmDirection);
  if (catalog == kSketches || catalog == kSketchElements) {
    const std::int32_t index = Feature::GetTypeIndex(feature);
    // A support is judged by the sketch that is its father. Other sketch elements give null and
    // are refused, as is a sketch directly under a hole or generative tool.
    const Feature* sketch = index == kSketchSupport.index ? FatherOf(feature)
                            : index == kSketch.index      ? feature
                                                          : nullptr;
    return sketch != nullptr && !IsAnyOf(FatherOf(sketch), {kHole, kGenerativeTool});
  }
  if (IsBetween(feature, kFirstCellFeature, kLastCellFeature) || Has(feature, "ResultOUT")) return false;
  return catalog == kUnknown || catalog == kStyling ||
         (catalog == kLiterals && EqualTexts(Feature::GetName(feature), "GSMPlane"));
}

std::int32_t CKvPartFeatureModel::IsStandaloneResult(std::int32_t tag, std::int32_t mode) {
  if (record_.error == ReaderError::kPartContainer || record_.error == ReaderError::kBrepContainer) return -1;
  const bool asksStates = mode == kUnlessConsumed || mode == kUnlessUsedAnywhere;
  const Feature* feature = FindFeatureOfTag(tag);
  if (feature == nullptr || Feature::GetKind(feature) == Feature::kReference) return 0;
  if (!CanStandAlone(feature)) return 0;
  // The states are asked last, and just for the two modes that need them. kUnlessUsedAnywhere also
  // counts uses in plain sets, so it refuses whatever kUnlessConsumed refuses, and possibly more.
  return !asksStates || States().FindUser(feature, mode == kUnlessUsedAnywhere) == nullptr;
}
