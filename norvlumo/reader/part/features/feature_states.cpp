// Which features are used up, and which are shown. Both are noted at the features, and a later answer depends
// on what earlier questions have noted; so all that writes these notes stands here.

#include "norvlumo/format/backwards.h"
#include "norvlumo/reader/brep/entity_types.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/spec/spec_walk.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/features/feature_model.h"

using namespace norvlumo::features;

namespace {

using Model = CKvPartFeatureModel;

// The notes are the model's, though the features are not.
Feature::PartState& NotesOf(const Feature* feature) { return const_cast<Feature*>(feature)->State(); }

bool IsInnerMechanical(const Feature* feature) {
  return CatalogOf(feature) == kMechanicalModeler && !Is(feature, kMechanicalPart);
}

bool LiesWithin(const Feature* holder, const Feature* outer) {
  for (SpecWalk at(FatherOf(holder)); IsInnerMechanical(at); at.Up()) {
    if (at == outer) return true;
  }
  return holder == outer;
}

// The state that an input gets from an operation in a body or set; nothing when it is not used up there.
std::optional<Model::ResultState> IsInSameBodyChain(const Feature* input, const Feature* holder) {
  SpecWalk at(FatherOf(input));
  while (at != holder && IsInnerMechanical(FatherOf(at))) at.Up();
  if (!LiesWithin(holder, at)) return std::nullopt;
  if (Is(at, kHybridBody) || (IsSet(at) && IsMarkedOrdered(at))) return Model::kConsumed;
  if (IsSet(at) && !Has(at, "_Type")) return Model::kConsumedInPlainSet;
  return std::nullopt;
}

void Consume(const Feature* input, const Feature* operation, Model::ResultState state) {
  NotesOf(input).resultState = state;
  NotesOf(input).consumerId = IdOf(operation);
}

// The first element that an operation replaces.
const Feature* FirstOperandOf(const Feature* operation) {
  const char* name = GetOperandAttributeName(operation);
  if (name == nullptr || !Has(operation, name)) return nullptr;
  return Referenced(operation, HasList(operation, name) ? name : "Element1");
}

// What a surface is built on, without replacing it.
std::vector<const Feature*> InputsOf(const Feature* feature) {
  const auto all = [&](const char* name) {
    return std::vector<const Feature*>(All(feature, name).begin(), All(feature, name).end());
  };

  std::vector<const Feature*> inputs;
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
  bool isConsumed;
};

std::vector<Operand> OperandsOf(const Feature* operation) {
  enum Trim { kBoth = 1, kFirst = 2, kSecond = 3 };
  std::vector<Operand> operands;
  if (Is(operation, kGsmFillet)) {
    const Feature* kind = Referenced(operation, "TypeObject");
    const std::int32_t trim = Feature::FindInt(kind, "SupportsHoldTrim").value_or(0);
    operands = {{Referenced(kind, "Element1"), trim == kBoth || trim == kFirst},
                {Referenced(kind, "Element2"), trim == kBoth || trim == kSecond}};
  } else if (const char* name = GetOperandAttributeName(operation)) {
    for (const Feature* operand : All(operation, name)) operands.push_back({operand, true});
  }
  return operands;
}

}  // namespace

void Model::SetShownFlag(const Feature* feature, bool shown) {
  if (!shown && NotesOf(feature).shown && shown_.HasAnswered(feature, true)) isShownStale_ = true;
  NotesOf(feature).shown = shown;
}

void Model::MarkExamined(const Feature* feature) {
  if (NotesOf(feature).resultState == kUnexamined) NotesOf(feature).resultState = kExamined;
}

// Result states.

