// An example host: writes a part with one curve, surface and body of each kind, in session mode.
#include <norvlumo/norvlumo.h>

#include <cstdio>
#include <cstdlib>
#include <map>
#include <numbers>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace {

using std::numbers::pi;

// Unit vectors of a right-handed system, used as the axes of the curves and surfaces below.
constexpr KvWVector kX{1, 0, 0}, kY{0, 1, 0}, kZ{0, 0, 1};

// Negative results are codes of failures; all others are ids or counts.
int Check(int result, const std::string& what) {
  // Results that are not negative pass through, so a call can be checked and its id used in one
  // expression.
  if (result < 0) throw std::runtime_error(what + " gives " + std::to_string(result));
  return result;
}

// Their angles are degrees.
void AddCurves() {
  CKvWCircle3D circle;
  Check(circle.CreateEntity({0, 0, 0}, {{}, kX, kY}, 20, 0, 360, "Rim"), "a circle");
  KvWAxisLine axis;
  Check(circle.SetAxisLine(&axis), "its axis");
  Check(CKvWEllipse3D().CreateEntity({0, 0, 10}, kX, kY, 30, 15, 0, 270, nullptr), "an ellipse");

  // Degree 3 with 4 points needs 4 + 3 + 1 = 8 knots, and the multiplicities 4 + 4 give them. Full
  // multiplicity at both ends makes the curve begin at the first point and end at the last.
  const double knots[] = {0, 1};
  const int multiplicities[] = {4, 4};
  const KvWVector points[] = {{0, 0, 20}, {10, 20, 20}, {20, -20, 20}, {30, 0, 20}};
  Check(CKvWBSpline3D().CreateEntity(3, 2, knots, multiplicities, 4, points, nullptr, nullptr), "a B-spline");

  CKvWCompositeCurve halfMoon;
  // The segments join end to end: the line runs from x = -10 to x = 10, and the arc of radius 10
  // goes from there, at 0 degrees, back to x = -10 at 180. CreateEntity comes last, when the
  // segments are in.
  Check(halfMoon.AddLineData({-10, 0, 30}, {10, 0, 30}), "a line segment");
  Check(halfMoon.AddCircleData({0, 0, 30}, {{}, kX, kY}, 10, 0, 180), "an arc segment");
  Check(halfMoon.CreateEntity("Half moon", true), "a composite curve");
}

