// Edges as their hosts make them: in the old method, with pcurves that several share, and of edge curves that
// are made again.
#include "norvlumo/entities/bodies/body.h"
#include "norvlumo/entities/bodies/body_shape.h"
#include "norvlumo/part/geometry/shell_build.h"
#include "tests/entities/geometry/geometry_fixture.h"
#include "tests/support/host_mesh.h"
#include "tests/support/made_annotations.h"

namespace norvlumo::testing {
namespace {

// In the old method: a triangle, with lines on its plane.
struct HostTriangle {
  HostTriangle(const HostPart& part, double x) : plane(part.Plane()) {
    const KvWLimit corners[] = {{x, 0}, {x + 9, 0}, {x, 9}};
    for (int i = 0; i < 3; ++i)
      curves[i] = part.EdgeCurve({lines[i] = part.Line(plane, corners[i], corners[(i + 1) % 3])});
  }
  // Relies on the numbers that follow each edge curve: curves[i] + 1 is taken as its start and
  // curves[i] + 2 as its end. Vertex i joins the start of curve i with the end of the curve before
  // it; for i = 0 these are curves[0] + 1 and curves[2] + 2, both at corner 0.
  void MakeEdges() {
    int vertices[3];
    for (int i = 0; i < 3; ++i)
      vertices[i] = CKvWVertex().CreateEntity(2, std::array{curves[i] + 1, curves[(i + 2) % 3] + 2}.data());
    for (int i = 0; i < 3; ++i)
      edges[i] = CKvWEdge().CreateEntity(curves[i], vertices[i], vertices[(i + 1) % 3]);
  }
  // Call it after MakeEdges, since the loop reads edges, which hold nothing definite before. The
  // caller brings the handle, so that it can go on to colour the face with it after this returns.
  void MakeFace(CKvWFace& handle) {
    const int loop = CKvWLoop().CreateEntity(3, lines, edges, plane, true, true, kForward, kForward);
    face = handle.CreateEntity(plane, 1, &loop, true);
  }

