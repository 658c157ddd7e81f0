// The tree shows results, not history: each body with the solid that stands for it and its sketches, each
// geometrical set with what is not used up in it. What comes after the feature in work is left out.
#include <ranges>

#include "norvlumo/reader/brep/entity_types.h"
#include "norvlumo/reader/core/spec/spec_walk.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/features/feature_model.h"

using namespace norvlumo::releases;
using norvlumo::kSpecR10;
using norvlumo::kSpecR12;
using norvlumo::kSpecR17;
using norvlumo::SpecVersion;

using namespace norvlumo::features;

namespace {

using PathStep = SpecToolTree::PathStep;
using norvlumo::entity_type::kSolidGroup;

// Whether a step of a path passes a test. Paths share their outer steps, so each is tested once.
template <typename Test>
bool AnyStep(const PathStep* path, std::unordered_map<const PathStep*, bool>& known, Test passes) {
  // Walks outwards to the first step that is known or passes. A step that passes is not in the map
  // yet, so ValueOr falls back to true for it; a known step gives its kept answer.
  const PathStep* end = path;
  while (end != nullptr && !known.contains(end) && !passes(*end)) end = end->outer;
  const bool isFound = end != nullptr && ValueOr(known, end, true);
  // The steps walked over share the outcome, for the test asks about a step or anything outside
  // it. With a in b in c and c passing, a and b are kept as true; if the walk runs off the end,
  // all of them are kept as false.
  for (; path != end; path = path->outer) known[path] = isFound;
  return isFound;
}

// For these types the callers set HasSolidResult aside, so a member of such a type is linked as a
// curve or surface even when the model reports a solid for it.
bool IsCurveOrSurfaceDatum(const Feature* feature) {
  return IsAnyOf(feature, {kGsmMonoDim, kGsmBiDim, kGsmLine});
}

// AddRemainingFeaturesToTree passes over these, so such a feature does not come into the tree by
// way of what holds it.
bool DefinesAnotherFeature(const Feature* feature) {
  return IsAnyOf(feature, {kGsmInternal, kGsmPointCoord, kGsmLineNormal, kGsmDirection, kGsmPositionTransfo,
                           kGsmPlaneOffset, kGsmPlaneOffsetPt});
}

// A hole keeps its own sketch to itself.
bool IsFreeSketch(const Feature* feature) { return Is(feature, kSketch) && !Has(feature, "HoleType"); }

// Built for one run of Build and then dropped. It writes to the model through AddTreeLink, where
// the first parent of a feature wins, so the order in which the steps run decides where a feature
// ends up.
class FeatureTreeBuilder {
public:
  // The later members are made from the earlier ones: currentBody_ needs model_ and current_,
  // specVersion_ needs block_. The order of the fields at the end of the class has to stay in line
  // with this.
  FeatureTreeBuilder(CKvPartFeatureModel& model, FeatureStates& states)
      : model_(model),
        states_(states),
        block_(model.GetBlock()),
        root_(model.GetRoot()),
        current_(model.GetCurrentFeature()),
        currentBody_(model.FindFeature(Feature::GetBodyId(current_))),
        specVersion_(block_->GetSpecVersion()) {}