void Model::ComputeResultStates(const Feature* body) {
  struct Level {
    const Feature* body;
    FeatureList rest;
  };
  std::vector<Level> levels;
  const auto enter = [&](const Feature* holder) {
    FeatureList members = MembersOf(holder);
    if (members.empty() || NotesOf(holder).resultState != kUnexamined ||
        !examinedLists_.insert(holder).second) {
      return false;
    }
    const Feature* current = GetCurrentFeature();
    if (current != nullptr && Feature::GetBodyId(current) == IdOf(holder)) {
      members = members.first(static_cast<std::size_t>(GetFeatureListIndex(holder, current) + 1));
    }
    levels.push_back({holder, members});
    return true;
  };

  enter(body);
  while (!levels.empty()) {
    Level& level = levels.back();
    if (level.rest.empty()) {
      if (level.body != body) NotesOf(level.body).resultState = kExamined;
      levels.pop_back();
      continue;
    }
    const Feature* member = level.rest.front();
    level.rest = level.rest.subspan(1);
    if (member == nullptr || CatalogOf(member) == kBroken) continue;
    SetShownFlag(member, Feature::GetShowState(member));
    if (!IsBodyOrSet(member)) {
      ExamineMember(member);
    } else if (!enter(member)) {
      NotesOf(member).resultState = kExamined;
    }
  }
}

void Model::ExamineMember(const Feature* member) {
  constexpr SpecType kChamferRibbon{kPartDesign, 10};

  if (Is(member, kGsmMultiSel)) {
    const bool isInPlainSet =
        IsSet(FatherOf(member)) && Feature::FindInt(FatherOf(member), "_Type").value_or(-1) == -1;
    for (const Feature* output : MembersOf(member)) {
      if (output == nullptr || IsPlaced(IdOf(output))) continue;
      if (isInPlainSet) SetShownFlag(output, Feature::GetShowState(member));
      NotesOf(output).resultState = kHistory;
    }
  } else if (CatalogOf(member) == kPartDesign) {
    if (!Is(member, kChamferRibbon)) ExamineOperation(member);
  } else {
    NotesOf(member).resultState = kHistory;
    if (CatalogOf(member) != kHybridShape) return;
    ClearConsumedInputStates(member, false);
    PropagateOperandStates(member);
  }
}

// The type of the group that a part-design operation made, else of the one that it began with; 0 for none.
std::int32_t Model::GetKindOfOperation(const Feature* operation) const {
  for (const Feature* feature :
       {Referenced(operation, "ResultOUT"), operation, Referenced(operation, "ResultIN")}) {
    if (const std::int32_t kind = feature == nullptr ? 0 : GetResultKind(IdOf(feature))) return kind;
  }
  return 0;
}

// A part-design operation on a surface uses that surface up.
void Model::ExamineOperation(const Feature* operation) {
  const Feature* input = Referenced(operation, "ResultIN");
  if (input == nullptr || IsPattern(operation) || CatalogOf(input) == kSketches) return;
  const std::int32_t kind = GetKindOfOperation(operation);
  if (kind == 0 || kind == norvlumo::entity_type::kSolidGroup || NotesOf(input).resultState == kUnexamined)
    return;
  const auto state = IsInSameBodyChain(input, FatherOf(operation));
  if (!state) return;
  Consume(input, operation, *state);
  NotesOf(operation).resultState = kHistory;
  if (state != kConsumed) return;
  if (NotesOf(input).shown) SetShownFlag(input, ComputeOperandShownState(input));
  if (NotesOf(operation).shown) SetShownFlag(operation, NotesOf(input).shown);
}

void Model::ClearConsumedInputStates(const Feature* feature, bool placesInputs) {
  const bool isSplit = Is(feature, kGsmSplit);
  for (const Feature* input : InputsOf(feature)) {
    // A sweep's guide counts when the sweep's own kind has a body.
    const Feature* bearer = Is(feature, kGsmSweep) ? Referenced(feature, "TypeObject") : input;
    if (!IsTreeFeatureKind(input) || FindBodyTagOfFeature(IdOf(bearer)) == 0) continue;
    if (isSplit && Is(input, kGsmSplit)) NotesOf(input).propagated = true;
    if (isSplit && Is(input, kGsmIntersect)) NotesOf(input).resultState = kExamined;
    ClearOperandResultState(feature, input, placesInputs);
    if (isSplit) MarkExamined(input);
  }
}

