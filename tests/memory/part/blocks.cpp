/*
 * Draws a box or a cylinder through the host and returns its faces with what a test needs to check
 * them: an outline of points, a function for the distance of a point, and a volume. The box leaves
 * its edges and loops to the shape host and listens through hooks, while the cylinder makes
 * surfaces, pcurves, edges and loops itself, in that order. Both hand every edge and face to the
 * sayings along with a centre, while its handle is at hand.
 */
#include "tests/memory/part/blocks.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <map>
#include <numbers>
#include <utility>

namespace norvlumo::memory {
namespace {

// Divides each point before adding it, so an empty list divides nothing and gives the vector as it
// is made.
KvWVector MeanOf(const std::vector<KvWVector>& points) {
  KvWVector mean;
  const auto count = static_cast<double>(points.size());
  for (const auto& [x, y, z] : points) {
    mean = {mean.x + x / count, mean.y + y / count, mean.z + z / count};
  }
  return mean;
}

std::vector<KvWVector> Of(const std::vector<KvWVector>& points, const std::vector<int>& corners) {
  std::vector<KvWVector> those;
  for (const int corner : corners) those.push_back(points[static_cast<std::size_t>(corner)]);
  return those;
}

}  // namespace

Block DrawBox(const testing::ShapeHost& host, const Frame& frame, double size, const CellSayings& sayings,
              int faceCount, bool isCavity) {
  testing::Polyhedron box = testing::Box(0, size);
  for (KvWVector& point : box.points) point = frame.At(point.x, point.y, point.z);
  // Keeps the first faces only; fewer than all leave the box open. The number must not be greater
  // than the box has, as resize would then add faces without corners.
  box.faces.resize(static_cast<std::size_t>(faceCount));
  // Corners in reverse order turn each face over, to go with the negative volume below.
  if (isCavity) std::ranges::for_each(box.faces, std::ranges::reverse);

  testing::CellHooks hooks;
  hooks.onEdge = [&](CKvWEdgeCurve& edge, int from, int to) {
    sayings.onEdge(edge, MeanOf(Of(box.points, {from, to})));
  };
  hooks.onFace = [&](CKvWFace& face, int position) {
    sayings.onFace(face, MeanOf(Of(box.points, box.faces[static_cast<std::size_t>(position)])));
  };
  const std::vector<int> faces = host.Faces(box, hooks);
  return {faces, std::move(box),
          [=](const KvWVector& other) {
            const KvWVector point = frame.Of(other);
            // Inside, the nearest side counts; outside, the farthest overshoot along one axis.
            // With size 10, (5, 5, 5) gives 5. (12, 0, 5) lies in the plane of one side, so
            // nearest is 0, but beyond is 2 and the result 2.
            double nearest = size, beyond = 0;
            for (const double at : {point.x, point.y, point.z}) {
              nearest = std::min({nearest, std::abs(at), std::abs(at - size)});
              beyond = std::max({beyond, -at, at - size});
            }
            return std::max(nearest, beyond);
          },
          (isCavity ? -1 : 1) * size * size * size};
}

// Two caps, and three sides between them: two would meet in two edges, which have one name.
Block DrawCylinder(const testing::ShapeHost& host, const Frame& frame, double size,
                   const CellSayings& sayings) {
  constexpr double kStep = std::numbers::pi / 3;  // half a side
  const double radius = size / 2;
  // Set in the middle of the lower circle, so that the cylinder fills the same space from 0 to
  // size as a box in this frame would.
  const Frame base{frame.At(radius, radius), frame.x, frame.y, frame.z};
  Block block;
  std::vector<KvWVector>& points = block.outline.points;  // six on the lower circle, then on the upper
  // The division is one of integers: 0 for the first six points and 1 for the rest, which puts
  // them at height 0 or size.
  for (int i = 0; i < 12; ++i)
    points.push_back(base.At(radius * std::cos(i * kStep), radius * std::sin(i * kStep), i / 6 * size));

  std::map<int, KvWVector> centres;  // of edges, by their pcurves
  // Notes the centre under each pcurve of the edge, where addFace looks it up. Every edge of a
  // face must therefore be added before the face.
  const auto addEdge = [&](const std::vector<int>& pcurves, const KvWLimit& second,
                           const std::vector<int>& corners) {
    const KvWVector centre = MeanOf(Of(points, corners));
    for (const int pcurve : pcurves) centres[pcurve] = centre;
    host.EdgeCurve(pcurves, {0, 1}, second, [&](CKvWEdgeCurve& edge) { sayings.onEdge(edge, centre); });
  };
  const auto addFace = [&](const std::vector<int>& pcurves, bool facesOutwards, std::vector<int> corners) {
    const int loop = host.Loop(pcurves);
    const auto face = host.New<CKvWFace>();
    block.faces.push_back(face->CreateEntity(1, &loop, facesOutwards));
    block.outline.faces.push_back(std::move(corners));
    std::vector<KvWVector> ofEdges;
    // A loop names a pcurve that it runs backwards by its negative number, but the centres are
    // kept under the positive one.
    for (const int pcurve : pcurves) ofEdges.push_back(centres.at(std::abs(pcurve)));
    sayings.onFace(*face, MeanOf(ofEdges));
  };

  const int caps[] = {host.Plane({base.origin, frame.x, frame.y}),
                      host.Plane({base.At(0, 0, size), frame.x, frame.y})};
  // Of each side: below and above, or at its start and its end.
  int lines[3][2], arcs[3][2], seams[3][2];
  for (int side = 0; side < 3; ++side) {
    const KvWLimit angles{2 * side * kStep, 2 * (side + 1) * kStep};
    // The same stretch as a length along the wall: with size 10, side 1 goes from about 10.47 to
    // 20.94. The lines on the unrolled surface use it, the arcs use the angles.
    const KvWLimit way{radius * angles.first, radius * angles.second};
    const int surface = host.New<CKvWCylindricalSurface>()->CreateEntity(
        {base.origin, frame.x, frame.y}, radius, angles.first, angles.second, 0, size, false, nullptr);
    for (const int i : {0, 1}) {
      const double height = i * size, seam = i == 0 ? way.first : way.second;
      lines[side][i] = host.Line(surface, {way.first, height}, {way.second, height});
      arcs[side][i] = host.New<CKvWEdgeArc>()->CreateEntity(caps[i], {0, 0}, {1, 1}, radius, angles, 1);
      seams[side][i] = host.Line(surface, {seam, 0}, {seam, size});
      // Start, middle and end of the arc. For the upper arc of side 2 these are 10, 11 and 6, as
      // the remainder closes the circle.
      const int first = 6 * i + 2 * side;
      addEdge({lines[side][i], arcs[side][i]}, way, {first, first + 1, 6 * i + (2 * side + 2) % 6});
    }
  }
  // A loop of its own, since the end of one side is joined to the start of the next, whose seam
  // must exist by then. Side 2 joins side 0, at the corners 0 and 6.
  for (int side = 0; side < 3; ++side) {
    const int first = 2 * side, last = (first + 2) % 6;
    addEdge({seams[side][1], seams[last / 2][0]}, {0, 1}, {last, last + 6});
  }
  for (int side = 0; side < 3; ++side) {
    const int first = 2 * side, last = (first + 2) % 6;
    // Once around the side: along the bottom, up its end, back along the top and down its start.
    // For side 0 the corners are 0, 1, 2, 8, 7, 6.
    addFace({lines[side][0], seams[side][1], -lines[side][1], -seams[side][0]}, true,
            {first, first + 1, last, last + 6, first + 7, first + 6});
  }
  // Both caps have the same axes, so the lower one looks into the cylinder. It is turned by the
  // flag, and its arcs and corners run the other way round.
  addFace({-arcs[2][0], -arcs[1][0], -arcs[0][0]}, false, {5, 4, 3, 2, 1, 0});
  addFace({arcs[0][1], arcs[1][1], arcs[2][1]}, true, {6, 7, 8, 9, 10, 11});
  block.distance = [=](const KvWVector& other) {
    const KvWVector point = base.Of(other);
    // Measured to the curved wall and its two circles: a point 3 outside the radius and 4 above
    // the top gives 5. Between the two ends the height adds nothing.
    return std::hypot(std::hypot(point.x, point.y) - radius, point.z - std::clamp(point.z, 0.0, size));
  };
  block.volume = std::numbers::pi * radius * radius * size;
  return block;
}

}  // namespace norvlumo::memory
