// The one result that stands for each body. The feature in work decides it for the bodies around that
// feature: what comes after it is not applied yet.

#include "norvlumo/format/backwards.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/features/feature_model.h"

using namespace norvlumo::features;

// One mechanical tool among the bodies around the current feature is enough; the body that holds
// the feature is tested last.
bool CKvPartFeatureModel::IsOfMechanicalStyle() const {
  const std::int32_t bodyId = Feature::GetBodyId(GetCurrentFeature());
  for (const auto* step = CKvSpecBlock::FindPath(block_, bodyId); step != nullptr; step = step->outer) {
    if (Is(FindFeature(step->id), kMechanicalTool)) return true;
  }
  return Is(FindFeature(bodyId), kMechanicalTool);
}

// Starts at the body that holds the current feature and works outwards. A resultId of -1 says that
// the body is decided but shows nothing. Without a current feature the list is empty, and
// CollectResultFeatures decides each body by itself.
std::vector<CKvPartFeatureModel::BodyResult> CKvPartFeatureModel::CollectBodyResults() {
  // Its outermost hybrid body shows the operation that holds the feature in work.
  constexpr norvlumo::SpecVersion kEagerVersion = norvlumo::kSpecR14;

  std::vector<BodyResult> results;
  const Feature* current = GetCurrentFeature();
  if (current == nullptr) return results;
  const std::int32_t bodyId = Feature::GetBodyId(current);
  const Feature* body = FindFeature(bodyId);
  const bool isMechanical = IsOfMechanicalStyle();
  // A Boolean operation after the position has not used up its operand yet, so the operand body
  // still shows its own last result.
  const auto addOperandsAfter = [&](const Feature* holder, std::int32_t position) {
    if (!isMechanical) return;
    const FeatureList members = MembersOf(holder);
    // With five members, position 2 leaves members 3 and 4, position 4 leaves none, and position
    // -1 leaves all. The limit keeps subspan within the list.
    const std::size_t after = std::min<std::size_t>(position + 1, members.size());
    for (const Feature* member : norvlumo::Backwards(members.subspan(after))) {
      const auto id =
          Feature::IsBooleanOperation(member) ? block_->GetOperands().Find(IdOf(member)) : std::nullopt;
      const Feature* operand = id ? FindFeature(*id) : nullptr;
      if (operand != nullptr)
        results.push_back({*id, FindResultInFeatureList(operand, LastPositionIn(operand))});
    }
  };

  const std::int32_t position = current == body ? LastPositionIn(body) : GetFeatureListIndex(body, current);
  if (IsBody(body)) {
    const Feature* output =
        current == body || CatalogOf(current) == kBroken ? nullptr : Referenced(current, "ResultOUT");
    // An active Boolean operation has no fallback: without a solid output its body gets -1, not an
    // earlier result.
    if (Feature::IsBooleanOperation(current) && IsActive(current)) {
      results.push_back({bodyId, HasSolidResult(output) ? IdOf(output) : -1});
    } else if (HasSolidResult(output) && IsActive(output)) {
      results.push_back({bodyId, IdOf(output)});
    } else {
      results.push_back({bodyId, FindResultInFeatureList(body, position)});
    }
  }
  addOperandsAfter(body, position);

  std::int32_t innerId = bodyId;
  // innerId takes the id of the step before the step moves on. This also happens after a continue,
  // so innerId passes through holders that are no bodies.
  for (const auto* step = CKvSpecBlock::FindPath(block_, bodyId); step != nullptr;
       innerId = step->id, step = step->outer) {
    const Feature* outer = FindFeature(step->id);
    if (!IsBody(outer)) continue;
    // In the outer body the inner one is represented by the operation that consumes it, or by
    // itself when there is none.
    const Feature* entry = FindFeature(FindConsumingOperation(innerId).value_or(innerId));
    // Inside a mechanical tool the entry counts only if the feature in work sits in a hybrid body.
    // Inside any other body it counts only for a mechanical tool, at the outermost step and in
    // exactly kEagerVersion.
    const bool isEntryApplied =
        Is(outer, kMechanicalTool)
            ? Is(body, kHybridBody)
            : Is(body, kMechanicalTool) && step->outer == nullptr && specVersion_ == kEagerVersion;
    // One past the last applied member: with the entry at 3, the search for a result starts at 3
    // if the entry is applied, else at 2.
    const std::int32_t end = GetFeatureListIndex(outer, entry) + (isEntryApplied ? 1 : 0);
    results.push_back({step->id, FindResultInFeatureList(outer, end - 1)});
    addOperandsAfter(outer, end);
  }
  return results;
}