void Model::ClearOperandResultState(const Feature* operation, const Feature* operand, bool placesInputs) {
  if (NotesOf(operand).resultState != kUnexamined) {
    if (placesInputs && FatherOf(operand) == operation) AddTreeLink(IdOf(operation), IdOf(operand));
    return;
  }
  SetShownFlag(operand, Feature::GetShowState(operand));
  // Up to the operation's father, or to the first body or set above the operand's own.
  const Feature* holder = FatherOf(operation);
  SpecWalk at(FatherOf(operand));
  while (at != holder && FatherOf(at) != nullptr) {
    const bool isLast = IsInnerMechanical(FatherOf(at));
    at.Up();
    if (isLast) break;
  }
  if (LiesWithin(holder, at) && IsOrdered(at)) NotesOf(operand).resultState = kHistory;
}

// An operation and its first operand are hidden together, and so is all that these were made from.
void Model::PropagateOperandStates(const Feature* operation) {
  struct Use {
    const Feature* operation;
    Operand operand;
    ResultState state;
  };
  std::vector<Use> uses;
  std::vector<const Feature*> pending;
  const auto visit = [&](const Feature* user, bool isInner) {
    bool isFirst = true;
    bool isShown = isInner ? NotesOf(user).shown : true;
    for (const Operand& operand : OperandsOf(user)) {
      const bool takesFlag = std::exchange(isFirst, false) && !isInner && NotesOf(user).shown;
      const auto state =
          operand.feature == nullptr ? std::nullopt : IsInSameBodyChain(operand.feature, FatherOf(user));
      if (!state) continue;
      uses.push_back({user, operand, *state});
      if (state == kConsumedInPlainSet) continue;
      const Feature::PartState& notes = NotesOf(operand.feature);
      if (takesFlag) {
        SetShownFlag(user, isShown = notes.shown);
      } else if (!isShown) {
        SetShownFlag(operand.feature, false);
      }
      if (!notes.propagated && propagatedOperands_[notes.shown].insert(operand.feature).second) {
        pending.push_back(operand.feature);
      }
    }
  };

  visit(operation, false);
  while (!pending.empty()) {
    const Feature* user = pending.back();
    pending.pop_back();
    visit(user, true);
  }
  // Of several users, the outermost is noted.
  for (const Use& use : norvlumo::Backwards(uses)) {
    if (use.operand.isConsumed) {
      Consume(use.operand.feature, use.operation, use.state);
    } else {
      NotesOf(use.operand.feature).resultState = kHistory;
    }
  }
}

bool Model::CanStandAlone(const Feature* feature) {
  constexpr std::int32_t kSketchOutput = 11;
  constexpr SpecType kFirstCellFeature{kMechanicalModeler, 18};
  constexpr SpecType kLastCellFeature{kMechanicalModeler, 26};

  const std::int32_t kind = Feature::GetKind(feature);
  if ((kind != Feature::kFeature && kind != Feature::kLiteral) ||
      EqualTexts(Feature::GetName(feature), "AxisSystem") ||
      (!IsActive(feature) && specVersion_ < kInactiveResultsVersion)) {
    return false;
  }
  if (IsSolidFeature(feature) ||
      ((IsTransformation(feature) || Is(feature, kGsmLoft)) && HasSolidResult(feature))) {
    return IsResultFeature(IdOf(feature)) || (Is(feature, kSolid) && IsSet(FatherOf(feature)));
  }
  const std::int32_t catalog = CatalogOf(feature);
  if (catalog == kHybridShape) return !Is(feature, kGsmDirection);
  if (catalog == kSketches || catalog == kSketchElements) {
    const std::int32_t index = Feature::GetTypeIndex(feature);
    const Feature* sketch = index == kSketchOutput   ? FatherOf(feature)
                            : index == kSketch.index ? feature
                                                     : nullptr;
    return sketch != nullptr && !IsAnyOf(FatherOf(sketch), {kHole, kGenerativeTool});
  }
  if (IsBetween(feature, kFirstCellFeature, kLastCellFeature) || Has(feature, "ResultOUT")) return false;
  return catalog == kUnknown || catalog == kStyling ||
         (catalog == kLiterals && EqualTexts(Feature::GetName(feature), "GSMPlane"));
}

