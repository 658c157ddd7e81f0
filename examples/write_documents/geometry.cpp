// One curve, surface and body of each kind, a cloud of points and a mesh.
#include <algorithm>
#include <array>
#include <map>
#include <numbers>
#include <string>
#include <utility>
#include <vector>

#include "host.h"

namespace {

using std::numbers::pi;

// Fills the open document with curves, surfaces, bodies and clouds. Bodies are built from below:
// surfaces, pcurves on them, edge curves that join pcurves, end points, loops, faces and a shell,
// each step passing on the numbers of the one before. MakeTetrahedron does this for a closed or an
// open shell, and AddHingedSheet for two faces that meet with a small gap. Both kinds of body then
// get triangles that have to agree with their exact shape. Check stops the work at the first
// negative result.
constexpr int kFirstReleaseWithAxisLines = 12;
constexpr KvWVector kX{1, 0, 0}, kY{0, 1, 0}, kZ{0, 0, 1};

// A tetrahedron, moved along x. Its faces run counter-clockwise seen from outside.
constexpr KvWVector kCorners[] = {{0, -100, 0}, {40, -100, 0}, {0, -60, 0}, {0, -100, 40}};
// Each row lists corners, and its sides run from one to the next and back to the first. Face 3 is
// the slanted one, and face 0 the base.
constexpr int kFaces[4][3] = {{0, 2, 1}, {0, 1, 3}, {0, 3, 2}, {1, 2, 3}};

KvWVector Corner(double x, int corner) {
  return {kCorners[corner].x + x, kCorners[corner].y, kCorners[corner].z};
}

// Its first faces, as a shell. All four close it.
int MakeTetrahedron(double x, int faceCount) {
  // Where the three corners of a face lie in the parameters of its surface.
  constexpr KvWLimit kOnFace[] = {{0, 0}, {1, 0}, {0, 1}};

  // A surface for each face, and on it a pcurve for each side, from the lower corner to the higher one.
  std::map<std::pair<int, int>, std::vector<int>> edges;
  int pcurves[4][3];
  bool forward[4][3];
  for (int face = 0; face < faceCount; ++face) {
    const KvWVector a = Corner(x, kFaces[face][0]), b = Corner(x, kFaces[face][1]),
                    c = Corner(x, kFaces[face][2]);
    // The fourth point completes a parallelogram, of which the face is one half. The second
    // parameter runs fastest, hence a, c, b: b lies at (1, 0) and c at (0, 1). For face 0 at x =
    // 60 the fourth point is (100, -60, 0).
    const KvWVector net[] = {a, c, b, {b.x + c.x - a.x, b.y + c.y - a.y, b.z + c.z - a.z}};
    const double knots[] = {0, 1};
    // Degree 1 with both knots double gives 2 + 2 - 1 - 1 = 2 points in each direction, four in
    // the net.
    const int ends[] = {2, 2};
    const int surface =
        Check(CKvWBSplineSurface().CreateEntity(1, 2, knots, ends, 1, 2, knots, ends, 4, net, nullptr),
              "a surface");
    for (int side = 0; side < 3; ++side) {
      int from = side, to = (side + 1) % 3;
      // Neighbouring faces pass their common side in opposite directions. Running each pcurve from
      // the lower corner makes the two agree, and forward remembers how the face itself goes. Face
      // 0 goes 0-2, 2-1, 1-0, which gives true, false, false.
      forward[face][side] = kFaces[face][from] < kFaces[face][to];
      if (!forward[face][side]) std::swap(from, to);
      // The whole way from start to end, so that the parameter range 0 to 1 covers exactly the
      // side. From corner c to b it is (1, -1).
      const KvWLimit way{kOnFace[to].first - kOnFace[from].first, kOnFace[to].second - kOnFace[from].second};
      pcurves[face][side] =
          Check(CKvWEdgeLine().CreateEntity(surface, kOnFace[from], way, {0, 1}, 1), "a pcurve");
      // After the swap the key has the lower corner first, so that both faces find the same entry.
      edges[{kFaces[face][from], kFaces[face][to]}].push_back(pcurves[face][side]);
    }
  }

  const std::string name = "tetrahedron " + std::to_string(int(x));
  // Four faces give six edges with two pcurves each. Three faces give six as well, but the edges
  // 1-2, 1-3 and 2-3 then have one pcurve and form the open border.
  for (const auto& [between, sides] : edges) {
    CKvWEdgeCurve edge;
    const int curve =
        Check(edge.CreateEntity(int(sides.size()), sides.data(), {0, 1}, {0, 1}, 0, 0), "an edge curve");
    // Face 0 has this side, so the edge exists for any count of faces from 1. The x in the name
    // keeps the publications of the bodies apart.
    if (between == std::pair(0, 1)) {
      Check(edge.SetPublication(("Edge of " + name).c_str()), "its publication");
      // This has to stay ahead of the loop that creates the end points.
      AnnotateEdge(edge);
    }
    for (const int end : {0, 1}) Check(CKvWPOEC().CreateEntity(curve, KvWParamType(end)), "its point");
  }

  int faces[4];
  for (int i = 0; i < faceCount; ++i) {
    // The loop takes the sides in the order of the face; forward[i] turns round those pcurves that
    // run against it.
    const int loop = Check(CKvWLoop().CreateEntity(3, pcurves[i], true, forward[i]), "a loop");
    CKvWFace face;
    faces[i] = Check(face.CreateEntity(1, &loop, true), "a face");
    // Colour and publication are for the base alone.
    if (i > 0) continue;
    Check(face.SetColor({255, 0, 0}), "its colour");
    Check(face.SetPublication(("Base of " + name).c_str()), "its publication");
  }
  const bool inwards[] = {false, false, false, false};
  // Only all four faces enclose a space, so the flag for a closed shell depends on the count.
  return Check(CKvWShell().CreateEntity(faceCount, faces, inwards, faceCount == 4, false), "a shell");
}

// The library tessellates curves and round surfaces; sheets and solids take their host's triangles.
void Tessellate(CKvWBody& body, double x, int faceCount) {
  std::vector<float> vertices;
  // Corners go in by number, so the rows of kFaces can serve as triangle indices unchanged.
  for (int corner = 0; corner < 4; ++corner) {
    const KvWVector point = Corner(x, corner);
    vertices.insert(vertices.end(), {float(point.x), float(point.y), float(point.z)});
  }
  // In the order of kFaces; 0.57735 is 1 / sqrt(3), for the slanted face.
  constexpr KvWVector kNormals[] = {{0, 0, -1}, {0, -1, 0}, {-1, 0, 0}, {0.57735, 0.57735, 0.57735}};
  // Each corner lies sqrt(3 * 20 * 20) = 34.64 from this centre, just within 35.
  const KvWBoundingSphere sphere{35, {float(x + 20), -80, 20}};
  int indices[4][3];
  KvWFaceTess faces[4];
  for (int i = 0; i < faceCount; ++i) {
    std::ranges::copy(kFaces[i], indices[i]);
    faces[i] = {.FaceBoundingSphereData = sphere,
                .FaceNormal = {float(kNormals[i].x), float(kNormals[i].y), float(kNormals[i].z)},
                .nTriangles = 1,
                .TriangleIndices = indices[i]};
  }
  // The count is of floats, 12 for four corners. All that is pointed to here lives until
  // SetVisualData returns.
  KvWBodyTess tessellation{.nVertices = int(vertices.size()),
                           .Vertices = vertices.data(),
                           .nFaces = faceCount,
                           .FaceDetails = faces,
                           .BodyBoundingSphereData = sphere,
                           .material = {}};
  Check(body.SetVisualData(&tessellation), "a tessellation");
}

// A half disc and a flap that hangs down from it. They meet in a straight edge, on which they are 2 microns
// apart.
void AddHingedSheet() {
  constexpr double kRadius = 20;
  constexpr KvWVector kDisc{0, -150, 0}, kFlap{0, -150, 0.002};
  const int disc = Check(CKvWPlanarSurface().CreateEntity(kDisc, kX, kY, false, nullptr), "a plane");
  const int flap = Check(CKvWPlanarSurface().CreateEntity(kFlap, kX, kZ, false, nullptr), "another plane");

  // The edge curve of the arc is limited by length, 20 * pi = 62.8, while its pcurve below takes
  // the angles 0 to pi.
  constexpr KvWLimit kHinge{-kRadius, kRadius}, kArc{0, kRadius * pi}, kRim{0, 1};
  const double knots[] = {kRim.first, kRim.second};
  const int ends[] = {4, 4};
  // In the plane of the flap the second number is height. Four poles fit degree 3 with both knots
  // fourfold: 4 + 4 - 3 - 1.
  const KvWLimit poles[] = {{-kRadius, 0}, {-kRadius, -30}, {kRadius, -30}, {kRadius, 0}};
  // Both twins have the same start, direction and range, so equal parameters give the same point
  // but for the gap of 0.002 in z.
  const int hinges[] = {Check(CKvWEdgeLine().CreateEntity(disc, {0, 0}, {1, 0}, kHinge, 1), "a line"),
                        Check(CKvWEdgeLine().CreateEntity(flap, {0, 0}, {1, 0}, kHinge, 1), "its twin")};
  const int arc = Check(CKvWEdgeArc().CreateEntity(disc, {0, 0}, {1, 1}, kRadius, {0, pi}, 1), "an arc");
  const int rim = Check(CKvWEdgeNURBS().CreateEntity(flap, 3, 2, knots, ends, 4, poles, kRim, nullptr),
                        "a B-spline on a plane");

  // Joins the pcurves of one edge and sets a point at either end; the hinge needs two pcurves, the
  // arc and the rim one each.
  const auto makeEdge = [](int count, const int* pcurves, const KvWLimit& limits) {
    const int curve =
        Check(CKvWEdgeCurve().CreateEntity(count, pcurves, limits, limits, 0, 0), "an edge curve");
    for (const int end : {0, 1}) Check(CKvWPOEC().CreateEntity(curve, KvWParamType(end)), "its point");
  };
  makeEdge(2, hinges, kHinge);
  makeEdge(1, &arc, kArc);
  makeEdge(1, &rim, kRim);

  // The disc goes along the hinge from x = -20 to 20 and back by the arc. The flap goes down and
  // up by the rim to x = 20, so its hinge has to be taken backwards to close the loop.
  const int ofDisc[] = {hinges[0], arc}, ofFlap[] = {rim, hinges[1]};
  const bool forward[] = {true, true}, hingeBackward[] = {true, false}, inwards[] = {false, false};
  const int loops[] = {Check(CKvWLoop().CreateEntity(2, ofDisc, true, forward), "a loop"),
                       Check(CKvWLoop().CreateEntity(2, ofFlap, true, hingeBackward), "another loop")};
  CKvWFace top;
  const int faces[] = {Check(top.CreateEntity(1, &loops[0], true), "a face"),
                       Check(CKvWFace().CreateEntity(1, &loops[1], true), "another face")};
  AnnotateFace(top);
  const int shell = Check(CKvWShell().CreateEntity(2, faces, inwards, false, false), "a shell");
  CKvWSheetBody sheet;
  Check(sheet.CreateEntity(1, &shell, nullptr, "Hinge"), "a sheet");

  // The two ends of the hinge, the top of the arc, and the lowest point of the rim: halfway the
  // B-spline reaches 3/4 of -30, which is -22.5.
  float corners[] = {-20, -150, 0, 20, -150, 0, 0, -130, 0, 0, -150, -22.5F};
  // The order of the corners makes the triangles face +z and -y, as their normals say.
  int upper[] = {0, 1, 2}, lower[] = {0, 3, 1};
  const KvWBoundingSphere sphere{30, {0, -150, 0}};
  KvWFaceTess triangles[] = {
      {.FaceBoundingSphereData = sphere, .FaceNormal = {0, 0, 1}, .nTriangles = 1, .TriangleIndices = upper},
      {.FaceBoundingSphereData = sphere,
       .FaceNormal = {0, -1, 0},
       .nTriangles = 1,
       .TriangleIndices = lower}};
  KvWBodyTess tessellation{.nVertices = 12,
                           .Vertices = corners,
                           .nFaces = 2,
                           .FaceDetails = triangles,
                           .BodyBoundingSphereData = sphere,
                           .material = {}};
  Check(sheet.SetVisualData(&tessellation), "a tessellation");
}

// Builds upwards from a closed shell through a volume and a lump to the solid. The same x has to
// go to the shell and the triangles, or they would lie apart. A null material leaves the solid
// without one.
void AddSolid(double x, bool isVolume, KvWMaterialGeneric* material) {
  const int shell = MakeTetrahedron(x, 4);
  const int lump =
      Check(CKvWLump().CreateEntity(Check(CKvWVolume().CreateEntity(1, &shell), "a volume")), "a lump");
  CKvWSolidBody solid;
  Check(solid.CreateEntity(1, &lump, nullptr, nullptr, isVolume), "a solid");
  if (material != nullptr) Check(solid.SetMaterial(material), "its material");
  Tessellate(solid, x, 4);
}

}  // namespace