// Solids without history do not build on each other, so those standing before the result are shown
// with it. If A, B and C are such solids with results and C is given, the answer is A, B, C.
std::vector<std::int32_t> CKvPartFeatureModel::WithSolidsBeside(std::int32_t resultId) const {
  std::vector<std::int32_t> solids{resultId};
  const Feature* result = FindObject(resultId);
  if (!IsSolidWithoutHistory(result)) return solids;
  const FeatureList members = MembersOf(FatherOf(result));
  const FeatureList before(members.begin(), std::ranges::find(members, result));
  for (const Feature* member : norvlumo::Backwards(before)) {
    if (IsSolidWithoutHistory(member)) {
      // One without a solid result is left out, but does not end the search.
      if (HasSolidResult(member)) solids.push_back(IdOf(member));
    } else if (IsSolidFeature(member) || HasSolidResult(member)) {
      break;  // it has used up those before it
    }
  }
  std::ranges::reverse(solids);
  return solids;
}

// Prefers the active feature that the body names as its "ResultOUT", and scans the members from
// the end only without one. Returns -1 when nothing qualifies.
std::int32_t CKvPartFeatureModel::CollectResultsOfBody(const Feature* body) {
  const auto hasScope = [&](const Feature* feature) {
    return naming_.CountScopesOfFeature(IdOf(feature)) > 0;
  };
  const auto isOwnResult = [&](const Feature* feature) {
    return Is(feature, kSolid) || IsSolidTransformation(feature);
  };

  if (const Feature* last = Referenced(body, "ResultOUT"); last != nullptr && IsActive(last)) {
    if (const Feature* output = Referenced(last, "ResultOUT")) {
      // A feature with an input yields its output if the naming knows a scope for it, else the
      // feature itself.
      if (Referenced(last, "ResultIN") != nullptr) return IdOf(hasScope(output) ? output : last);
      // Without an input the output must earn its place: it has the same solid cells and a point
      // body, or it alone of the two has a scope.
      const bool isOutput =
          (HaveSameSolidCells(IdOf(output), IdOf(last)) && HasPointBodyResult(IdOf(output))) ||
          (hasScope(output) && !hasScope(last));
      return IdOf(isOutput ? output : last);
    }
    if (isOwnResult(last)) return IdOf(last);
    if (!Is(last, kUdfFeature)) return FindInnerResult(last);
    // The last output with a result wins. If none has one, the members are not tried.
    for (const Feature* output : norvlumo::Backwards(All(last, "UdfOutputs"))) {
      if (const std::int32_t result = FindResultFeatureId(output); result > 0) return result;
    }
    return -1;
  }

  for (const Feature* member : norvlumo::Backwards(MembersOf(body))) {
    const std::int32_t catalog = CatalogOf(member);
    if (member == nullptr || catalog == kBroken || catalog == kSketches || !IsActive(member)) continue;
    const Feature* output = Referenced(member, "ResultOUT");
    // A member counts if it is a result by itself, or if it has an output and is no hybrid shape.
    if (!isOwnResult(member) && (output == nullptr || catalog == kHybridShape)) continue;
    const bool isOutput =
        output != nullptr && (Referenced(member, "ResultIN") != nullptr || HasPointBodyResult(IdOf(output)));
    return IdOf(isOutput ? output : member);
  }
  return -1;
}

std::unordered_set<std::int32_t> CKvPartFeatureModel::CollectResultFeatures() {
  std::unordered_set<std::int32_t> results;
  if (!HasList(GetRoot(), "_FtrList")) return results;
  const auto add = [&](std::int32_t result) {
    // Drops the -1 of bodies that show nothing; ids of results are positive.
    if (result <= 0) return;
    const std::vector<std::int32_t> solids = WithSolidsBeside(result);
    results.insert(solids.begin(), solids.end());
  };
  // Bodies settled around the current feature go in first, so the walk below cannot decide them
  // again from their complete feature lists.
  std::unordered_set<std::int32_t> decided;
  for (const BodyResult& result : CollectBodyResults()) {
    decided.insert(result.bodyId);
    add(result.resultId);
  }

  std::vector<const Feature*> holders{GetRoot()};
  // Lets each holder be opened once, so the walk ends even if one is reached by several ways.
  FeatureSet seen{GetRoot()};
  while (!holders.empty()) {
    const FeatureList members = MembersOf(holders.back());
    holders.pop_back();
    for (const Feature* member : members) {
      // Ordered sets also stand in hybrid bodies, and hold some.
      if ((IsMarkedOrdered(member) || Is(member, kHybridBody)) && seen.insert(member).second)
        holders.push_back(member);
      if (!IsBody(member) || !decided.insert(IdOf(member)).second) continue;
      // Without the attribute a body is shown; with one that is 0 or cannot be read as an integer
      // it is not. Bodies decided above never get to this test.
      if (Has(member, "VisuOnOff") && Feature::FindInt(member, "VisuOnOff").value_or(0) == 0) continue;
      add(CollectResultsOfBody(member));
    }
  }
  return results;
}

bool CKvPartFeatureModel::IsResultFeature(std::int32_t id) {
  // The whole set is collected at the first question, and later ones only look into it.
  return norvlumo::MadeOnce(resultFeatures_, [&] { return CollectResultFeatures(); }).contains(id);
}
