/*
 * Works out which features an operation uses up and which features are shown. Examine walks a body
 * in list order and fills examined_ and uses_ through UseUp and KeepUnused, where the last call
 * for a feature wins. FindUser reads uses_ and IsShown asks it first, so the walk must come before
 * either can see the uses it notes. IsShown then checks the feature's own flags and climbs through
 * its holders, while FindReach tells which holders count. Answers on flags and holders are kept
 * and reused.
 */
#include "norvlumo/reader/part/features/feature_states.h"

#include "norvlumo/format/backwards.h"
#include "norvlumo/reader/brep/entity_types.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/spec/spec_walk.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/features/feature_model.h"

using namespace norvlumo::features;

namespace {

// The part itself is left out so that climbs stop below it. Otherwise two separate bodies would
// meet at the part and seem to share a holder.
bool IsInnerMechanical(const Feature* feature) {
  return CatalogOf(feature) == kMechanicalModeler && !Is(feature, kMechanicalPart);
}

bool LiesWithin(const Feature* holder, const Feature* outer) {
  for (SpecWalk at(FatherOf(holder)); IsInnerMechanical(at); at.Up()) {
    if (at == outer) return true;
  }
  return holder == outer;
}

enum class Usage : std::uint8_t { kNone, kReplaced, kInPlainSet };

// What becomes of an input of an operation in a body or set.
Usage FindUsage(const Feature* input, const Feature* holder) {
  // Climbs to the operation's holder, or else to the outermost holder below the part. An input in
  // set A of body B, used by an operation directly in B, stops at B. An input in a separate body
  // stops at that body, which does not contain the operation's holder, so there is no usage.
  SpecWalk at(FatherOf(input));
  while (at != holder && IsInnerMechanical(FatherOf(at))) at.Up();
  if (!LiesWithin(holder, at)) return Usage::kNone;
  if (Is(at, kHybridBody) || (IsSet(at) && IsMarkedOrdered(at))) return Usage::kReplaced;
  return IsSet(at) && !Has(at, "_Type") ? Usage::kInPlainSet : Usage::kNone;
}

// Up to the operation's father, or to the first body or set above the input's own.
bool IsInSameOrderedBody(const Feature* input, const Feature* operation) {
  const Feature* holder = FatherOf(operation);
  SpecWalk at(FatherOf(input));
  while (at != holder && FatherOf(at) != nullptr) {
    // Read before the step, because Up moves the walk: it has to end on the first body or set that
    // it enters, not below it.
    const bool isLast = IsInnerMechanical(FatherOf(at));
    at.Up();
    if (isLast) break;
  }
  return LiesWithin(holder, at) && IsOrdered(at);
}

// What a surface is built on, without replacing it.
std::vector<const Feature*> InputsOf(const Feature* feature) {
  const auto all = [&](const char* name) {
    return std::vector<const Feature*>(All(feature, name).begin(), All(feature, name).end());
  };

  std::vector<const Feature*> inputs;
  // The index is compared without the catalog, so the feature must be known to be a hybrid shape.
  // ExamineMember checks that before it gets here.
  switch (Feature::GetTypeIndex(feature)) {
    case kGsmOffset.index:
      return {Referenced(feature, "Offset")};
    case kGsmSweep.index:
      return {Referenced(Referenced(feature, "TypeObject"), "Guide")};
    case kGsmFill.index:
      return {Referenced(feature, "Boundary")};
    case kGsmJoin.index:
      return all("_FtrList");
    case kGsmSplit.index:
      return all("Component");
    case kGsmExtrude.index:
    case kGsmRevol.index:
      return {Referenced(feature, "Element1")};
    case kGsmSphere.index:
    case kGsmCylinder.index:
      return {Referenced(feature, "Center")};
    case kGsmBlend.index:
      for (const Feature* limit : {Referenced(feature, "StartLimit"), Referenced(feature, "EndLimit")}) {
        inputs.insert(inputs.end(), {Referenced(limit, "Curve"), Referenced(limit, "Support")});
      }
      break;
    case kGsmLoft.index:
      for (const Feature* section : All(feature, "Sections")) {
        const bool holdsCurve = IsAnyOf(section, {kGsmLoftSection, kGsmLoftGuide});
        inputs.insert(inputs.end(), {holdsCurve ? Referenced(section, "SectionCurve") : section,
                                     Referenced(section, "SectionPoint")});
      }
      break;
  }
  return inputs;
}

struct Operand {
  const Feature* feature;
  bool isUsedUp;
};

std::vector<Operand> OperandsOf(const Feature* operation) {
  enum Trim { kBoth = 1, kFirst = 2, kSecond = 3 };
  std::vector<Operand> operands;
  if (Is(operation, kGsmFillet)) {
    const Feature* kind = Referenced(operation, "TypeObject");
    // A missing trim counts as 0 and uses up neither element. With 2 just Element1 is used up,
    // with 3 just Element2, with 1 both.
    const std::int32_t trim = Feature::FindInt(kind, "SupportsHoldTrim").value_or(0);
    operands = {{Referenced(kind, "Element1"), trim == kBoth || trim == kFirst},
                {Referenced(kind, "Element2"), trim == kBoth || trim == kSecond}};
  } else if (const char* name = GetOperandAttributeName(operation)) {
    for (const Feature* operand : All(operation, name)) operands.push_back({operand, true});
  }
  return operands;
}

}  // namespace

