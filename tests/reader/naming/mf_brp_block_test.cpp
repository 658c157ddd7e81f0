/*
 * Feeds hand-made byte streams to the naming block and checks the records it gives back. A
 * MadeStream lists scopes, nodes and attributes, ReadInto passes them to a CKvMfBrpBlock, and the
 * block then answers by tag, GUID tag, cell or feature. The block gets its features from a
 * callable, so a stream can be decoded without any, or linked to a SpecGraph that was finished
 * beforehand. Cut or inconsistent streams must throw CKvException and still leave a block that can
 * be queried.
 */
#include "norvlumo/reader/naming/mf_brp_block.h"

#include <gmock/gmock.h>

#include "norvlumo/reader/core/base/kv_exception.h"
#include "tests/reader/core/spec/spec_graph.h"
#include "tests/reader/naming/made_stream.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;

CKvSpecBlock* NoFeatures() { return nullptr; }

// Nodes 77 and 78 are listed but have no record, and node 13 names a scope 3 that is absent too.
// GUID tag 500 is in both scopes and 601 in all three nodes, which the tests of duplicates rely
// on.
MadeStream TwoScopes() {
  return {.scopes = {{1, 258, {11, 77, 12}, {0, 500}}, {2, 9, {13}, {500}}},
          .nodes = {{11, 1, 0, {}, "\x01\x02\x03\x04\x05", {601, 602}, {7}, "ab"},
                    {12, 1, 1, {11, 78}, "", {601, 0}},
                    {13, 3, 2, {12}, "", {601}}}};
}

TEST(MfBrpBlock, ReadsEveryVersionInBothByteOrders) {
  const std::pair<int, Release> versions[] = {{9, kR8},   {10, kR16}, {10, kR17}, {12, kR19},
                                              {14, kR20}, {15, kR21}, {16, kR30}};
  for (const auto& [version, release] : versions) {
    for (const ByteOrder order : {ByteOrder::kLittle, ByteOrder::kBig}) {
      SCOPED_TRACE(version);
      MadeStream stream = TwoScopes();
      stream.version = static_cast<std::uint8_t>(version);
      stream.release = release;
      stream.order = order;
      CKvMfBrpBlock block(NoFeatures);
      stream.ReadInto(block);

      EXPECT_EQ(block.GetGraph() != nullptr, version >= 10);
      const CKvMfBrpScope& scope = *block.GetScopeOfFeature(258, 5, false);
      const CKvMfBrpNode* cell = block.FindNode(11);
      const CKvMfBrpNode* group = block.FindNode(12);
      EXPECT_TRUE(scope.EndsAtItsLength());
      EXPECT_EQ(scope.GetExtraByte(), version == 9 ? 255 : 7);
      EXPECT_EQ(scope.GetNodeId(3), version == 9 ? 0 : 99999999);
      // A tag without a record keeps its place as null in GetNodes, whereas GetMemberNodes drops
      // it: 11, 77, 12 gives two members.
      EXPECT_THAT(scope.GetNodes(), ElementsAre(cell, nullptr, group));
      EXPECT_THAT(scope.GetMemberNodes(), ElementsAre(cell, group));
      // The zero in {0, 500} is left out of this list but still counted by GetGuidCount. A node
      // reports its own zero tag as -1.
      EXPECT_THAT(scope.GetGuidTags(), ElementsAre(500));
      EXPECT_EQ(scope.GetGuidCount(), 2);
      EXPECT_EQ(scope.GetGuidTagAt(1), 0);
      EXPECT_THAT(group->GetChildren(), ElementsAre(cell, nullptr));
      EXPECT_THAT(group->GetGuidTags(), ElementsAre(601, -1));
      // The word starts at byte 1 with the lowest byte first, whatever the order of the stream: 02
      // 03 04 05 gives 0x05040302. From byte 2 only three bytes are left, so the result is 0.
      EXPECT_EQ(cell->GetFlagWord(1), 0x05040302u);
      EXPECT_EQ(cell->GetFlagWord(2), 0u);
      EXPECT_EQ(cell->GetCodeByte(1), 'b');
      EXPECT_EQ(cell->GetFirstAttributeKey(), version == 9 ? 0u : 7u);
      EXPECT_EQ(block.FindNode(13)->GetFeatureIndex(), -1);
    }
  }
}

