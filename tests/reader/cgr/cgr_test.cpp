#include <gmock/gmock.h>
#include <zlib.h>

#include "norvlumo/reader/cgr/annotations/annotation_reader.h"
#include "norvlumo/reader/cgr/color_scan.h"
#include "norvlumo/reader/cgr/xml/xml_base64.h"
#include "tests/support/cgr_builder.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;

TEST(Cgr, PlacesBodiesThroughInstancesInBothByteOrders) {
  for (const ByteOrder order : {ByteOrder::kLittle, ByteOrder::kBig}) {
    SceneBytes scene(order);
    scene.Id(1).Collection(3, 0, 1).Id(2).Collection(1, 0xFF000040, 10, 5).Body(300, 100);
    scene.Id(1).Collection(1, 0x00FF00FF, 100).Id(2);
    OpenedCgr cgr(CgrFile(scene, {}, 3));
    ASSERT_EQ(cgr->GetBodyCount(), 2) << cgr->GetFailure();
    CgrPlacement matrix;
    cgr->GetBody(1)->GetMatrix(matrix);
    EXPECT_EQ(matrix[3], 111);
    EXPECT_THAT(cgr->GetBody(1)->GetColor(), ElementsAre(0, 255, 0));
    const CKvBodyTess& body = *cgr->GetBody(0);
    std::uint32_t transparency = 0;
    std::vector<std::int32_t> layers;
    body.GetTransparency(transparency);
    body.GetLayers(layers);
    EXPECT_EQ(transparency, 191u);
    EXPECT_THAT(layers, ElementsAre(5));
    EXPECT_EQ(body.GetVertex(299)[0], 299);
    EXPECT_EQ(body.GetNormal(1)[2], -1);
    EXPECT_EQ(body.GetFace(0)->GetTriangleIndex(299), 299u);
    EXPECT_EQ(body.GetFace(0)->GetTriangleIndex(300), kNoCgrIndex);
    EXPECT_THAT(body.GetFace(0)->GetColor(), ElementsAre(17, 34, 51));
  }
}

TEST(Cgr, KeepsWhatStoodBeforeACraftedNode) {
  const std::pair<const char*, void (*)(SceneBytes&)> cases[] = {
      {"Index outside", [](SceneBytes& s) { s.Body(3, 1, 1, 1); }},
      {"Offset Exceeded", [](SceneBytes& s) { s.U8(114).U8(1); }},
      {"Offset Exceeded",
       [](SceneBytes& s) {
         s.U8(149).U8(255).U32(0).U8(0), s.Header(0).U8(1), s.Compact(1u << 30).Zeros(50);
       }},
      {"ends before", [](SceneBytes& s) { s.U8(147).U8(255).I32(-2).U8(0), s.Header(0).Zeros(2); }},
      {"too deeply",
       [](SceneBytes& s) {
         for (int i = 0; i < 256; ++i) s.Collection(1);
       }},
      {"too deeply",
       [](SceneBytes& s) {
         for (std::uint32_t i = 0; i < 300; ++i) s.Id(i);
       }},
      {"too many",
       [](SceneBytes& s) {
         s.Collection(41).Id(0).Collection(0);
         for (std::uint32_t i = 1; i <= 40; ++i) s.Id(i).Collection(2).Id(i - 1).Id(i - 1);
       }},
  };
  for (const auto& [failure, craft] : cases) {
    SceneBytes scene;
    craft(scene.Collection(3).Body());
    OpenedCgr cgr(CgrFile(scene.Body()));
    EXPECT_EQ(cgr->GetBodyCount(), 1) << failure;
    EXPECT_THAT(cgr->GetFailure(), ::testing::HasSubstr(failure));
    EXPECT_EQ(cgr.record.error, ReaderError::kCgrData);
  }
}

TEST(Cgr, TessellatesAPipe) {
  SceneBytes scene;
  scene.U8(99).U8(255);
  scene.Zeros(9).U32(0x010203FF);
  scene.Zeros(30).Compact(2).Floats({0, 1}).Zeros(46).Compact(2).Floats({0, 0, 0, 0, 0, 5}).Compact(2);
  scene.Floats({2, 0, 0, -2, 0, 0, 2, 0, 5, -2, 0, 5}).Zeros(24).Floats({0.5}).Zeros(7).Compact(1).Zeros(13);
  OpenedCgr cgr(CgrFile(scene));
  const CKv3DCurvedPipeRep* pipe = nullptr;
  const CKv3DCurvedPipeGeomPrim* section = nullptr;
  CKv3DCurvedPipeGeomPrim::Mesh mesh;
  ASSERT_TRUE(cgr->GetCurvedPipeRep(pipe, 0) && pipe->GetGeomPrim(section, 0) && section->Tessellate(mesh));
  EXPECT_THAT(pipe->GetColor(), ElementsAre(1, 2, 3, 0));
  EXPECT_THAT(mesh.normals, ElementsAre(1, 0, 0, -1, 0, 0, 1, 0, 0, -1, 0, 0));
  EXPECT_THAT(mesh.stripIndices, ElementsAre(0, 6, 3, 9, 0, 6));
  EXPECT_THAT(mesh.fanIndices, ElementsAre(0, 3, 6, 9));
  EXPECT_FALSE(pipe->GetGeomPrim(section, 1) && section->Tessellate(mesh));
}