// What is used up.

const Feature* FeatureStates::FindUser(const Feature* feature, bool alsoInPlainSet) const {
  const auto use = uses_.find(feature);
  const bool counts = use != uses_.end() && (alsoInPlainSet || !use->second.isInPlainSet);
  return counts ? use->second.operation : nullptr;
}

void FeatureStates::UseUp(const Feature* input, const Use& use) {
  examined_.insert(input);
  // Replaces an earlier user; FollowOperands relies on that.
  uses_[input] = use;
}

void FeatureStates::KeepUnused(const Feature* feature) {
  // Being in examined_ without an entry in uses_ means seen and free. This also takes back a use
  // noted earlier.
  examined_.insert(feature);
  uses_.erase(feature);
}

void FeatureStates::Examine(const Feature* body) {
  // A stack with the members still to come of each open holder. A nested body or set is walked to
  // its end before the rest of the outer list.
  std::vector<FeatureList> levels;
  const auto enter = [&](const Feature* holder) {
    // Keeps a holder that is listed twice, or within itself, from being walked again.
    if (!examined_.insert(holder).second) return;
    FeatureList members = MembersOf(holder);
    // Up to the feature in work; none when that is the body itself.
    const Feature* current = model_.GetCurrentFeature();
    if (current != nullptr && Feature::GetBodyId(current) == IdOf(holder)) {
      // The feature in work is included: at index 3 the first 4 members are taken, and an index of
      // -1 gives none.
      members = members.first(static_cast<std::size_t>(model_.GetFeatureListIndex(holder, current) + 1));
    }
    levels.push_back(members);
  };

  enter(body);
  while (!levels.empty()) {
    FeatureList& rest = levels.back();
    if (rest.empty()) {
      levels.pop_back();
      continue;
    }
    const Feature* member = rest.front();
    // Shortened before enter is called, because its push_back can move the lists and leave this
    // reference dangling.
    rest = rest.subspan(1);
    if (member == nullptr || CatalogOf(member) == kBroken) continue;
    if (IsBodyOrSet(member)) {
      enter(member);
    } else {
      ExamineMember(member);
    }
  }
}

void FeatureStates::ExamineMember(const Feature* member) {
  constexpr SpecType kChamferRibbon{kPartDesign, "ChamferRibbon"};

  if (Is(member, kGsmMultiSel)) {
    for (const Feature* output : MembersOf(member)) {
      if (output != nullptr && !model_.IsPlaced(IdOf(output))) KeepUnused(output);
    }
  } else if (CatalogOf(member) == kPartDesign) {
    if (!Is(member, kChamferRibbon)) ExamineSolidOperation(member);
  } else {
    KeepUnused(member);
    if (CatalogOf(member) != kHybridShape) return;
    // Inputs go before operands: ExamineInputs puts the splits under a split into followed_, which
    // keeps FollowOperands from following them further.
    ExamineInputs(member);
    FollowOperands(member);
  }
}

// A part-design operation on a surface uses that surface up.
const Feature* FeatureStates::FindChangedSurface(const Feature* operation) const {
  const Feature* input = CatalogOf(operation) == kPartDesign ? Referenced(operation, "ResultIN") : nullptr;
  if (input == nullptr || IsPattern(operation) || CatalogOf(input) == kSketches) return nullptr;
  // The group that it made tells what it is, else the one that it began with.
  for (const Feature* feature : {Referenced(operation, "ResultOUT"), operation, input}) {
    // A kind of 0 leaves the decision to the next of the three. If the output gives 0 and the
    // operation a solid group, the answer is null whatever the input is.
    const std::int32_t kind = feature == nullptr ? 0 : model_.GetResultKind(IdOf(feature));
    if (kind != 0) return kind == norvlumo::entity_type::kSolidGroup ? nullptr : input;
  }
  return nullptr;
}