// Their angles are radians.
void AddSurfaces() {
  Check(CKvWAxisSystem().CreateEntity({0, 100, 0}, kX, kY, kZ, "Shelf", true), "an axis system");
  Check(CKvWPlanarSurface().CreateEntity({0, 100, 0}, kX, kZ, true, nullptr), "a datum plane");
  // From 0 to pi is half a turn, where the curves would write 180.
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

// The first faces of a tetrahedron, as a shell. All four close it.
int MakeTetrahedron(double x, int faceCount) {
  // Works upwards, with the ids of one step going into the next: surfaces and pcurves, then edge
  // curves with their points, then loops, faces and the shell. The x shifts the whole body, which
  // is 40 wide.
  const KvWVector corners[] = {{x, -100, 0}, {x + 40, -100, 0}, {x, -60, 0}, {x, -100, 40}};
  constexpr int kFaces[4][3] = {
      {0, 2, 1}, {0, 1, 3}, {0, 3, 2}, {1, 2, 3}};  // counter-clockwise from outside
  // Where a face's three corners lie in the parameters of its surface: a at (0, 0), b at (1, 0)
  // and c at (0, 1).
  constexpr KvWLimit kOnFace[] = {{0, 0}, {1, 0}, {0, 1}};

  // A surface for each face, and on it a pcurve for each side, from the lower corner to the higher one.
  std::map<std::pair<int, int>, std::vector<int>> edges;
  // Both are indexed by face and side, and only the first faceCount rows are filled and read.
  int pcurves[4][3];
  bool forward[4][3];
  for (int face = 0; face < faceCount; ++face) {
    const KvWVector &a = corners[kFaces[face][0]], &b = corners[kFaces[face][1]],
                    &c = corners[kFaces[face][2]];
    // A flat parallelogram whose fourth point is b + c - a; the face is the half with a, b and c.
    // The second parameter runs fastest, so c comes before b, in step with kOnFace.
    const KvWVector net[] = {a, c, b, {b.x + c.x - a.x, b.y + c.y - a.y, b.z + c.z - a.z}};
    const double knots[] = {0, 1};
    const int ends[] = {2, 2};
    const int surface =
        Check(CKvWBSplineSurface().CreateEntity(1, 2, knots, ends, 1, 2, knots, ends, 4, net, nullptr),
              "a surface");
    for (int side = 0; side < 3; ++side) {
      int from = side, to = (side + 1) % 3;
      // Neighbouring faces run along a shared side in opposite directions, so the pcurve follows
      // the corner numbers instead and this flag keeps the face's own direction. Face 0 is {0, 2,
      // 1}: its side from 0 to 2 is forward, while that from 2 to 1 is swapped to run from 1 to 2.
      forward[face][side] = kFaces[face][from] < kFaces[face][to];
      if (!forward[face][side]) std::swap(from, to);
      // The full step between the two corners, so that the range {0, 1} covers the side exactly.
      // For the side of face 0 between corners 1 and 2, it goes from (0, 1) to (1, 0), which gives
      // (1, -1).
      const KvWLimit way{kOnFace[to].first - kOnFace[from].first, kOnFace[to].second - kOnFace[from].second};
      pcurves[face][side] =
          Check(CKvWEdgeLine().CreateEntity(surface, kOnFace[from], way, {0, 1}, 1), "a pcurve");
      // The lower corner comes first in the key, so both faces at an edge find the same entry.
      // With four faces all six edges get two pcurves; with three, the edges around the opening
      // get one.
      edges[{kFaces[face][from], kFaces[face][to]}].push_back(pcurves[face][side]);
    }
  }

  for (const auto& [between, sides] : edges) {
    const int curve = Check(
        CKvWEdgeCurve().CreateEntity(int(sides.size()), sides.data(), {0, 1}, {0, 1}, 0, 0), "an edge curve");
    // A point at each end of the edge's range, at the parameters 0 and 1.
    for (const int end : {0, 1}) Check(CKvWPOEC().CreateEntity(curve, KvWParamType(end)), "its point");
  }

  int faces[4];
  for (int i = 0; i < faceCount; ++i) {
    // The pcurves stand in the order of the face's sides, and the flags tell the loop which of
    // them it runs along backwards.
    const int loop = Check(CKvWLoop().CreateEntity(3, pcurves[i], true, forward[i]), "a loop");
    CKvWFace face;
    faces[i] = Check(face.CreateEntity(1, &loop, true), "a face");
    if (i == 0) Check(face.SetColor({255, 0, 0}), "its colour");
  }
  const bool outwards[] = {true, true, true, true};
  // The shell counts as closed with all four faces; with three it is open and goes into a sheet.
  return Check(CKvWShell().CreateEntity(faceCount, faces, outwards, faceCount == 4, false), "a shell");
}

void AddBodies() {
  // The bodies stand side by side at x = 0, 60 and 120, with gaps of 20 between them.
  const int open = MakeTetrahedron(0, 3);
  Check(CKvWSheetBody().CreateEntity(1, &open, nullptr, "Corner"), "a sheet");
  for (const bool isVolume : {false, true}) {
    const int closed = MakeTetrahedron(isVolume ? 120 : 60, 4);
    // The closed shell is wrapped in a volume and that in a lump before the body takes it. Both
    // rounds do this; the flag in the last call is what sets the volume apart from the solid.
    const int lump =
        Check(CKvWLump().CreateEntity(Check(CKvWVolume().CreateEntity(1, &closed), "a volume")), "a lump");
    Check(CKvWSolidBody().CreateEntity(1, &lump, nullptr, nullptr, isVolume), "a solid");
  }
}

}  // namespace

int main(int argumentCount, char** arguments) {
  if (argumentCount != 2) {
    std::fprintf(stderr, "usage: %s FILE\n", arguments[0]);
    return EXIT_FAILURE;
  }
  try {
    Check(CCatiaV5Session::InitializeV5Session(), "starting the session");
    CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
    KvWBodyProp partBody;
    // The part is announced before its file is created. The Add functions take no document: they
    // work on the one that is open in the session, so they must run before it is closed.
    Check(module.InitializeCATPart(&partBody, KvWV5Rx(22), false), "announcing a part");
    const int part = Check(module.CreateV5File(arguments[1], false), "creating the part");
    AddCurves();
    AddSurfaces();
    AddBodies();
    Check(module.CloseV5File(part), "closing the part");
    Check(CCatiaV5Session::TerminateV5Session(), "ending the session");
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return EXIT_FAILURE;
  }
  // The five curves are circle, its axis, ellipse, B-spline and composite curve. The five sheets
  // are cylinder, cone, sphere, torus and the open tetrahedron. The text is fixed and must follow
  // the functions above.
  std::printf("%s: 5 curves, an axis system, a datum plane, 5 sheets, a solid and a volume\n", arguments[1]);
  return EXIT_SUCCESS;
}