TEST(Cgr, ReadsRelease7) {
  SceneBytes file;
  file.Zeros(101).U32(1000700);
  file.Zeros(15).U32(11).Text("CAT3DBagRep");
  file.Zeros(20).Floats({7, 0, 0, 0, 0}).U8(0).U16(1).U16(0).U8(0).U32(14).Text("CATSurfacicRep");
  file.Zeros(45).U32(9).U32(1).U32(0).U32(0).U8('P');
  file.Zeros(48).U32(0).U32(0).U32(1).U8(0).Hex("0003000600030000");
  file.Zeros(17).U32(0);
  file.Floats({0, 0, 0, 1, 0, 0, 2, 0, 0}).Zeros(1);
  OpenedCgr cgr(file.Take(), kR7);
  ASSERT_EQ(cgr->GetBodyCount(), 1) << cgr->GetFailure();
  EXPECT_TRUE(cgr->IsStreamComplete());
  EXPECT_EQ(cgr->GetBoundingSphere()->GetFirstValue(), 7);
  EXPECT_EQ(cgr->GetBody(0)->GetFace(0)->GetFanIndex(0), 2u);
  EXPECT_EQ(cgr->GetBody(0)->GetFace(0)->GetFanIndexCount(), 3);
  cgr->DeleteBody(0);
  EXPECT_EQ(cgr->GetBody(0), nullptr);
}

TEST(Cgr, DividesTheIndicesOfFloatsInTheCompactLayout) {
  SceneBytes body;
  body.Zeros(4 + 31).Compact(9).Compact(1).Zeros(5).Floats({0, 0, 0, 1, 0, 0, 2, 0, 0}).Zeros(2);
  body.U8('P');
  body.Zeros(1 + 40 + 2).Hex("01000000030600");
  body.Zeros(9 + 8 + 5);
  SceneBytes file;
  file.Zeros(101).U32('8').U32(1);
  file.Zeros(11).U8(98);
  file.Zeros(4 + 31 + 1).Compact(1).U8(103).U8(255).U32(~static_cast<std::uint32_t>(body.Size() + 5));
  file.Raw(body.Bytes());
  OpenedCgr cgr(file.Take(), kR10);
  ASSERT_EQ(cgr->GetBodyCount(), 1) << cgr->GetFailure();
  ASSERT_EQ(cgr->GetBody(0)->GetFaceCount(), 1) << cgr->GetFailure();
  const auto* face = cgr->GetBody(0)->GetFace(0);
  EXPECT_THAT((std::array{face->GetTriangleIndex(0), face->GetTriangleIndex(1), face->GetTriangleIndex(2)}),
              ElementsAre(1, 2, 0));
}

// A root with one plane, whose 2D bag holds a rectangle.
std::string AnnotationBuffer() {
  SceneBytes record;
  record.Text("V5SceneGraph").U8(1).U8(255).U32(51900).U8(98);
  record.Zeros(40).Compact(1).U8(0).U8(137);
  record.Zeros(39).U8(1);
  record.Floats({1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 8, 0, 0, 1}).Compact(1).U8(0).U8(112);
  record.Zeros(32).Compact(1).U8(0).U8(113);
  record.Zeros(32).Compact(1).U8(132);
  record.Zeros(7).Floats({1, 2, 3, 4}).Zeros(8 + 13).Zeros((3 - record.Size() % 3) % 3);
  return "<Rep><Buf>" + CKvXmlBase64::Encode(record.Bytes()) + "</Buf></Rep>";
}

Bytes AnnotatedFile(const std::string& text, std::uint32_t statedSize) {
  Bytes packed(compressBound(static_cast<uLong>(text.size())));
  auto size = static_cast<uLongf>(packed.size());
  compress(packed.data(), &size, reinterpret_cast<const Bytef*>(text.data()),
           static_cast<uLong>(text.size()));
  packed.resize(size);
  return CgrFile(
      SceneBytes().Collection(0),
      {{"V4V5_FDT",
        SceneBytes().Compact(statedSize).Compact(static_cast<std::uint32_t>(size)).Raw(packed).Take()}});
}

TEST(Cgr, HostsMakeEmptyAnnotationNodes) {
  const CKvCGR3DBagRep node;
  const CKvCGRGraphicPrimitive* primitive = nullptr;
  EXPECT_EQ(node.GetType(), 255);
  EXPECT_EQ(node.GetLayer(), -1);
  EXPECT_EQ(node.GetChild(0), nullptr);
  EXPECT_FALSE(node.GetPrimitive(0, primitive));
}