  // The second step fills decidedBodies_ and lastPositions_, which AddBody reads. The last step
  // asks what is still without a place or used up, and can tell that only after the bodies have
  // been gone through.
  void Build() {
    AddTopLevelFeatures();
    AddResultsAtCurrentFeature();
    for (std::int32_t i = 0; i < CKvSpecBlock::GetBodyListCount(block_); ++i) {
      if (const Feature* body = model_.FindFeature(CKvSpecBlock::GetBodyListId(block_, i))) AddBody(body);
    }
    AddRemainingFeaturesToTree();
  }

private:
  void Link(const Feature* parent, std::int32_t childId) {
    // An id of -1, which FindResultFeatureId gives when there is no result, ends here, so callers
    // may pass its answer on untested.
    if (childId > 0) model_.AddTreeLink(IdOf(parent), childId);
  }
  void Link(const Feature* parent, const Feature* child) { Link(parent, IdOf(child)); }
  void LinkResult(const Feature* body, std::int32_t resultId) {
    for (const std::int32_t solid : model_.WithSolidsBeside(resultId)) Link(body, solid);
  }
  bool IsPlaced(const Feature* feature) const { return model_.IsPlaced(IdOf(feature)); }
  bool HasBody(std::int32_t id) const { return model_.FindBodyTagOfFeature(id) != 0; }
  bool HasBody(const Feature* feature) const { return HasBody(IdOf(feature)); }
  bool HasGroupWithoutSolids(const Feature* feature) const {
    const std::int32_t kind = model_.GetResultKind(IdOf(feature));
    // A kind of 0 means that there is no result, and must not count as a group without solids.
    return kind != 0 && kind != kSolidGroup;
  }
  // What stands for a body in the list of the one that encloses it.
  const Feature* EntryOf(std::int32_t bodyId) const {
    // An operation that consumes a body takes its place in the enclosing list, so positions have
    // to be looked up by the operation. Without one the body stands for itself.
    return model_.FindFeature(model_.FindConsumingOperation(bodyId).value_or(bodyId));
  }
  // When the body itself is in work, its whole list counts. Otherwise the place of the feature in
  // work is the limit, or -1 if the body does not list that feature.
  std::int32_t CurrentPositionIn(const Feature* body) {
    return current_ == body ? LastPositionIn(body) : model_.GetFeatureListIndex(body, current_);
  }

  void AddTopLevelFeatures() {
    const FeatureList listed = All(root_, "_ReferencePlanes");
    // The list is read up to its first null entry; what follows that is not taken as a reference
    // plane.
    const std::unordered_set<const Feature*> planes(listed.begin(), std::ranges::find(listed, nullptr));
    // Without the attribute each plane passes as a reference plane. If it is there but empty, none
    // does, and the planes go to the reference elements.
    const bool namesPlanes = Feature::FindValue(root_, "_ReferencePlanes") != nullptr;
    for (const Feature* feature : MembersOf(root_)) {
      const bool isPlane = IsAnyOf(feature, {kGsmPlane, kPlane});
      const bool isReference = !namesPlanes || (planes.contains(feature) && FatherOf(feature) == root_);
      if (CatalogOf(feature) == kAxisSystems || (isPlane && isReference)) {
        Link(root_, feature);
      } else if (isPlane || (IsTreeFeatureKind(feature) && HasGroupWithoutSolids(feature))) {
        // Repeated for each such feature, which does no harm, as a second link to the same child
        // is dropped. The group thus enters the tree only when there is something to put in it.
        model_.AddTreeLink(IdOf(root_), CKvPartFeatureModel::kReferenceElements);
        model_.AddTreeLink(CKvPartFeatureModel::kReferenceElements, IdOf(feature));
      }
    }
  }

  void AddResultsAtCurrentFeature() {
    for (const auto& result : model_.CollectBodyResults()) {
      // AddBody leaves the result of these bodies alone. Otherwise it would add the final result
      // to the one that holds at the feature in work.
      decidedBodies_.insert(result.bodyId);
      LinkResult(model_.FindFeature(result.bodyId), result.resultId);
    }
    // With lastPositions_ left empty, no body counts as coming after the feature in work.
    if (currentBody_ == nullptr || model_.IsOfMechanicalStyle()) return;
    // Goes outwards from the body in work and notes in each enclosing body the entry that leads
    // inwards. With body 30 in 20 in 10, the map gets the current position for 30, the index of
    // 30's entry in 20, and that of 20's entry in 10. The loop must set innerId before it moves
    // the step on.
    std::int32_t innerId = IdOf(currentBody_);
    lastPositions_[innerId] = CurrentPositionIn(currentBody_);
    for (const PathStep* step = CKvSpecBlock::FindPath(block_, innerId); step != nullptr;
         innerId = step->id, step = step->outer) {
      lastPositions_[step->id] = model_.GetFeatureListIndex(model_.FindFeature(step->id), EntryOf(innerId));
    }
  }

  // Bodies.