TEST(MfBrpBlock, TellsRecordsOfOneTagApart) {
  SpecGraph graph;
  MadeStream stream = TwoScopes();
  stream.scopes[1].feature = graph.Part().Id();
  CKvMfBrpBlock block([features = graph.Finish()] { return features; });
  stream.ReadInto(block);

  // Both scopes carry 500 and the first one read is returned here. FindCreatingFeatureId answers
  // with the second, whose feature was taken from the graph.
  const CKvMfBrpScope& scope = *block.FindScope(500);
  EXPECT_EQ(scope.GetTag(), 1);
  EXPECT_EQ(block.GetScopeOfGuidTag(500, 2), nullptr);
  EXPECT_EQ(FindCreatingFeatureId(500, &block), stream.scopes[1].feature);
  EXPECT_EQ(FindCreatingFeatureId(501, &block), -1);
  EXPECT_EQ(block.GetFeatureIndexOfNodeGuid(601), 258);
  EXPECT_THAT(block.GetDuplicateGuidNodes(601), ElementsAre(block.FindNode(12), block.FindNode(13)));
  // Within a scope the last match, 12, is returned here and the first, 11, by
  // FindFirstNodeByGuidTag. Node 13 has the same tag but belongs to the other scope.
  EXPECT_EQ(scope.FindNodeByGuidTag(601), block.FindNode(12));
  EXPECT_EQ(scope.FindFirstNodeByGuidTag(601), block.FindNode(11));
  EXPECT_EQ(scope.FindNodeOfCell(602), block.FindNode(11));
  EXPECT_EQ(block.GetScope(1)->FindNodeOfCell(602), nullptr);
}

TEST(MfBrpBlock, EveryCutIsDamageAndBytesAfterAreNot) {
  MadeStream stream = TwoScopes();
  stream.attributes = {{7, {"0600"}, "010203"}};
  std::vector<std::uint8_t> bytes = stream.Bytes();
  const std::size_t whole = bytes.size();
  bytes.push_back(0);
  // The last two rounds are the whole stream and the stream with one byte appended; both must
  // load.
  for (std::size_t size = 0; size <= bytes.size(); ++size) {
    V5ContainerStruct record;
    record.release = kR22;
    CKvMfBrpBlock block(NoFeatures);
    const auto load = [&] { LoadMfBrpContainer(std::span(bytes).first(size), record, block); };
    if (size < whole) {
      EXPECT_THROW(load(), CKvException) << size;
    } else {
      EXPECT_NO_THROW(load()) << size;
    }
    EXPECT_NO_THROW(LoadMfBrpContainer({}, record, block));  // a second container is ignored
    // A failed load may leave nodes behind, and the lookup by tag has to agree with them.
    for (const CKvMfBrpNode& node : block.GetNodes()) EXPECT_EQ(block.FindNode(node.GetTag()), &node);
  }
}

TEST(MfBrpBlock, RefusesNodesThatReadEachOtherAgainAndAgain) {
  // Each record has the length 6, and takes those after it for its 4000 children.
  ByteBuffer out;
  out.Hex("09000100000000").U32(0).U32(1000);
  // A record takes 16 bytes, of which the length 6 covers the last two fields. The children are
  // read from the records that follow, so 1000 records could ask for 4 million children. The
  // filler after them is long enough for 4000 children of four bytes, so the last records do not
  // simply run out of data.
  for (int node = 0; node < 1000; ++node) out.U16(0).I32(node).U32(6).U32(0).U16(4000);
  out.Raw(std::vector<std::uint8_t>(20000));
  CKvMfBrpBlock block(NoFeatures);
  EXPECT_THROW(block.Read(out.Bytes(), false), CKvException);
  EXPECT_LT(block.GetNodes().size(), 5u);
}

TEST(BrpGraph, KeepsTheLastRunAndTheLastRecordOfAKey) {
  CKvMfBrpBlock block(NoFeatures);
  MadeStream{.attributes = {{7}, {3, {"01"}}, {9}, {3, {"0102", "0304050607", ""}, "AB"}}}.ReadInto(block);
  const CKvBrpGraph& graph = *block.GetGraph();
  EXPECT_EQ(graph.GetAttributeCount(), 3u);
  // Key 3 occurs twice and its second record replaces the first, which leaves three keys. Its last
  // run is empty and does not displace the five bytes before it.
  EXPECT_THAT(graph.FindAttribute(3)->firstPayload, ElementsAre(3, 4, 5, 6, 7));
  EXPECT_THAT(graph.FindAttribute(3)->secondPayload, ElementsAre(0xAB));
  EXPECT_EQ(graph.FindAttribute(2), nullptr);
}

TEST(BrpGraph, FailsOnARunOfNegativeSize) {
  std::vector<std::uint8_t> bytes = MadeStream{.attributes = {{7, {}, "AB"}}}.Bytes();
  bytes[bytes.size() - 4] = 0x80;
  CKvMfBrpBlock block(NoFeatures);
  // Read is given no release, so it has to be set on the block first.
  block.SetRelease(kR22);
  EXPECT_THROW(block.Read(bytes, false), CKvException);
}