// Their angles are degrees.
void AddCurves(int release) {
  CKvWCircle3D circle, flap;
  Check(circle.CreateEntity({0, 0, 0}, {{}, kX, kY}, 20, 0, 360, "Rim"), "a circle");
  Check(flap.CreateEntity({0, 0, 5}, {{}, kX, kY}, 20, 0, 180, "Flap"), "an arc");
  // Index 12 is release 22; before it the circle and the arc stay without axis lines.
  if (release >= kFirstReleaseWithAxisLines) {
    KvWAxisLine axis, hinge;
    hinge.axisType = 1;
    hinge.referenceDirection = kX;
    Check(circle.SetAxisLine(&axis), "its axis");
    Check(flap.SetAxisLine(&hinge), "its hinge");
  }
  Check(CKvWEllipse3D().CreateEntity({0, 0, 10}, kX, kY, 30, 15, 0, 270, nullptr), "an ellipse");

  const double knots[] = {0, 1};
  const int multiplicities[] = {4, 4};
  const KvWVector points[] = {{0, 0, 20}, {10, 20, 20}, {20, -20, 20}, {30, 0, 20}};
  Check(CKvWBSpline3D().CreateEntity(3, 2, knots, multiplicities, 4, points, nullptr, nullptr), "a B-spline");

  CKvWCompositeCurve halfMoon;
  // The line ends at (10, 0, 30), where the arc of radius 10 starts, and the arc leads back to
  // (-10, 0, 30), so the outline closes.
  Check(halfMoon.AddLineData({-10, 0, 30}, {10, 0, 30}), "a line segment");
  Check(halfMoon.AddCircleData({0, 0, 30}, {{}, kX, kY}, 10, 0, 180), "an arc segment");
  Check(halfMoon.CreateEntity("Half moon", true), "a composite curve");
}