void FeatureStates::ExamineSolidOperation(const Feature* operation) {
  const Feature* input = FindChangedSurface(operation);
  // An input that has not been examined yet is left alone. Once a surface is used up, the
  // operation stands in its place, so it is marked as examined and free.
  const Usage usage = examined_.contains(input) ? FindUsage(input, FatherOf(operation)) : Usage::kNone;
  if (usage == Usage::kNone) return;
  UseUp(input, {operation, usage == Usage::kInPlainSet});
  KeepUnused(operation);
}

std::vector<const Feature*> FeatureStates::ExamineInputs(const Feature* feature) {
  std::vector<const Feature*> held;
  const bool isSplit = Is(feature, kGsmSplit);
  for (const Feature* input : InputsOf(feature)) {
    // A sweep's guide counts when the sweep's own kind has a body.
    const Feature* bearer = Is(feature, kGsmSweep) ? Referenced(feature, "TypeObject") : input;
    if (!IsTreeFeatureKind(input) || model_.FindBodyTagOfFeature(IdOf(bearer)) == 0) continue;
    if (isSplit && Is(input, kGsmSplit)) followed_.insert(input);
    if (isSplit && Is(input, kGsmIntersect)) KeepUnused(input);
    if (examined_.contains(input)) {
      if (FatherOf(input) == feature) held.push_back(input);
    } else if (isSplit || IsInSameOrderedBody(input, feature)) {
      // Marked as seen but given no user, which is enough for ExamineSolidOperation to accept it
      // later.
      examined_.insert(input);
    }
  }
  return held;
}

// What an operation uses up may have used up others itself.
void FeatureStates::FollowOperands(const Feature* operation) {
  struct Found {
    Operand operand;
    Use use;
  };
  std::vector<Found> found;
  // Works from the operation back to what it was built from. followed_ outlasts the call, so a
  // feature followed once is not followed again for a later operation, and circles end.
  std::vector<const Feature*> pending{operation};
  while (!pending.empty()) {
    const Feature* user = pending.back();
    pending.pop_back();
    for (const Operand& operand : OperandsOf(user)) {
      const Usage usage =
          operand.feature == nullptr ? Usage::kNone : FindUsage(operand.feature, FatherOf(user));
      if (usage == Usage::kNone) continue;
      found.push_back({operand, {user, usage == Usage::kInPlainSet}});
      if (usage == Usage::kReplaced && followed_.insert(operand.feature).second)
        pending.push_back(operand.feature);
    }
  }
  // Of several users, the outermost is noted.
  for (const auto& [operand, use] : norvlumo::Backwards(found)) {
    if (operand.isUsedUp) {
      UseUp(operand.feature, use);
    } else {
      KeepUnused(operand.feature);
    }
  }
}

// What is shown.

bool FeatureStates::IsShown(const Feature* feature) {
  if (feature == nullptr || FindUser(feature, false) != nullptr) return false;
  const std::optional<Reach> reach = FindReach(feature);
  return reach && AreHoldersShown(model_.FindEnclosing(feature), *reach);
}

// Nothing for a feature that is hidden whatever holds it.
std::optional<FeatureStates::Reach> FeatureStates::FindReach(const Feature* feature) {
  constexpr norvlumo::SpecVersion kHoleSketchesHide = norvlumo::kSpecR18;

  if (!IsMarkedShown(feature)) return std::nullopt;
  const std::int32_t bodyId = IsSet(feature) ? IdOf(feature) : Feature::GetBodyId(feature);
  const Feature* holder = bodyId == -1 ? FatherOf(feature) : model_.FindObject(bodyId);
  if (IsSet(holder)) return kAllButOperations;
  if (!IsBody(holder)) {
    // Under a holder that is neither body nor set, that holder's own flag decides and nothing
    // above it is asked.
    return holder == nullptr || Feature::GetShowState(holder) ? std::optional(kNothing) : std::nullopt;
  }

  const Feature* father = FatherOf(feature);
  const std::int32_t catalog = CatalogOf(feature);
  if (catalog == kSketches && Is(father, kHole) && Is(holder, kMechanicalTool) &&
      model_.GetBlock()->GetSpecVersion() < kHoleSketchesHide) {
    return kNothing;
  }
  const bool isSolid = model_.HasSolidResult(feature);
  if (!isSolid && (catalog == kHybridShape || catalog == kSketches)) return kBodiesAndSets;
  // A solid without history tells for itself, but in a part body the first solid tells for all.
  const bool tellsForItself = IsSolidWithoutHistory(feature) && !Is(father, kMechanicalTool);
  const bool goesByOthers = (isSolid || catalog == kPartDesign) && !tellsForItself &&
                            FindChangedSurface(feature) == nullptr && CatalogOf(father) == kMechanicalModeler;
  // A solid or part-design feature that goes by the others is hidden along with the solids of its
  // father. If it passes, every holder above it still counts.
  return goesByOthers && !AreSolidsShown(father) ? std::nullopt : std::optional(kEveryFeature);
}