TEST(BrpGraph, NinetyBytesAreTheDefaultDisplay) {
  // In the colour and flag bytes the first hex digit numbers the piece and the second the place in
  // it, so a wrong offset shows in the value read. The pieces add up to 4 + 3 + 3 * 9 + 3 + 4 * 11
  // + 9 = 90 bytes.
  const std::string display = std::string("00000000") + "010000" + "030000001112130014" +
                              "010000002122230024" + "020000003132330034" + "020000" +
                              "0100000041424300440045" + "0200000051525300540055" + "0300000061626300640065" +
                              "0300000071727300740075" + "040000008182830084";
  CKvMfBrpBlock block(NoFeatures);
  MadeStream{.attributes = {{1, {}, display}}}.ReadInto(block);
  const DefaultDisplay& read = block.GetDefaultDisplay();
  EXPECT_THAT(read.BodyColor(), ElementsAre(0x11, 0x12, 0x13));
  EXPECT_THAT(read.GeometricalSetColor(), ElementsAre(0x31, 0x32, 0x33));
  EXPECT_THAT(read.surfaces[0].secondColor, ElementsAre(0x41, 0x42, 0x43));
  // One surface is put together from two pieces: 0x24 comes from a nine-byte piece, 0x44 and 0x45
  // from an eleven-byte one.
  EXPECT_THAT(read.surfaces[0].flags, ElementsAre(0x24, 0x44, 0x45));
  EXPECT_THAT(read.lineFlags, ElementsAre(0x74, 0x75));
  EXPECT_THAT(read.pointColor, ElementsAre(0x81, 0x82, 0x83));
  EXPECT_EQ(read.pointFlag, 0x84);
  EXPECT_TRUE(block.GetGraph()->FindAttribute(1)->secondPayload.empty());
}

TEST(FeatureLinking, NodesLeadThroughBooleanOperationsAndCirclesEnd) {
  SpecGraph graph({.specVersion = kSpecR9});
  SpecNode& part = graph.Part();
  SpecNode& body = graph.Add(part, spec_type::kMechanicalTool);
  SpecNode& other = graph.Add(part, spec_type::kMechanicalTool);
  SpecNode& pad = graph.Add(body, SpecGraph::kPad);
  SpecNode& tool = graph.Add(other, SpecGraph::kPad);
  SpecNode& add = graph.Consume(body, other).Links("SecondOperand", {tool});
  // The second operation runs the other way, so each body consumes the other; linking has to end
  // all the same.
  graph.Consume(other, body).Links("SecondOperand", {pad});
  CKvSpecBlock* features = graph.Finish();
  CKvMfBrpBlock block([&] { return features; });
  MadeStream{.scopes = {{1, pad.Id()}, {2, tool.Id()}, {3, add.Id(), {}, {500}}},
             .nodes = {{10, 1, 0, {}, "1234"},
                       {20, 2, 0, {}, "1234"},
                       {30, 3, 1, {20, 10}},
                       {31, 3, 2, {20}},
                       {32, 3, 1, {20}, "", {}, {}, "1234567"},
                       {33, 3, 1, {33}},
                       {34, 3, 0, {}, "1234"}}}
      .ReadInto(block);
  block.LinkFeatures(graph.record);

  // Node 30 lists 20, of the tool, before 10, of the pad, and still resolves to the pad.
  EXPECT_EQ(block.FindNode(30)->GetResolvedFeature(), pad);
  EXPECT_EQ(block.FindNode(31)->GetResolvedFeature(), tool);
  EXPECT_EQ(block.FindNode(32)->GetResolvedFeature(), add);
  EXPECT_EQ(block.FindNode(32)->GetResultFeature(), tool);
  // Node 33 is its own child, so the walk falls back on the feature of its scope, as it does for
  // the childless node 34.
  EXPECT_EQ(block.FindNode(33)->GetResultFeature(), add);
  EXPECT_EQ(block.FindNode(34)->GetResultFeature(), add);
  EXPECT_TRUE(
      CKvSpecBlock::FindMechanicalTool(features, body.Id())->HasSubToolBody(CKvSpecObject::GetId(other)));
  ASSERT_TRUE(block.CollectInputFeatures(500));
  EXPECT_EQ(block.GetInputFeatureCount(add.Id()), 2);
  EXPECT_EQ(block.GetInputFeature(add.Id(), 0), tool.Id());
  EXPECT_EQ(block.GetInputFeature(add.Id(), 2), 0);
}

}  // namespace
}  // namespace norvlumo::testing
