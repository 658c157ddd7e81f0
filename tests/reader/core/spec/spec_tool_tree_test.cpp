/*
 * Checks what a finished CKvSpecBlock derives from a graph of features: its roots, the ordered
 * list of bodies with the path down to each, the feature entries of each mechanical tool, the
 * current feature and the lookup maps. Each test fills a SpecGraph with nodes and links, calls
 * Finish to get the block, and compares query results with the ids of the nodes. Creation order
 * matters, since both the tools and the body list are expected in a definite order.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <ctime>

#include <functional>

#include "tests/reader/core/spec/spec_graph.h"

namespace norvlumo::testing {
namespace {

using Block = CKvSpecBlock;
using Entry = CKvSpecFtrList;
using Object = CKvSpecObject;
using spec_type::kHybridBody;
using spec_type::kMechanicalTool;
using spec_type::kOpenBody;
using spec_type::kSolid;
using ::testing::ElementsAre;

std::vector<std::int32_t> BodyList(const Block* block) {
  std::vector<std::int32_t> ids;
  for (int i = 0; i < Block::GetBodyListCount(block); ++i) ids.push_back(Block::GetBodyListId(block, i));
  return ids;
}

// Lists the ids from the outermost body inwards, without the tool itself. A length of -1 also
// comes back as an empty list, so an empty result does not tell whether the tool is known.
std::vector<std::int32_t> Path(const Block* block, const SpecNode& tool) {
  std::vector<std::int32_t> ids;
  for (int i = 0; i < Block::GetToolPathLength(block, tool.Id()); ++i) {
    ids.push_back(Block::GetToolPathId(block, tool.Id(), i));
  }
  return ids;
}

TEST(SpecRoots, AProductHasNoMainToolAndNoTree) {
  SpecGraph graph({.streamKind = CKvSpecStream::kProduct});
  // These two are not products, so neither may become a root, not even the one that carries
  // IsRoot.
  graph.Loose({}).Record(nullptr, "").Record("IsRoot", "");
  SpecNode& first = graph.Loose(spec_type::kProduct);
  SpecNode& marked = graph.Loose(spec_type::kProduct).Record("IsRoot", "");
  // The link is there on purpose: in a product stream it must yield neither a main tool nor a body
  // list.
  first.Links("MainTool", {graph.Add(graph.Part(), kMechanicalTool)});
  const Block* block = graph.Finish();
  EXPECT_EQ(Block::GetRootObject(block), first);
  EXPECT_EQ(Block::GetProductRoot(block), marked);
  EXPECT_EQ(Block::GetMainTool(block), nullptr);
  EXPECT_EQ(Block::GetBodyListCount(block), 0);
}

TEST(SpecRoots, AFeatureOfAnotherTypeIsTheRootOnlyWhenAlone) {
  SpecGraph alone, two;
  SpecNode& feature = alone.Loose({});
  two.Loose({});
  two.Loose({});
  EXPECT_EQ(Block::GetRootObject(alone.Finish()), feature);
  EXPECT_EQ(Block::GetRootObject(two.Finish()), nullptr);
}

TEST(ToolTree, ABodyFollowsItsLastConsumerWithAllThatItHolds) {
  SpecGraph graph;
  SpecNode& part = graph.Part();
  SpecNode& first = graph.Add(part, kMechanicalTool);
  SpecNode& twice = graph.Add(part, kMechanicalTool);
  SpecNode& second = graph.Add(part, kMechanicalTool);
  // The set lies in the body that is used twice, so it has to move along with it. The list below
  // therefore runs first, second, twice, set.
  SpecNode& set = graph.Add(twice, kOpenBody);
  SpecNode& add = graph.Consume(first, twice);
  // The empty ToolList must not keep the operands in SecondOperand from being found.
  SpecNode& remove = graph.Add(second, {catalogs::kPartDesign, "Remove"})
                         .Links("ToolList", {})
                         .Links("SecondOperand", {set, twice});
  const Block* block = graph.Finish();

  EXPECT_THAT(BodyList(block), ElementsAre(first.Id(), second.Id(), twice.Id(), set.Id()));
  EXPECT_THAT(Path(block, set), ElementsAre(second.Id(), twice.Id()));
  EXPECT_EQ(Block::GetToolPathLength(block, first.Id()), -1);
  // The path has two entries, so these are the nearest indexes outside it on either side.
  for (const int index : {-1, 2}) EXPECT_EQ(Block::GetToolPathId(block, set.Id(), index), -1);
  EXPECT_EQ(Block::GetMechanicalToolCount(block), 3);
  // Tools keep the order in which the bodies were created, unlike the body list, where second
  // comes before twice.
  EXPECT_EQ(CKvSpecMechanicalTool::GetBodyObject(Block::GetMechanicalTool(block, 1)), twice);
  EXPECT_EQ(Block::FindMechanicalToolOfFeature(block, remove.Id()), Block::GetMechanicalTool(block, 2));
  EXPECT_EQ(block->GetOperands().Find(add.Id()), twice.Id());
  // Both operations use the body, but the map holds one consumer for it, the later one.
  EXPECT_EQ(block->GetConsumers().Find(twice.Id()), remove.Id());
}

TEST(ToolTree, ASetLeavesKnownBodiesInTheirPlace) {
  SpecGraph graph;
  SpecNode& part = graph.Part();
  SpecNode& listed = graph.Add(part, kMechanicalTool);
  SpecNode& consumed = graph.Add(part, kMechanicalTool);
  // Listing a body that the part already holds must not move it under the set. The null entry is
  // passed over, and a VisuOnOff holding text does not count as a visibility state.
  SpecNode& set = graph.Add(part, kOpenBody).Lists(listed).Lists(nullptr).Texts("VisuOnOff", {"no integer"});
  SpecNode& held = graph.Add(set, kHybridBody).Ints("VisuOnOff", {0});
  // The open body between held and inner has no variable of its own; ids run on by one, so it
  // appears below as inner.Id() - 1.
  SpecNode& inner = graph.Add(graph.Add(held, kOpenBody), kOpenBody);
  graph.Consume(set, consumed);
  const Block* block = graph.Finish();

  EXPECT_THAT(BodyList(block),
              ElementsAre(listed.Id(), consumed.Id(), set.Id(), held.Id(), inner.Id() - 1, inner.Id()));
  EXPECT_THAT(Path(block, listed), ElementsAre());
  // Consumption gives the body a path through the set, although its place in the list stays ahead
  // of the set.
  EXPECT_THAT(Path(block, consumed), ElementsAre(set.Id()));
  // The search looks above the given body and stops at the nearest integer VisuOnOff. From inner
  // that is held; above held there is only the set with its text, hence -1.
  EXPECT_EQ(Block::FindVisibleTool(block, inner.Id()), held.Id());
  EXPECT_EQ(Block::FindVisibleTool(block, held.Id()), -1);
}

TEST(ToolTree, AHybridBodyIsEnteredOnlyWhenAbsorbed) {
  struct Scene {
    SpecGraph& graph;
    SpecNode &part, &body, &operation, &operand;
  };
  // isEntered says whether the operand gets a mechanical tool of its own, goesOn whether the walk
  // through the body continues past the operation.
  struct Case {
    const char* name;
    SpecType bodyType;
    Release release;
    std::function<void(Scene)> arrange;
    bool isEntered, goesOn;
  };
  const auto asMain = [](Scene s) { s.part.Links("MainTool", {s.body}); };
  const auto visibility = [](std::vector<std::int32_t> state) {
    // Captures by value because the inner function runs long after the parameter state is gone.
    // The empty _FtrList keeps the operand unlisted, so its visibility alone decides.
    return [=](Scene s) { s.operation.Links("_FtrList", {}), s.operand.Ints("VisuOnOff", state); };
  };
  for (const Case& each : std::vector<Case>{
           {"main tool", kMechanicalTool, kR22, asMain, true, true},
           {"mixed kinds", kMechanicalTool, kR23, asMain, false, true},
           {"hybrid main tool, no list", kHybridBody, kR23, asMain, false, false},
           {"referred", kHybridBody, kR23, [](Scene s) { s.operation.Links("_FtrList", {}); }, false, true},
           {"listed", kHybridBody, kR23, [](Scene s) { s.operation.Lists(s.operand); }, true, true},
           {"father", kHybridBody, kR23,
            [](Scene s) {
              // The list exists but does not name the operand, so only its father can cause the
              // entry.
              s.operation.Lists(nullptr),
                  s.operand->SetFather(s.graph.Loose({catalogs::kHybridShape, "GSMFillet"}));
            },
            true, true},
           {"on", kHybridBody, kR23, visibility({1}), false, true},
           {"off", kHybridBody, kR23, visibility({0}), true, true},
           {"two states", kHybridBody, kR23, visibility({1, 1}), true, true}}) {
    SCOPED_TRACE(each.name);
    SpecGraph graph({.release = each.release});
    SpecNode& part = graph.Part();
    SpecNode& body = graph.Add(part, each.bodyType);
    SpecNode& operand = graph.Loose(kHybridBody);
    SpecNode& operation = graph.Consume(body, operand);
    // Comes after the operation in the body, so it has a path of length 1 only if the walk got
    // that far. The hybrid main tool without a list is the one case where it does not.
    SpecNode& later = graph.Add(body, kOpenBody);
    each.arrange({graph, part, body, operation, operand});
    const Block* block = graph.Finish();
    EXPECT_EQ(Block::FindMechanicalTool(block, operand.Id()) != nullptr, each.isEntered);
    EXPECT_EQ(Block::GetToolPathLength(block, later.Id()) == 1, each.goesOn);
    // The consumer is recorded in every case, whether or not the operand is entered.
    EXPECT_EQ(block->GetConsumers().Find(operand.Id()), operation.Id());
  }
}

TEST(ToolTree, NeverEntersWhatItIsWithin) {
  SpecGraph graph;
  SpecNode& first = graph.Add(graph.Part(), kMechanicalTool);
  SpecNode& second = graph.Loose(kMechanicalTool);
  // The two bodies consume each other and the set lists itself. The walk starts at first, because
  // only that one hangs on the part, and has to skip each step back to a body on its current path.
  graph.Consume(first, second);
  graph.Consume(second, first);
  SpecNode& set = graph.Add(second, kOpenBody);
  set.Lists(set);
  const Block* block = graph.Finish();
  EXPECT_THAT(BodyList(block), ElementsAre(first.Id(), second.Id(), set.Id()));
  EXPECT_THAT(Path(block, first), ElementsAre());
  EXPECT_THAT(Path(block, set), ElementsAre(first.Id(), second.Id()));
}

// Recursion would overflow the stack here, copied paths take gigabytes, and every way down is one of 2^50000.
TEST(ToolTree, ALongChainOfBodiesEachUsedTwiceIsBuiltInProportion) {
  constexpr int kDepth = 50000;
  SpecGraph graph;
  SpecNode& top = graph.Add(graph.Part(), kMechanicalTool);
  SpecNode* last = &top;
  for (int i = 0; i < kDepth; ++i) {
    SpecNode& next = graph.Loose(kMechanicalTool);
    // Two operations on the same body double the ways down at each level, yet each body may be
    // listed once: 50000 below the top and the top itself give kDepth + 1.
    graph.Consume(*last, next);
    graph.Consume(*last, next);
    last = &next;
  }
  const Block* block = graph.Finish();
  EXPECT_EQ(Block::GetBodyListCount(block), kDepth + 1);
  EXPECT_EQ(Block::GetToolPathLength(block, last->Id()), kDepth);
  EXPECT_EQ(Block::GetToolPathId(block, last->Id(), 0), top.Id());
}

TEST(ToolTree, AFeatureOfManyAttributesIsSearchedOnceHoweverOftenItIsListed) {
  SpecGraph graph;
  SpecNode& body = graph.Add(graph.Part(), kMechanicalTool);
  SpecNode& pad = graph.Add(body, SpecGraph::kPad);
  for (int i = 0; i < 10000; ++i) pad.Attribute("Length");
  for (int i = 0; i < 50000; ++i) body.Lists(pad);
  // Started after the graph is filled, so only Finish and the count are timed. The count stays 1
  // because a pad is no body, however often it is listed.
  const std::clock_t start = std::clock();
  EXPECT_EQ(Block::GetBodyListCount(graph.Finish()), 1);
  // A thousand million comparisons take longer.
  EXPECT_LT(std::clock() - start, 2 * CLOCKS_PER_SEC);
}

TEST(FeatureLists, EntriesTieFeaturesToTheirSolids) {
  SpecGraph graph;
  SpecNode& part = graph.Part();
  SpecNode& body = graph.Add(part, kMechanicalTool);
  SpecNode& other = graph.Add(part, kMechanicalTool);
  SpecNode& pad = graph.Loose(SpecGraph::kPad, body);
  SpecNode& padSolid = graph.Loose(kSolid, pad);
  SpecNode& add = graph.Add(body, SpecGraph::kAdd);
  SpecNode& addSolid = graph.Loose(kSolid, add);
  add.Links("ResultOUT", {addSolid}).Links("ResultIN", {pad}).Links("_MechModInactiveResultOUT", {addSolid});
  // This solid hangs directly on the body, so it stands as its own feature, and the results linked
  // to it are expected to be ignored (both -1 below).
  SpecNode& bodySolid = graph.Add(body, kSolid).Links("ResultOUT", {pad}).Links("ResultIN", {pad});
  body.Lists(padSolid).Lists(nullptr);
  // The entry for add already belongs to body, so the tool of other stays empty and the block
  // still counts three.
  other.Lists(add);
  const Block* block = graph.Finish();

  const CKvSpecMechanicalTool& tool = *Block::FindMechanicalTool(block, body.Id());
  ASSERT_EQ(tool.GetFtrListCount(), 3);
  EXPECT_EQ(Block::GetFtrListCount(block), 3);
  EXPECT_EQ(Block::FindMechanicalTool(block, other.Id())->GetFtrListAt(0), nullptr);
  const auto ids = [&](int index) {
    const Entry* entry = tool.GetFtrListAt(index);
    return std::vector{Entry::GetObjectId(entry), Entry::GetFeatureId(entry), Entry::GetResultInId(entry),
                       Entry::GetResultOutId(entry), Entry::GetBodyId(entry)};
  };
  // Index -1 gives the first entry, while an index past the end gives -1 for every id. The solid
  // leads to its father pad as the feature and is its own output.
  EXPECT_THAT(ids(-1), ElementsAre(padSolid.Id(), pad.Id(), -1, padSolid.Id(), body.Id()));
  EXPECT_THAT(ids(1), ElementsAre(add.Id(), add.Id(), pad.Id(), addSolid.Id(), body.Id()));
  EXPECT_THAT(ids(2), ElementsAre(bodySolid.Id(), bodySolid.Id(), -1, -1, body.Id()));
  EXPECT_THAT(ids(3), ::testing::Each(-1));
  const Entry* ofAdd = Block::FindFtrList(block, add.Id());
  // The input of add is pad, which is not in the list itself; the entry is found through the solid
  // whose feature is pad.
  const Entry* ofPad = tool.FindFtrListOfInput(ofAdd);
  ASSERT_EQ(ofPad, Block::FindFtrList(block, padSolid.Id()));
  EXPECT_TRUE(ofAdd->IsBooleanOperation() && ofAdd->IsInactive());
  EXPECT_FALSE(ofPad->IsBooleanOperation() || ofPad->IsInactive());
}

TEST(FeatureLists, SubToolsAreSearchedEvenInACircle) {
  SpecGraph graph;
  SpecNode& part = graph.Part();
  SpecNode& outerBody = graph.Add(part, kMechanicalTool);
  SpecNode& innerBody = graph.Add(part, kMechanicalTool);
  SpecNode& pad = graph.Loose(SpecGraph::kPad);
  SpecNode& sketch = graph.Loose(spec_type::kSketch);
  const Block* block = graph.Finish();
  CKvSpecMechanicalTool& outer = *Block::GetMechanicalTool(block, 0);
  CKvSpecMechanicalTool& inner = *Block::GetMechanicalTool(block, 1);

  outer.AddSubTool(&inner);
  // Asked before the circle is closed. A tool without a parent answers with its own body.
  EXPECT_EQ(Block::FindParentToolBody(block, innerBody), outerBody);
  EXPECT_EQ(Block::FindParentToolBody(block, outerBody), outerBody);
  inner.AddSubTool(&outer);
  // The repeated pad and the sketch add nothing, so one entry remains. The failing search for the
  // sketch below has to end although each tool contains the other.
  for (const SpecNode* feature : {&pad, &pad, &sketch}) inner.AddFeature(*feature);
  EXPECT_EQ(inner.GetFtrListCount(), 1);
  EXPECT_EQ(Entry::GetFeature(outer.FindFtrList(pad.Id())), pad);
  EXPECT_EQ(outer.FindFtrList(sketch.Id()), nullptr);
}

TEST(CurrentFeature, IsAPlaceInTheListOfItsBody) {
  // The order matters: values from kNested on set CurrentFeature, and each value is an index into
  // expected.
  enum Current { kNone, kMainTool, kNested, kInCircle };
  for (const Current current : {kNone, kMainTool, kNested, kInCircle}) {
    SpecGraph graph;
    SpecNode& part = graph.Part();
    SpecNode& body = graph.Add(part, kMechanicalTool);
    SpecNode& pad = graph.Add(body, SpecGraph::kPad);
    body.Lists(nullptr).Lists(pad).Lists(nullptr);
    SpecNode& sketch = graph.Add(pad, spec_type::kSketch);
    if (current != kNone) part.Links("MainTool", {body});
    if (current >= kNested) part.Links("CurrentFeature", {sketch});
    // Pad and sketch are now each other's father, so the climb never reaches the body and must end
    // with the output unchanged.
    if (current == kInCircle) pad->SetFather(sketch);
    // Starts at 99 to show when nothing is written. In the nested case the sketch leads up to pad,
    // the second of three listed entries, and the place is 2 because the null entries count.
    std::pair place{99, 99};
    Block::GetCurrentFeature(graph.Finish(), place.first, place.second);
    const std::pair<int, int> expected[] = {{99, 99}, {-1, body.Id()}, {2, body.Id()}, {99, 99}};
    EXPECT_EQ(place, expected[current]);
  }
}

TEST(BlockMaps, LeadToTechnoResultsAndOwnersOfTolerancingSets) {
  // Each error switches off one map and leaves the other working: kPartContainer the techno
  // results, kProductTtrs the mapped ids.
  for (const ReaderError error :
       {ReaderError::kNone, ReaderError::kPartContainer, ReaderError::kProductTtrs}) {
    SpecGraph graph;
    graph.record.error = error;
    const auto result = [&](int body, int isImport) {
      SpecNode& node = graph.Loose(spec_type::kTechnoResultBody);
      return node.Ints("TechnoResultBodyId", {body}).Ints("TechnoResultIsImport", {isImport}).Id();
    };
    const auto owner = [&](int link, const SpecNode& set) {
      std::vector<std::uint8_t> reference(29);
      reference[0] = 17;
      // A single byte holds the id, which is enough only while the graph has fewer than 256 nodes.
      reference[25] = static_cast<std::uint8_t>(set.Id());
      SpecNode& extension = graph.Loose({});
      extension->SetName("CATTPSExtension");
      extension.Attribute("TPSSets").AddRawData(reference);
      SpecNode& node = graph.Loose(spec_type::kExtension).Links("ListOfExtensions", {extension});
      node->SetExternalLinkId(link);
      node->EnsureDetails().externalLink = std::make_unique<CKvRawData>();
      return node.Id();
    };
    const int own = result(70, 0);
    result(71, 1);
    // The two owners differ in the set they refer to: only the one created as kReference makes its
    // link id lead to the owner.
    const int ofSet = owner(80, graph.Loose({}, nullptr, Object::kReference));
    owner(81, graph.Loose({}));
    Block* block = graph.Finish();
    block->BuildRedirectionMap();
    EXPECT_EQ(Block::FindTechnoResult(block, 70), error == ReaderError::kPartContainer ? 0 : own);
    // An imported result is left out. A missing techno result reads as 0, a missing mapped id as
    // -1.
    EXPECT_EQ(Block::FindTechnoResult(block, 71), 0);
    EXPECT_EQ(Block::FindMappedId(block, 80), error == ReaderError::kProductTtrs ? -1 : ofSet);
    EXPECT_EQ(Block::FindMappedId(block, 81), -1);
  }
}

}  // namespace
}  // namespace norvlumo::testing
