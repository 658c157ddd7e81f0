/*
 * Writes curves, sheets and solids as entities of a CGR file and reads them back, or looks for the
 * expected bytes directly. An entity made on its own goes into the document that the running
 * CgrHost has open; one made through a CKvWCATCgr belongs to that interface's file. Settings of
 * the whole document, such as its sphere and its planes, come before the read, since reading
 * closes the file first.
 */
#include "norvlumo/format/hex_text.h"
#include "tests/cgr/cgr_fixture.h"

namespace norvlumo::testing {
namespace {

TEST(CgrEntities, CurvesAndPointsComeBack) {
  InEachRelease(Setting::kEntities, [](CgrHost& host, Release release) {
    HostMesh curves(3);
    // A curve of one point is written as a point, which is why it turns up later under GetPoint.
    curves.AddEdge({1, 2, 3}).Color[0] = 7;
    curves.AddEdge({0, 0, 0, 4, 5, 6}).Color[1] = 8;
    std::ranges::fill(curves.AddEdge(Floats(3 * 255, 2.5F)).Color, static_cast<unsigned char>(0));
    KvWEdgeTess* list[] = {&curves.edges[0], &curves.edges[1], &curves.edges[2]};
    CKvWCurve curve;
    for (const int count : {1, 2, 3}) EXPECT_EQ(curve.SetVisualData(count, list), 0);
    for (KvWEdgeTess* edge : list) EXPECT_EQ(curve.SetVisualData(edge), 0);
    EXPECT_EQ(curve.SetVisualData(-1, list), -5006);
    curves.AddIndexedEdge({0}).edgeIdentifier = 77;
    EXPECT_EQ(CKvWSheetBody().SetVisualData(curves.Body()), 0);
    // A sheet takes a body of edges alone; a solid refuses the same body, with a code that depends
    // on the release.
    EXPECT_EQ(CKvWSolidBody().SetVisualData(curves.Body()), release < kR14 ? -5306 : -7001);

    // (1, 0, 0) and (1, 1, 0) have a dot product of 1, so these axes are not square to each other,
    // which has a code of its own.
    EXPECT_EQ(CKvWAxisSystem().CreateEntity({}, {1, 0, 0}, {1, 1, 0}, {0, 0, 1}, nullptr, true), -5201);
    EXPECT_EQ(CKvWAxisSystem().CreateEntity({}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}, nullptr, true), -1);

    host.Read();
    // Points, single curves, sets of curves. The list of one point has left nothing.
    ASSERT_EQ(host.bodies.size(), 6U);
    EXPECT_THAT(FloatsAt(host.bodies[0]->GetPoint(0)->GetCoordinates()), ElementsAre(1, 2, 3));
    EXPECT_THAT(host.bodies[0]->GetPoint(0)->GetColor(), ElementsAre(7, 255, 255));
    // 1 is the curve given singly, 3 the set of point and curve without its point, 4 the set of
    // three without it.
    for (const std::size_t i : {1U, 3U, 4U}) {
      EXPECT_THAT(PointsOf(*host.bodies[i]->GetEdge(0)), ElementsAre(0, 0, 0, 4, 5, 6));
      EXPECT_THAT(host.bodies[i]->GetEdge(0)->GetColor(), ElementsAre(255, 8, 255));
    }
    EXPECT_EQ(PointsOf(*host.bodies[2]->GetEdge(0)), Floats(3 * 255, 2.5F));
    EXPECT_THAT(host.bodies[2]->GetEdge(0)->GetColor(), ElementsAre(0, 0, 0));
    EXPECT_EQ(PointsOf(*host.bodies[4]->GetEdge(1)), Floats(3 * 255, 2.5F));
    ASSERT_EQ(host.bodies[5]->GetEdgeCount(), 4);
    EXPECT_THAT(PointsOf(*host.bodies[5]->GetEdge(3)), ElementsAre(1, 0, 0));
    EXPECT_EQ(host.bodies[5]->GetEdge(3)->GetId(), 77U);
  });
}

TEST(CgrEntities, AnEmptyDocumentHasItsSphereAndItsSize) {
  InEachRelease(Setting::kEntities, [](CgrHost& host, Release release) {
    // The sphere is refused until visualization is on, so the order of these calls matters.
    EXPECT_EQ(host.Module().SetBoundingSphere({5, {1, 2, 3}}), -5004);
    host.Module().EnableVisualization();
    EXPECT_EQ(host.Module().SetBoundingSphere({5, {1, 2, 3}}), 0);
    if (IndexOf(release) % 2 != 0) host.Module().SetDefaultPlanesOff();
    const CKvCgr& cgr = host.ReadAsItIs();
    EXPECT_EQ(cgr.GetRelease(), Number(std::min(release, kR19)));
    EXPECT_EQ(cgr.GetBoundingSphere()->GetFirstValue(), 5);
    // Three default planes unless they were turned off, and one child more after V5R10: with
    // planes that makes 4.
    EXPECT_EQ(dynamic_cast<const CKvRepCollection&>(*cgr.GetRootRep()).GetChildCount(),
              (IndexOf(release) % 2 != 0 ? 0 : 3) + (release > kR10 ? 1 : 0));

    const std::span<const std::uint8_t> file = cgr.GetData();
    if (release < kR12) {
      EXPECT_EQ(file.size(), 4096U);
      return;
    }
    // The header gives the offset of the directory at byte 8 and its length at byte 12; the
    // directory must end the file.
    const auto directory = LoadNumber<std::uint32_t>(&file[12], ByteOrder::kBig);
    const auto offset = LoadNumber<std::uint32_t>(&file[8], ByteOrder::kBig);
    ASSERT_EQ(offset + directory, file.size());
    // Two forms have a fixed length; later it follows that of the first name, which differs from save to
    // save.
    constexpr std::size_t kFirstName = 234;
    const auto name = LoadNumber<std::uint32_t>(&file[offset + kFirstName], ByteOrder::kBig);
    // From V5R14 on a first name of 40 bytes gives 2424 + 40 = 2464.
    EXPECT_EQ(directory, release == kR12 ? 3072U : release == kR13 ? 4096U : 2424U + name);
  });
}

// The reader passes over these sizes, ids and tags.
TEST(CgrEntities, FixedBytesAreThoseOfTheRelease) {
  struct Case {
    Release release;
    std::string_view hex;
  };
  for (const auto& [release, hex] : {
           Case{kR10, "74FF5D00000000000000001404FFFFFFFFFF0100"},
           {kR10, "6200000000300404FDFF0000000100"},
           {kR11, "78FF64FFFFFF00000000300404FDFF0000000100"},
           {kR12, "0100000000B8CD10003600000007000000B1010B0108024F"},
           {kR13, "011CCE100001000000"},
           {kR13, "64FF97FFFFFF00000000000404FDFF0000000100"},
           {kR14, "78FF67FFFFFF00300404FDFF0000000100"},
           {kR14, "64FFB5FFFFFF00000404FDFF0000000100000000000000803F"},
           {kR14, "98000000FFFF0200CDCC4C3EDB0F493FA5D4685301A2000000"},
           {kR32, "0156D0100001000000"},
       }) {
    CgrHost host(Setting::kEntities, release);
    HostMesh curves;
    curves.AddEdge({1, 2, 3});
    curves.AddEdge({0, 0, 0, 4, 5, 6});
    for (KvWEdgeTess& edge : curves.edges) CKvWCurve().SetVisualData(&edge);
    // Where the bytes stand is not checked, just that they occur.
    EXPECT_NE(BytesToHex(host.ReadAsItIs().GetData()).find(hex), std::string::npos) << hex;
  }
}

TEST(CgrEntities, HandlesOfTheInterfaceOutliveIt) {
  CgrHost other(Setting::kEntities, kR32);
  KvWCgrOpt options;
  options.filePath = CopyText(other.folder.File("b.cgr").c_str());
  options.release = KvWV5Rx(9);
  CKvWCATCgr* cgr = nullptr;
  ASSERT_EQ(other.Module().CreateV5Cgr(&options, cgr), 0);
  CKvWEntity* handles[5] = {};
  // Type 3 gives success but no handle, and the fifth is a second curve, made to be removed.
  for (int type = 0; type < 5; ++type)
    EXPECT_EQ(cgr->CreateKvWCGREntity(KvW_CGREntityType(type == 4 ? 0 : type), handles[type]), 0);
  EXPECT_EQ(handles[3], nullptr);
  EXPECT_EQ(cgr->RemoveEntity(handles[4]), 0);
  EXPECT_EQ(handles[4], nullptr);

  HostMesh mesh(3);
  mesh.AddFace({0, 1, 2});
  mesh.AddEdge({0, 0, 0, 1, 1, 1});
  // Run before and after the file is closed: the handles stay valid objects but then answer -1.
  const auto giveAll = [&] {
    return std::array{dynamic_cast<CKvWCurve&>(*handles[0]).SetVisualData(&mesh.edges[0]),
                      dynamic_cast<CKvWSheetBody&>(*handles[1]).SetVisualData(mesh.Body()),
                      dynamic_cast<CKvWSolidBody&>(*handles[2]).SetVisualData(mesh.Body())};
  };
  EXPECT_THAT(giveAll(), ElementsAre(0, 0, 0));
  EXPECT_EQ(dynamic_cast<CKvWSolidBody&>(*handles[2]).SetColor({1, 2, 3}), -1);
  EXPECT_EQ(cgr->SetDefaultPlanesOff(), 0);
  ASSERT_EQ(other.Module().CloseV5CATCgr(cgr), 1);
  EXPECT_THAT(giveAll(), ElementsAre(-1, -1, -1));
  // The caller owns the handles. Two are null by now, which delete allows.
  for (const CKvWEntity* handle : handles) delete handle;

  // Curve, sheet and solid make three; the calls after closing added nothing.
  EXPECT_EQ(WholeDocument(options.filePath).GetCgr()->GetBodyCount(), 3);
  EXPECT_EQ(CKvWSolidBody().SetVisualData(mesh.Body()), 0) << "in the work document";
}

}  // namespace
}  // namespace norvlumo::testing
