// From whom an object has its colour, transparency, layer, lines and visibility.
#include <gtest/gtest.h>

#include <tuple>

#include "tests/reader/core/spec/spec_graph.h"

namespace norvlumo::testing {
namespace {

using Object = CKvSpecObject;
using spec_type::kHybridBody;
using spec_type::kMechanicalTool;
using spec_type::kOpenBody;
using spec_type::kProductConnection;

constexpr SpecType kPad = SpecGraph::kPad;
constexpr SpecType kPoint = SpecGraph::kPoint;

std::string HexByte(int value) { return BytesToHex(std::vector{static_cast<std::uint8_t>(value)}); }

// Each record holds one number in all its fields, so that an answer tells where it comes from.
SpecNode& Mesh(SpecNode& node, int mark, const char* name = "VPMesh") {
  // The last byte is the opposite of the transparency, so mark 3 gives 8403030303FC, and both the
  // red and the transparency are expected to be 3.
  return node.Record(name, "8403" + HexByte(mark) + HexByte(mark) + HexByte(mark) + HexByte(255 - mark));
}
SpecNode& Layer(SpecNode& node, int mark) { return node.Record("VPGlobal", "8404" + HexByte(mark) + "00"); }
// Thickness and type get the same mark. Edges have a record of their own, VPEdge, which has to be
// asked for by name.
SpecNode& Lines(SpecNode& node, int mark, const char* name = "VPLine") {
  return node.Record(name, "8418" + HexByte(mark) + HexByte(mark));
}

// The result of a query with its number, or the red of its colour.
using Answer = std::pair<bool, int>;
// The 99 shows whether a query wrote its number at all, so an answer of 99 means that it was left
// alone. The result type is open so that whatever converts to bool can be taken.
template <typename Result, typename... Arguments>
Answer Ask(Result (*query)(const Object*, std::int32_t&, Arguments...), const Object* object,
           Arguments... more) {
  std::int32_t value = 99;
  const bool result = query(object, value, more...);
  return {result, value};
}
// Chosen over the template above by the KvRgb parameter. Only the red is compared, which is enough
// because Mesh writes its mark to all three parts.
template <typename... Arguments>
Answer Ask(bool (*query)(const Object*, KvRgb&, Arguments...), const Object* object, Arguments... more) {
  KvRgb color{99, 99, 99};
  const bool result = query(object, color, more...);
  return {result, color.red};
}
// These queries return whether the search is still open and report through the last parameter
// whether it is done, so the two must always differ. A caller can also pass done as true to see
// that a finished search is left alone.
Answer BodyColor(bool (*query)(const Object*, KvRgb&, bool&), const Object* object, bool done = false) {
  KvRgb color;
  const bool isOpen = query(object, color, done);
  EXPECT_NE(isOpen, done);
  return {done, color.red};
}
// Asks for VPLine with VPMesh as the other name, so an object with both answers with VPLine. A red
// of 99 means that nothing was found.
int InheritedColor(const SpecNode& node) {
  KvRgb color{99, 99, 99};
  Object::FindInheritedColor(node, Object::GetId(node), "VPLine", color, "VPMesh");
  return color.red;
}
int LayerBy(void (*query)(const Object*, std::int32_t&), const Object* object) {
  std::int32_t layer = 99;
  query(object, layer);
  return layer;
}
// The flag starts as true, so an answer of false proves that the query itself cleared it.
Answer InheritedLayer(const Object* object) {
  Answer answer{true, 99};
  Object::GetInheritedLayer(object, answer.second, answer.first);
  return answer;
}
// Thickness and type.
using LineAnswers = std::pair<Answer, Answer>;
// Thickness and type are separate searches and may end at different objects, so each keeps its own
// result.
LineAnswers InheritedLines(const Object* object, bool edge) {
  LineAnswers answers{{false, 99}, {false, 99}};
  answers.first.first = Object::GetInheritedLineThickness(object, edge, answers.first.second);
  answers.second.first = Object::GetInheritedLineType(object, edge, answers.second.second);
  return answers;
}
LineAnswers ResolvedLines(const Object* object, bool edge, int mode) {
  LineAnswers answers{{false, 99}, {false, 99}};
  answers.first.first = Object::ResolveLineThickness(object, edge, mode, answers.first.second);
  answers.second.first = Object::ResolveLineType(object, edge, mode, answers.second.second);
  return answers;
}
LineAnswers Found(int thickness, int type) { return {{true, thickness}, {true, type}}; }

TEST(InstanceGraphics, TheOutermostConnectionThatSaysSomethingDecides) {
  SpecGraph graph;
  // The marks tell the levels apart: 9 for the product, 3 for the thickness of the outer
  // connection, 2 for the colour of the middle one and 1 for the inner one.
  SpecNode& product = graph.Loose(spec_type::kProduct).Record("VPAsm", "841B090909F60909");
  SpecNode& outer =
      graph.Add(product, kProductConnection).Record("VPAsm", "841003").Record("VPGlobal", "840900");
  SpecNode& middle = graph.Add(outer, kProductConnection).Record("VPAsm", "8403020202FD");
  SpecNode& inner = graph.Add(middle, kProductConnection).Record("VPAsm", "841B010101FE0101");
  SpecNode& bare = graph.Add(product, kProductConnection).Record("VPGlobal", "840200");
  SpecNode& feature = graph.Add(outer, kPad).Record("VPGlobal", "840B00").Record("VPAsm", "8301010101");
  graph.Finish();

  KvRgb color;
  bool found = false;
  // The outer connection has no colour, so the 2 of the middle one wins over the inner one's own
  // 1. The 9 of the product is not taken, as it is no connection.
  EXPECT_TRUE(Object::GetAsmColorInherited(inner, color, found));
  EXPECT_EQ(Answer(found, color.red), Answer(true, 2));
  // The return value is true even though no colour was found, so only the flag tells the two cases
  // apart.
  EXPECT_TRUE(Object::GetAsmColorInherited(bare, color, found));
  EXPECT_EQ(Answer(found, color.red), Answer(false, 255));
  EXPECT_FALSE(Object::HasValidAsmColor(feature));
  EXPECT_EQ(Ask(Object::GetAsmTransparency, inner), Answer(true, 2));
  EXPECT_EQ(Ask(Object::GetAsmTransparency, bare), Answer(true, -1));
  EXPECT_EQ(Ask(Object::GetAsmLineThickness, inner), Answer(true, 3));
  // No connection further out has a line type, so here the inner one's own 1 is the answer.
  EXPECT_EQ(Ask(Object::GetAsmLineType, inner), Answer(true, 1));
  // Without a record of its own the search passes the product, which has no father.
  EXPECT_EQ(Ask(Object::GetAsmLineType, bare), Answer(false, 9));

  const auto state = [](const Object* object) {
    return std::pair(Object::IsAsmShown(object), Object::IsAsmPickable(object));
  };
  // The inner connection is hidden by the outer one's record. The feature sits under the same
  // connection and yet counts as shown, because neither that record nor its own is used for an
  // object that is no connection.
  EXPECT_EQ(state(inner), std::pair(false, true));
  EXPECT_EQ(state(bare), std::pair(true, false));
  EXPECT_EQ(state(feature), std::pair(true, true));
  EXPECT_EQ(state(nullptr), std::pair(false, false));
}

TEST(FeatureVisibility, EarlyRecordsAreReadInTwoWays) {
  // IsShown and GetShowState can contradict each other on the same bytes: for LineicVisuAttr
  // 01010101 the first says hidden and the second shown, and for 02010101 it is the other way
  // round. The length matters too, as 01 and 01000000 differ for PointVisuAttr.
  for (const auto& [name, hex, isShown, showState] :
       std::vector<std::tuple<const char*, const char*, bool, bool>>{
           {"VPGlobal", "840900", false, false},
           {"VPGlobal", "", true, true},
           {"LineicVisuAttr", "01010101", false, true},
           {"LineicVisuAttr", "02010101", true, false},
           {"LineicVisuAttr", "01", false, false},
           {"LineicVisuAttr", "0101", true, true},
           {"MeshVisuAttr", "01000000", false, false},
           {"MeshVisuAttr", "02000000", true, true},
           {"MeshVisuAttr", "01", true, false},
           {"PointVisuAttr", "01", false, false},
           {"PointVisuAttr", "01000000", true, true},
           {"PointVisuAttr", "00000000", false, false},
           {"PointVisuAttr", "", true, true}}) {
    SpecGraph graph;
    CKvSpecProperty record = GraphicRecord(name, hex);
    // Only a record of exactly four bytes also gets a colour number, since the span has a fixed
    // size of four. Shorter ones keep their raw bytes alone.
    if (const auto bytes = HexToBytes(hex); bytes.size() == 4)
      record.SetColorNumber(std::span<const std::uint8_t, 4>(bytes));
    SpecNode& node = graph.Loose({}).Property(std::move(record));
    graph.Finish();
    EXPECT_EQ(std::pair(Object::IsShown(node), Object::GetShowState(node)), std::pair(isShown, showState))
        << name << ' ' << hex;
  }
}

TEST(FeatureVisibility, WithoutARecordTheCodeDependsOnTheVersion) {
  for (const SpecVersion version : {kSpecR17, kSpecR18Beta}) {
    SpecGraph graph({.specVersion = version});
    SpecNode& node = graph.Loose({});
    graph.Finish();
    EXPECT_EQ(Object::GetShowPickCode(node), version == kSpecR17 ? 4 : 0);
  }
}

TEST(FeatureGraphics, APropertyWithoutANameEndsTheSearch) {
  SpecGraph graph;
  // The nameless record comes before those with mark 2, and the father has mark 1. An answer of 2
  // would mean that the search went past it, and a 1 that it went on to the father.
  SpecNode& node = graph.Add(Mesh(graph.Loose({}), 1), kPad).Record(nullptr, "");
  Layer(Mesh(node, 2), 2);
  graph.Finish();
  EXPECT_EQ(Ask(Object::FindMeshColor, node, true), Answer(false, 99));
  EXPECT_EQ(Ask(Object::GetColor, node), Answer(false, 243));
  EXPECT_EQ(Ask(Object::GetFeatureTransparency, node), Answer(false, 0));
  EXPECT_EQ(LayerBy(Object::GetLayer, node), 99);
  EXPECT_EQ(Object::GetShowPickCode(node), 4);
  // HasProperty stops at the nameless record too, while FindProperty looks beyond it, so the two
  // are not interchangeable.
  EXPECT_FALSE(Object::HasProperty(node, "VPMesh"));
  EXPECT_NE(Object::FindProperty(node, "VPMesh"), nullptr);
}

TEST(FeatureGraphics, SomeQueriesTakeTheFirstRecordAndSomeTheFirstThatFits) {
  SpecGraph graph;
  // The first two records are incomplete on purpose: the VPMesh one has a transparency but no
  // colour, and the layer in VPGlobal has one byte where Layer writes two.
  SpecNode& node = graph.Loose({}).Record("VPMesh", "8402FE").Record("VPGlobal", "840401");
  // The calls run from the inside out, so the node gets VPLine with lines, VPLine with colour 2,
  // VPMesh with 3 and then VPGlobal with 4.
  Layer(Mesh(Mesh(Lines(node, 1), 2, "VPLine"), 3), 4);
  graph.Finish();
  // The first VPLine has no colour and this query stops there, while GetPointLineMeshColor goes on
  // to the second and finds 2.
  EXPECT_EQ(Ask(Object::GetLineColor, node), Answer(false, 255));
  EXPECT_EQ(Ask(Object::GetLineColorRecord, node), Answer(false, -1));
  EXPECT_EQ(Ask(Object::GetPointLineMeshColor, node), Answer(true, 2));
  EXPECT_EQ(Ask(Object::GetMeshColorRecord, node), Answer(true, 3));
  EXPECT_EQ(Ask(Object::GetMeshVisuColor, node), Answer(false, 99));
  EXPECT_EQ(Ask(Object::GetTransparency, node), Answer(true, 1));
  EXPECT_EQ(Ask(Object::GetMeshOrGlobalTransparency, node), Answer(true, 3));
  // The short layer record is enough for GetLayer and FindLayer. GetLayerChecked passes over it
  // and takes 4, and GetFirstGlobalLayer gives up at it and leaves 99.
  EXPECT_EQ(LayerBy(Object::GetLayer, node), 1);
  EXPECT_EQ(LayerBy(Object::FindLayer, node), 1);
  EXPECT_EQ(LayerBy(Object::GetLayerChecked, node), 4);
  EXPECT_EQ(LayerBy(Object::GetFirstGlobalLayer, node), 99);
}

TEST(FeatureGraphics, ASetWithoutAColourShowsThatOfItsBody) {
  SpecGraph graph;
  // Only the body has a colour on the way up from inSet and inPad, so a 1 can come from nowhere
  // else.
  SpecNode& body = Mesh(graph.Add(graph.Part(), kMechanicalTool), 1, "MeshVisuAttr1");
  SpecNode& inSet = graph.Add(graph.Add(body, kOpenBody), kPoint);
  SpecNode& inPad = graph.Add(graph.Add(body, kPad), kPoint);
  SpecNode& withChild = Mesh(graph.Add(body, kPad), 2);
  Mesh(graph.Add(withChild, spec_type::kSolid), 3);
  SpecNode& opaque = Lines(graph.Add(body, kPoint), 4);
  graph.Finish();
  EXPECT_EQ(Ask(Object::GetColor, inSet), Answer(true, 1));
  EXPECT_EQ(Ask(Object::GetFeatureTransparency, inSet), Answer(true, 1));
  EXPECT_EQ(Ask(Object::GetColor, inPad), Answer(true, 1));
  // A pad passes on the colour of the body but not its transparency, whereas the open body above
  // passes on both.
  EXPECT_EQ(Ask(Object::GetFeatureTransparency, inPad), Answer(false, 0));
  // The 3 of the solid below wins over the pad's own 2.
  EXPECT_EQ(Ask(Object::GetColor, withChild), Answer(true, 3));
  EXPECT_EQ(Ask(Object::GetFeatureTransparency, withChild), Answer(true, 3));
  // A record of its own without a transparency makes the object opaque, and the search does not go
  // on to the body.
  EXPECT_EQ(Ask(Object::GetFeatureTransparency, opaque), Answer(true, 0));
  EXPECT_EQ(Ask(Object::FindMeshColor, inSet, true), Answer(true, 1));
  EXPECT_EQ(Ask(Object::FindMeshTransparency, inSet, false), Answer(false, 99));
}

// The part (1) holds the main body (2) and a second one (3) that has used up a third.
class UsedUpBody : public ::testing::Test {
protected:
  // Separate from the constructor because a test chooses the options. Another call replaces the
  // graph, after which inMain and pad must be taken anew.
  void Build(bool drawing = false) {
    graph.emplace(SpecGraph::Options{.drawing = drawing});
    // Gives one mark to colour, layer and lines, so the same number is expected from every kind of
    // query.
    const auto styled = [](SpecNode& node, int mark) -> SpecNode& {
      return Lines(Layer(Mesh(node, mark), mark), mark);
    };
    SpecNode& part = styled(graph->Part(), 1);
    SpecNode& main = styled(graph->Add(part, kMechanicalTool), 2);
    SpecNode& user = styled(graph->Add(part, kMechanicalTool), 3);
    // The used body has no style of its own, so any answer for its pad has to come from elsewhere.
    SpecNode& used = graph->Add(part, kMechanicalTool).Ints("VisuOnOff", {0});
    part.Links("MainTool", {main});
    graph->Consume(user, used);
    inMain = &graph->Add(main, kPad);
    pad = &graph->Add(used, kPad);
    const CKvSpecBlock* block = graph->Finish();
    // Links the tools by hand after Finish, since they do not exist before it. Tools 1 and 2 are
    // the user and the used body, in the order in which the part lists them.
    CKvSpecBlock::GetMechanicalTool(block, 1)->AddSubTool(CKvSpecBlock::GetMechanicalTool(block, 2));
  }

