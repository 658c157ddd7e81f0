#include <numbers>
#include <set>

#include "norvlumo/part/part_document.h"
#include "norvlumo/session/session_state.h"
#include "tests/cgr/cgr_fixture.h"

namespace norvlumo::testing {
namespace {

constexpr KvWVector kAlongX{1, 0, 0}, kAlongY{0, 1, 0}, kAlongZ{0, 0, 1};

// Line type and thickness.
std::array<std::uint32_t, 2> LineStyleOf(const CKvEdgeTess& edge) {
  const std::uint32_t word = dynamic_cast<const CKvEdgeGPInside&>(edge).attribute.GetAttributeWord();
  return {word >> 12 & 15, word >> 18 & 63};
}

int NewSet(const CgrHost& host, int parent, const auto& describe) {
  KvWBodyProp properties;
  properties.bodyType = 0;
  describe(properties);
  const int body = host.Module().CreateCurrentBody(&properties, parent);
  host.Module().SetCurrentBody(body);
  return body;
}

const CKvRep3D& LastOf(const CKvRep& collection) {
  const int count = dynamic_cast<const CKvRepCollection&>(collection).GetChildCount();
  return dynamic_cast<const CKvRep3D&>(ChildOf(collection, count - 1));
}

std::unique_ptr<CKvPart> OpenWithPicture(const std::string& path, const LoadOptionsStruct& options = {
                                                                      .loadCgr = 1, .loadFeatures = 1}) {
  const LoadOptionsStruct before = std::exchange(DefaultLoadOptions(), options);
  std::unique_ptr<CKvPart> part(OpenPartDocument(path.c_str(), nullptr, ::DocumentKind::kPart));
  DefaultLoadOptions() = before;
  return part;
}

TEST(PartVisualisation, ShowsCurvesWithTheirLooks) {
  InEachRelease(Setting::kPart, [](CgrHost& host, Release release) {
    NewSet(host, 0, [](KvWBodyProp& set) { set.color = {1, 2, 3}; });
    const int axesId = CKvWAxisSystem().CreateEntity({}, kAlongX, kAlongY, kAlongZ, nullptr, true);
    CKvWPoint3D().CreateEntity({1, 2, 3}, nullptr);
    CKvWPlanarSurface().CreateEntity({}, kAlongX, kAlongY, true, nullptr);
    CKvWLine3D line, hidden;
    const int lineId = line.CreateEntity({}, {3, 4, 0}, "Rail");
    hidden.CreateEntity({}, {5, 5, 5}, nullptr);
    hidden.SetVisibility(KvW_HIDE);
    CKvWCircle3D circle;
    circle.CreateEntity({}, {{}, kAlongX, kAlongY}, 2, 0, 360, nullptr);
    KvWAxisLine axis;
    EXPECT_EQ(circle.SetAxisLine(&axis) >= 0, release >= kR12);
    CKvWCircle3D().CreateEntity({}, {{}, kAlongX, kAlongY}, 2, 0, 90, nullptr);
    CKvWLine3D().CreateEntity({}, kAlongX, KvW_INFINITELINE_BOTHDIRECTION, nullptr);
    for (SpaceCurveHandle* curve : std::initializer_list<SpaceCurveHandle*>{&line, &circle}) {
      curve->SetColor({40, 50, 60});
      curve->SetCurveLineType(3);
      curve->SetCurveLineThickness(5);
      curve->SetLayer(12, nullptr);
    }
    WriteWholeFile(host.folder.File("a.CGR"), "the host's");

    host.Read();
    EXPECT_EQ(ReadWholeFile(host.folder.File("a.CGR")), "the host's");
    ASSERT_GE(host.bodies.size(), 5U);
    EXPECT_THAT(FloatsAt(host.bodies[0]->GetPoint(0)->GetCoordinates()), ElementsAre(0, 0, 0))
        << "the axis system";
    EXPECT_EQ(host.bodies[0]->GetId(), static_cast<std::uint32_t>(axesId));
    EXPECT_THAT(FloatsAt(host.bodies[1]->GetPoint(0)->GetCoordinates()), ElementsAre(1, 2, 3));
    EXPECT_THAT(host.bodies[1]->GetPoint(0)->GetColor(), ElementsAre(1, 2, 3)) << "that of its set";
    EXPECT_THAT(PointsOf(*host.bodies[2]->GetEdge(0)), ElementsAre(0, 0, 0, 3, 4, 0));
    EXPECT_EQ(host.bodies[2]->GetId(), static_cast<std::uint32_t>(lineId));
    ASSERT_EQ(host.bodies[3]->GetEdgeCount(), 2);
    for (const CKvBodyTess* body : {host.bodies[2], host.bodies[3]}) {
      const CKvEdgeTess& edge = *body->GetEdge(body->GetEdgeCount() - 1);
      EXPECT_THAT(edge.GetColor(), ElementsAre(40, 50, 60));
      EXPECT_THAT(LineStyleOf(edge), ElementsAre(3, 5));
      std::vector<std::int32_t> layers;
      body->GetLayers(layers);
      EXPECT_EQ(std::ranges::count(layers, 12), release > kR10 ? 1 : 0);
    }
    EXPECT_EQ(host.bodies[4]->GetEdge(0)->GetPointCount(), 46);
    EXPECT_THAT(LineStyleOf(*host.bodies[4]->GetEdge(0)), ElementsAre(1, 1));
    EXPECT_EQ(host.bodies.back()->GetEdge(0)->GetPointCount(), 3) << "the line without end";
  });
}

// Others may have switched on what a host that only draws does not need: who opens a drawing does.
TEST(PartVisualisation, IsReadWithoutTheGeometry) {
  InEachRelease(Setting::kPart, [](CgrHost& host, Release) {
    HostMesh mesh(3);
    mesh.AddFace({0, 1, 2});
    EXPECT_EQ(host.AddBody(mesh.Body()), 0);
    ASSERT_EQ(host.Close(), 1);

    const std::unique_ptr<CKvPart> part = OpenWithPicture(
        host.path, {.loadAnnotations = 1, .loadCgr = 1, .loadGeometry = 0, .loadFeatures = 1});
    CKvCgr* cgr = nullptr;
    ASSERT_NE(part, nullptr);
    EXPECT_EQ(part->GetBodyGroupCount(), 0);
    ASSERT_EQ(part->GetCgr(cgr), 1);
    int triangles = 0;
    for (int i = 0; i < cgr->GetBodyCount(); ++i) {
      const CKvBodyTess& body = *cgr->GetBody(i);
      for (int j = 0; j < body.GetFaceCount(); ++j)
        ForEachTriangle(*body.GetFace(j), [&](auto...) { ++triangles; });
    }
    EXPECT_EQ(triangles, 1);
    EXPECT_EQ(part->GetError(), ReaderError::kNone);
  });
}

TEST(PartVisualisation, ALineWithoutEndDoesNotWidenWhatHoldsIt) {
  InEachRelease(Setting::kPart, [](CgrHost& host, Release) {
    NewSet(host, 0, [](KvWBodyProp&) {});
    CKvWPoint3D().CreateEntity({1, 2, 3}, nullptr);
    CKvWLine3D().CreateEntity({}, kAlongX, KvW_INFINITELINE_BOTHDIRECTION, nullptr);

    const CKvRep3D& set = LastOf(*host.ReadAsItIs().GetRootRep());
    const CKvRep3D& feature = LastOf(set);
    EXPECT_EQ(feature.GetGraphicAttribute().GetAttributeWord(),
              LastOf(feature).GetGraphicAttribute().GetAttributeWord());
    const CKvBoundingSphere* sphere = nullptr;
    set.GetBoundingSphere(sphere);
    EXPECT_EQ(sphere->GetFirstValue(), 0) << "that of the point";
  });
}

TEST(PartVisualisation, AHiddenCircleLeavesItsAxisLine) {
  for (const bool isHiddenFirst : {false, true}) {
    const auto test = [&](CgrHost& host, Release) {
      CKvWCircle3D circle;
      circle.CreateEntity({}, {{}, kAlongX, kAlongY}, 2, 0, 360, nullptr);
      if (isHiddenFirst) circle.SetVisibility(KvW_HIDE);
      KvWAxisLine axis;
      EXPECT_EQ(circle.SetAxisLine(&axis), 0);
      if (!isHiddenFirst) circle.SetVisibility(KvW_HIDE);

      const CKvBoundingSphere* sphere = nullptr;
      LastOf(LastOf(*host.ReadAsItIs().GetRootRep())).GetBoundingSphere(sphere);
      EXPECT_EQ(sphere->GetFirstValue(), 4.5F) << isHiddenFirst;
      EXPECT_TRUE(host.bodies.empty()) << isHiddenFirst;
    };
    InEachRelease(Setting::kPart, test, kR12);
  }
}

TEST(PartVisualisation, CurvesHaveTheirOwnColorOrThatOfTheirPolylineOrOfTheirSet) {
  constexpr KvWColor kBlack{0, 0, 0}, kWhite{255, 255, 255}, kOwn{4, 5, 6}, kOfSet{1, 2, 3};
  constexpr struct {
    KvWColor polyline;
    bool hasOwn;
    KvWColor shown;
  } kCases[] = {{kBlack, false, kBlack}, {kWhite, false, kOfSet}, {kBlack, true, kOwn}};
  InEachRelease(Setting::kPart, [&](CgrHost& host, Release) {
    NewSet(host, 0, [&](KvWBodyProp& set) { set.color = kOfSet; });
    for (const auto& [color, hasOwn, shown] : kCases) {
      HostMesh curves;
      for (const Floats& points : {Floats{0, 0, 0}, {0, 0, 0, 1, 0, 0}, {1, 0, 0, 1, 1, 0}})
        std::ranges::copy(std::array{color.r, color.g, color.b}, curves.AddEdge(points).Color);
      KvWEdgeTess* list[] = {&curves.edges[1], &curves.edges[2]};
      CKvWPoint3D point;
      point.CreateEntity({}, nullptr);
      EXPECT_EQ(point.SetVisualData(&curves.edges[0]), 0);
      CKvWLine3D line;
      line.CreateEntity({}, kAlongX, nullptr);
      EXPECT_EQ(line.SetVisualData(list[0]), 0);
      CKvWCompositeCurve chain;
      chain.AddLineData({}, kAlongX);
      chain.AddLineData(kAlongX, {1, 1, 0});
      chain.CreateEntity(nullptr, false);
      EXPECT_EQ(chain.SetVisualData(2, list), 0);
      if (!hasOwn) continue;
      point.SetColor(kOwn);
      line.SetColor(kOwn);
      chain.SetColor(kOwn);
    }

    host.Read();
    ASSERT_EQ(host.bodies.size(), 3 * std::size(kCases));
    for (std::size_t i = 0; i < host.bodies.size(); ++i) {
      SCOPED_TRACE(i);
      const auto [red, green, blue] = kCases[i / 3].shown;
      const CKvBodyTess& body = *host.bodies[i];
      EXPECT_THAT(
          i % 3 == 0 ? body.GetPoint(0)->GetColor() : body.GetEdge(body.GetEdgeCount() - 1)->GetColor(),
          ElementsAre(red, green, blue));
    }
  });
}

TEST(PartVisualisation, ShowsTheHostsPolylinesOfACompositeCurve) {
  InEachRelease(Setting::kPart, [](CgrHost& host, Release) {
    CKvWCompositeCurve chain;
    chain.AddLineData({}, kAlongX);
    chain.AddLineData(kAlongX, kAlongY);
    chain.AddLineData(kAlongY, kAlongZ);
    const int id = chain.CreateEntity(nullptr, false);
    HostMesh curves;
    for (const float height : {1.0F, 2.0F, 3.0F}) curves.AddEdge({0, 0, 0, 1, 1, height});
    KvWEdgeTess* list[] = {&curves.edges[0], &curves.edges[1], &curves.edges[2]};
    ASSERT_EQ(chain.SetVisualData(3, list), 0);
    chain.SetColor({1, 2, 3});

    host.Read();
    const CKvBodyTess& body = *host.bodies.at(0);
    EXPECT_EQ(body.GetId(), static_cast<std::uint32_t>(id));
    ASSERT_EQ(body.GetEdgeCount(), 3);
    for (int i = 0; i < 3; ++i) {
      EXPECT_THAT(PointsOf(*body.GetEdge(i)), ElementsAre(0, 0, 0, 1, 1, i + 1));
      EXPECT_THAT(body.GetEdge(i)->GetColor(), ElementsAre(1, 2, 3));
      EXPECT_EQ(body.GetEdge(i)->GetId(), static_cast<std::uint32_t>(id - 4 + i));
    }
  });
}

TEST(PartVisualisation, CurvesOfSeveralEdgesHaveTheColorOfTheirPolyline) {
  InEachRelease(Setting::kPart, [](CgrHost& host, Release) {
    HostMesh curve;
    std::ranges::copy(std::array{1, 2, 3}, curve.AddEdge({0, 0, 0, 1, 0, 0}).Color);
    CKvWCircle3D().CreateEntity({}, {{}, kAlongX, kAlongY}, 2, 0, 360, nullptr);
    EXPECT_EQ(CKvWCurve().SetVisualData(&curve.edges[0]), 0);
    CKvWCompositeCurve chain;
    chain.AddLineData({}, kAlongX);
    chain.AddLineData(kAlongX, kAlongY);
    chain.CreateEntity(nullptr, false);
    EXPECT_EQ(chain.SetVisualData(&curve.edges[0]), 0);
    ASSERT_EQ(host.Close(), 1);

    const std::unique_ptr<CKvPart> part = OpenWithPicture(host.path);
    ASSERT_NE(part, nullptr);
    for (const int body : {3, 4}) {  // after the planes
      KvRgb color;
      bool isSet = false;
      part->GetBodyGroup(body)->GetColor(color, isSet);
      EXPECT_EQ(color, (KvRgb{1, 2, 3})) << body;
    }
  });
}

TEST(PartVisualisation, ACylinderBeginsWithItsStartAndAConeWithItsEnd) {
  CgrHost host(Setting::kPart, kR32);
  CKvWCylindricalSurface().CreateEntity({{}, kAlongX, kAlongY}, 2, 0, 1, 0, 4, true, nullptr);
  CKvWConicalSurface().CreateEntity({}, kAlongX, kAlongY, kAlongZ, 0.5, 1, 0, 1, 0, 4, true, nullptr);

  host.Read();
  ASSERT_EQ(host.bodies.size(), 2U);
  for (const std::size_t i : {0U, 1U}) {
    const CKvBodyTess& body = *host.bodies[i];
    EXPECT_EQ(body.GetVertex(0)[2] == 0, i == 0);
    const std::array edges{PointsOf(*body.GetEdge(0)), PointsOf(*body.GetEdge(1)), PointsOf(*body.GetEdge(2)),
                           PointsOf(*body.GetEdge(3))};
    EXPECT_EQ(std::ranges::count(edges, FloatsAt(body.GetVertex(0), 6)), 1);
  }
  for (int i = 0; i < 36; ++i)
    EXPECT_EQ(host.bodies[1]->GetFace(0)->GetStripIndex(i), static_cast<std::uint32_t>(i));
}

TEST(PartVisualisation, FacesAndEdgesOfASolidAreThoseOfItsBRep) {
  InEachRelease(Setting::kPart, [](CgrHost& host, Release) {
    const ShapeHost shapes;
    const Polyhedron box = Box();
    const std::vector<int> faces = shapes.Faces(box, {.onFace = [](CKvWFace& face, int position) {
                                                  if (position == 1) face.SetColor({9, 8, 7});
                                                  if (position == 2) face.SetTransparency(200);
                                                  if (position == 4) face.SetTransparency(0);
                                                }});
    const int lump = shapes.Lump({shapes.Shell(faces)});
    CKvWSolidBody solid;
    const int id = solid.CreateEntity(1, &lump, nullptr, "Block", false);
    HostMesh mesh(8);
    for (std::size_t i = 0; i < faces.size(); ++i) mesh.AddFace({}, {}, {box.faces[i]}).FaceID = faces[i];
    mesh.faces[3].Color[0] = 5;
    const int itsOwn = std::exchange(mesh.faces[0].FaceID, faces.back() + 1);
    EXPECT_EQ(solid.SetVisualData(mesh.Body()), -5006);
    mesh.faces[0].FaceID = itsOwn;
    EXPECT_EQ(solid.SetVisualData(mesh.Body()), 0);
    solid.SetColor({1, 2, 3});
    solid.SetTransparency(20);

    host.Read();
    const CKvBodyTess& body = *host.bodies.at(0);
    EXPECT_EQ(body.GetId(), static_cast<std::uint32_t>(id));
    EXPECT_THAT(body.GetFace(0)->GetColor(), ElementsAre(1, 2, 3));
    EXPECT_THAT(body.GetFace(1)->GetColor(), ElementsAre(9, 8, 7));
    EXPECT_THAT(body.GetFace(3)->GetColor(), ElementsAre(5, 210, 255));
    EXPECT_EQ(body.GetFace(1)->GetTransparency(), 20);
    EXPECT_EQ(body.GetFace(2)->GetTransparency(), 200);
    EXPECT_EQ(body.GetFace(4)->GetTransparency(), 0);

    const std::unique_ptr<CKvPart> part = OpenWithPicture(host.path);
    CKvCgr* cgr = nullptr;
    ASSERT_NE(part, nullptr);
    ASSERT_EQ(part->GetCgr(cgr), 1);
    const CKvBodyTess* named = nullptr;
    for (int i = 0; named == nullptr || named->GetId() != body.GetId(); ++i)
      ASSERT_NE(named = cgr->GetBody(i), nullptr);
    std::string name;
    std::int32_t feature = 0;
    EXPECT_EQ(named->GetName(name), 1);
    EXPECT_THAT(name, HasSubstr("Block"));
    EXPECT_EQ(named->GetFeatureId(feature), 1);
    for (int i = 0; i < 6; ++i) {
      std::unique_ptr<CKvPersistentID> persistent;
      EXPECT_EQ(named->GetFace(i)->GetPersistentID(persistent), 1) << i;
    }
  });
}

// A host can give the triangles of the faces and nothing else.
TEST(PartVisualisation, EdgesAndVerticesAreFoundWhereFacesMeet) {
  InEachRelease(Setting::kPart, [&](CgrHost& host, Release release) {
    const ShapeHost shapes;
    const Polyhedron box = Box();
    HostMesh mesh;
    for (const auto& [x, y, z] : box.points)
      mesh.vertices.insert(mesh.vertices.end(), {float(x), float(y), float(z)});
    for (const std::vector<int>& corners : box.faces) mesh.AddFace({}, {}, {corners}).IsPlanar = true;
    const int lump = shapes.Lump({shapes.Shell(shapes.Faces(box))});
    CKvWSolidBody solid;
    solid.CreateEntity(1, &lump, nullptr, nullptr, false);
    EXPECT_EQ(solid.SetVisualData(mesh.Body()), 0);

    host.Read();
    const CKvBodyTess& body = *host.bodies.at(0);
    ASSERT_EQ(body.GetEdgeCount(), 12);
    constexpr int kSharp = 1;
    for (int i = 0; i < 12; ++i) {
      const int kind = dynamic_cast<const CKvEdgeGPInside&>(*body.GetEdge(i)).kind;
      EXPECT_TRUE(kind == kSharp || release < kR14) << kind;
      const Floats ends = PointsOf(*body.GetEdge(i));
      ASSERT_EQ(ends.size(), 6U);
      EXPECT_EQ(std::abs(ends[0] - ends[3]) + std::abs(ends[1] - ends[4]) + std::abs(ends[2] - ends[5]), 10);
      EXPECT_GT(body.GetEdge(i)->GetId(), 0U);
    }
    std::set<Floats> corners;
    for (int i = 0; i < body.GetPointCount(); ++i)
      corners.insert(FloatsAt(body.GetPoint(i)->GetCoordinates()));
    EXPECT_EQ(corners.size(), 8U);
  });
}

// The triangles of a round face can lie in one plane, and those of smooth neighbours in different ones.
TEST(PartVisualisation, ThePartKnowsRoundFacesAndSmoothEdges) {
  constexpr int kSharp = 1, kSmooth = 2;
  // A quarter of a cylinder, and a plane that touches it: one goes on, the other folds back below it.
  for (const int along : {-1, 1}) {
    CgrHost host(Setting::kPart, kR19);
    const ShapeHost shapes;
    constexpr double kArc = std::numbers::pi / 2;
    const int round = CKvWCylindricalSurface().CreateEntity({{}, kAlongX, kAlongY}, 1, 0, kArc, 0, 4, false,
                                                            nullptr),
              plane = shapes.Plane({kAlongY, {double(along), 0, 0}, kAlongZ});
    std::vector<int> loops[2];
    for (const auto& [surface, width] : {std::pair(round, kArc), std::pair(plane, 5.0)}) {
      const KvWLimit corners[] = {{0, 0}, {width, 0}, {width, 4}, {0, 4}};
      for (int i = 0; i < 4; ++i)
        loops[surface == plane].push_back(shapes.Line(surface, corners[i], corners[(i + 1) % 4]));
    }
    shapes.EdgeCurve({loops[0][1], loops[1][3]}, {0, 1}, {1, 0});
    for (const int pcurve : {loops[0][0], loops[0][2], loops[0][3], loops[1][0], loops[1][1], loops[1][2]})
      shapes.EdgeCurve({pcurve});
    loops[1][3] *= -1;
    const int shell =
        shapes.Shell({shapes.Face({shapes.Loop(loops[0])}), shapes.Face({shapes.Loop(loops[1])})}, false);

    HostMesh mesh;
    const float x = 5.0F * static_cast<float>(along), y = static_cast<float>(along);
    mesh.vertices = {1, 0, 0, 0, 1, 0, 0, 1, 4, 1, 0, 4, 0, 1, 0, x, 1, 0, x, 1, 4, 0, 1, 4};
    const Floats normals{1, 0, 0, 0, 1, 0, 0, 1, 0, 1, 0, 0, 0, -y, 0, 0, -y, 0, 0, -y, 0, 0, -y, 0};
    for (const int first : {0, 4})
      mesh.AddFace({}, {}, {{first, first + 1, first + 2, first + 3}}).IsPlanar = true;
    // Without normals, with them, with that of the plane, too, and with a zero among them.
    for (const int given : {0, 1, 2, 3}) {
      if (given > 0) mesh.normals = normals;
      if (given > 1) mesh.faces[1].FaceNormal[0] = 0, mesh.faces[1].FaceNormal[1] = -y;
      if (given > 2) std::fill_n(mesh.normals.begin() + 3, 3, 0.0F);
      CKvWSheetBody sheet;
      EXPECT_GT(sheet.CreateEntity(1, &shell, nullptr, nullptr), 0);
      EXPECT_EQ(sheet.SetVisualData(mesh.Body()), 0);
    }

    host.Read();
    ASSERT_EQ(host.bodies.size(), 4U);
    for (const CKvBodyTess* body : host.bodies) {
      ASSERT_EQ(body->GetEdgeCount(), 7);
      const bool isMade = body == host.bodies.front() || body == host.bodies.back();
      // Given normals don't tell on which side of the edge a face lies.
      EXPECT_EQ(dynamic_cast<const CKvEdgeGPInside&>(*body->GetEdge(6)).kind,
                along == 1 && isMade ? kSharp : kSmooth);
      EXPECT_TRUE(body->GetFace(1)->IsPlanar());
      EXPECT_EQ(body->GetFace(0)->IsPlanar(), isMade);
      if (isMade) continue;
      EXPECT_THAT(FloatsAt(body->GetNormal(0), 12),
                  Pointwise(FloatNear(0.02F), Floats(normals.begin(), normals.begin() + 12)));
    }
  }
}

// Whether a host gives them or not. Its edges need no ids, and short ones lie beside long ones.
TEST(PartVisualisation, EdgesOfASingleFaceHaveTheirOwnIds) {
  InEachRelease(Setting::kPart, [&](CgrHost& host, Release) {
    const ShapeHost shapes;
    const Polyhedron strip{{{0, 0, 0}, {10, 0, 0}, {10, 1, 0}, {0, 1, 0}}, {{0, 1, 2, 3}}};
    HostMesh mesh;
    for (const auto& [x, y, z] : strip.points)
      mesh.vertices.insert(mesh.vertices.end(), {float(x), float(y), float(z)});
    mesh.AddFace({}, {}, strip.faces);
    for (const bool givesEdges : {false, true}) {
      for (int i = 0; givesEdges && i < 4; ++i) mesh.AddIndexedEdge({i, (i + 1) % 4});
      const int shell = shapes.Shell(shapes.Faces(strip), false);
      CKvWSheetBody sheet;
      sheet.CreateEntity(1, &shell, nullptr, nullptr);
      EXPECT_EQ(sheet.SetVisualData(mesh.Body()), 0);
    }

    host.Read();
    ASSERT_EQ(host.bodies.size(), 2U);
    for (int i = 0; i < 4; ++i) {  // in the order of their ids
      const Floats found = PointsOf(*host.bodies[0]->GetEdge(i)),
                   given = PointsOf(*host.bodies[1]->GetEdge(i));
      for (std::size_t axis = 0; axis < 3; ++axis)
        EXPECT_EQ(found.at(axis) + found.at(axis + 3), given.at(axis) + given.at(axis + 3)) << i;
    }
  });
}

TEST(PartVisualisation, RoundSurfacesLieWhereTheyAre) {
  using std::numbers::pi;
  constexpr KvWVector kOrigin{10, 20, 30};
  // The axis is x. Each gives the distance from the surface and its normal, in a half plane through the axis.
  using Profile = std::array<double, 3> (*)(double radius, double height);
  const Profile profiles[] = {[](double r, double) {
                                return std::array{r - 2, 1.0, 0.0};
                              },
                              [](double r, double h) {
                                return std::array{r - 1 - h, std::sqrt(0.5), -std::sqrt(0.5)};
                              },
                              [](double r, double h) {
                                return std::array{r - h, std::sqrt(0.5), -std::sqrt(0.5)};
                              },
                              [](double r, double h) {
                                return std::array{std::hypot(r, h) - 3, r / 3, h / 3};
                              },
                              [](double r, double h) {
                                return std::array{std::hypot(r - 5, h) - 1, r - 5, h};
                              },
                              [](double r, double h) {
                                return std::array{std::hypot(r - 5, h) - 1, r - 5, h};
                              }};
  InEachRelease(Setting::kPart, [&](CgrHost& host, Release) {
    CKvWCylindricalSurface().CreateEntity({kOrigin, kAlongY, kAlongZ}, 2, 0, pi, -1, 4, true, nullptr);
    for (const double radius : {1, 0})
      CKvWConicalSurface().CreateEntity(kOrigin, kAlongY, kAlongZ, kAlongX, pi / 4, radius, 1, 3, 1, 4, true,
                                        nullptr);
    CKvWSphericalSurface().CreateEntity(kOrigin, kAlongY, kAlongZ, kAlongX, 3, 0, 2, -1, 1, true, nullptr);
    for (const double end : {3, -2})
      CKvWToroidalSurface().CreateEntity(kOrigin, kAlongY, kAlongZ, kAlongX, 5, 1, 0, 2, 1, end, true,
                                         nullptr, false);
    host.Read();
    ASSERT_EQ(host.bodies.size(), std::size(profiles));
    for (std::size_t i = 0; i < std::size(profiles); ++i) {
      SCOPED_TRACE(i);
      const CKvBodyTess& body = *host.bodies[i];
      const CKvFaceTess& face = *body.GetFace(0);
      ASSERT_EQ(body.GetVertexCount(), i < 3 ? 36 : 324);
      EXPECT_EQ(body.GetEdgeCount(), 4);
      double worst = 0;
      for (int j = 0; j < body.GetVertexCount(); ++j) {
        const float *at = body.GetVertex(j), *normal = body.GetNormal(j);
        const double y = at[1] - kOrigin.y, z = at[2] - kOrigin.z, radius = std::hypot(y, z);
        if (radius < 1e-3) continue;
        const auto [distance, outward, upward] = profiles[i](radius, at[0] - kOrigin.x);
        worst = std::max({worst, 100 * std::abs(distance), std::abs(normal[0] - upward),
                          std::abs((normal[1] * y + normal[2] * z) / radius - outward)});
      }
      EXPECT_LT(worst, 0.02);
      int turned = 0;
      ForEachTriangle(face, [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        const float *p = VertexOf(body, face, a), *q = VertexOf(body, face, b), *r = VertexOf(body, face, c);
        float sense = 0;
        for (int u = 0, v = 1, w = 2; u < 3; v = w, w = u++)
          sense += body.GetNormal(static_cast<int>(a))[u] *
                   ((q[v] - p[v]) * (r[w] - p[w]) - (q[w] - p[w]) * (r[v] - p[v]));
        turned += sense < -1e-4F;
      });
      EXPECT_EQ(turned, 0);
      MeshSummary mesh;
      mesh.Add(body);
      for (std::size_t axis = 0; axis < 3; ++axis) {
        EXPECT_NEAR(face.GetBoundingVector1()[axis] - face.GetBoundingVector2()[axis], mesh.box[axis], 1e-4);
        EXPECT_NEAR(face.GetBoundingVector1()[axis] + face.GetBoundingVector2()[axis], mesh.box[axis + 3],
                    1e-4);
      }
    }
  });
}

// Who measures a face takes its axis from there: a cone that opens downwards is no cone that opens upwards.
TEST(PartVisualisation, FacesTellTheDirectionOfTheirAxis) {
  constexpr float kQuarter = std::numbers::pi_v<float> / 4;
  const auto shape = [](std::string_view code, std::initializer_list<float> values) {
    ByteBuffer bytes(ByteOrder::kBig);
    for (const float value : values) bytes.F32(value);
    return std::string(code).append(bytes.Bytes().begin(), bytes.Bytes().end());
  };
  InEachRelease(Setting::kPart, [&](CgrHost& host, Release) {
    constexpr KvWVector kOrigin{1, 2, 3}, kDown{0, 0, -1};
    CKvWCylindricalSurface().CreateEntity({kOrigin, kAlongY, kAlongX}, 2, 0, 1, 0, 4, true, nullptr);
    CKvWConicalSurface().CreateEntity(kOrigin, kAlongY, kAlongX, kDown, kQuarter, 1, 0, 1, 0, 4, true,
                                      nullptr);
    CKvWToroidalSurface().CreateEntity(kOrigin, kAlongY, kAlongX, kDown, 5, 1, 0, 2, 1, 3, true, nullptr,
                                       false);
    host.Read();
    const std::string file = ReadWholeFile(host.path);
    EXPECT_THAT(file, HasSubstr(shape("33", {1, 2, 3, 0, 0, -2})));
    EXPECT_THAT(file, HasSubstr(shape("34", {1, 2, 4, 0, 0, -kQuarter})));
    EXPECT_THAT(file, HasSubstr(shape("38", {1, 2, 3, 0, 0, -5, 1})));
  });
}

TEST(PartVisualisation, CloudsShowTheirActivePointsAndTheirMeshes) {
  InEachRelease(Setting::kPart, [](CgrHost& host, Release) {
    KvWCloudPolygon polygon = Triangle();
    KvWCloudBody cloud;
    cloud.points = new KvWCloudPoints(*polygon.points);
    cloud.activations = new unsigned char[3]{};
    CKvWCloudOfPoint points;
    points.CreateEntity(&cloud, nullptr);
    cloud.activations[0] = cloud.activations[2] = 1;
    points.CreateEntity(&cloud, nullptr);
    points.SetColor({1, 2, 3});

    HostMesh shown(3);
    for (int i = 0; i < 2; ++i) shown.AddFace({0, 1, 2});
    std::ranges::fill(shown.faces[1].Color, static_cast<unsigned char>(7));
    CKvWCloudMesh mesh;
    for (const bool isPainted : {false, true}) {
      mesh.CreateEntity(&polygon, nullptr);
      EXPECT_EQ(mesh.SetVisualData(HostMesh(3).Body()), -7001);
      EXPECT_EQ(mesh.SetVisualData(shown.Body()), 0);
      if (isPainted) mesh.SetColor({4, 5, 6});
    }

    host.Read();
    ASSERT_EQ(host.bodies.size(), 3U);
    ASSERT_EQ(host.bodies[0]->GetPointCount(), 2);
    EXPECT_THAT(FloatsAt(host.bodies[0]->GetPoint(1)->GetCoordinates()), ElementsAre(0, 1, 0));
    EXPECT_THAT(host.bodies[0]->GetPoint(1)->GetColor(), ElementsAre(1, 2, 3));
    EXPECT_THAT(host.bodies[1]->GetFace(0)->GetColor(), ElementsAre(190, 155, 105));
    EXPECT_THAT(host.bodies[2]->GetFace(0)->GetColor(), ElementsAre(4, 5, 6));
    for (const int i : {1, 2}) EXPECT_THAT(host.bodies[i]->GetFace(1)->GetColor(), ElementsAre(7, 7, 7));
  });
}

TEST(PartVisualisation, APictureOfARefusedMeshStandsInThePart) {
  CgrHost host(Setting::kPart, kR32);
  CKvWCloudMesh mesh;
  EXPECT_EQ(mesh.CreateEntity(nullptr, nullptr), -6017);
  HostMesh shown(3);
  shown.AddFace({0, 1, 2});
  EXPECT_EQ(mesh.SetVisualData(shown.Body()), 0);
  host.Read();
  EXPECT_EQ(host.bodies.size(), 1U);
}

TEST(PartVisualisation, AMeshHasTheColourOfASetAboveItsOwn) {
  InEachRelease(Setting::kPart, [](CgrHost& host, Release) {
    const int colored = NewSet(host, 0, [](KvWBodyProp& set) { set.color = {1, 2, 3}; });
    NewSet(host, colored, [](KvWBodyProp&) {});
    KvWCloudPolygon polygon = Triangle();
    HostMesh shown(3);
    shown.AddFace({0, 1, 2});
    CKvWCloudMesh mesh;
    mesh.CreateEntity(&polygon, nullptr);
    EXPECT_EQ(mesh.SetVisualData(shown.Body()), 0);
    EXPECT_EQ(mesh.SetTransparency(100), 0);
    EXPECT_EQ(host.Close(), 1);

    const std::unique_ptr<CKvPart> part = OpenWithPicture(host.path);
    ASSERT_NE(part, nullptr);
    const auto body = part->GetCloudBody(0);
    const auto member = body->GetMember(0);
    for (const CKvEntity* entity : std::initializer_list<const CKvEntity*>{body.get(), member.get()}) {
      KvRgb color;
      bool isSet = false;
      EXPECT_EQ(entity->GetColor(color, isSet), 1);
      EXPECT_THAT((std::array{color.red, color.green, color.blue}), ElementsAre(1, 2, 3));
      EXPECT_TRUE(isSet);
    }
    std::int32_t transparency = 0;
    EXPECT_TRUE(member->GetTransparency(transparency));
    EXPECT_EQ(transparency, 100);
  });
}

// Its numbers for them may be those under which the file knows faces of solids.
TEST(PartVisualisation, AHostNumbersTheFacesOfAMeshAsItLikes) {
  InEachRelease(Setting::kPart, [](CgrHost& host, Release) {
    const ShapeHost shapes;
    const int lump = shapes.Lump({shapes.Shell(shapes.Faces(Box(), {.onFace = [](CKvWFace& face, int) {
                                                              face.SetColor({200, 0, 0});
                                                            }}))});
    CKvWSolidBody().CreateEntity(1, &lump, nullptr, "Block", false);

    KvWCloudPolygon polygon = Triangle();
    HostMesh shown(3);
    for (int id = 0; id < 1000; ++id) shown.AddFace({0, 1, 2}).FaceID = id;
    for (KvWFaceTess& face : shown.faces) std::ranges::fill(face.Color, static_cast<unsigned char>(7));
    CKvWCloudMesh mesh;
    mesh.CreateEntity(&polygon, nullptr);
    EXPECT_EQ(mesh.SetVisualData(shown.Body()), 0);

    host.Read();
    const CKvBodyTess& body = *host.bodies.back();
    ASSERT_EQ(body.GetFaceCount(), 1000);
    for (int i = 0; i < 1000; ++i) EXPECT_THAT(body.GetFace(i)->GetColor(), ElementsAre(7, 7, 7)) << i;

    const std::unique_ptr<CKvPart> part = OpenWithPicture(host.path);
    ASSERT_NE(part, nullptr);
    int redFaces = 0;
    for (const CKvGroup* group : part->GetBodyGroups()) {
      for (const auto& member : group->GetMembers()) {
        const auto* solid = dynamic_cast<const CKvSolid*>(member.get());
        if (solid == nullptr) continue;
        const auto volume = solid->GetBody(0);
        const auto skin = volume->GetSkin(0);
        for (const auto& face : skin->GetFaces()) {
          KvRgb color;
          bool isSet = false;
          face->GetColor(color, isSet);
          redFaces += color.red == 200 && color.green == 0;
        }
      }
    }
    EXPECT_EQ(redFaces, 6);
  });
}

TEST(PartVisualisation, HiddenSetsTakeAllAlongAndDeepOnesLoseNothing) {
  CgrHost host(Setting::kPart, kR32);
  const int hidden = NewSet(host, 0, [](KvWBodyProp& set) { set.visibility = KvW_HIDE; });
  NewSet(host, hidden, [](KvWBodyProp&) {});
  CKvWPoint3D().CreateEntity({}, nullptr);
  for (int depth = 0, parent = 0; depth < 300; ++depth) {
    parent = NewSet(host, parent, [](KvWBodyProp&) {});
    CKvWPoint3D().CreateEntity({1, 1, 1}, nullptr);
  }
  host.Read();
  EXPECT_EQ(host.bodies.size(), 300U);
}

// A part body cannot hold an axis system, which then stands beside it.
TEST(PartVisualisation, TheLooksOfTheFirstBodyAreItsOwn) {
  const ScratchDirectory folder;
  const std::string path = folder.File("a.CATPart");
  const RunningSession session;
  KvWBodyProp first;
  first.bodyType = 2;
  first.color = {1, 2, 3};
  first.visibility = KvW_HIDE;
  session.Module().InitializeCATPart(&first, KvWV5Rx(22), true);
  const int id = session.Module().CreateV5File(path.c_str(), false);
  session.Module().SetDefaultPlanesOff();
  CKvWAxisSystem().CreateEntity({}, kAlongX, kAlongY, kAlongZ, nullptr, true);
  CKvWPoint3D().CreateEntity({}, nullptr);
  ASSERT_EQ(session.Module().CloseV5File(id), 1);
  WholeDocument part(path);
  ASSERT_EQ(part.GetCgr()->GetBodyCount(), 2);
  for (int i = 0; i < 2; ++i) {
    const CKvPointTess* point = part.GetCgr()->GetBody(i)->GetPoint(0);
    EXPECT_THAT(point->GetColor(), ::testing::Not(ElementsAre(1, 2, 3))) << i;
  }
}

// The ambient colour tells them apart.
TEST(PartVisualisation, ShowsMaterials) {
  InEachRelease(Setting::kPart, [](CgrHost& host, Release) {
    const ShapeHost shapes;
    const auto material = [](int red, int mode) {
      KvWMaterial made;
      made.inheritanceMode = KvWMaterialInheritanceMode(mode);
      made.rendering.lighting.ambientColor = {red, 102, 255};
      made.rendering.lighting.roughness = 0.125;
      made.rendering.lighting.reflectivity = 0.25;
      return made;
    };
    HostMesh mesh(8);
    mesh.AddFace({0, 1, 2});
    const auto addSheet = [&](KvWMaterial given) {
      const int shell = shapes.Shell(shapes.Faces({Box().points, {Box().faces[0]}}), false);
      CKvWSheetBody sheet;
      sheet.CreateEntity(1, &shell, nullptr, nullptr);
      EXPECT_EQ(sheet.SetVisualData(mesh.Body()), 0);
      EXPECT_EQ(sheet.SetMaterial(&given), 0);
    };
    NewSet(host, 0, [](KvWBodyProp&) {});
    addSheet(material(51, 0));
    const KvWMaterial ofSet = material(153, 0);
    NewSet(host, 0, [&](KvWBodyProp& set) { set.SetMaterial(&ofSet); });
    addSheet(material(51, 0));
    addSheet(material(51, 2));
    for (const bool isVolume : {true, false}) {
      const int lump = shapes.Lump({shapes.Shell(shapes.Faces(Box()))});
      CKvWSolidBody solid;
      solid.CreateEntity(1, &lump, nullptr, nullptr, isVolume);
      EXPECT_EQ(solid.SetVisualData(mesh.Body()), 0);
      KvWMaterial own = material(204, 2);
      EXPECT_EQ(solid.SetMaterial(&own), 0);
    }

    host.Read();
    std::vector<float> reds;
    for (const CKvBodyTess* body : host.bodies) {
      const CKvMaterialInheritance* shown = body->GetMaterial();
      ASSERT_NE(shown, nullptr);
      reds.push_back(shown->GetColor1()[0]);
      EXPECT_THAT(FloatsAt(&shown->GetColor1()[1], 2), ElementsAre(0.4F, 1));
      EXPECT_FLOAT_EQ(shown->GetCoefficient1(), 0.5F) << "one less the cube root of the roughness";
      EXPECT_EQ(shown->GetCoefficient6(), 0.25F);
    }
    EXPECT_THAT(reds, ElementsAre(0.2F, 0.6F, 0.2F, 0.8F, 0.8F));
  });
}

TEST(PartVisualisation, OnlyOnceItIsSwitchedOn) {
  const ScratchDirectory folder;
  const std::string path = folder.File("a.CATPart");
  for (const bool isSwitchedOn : {false, true}) {
    const RunningSession session;
    session.Module().InitializeCATPart(PartOptions(path, kR32).bodyProperties, KvWV5Rx(22), false);
    const int id = session.Module().CreateV5File(path.c_str(), false);
    session.Module().SetDefaultPlanesOff();
    CKvWPoint3D().CreateEntity({}, nullptr);
    if (isSwitchedOn) session.Module().EnableVisualization();
    CKvWPoint3D().CreateEntity({1, 1, 1}, nullptr);
    ASSERT_EQ(session.Module().CloseV5File(id), 1);
    ExpectSoundPart(path);
    WholeDocument part(path);
    EXPECT_EQ(part.GetCgr() == nullptr ? -1 : part.GetCgr()->GetBodyCount(), isSwitchedOn ? 1 : -1);
  }
}

// Ours say 1101730, and those that V5 saved 1101720. In older releases the last digits tell another form of
// faces.
TEST(PartVisualisation, PartsOfV5R17OpenWithEitherVersion) {
  const ScratchDirectory folder;
  const std::string path = folder.File("a.CATPart");
  const RunningSession session;
  session.Module().InitializeCATPart(PartOptions(path, kR17).bodyProperties, KvWV5Rx(7), false);
  const int id = session.Module().CreateV5File(path.c_str(), false);
  session.Module().EnableVisualization();
  const ShapeHost shapes;
  const Polyhedron box = Box();
  const int lump = shapes.Lump({shapes.Shell(shapes.Faces(box))});
  CKvWSolidBody solid;
  solid.CreateEntity(1, &lump, nullptr, nullptr, false);
  HostMesh mesh(8);
  for (const auto& face : box.faces) mesh.AddFace({}, {}, {face});
  EXPECT_EQ(solid.SetVisualData(mesh.Body()), 0);
  ASSERT_EQ(session.Module().CloseV5File(id), 1);

  std::string content = ReadWholeFile(path);
  const auto letters = [](std::uint32_t number) {
    const std::vector<std::uint8_t> bytes = ByteBuffer().U32(number).Take();
    return std::string(bytes.begin(), bytes.end());
  };
  const std::size_t version = content.find(letters(1101730));
  ASSERT_NE(version, std::string::npos);
  WriteWholeFile(path, content.replace(version, 4, letters(1101720)));
  WholeDocument part(path);
  EXPECT_EQ(part.GetFailure(), "");
  ASSERT_NE(part.GetCgr(), nullptr);
  EXPECT_EQ(part.GetCgr()->GetBodyCount(), 4) << "three planes and a solid";
}

TEST(PartVisualisation, ShowsTheHostsPictureOfAnOlderBody) {
  const ScratchDirectory folder;
  const std::string path = folder.File("a.CATPart");
  for (const bool areFacesNamed : {false, true}) {
    SCOPED_TRACE(areFacesNamed);
    const RunningSession session;
    session.Module().InitializeCATPart(PartOptions(path, kR32).bodyProperties, KvWV5Rx(22), false);
    const int id = session.Module().CreateV5File(path.c_str(), false);
    session.Module().SetDefaultPlanesOff();
    const ShapeHost shapes;
    const Polyhedron box = Box();
    const std::vector<int> faces = shapes.Faces(box, {.onFace = [](CKvWFace& face, int position) {
                                                  if (position == 1) face.SetColor({9, 8, 7});
                                                  if (position == 2) face.SetTransparency(200);
                                                }});
    HostMesh mesh(8);
    for (std::size_t i = 0; i < faces.size(); ++i)
      mesh.AddFace({}, {}, {box.faces[i]}).FaceID = areFacesNamed ? faces[i] : -1;
    const int lump = shapes.Lump({shapes.Shell(faces)});
    CKvWSolidBody solid;
    solid.CreateEntity(1, &lump, nullptr, nullptr, false);
    solid.SetColor({10, 20, 30});
    solid.SetTransparency(100);
    session.Module().EnableVisualization();
    EXPECT_EQ(solid.SetVisualData(mesh.Body()), 0);
    ASSERT_EQ(session.Module().CloseV5File(id), 1);

    WholeDocument part(path);
    ASSERT_NE(part.GetCgr(), nullptr);
    ASSERT_EQ(part.GetCgr()->GetBodyCount(), 1);
    const CKvBodyTess& body = *part.GetCgr()->GetBody(0);
    EXPECT_EQ(body.GetFaceCount(), 6);
    EXPECT_THAT(body.GetFace(0)->GetColor(), ElementsAre(10, 20, 30));
    EXPECT_THAT(body.GetFace(1)->GetColor(), ElementsAre(9, 8, 7));
    EXPECT_EQ(body.GetFace(1)->GetTransparency(), 100);
    EXPECT_EQ(body.GetFace(2)->GetTransparency(), 200);
    const CKvRep3D& holder = LastOf(*part.GetCgr()->GetRootRep());
    const auto idOf = [](const CKvRep& rep) { return dynamic_cast<const CKvRepCollection&>(rep).GetId(); };
    constexpr std::uint32_t kSolid = 16, kItsPartBody = 17;
    EXPECT_EQ(std::pair(idOf(holder), idOf(LastOf(holder))), std::pair(kItsPartBody, kSolid));
  }
}

}  // namespace
}  // namespace norvlumo::testing