  static constexpr bool kForward[] = {true, true, true};
  int plane, face = 0, lines[3], curves[3], edges[3];
};

TEST(HostEdges, TheOldMethodTakesTheHostsVerticesAndEdges) {
  HostPart part(kR22, Mode::kSession, true);
  HostTriangle triangle(part, 0);
  EXPECT_EQ(CKvWFace().CreateEntity(triangle.plane, 1, triangle.lines, true), -1);
  CKvWFace handle;
  triangle.MakeEdges();
  triangle.MakeFace(handle);
  const int face = triangle.face;
  const bool* forward = HostTriangle::kForward;
  // The colour goes through the handle that made the face and turns up again in the picture at the
  // end. The transparency of 9 is refused and must not disturb it.
  EXPECT_EQ(handle.SetColor({1, 2, 3}), 0);
  EXPECT_EQ(handle.SetTransparency(9), -1);
  // One shell can't take the face twice, but two shells can take it once each: the first goes into
  // the sheet, the other into the volume. When both bodies have been made, a further shell over
  // the same face is refused too.
  EXPECT_EQ(CKvWShell().CreateEntity(2, std::array{face, face}.data(), forward), -5049);
  const int shell = CKvWShell().CreateEntity(1, &face, forward),
            other = CKvWShell().CreateEntity(1, &face, forward);
  CKvWSheetBody body;
  const int sheet = body.CreateEntity(1, &shell, nullptr, nullptr);
  EXPECT_GT(CKvWVolume().CreateEntity(1, &other), 0) << "where each face may have edges of its own";
  EXPECT_EQ(CKvWShell().CreateEntity(1, &face, forward), -1);
  EXPECT_EQ(part.inside->entityLiterals.size(), 1U);
  part.allowsSpareRecords = true;
  HostMesh mesh(3);
  mesh.AddFace({0, 1, 2}).FaceID = face;
  EXPECT_EQ(body.SetVisualData(mesh.Body()), 0);

  CKvCgr& picture = *part.Read().GetCgr();
  EXPECT_THAT(picture.GetBody(picture.GetBodyCount() - 1)->GetFace(0)->GetColor(), ElementsAre(1, 2, 3));
  EXPECT_THAT(part.Cells(sheet), HasCells(1, 3, 3));
  // Ends are listed for each edge, so a corner turns up twice: (9, 0, 0) is the end of edge 0 and
  // the start of edge 1.
  EXPECT_THAT(part.Ends(sheet), Contains(IsAt({9, 0, 0})).Times(2));
}

// Its host names lines by their edge curves, and gives them more points than the triangles have.
TEST(HostEdges, PicturesShowTheEdgesOfTheOldMethodOnce) {
  HostPart part(kR22, Mode::kSession, true);
  HostTriangle triangles[] = {{part, 0}, {part, 20}};
  CKvWSheetBody body;
  HostMesh mesh(0);
  std::vector<int> faces, edges;
  // The faces stand in another order than their edges.
  triangles[1].MakeEdges();
  triangles[0].MakeEdges();
  for (HostTriangle& triangle : triangles) {
    CKvWFace handle;
    triangle.MakeFace(handle);
    // This and the next value come from the number of faces so far and must be taken before the
    // push_back below: 0 and 0 for the first triangle, 20 and 3 for the second. This x matches the
    // one its HostTriangle was made with.
    const float x = 20.0F * static_cast<float>(faces.size());
    const int first = 3 * static_cast<int>(faces.size());
    mesh.vertices.insert(mesh.vertices.end(), {x, 0, 0, x + 9, 0, 0, x, 9, 0});
    mesh.AddFace({first, first + 1, first + 2}).FaceID = triangle.face;
    mesh.AddEdge({x, 0, 0, x + 4, 0, 0, x + 9, 0, 0}).edgeIdentifier = triangle.curves[0];
    mesh.AddEdge({x + 9, 0, 0, x + 4, 5, 0, x, 9, 0}).edgeIdentifier = triangle.curves[1];
    mesh.AddEdge({x, 9, 0, x, 4, 0, x, 0, 0}).edgeIdentifier = triangle.curves[2];
    faces.push_back(triangle.face);
    edges.insert(edges.end(), std::begin(triangle.edges), std::end(triangle.edges));
  }
  const int shell = CKvWShell().CreateEntity(2, faces.data(), HostTriangle::kForward);
  EXPECT_GT(body.CreateEntity(1, &shell, nullptr, nullptr), 0);
  EXPECT_EQ(body.SetVisualData(mesh.Body()), 0);
  CKvCgr& picture = *part.Read().GetCgr();
  const CKvBodyTess& shown = *picture.GetBody(picture.GetBodyCount() - 1);
  std::vector<int> inPicture;
  for (int i = 0; i < shown.GetEdgeCount(); ++i)
    inPicture.push_back(static_cast<int>(shown.GetEdge(i)->GetId()));
  // The mesh named its lines by edge curves, yet the picture has to give the numbers of the edges.
  // The comparison ignores order but not repeats, so an edge shown twice fails.
  EXPECT_THAT(inPicture, ::testing::UnorderedElementsAreArray(edges));
}

// Faces without numbers have their turns there. Among several shells the older faces come first.
TEST(HostEdges, PicturesFollowTheOrderOfTheShell) {
  HostPart part(kR22, Mode::kSession, true);
  HostTriangle triangles[] = {{part, 0}, {part, 20}, {part, 40}, {part, 60}};
  for (HostTriangle& triangle : triangles) triangle.MakeEdges();
  for (HostTriangle& triangle : triangles) {
    CKvWFace handle;
    triangle.MakeFace(handle);
  }
  std::vector<int> shells;
  // The first shell holds triangles 3 and 2, the second 0 and 1, so the order of the shells goes
  // against the age of their faces.
  for (const auto& [first, second] : {std::pair(3, 2), std::pair(0, 1)}) {
    const int faces[] = {triangles[first].face, triangles[second].face};
    shells.push_back(CKvWShell().CreateEntity(2, faces, HostTriangle::kForward));
  }
  HostMesh mesh;
  // The mesh has to match this order: 0 and 1 from the shell with the older faces, then 3 before 2
  // as their own shell has them.
  for (const float x : {0, 20, 60, 40}) {
    const int first = static_cast<int>(mesh.vertices.size()) / 3;
    mesh.vertices.insert(mesh.vertices.end(), {x, 0, 0, x + 9, 0, 0, x, 9, 0});
    mesh.AddFace({first, first + 1, first + 2});
  }
  CKvWSheetBody body;
  EXPECT_GT(body.CreateEntity(2, shells.data(), nullptr, nullptr), 0);
  EXPECT_EQ(body.SetVisualData(mesh.Body()), 0);

  CKvCgr& picture = *part.Read().GetCgr();
  const CKvBodyTess& shown = *picture.GetBody(picture.GetBodyCount() - 1);
  for (int i = 0; i < 4; ++i) {
    const CKvFaceTess& face = *shown.GetFace(i);
    EXPECT_EQ(static_cast<int>(face.GetId()), triangles[i].face);
    // The middle of the box in x shows that the right triangle came with the number. Triangle 2
    // lies at 40 with legs of 9, which gives 44.5; with triangle 3 in its place it would be 64.5.
    EXPECT_EQ(face.GetBoundingVector1()[0], 20.0F * static_cast<float>(i) + 4.5F);
  }
}

// A shell left it out, and its records were passed over.
TEST(HostEdges, TheOldMethodFindsAnEdgeThatWasLeftOut) {
  HostPart part(kR22, Mode::kSession);
  const int plane = part.Plane();
  // The first side is only 0.0005 long; it is the one that the shell leaves out, which is why the
  // sheet has two edges in the end.
  const KvWLimit corners[] = {{0, 0}, {0, 0.0005}, {9, 0}};
  std::vector<int> triangle, curves;
  for (int i = 0; i < 3; ++i) {
    triangle.push_back(part.Line(plane, corners[i], corners[(i + 1) % 3]));
    curves.push_back(part.EdgeCurve({triangle.back()}));
  }
  int further[2];
  for (const int end : {0, 1}) further[end] = CKvWPOEC().CreateEntity(curves[0], KvWParamType(end));
  const int sheet = part.Sheet(part.Shell(part.Faces({triangle}), false));
  // Both points lie on the short edge curve, at its start and its end, so its whole length shrinks
  // to one vertex.
  const int vertex = CKvWVertex().CreateEntity(2, further);
  const int line = part.Line(plane, corners[1], corners[2]), curve = part.EdgeCurve({line});
  const int ends[] = {curve + 1, curve + 2}, other = CKvWVertex().CreateEntity(2, ends);
  const int edge = CKvWEdge().CreateEntity(curve, other, other);
  // One edge stands for both pcurves, and the second of them is the short line that the shell left
  // out.
  const int pcurves[] = {line, triangle[0]}, edges[] = {edge, edge};
  const bool forward[] = {true, true};
  const int loop = CKvWLoop().CreateEntity(2, pcurves, edges, plane, true, true, forward, forward);
  part.allowsSpareRecords = true;
  part.Read();
  EXPECT_THAT(part.Cells(sheet), HasCells(1, 2, 2));
  EXPECT_THAT(part.Below(vertex)[record_type::kPointOnEdgeCurve], ElementsAre(further[0], further[1]));
  EXPECT_THAT(part.Below(loop)[record_type::kEdgeLine], ElementsAre(triangle[0], line));
}

// Loops of the new method can't tell two stretches of a pcurve apart.
TEST(HostEdges, EachEdgeTakesPcurvesOfItsOwn) {
  // Edge curves measure the circle by arc length, not by angle: half of it is pi * 10, about 31.4,
  // while the arc itself is made from 0 to 2 * pi.
  constexpr double kRadius = 10, kHalf = pi * kRadius;
  for (const Mode mode : {Mode::kInterface, Mode::kSession}) {
    HostPart part(kR32, mode);
    const int plane = part.Plane();
    const int circle = part.New<CKvWEdgeArc>()->CreateEntity(plane, {}, {1, 1}, kRadius, {0, 2 * pi}, 1);
    const std::vector<int> halfDisc{circle, part.Line(plane, {-kRadius, 0}, {kRadius, 0})};
    part.EdgeCurve({circle}, {0, kHalf});
    part.EdgeCurve({halfDisc[1]});
    const int sheet = part.Sheet(part.Shell(part.Faces({halfDisc}), false));
    // In turn the other half, the same backwards, the whole circle and a piece that stops 1 short.
    // Each new edge curve makes the loop fail, so it must be taken back before the next is tried.
    for (const KvWLimit& other :
         {KvWLimit{kHalf, 2 * kHalf}, {2 * kHalf, kHalf}, {0, 2 * kHalf}, {0, kHalf - 1}}) {
      EXPECT_GT(part.EdgeCurve({circle}, other), 0);
      EXPECT_EQ(part.Loop(halfDisc), -5044) << other.first << " " << other.second;
      EXPECT_EQ(part.Shell({}), -5074);  // takes the edge curve back
    }
    // The same half as in the sheet but run the other way, which is accepted: the stretch has to
    // agree, not its direction.
    part.EdgeCurve({circle}, {kHalf, 0});
    EXPECT_GT(part.Loop(halfDisc), 0);
    part.allowsSpareRecords = true;
    part.Read();
    EXPECT_THAT(part.Cells(sheet), HasCells(1, 2, 2));
  }
}

// The loops come before the second half of their circle.
TEST(HostEdges, OneLoopTakesThePcurveThatSeveralEdgesShare) {
  constexpr double kRadius = 10, kHalf = pi * kRadius;
  for (const int count : {1, 2}) {
    HostPart part;
    const int plane = part.Plane();
    const int circle = part.New<CKvWEdgeArc>()->CreateEntity(plane, {}, {1, 1}, kRadius, {0, 2 * pi}, 1);
    const int lines[] = {part.Line(plane, {-kRadius, 0}, {kRadius, 0}),
                         part.Line(plane, {-kRadius, 0}, {kRadius, 0})};
    part.EdgeCurve({circle}, {0, kHalf});
    part.EdgeCurve({lines[0], lines[1]});
    std::vector<int> faces = part.Faces({{circle, lines[0]}});
    if (count == 2) faces.push_back(part.Faces({{-circle, -lines[1]}}).front());
    part.EdgeCurve({circle}, {kHalf, 2 * kHalf}, {},
                   [](CKvWEdgeCurve& edge) { EXPECT_EQ(edge.SetPublication("Other half"), 0); });
    const int shell = part.Shell(faces, false);
    // With two faces both loops would need the one circle, which is refused; a single face takes
    // it. Either way the second half, which no loop uses, must not publish its name.
    if (count == 2) {
      EXPECT_EQ(shell, -5044);
    } else {
      EXPECT_GT(part.Sheet(shell), 0);
    }
    EXPECT_FALSE(part.inside->IsPublishedName("Other half"));
    part.allowsSpareRecords = true;
    part.Read();
  }
}

// Kernels have a circle once.
TEST(HostEdges, TheOldMethodTakesADiscWithBothHalvesOnOneCircle) {
  constexpr double kRadius = 10, kHalf = pi * kRadius;
  HostPart part(kR32, Mode::kSession);
  const int plane = part.Plane();
  const int circle = part.New<CKvWEdgeArc>()->CreateEntity(plane, {}, {1, 1}, kRadius, {0, 2 * pi}, 1);
  const int curves[] = {part.EdgeCurve({circle}, {0, kHalf}), part.EdgeCurve({circle}, {kHalf, 2 * kHalf})};
  int vertices[2], edges[2];
  // Vertex 0 joins the start of the first half with the end of the second at (10, 0), vertex 1 the
  // two other ends at (-10, 0).
  for (const int half : {0, 1})
    vertices[half] = CKvWVertex().CreateEntity(2, std::array{curves[half] + 1, curves[1 - half] + 2}.data());
  for (const int half : {0, 1})
    edges[half] = CKvWEdge().CreateEntity(curves[half], vertices[half], vertices[1 - half]);
  const int pcurves[] = {circle, circle};
  const bool forward[] = {true, true};
  const int loop = CKvWLoop().CreateEntity(2, pcurves, edges, plane, true, true, forward, forward);
  const int face = CKvWFace().CreateEntity(plane, 1, &loop, true);
  const int sheet = part.Sheet(CKvWShell().CreateEntity(1, &face, forward));
  part.Read();
  EXPECT_THAT(part.Cells(sheet), HasCells(1, 2, 2));
  EXPECT_THAT(part.Ends(sheet), ElementsAre(IsAt({kRadius, 0, 0}), IsAt({-kRadius, 0, 0}),
                                            IsAt({-kRadius, 0, 0}), IsAt({kRadius, 0, 0})));
}

// Sheets of the faces of a cube, whose edge curves have a pcurve on each side. Volumes take nothing.
TEST(HostEdges, WhatIsSaidOfAnEdgeCurveThatIsMadeAgainGoesToItsOwnSheet) {
  for (const bool isVolume : {false, true}) {
    HostPart part;
    const std::vector<std::vector<int>> loops = part.Boundaries(Box());
    std::vector<int> cubes;
    const auto makeCubes = [&] {
      const int lump = part.Lump({part.Shell(part.Faces(loops))});
      for (int i = 0; i < 2; ++i) {
        cubes.push_back(
            part.New<CKvWSolidBody>(HostPart::kPartBody)->CreateEntity(1, &lump, nullptr, nullptr, isVolume));
      }
    };
    // Cubes that are volumes come only after the edge curves are made again, when they could take
    // the names before the sheets do; the others are made here, before there are any names.
    if (!isVolume) makeCubes();
    std::map<std::string, std::size_t> faces;
    std::vector<std::vector<int>> curves(loops.size());
    for (std::size_t i = 0; i < loops.size(); ++i) {
      for (const int pcurve : loops[i]) {
        // The size of the map counts the edges, so names run from Edge.0 to Edge.23, and each
        // leads to the face whose sheet must get it.
        const std::string name = "Edge." + std::to_string(faces.size());
        faces[name] = i;
        curves[i].push_back(part.EdgeCurve({std::abs(pcurve)}, {0, 1}, {}, [&](CKvWEdgeCurve& edge) {
          EXPECT_EQ(edge.SetPublication(name.c_str()), 0);
          KvWDrwText note = MakeText(name);
          EXPECT_GT(edge.SetAnnotation(&note), 0);
        }));
      }
    }
    if (isVolume) makeCubes();
    std::vector<int> sheets;
    for (const std::vector<int>& loop : loops)
      sheets.push_back(part.Sheet(part.Shell(part.Faces({loop}), false)));
    // A name is erased once found, so the map must be empty at the end, and a name published twice
    // makes at() throw.
    for (const ElementReference& edge : part.inside->publications) {
      EXPECT_EQ(edge.featureId, part.inside->GetEntity(sheets[faces.at(edge.name)])->SpecId()) << edge.name;
      faces.erase(edge.name);
    }
    EXPECT_TRUE(faces.empty());

    // By which edge a picture of a body shows each edge curve.
    std::vector<std::pair<int, int>> shown;
    // The numbers are worked out before Read and compared after it with the edges stored below
    // each body.
    const auto show = [&](int body, const std::vector<int>& ofBody) {
      const auto& entity = dynamic_cast<const BodyEntity&>(*part.inside->GetEntity(body));
      const SolidCells cells = CellsInPicture(*part.inside, entity.Shells());
      for (const int curve : ofBody) shown.emplace_back(body, cells.IdOfEdge(curve));
    };
    for (std::size_t i = 0; i < sheets.size(); ++i) {
      show(sheets[i], curves[i]);
      if (isVolume) show(cubes[0], curves[i]);
    }
    part.allowsSpareRecords = true;
    part.Read();
    for (const auto& [body, edge] : shown) EXPECT_TRUE(part.Below(body)[record_type::kEdge].contains(edge));
    EXPECT_EQ(SurveyDocument(part.Path())["annotations"].Elements().size(), 24U);
  }
}

// Two walls stand on one line of a floor that stays behind.
TEST(HostEdges, WhatIsSaidOfAnEdgeCurveThatIsMadeAgainGoesToTheOneWithItsPcurves) {
  for (const bool isFloorFirst : {false, true}) {
    HostPart part;
    const int floor = part.Line(part.Plane(), {0, 0}, {9, 0});
    const auto makeLower = [&](int pcurve, const char* name) {
      part.EdgeCurve(
          isFloorFirst ? std::vector{floor, pcurve} : std::vector{pcurve, floor}, {0, 1}, {0, 1},
          [&](CKvWEdgeCurve& edge) { EXPECT_EQ(name == nullptr ? 0 : edge.SetPublication(name), 0); });
    };
    std::vector<std::vector<int>> walls;
    for (const double height : {9, -9}) {
      const int plane = part.Plane({{}, kX, kZ});
      const KvWLimit corners[] = {{0, 0}, {9, 0}, {0, height}};
      std::vector<int>& wall = walls.emplace_back();
      for (int i = 0; i < 3; ++i) wall.push_back(part.Line(plane, corners[i], corners[(i + 1) % 3]));
      makeLower(wall[0], nullptr);
      for (const int i : {1, 2}) part.EdgeCurve({wall[i]});
    }
    // The edge curve of the first wall lies on the floor line too, so only the wall's own line can
    // tell which sheet gets the name.
    makeLower(walls[1][0], "Second");
    for (const std::vector<int>& wall : walls) {
      part.Sheet(part.Shell(part.Faces({wall}), false));
      EXPECT_EQ(part.inside->IsPublishedName("Second"), &wall == &walls[1]);
    }
    part.allowsSpareRecords = true;
    part.Read();
  }
}

// Loops take the first, old edges their own. Another body has the first already.
TEST(HostEdges, WhatIsSaidOfAnEdgeCurveThatIsMadeAgainIsKept) {
  HostPart part(kR32, Mode::kSession);
  HostTriangle triangle(part, 0);
  const std::vector<int> loop(std::begin(triangle.lines), std::end(triangle.lines));
  const auto makeAgain = [&](const char* name) {
    return part.EdgeCurve({triangle.lines[0]}, {0, 1}, {},
                          [&](CKvWEdgeCurve& edge) { EXPECT_EQ(edge.SetPublication(name), 0); });
  };
  const auto makeShell = [&] { return part.Shell(part.Faces({loop}), false); };
  const auto makeSheet = [&] { return part.Sheet(makeShell()); };
  makeSheet();
  makeAgain("Given up");
  EXPECT_EQ(part.Shell({}), -5074);
  EXPECT_FALSE(part.inside->IsReservedName("Given up"));
  // Both names wait on the same line, and the next sheet takes both; the sheet after it finds
  // nothing left, so the count stays at 2.
  makeAgain("Rim");
  makeAgain("Edge");
  makeSheet();
  EXPECT_TRUE(part.inside->IsPublishedName("Rim") && part.inside->IsPublishedName("Edge"));
  makeSheet();
  EXPECT_EQ(part.inside->publications.size(), 2U);

  // The name is given after the first shell and before the second, so it has to wait for the sheet
  // of the second.
  const int first = makeShell();
  makeAgain("Second");
  const int second = makeShell();
  part.Sheet(first);
  EXPECT_FALSE(part.inside->IsPublishedName("Second"));
  part.Sheet(second);
  EXPECT_TRUE(part.inside->IsPublishedName("Second"));

  // The copy keeps the first edge curve, while triangle goes on with the one named Old. They share
  // the lines and the other curves, so only this edge curve decides which sheet publishes the
  // name.
  HostTriangle older = triangle;
  triangle.curves[0] = makeAgain("Old");
  for (HostTriangle* each : {&older, &triangle}) {
    CKvWFace handle;
    each->MakeEdges();
    each->MakeFace(handle);
    EXPECT_GT(part.Sheet(CKvWShell().CreateEntity(1, &each->face, HostTriangle::kForward)), 0);
    EXPECT_EQ(part.inside->IsPublishedName("Old"), each == &triangle);
  }
  part.allowsSpareRecords = true;
  part.Read();
}

}  // namespace
}  // namespace norvlumo::testing