std::int32_t Model::IsStandaloneResult(std::int32_t tag, std::int32_t mode) {
  if (record_.error == ReaderError::kPartContainer || record_.error == ReaderError::kBrepContainer) return -1;
  const bool asksStates = mode == kUnlessConsumed || mode == kUnlessUsedAnywhere;
  if (asksStates) BuildFeatureTree();
  const Feature* feature = FindFeatureOfTag(tag);
  if (feature == nullptr || Feature::GetKind(feature) == Feature::kReference) return 0;
  if (asksStates) ComputeResultStates(feature);
  MarkExamined(feature);
  const std::uint8_t state = NotesOf(feature).resultState;
  const bool isUsedUp =
      (asksStates && state == kConsumed) || (mode == kUnlessUsedAnywhere && state == kConsumedInPlainSet);
  return CanStandAlone(feature) && !isUsedUp;
}

// Shown states.

void Model::PropagateShown(const Feature* feature, bool shown) {
  std::vector<const Feature*> pending{feature};
  FeatureSet opened;
  while (!pending.empty()) {
    const Feature* at = pending.back();
    pending.pop_back();
    const std::int32_t catalog = CatalogOf(at);
    if (at == nullptr || catalog == kSketches) continue;
    if ((catalog == kHybridShape || catalog == kPartDesign) && !HasSolidResult(at)) continue;
    if (!shownCache_.contains(IdOf(at))) SetShownFlag(at, shown);
    if (catalog != kPartDesign || Feature::IsBooleanOperation(at) || !opened.insert(at).second) continue;
    pending.insert(pending.end(), MembersOf(at).begin(), MembersOf(at).end());
  }
}

void Model::PropagateShownToOperands(const Feature* feature, bool shown) {
  for (SpecWalk at(feature); at; at.MoveTo(FirstOperandOf(at))) SetShownFlag(at, shown);
}

// The solids of a body are hidden together from the first hidden one on; its surfaces each follow their
// input.
void Model::PropagateHiddenInList(FeatureList members) {
  bool isHiding = false;
  for (const Feature* member : members) {
    if (!IsSolidFeature(member)) continue;
    bool shown = Feature::GetShowState(member);
    const bool isSolidHidden = Is(member, kSolid) && !shown;
    if (!isSolidHidden && !Has(member, "ResultIN")) continue;
    const std::int32_t kind = GetKindOfOperation(member);
    const bool isSolid = kind == norvlumo::entity_type::kSolidGroup;
    const bool isFirst = Feature::FindValue(member, "ResultIN") == nullptr;
    if (isSolidHidden || (isFirst && !shown && (kind == 0 || isSolid)) || (isHiding && isSolid)) {
      PropagateShown(member, false);
      isHiding = true;
      continue;
    }
    if (kind == 0) continue;

    const bool replacesInput = !isFirst && !isSolid && !IsPattern(member);
    const bool replacesSupport = !replacesInput && IsAnyOf(member, {kSewSurface, kRemoveFace});
    const Feature* input = replacesInput || replacesSupport
                               ? Referenced(member, replacesInput ? "ResultIN" : "Support")
                               : nullptr;
    if (input != nullptr) {
      const auto state = replacesInput ? IsInSameBodyChain(input, FatherOf(member)) : kConsumed;
      if (state) Consume(input, member, *state);
      if (state == kConsumed) shown = NotesOf(input).shown;
    }
    if (replacesInput || input != nullptr) {
      SetShownFlag(member, shown);
      NotesOf(member).resultState = kHistory;
    }
    if (isSolid) NotesOf(member).resultState = kExamined;
    PropagateShown(member, shown);
  }
}