// What an operation has changed, and is shown or hidden with; null for any other feature.
const Feature* FeatureStates::FindReplaced(const Feature* operation) const {
  const Feature* input = FindChangedSurface(operation);
  if (input == nullptr) {
    const std::vector<Operand> operands = OperandsOf(operation);
    // Only the first operand is looked at, so a fillet that trims just its second element has
    // replaced nothing here.
    if (!operands.empty() && operands.front().isUsedUp) input = operands.front().feature;
  }
  const bool isReplaced = input != nullptr && FindUsage(input, FatherOf(operation)) == Usage::kReplaced;
  return isReplaced ? input : nullptr;
}

bool FeatureStates::IsMarkedShown(const Feature* feature) {
  std::vector<const Feature*> passed;
  bool isShown = true;
  // All flags along the chain of replaced features have to be on. If a split replaced a join and
  // the join is hidden, the walk ends there and both are noted as hidden.
  for (SpecWalk at(feature); at && isShown; at.MoveTo(FindReplaced(at))) {
    if (const auto known = markedShown_.find(at); known != markedShown_.end()) {
      isShown = known->second;
      break;
    }
    passed.push_back(at);
    isShown = Feature::GetShowState(at);
  }
  for (const Feature* operation : passed) markedShown_.emplace(operation, isShown);
  return isShown;
}

bool FeatureStates::AreSolidsShown(const Feature* body) {
  return norvlumo::MadeOnce(solidsShown_, body, [&] {
    const FeatureList members = MembersOf(body);
    // Outside a kMechanicalTool one hidden solid can hide them all. In a kMechanicalTool without
    // any solid feature the answer is shown.
    if (!Is(body, kMechanicalTool))
      return std::ranges::none_of(members, [&](const Feature* member) { return HidesItsBody(member); });
    const auto first = std::ranges::find_if(members, IsSolidFeature);
    return first == members.end() || Feature::GetShowState(*first);
  });
}

bool FeatureStates::HidesItsBody(const Feature* solid) const {
  if (!IsSolidFeature(solid) || Feature::GetShowState(solid)) return false;
  if (model_.HasSolidResult(solid)) return true;
  if (!IsPattern(solid)) return CatalogOf(solid) == kPartDesign;
  // A pattern goes by what it repeats: Item, or ResultIN if Item holds no value. It hides the body
  // when that is a part-design feature or when neither has a value.
  if (!Has(solid, "Item")) return false;
  const CKvSpecVal* repeated = Feature::FindValue(solid, "Item");
  if (repeated == nullptr) repeated = Feature::FindValue(solid, "ResultIN");
  return repeated == nullptr || CatalogOf(CKvSpecVal::GetObject(repeated, 0)) == kPartDesign;
}

bool FeatureStates::AreHoldersShown(const Feature* first, Reach reach) {
  // A holder that does not count is passed over as if shown, and the climb goes on above it.
  const auto counts = [&](const Feature* holder) {
    switch (reach) {
      case kNothing:
        return false;
      case kBodiesAndSets:
        return CatalogOf(holder) == kMechanicalModeler;
      case kAllButOperations:
        return CatalogOf(holder) != kHybridShape || Is(holder, kGsmMultiSel);
      default:
        return true;
    }
  };

  std::vector<std::pair<const Feature*, Reach>> passed;
  bool areShown = true;
  SpecWalk at(reach == kNothing ? nullptr : first);
  while (at && areShown) {
    auto& known = holdersShown_[reach];
    if (const auto answer = known.find(at); answer != known.end()) {
      areShown = answer->second;
      break;
    }
    passed.emplace_back(at, reach);
    const Feature* next = model_.FindEnclosing(at);
    const std::optional<Reach> ofHolder = counts(at) ? FindReach(at) : kNothing;
    areShown = ofHolder.has_value();
    // A holder may depend on more than the feature below it does, so the reach is widened and not
    // narrowed again. That also limits how often the walk can begin anew.
    if (areShown && *ofHolder > reach) {
      reach = *ofHolder;
      at = SpecWalk(next);  // in a circle those that were passed count after all
    } else {
      at.MoveTo(next);
    }
  }
  // Each answer is kept under the reach it was asked with, since a holder can count for one reach
  // and not for another. One hidden holder makes those passed below it hidden too.
  for (const auto& [holder, itsReach] : passed) holdersShown_[itsReach].emplace(holder, areShown);
  return areShown;
}