  void AddBody(const Feature* body) {
    // Compared for equality below, so the rule holds for this one version and not for later ones.
    constexpr SpecVersion kInactiveOperandsShown = kSpecR12;

    const PathStep* path = CKvSpecBlock::FindPath(block_, IdOf(body));
    Link(path == nullptr ? root_ : model_.FindFeature(path->id), body);
    if (!decidedBodies_.contains(IdOf(body))) {
      // Null for a body at the top and for one that no operation consumes, as EntryOf then gives
      // back the body itself.
      const Feature* operation =
          path == nullptr || EntryOf(IdOf(body)) == body ? nullptr : EntryOf(IdOf(body));
      if (operation != nullptr && specVersion_ == kInactiveOperandsShown && !IsActive(operation)) {
        LinkResult(body, model_.FindResultInFeatureList(body, LastPositionIn(body)));
      }
      // An operand has to pass ShowsItsResult. Any other body within a path shows its result, and
      // at the top only what IsBody accepts does, so a set there gets none.
      const bool showsResult =
          operation != nullptr ? ShowsItsResult(body, operation) : path != nullptr || IsBody(body);
      if (showsResult) LinkResult(body, model_.FindResultFeatureId(body));
    }
    if ((IsBody(body) || IsOrdered(body)) && IsLeftEmpty(body, path)) {
      // The body keeps its own link and its result but gets no members. AddAggregatedFeature reads
      // this set, so that it does not fill the body after all.
      emptyBodies_.insert(body);
    } else if (HasList(body, "_FtrList")) {
      AddMembers(body);
      // Comes after the members, because AddGeometry has the body examined on the way, and a body
      // is examined only once.
      states_.MarkExamined(body);
    }
  }

  static bool ShowsItsResult(const Feature* operand, const Feature* operation) {
    // Only a stored 0 hides the operand. When the attribute is absent, the comparison is false and
    // the tests below decide.
    if (Feature::FindInt(operand, "VisuOnOff") == 0) return false;
    return Is(operand, kMechanicalTool) ||
           (Is(operand, kHybridBody) && !Feature::FindProperty(operand, "OwnerName") &&
            FatherOf(operand) != nullptr && FatherOf(operand) != operation);
  }

  // It comes after the feature in work, or is a hybrid body within a plain one.
  bool IsLeftEmpty(const Feature* body, const PathStep* path) {
    // The comparison is strict, since the entry at the last position leads to the feature in work.
    // With 4 as the last position, an entry at 5 is after it and one at 4 is not. An outer body
    // without a position in the map hides nothing.
    const auto isAfter = [&](std::int32_t innerId, const PathStep* outer) {
      const auto last = outer == nullptr ? lastPositions_.end() : lastPositions_.find(outer->id);
      return last != lastPositions_.end() &&
             model_.GetFeatureListIndex(model_.FindFeature(outer->id), EntryOf(innerId)) > last->second;
    };
    const auto isPlain = [&](const PathStep& step) {
      return Is(model_.FindFeature(step.id), kMechanicalTool);
    };
    // Tests the body itself first, then what encloses it, since a body inside one that comes too
    // late is too late as well. The two tests keep their answers in separate maps, as the same
    // step can pass one and fail the other.
    return isAfter(IdOf(body), path) ||
           AnyStep(path, pathsAfter_, [&](const PathStep& step) { return isAfter(step.id, step.outer); }) ||
           (Is(body, kHybridBody) && AnyStep(path, plainPaths_, isPlain));
  }

  void AddMembers(const Feature* body) {
    FeatureList members = MembersOf(body);
    const bool isOrdered = IsOrdered(body);
    // The position is an index, so one is added to make a count: 3 keeps four members, and -1
    // keeps none.
    if (body == currentBody_ && isOrdered)
      members = members.first(static_cast<std::size_t>(CurrentPositionIn(body) + 1));
    // The set of used members belongs to one list. Kept on, it would judge this body's members by
    // the references of the body before.
    usedMembers_.reset();
    for (const Feature* member : members) {
      if (member == nullptr || CatalogOf(member) == kBroken) continue;
      // Stands before the test for activity, so that an inactive member still offers its sketches.
      AddSketchesToTree(member, body);
      if (!IsActive(member) && !HasBody(member)) continue;
      if (IsSet(body) && !IsPlaced(member)) {
        if (isOrdered && !AddResultInOrderedSet(member, body)) continue;
        if (!isOrdered) AddResultInPlainSet(member, body);
      }
      // AddGeometry answers true for geometry that it chose not to link, too, which keeps
      // AddOutputs from treating that as another kind of member.
      if (!AddGeometry(member, body)) AddOutputs(member, body);
    }
  }