// Their angles are radians.
void AddSurfaces() {
  Check(CKvWAxisSystem().CreateEntity({0, 100, 0}, kX, kY, kZ, "Shelf", true), "an axis system");
  Check(CKvWPlanarSurface().CreateEntity({0, 100, 0}, kX, kZ, true, nullptr), "a datum plane");
  Check(CKvWCylindricalSurface().CreateEntity({{0, 100, 0}, kX, kY}, 20, 0, pi, 0, 40, true, "Gutter"),
        "a cylinder");
  Check(CKvWConicalSurface().CreateEntity({60, 100, 0}, kX, kY, kZ, pi / 8, 5, 0, pi, 0, 40, true, "Funnel"),
        "a cone");
  Check(CKvWSphericalSurface().CreateEntity({120, 100, 0}, kX, kY, kZ, 20, 0, pi, 0, pi / 3, true, "Dome"),
        "a sphere");
  CKvWToroidalSurface torus;
  Check(torus.CreateEntity({180, 100, 0}, kX, kY, kZ, 20, 5, 0, pi, 0, pi, true, "Bend", false), "a torus");
  Check(torus.SetColor({0, 128, 255}), "its colour");
}

void AddBodies(KvWMaterialGeneric& material) {
  // Steps of 60 keep the tetrahedra, 40 wide, apart; the open one below stands at 0.
  AddSolid(60, false, nullptr);
  AddSolid(120, false, &material);
  AddSolid(180, true, nullptr);

  // Without the slanted face the shell is open, so it goes into a sheet. The 3 has to match the
  // count given to Tessellate.
  const int shell = MakeTetrahedron(0, 3);
  CKvWSheetBody sheet;
  Check(sheet.CreateEntity(1, &shell, nullptr, "Corner"), "a sheet");
  Tessellate(sheet, 0, 3);
  AddHingedSheet();
}

