/*
 * Tells whether an edge is a line or a circle from places on its curve in space. InSpace finds
 * that curve by the edge's id. FormOf tries the line first, then the circle through three places,
 * and gives an empty form if neither fits.
 */
#include "norvlumo/entities/topology/edge_form.h"

#include <algorithm>
#include <array>

#include "norvlumo/entities/topology/cells.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {

EdgeInSpace InSpace(const CCatV5Part& part, std::uint32_t edge) {
  return {part, *Find<CEdgeCurve>(part, Find<CEdge>(part, edge)->Record().curve)};
}

EdgeForm FormOf(const EdgeInSpace& edge) {
  constexpr double kTolerance = 1e-6;
  const KvWVector start = edge.At(0);
  const auto fromStart = [&](double share) { return Sum(edge.At(share), Scaled(start, -1)); };
  const KvWVector way = fromStart(1);
  const auto areOn = [&](auto distance) {
    return std::ranges::all_of(std::array{0.2, 0.5, 0.7, 1.0}, [&](double share) {
      return std::abs(distance(fromStart(share))) <= kTolerance * (1 + LengthOf(way));
    });
  };
  const auto fromLine = [&](const KvWVector& point) { return LengthOf(Cross(point, way)) / LengthOf(way); };
  // fromLine divides by the length of way, so an edge that ends where it starts must not reach it.
  if (!IsZero(way) && areOn(fromLine)) return {.kind = EdgeForm::kLine};

  // A whole circle ends where it starts.
  const KvWVector first = fromStart(1.0 / 3), second = fromStart(2.0 / 3), normal = Cross(first, second);
  const double area = Dot(normal, normal);
  // Written this way, NaN fails like three places in one line.
  if (!(area > 0)) return {};
  // With first (1, 1, 0) and second (2, 0, 0), normal is (0, 0, -2) and area 4, which gives (1, 0,
  // 0).
  const KvWVector toCenter = Scaled(Sum(Scaled(Cross(second, normal), -Dot(first, first)),
                                        Scaled(Cross(first, normal), Dot(second, second))),
                                    -0.5 / area);
  const double radius = LengthOf(toCenter);
  const auto fromCircle = [&](const KvWVector& point) {
    const KvWVector spoke = Sum(point, Scaled(toCenter, -1));
    return std::abs(LengthOf(spoke) - radius) + std::abs(Dot(spoke, normal)) / std::sqrt(area);
  };
  if (!areOn(fromCircle)) return {};
  return {EdgeForm::kCircle, Sum(start, toCenter), DirectionOf(normal), radius};
}

}  // namespace norvlumo