bool Model::ComputeListShownState(const Feature* body) {
  const FeatureList members = MembersOf(body);
  const auto hideAll = [&](bool alsoOtherSolids) {
    for (const Feature* member : members) {
      if (CatalogOf(member) == kPartDesign || (alsoOtherSolids && HasSolidResult(member)))
        PropagateShown(member, false);
    }
    return false;
  };
  for (const Feature* member : members) {
    if (!IsSolidFeature(member) || Feature::GetShowState(member)) continue;
    if (HasSolidResult(member)) return hideAll(true);
    if (CatalogOf(member) != kPartDesign) continue;
    if (!IsPattern(member)) {
      PropagateHiddenInList(members);
      return false;
    }
    if (!Has(member, "Item")) continue;
    const CKvSpecVal* repeated = Feature::FindValue(member, "Item");
    if (repeated == nullptr) repeated = Feature::FindValue(member, "ResultIN");
    if (repeated == nullptr || CatalogOf(CKvSpecVal::GetObject(repeated, 0)) == kPartDesign)
      return hideAll(false);
  }
  return true;
}

bool Model::AreSolidsShown(const Feature* body) {
  if (const auto known = shownSolids_.find(body); known != shownSolids_.end()) return known->second;
  if (!Is(body, kMechanicalTool)) return shownSolids_[body] = ComputeListShownState(body);
  const FeatureList members = MembersOf(body);
  const auto first = std::ranges::find_if(members, IsSolidFeature);
  return shownSolids_[body] = first == members.end() || Feature::GetShowState(*first);
}

bool Model::ComputeOperandShownState(const Feature* feature) {
  std::vector<const Feature*> users;
  bool shown = true;
  for (SpecWalk at(feature); at; at.MoveTo(FirstOperandOf(at))) {
    if (const auto cached = shownCache_.find(IdOf(at)); cached != shownCache_.end()) {
      shown = cached->second;
      break;
    }
    if (!Feature::GetShowState(at)) {
      PropagateShownToOperands(at, shown = false);
      break;
    }
    users.push_back(at);
  }
  // Back up the chain. Its lower end is hidden already.
  for (const Feature* user : norvlumo::Backwards(users)) {
    if (shown || IsInSameBodyChain(FirstOperandOf(user), FatherOf(user))) {
      SetShownFlag(user, shown);
    } else {
      shown = true;
    }
  }
  return shown;
}

// The nearest that is hidden, or whose answer is not known yet; null when all are shown.
const Feature* Model::FindHiddenAbove(const Feature* first, ShownChain chain) {
  std::vector<const Feature*> passed;
  for (SpecWalk at(first); at && !shownChains_[chain].contains(at); at.MoveTo(FindEnclosing(at))) {
    passed.push_back(at);
    if (chain == kMechanicalOnly && CatalogOf(at) != kMechanicalModeler) continue;
    if (chain == kButOperations && CatalogOf(at) == kHybridShape && !Is(at, kGsmMultiSel)) continue;
    if (!shown_.Ask(at) || shown_.Waits()) return at;
  }
  shownChains_[chain].insert(passed.begin(), passed.end());
  return nullptr;
}

bool Model::HideAbove(const Feature* first, ShownChain chain) {
  const Feature* hidden = FindHiddenAbove(first, chain);
  if (hidden != nullptr && !shown_.Waits()) PropagateShown(hidden, false);
  return hidden != nullptr;
}