  std::optional<SpecGraph> graph;
  // Both point to nodes inside graph and are null until Build.
  SpecNode* inMain = nullptr;
  SpecNode* pad = nullptr;
};

TEST_F(UsedUpBody, LooksLikeItsUser) {
  Build();
  EXPECT_EQ(BodyColor(Object::GetBodyMeshColor, *pad), Answer(true, 3));
  EXPECT_EQ(Ask(Object::FindToolMeshColor, *pad), Answer(true, 3));
  EXPECT_EQ(InheritedColor(*pad), 3);
  EXPECT_EQ(Ask(Object::GetBodyTransparency, *pad), Answer(true, 3));
  EXPECT_EQ(Ask(Object::FindToolMeshTransparency, *pad), Answer(true, 3));
  EXPECT_EQ(Ask(Object::GetInheritedTransparency, *pad), Answer(true, 3));
  EXPECT_EQ(LayerBy(Object::GetBodyLayer, *pad), 3);
  EXPECT_EQ(InheritedLayer(*pad), Answer(true, 3));
  EXPECT_EQ(InheritedLines(*pad, false), Found(3, 3));
  // The bodies have VPLine records only, so edges fall back to thickness 2 and type 1.
  EXPECT_EQ(InheritedLines(*pad, true), Found(2, 1));

  // The search was already done, so the body's colour is not written.
  EXPECT_EQ(BodyColor(Object::GetBodyMeshColor, *pad, true), Answer(true, 210));
  const Object* main = Object::GetFather(*inMain);
  EXPECT_EQ(BodyColor(Object::GetBodyMeshColor, main), Answer(true, 2));
  // Neither its own 2 nor the part's 1 is taken here, although the query above finds the 2 for the
  // same body.
  EXPECT_EQ(BodyColor(Object::GetInheritedMeshColor, main), Answer(false, 210));
  EXPECT_EQ(Ask(Object::FindToolMeshColor, *inMain), Answer(false, 99));
  EXPECT_EQ(Ask(Object::FindToolMeshColor, main), Answer(false, 99));
}

TEST_F(UsedUpBody, ADrawingDoesNotAskThePartContainer) {
  Build(true);
  // Without the part container the way from the used body to its user is lost, so the 3 of the
  // test above does not appear.
  EXPECT_EQ(Ask(Object::FindToolMeshColor, *pad), Answer(false, 99));
  // The reverse of the part, where the main body itself got no answer from this query.
  EXPECT_EQ(Ask(Object::FindToolMeshColor, Object::GetFather(*inMain)), Answer(true, 2));
  EXPECT_EQ(InheritedColor(*pad), 99);
  EXPECT_EQ(Ask(Object::GetInheritedTransparency, *pad), Answer(true, 1));
  EXPECT_EQ(LayerBy(Object::GetBodyLayer, *pad), -1);
  EXPECT_EQ(InheritedLayer(*pad), Answer(false, 99));
  EXPECT_EQ(InheritedLines(*pad, false), Found(1, 1));
}

TEST(FeatureGraphics, TheRootAndOuterSetsCanOverride) {
  SpecGraph graph;
  // Its transparency is 255 less 0xFE, which is 1, and it must win over the marks 2, 4 and 5
  // further down.
  SpecNode& part = graph.Part().Record("VPMesh", "8422FE02");
  SpecNode& outer = Mesh(graph.Add(part, kOpenBody), 2).Ints("_Type", {1});
  SpecNode& yielding = Mesh(graph.Add(outer, kOpenBody), 3, "VPLine").Ints("_Type", {1});
  SpecNode& own = Mesh(Mesh(graph.Add(outer, kOpenBody), 4), 5, "VPLine");
  graph.Finish();
  EXPECT_EQ(Ask(Object::GetInheritedTransparency, own), Answer(true, 1));
  // Both sets have _Type 1, so the inner one yields its own 3 to the outer 2. The other set has no
  // such attribute and keeps its VPLine colour 5.
  EXPECT_EQ(InheritedColor(yielding), 2);
  EXPECT_EQ(InheritedColor(own), 5);
  EXPECT_EQ(Object::IsVisuOn(outer), 1);
  EXPECT_EQ(Object::IsVisuOn(own), 0);
}

TEST(FeatureLayers, HybridBodiesChangeTheirRuleWithTheVersion) {
  // The rules change twice in this range: the inherited layer of a point from R15 on, and the
  // layer of the body at R18.
  for (const SpecVersion version : {kSpecR14, kSpecR15, kSpecR18}) {
    SCOPED_TRACE(static_cast<int>(version));
    SpecGraph graph({.specVersion = version});
    SpecNode& part = graph.Part();
    SpecNode& user = Layer(graph.Add(part, kHybridBody), 1);
    // The used body stays a child of the part, and VisuOnOff 0 together with the operation below
    // marks it as used up.
    SpecNode& used = Layer(graph.Add(part, kHybridBody), 2).Ints("VisuOnOff", {0});
    SpecNode& point = graph.Add(used, kPoint);
    SpecNode& scaling = graph.Add(used, {catalogs::kHybridShape, "GSMScaling"});
    SpecNode& pointOfUser = graph.Add(user, kPoint);
    // The operation names the used body both as operand and in its own feature list, and has layer
    // 3 to be told apart from the bodies.
    Layer(graph.Consume(user, used).Lists(used), 3);
    SpecNode& inSet = Layer(graph.Add(Layer(graph.Add(user, kOpenBody), 4), kPoint), 5);
    graph.Finish();
    // At R14 the point takes layer 1 of the user, and from R15 on layer 2 of its own body. The
    // scaling below takes 1 at every version.
    EXPECT_EQ(InheritedLayer(point), Answer(true, version < kSpecR15 ? 1 : 2));
    EXPECT_EQ(InheritedLayer(scaling), Answer(true, 1));
    // Neither its own 5 nor the 4 of its set counts here, while GetBodyLayer below answers with
    // the 5.
    EXPECT_EQ(InheritedLayer(inSet), Answer(true, 1));
    EXPECT_EQ(LayerBy(Object::GetBodyLayer, point), version < kSpecR18 ? 1 : -1);
    // At R18 the answer is no longer the body's own layer 1 but the 3 of the operation in it.
    EXPECT_EQ(LayerBy(Object::GetBodyLayer, pointOfUser), version < kSpecR18 ? 1 : 3);
    EXPECT_EQ(LayerBy(Object::GetBodyLayer, inSet), 5);
  }
}

TEST(FeatureLines, SetsHandNothingDown) {
  SpecGraph graph;
  SpecNode& outer = Lines(graph.Add(graph.Part(), kOpenBody), 3);
  SpecNode& inner = Lines(graph.Add(outer, kOpenBody), 4);
  SpecNode& inBody = graph.Add(graph.Add(inner, kHybridBody), kPad);
  SpecNode& inSet = graph.Add(inner, kPoint);
  graph.Finish();
  // With 3 and 4 on the sets above it, the point still gets 1 and 1, the values used without a
  // record.
  EXPECT_EQ(InheritedLines(inSet, false), Found(1, 1));
  // For the thickness only one set is passed over.
  EXPECT_EQ(InheritedLines(inBody, false), Found(3, 1));
}

TEST(FeatureLines, SketchesAndPlanesHaveTheirOwn) {
  SpecGraph graph;
  SpecNode& part = graph.Part();
  // This body lies directly under the part and has 3 for lines and 4 for edges. The bodies inside
  // it have 5 and 6, so the marks show which level answers.
  SpecNode& hybrid = Lines(Lines(graph.Add(part, kHybridBody), 3), 4, "VPEdge");
  SpecNode& inner = Lines(graph.Add(Lines(graph.Add(hybrid, kHybridBody), 5), kMechanicalTool), 6);
  SpecNode& pad = graph.Add(inner, kPad);
  SpecNode& plane = graph.Add(inner, spec_type::kGsmPlane);
  SpecNode& inSketch = graph.Add(graph.Add(inner, spec_type::kSketch), kPoint);
  SpecNode& sketch = Lines(graph.Add(inner, spec_type::kSketch), 7);
  SpecNode& inTool = graph.Add(Lines(graph.Add(part, kMechanicalTool), 8, "VPEdge"), kPad);
  graph.Finish();
  // The mode has to suit the object: the pad gets the lines of the outermost body in mode 2 and
  // its edges in mode 1, while the plane gets the lines in mode 1. Other pairs fall back to 1 and
  // 1. A sketch uses its own 7 in mode 4 but not in mode 3.
  for (const auto& [object, edge, mode, answer] :
       std::vector<std::tuple<const Object*, bool, int, LineAnswers>>{{pad, false, 2, Found(3, 3)},
                                                                      {pad, true, 1, Found(4, 4)},
                                                                      {pad, true, 2, Found(1, 1)},
                                                                      {pad, false, 1, Found(1, 1)},
                                                                      {pad, false, 4, Found(1, 1)},
                                                                      {plane, false, 1, Found(3, 3)},
                                                                      {plane, true, 1, Found(1, 1)},
                                                                      {inSketch, false, 0, Found(1, 1)},
                                                                      {sketch, false, 4, Found(7, 7)},
                                                                      {sketch, false, 3, Found(1, 1)},
                                                                      {inTool, true, 0, Found(2, 1)}}) {
    EXPECT_EQ(ResolvedLines(object, edge, mode), answer)
        << Object::GetId(object) << ' ' << edge << ' ' << mode;
  }
}

TEST(FeatureGraphics, EveryWalkEndsInACircleOfFathers) {
  for (const SpecType& type : {kPad, kMechanicalTool, kHybridBody, kOpenBody, kProductConnection}) {
    SCOPED_TRACE(type.index);
    SpecGraph graph;
    // The VPAsm record is there but sets no value, so a search cannot end at it and has to go
    // round the circle.
    SpecNode& first = graph.Loose(type).Ints("VisuOnOff", {0}).Record("VPAsm", "8400");
    SpecNode& second = graph.Loose(type, first).Ints("VisuOnOff", {0});
    // Closes the circle of first and second. It can only be done now, since second did not exist
    // when first was made.
    first->SetFather(second);
    // The node hangs outside the circle, so a walk that only watches for a return to its start
    // would never end.
    SpecNode& node = graph.Loose(type == kProductConnection ? type : kPoint, second);
    graph.Finish();

    EXPECT_EQ(Ask(Object::GetColor, node), Answer(false, 243));
    EXPECT_EQ(Ask(Object::FindMeshColor, node, true), Answer(false, 99));
    EXPECT_EQ(Ask(Object::FindToolMeshColor, node), Answer(false, 99));
    EXPECT_EQ(BodyColor(Object::GetBodyMeshColor, node), Answer(false, 210));
    EXPECT_EQ(InheritedColor(node), 99);
    for (const auto query :
         {Object::GetFeatureTransparency, Object::GetBodyTransparency, Object::GetInheritedTransparency}) {
      EXPECT_EQ(Ask(query, node), Answer(false, 0));
    }
    EXPECT_EQ(LayerBy(Object::GetBodyLayer, node), -1);
    EXPECT_EQ(InheritedLayer(node), Answer(false, 99));
    // The number is 1 for every type, but only open bodies report it as found.
    EXPECT_EQ(InheritedLines(node, true).second, Answer(type == kOpenBody, 1));
    EXPECT_EQ(ResolvedLines(node, true, 0).first, Answer(false, 2));
    for (const auto query : {Object::GetAsmLineType, Object::GetAsmTransparency}) {
      // A point is no connection and is answered at once with true. Only the connections enter the
      // circle, and they come back with false.
      EXPECT_EQ(Ask(query, node), Answer(type != kProductConnection, -1));
    }
    EXPECT_TRUE(Object::IsAsmShown(node));
  }
}

}  // namespace
}  // namespace norvlumo::testing