TEST(Cgr, RefusesAnnotationsWhoseTreeIsOutOfProportionToTheFile) {
  for (const auto& [elements, isRead] : {std::pair{1'000, true}, {200'000, false}}) {
    std::string text = "<Functional_Tolerancing_Annotation><RootTPSs><TPS><TPSLoc Type='6'/>" +
                       AnnotationBuffer() + "</TPS></RootTPSs>";
    for (int i = 0; i < elements; ++i) text += "<a/>";
    const CKvCGRAnnotationSet* set = nullptr;
    EXPECT_EQ(OpenedCgr(AnnotatedFile(text, static_cast<std::uint32_t>(text.size())))->GetAnnotationSet(set),
              isRead);
  }
}

TEST(Cgr, RefusesARecordWhoseNodesAreOutOfProportionToTheFile) {
  // Three nodes without primitives, which fill whole groups of Base64, as the head does.
  SceneBytes three;
  for (int i = 0; i < 3; ++i) three.Raw(SceneBytes().U8(0).U8(113).ZerosUpTo(35).Bytes());
  const std::string threeNodes = CKvXmlBase64::Encode(three.Bytes());
  for (const auto& [nodes, isRead] : {std::pair{3'000u, true}, {300'000u, false}}) {
    SceneBytes head;
    head.Text("V5SceneGraph").U8(1).U8(255).U32(51900).U8(98);
    head.Zeros(40).Compact(nodes + 1).U16(0);
    std::string text =
        "<Functional_Tolerancing_Annotation><RootTPSs><TPS><Rep><Buf>" + CKvXmlBase64::Encode(head.Bytes());
    for (std::uint32_t i = 0; i < nodes; i += 3) text += threeNodes;
    text += "</Buf></Rep></TPS></RootTPSs>";
    OpenedCgr cgr(AnnotatedFile(text, static_cast<std::uint32_t>(text.size())));
    const CKvCGRAnnotationSet* set = nullptr;
    EXPECT_EQ(cgr->GetAnnotationSet(set), isRead);
    EXPECT_EQ(cgr->GetFailure(), isRead ? "" : "CGR data has too many instances at byte 0");
  }
}

TEST(Cgr, ReadsAnnotationsAndDropsTheUntyped) {
  std::string text =
      "<Functional_Tolerancing_Annotation><AnnotationSet><TPSId Name='Set'/></AnnotationSet><RootTPSs>";
  for (const char* type : {"3", "35"})
    text += std::string("<TPS><TPSLoc Type='") + type + "'/>" + AnnotationBuffer() + "</TPS>";
  text += "</RootTPSs><RootViews><TPSView><TPSs>2 1 9</TPSs>" + AnnotationBuffer() + "</TPSView></RootViews>";
  const auto size = static_cast<std::uint32_t>(text.size());
  OpenedCgr cgr(AnnotatedFile(text, size));
  const CKvCGRAnnotationSet* set = nullptr;
  ASSERT_TRUE(cgr->GetAnnotationSet(set)) << cgr->GetFailure();
  EXPECT_STREQ(set->GetVersion(), "Set");
  ASSERT_EQ(set->GetAnnotationCount(), 1u);
  EXPECT_EQ(set->annotations[0].GetType(), 24u);
  const CgrPlacement* matrix = nullptr;
  const CKvCGRGraphicPrimitive* frame = nullptr;
  ASSERT_TRUE(set->annotations[0].GetMatrix(matrix) && set->viewPlanes.at(0).GetViewFrame(frame));
  EXPECT_EQ((*matrix)[12], 8);
  EXPECT_THAT(static_cast<const CKvCGR2DRectangle*>(frame)->secondPair, ElementsAre(3, 4));
  EXPECT_THAT(set->viewPlanes[0].annotationIndices, ElementsAre(0));
  for (const std::uint32_t wrong : {size - 1, 100'000'000u})
    EXPECT_FALSE(OpenedCgr(AnnotatedFile(text, wrong))->GetAnnotationSet(set));
  EXPECT_THAT(*DecodeBuffer("QQQUJD"), ElementsAre(16, 65, 66, 67, 0));
}

TEST(Cgr, ScansColoursAfterTags) {
  const Bytes data = ByteBuffer()
                         .Hex(
                             "0000"
                             "5007000000"
                             "300404FF"
                             "00030201"
                             "5209000000"
                             "1404FFFF"
                             "060504"
                             "0000000000"
                             "04FFFF0000000000")
                         .Take();
  CgrColorScan scan(data, ByteOrder::kLittle);
  scan.ExtractFaceColors({{7, 8}, {}});
  EXPECT_EQ(scan.FindTagColor(7, CgrColorScan::kSolid), (CgrColorScan::Color{1, 2, 3, 255}));
  EXPECT_FALSE(scan.FindTagColor(8, CgrColorScan::kSolid));
  EXPECT_EQ(scan.FindRecordColor(9, CgrColorScan::kEdge), (CgrColorScan::Color{4, 5, 6, 0}));
}

}  // namespace
}  // namespace norvlumo::testing
