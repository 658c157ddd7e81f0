// Results, states, tree and names, on features that are linked by hand.
#include <functional>

#include "norvlumo/reader/core/spec/spec_walk.h"
#include "norvlumo/reader/loader/document_cgr.h"
#include "tests/reader/part/part_fixture.h"

namespace norvlumo::testing {
namespace {

using FeatureModel = MadePart;
using Ids = std::vector<std::int32_t>;
using norvlumo::catalogs::kSheetMetalDesign;
using norvlumo::catalogs::kSheetMetalParts;
using ::testing::ElementsAre;
using ::testing::Optional;

// Serves where a test needs some feature that makes a surface.
constexpr SpecType kMadeExtrude{catalogs::kHybridShape, "GSMExtrude"};

// The two pads leave one solid in the tree. It has the name of the body, and the sketches that the
// pads use follow it.
TEST_F(FeatureModel, ABodyShowsItsLastSolidAndItsSketches) {
  const Operation first = AddPad(main_, 1);
  SpecNode& sketch = Add(main_, spec_type::kSketch, "Sketch", 1).Ints("InEdition", {0});
  // No pad links to this sketch, which is also inactive and has HoleType 1. It must be missing
  // from the tree.
  Add(main_, spec_type::kSketch, "Sketch", 2)
      .Ints("InEdition", {0})
      .Ints("HoleType", {1})
      .Ints("Activity", {0});
  const Operation last = AddPad(main_, 2);
  last.feature.Links("Sketch", {sketch});
  SpecNode& inactive =
      Add(main_, spec_type::kSketch, "Sketch", 3).Ints("InEdition", {0}).Ints("Activity", {0});
  first.feature.Links("Sketch", {inactive});
  CKvPartFeatureModel& model = Finish();
  // Sketches come in the order of their pads. Sketch.3 belongs to the first pad and so stands
  // before Sketch.1, although it was added last. Being inactive does not take it out.
  EXPECT_THAT(TreeOf(part_), ElementsAre("PartBody", " PartBody", " Sketch.3", " Sketch.1"));
  const auto body = part_.GetNode(0);
  EXPECT_EQ(body->GetChild(0)->GetResultEntity()->GetTag(), last.tag);
  EXPECT_EQ(body->GetChild(1)->GetActivity(), 0);
  EXPECT_EQ(body->GetChild(2)->GetActivity(), 1);
  EXPECT_EQ(body->GetChild(3), nullptr);
  // The solid of the first pad has gone into that of the second, so it does not stand alone. Its
  // tag leads to the body and not to the pad.
  EXPECT_EQ(model.IsStandaloneResult(first.tag, 0), 0);
  EXPECT_EQ(model.FindFeatureIdOfTag(first.tag), main_.Id());
}

// The naming stream gives its solid to the mirror and to the mirror's output.
TEST_F(FeatureModel, ABodyThatEndsWithAMirrorHasItsSolidOnce) {
  SpecNode& body = Add(root_, spec_type::kHybridBody, "HybridBody", 2);
  AddPad(body, 1);
  SpecNode& mirror = Add(body, features::kMirror, "Mirror", 1);
  SpecNode& output = graph_.Loose(spec_type::kSolid, mirror);
  output->SetName("Solid");
  mirror.Links("ResultOUT", {output});
  const std::int32_t tag = GiveBody(mirror, {NewSolid({NewFace()})});
  // The mirror already has this tag from GiveBody. With this second scope, two features have the
  // same solid, and a tree that took one entry per scope would show it twice.
  naming_.scopes.push_back({.tag = tag, .feature = output.Id(), .bodies = {tag}});
  root_.Links("CurrentFeature", {mirror});
  table_.record.shownElements = std::make_unique<ShownElementLists>();
  table_.record.shownElements->front() = {static_cast<std::uint32_t>(tag)};
  Finish();
  EXPECT_THAT(TreeOf(part_), ElementsAre("PartBody", "Body.2", " Body.2"));
}

TEST_F(FeatureModel, SheetMetalShowsTheFoldedSolidOfItsLastWall) {
  constexpr SpecType kWalls[] = {{kSheetMetalDesign, 3}, {kSheetMetalDesign, 1913}, {kSheetMetalParts, 224}};
  std::int32_t folded = 0;
  for (const SpecType& type : kWalls) {
    SpecNode& wall = Add(main_, type, "Wall");
    const auto addSolid = [&] {
      return GiveBody(Add(wall, {kSheetMetalParts, 3}, "Storage"), {NewSolid({NewFace()})});
    };
    // Each wall stores its folded solid first and a second solid after it. folded is overwritten
    // in each round and ends with the tag from the last of the three walls, the one that has to be
    // shown.
    folded = addSolid();
    addSolid();
  }
  Add(main_, kWalls[1], "Wall");  // it made nothing
  CKvPartFeatureModel& model = Finish();
  EXPECT_THAT(TreeOf(part_), ElementsAre("PartBody", " PartBody"));
  EXPECT_EQ(part_.GetNode(0)->GetChild(0)->GetResultEntity()->GetTag(), folded);
  // The search through the list of features has to pass over the empty wall and agree with the
  // tree.
  EXPECT_EQ(model.FindResultInFeatureList(main_, 3), part_.GetNode(0)->GetChild(0)->GetFeatureId());
}

TEST_F(FeatureModel, SolidsWithoutHistoryStandSideBySide) {
  // Tags gather here and are copied into the record below, so the copy has to come after the last
  // solid is made.
  ShownElementLists shown;
  // Both bodies get four solids. The first is not listed, the second is not listed and is hidden
  // as well, and the third and fourth are listed. All four stay in the tree, the first two in
  // brackets, which mark what is not shown.
  for (SpecNode* body : {&main_, &Add(root_, spec_type::kHybridBody, "HybridBody", 2)}) {
    std::vector<SpecNode*> solids;
    for (int i = 0; i < 4; ++i) {
      solids.push_back(&Add(*body, spec_type::kSolid, "Solid", i + 1));
      const std::int32_t tag = GiveBody(*solids.back(), {NewSolid({NewFace()})});
      if (i > 1) shown.front().push_back(static_cast<std::uint32_t>(tag));
    }
    Hide(*solids[1]);  // the lists alone hide the first
  }
  SpecNode& used = Add(root_, spec_type::kHybridBody, "HybridBody", 3);
  GiveBody(Add(used, spec_type::kSolid, "Solid", 1), {NewSolid({NewFace()})});
  // Here a pad follows the solid and uses it up, so this body has one entry where the others have
  // four.
  shown.front().push_back(static_cast<std::uint32_t>(AddPad(used, 1).tag));
  table_.record.shownElements = std::make_unique<ShownElementLists>(shown);
  CKvPartFeatureModel& model = Finish();
  EXPECT_THAT(TreeOf(part_),
              ElementsAre("PartBody", " [PartBody]", " [PartBody]", " PartBody", " PartBody", "Body.2",
                          " [Body.2]", " [Body.2]", " Body.2", " Body.2", "Body.3", " Body.3"));
  const auto first = part_.GetNode(0)->GetChild(0);
  // A solid that nothing uses up stands alone even if it is not shown.
  EXPECT_EQ(model.IsStandaloneResult(first->GetResultEntity()->GetTag(), 0), 1);
}

TEST_F(FeatureModel, WhatComesAfterTheFeatureInWorkIsLeftOut) {
  SpecNode& body = Add(root_, spec_type::kHybridBody, "HybridBody", 2);
  const Operation inWork = AddPad(body, 1);
  const Operation later = AddPad(body, 2);
  AddSurface(body, kMadeExtrude, "GSMExtrude", 1);
  AddSurface(AddSet(body, 3, true), kMadeExtrude, "GSMExtrude", 2);
  // The feature that the root names as current is the one in work. The second pad, the surface and
  // the set were added after it.
  root_.Links("CurrentFeature", {inWork.feature});
  CKvPartFeatureModel& model = Finish();
  // The set keeps its place, but its surface is gone, and so is the surface that lies directly in
  // the body.
  EXPECT_THAT(TreeOf(part_), ElementsAre("PartBody", "Body.2", " Body.2", " Ordered Geometrical Set.3"));
  EXPECT_EQ(model.IsStandaloneResult(inWork.tag, 0), 1);
  EXPECT_EQ(model.IsStandaloneResult(later.tag, 0), 0);
}

TEST_F(FeatureModel, AnOperationUsesItsOperandUpByTheKindOfItsSet) {
  std::vector<SpecNode*> operands;
  std::vector<SpecNode*> splits;
  for (const bool isOrdered : {false, true}) {
    // The sets hold the same two features and differ in number and kind: 1 is plain and 2 is
    // ordered.
    SpecNode& set = AddSet(root_, 1 + isOrdered, isOrdered);
    operands.push_back(&Hide(AddSurface(set, kMadeExtrude, "GSMExtrude", 1)));
    splits.push_back(&AddSurface(set, features::kGsmSplit, "GSMSplit", 1).Links("ToCut", {*operands.back()}));
  }
  CKvPartFeatureModel& model = Finish();
  // The operands alone were hidden. In the ordered set the split takes over the state of its
  // operand and is in brackets too, while in the plain set it is shown.
  EXPECT_THAT(TreeOf(part_), ElementsAre("PartBody", "Geometrical Set.1", " [Extrude.1]", " Split.1",
                                         "Ordered Geometrical Set.2", " [Extrude.1]", " [Split.1]"));
  const auto modes = [&](const SpecNode* feature) {
    const std::int32_t tag = model.FindBodyTagOfFeature(feature->Id());
    return Ids{model.IsStandaloneResult(tag, 0), model.IsStandaloneResult(tag, 1),
               model.IsStandaloneResult(tag, 2)};
  };
  // Mode 0 keeps both operands, mode 1 drops the one in the ordered set, and mode 2 drops the one
  // in the plain set as well. The split that uses up its operand counts in all three modes.
  EXPECT_EQ(modes(operands[0]), (Ids{1, 1, 0}));
  EXPECT_EQ(modes(operands[1]), (Ids{1, 0, 0}));
  EXPECT_EQ(modes(splits[1]), (Ids{1, 1, 1}));
  std::int32_t user = 0;
  // GetLinkedValue finds the feature that uses this one up. The operand in the plain set has none,
  // and for the one in the ordered set it is the split.
  EXPECT_FALSE(part_.GetNode(1)->GetChild(0)->GetLinkedValue(user, false));
  EXPECT_TRUE(part_.GetNode(2)->GetChild(0)->GetLinkedValue(user, false));
  EXPECT_EQ(user, splits[1]->Id());
}

TEST_F(FeatureModel, AFilletUsesUpTheSupportsThatItTrims) {
  SpecNode& set = AddSet(root_, 1, true);
  SpecNode& trimmed = AddSurface(set, kMadeExtrude, "GSMExtrude", 1);
  SpecNode& kept = AddSurface(set, kMadeExtrude, "GSMExtrude", 2);
  // The fillet has no direct link to its supports. They hang on the object behind TypeObject,
  // where SupportsHoldTrim at 2 means that Element1 is trimmed and Element2 is kept.
  SpecNode& kind = graph_.Loose({catalogs::kHybridShape, "GSMFilletBiTangent"})
                       .Links("Element1", {trimmed})
                       .Links("Element2", {kept});
  AddSurface(set, features::kGsmFillet, "GSMFillet", 1)
      .Links("TypeObject", {kind.Ints("SupportsHoldTrim", {2})});
  FeatureStates& states = Finish().States();
  EXPECT_NE(states.FindUser(trimmed, false), nullptr);
  EXPECT_EQ(states.FindUser(kept, true), nullptr);
}

// The second join takes the surface and a hidden join of the same surface.
TEST_F(FeatureModel, WhatIsShownDoesNotDependOnWhatIsAskedFirst) {
  SpecNode& body = Add(root_, spec_type::kHybridBody, "HybridBody", 2);
  SpecNode& surface = AddSurface(body, kMadeExtrude, "GSMExtrude", 1);
  SpecNode& hidden = Hide(AddSurface(body, features::kGsmJoin, "GSMAssemble", 1));
  SpecNode& join = AddSurface(body, features::kGsmJoin, "GSMAssemble", 2);
  SpecNode& inner = graph_.Loose(features::kGsmJoin, join);  // it has no body, and no place in the tree
  hidden.Links("Elements", {surface}).Links("_FtrList", {surface});
  join.Links("Elements", {surface, hidden}).Links("_FtrList", {surface, hidden});
  // inner takes join, its own father, as an operand. That must not use join up, since both have to
  // be shown in the end.
  inner.Links("Elements", {surface}).Links("_FtrList", {surface, join});
  Finish();

  Ids order{surface.Id(), hidden.Id(), join.Id(), inner.Id()};
  // If the ids start in ascending order, next_permutation goes through all 24 orders before it
  // stops. FinishLoad drops the earlier answers, so that each order starts afresh.
  do {
    part_.FinishLoad();
    Ids shown;
    for (const std::int32_t id : order) {
      if (CKvNodeObject(id, part_, nullptr).IsShown() == 1) shown.push_back(id);
    }
    EXPECT_THAT(shown, ::testing::UnorderedElementsAre(join.Id(), inner.Id()));
    std::int32_t user = 0;
    // hidden and inner take the surface too, but its user has to be join in each order.
    EXPECT_TRUE(CKvNodeObject(surface.Id(), part_, nullptr).GetLinkedValue(user, false));
    EXPECT_EQ(user, join.Id());
  } while (std::ranges::next_permutation(order).found);
}

TEST_F(FeatureModel, AHiddenSetOrFirstSolidHidesWhatFollowsFromIt) {
  // The first pad decides for the solid of the body. It is hidden, so the result is in brackets
  // although the last pad was not hidden.
  Hide(AddPad(main_, 1).feature);
  const Operation last = AddPad(main_, 2);
  // The outer set alone is hidden. Its state reaches the inner set and the surface two levels
  // down.
  SpecNode& surface = AddSurface(AddSet(Hide(AddSet(root_, 1)), 2), kMadeExtrude, "GSMExtrude", 1);
  CKvPartFeatureModel& model = Finish();
  EXPECT_THAT(TreeOf(part_), ElementsAre("PartBody", " [PartBody]", "[Geometrical Set.1]",
                                         " [Geometrical Set.2]", "  [Extrude.1]"));
  EXPECT_EQ(model.IsFeatureShown(last.feature.Id()), 0);
  EXPECT_EQ(model.IsFeatureShown(surface.Id()), 0);
  // An id without a feature gives -2, which is kept apart from the 0 of a feature that is not
  // shown.
  EXPECT_EQ(model.IsFeatureShown(9999), -2);
}

TEST_F(FeatureModel, ListsTellWhichSolidsAreShownWhateverTheirFeaturesSay) {
  Hide(AddPad(main_, 1).feature);
  const Operation last = AddPad(main_, 2);
  table_.record.shownElements = std::make_unique<ShownElementLists>();
  // By the features alone this body would be in brackets, as in the test before, because its first
  // pad is hidden. The listed tag overrules that.
  table_.record.shownElements->front() = {static_cast<std::uint32_t>(last.tag)};
  Finish();
  EXPECT_THAT(TreeOf(part_), ElementsAre("PartBody", " PartBody"));
}

TEST_F(FeatureModel, ListsTellWhatIsShownButForAxisSystems) {
  AddSurface(root_, spec_type::kAxisSystem, "AxisSystem", 1);
  Hide(AddSurface(root_, spec_type::kAxisSystem, "AxisSystem", 2));
  SpecNode& set = AddSet(root_, 1);
  AddSurface(set, kMadeExtrude, "GSMExtrude", 1);
  // Features and list contradict each other here. Extrude.1 is visible but not listed, Extrude.2
  // is hidden but listed, and the list wins for both. The axis systems are not listed either, yet
  // they go by their own state.
  Hide(AddSurface(set, kMadeExtrude, "GSMExtrude", 2));
  table_.record.shownElements = std::make_unique<ShownElementLists>();
  // The last scope belongs to the surface just made, so this line has to come before another body
  // is given.
  table_.record.shownElements->front() = {static_cast<std::uint32_t>(naming_.scopes.back().tag)};
  Finish();
  EXPECT_THAT(TreeOf(part_), ElementsAre("Axis System.1", "[Axis System.2]", "PartBody", "Geometrical Set.1",
                                         " [Extrude.1]", " Extrude.2"));
}

// A solid holds no other nodes. What lies in its section is in the tree when it is shown.
TEST_F(FeatureModel, WhatIsShownHasOnePlaceInTheTreeHoweverDeepItLies) {
  constexpr SpecType kBoundary{catalogs::kHybridShape, "GSMBoundary"},
      kExtract{catalogs::kHybridShape, "GSMExtract"};
  ShownElementLists lists;
  // Covers the four cases in which a held feature and its holder are shown or not, with one set
  // and one loft for each.
  for (const auto& [number, isExtractShown, isBoundaryShown] :
       {std::tuple(1, false, false), {2, true, false}, {3, false, true}, {4, true, true}}) {
    SpecNode& loft = Add(AddSet(root_, number), features::kGsmLoft, "GSMLoft");
    lists.front().push_back(static_cast<std::uint32_t>(GiveBody(loft, {NewSolid({NewFace()})})));
    SpecNode& extract = graph_.Loose(kExtract);  // what is held can come first
    SpecNode& boundary = graph_.Loose(kBoundary, graph_.Loose(features::kGsmLoftSection, loft));
    extract->SetFather(boundary);
    extract->SetName("GSMExtract");
    boundary->SetName("GSMBoundary");
    for (const auto& [feature, isShown] :
         {std::pair(&extract, isExtractShown), {&boundary, isBoundaryShown}}) {
      const std::int32_t tag = GiveBody(*feature, {table_.AddSkin({})});
      // List and feature agree in this test: what is not listed is also hidden.
      if (isShown) {
        lists.front().push_back(static_cast<std::uint32_t>(tag));
      } else {
        Hide(*feature);
      }
    }
  }
  table_.record.shownElements = std::make_unique<ShownElementLists>(lists);
  Finish();
  // What is shown stands beside the loft, so in set 4 Extract is not repeated below Boundary. In
  // set 3 the hidden Extract comes along below its shown holder. In set 1 neither is shown, and
  // the loft stands alone.
  EXPECT_THAT(TreeOf(part_),
              ElementsAre("PartBody",                                                  //
                          "Geometrical Set.1", " Multi-sections element",              //
                          "Geometrical Set.2", " Multi-sections element", " Extract",  //
                          "Geometrical Set.3", " Multi-sections element", " Boundary", "  [Extract]",
                          "Geometrical Set.4", " Multi-sections element", " Extract", " Boundary"));
}

TEST_F(FeatureModel, LooseGeometryGathersUnderOneNode) {
  SpecNode& reference = AddSurface(root_, spec_type::kGsmPlane, "xy-plane", 0);
  SpecNode& loose = AddSurface(root_, spec_type::kGsmPlane, "GSMPlane", 4);
  // Being among the _ReferencePlanes keeps the first plane at the top. The other plane lies in no
  // set and goes under Reference Elements, which is also the name of its owning body.
  root_.Links("_ReferencePlanes", {reference});
  CKvPartFeatureModel& model = Finish();
  EXPECT_THAT(TreeOf(part_), ElementsAre("xy plane", "Reference Elements", " Plane.4", "PartBody"));
  EXPECT_EQ(model.GetOwningBodyName(loose.Id()), "Reference Elements");
}

TEST_F(FeatureModel, EachBuilderOfNamesHasItsRules) {
  SpecNode& set = AddSet(root_, 2);
  SpecNode& copy = Add(set, kMadeExtrude, "GSMExtrude", 1).Texts("MMAlias", {"mine"});
  // The fourth integer is the number in Result (3), and the copied alias follows Copy of. The
  // feature's own alias, mine, does not appear in the name.
  copy.Ints("_MMListOfInt", {0, 1, 1, 3, 7}).Texts("_MMCopyAlias", {"Pad.1"});
  SpecNode& volume = Add(set, kMadeExtrude, "GSMExtrude", 5);
  // With these two values the loft is called a volume in the plain mode, whereas the extrude above
  // needs kSolidResult for that.
  SpecNode& loft =
      Add(set, features::kGsmLoft, "GSMLoft", 1).Ints("VisuGraph", {1 << 16}).Ints("Context", {1});
  // AxisReferenceNumber 2 makes this the Y Axis. The instance number 9 does not appear.
  SpecNode& axis =
      Add(set, features::kGsmAxisExplicit, "GSMAxisExplicit", 9).Ints("AxisReferenceNumber", {2});
  SpecNode& join = Add(set, {catalogs::kHybridShape, "GSMAssemble"}, "GSMAssemble");
  SpecNode& numberless = Add(set, kMadeExtrude, "GSMExtrude", -1);
  const Operation pad = AddPad(main_, 7);
  const CKvPartFeatureModel& model = Finish();
  const auto shown = [&](const SpecNode& node, int mode = 0, int kind = 0) {
    return model.GetFeatureDisplayName(node.Id(), mode, false, kind);
  };
  EXPECT_EQ(shown(copy), "Result (3) of Copy of Pad.1");
  EXPECT_EQ(shown(volume, CKvPartFeatureModel::kSolidResult), "Volume Extrude.5");
  EXPECT_EQ(shown(loft), "Multi-sections Volume.1");
  EXPECT_EQ(shown(axis), "Y Axis");
  // One output has two names: that of the body when it is shown as a result, and that of its pad
  // when it is asked for as a member of the body.
  EXPECT_EQ(shown(pad.output), "PartBody");
  EXPECT_EQ(shown(pad.output, 0, CKvPartFeatureModel::kBodyMember), "Pad.7");
  EXPECT_EQ(model.GetFeaturePathName(pad.feature.Id(), 0, true), "Pad.7");
  // An instance number of -1 adds nothing to the path name, while the short name of the join on
  // the next line does end in 0.
  EXPECT_EQ(model.GetFeaturePathName(numberless.Id(), 0, true), "Extrude");
  EXPECT_EQ(model.GetFeatureShortName(join.Id(), false), "Join.0");
  EXPECT_EQ(model.GetOwningBodyName(volume.Id()), "Geometrical Set.2");
}

TEST_F(FeatureModel, ASolidKeepsItsNameUntilItIsSplitOrMerged) {
  const Ids faces{NewFace(), NewFace()};
  // Shared faces tell which solid continues which. The second has both faces of the first, the
  // third and fourth take one each, and the fifth has both again.
  const Ids solids{NewSolid(faces), NewSolid({faces[0], faces[1], NewFace()}), NewSolid({faces[0]}),
                   NewSolid({faces[1], NewFace()}), NewSolid({NewFace(), faces[1], faces[0]})};
  const std::int32_t made = AddPad(main_, 1, {solids[0]}).output.Id();
  AddPad(main_, 2, {solids[1]});
  const std::int32_t split = AddPad(main_, 3, {solids[2], solids[3]}).output.Id();
  const std::int32_t merged = AddPad(main_, 4, {solids[4]}).output.Id();
  CKvPartFeatureModel& model = Finish();
  const auto tag = [&](std::size_t solid) { return GetEntityTag(solids[solid], model.GetRecord()); };
  // The second pad changed the solid but neither split nor merged it, so the id still names the
  // output of the first pad.
  EXPECT_THAT(model.BuildPersistentId(tag(1)), Optional(ElementsAre(Ids{made})));
  // A split puts a step in front. The tag in that step tells the two halves apart.
  EXPECT_THAT(model.BuildPersistentId(tag(3)), Optional(ElementsAre(Ids{split, tag(3)}, Ids{made})));
  // The merge comes first, then the half with the tag of solids[2] and the pad that it came from,
  // then the other half. That pad is behind both halves but is named once.
  EXPECT_THAT(model.BuildPersistentId(tag(4)),
              Optional(ElementsAre(Ids{merged}, Ids{split, tag(2)}, Ids{made}, Ids{split, tag(3)})));
  EXPECT_EQ(model.BuildPersistentId(-5), std::nullopt);
}

// Older parts give the first solid of a body to its operation, and later operations their tool.
TEST_F(FeatureModel, ASolidIsNamedForTheOperationThatHasIt) {
  const Ids faces{NewFace(), NewFace(), NewFace()};
  const Ids solids{NewSolid({faces[0]}), NewSolid({faces[0], faces[1]}), NewSolid({faces[2]})};
  SpecNode& pad = Add(main_, SpecGraph::kPad, "Pad", 1);
  pad.Links("ResultOUT", {graph_.Loose(spec_type::kSolid, pad)});
  // The pad itself gets the solid, and its output, made just above, gets none.
  GiveBody(pad, {solids[0]});
  // This pad has its result on the output and a separate solid on the feature. That solid has a
  // face which no other solid shares.
  GiveBody(AddPad(main_, 2, {solids[1]}).feature, {solids[2]});
  CKvPartFeatureModel& model = Finish();
  const auto nameOf = [&](std::size_t solid) {
    return model.BuildPersistentId(GetEntityTag(solids[solid], model.GetRecord()));
  };
  // The id is that of the pad and not of its output. The second solid keeps it through the face
  // that both have, while the tool gets no id.
  EXPECT_THAT(nameOf(0), Optional(ElementsAre(Ids{pad.Id()})));
  EXPECT_THAT(nameOf(1), Optional(ElementsAre(Ids{pad.Id()})));
  EXPECT_EQ(nameOf(2), std::nullopt);
}

TEST_F(FeatureModel, AFaceIsNamedForTheFirstFeatureThatItComesFrom) {
  const Ids faces{NewFace(), NewFace()};
  const Operation first = AddPad(main_, 1);
  const Operation second = AddPad(main_, 2, {NewSolid(faces)});
  second.feature.Links("ResultIN", {first.output});
  const std::int32_t own = GetEntityTag(faces[0], table_.record);
  const std::int32_t joined = GetEntityTag(faces[1], table_.record);
  // The second pad was made last, so back() is its scope.
  naming_.scopes.back().nodes = {2, 3};
  // Node 1 is in the scope of the first pad, nodes 2 and 3 in that of the second. Node 3 has 2 and
  // 1 as children, so its face can be followed back to the first pad. Node 2 has no children, and
  // its face starts in the second pad.
  naming_.nodes = {{.tag = 1, .scope = first.tag},
                   {.tag = 2, .scope = second.tag, .cells = {own}},
                   {.tag = 3, .scope = second.tag, .kind = 1, .children = {2, 1}, .cells = {joined}}};
  CKvPartFeatureModel& model = Finish();
  EXPECT_EQ(model.GetEntityFeaturePathName(own, second.tag), "Pad.2");
  EXPECT_EQ(model.GetEntityFeaturePathName(joined, second.tag), "Pad.1");
  // The face is not among the cells of the first pad, so it has no name in that scope.
  EXPECT_EQ(model.GetEntityFeaturePathName(joined, first.tag), std::nullopt);
}

// Gives the id of the material.
std::int32_t AddMaterial(SpecGraph& materials, const SpecNode& feature, int mode) {
  // Three nodes tie a material to a feature: the bearer lists the extension, the extension links
  // to the positioned material, and that has the mode.
  SpecNode& link = materials.Loose(spec_type::kPositionedMaterial).Ints("Inheritance", {mode});
  SpecNode& extension = materials.Loose({catalogs::kMaterialExtensions, "PositionedMaterialExtension"})
                            .Links("PositionedMaterialLink", {link});
  SpecNode& bearer = materials.Loose(spec_type::kExtension).Links("ListOfExtensions", {extension});
  // The feature is in another graph, so the bearer refers to it by id and not by a link.
  bearer->SetExternalLinkId(feature.Id());
  return bearer.Id();
}

TEST_F(FeatureModel, MaterialsPassDownTheTreeByTheirMode) {
  SpecGraph materials;
  const auto apply = [&](const SpecNode& feature, int mode) { return AddMaterial(materials, feature, mode); };
  const Operation pad = AddPad(main_, 1);
  SpecNode& folded = Add(root_, spec_type::kMechanicalTool, "MechanicalTool", 2);
  SpecNode& storage = Add(Add(folded, {kSheetMetalDesign, 3}, "Wall"), {kSheetMetalParts, 3}, "Storage");
  const std::int32_t sheetMetal = GiveBody(storage, {NewSolid({NewFace()})});
  SpecNode& set = AddSet(root_, 1);
  SpecNode& yielding = AddSurface(set, kMadeExtrude, "GSMExtrude", 1);
  SpecNode& forcing = AddSurface(set, kMadeExtrude, "GSMExtrude", 2);
  // The mode decides whose material counts. Mode 1 on this body does not reach its solid, which
  // ends with 0. Mode 0 on the set reaches both kinds of surface: one with its own material of
  // mode 0 yields to it, and one with mode 2 keeps its own.
  apply(main_, 1);
  const std::int32_t ofFolded = apply(folded, 0);
  const std::int32_t ofSet = apply(set, 0);
  apply(yielding, 0);
  const std::int32_t forced = apply(forcing, 2);
  // The materials are lent before Finish, so that they are in place when the model is asked.
  part_.GetContainers().Lend(ContainerSlot::kMaterial, materials.Finish());
  CKvPartFeatureModel& model = Finish();
  EXPECT_EQ(model.GetMaterialOfBody(pad.tag), 0);
  EXPECT_EQ(model.GetMaterialOfBody(sheetMetal), ofFolded);
  EXPECT_EQ(model.GetMaterialOfBody(model.FindBodyTagOfFeature(yielding.Id())), ofSet);
  EXPECT_EQ(model.GetMaterialOfBody(model.FindBodyTagOfFeature(forcing.Id())), forced);
  EXPECT_FALSE(part_.HasPositionedMaterial());
}

TEST_F(FeatureModel, MaterialsReachSolidsFromTheirOperationsAndSurfacesFromThoseThatHoldThem) {
  SpecGraph materials;
  AddPad(main_, 1);
  const Operation last = AddPad(main_, 2);
  SpecNode& body = Add(root_, spec_type::kHybridBody, "HybridBody", 2);
  const Operation other = AddPad(body, 1);
  SpecNode& holding = AddSurface(body, kMadeExtrude, "GSMExtrude", 1);
  SpecNode& held = graph_.Loose(kMadeExtrude, holding);
  const std::int32_t heldTag = GiveBody(held, {table_.AddSkin({})});
  // This surface has no material and no place of its own in the body. It gets the material of the
  // body through the surface that holds it.
  holding.Links("Element1", {held});
  // The first body has no material, so its solid takes that of the last pad. In the second body
  // both the pad and the body have one, and that of the body is taken.
  const std::int32_t ofLast = AddMaterial(materials, last.feature, 0);
  AddMaterial(materials, other.feature, 0);
  const std::int32_t ofBody = AddMaterial(materials, body, 0);
  part_.GetContainers().Lend(ContainerSlot::kMaterial, materials.Finish());
  CKvPartFeatureModel& model = Finish();
  EXPECT_EQ(model.GetMaterialOfBody(last.tag), ofLast);
  EXPECT_EQ(model.GetMaterialOfBody(other.tag), ofBody) << "it counts before that of the pad";
  EXPECT_EQ(model.GetMaterialOfBody(heldTag), ofBody);
}

// Puts one feature through the queries that follow fathers, operands, results and lists, and drops
// the answers. What matters is that each call returns.
void AskEveryWalk(CKvPartFeatureModel& model, const CKvSpecObject* feature) {
  const std::int32_t id = CKvSpecObject::GetSignedId(feature);
  KvRgb color;
  model.FindResultFeatureId(feature);
  model.IsFeatureActive(feature);
  model.IsFeatureVisible(feature);
  model.IsFeatureShown(id);
  model.States().IsShown(feature);
  model.IsStandaloneResult(model.FindBodyTagOfFeature(id), 2);
  model.GetFeatureDisplayName(id, 0, false, 0);
  model.GetOwningBodyName(id);
  model.GetFeatureAncestors(id);
  model.GetDescendants(id);
  model.GetFeatureOrder(id);
  model.GetMaterialOfBody(model.FindBodyTagOfFeature(id));
  model.FindColorOfFeature(id, "VPLine", color);
  model.BuildPersistentId(0);
}

TEST_F(FeatureModel, EveryWalkEndsInACircle) {
  SpecNode& outer = AddSet(root_, 1, true);
  // Two circles start here: the inner set lists the outer one and the root, and below it becomes
  // the father of the outer set. The two splits cut each other.
  SpecNode& inner = AddSet(outer, 2, true).Lists(outer).Lists(root_);
  SpecNode& first = AddSurface(inner, features::kGsmSplit, "GSMSplit", 1);
  SpecNode& second = AddSurface(inner, features::kGsmSplit, "GSMSplit", 2).Links("ToCut", {first});
  first.Links("ToCut", {second});
  outer->SetFather(inner);
  AddPad(main_, 1);
  // The features from here on name themselves among their outputs or results, the body consumes
  // itself, and the parameter set is one of its own components.
  SpecNode& user = Add(main_, features::kUdfFeature, "UdfFeature");
  user.Links("UdfOutputs", {main_, user}).Links("ResultOUT", {user});
  SpecNode& wall = Add(main_, {catalogs::kSheetMetalFeatures, "Wall"}, "Wall");
  wall.Links("ResultOUT_ShmFD", {wall});
  graph_.Consume(main_, main_).Links("ResultOUT", {wall});
  SpecNode& parameters = Add(root_, literal_type::kParameterSet, "ParameterSet");
  parameters.Links("Components", {parameters, graph_.Literal(literal_type::kReal.index).Reals(nullptr, {2})});
  CKvPartFeatureModel& model = Finish();

  // Starts at each object of the block, because a walk that ends from one point of a circle need
  // not end from another.
  for (int i = 0; i < CKvSpecBlock::GetObjectCount(model.GetBlock()); ++i) {
    AskEveryWalk(model, CKvSpecBlock::GetObject(model.GetBlock(), i));
  }
  EXPECT_THAT(TreeOf(part_), ::testing::Contains("  Split.2"));
  // The two sets are fathers of each other, and each must be counted once.
  EXPECT_EQ(model.GetFeatureAncestors(first.Id()).size(), 2u);
  std::int32_t count = 0;
  EXPECT_EQ(part_.CollectParameters(count), CKV_DONE);
  // The one real literal counts once, although its set can be entered again through itself.
  EXPECT_EQ(count, 1);
}

TEST_F(FeatureModel, NoFeaturePaysForAWholeDeepChainOfFathers) {
  SpecNode& set = AddSet(root_, 1);
  std::vector<SpecNode*> chain{&set};
  while (chain.size() < 4 * SpecWalk::kMostFathers) chain.push_back(&graph_.Loose({}, *chain.back()));
  Finish();
  // The element at index n has the set as its n-th father. At kMostFathers the set is still found.
  // The last element is 4 * kMostFathers - 1 steps away, and there the search gives up with -1.
  EXPECT_EQ(CKvSpecObject::GetBodyId(*chain[SpecWalk::kMostFathers]), set.Id());
  EXPECT_EQ(CKvSpecObject::GetBodyId(*chain.back()), -1);
}

TEST_F(FeatureModel, ManySolidsAreFollowedWithoutTryingEveryPair) {
  // Trying each pair of solids would take 2,000 * 2,000 = 4 million comparisons of their faces.
  constexpr int kSolids = 2'000;
  Ids first;
  Ids second;
  for (int i = 0; i < kSolids; ++i) {
    const std::int32_t skin = table_.AddSkin({NewFace()});
    first.push_back(table_.AddSolid(skin));
    // At an even index both pads have a solid with the same skin, so the second continues the
    // first. At an odd index the second starts from a new face.
    second.push_back(i % 2 == 0 ? table_.AddSolid(skin) : NewSolid({NewFace()}));
  }
  const auto tagOf = [&](std::int32_t solid) { return GetEntityTag(solid, table_.record); };
  // 1998 is even and 1999 is odd, so kept has a solid before it and added has none.
  const std::int32_t old = tagOf(first[kSolids - 2]), kept = tagOf(second[kSolids - 2]),
                     added = tagOf(second.back());
  const Operation pattern = AddPad(main_, 1, first);
  const Operation change = AddPad(main_, 2, second);
  CKvPartFeatureModel& model = Finish();
  // kept is named by the first pad and the tag that it had there. added is named by the second pad
  // and its own tag.
  EXPECT_THAT(model.BuildPersistentId(kept), Optional(ElementsAre(Ids{pattern.output.Id(), old})));
  EXPECT_THAT(model.BuildPersistentId(added), Optional(ElementsAre(Ids{change.output.Id(), added})));
}

TEST_F(FeatureModel, DepthCostsNoStackAndSharingNoTime) {
  constexpr int kDepth = 30'000;
  SpecNode* set = &root_;
  // With 30,000 sets inside one another, a function that called itself for each level would need
  // as many stack frames.
  for (int i = 0; i < kDepth; ++i) set = &AddSet(*set, i, true);
  SpecNode* surface = &Hide(AddSurface(*set, kMadeExtrude, "GSMExtrude", 1));
  // Each join takes the one before it twice, so 2 to the power of 60 paths lead down to the
  // extrude. The answers come in time if a feature is worked out once and not once for each path.
  for (int i = 0; i < 60; ++i)
    surface = &Add(*set, {catalogs::kHybridShape, "GSMAssemble"}, "GSMAssemble")
                   .Links("Elements", {*surface, *surface});
  const Operation pad = AddPad(main_, 1);
  SpecNode* user = &main_;
  for (int i = 0; i < kDepth; ++i) {
    // The same doubling again, now over 30,000 levels that end at the body and its pad.
    user = &graph_.Loose({}).Lists(graph_.Loose(features::kUdfFeature).Links("UdfOutputs", {*user, *user}));
  }
  CKvPartFeatureModel& model = Finish();

  EXPECT_EQ(model.FindResultFeatureId(*user), pad.output.Id());
  EXPECT_TRUE(model.States().IsShown(*set));
  // Of these surfaces the extrude at the bottom alone was hidden. Its state has to come up through
  // all 60 joins.
  EXPECT_FALSE(model.States().IsShown(*surface));
  EXPECT_EQ(model.GetFeatureAncestors(set->Id()).size(), std::size_t{kDepth});
  EXPECT_EQ(part_.GetNode(1)->Traverse(), 1);
}

// Met one by one, these would be eight thousand million faces.
TEST_F(MadePart, CellsAreFoundThroughListsWithGapsAndRepeats) {
  // The four levels of solids, volumes, skins and faces each hold 300 entries, and 300 to the
  // fourth power is 8,100,000,000. A walk has to pass over records that it has met before.
  const auto often = [](std::int32_t record) { return std::vector(300, record); };
  const std::int32_t face = NewFace();
  const std::int32_t faceWithoutSurface = table_.AddTriangle(table_.Add(510, table_.Bytes().Bytes({0})), 0);
  std::vector<std::int32_t> faces = often(face);
  // The face without a surface comes first, so a search that stopped there would miss the other.
  faces.front() = faceWithoutSurface;
  const std::int32_t skin = table_.AddSkin(faces);
  const std::int32_t volume = table_.Add(513, table_.Bytes(), often(skin));
  const std::int32_t solid = table_.Add(525, table_.Bytes().Ints({0}).Shorts({0}), often(volume));
  table_.record.shownElements = std::make_unique<ShownElementLists>();
  // The same face is shown through the solids and through a bare skin, so that both lists of tags
  // get it.
  for (const std::int32_t shown : {table_.AddBody(often(solid)), table_.AddBody({skin})})
    table_.record.shownElements->front().push_back(
        static_cast<std::uint32_t>(GetEntityTag(shown, table_.record)));
  const std::int32_t tag = GetEntityTag(face, table_.record);
  Finish();

  EXPECT_NE(part_.Cells().FindCellByFirstMap(tag), nullptr);
  const CgrOwner::FaceTags tags = DocumentCgr(part_).GetFaceTags();
  // For solids the tag comes once, and the face without a surface adds nothing. For surfaces the
  // tag may repeat, but no other may be there.
  EXPECT_THAT(tags.ofSolids, ::testing::ElementsAre(tag));
  EXPECT_THAT(tags.ofSurfaces, ::testing::AllOf(::testing::Contains(tag), ::testing::Each(tag)));
}

// The second pad cuts a face of the first, and leaves another as it is. A join has the face of a hidden
// surface.
TEST_F(MadePart, CellsAreShownAsWhatShowsThemInTheEndWhateverIsAskedFirst) {
  // cut is in the first pad alone, kept is in both pads, joined is in both extrudes, and
  // ofHiddenBody is in a body whose results are not listed.
  const std::int32_t cut = NewFace(), kept = NewFace(), joined = NewFace(), ofHiddenBody = NewFace();
  const Operation first = AddPad(main_, 1, {NewSolid({cut, kept})});
  const Operation last = AddPad(main_, 2, {NewSolid({kept, NewFace()})});
  SpecNode& hidden = Add(root_, spec_type::kHybridBody, "HybridBody", 2);
  AddPad(hidden, 1, {NewSolid({ofHiddenBody})});
  AddPad(hidden, 2);
  SpecNode& set = AddSet(root_, 1);
  GiveBody(Add(set, kMadeExtrude, "GSMExtrude", 1), {table_.AddSkin({joined})});
  const std::int32_t join = GiveBody(Add(set, kMadeExtrude, "GSMExtrude", 2), {table_.AddSkin({joined})});
  const std::int32_t corner = table_.Add(10, table_.Bytes().Reals({1, 2, 3}));
  const std::int32_t vertex =
      table_.Add(510, table_.Bytes().Bytes({0}), {table_.Add(13, table_.Bytes(), {corner})});
  const std::int32_t point = GiveBody(Add(set, spec_type::kGsmPoint, "GSMPoint", 1),
                                      {table_.Add(524, table_.Bytes().Shorts({0}), {vertex})});
  // The last pad, the second extrude and the point are listed. The faces of the earlier steps have
  // to be judged by these.
  table_.record.shownElements = std::make_unique<ShownElementLists>();
  for (const std::int32_t tag : {last.tag, join, point})
    table_.record.shownElements->front().push_back(static_cast<std::uint32_t>(tag));

  // In the scope of its pad, the first face has the name 1.
  naming_.nodes.push_back({.tag = 1, .scope = first.tag, .flags = std::string("\1\0\0\0", 4) + '1'});
  // The node ties the name to the cut face. front() is the scope of the first pad, because that
  // pad was made before the others.
  naming_.nodes.back().cells = {GetEntityTag(cut, table_.record)};
  naming_.scopes.front().nodes = {1};
  const std::string cell = "2(E," + HexText(static_cast<std::uint32_t>(first.output.Id())) + ",1)";
  // The length of the cell text stands in front of it. The id of the output fills the first of
  // four bytes and the other three are zero, so the id has to fit in one byte.
  const std::string name = std::string{static_cast<char>(first.output.Id()), 0, 0, 0} + "B11.S." +
                           std::to_string(cell.size()) + '.' + cell + "0.";
  Finish();

  // Returns a function that is called later, so face is copied into it. The cell is looked up anew
  // at each call, because FinishLoad runs in between.
  const auto ofFace = [&](std::int32_t face) {
    return [this, face] {
      return part_.Cells().FindCellByFirstMap(GetEntityTag(face, part_.GetRecord()))->IsShown();
    };
  };
  const auto ofNamedFace = [&] {
    CKvEntity* surface = nullptr;
    std::int32_t kind = 0;
    // With -1 in place of a feature id, the name alone has to find the face. The entity that comes
    // back is the surface, so the question goes to its parent.
    EXPECT_EQ(part_.GetElementGeometry(-1, name, surface, kind), CKV_DONE);
    return surface->GetParent()->IsShown();
  };
  const auto ofVertex = [&] {
    // The corner is reached through the record of its point, not through a tag.
    return static_cast<NamedPart&>(part_.Cells()).NewPointOfRecord(corner)->IsShown();
  };
  const auto ofPoint = [&] {
    CellMaps& cells = part_.Cells();
    return cells.GetPointOfGroup(*cells.FindBodyGroupByTag(point))->IsShown();
  };
  // A member that is asked about itself gives 0, while the cells above give 1 through what shows
  // them in the end.
  const auto ofStep = [&] { return part_.GetBodyGroup(0)->GetMember(0)->IsShown(); };
  const std::pair<std::function<std::int32_t()>, std::int32_t> questions[] = {
      {ofFace(cut), 1}, {ofFace(kept), 1}, {ofFace(joined), 1}, {ofFace(ofHiddenBody), 0},
      {ofNamedFace, 1}, {ofVertex, 1},     {ofPoint, 1},        {ofStep, 0}};
  // Each question in turn is the first after a reset, and then all eight are asked. An answer that
  // leaned on what an earlier question left behind would differ in one of these rounds.
  for (const auto& earlier : questions) {
    part_.FinishLoad();  // it forgets what it was asked
    earlier.first();
    for (const auto& [ask, expected] : questions) EXPECT_EQ(ask(), expected) << &earlier - questions;
  }
}

}  // namespace
}  // namespace norvlumo::testing