// The values own their arrays. Points count from 1.
void AddClouds() {
  KvWCloudPoints corners;
  corners.count = 4;
  // Three floats a point. The third point is raised to 55, and min and max below are worked out by
  // hand from these numbers.
  corners.coordinates = new float[]{0, 0, 50, 20, 0, 50, 20, 20, 55, 0, 20, 50};
  std::ranges::copy(std::array{0, 0, 50}, corners.min);
  std::ranges::copy(std::array{20, 20, 55}, corners.max);

  KvWCloudBody nails;
  // The cloud and the mesh each get a copy of the points.
  nails.points = new KvWCloudPoints(corners);
  // One entry for each of the four points.
  nails.activations = new unsigned char[]{1, 1, 1, 1};
  Check(CKvWCloudOfPoint().CreateEntity(&nails, "Nails"), "a cloud of points");

  KvWCloudPolygon roof;
  roof.points = new KvWCloudPoints(corners);
  roof.triangleCount = 2;
  // Points 1-2-3 and 1-3-4 split the square along its diagonal. Counting from 0, as the triangles
  // of the bodies do, would name the wrong points.
  roof.triangleIndexes = new int[]{1, 2, 3, 1, 3, 4};
  Check(CKvWCloudMesh().CreateEntity(&roof, "Roof"), "a mesh");
}