  // False for a member that another one uses up.
  bool AddResultInOrderedSet(const Feature* member, const Feature* set) {
    // AddBody links bodies and sets, so there is nothing to add for them here.
    if (IsBodyOrSet(member)) return true;
    const std::int32_t result = model_.FindResultFeatureId(member);
    const bool isSolid = model_.HasSolidResult(member);
    if (!(result != -1 && HasBody(result)) && (!isSolid || IsCurveOrSurfaceDatum(member))) return true;
    if (IsUsedByAnotherMember(member, set)) return false;
    if (result != -1 && !model_.IsPlaced(result)) {
      // A member that takes a solid in, or a boolean operation other than a trim, is listed by its
      // result feature; any other member is listed by itself. With member 12 and result 15, the
      // first case links 15 and the second 12.
      const bool continuesSolid = Referenced(member, "ResultIN") != nullptr ||
                                  (Feature::IsBooleanOperation(member) && !Is(member, kBooleanTrim));
      Link(set, continuesSolid ? result : IdOf(member));
    } else if (isSolid) {
      Link(set, member);
    }
    return true;
  }

  // Collects what the attributes of all members refer to at the first question and answers later
  // ones from that. It relies on AddMembers to reset the collection for the next set.
  bool IsUsedByAnotherMember(const Feature* member, const Feature* set) {
    if (!usedMembers_) {
      usedMembers_.emplace();
      const std::unordered_set<const Feature*> users(MembersOf(set).begin(), MembersOf(set).end());
      for (const Feature* user : users) {
        for (std::int32_t i = 0; i < Feature::GetAttributeCount(user); ++i) {
          for (const Feature* used :
               CKvSpecVal::GetObjects(CKvSpecAttribute::GetValue(Feature::GetAttribute(user, i)))) {
            // A member that refers to itself is not used up by that.
            if (used != user) usedMembers_->insert(used);
          }
        }
      }
    }
    return usedMembers_->contains(member);
  }

  // Unlike the ordered case, this does not ask whether another member uses this one. Solids are
  // linked as the member, anything else by its result feature if that has a body.
  void AddResultInPlainSet(const Feature* member, const Feature* set) {
    if (IsSet(member)) return;
    if (!IsCurveOrSurfaceDatum(member) && model_.HasSolidResult(member)) return Link(set, member);
    const std::int32_t result = Is(member, kGsmMultiSel) ? -1 : model_.FindResultFeatureId(member);
    if (result != -1 && HasBody(result)) Link(set, result);
  }

  // Wireframe, surfaces, sketches, axis systems and clouds. False for any other member.
  bool AddGeometry(const Feature* member, const Feature* body) {
    const std::int32_t catalog = CatalogOf(member);
    const bool isGeometry = catalog == kHybridShape
                                ? !HasManyOutputs(member)
                                : catalog == kAxisSystems || catalog == kSketches || catalog == kCloudEditor;
    // A solid shape is not linked here, yet still counts as geometry.
    if (!isGeometry || (!IsCurveOrSurfaceDatum(member) && model_.HasSolidResult(member))) return isGeometry;
    if (IsFreeSketch(member)) {
      if (IsFinished(member)) PlaceSketch(member, body);
    } else {
      // Has to come before ExamineInputs, which gives only inputs that are examined already.
      states_.Examine(body);
      Link(body, member);
      for (const Feature* input : states_.ExamineInputs(member)) Link(member, input);
    }
    return true;
  }

  void AddOutputs(const Feature* member, const Feature* body) {
    constexpr SpecType kIsoparametricCurve{kStyling, "CATStIsoparamCurveFeatureName"};
    const auto linkOutputs = [&](bool withSolids) {
      for (const Feature* output : MembersOf(member)) {
        if (IsTreeFeatureKind(output) && HasBody(output) && (withSolids || !Is(output, kSolid)))
          Link(member, output);
      }
    };
    const std::int32_t catalog = CatalogOf(member);
    // These have a body of their own and are linked by it. Without one, they go on to the tests
    // below.
    if ((catalog == kUnknown || catalog == kTolerancing || catalog == kStyling) && HasBody(member)) {
      Link(body, member);
      if (Is(member, kIsoparametricCurve)) linkOutputs(false);
    } else if (HasManyOutputs(member)) {
      Link(body, member);
      linkOutputs(true);
    } else if (Is(member, kUdfFeature)) {
      AddUserFeature(member, body);
    } else if (catalog == kPartDesign) {
      const Feature* output = Referenced(member, "ResultOUT");
      // Only an output without a solid gets an entry of its own. The solid of the body comes in
      // through LinkResult.
      if (HasBody(output) && !model_.HasSolidResult(output)) Link(body, output);
    }
  }

