/*
 * Checks that persistent names lead back to the right faces, edges and vertices, and that cells
 * get the right colours, on small parts made in memory. A test first makes edges and faces, ties
 * naming nodes to them and calls Finish; only then does it ask for names or colours. SlottedBlock
 * turns a short pattern into a full name and gives back the tags found, while the ring tests call
 * the cell finder directly. Colour tests give their paints distinct reds, so that the answer tells
 * which rule decided.
 */
#include <gmock/gmock.h>

#include "tests/reader/naming/made_part.h"

namespace norvlumo::testing {
namespace {

using Tags = MadePart::Tags;

// A block with a slot across its top, whose halves have one name, 1. The faces left and right of them are 2
// and 3; 4 is the front, which touches all four.
struct SlottedBlock {
  // Members are initialised in the order they stand in, so the part comes first, the edges next
  // and the faces that use them last.
  MadePart part;
  std::int32_t corner = part.Vertex();
  std::int32_t leftEdge = part.Edge(corner, part.Vertex());
  std::int32_t leftFront = part.Edge(part.Vertex(), corner);
  std::int32_t sideFront = part.Edge(corner, part.Vertex());
  std::int32_t rightEdge = part.Edge();
  std::int32_t rightFront = part.Edge();
  std::int32_t leftHalf = Named("1", {leftEdge, leftFront});
  std::int32_t rightHalf = Named("1", {rightFront, rightEdge});
  std::int32_t left = Named("2", {leftEdge, sideFront});
  std::int32_t right = Named("3", {rightEdge});
  std::int32_t front = Named("4", {sideFront, leftFront, rightFront});

  // Makes a new face at each call, so a digit used twice gives two faces of one name.
  std::int32_t Named(const char* digits, const Tags& edges) {
    const std::int32_t face = part.Face(edges);
    part.Names(part.Cell(part.pad, digits), face);
    return face;
  }