bool Model::ComputeShownStateInBody(const Feature* feature) {
  const Feature* father = FatherOf(feature);
  const std::int32_t catalog = CatalogOf(feature);
  const bool isSolid = HasSolidResult(feature);
  if (!isSolid && (catalog == kHybridShape || catalog == kSketches)) {
    if (FindHiddenAbove(father, kMechanicalOnly) != nullptr) {
      if (!shown_.Waits()) SetShownFlag(feature, false);
      return false;
    }
    const auto isSplit = [](const Feature* at) { return Is(at, kGsmSplit); };
    const bool isPartOfSplit = isSplit(feature) && FindUpwards(father, isSplit) != nullptr;
    return catalog == kSketches || isPartOfSplit || ComputeOperandShownState(feature);
  }
  // A solid without history tells for itself, but in a part body the first solid tells for all.
  const bool tellsForItself = IsSolidWithoutHistory(feature) && !Is(father, kMechanicalTool);
  if ((isSolid || catalog == kPartDesign) && !tellsForItself && CatalogOf(father) == kMechanicalModeler &&
      Has(father, "_FtrList")) {
    bool shown = AreSolidsShown(father);
    if (!Is(father, kMechanicalTool) && NotesOf(feature).resultState != kUnexamined)
      shown = NotesOf(feature).shown;
    if (!shown) {
      PropagateShown(feature, false);
      return false;
    }
  }
  if (HideAbove(FindEnclosing(feature), kEveryFeature)) return false;
  SetShownFlag(feature, true);
  return true;
}

bool Model::ApplyShownRule(const Feature* feature) {
  constexpr norvlumo::SpecVersion kHoleSketchesHide = norvlumo::kSpecR18;

  if (const auto cached = shownCache_.find(IdOf(feature)); cached != shownCache_.end()) return cached->second;
  if (!NotesOf(feature).shown) return shownCache_[IdOf(feature)] = false;
  if (!Feature::GetShowState(feature)) {
    PropagateShown(feature, false);
    return false;
  }
  const std::int32_t bodyId = IsSet(feature) ? IdOf(feature) : Feature::GetBodyId(feature);
  const Feature* holder = bodyId == -1 ? FatherOf(feature) : FindObject(bodyId);
  if (IsBody(holder)) {
    const bool isHoleSketch = CatalogOf(feature) == kSketches && Is(FatherOf(feature), kHole);
    return (isHoleSketch && Is(holder, kMechanicalTool) && specVersion_ < kHoleSketchesHide) ||
           ComputeShownStateInBody(feature);
  }
  if (IsSet(holder)) {
    if (HideAbove(FatherOf(feature), kButOperations)) return false;
    if (CatalogOf(feature) == kHybridShape && IsMarkedOrdered(holder)) ComputeResultStates(holder);
  }
  SetShownFlag(feature, holder == nullptr || IsSet(holder) || Feature::GetShowState(holder));
  return NotesOf(feature).shown;
}

bool Model::ComputeShownState(const Feature* feature) {
  if (feature == nullptr || block_ == nullptr) return false;
  if (std::exchange(isShownStale_, false)) {
    shown_.Forget();
    shownChains_ = {};
  }
  return shown_.Solve(feature, [this](const Feature* at) { return ApplyShownRule(at); });
}

bool Model::IsFeatureVisible(const Feature* feature) {
  if (feature == nullptr || !Feature::IsShown(feature)) return false;
  const Feature* body = FindUpwards(FatherOf(feature), IsBodyOrSet);
  return (body == nullptr || Feature::IsShown(body)) && ComputeShownState(feature);
}

bool Model::GetShownStateOfFeature(const Feature* feature) {
  if (feature == nullptr) return false;
  BuildFeatureTree();
  ComputeResultStates(feature);
  return NotesOf(feature).shown;
}

bool Model::GetShownStateOfNode(const Feature* feature) {
  if (feature == nullptr || !Feature::GetShowState(feature)) return false;
  bool shown = ComputeShownState(feature);
  if (shown && CatalogOf(feature) == kHybridShape && !HasManyOutputs(feature))
    shown = GetShownStateOfFeature(feature);
  return shownCache_[IdOf(feature)] = shown;
}