  // Below this version the sets in a user feature are not searched for planes, and its sketches
  // stay out of plain bodies.
  static constexpr SpecVersion kOpenUserFeatures = kSpecR17;

  void AddUserFeature(const Feature* feature, const Feature* body) {
    if (HasBody(feature)) Link(body, feature);
    // Asked after the link above. A user feature that did not get into the tree cannot hold its
    // outputs, so they go straight to the body.
    const Feature* parent = IsPlaced(feature) ? feature : body;
    for (const Feature* set : specVersion_ < kOpenUserFeatures ? FeatureList() : MembersOf(feature)) {
      const Feature* plane = Referenced(set, "_FtrList");
      if (IsSet(set) && Is(plane, kGsmPlane) && HasBody(plane)) Link(parent, plane);
    }
    for (const Feature* output : All(feature, "UdfOutputsElts")) {
      if (HasBody(output)) Link(parent, output);
    }
  }

  // Sketches.

  bool IsFinished(const Feature* sketch) const {
    // A sketch still in edition counts as finished once some other feature is in work. One without
    // the attribute is treated the same way, since an absent value is not equal to 0.
    return Feature::FindInt(sketch, "InEdition") == 0 || (current_ != nullptr && current_ != sketch);
  }

  void PlaceSketch(const Feature* sketch, const Feature* body) {
    // Several features can offer the same sketch; the first one settles its place and its outputs.
    if (!sketches_.insert(sketch).second) return;
    Link(body, sketch);
    for (const Feature* output : All(Referenced(sketch, "OutputManager"), "Outputs")) {
      if (HasBody(output)) Link(sketch, output);
    }
  }

  // Those that the cells of a feature come from, and those that it names.
  void AddSketchesToTree(const Feature* feature, const Feature* body) {
    constexpr std::int32_t kFreeHoleSketches = 1800;  // their "Version"
    const auto offer = [&](const Feature* sketch) {
      if (!IsFreeSketch(sketch) || sketches_.contains(sketch) || !IsFinished(sketch)) return;
      if (IsBeforeCurrentFeature(sketch, body)) PlaceSketch(sketch, body);
    };
    for (std::int32_t i = 0;
         const CKvMfBrpScope* scope = model_.GetNaming().GetScopeOfFeature(IdOf(feature), i); ++i) {
      if (scope->GetGuidTag() == 0) continue;
      for (const CKvMfBrpNode* node : scope->GetMemberNodes()) {
        for (const CKvMfBrpNode* child : node->GetChildren()) {
          if (child != nullptr) offer(model_.FindFeature(child->GetFeatureIndex()));
        }
      }
    }

    // Each fallback applies when the attribute before it is absent, not when it is empty. The
    // feature list is tried last, and just for user features and inactive ones.
    const CKvSpecVal* named = Feature::FindValue(feature, "Sketch");
    if (named == nullptr) named = Feature::FindValue(feature, "ListSpec");
    if (named == nullptr && (Is(feature, kUdfFeature) || !IsActive(feature)))
      named = Feature::FindValue(feature, "_FtrList");
    for (const Feature* sketch : CKvSpecVal::GetObjects(named)) {
      // A hole without a "Version" gets -1, which is below 1800, so its sketch is private; with
      // 1800 or more it is not. Private sketches are held back in plain bodies and offered
      // elsewhere.
      const bool isPrivate = Is(feature, kHole)
                                 ? Feature::FindInt(sketch, "Version").value_or(-1) < kFreeHoleSketches
                                 : Is(feature, kUdfFeature) && specVersion_ < kOpenUserFeatures;
      if (!isPrivate || !Is(body, kMechanicalTool)) offer(sketch);
    }
  }

  // A sketch without a known father goes to the root.
  bool IsBeforeCurrentFeature(const Feature* sketch, const Feature* body) {
    const Feature* inWork = IsSet(current_) ? current_ : currentBody_;
    if (inWork == nullptr) return true;
    if (Feature::GetBodyId(sketch) != IdOf(body)) {
      // The one place where this test changes the tree. The answer stays false, so the caller does
      // not link the sketch to the body as well.
      if (CatalogOf(FatherOf(sketch)) == kUnknown) Link(root_, sketch);
      return false;
    }
    // The position matters only in the ordered body in work. A sketch that the list does not name
    // has index -1 and passes.
    return inWork != body || !IsOrdered(body) ||
           model_.GetFeatureListIndex(body, sketch) <= CurrentPositionIn(body);
  }