  // A digit stands for the name of that face.
  CKvPersistentNameResolver Resolver(std::string_view pattern, bool withVertices = true) {
    std::string name = part.Header() + "B11.";
    for (const char letter : pattern) {
      // Digits sort before letters in ASCII, so the comparison tells them apart. S13 becomes the
      // header, B11., S., the counted 2(E,4,1), 0., the counted 2(E,4,3) and 0.
      name += letter <= '9' ? Counted(std::string("2(E,4,") + letter + ')') + "0." : std::string{letter, '.'};
    }
    return {name, part, true, withVertices};
  }
  Tags Resolve(std::string_view pattern, bool withVertices = true) {
    const CKvPersistentNameResolver resolver = Resolver(pattern, withVertices);
    Tags tags;
    for (std::int32_t i = 0; i < resolver.GetResultCount(); ++i) tags.push_back(resolver.GetResultTag(i));
    return tags;
  }
};

TEST(Resolution, TellsCellsOfOneNameApartByTheirNeighbours) {
  SlottedBlock block;
  block.part.Finish();
  const std::pair<const char*, Tags> cases[] = {{"S1", {block.leftHalf, block.rightHalf}},
                                                {"S13", {block.rightHalf}},
                                                {"S1942", {block.leftHalf}},
                                                {"S14", {}},
                                                {"S19", {}},
                                                {"S9", {}},
                                                {"S", {}},
                                                {"IS1S4", {block.leftFront, block.rightFront}},
                                                {"IS13S4", {block.rightFront}},
                                                {"IS1", {}},
                                                {"IS1S", {}},
                                                {"VS12S2S4", {block.corner}},
                                                {"VS2S3S9", {}},
                                                {"X1", {}}};
  for (const auto& [pattern, tags] : cases) EXPECT_EQ(block.Resolve(pattern), tags) << pattern;
  EXPECT_EQ(block.Resolve("VS12S2S4", false), Tags{});

  const CKvPersistentNameResolver vertex = block.Resolver("VS12S2S4");
  ASSERT_NE(vertex.GetResult(0).point, nullptr);
  EXPECT_EQ(vertex.GetResult(0).point->GetType(), record_type::kPoint);
  // One vertex is found, so index 1 lies past the end and gives a null entity.
  EXPECT_EQ(vertex.GetResult(1).entity, nullptr);
  EXPECT_EQ(vertex.MapFeatureId(block.part.pad.Id()), block.part.pad.Id());
  EXPECT_EQ(vertex.MapFeatureId(1), 0);
  EXPECT_EQ(vertex.CountNodesNamed(*block.part.block->FindScope(MadePart::kBodyTag), "2(E,4,1)"), 2);
}

// A hundred faces share one loop of a hundred edges, so walking each in full would yield 10000.
// The sum must reach 100, but may not exceed the number of child entries in the record.
TEST(Resolution, TakesNoMoreEdgesThanADamagedFileHas) {
  MadePart part;
  Tags edges, faces;
  while (edges.size() < 100) edges.push_back(part.Edge());
  const std::int32_t loop = part.Record(record_type::kLoop, edges);
  while (faces.size() < 100) faces.push_back(part.Record(record_type::kFace, {loop}));
  CellTopology& topology = part.Finish().GetTopology();
  std::size_t taken = 0;
  for (const std::int32_t face : faces) taken += topology.GetFaceEdges(face).size();
  EXPECT_GE(taken, edges.size());
  EXPECT_LE(taken, part.graph.record.children.size());
}

// 6 touches the first and the middle 5, 7 the middle and the last. Either alone leaves two
// candidates; only the middle one satisfies both.
TEST(Resolution, LetsNeighboursThatAreAmbiguousAloneDecideTogether) {
  SlottedBlock block;
  const Tags edges{block.part.Edge(), block.part.Edge(), block.part.Edge(), block.part.Edge()};
  block.Named("5", {edges[0]});
  const std::int32_t middle = block.Named("5", {edges[1], edges[2]});
  block.Named("5", {edges[3]});
  block.Named("6", {edges[0], edges[1]});
  block.Named("7", {edges[2], edges[3]});
  block.part.Finish();
  EXPECT_EQ(block.Resolve("S567"), Tags{middle});
}

TEST(Resolution, TellsPiecesApartByAllTheirNeighboursInOrder) {
  SlottedBlock block;
  MadePart& part = block.part;
  const auto edges = [&] { return Tags{part.Edge(), part.Edge(), part.Edge()}; };
  const Tags top = edges(), bottom = edges(), cut = edges(), others = edges();
  // Around the top lie 7, 8, 9 in the order of its edges, around the bottom 7, 9, 8. The two
  // halves share cut[1]; the other two faces named 6 touch 7 or 8, but no face of their own name.
  const Tags sides{block.Named("5", top), block.Named("5", bottom)};
  const Tags halves{block.Named("6", {cut[0], cut[1]}), block.Named("6", {cut[1], cut[2]})};
  block.Named("6", {others[0]});
  block.Named("6", {others[1]});
  const Tags around{block.Named("7", {top[0], bottom[0], cut[0], others[0]}),
                    block.Named("8", {top[1], bottom[2], cut[2], others[1]}),
                    block.Named("9", {top[2], bottom[1]})};
  // The top lies between two volumes, of which one has a further face beside it.
  block.Named("0", {top[2]});
  const std::int32_t shell = part.Record(record_type::kShell, {sides[0], around[0], around[1], around[2]});
  part.volumes.push_back(part.Record(record_type::kVolume, {shell}));
  part.Finish();
  // A ring may begin anywhere, so S5897 finds the top as S5789 does, while S5798 has the order of
  // the bottom. S578 fits both and finds none. No single 6 touches both 7 and 8, but the halves
  // joined at cut[1] do, so S678 gives the two, and IS678S7 the edge where they meet 7.
  const std::pair<const char*, Tags> cases[] = {
      {"S5789", {sides[0]}}, {"S5897", {sides[0]}}, {"S57890", {sides[0]}}, {"S5798", {sides[1]}},
      {"S578", {}},          {"S678", halves},      {"IS678S7", {cut[0]}}};
  for (const auto& [pattern, tags] : cases) EXPECT_EQ(block.Resolve(pattern), tags) << pattern;
}

// The face stands in up to three results: that of the feature which its name begins with, that of the
// feature's body, and that of the main body.
TEST(Resolution, FollowsACellThatItsFeatureHasLost) {
  constexpr SpecType kWall{catalogs::kSheetMetalFeatures, 1};
  // Also the index into bearers and faces, so its order must match that of bearers.
  enum Result : std::size_t { kOwn, kOfBody, kOfMainBody };
  struct Case {
    SpecType feature;
    bool isDeleted;
    Result first;  // that has the face; those after it have it, too
    Result ofConstraint;
    Result ofWeld;
  };
  // While the pad exists, a constraint takes the first result that has the face, and a weld begins
  // with that of the body. Once the pad is deleted, both end at the main body, though the body has
  // the face. With the sheet-metal feature a weld takes the feature's own result, too, and if that
  // lacks the face, both go to the main body.
  const Case cases[] = {{SpecGraph::kPad, false, kOwn, kOwn, kOfBody},
                        {SpecGraph::kPad, false, kOfBody, kOfBody, kOfBody},
                        {SpecGraph::kPad, false, kOfMainBody, kOfMainBody, kOfMainBody},
                        {SpecGraph::kPad, true, kOfBody, kOfMainBody, kOfMainBody},
                        {kWall, false, kOwn, kOwn, kOwn},
                        {kWall, false, kOfBody, kOfMainBody, kOfMainBody}};
  for (const Case& expected : cases) {
    SCOPED_TRACE(&expected - cases);
    MadePart part;
    SpecNode& mainBody = part.graph.Add(part.root, spec_type::kMechanicalTool);
    part.root.Links("MainTool", {mainBody});
    const SpecNode* const bearers[] = {&part.Feature(expected.feature), &part.pad,
                                       &part.graph.Add(mainBody, SpecGraph::kPad)};
    part.results[mainBody] = bearers[kOfMainBody]->Id();
    Tags faces;
    for (const SpecNode* bearer : bearers) {
      part.bodyTags[bearer->Id()] = MadePart::kBodyTag + static_cast<std::int32_t>(faces.size());
      const std::int32_t face = faces.emplace_back(part.Face({}));
      // With first at kOfBody, the sizes 1, 2 and 3 are compared with 1: the feature's face is
      // named 2, those of the body and the main body get 1, the name that is asked for.
      part.Names(part.Cell(part.pad, faces.size() > expected.first ? "1" : "2"), face, *bearer);
    }
    part.Finish();
    const char stored = static_cast<char>(expected.isDeleted ? 99 : bearers[kOwn]->Id());
    // The id must fit in one byte, with three zero bytes behind it. The braces keep those zeros; a
    // plain literal would end at the first.
    const std::string name = std::string{stored, 0, 0, 0} + "B11.S." + Counted("2(E,4,1)");
    EXPECT_EQ(CKvPersistentNameResolver(name, part, true, true).GetResultTag(0),
              faces[expected.ofConstraint]);
    EXPECT_EQ(CKvPersistentNameResolver(name, part, false, false).GetResultTag(0), faces[expected.ofWeld]);
  }
}

TEST(Resolution, TakesTheCellsOfShapesByTheirOwnNames) {
  SlottedBlock block;
  MadePart& part = block.part;
  // As a hybrid shape the pad names edges outright: 5, 6 and 7 become cells of rightEdge, leftEdge
  // and sideFront.
  part.pad->SetStartupType({catalogs::kHybridShape, "GSMPlaneAngle"});
  part.pad.Links("ToTransfor", {});
  part.Names(part.Cell(part.pad, "5"), block.rightEdge);
  part.Names(part.Cell(part.pad, "6"), block.leftEdge);
  part.Names(part.Cell(part.pad, "7"), block.sideFront);
  const std::int32_t line = part.Cell(part.pad, "8");
  const std::int32_t repeating = part.Face({});
  // Refers to the cell 8 twice, which the name at the end of the test spells once, with #2.
  part.Names(part.Cell(part.pad, "9", {line, line}), repeating);
  part.Finish();
  EXPECT_EQ(block.Resolve("W5"), Tags{block.rightEdge});
  EXPECT_EQ(block.Resolve("B6"), Tags{block.leftEdge});
  EXPECT_EQ(block.Resolve("IS2S4"), Tags{block.sideFront});
  EXPECT_EQ(block.Resolve("S16"), Tags{block.leftHalf});
  // 5 is an edge of the right half and 6 one of the left. Both halves are given, first the one
  // whose edge is listed first.
  EXPECT_EQ(block.Resolve("S156"), (Tags{block.rightHalf, block.leftHalf}));
  EXPECT_EQ(block.Resolve("VB6B7"), Tags{block.corner});
  const std::string name = part.Header() + "B11.S." + Counted("2(E,4,9(E,4,8)#2)");
  EXPECT_EQ(CKvPersistentNameResolver(name, part, true, true).GetResultTag(0), repeating);
}

TEST(Resolution, OrdersMergedFacesByNamesWithoutReferences) {
  SlottedBlock block;
  MadePart& part = block.part;
  const Tags cells{part.Cell(part.pad, "5"), part.Cell(part.pad, "7"), part.Cell(part.pad, "6")};
  const Tags faces{part.Face({}), part.Face({})};
  // Both faces hold 5, so both are found. The parts are 5, 7, 7 here and 5, 7, 6 below; the face
  // with the 6 comes first although it was named later.
  part.Names(part.Group(part.pad, {cells[0], cells[1], cells[1]}), faces[0]);
  part.Names(part.Group(part.pad, cells), faces[1]);
  part.Finish();
  EXPECT_EQ(block.Resolve("S5"), (Tags{faces[1], faces[0]}));
}

// Whether the face of the name 1 is found with these names around it.
void ExpectRings(MadePart& part, std::int32_t face, std::span<const std::pair<std::string, bool>> cases) {
  PartNaming& naming = part.Finish();
  const AskedCell cell = part.Asked(face);
  const CellFinder finder(naming.GetNames().NamesOf(*cell.scope), naming.GetTopology());
  for (const auto& [ring, isNamed] : cases) {
    std::vector<NameToken> tokens{{'Z'}, {'S'}};
    // The face's own name leads: the ring 245 gives tokens for 1, 2, 4 and 5, and an empty ring
    // leaves 1 alone.
    for (const char digit : '1' + ring)
      tokens.push_back({0, naming.GetNames().Tree().AddText("2(E,4," + std::string{digit, ')'})});
    EXPECT_EQ(finder.IsCellNamed(tokens, face, cell.body), isNamed) << ring;
  }
}

TEST(Resolution, ReadsTheRingAroundAllThatTouchAndShareAName) {
  MadePart part;
  const Tags edges{part.Edge(), part.Edge(), part.Edge(), part.Edge()};
  const std::int32_t face = part.Face({edges[0], edges[1]});
  part.Names(part.Cell(part.pad, "1"), face);
  part.Names(part.Cell(part.pad, "1"), part.Face({edges[1], edges[2], edges[3]}));
  for (const int edge : {0, 2, 3}) {
    part.Names(part.Cell(part.pad, std::to_string(edge + 2)),
               part.Face({edges[static_cast<std::size_t>(edge)]}));
  }
  // The two faces named 1 touch at edges[1] and count as one, around which 2, 4 and 5 follow. 524
  // starts elsewhere in that ring, 254 runs backwards, 24 lacks a face and 2452 lists 2 again.
  const std::pair<std::string, bool> cases[] = {{"245", true}, {"524", true},   {"254", false},
                                                {"24", false}, {"2452", false}, {"", false}};
  ExpectRings(part, face, cases);
}

// Around it lie 2, 3, 4 and again 3.
TEST(Resolution, ARingMayListANameOnceThatTwoFacesHave) {
  MadePart part;
  const Tags edges{part.Edge(), part.Edge(), part.Edge(), part.Edge()};
  const std::int32_t face = part.Face(edges);
  part.Names(part.Cell(part.pad, "1"), face);
  for (std::size_t i = 0; i < edges.size(); ++i)
    part.Names(part.Cell(part.pad, std::string{"2343"[i]}), part.Face({edges[i]}));
  // A ring may begin at any face, and the later of the two 3s may be left out: 2343 gives 234,
  // 3234 gives 324 and 3432 gives 342. 243 fails because it would leave out the earlier 3, 2334
  // because its order is wrong, and 23 because it lacks 4.
  const std::pair<std::string, bool> cases[] = {{"2343", true}, {"3234", true},  {"3432", true},
                                                {"234", true},  {"324", true},   {"342", true},
                                                {"243", false}, {"2334", false}, {"23", false}};
  ExpectRings(part, face, cases);
}

TEST(Resolution, CollectsTenMarkedNamesAtMost) {
  MadePart part;
  part.Names(part.Cell(part.pad, "1"), part.Face({}));
  // Twelve marks are two more than the ten that may be collected, so the limit shows in the count
  // for (E,4.
  for (char mark = 1; mark <= 12; ++mark)
    part.Names(part.Node(part.pad, 0, {}, {mark, 0, 0, 0}), part.Face({}));
  part.Finish();
  for (const auto& [text, count] : {std::pair{",1", 0}, {"*C", 1}, {"(E,4", 10}}) {
    CKvPersistentNameResolver resolver(part);
    resolver.NameScopeNodes(part.block->FindScope(MadePart::kBodyTag), false);
    EXPECT_EQ(resolver.CollectMarkedNameTags(text), count) << text;
  }
}

// A mesh colour with that red.
SpecNode& Paint(SpecNode& object, std::uint8_t red) {
  // Red 5 gives the record 0001050000. The node is handed on, so that painting can be nested in
  // Lists or Links.
  return object.Record("VPMesh", "0001" + BytesToHex(std::span(&red, 1)) + "0000");
}

// The red and the source.
std::pair<int, int> Brief(const CellNaming::ColorRecord& found) {
  return {found.color.red, static_cast<int>(found.source)};
}
std::pair<int, int> ColorOf(MadePart& part, std::int32_t face) {
  return Brief(part.GetPartNaming().GetHistoryColors().GetCellColor(part.Asked(face)));
}

TEST(CellColor, ComesFromTheLastColouringFeatureWhoseStrategyHolds) {
  // The numbers are the reds expected for the left and the right half. The left touches 2 and 4,
  // the right 3 and 4. AllExactly with 2 alone therefore holds for neither, and both keep the 1 of
  // the first label. AtLeastOne with 3 holds for the right, AllPartially with 2 for the left.
  // AllOriented fails with 2 alone but holds for the left with 42.
  const std::tuple<const char*, std::string, int, int> cases[] = {{"None", "", 2, 2},
                                                                  {"AllExactly", "2", 1, 1},
                                                                  {"AtLeastOneNoSharedIncluded", "", 1, 1},
                                                                  {"AtLeastOneNoSharedIncluded", "3", 1, 2},
                                                                  {"AllPartiallySharedIncluded", "2", 2, 1},
                                                                  {"AllOrientedIncluded", "2", 1, 1},
                                                                  {"AllOrientedIncluded", "42", 2, 1}};
  for (const auto& [strategy, neighbours, left, right] : cases) {
    SCOPED_TRACE(strategy + neighbours);
    SlottedBlock block;
    MadePart& part = block.part;
    std::vector<CKvSpecObject*> limits;
    for (const char digit : neighbours)
      limits.push_back(part.Location("2(E," + std::string{digit, ')'}, {part.pad}));
    SpecNode& top = part.Location("2(E,1)", {part.pad});
    // The label painted 2 comes after the one painted 1, so it wins where its strategy holds;
    // elsewhere the 1 shows.
    part.pad.Lists(Paint(part.Labelled(top), 1)).Lists(Paint(part.Labelled(top, strategy, limits), 2));
    // A last label without paint must not hide the two before it.
    part.pad.Lists(part.Labelled(top));
    part.Finish();
    EXPECT_EQ(ColorOf(part, block.leftHalf), std::pair(left, 1));
    EXPECT_EQ(ColorOf(part, block.rightHalf), std::pair(right, 1));
    EXPECT_EQ(ColorOf(part, block.front), std::pair(210, 0));
  }
}

TEST(CellColor, FollowsTheRulesOfFeatures) {
  MadePart part;
  const auto faceOf = [&](std::int32_t node) {
    const std::int32_t face = part.Face({});
    return part.Names(node, face), face;
  };
  const auto solidOf = [&](std::int32_t type) -> SpecNode& {
    return part.Solid(part.Feature({catalogs::kPartDesign, type}));
  };
  SpecNode& red = Paint(part.Feature(SpecGraph::kPad), 1);
  SpecNode& plain = part.Feature(SpecGraph::kPad);
  plain.Lists(Paint(part.Labelled(part.Location("2(E,1)", {plain})), 2));
  SpecNode& draft = Paint(part.Feature({catalogs::kPartDesign, "Draft"}), 3)
                        .Links("SupportToDraft", {part.Labelled(part.Location("2(E,1)", {red}))});
  SpecNode& used = part.graph.Add(Paint(part.body, 4), spec_type::kMechanicalTool);
  part.graph.Consume(part.body, used);
  SpecNode& add =
      part.Feature(SpecGraph::kAdd).Links("ToolList", {Paint(part.graph.Loose(spec_type::kHybridBody), 5)});
  SpecNode& circle = part.graph.Loose(SpecGraph::kAdd).Links("ToolList", {red});
  // The feature is its own father, so a walk up its owners would not end by itself; the answer for
  // it is red 0 and source 0.
  circle->SetFather(circle);
  const std::int32_t ofRed = part.Cell(red, "1");
  const std::int32_t coloured = part.Cell(plain, "1");
  // Face, red and source. In these cases source 1 goes with a painted label, 2 with a painted
  // feature and 3 with a painted body. A pad in the consumed body gets the 4 of the body that
  // consumed it.
  const std::tuple<std::int32_t, int, int> cases[] = {
      {faceOf(part.Cell(plain, "0", {ofRed})), 1, 2},
      {faceOf(part.Group(plain, {ofRed, coloured, ofRed})), 1, 2},
      {faceOf(part.Cell(solidOf(11), "0", {ofRed})), 4, 3},  // a chamfer begins anew
      {faceOf(part.Group(solidOf(49), {ofRed})), 4, 3},      // so does an intersection,
      {faceOf(part.Group(solidOf(49), {coloured})), 2, 1},   // unless the face itself was coloured
      {faceOf(part.Cell(
           part.Solid(part.Feature({catalogs::kPartDesign, "Mirror"}).Links("Item", {red, plain})), "0")),
       1, 2},
      {faceOf(part.Group(part.Solid(draft), {ofRed})), 3, 2},
      {faceOf(part.Group(part.Solid(draft), {coloured})), 2, 1},
      {faceOf(part.Cell(part.graph.Add(used, SpecGraph::kPad), "0")), 4, 3},
      {faceOf(part.Cell(part.Solid(add), "0")), 5, 3},
      {faceOf(part.Cell(
           part.graph.Loose({catalogs::kHybridShape, "GSMBiDim"}, part.graph.Loose(spec_type::kOpenBody)),
           "0")),
       176, 5},
      {faceOf(part.Cell(circle, "0", {part.NextNode()})), 0, 0}};
  // The table above adds faces and nodes while it is built, so the part can be finished only now.
  part.Finish();
  for (const auto& [face, shade, source] : cases)
    EXPECT_EQ(ColorOf(part, face), std::pair(shade, source)) << face;
}

TEST(CellColor, ReadsAttributesInBothFormsAndByteOrders) {
  struct Case {
    std::uint8_t version;
    ByteOrder order;
    const char* type;
    const char* payload;
    KvRgb color;  // black for none
    int form;
  };
  // Form 2 has the three shades side by side, form 1 gives four bytes to each. The fifth case
  // differs from the first only in its type, the last breaks off right behind the shades, and both
  // yield no colour.
  const Case cases[] = {
      {15, ByteOrder::kLittle, "06000000", "020001020300000000000000000000000000", {1, 2, 3}, 2},
      {15, ByteOrder::kBig, "00000006", "020000000001020300000000000000000000", {1, 2, 3}, 2},
      {10, ByteOrder::kLittle, "06000000", "020001000000020000000300000000000000", {1, 2, 3}, 1},
      {16, ByteOrder::kBig, "00000006", "000000000001000000020000000300000000", {1, 2, 3}, 1},
      {15, ByteOrder::kLittle, "07000000", "020001020300000000000000000000000000", {}, 0},
      {15, ByteOrder::kLittle, "06000000", "0200010203", {}, 0}};
  for (const Case& expected : cases) {
    SCOPED_TRACE(&expected - cases);
    MadePart part;
    const std::int32_t face = part.Face({});
    part.Names(part.Cell(part.pad, "1"), face);
    part.stream.version = expected.version;
    part.stream.order = expected.order;
    // Key 7 ties the attribute to the first node, which the cell above has made; both must be in
    // the stream before Finish.
    part.stream.nodes[0].keys = {7};
    part.stream.attributes = {{7, {expected.type}, expected.payload}};
    CKvEntSpecColor& colors = part.Finish().GetHistoryColors();
    EXPECT_EQ(colors.GetNodeColor(part.Asked(face)).color, expected.color);
    EXPECT_EQ(colors.GetNodeColor(part.Asked(face)).form, expected.form);
    EXPECT_EQ(colors.GetAttributeColorTree(*part.Asked(face).node).color, expected.color);
    // The spaced form gives way to the body.
    EXPECT_EQ(ColorOf(part, face), expected.form == 2 ? std::pair(1, 4) : std::pair(210, 0));
  }
}

TEST(CellColor, OfAScopeIsThatOfItsFeatureOrOfALabelWithTheFlagsOfTheNode) {
  MadePart part;
  const Tags faces{part.Face({}), part.Face({})};
  // The flag bytes are 4 and 7 here, 4 and 6 below. The label's location has the ints 4 and 7, so
  // its red 1 reaches the first face alone.
  part.Names(part.Node(part.pad, 0, {}, "\4\7"), faces[0]);
  part.Names(part.Node(part.pad, 0, {}, "\4\6"), faces[1]);
  SpecNode& location = part.graph.Loose({}, nullptr, CKvSpecObject::kReference);
  location->EnsureDetails().locationInts = {4, 7};
  Paint(part.pad, 9).Lists(Paint(part.Labelled(location), 1));
  PartNaming& naming = part.Finish();
  EXPECT_EQ(naming.GetCellColor(MadePart::kBodyTag, faces[0]), (KvRgb{1, 0, 0}));
  // Minus one in all three shades says that no label colours this cell; its node still gets the
  // pad's 9 at the end.
  EXPECT_EQ(naming.GetCellColor(MadePart::kBodyTag, faces[1]), (KvRgb{-1, -1, -1}));
  EXPECT_EQ(naming.GetFeatureColor(MadePart::kBodyTag, VisualKind::kMesh), (KvRgb{9, 0, 0}));
  EXPECT_EQ(naming.GetFeatureColor(MadePart::kBodyTag, VisualKind::kLine), (KvRgb{255, 255, 255}));
  EXPECT_EQ(naming.GetFeatureColor(MadePart::kBodyTag, VisualKind{3}), (KvRgb{243, 254, 177}));
  EXPECT_EQ(Brief(naming.GetHistoryColors().GetNodeColor(part.Asked(faces[1]))), std::pair(9, 2));
}

}  // namespace
}  // namespace norvlumo::testing
