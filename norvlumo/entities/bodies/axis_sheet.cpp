/*
 * Builds three square faces, 100000 along each side, that share an origin and meet in pairs along
 * the axes, and joins them in one shell. MakeAxisSheet works from the bottom up, because each step
 * needs ids from earlier ones: planes and axis lines, the lines in the planes, curves, vertices,
 * edges, loops, faces, shell. The steps fit together by position: curve n is edge n % 3 of square
 * n / 3.
 */
#include "norvlumo/entities/bodies/axis_sheet.h"

#include <vector>

#include "norvlumo/entities/curves/curve_data.h"
#include "norvlumo/entities/surfaces/plane.h"
#include "norvlumo/entities/topology/cells.h"
#include "norvlumo/entities/topology/edge_curve.h"

namespace norvlumo {
namespace {

constexpr double kSide = 100000, kHalfSide = kSide / 2;
constexpr KvWLimit kFromCorner{0, kSide}, kFromMiddle{-kHalfSide, kHalfSide};

// Of each square: along its first axis, the two outer sides, along its second axis.
constexpr PlaneLine kAxisSquare[] = {{{0, 0}, {1, 0}, kFromCorner},
                                     {{kSide, 0}, {0, 1}, kFromCorner},
                                     {{kHalfSide, kSide}, {-1, 0}, kFromMiddle},
                                     {{0, 0}, {0, 1}, kFromCorner}};

// The nine edges, three for each square, by the vertices at their starts and ends. Vertex 0 is the origin.
constexpr std::array<std::size_t, 2> kAxisEdges[] = {{0, 1}, {1, 2}, {2, 3}, {0, 3}, {3, 4},
                                                     {4, 5}, {0, 5}, {5, 6}, {6, 1}};
constexpr std::size_t kAxisVertexCount = 7;

// One axis, as the line in space on which two squares meet.
class CAxisVector : public BrepEntity {
public:
  explicit CAxisVector(CCatV5Part& part) : BrepEntity(part, EntityType::kAxisVector) {}

  int Create(const KvWVector& origin, const KvWVector& direction) {
    // The line's point lies half a side out, so parameter -50000 falls on the origin and 50000 on
    // the far end, which is 100000 away for a unit direction.
    line_ = {Sum(origin, Scaled(direction, kHalfSide)), direction, -kHalfSide, kHalfSide};
    return Queue();
  }

private:
  void AppendRecords(GeometryRecords& records) const override { AppendCurve(records, geometryId_, line_); }

  LineCurve line_;
};

std::uint32_t IdOf(int made) { return static_cast<std::uint32_t>(made); }

using SquareSides = std::array<std::array<int, 4>, 3>;

std::vector<int> MakeAxisCurves(CCatV5Part& part, const std::array<int, 3>& axes, const SquareSides& sides) {
  std::vector<int> curves;
  // An axis has a line in two planes: side 0 of square i and side 3 of the square before it, so
  // for axis 1 these are squares 1 and 0. Each round adds the axis and then the two outer sides,
  // which is the order that kAxisEdges relies on.
  for (std::size_t i = 0; i < 3; ++i) {
    // The older pcurve comes first.
    const auto [first, second] = std::minmax(sides[i][0], sides[(i + 2) % 3][3]);
    curves.push_back(Make<CEdgeCurve>(part, std::array{first, second}, std::array{kFromMiddle, kFromCorner},
                                      0.0, axes[i]));
    for (const bool isEnd : {false, true}) Make<CPOEC>(part, curves.back(), isEnd);
    for (const std::size_t side : {1U, 2U})
      curves.push_back(MakeBorderCurve(part, sides[i][side], kAxisSquare[side].limits));
  }
  return curves;
}

std::vector<int> MakeAxisVertices(CCatV5Part& part, const std::vector<int>& curves) {
  std::array<std::vector<int>, kAxisVertexCount> points;
  // Each curve gives its two end points to the vertices where it starts and ends. Vertex 0 gathers
  // three, from curves 0, 3 and 6; vertex 2 gathers two, from curves 1 and 2.
  for (std::size_t i = 0; i < curves.size(); ++i) {
    for (const std::size_t end : {0U, 1U})
      points[kAxisEdges[i][end]].push_back(Find<CEdgeCurve>(part, curves[i])->points[end]);
  }
  std::vector<int> vertices;
  for (const std::vector<int>& ofVertex : points) vertices.push_back(Make<CVertex>(part, ofVertex));
  return vertices;
}

}  // namespace

AxisSheet MakeAxisSheet(CCatV5Part& part, const KvWVector& origin, const std::array<KvWVector, 3>& axes) {
  const OwnShellBuild ownBuild(part);
  std::array<int, 3> planes{}, lines{};
  SquareSides sides{};
  for (std::size_t i = 0; i < 3; ++i)
    planes[i] = Make<CPlanarSurface>(part, KvWPlane{origin, axes[i], axes[(i + 1) % 3]});
  for (std::size_t i = 0; i < 3; ++i) lines[i] = Make<CAxisVector>(part, origin, axes[i]);
  for (std::size_t i = 0; i < 3; ++i) {
    for (std::size_t side = 0; side < 4; ++side)
      sides[i][side] = Make<CEdgeLine>(part, planes[i], kAxisSquare[side]);
  }
  const std::vector<int> curves = MakeAxisCurves(part, lines, sides);
  const std::vector<int> vertices = MakeAxisVertices(part, curves);

  AxisSheet sheet{};
  for (std::size_t i = 0; i < curves.size(); ++i) {
    const auto [start, end] = kAxisEdges[i];
    sheet.squares[i / 3].edges[i % 3] = IdOf(Make<CEdge>(part, curves[i], vertices[start], vertices[end]));
  }
  std::array<std::uint32_t, 3> loops{};
  for (std::size_t i = 0; i < 3; ++i) {
    LoopRecord loop{.surface = IdOf(planes[i])};
    for (std::size_t side = 0; side < 3; ++side)
      loop.uses.push_back({IdOf(sides[i][side]), sheet.squares[i].edges[side]});
    // The fourth side is the first edge of the next square, run backwards: square 0 goes through
    // vertices 0, 1, 2, 3 and closes over the edge that is stored as 0 to 3. Hence the two false
    // flags.
    loop.uses.push_back({IdOf(sides[i][3]), sheet.squares[(i + 1) % 3].edges[0], false, false});
    loops[i] = IdOf(Make<CLoop>(part, std::move(loop)));
  }
  ShellRecord shell{.orientations = {true, true, true}};
  for (std::size_t i = 0; i < 3; ++i) {
    sheet.squares[i].face = IdOf(Make<CFace>(part, FaceRecord{IdOf(planes[i]), {loops[i]}}));
    shell.faces.push_back(sheet.squares[i].face);
  }
  sheet.origin = IdOf(vertices.front());
  sheet.shell = IdOf(Make<CShell>(part, std::move(shell)));
  return sheet;
}

}  // namespace norvlumo