  // What no feature list names.

  void AddRemainingFeaturesToTree() {
    for (std::int32_t i = 0; i < CKvSpecBlock::GetFeatureCount(block_); ++i) {
      const Feature* feature = CKvSpecBlock::GetFeature(block_, i);
      if (CatalogOf(feature) != kHybridShape || DefinesAnotherFeature(feature)) continue;
      // Passing false leaves out uses within plain sets, as those go on showing what is used up in
      // them.
      if (states_.FindUser(feature, false) != nullptr || IsPlaced(feature) || !HasBody(feature)) continue;
      AddAggregatedFeature(feature);
    }
    // Comes last, so that a shown body is hung below its owner only if the rules above have found
    // no place for it.
    AddShownBodies();
  }

  void AddAggregatedFeature(const Feature* feature) {
    // The nearest feature above that has a body. If it is a curve or surface shape, the feature
    // belongs below it and waits until it has a place.
    const Feature* holder = FindUpwards(FatherOf(feature), [&](const Feature* at) { return HasBody(at); });
    if (CatalogOf(holder) == kHybridShape && !Is(holder, kGsmDirection) && HasGroupWithoutSolids(holder)) {
      if (IsPlaced(holder)) return Place(holder, feature);
      waiting_[holder].push_back(feature);
      return;
    }
    const Feature* body = model_.FindFeature(Feature::GetBodyId(feature));
    // An absent "FeatureType" is not equal to 1 either, so such a feature is left out here.
    if (Feature::FindInt(feature, "FeatureType") != 1 || !body || !current_ || emptyBodies_.contains(body))
      return;
    if (body == currentBody_ && IsOrdered(body)) {
      // The feature may not be in the list itself, so the nearest one above it that is listed
      // gives the position to compare.
      const auto isListed = [&](const Feature* at) { return model_.GetFeatureListIndex(body, at) != -1; };
      if (model_.GetFeatureListIndex(body, FindUpwards(feature, isListed)) > CurrentPositionIn(body)) return;
    }
    const Feature* parent = FindUpwards(FatherOf(feature), [&](const Feature* at) { return IsPlaced(at); });
    if (parent != nullptr) Place(parent, feature);
  }

  // With all that waits for the feature.
  void Place(const Feature* parent, const Feature* feature) {
    // While the remaining features are added, links have to go through here and not straight to
    // Link, or what waits for the feature would stay out of the tree.
    Link(parent, feature);
    std::vector<const Feature*> placed{feature};
    while (!placed.empty()) {
      const Feature* holder = placed.back();
      placed.pop_back();
      // Takes the entry out of the map before its features are followed, so each holder is served
      // once and the loop ends even if features hold each other.
      const auto held = waiting_.extract(holder);
      if (held.empty()) continue;
      for (const Feature* inner : held.mapped()) Link(holder, inner);
      placed.insert(placed.end(), held.mapped().begin(), held.mapped().end());
    }
  }

  void AddShownBodies() {
    constexpr SpecVersion kStaleListsVersion = kSpecR10;  // its lists can name hidden solids

    const V5ContainerStruct& record = model_.GetRecord();
    if (!record.shownElements) return;
    const ShownElementLists& lists = *record.shownElements;
    // All lists but the last hold for any release. The last one is read below, under further
    // conditions and with a test of each tag.
    for (const auto& tags : std::span(lists).first(lists.size() - 1)) {
      for (const std::uint32_t tag : tags) {
        AddShownBody(static_cast<std::int32_t>(tag), specVersion_ == kStaleListsVersion);
      }
    }
    if (record.release != kR10 || !model_.CheckTagLists()) return;
    for (const std::uint32_t stored : lists.back()) {
      const auto tag = static_cast<std::int32_t>(stored);
      if (model_.GetTagShownState(tag)) AddShownBody(tag, true);
    }
  }

  void AddShownBody(std::int32_t tag, bool checksSolids) {
    const Feature* feature = model_.FindFeatureOfTag(tag);
    // A feature whose output is in the tree is represented already, and a second entry would show
    // the same body twice.
    if (IdOf(feature) <= 0 || IsPlaced(feature) || IsPlaced(Referenced(feature, "ResultOUT"))) return;
    const auto* body = model_.FindBody(tag);
    if (checksSolids && body != nullptr && body->kind == kSolidGroup && !model_.IsFeatureVisible(feature))
      return;
    // Each turn places one more.
    while (feature != nullptr && IdOf(feature) > 0 && feature != root_ && !IsPlaced(feature)) {
      // Links the feature to its owner before the owner has a place itself; the next turn places
      // the owner. The climb ends at the root or at an owner that is in the tree.
      const Feature* owner = CKvPartFeatureModel::FindOwningBody(feature);
      Place(owner != nullptr ? owner : root_, feature);
      // AddTreeLink can refuse a link. Without this stop the loop could climb on from a feature
      // that is not in the tree.
      if (!IsPlaced(feature)) break;
      feature = owner;
    }
  }

  CKvPartFeatureModel& model_;
  FeatureStates& states_;
  const CKvSpecBlock* block_;
  const Feature* root_;
  const Feature* current_;
  const Feature* currentBody_;
  SpecVersion specVersion_;

  std::unordered_set<std::int32_t> decidedBodies_;  // the feature in work has given them their result
  std::unordered_map<std::int32_t, std::int32_t> lastPositions_;  // that count, in the bodies around it
  // The answers can be kept because lastPositions_ is complete before the first body is added.
  std::unordered_map<const PathStep*, bool> pathsAfter_;
  std::unordered_map<const PathStep*, bool> plainPaths_;
  std::unordered_set<const Feature*> emptyBodies_;
  std::unordered_set<const Feature*> sketches_;
  // By what holds them and has no place yet. It may never get one.
  std::unordered_map<const Feature*, std::vector<const Feature*>> waiting_;
  // Empty means not collected yet, which differs from a set in which no member is used.
  std::optional<std::unordered_set<const Feature*>> usedMembers_;  // of the set at hand
};

}  // namespace

void CKvPartFeatureModel::BuildFeatureTree() {
  // The flag is set before the work starts, so a question for children during the build does not
  // start a second one. A root without a list leaves the tree empty for good.
  if (std::exchange(isTreeBuilt_, true) || !HasList(GetRoot(), "_FtrList")) return;
  try {
    FeatureTreeBuilder(*this, *states_).Build();
  } catch (...) {  // the memory may hold it the next time
    // A half-built tree has to go as a whole: AddTreeLink would refuse the features already noted,
    // and the examined ones would not be examined again.
    states_.emplace(*this);
    treeFeatures_.clear();
    treeChildren_.clear();
    isTreeBuilt_ = false;
    throw;
  }
}

// The first parent of a child is kept and later ones are ignored, which makes repeated links
// harmless. The parent itself need not be in the tree yet.
void CKvPartFeatureModel::AddTreeLink(std::int32_t parentId, std::int32_t childId) {
  // As a child, the root would close a circle.
  if (childId == 0 || childId == IdOf(GetRoot()) || !treeFeatures_.insert(childId).second) return;
  treeChildren_[parentId].push_back(childId);
}

// An id of 0 stands for the root. The first call builds the tree and so can throw.
std::span<const std::int32_t> CKvPartFeatureModel::GetChildren(std::int32_t id) {
  BuildFeatureTree();
  return ListOf(treeChildren_, id == 0 ? IdOf(GetRoot()) : id);
}

std::vector<std::int32_t> CKvPartFeatureModel::GetDescendants(std::int32_t id) {
  std::vector<std::int32_t> descendants;
  // Children are stacked in reverse, so the first is taken first and its own descendants come
  // before its siblings. If the start has 1 and 2, and 1 has 3, the result is 1, 3, 2.
  std::vector<std::int32_t> pending(GetChildren(id).rbegin(), GetChildren(id).rend());
  while (!pending.empty()) {
    const std::int32_t next = pending.back();
    pending.pop_back();
    // Each feature has one parent, so a circle can only lead back to the start.
    if (next == id) continue;
    descendants.push_back(next);
    pending.insert(pending.end(), GetChildren(next).rbegin(), GetChildren(next).rend());
  }
  return descendants;
}
