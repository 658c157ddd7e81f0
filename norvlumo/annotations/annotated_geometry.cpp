#include "norvlumo/annotations/annotated_geometry.h"

#include "norvlumo/records/finite_values.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {

AnnotationAnchors AnchorsOfLine(const AnnotationAnchors::Anchor& line, const KvWVector& pointOfAxes) {
  const KvWVector along = DirectionOf(line.direction);
  const double x = std::abs(along.x), y = std::abs(along.y), z = std::abs(along.z);
  const KvWVector least = y <= x && y <= z ? KvWVector{0, 1, 0}
                          : x <= z         ? KvWVector{1, 0, 0}
                                           : KvWVector{0, 0, 1};
  return {.line = line, .axes = {{pointOfAxes, along, DirectionOf(Cross(least, along))}}};
}

AnnotationAnchors AnchorsOfCircle(const AnnotationAnchors::Anchor& axis, const KvWVector& pointOfAxes) {
  const KvWVector along = Cross(axis.direction, Sum(pointOfAxes, Scaled(axis.origin, -1)));
  return {.point = {{axis.origin, {}}},
          .line = axis,
          .axes = {{pointOfAxes, DirectionOf(along), DirectionOf(axis.direction)}}};
}

std::optional<KvWPlane> AxesOfSurface(const KvWVector& point, const KvWVector& wayOfU,
                                      const KvWVector& wayOfV) {
  constexpr double kNoWay = 1e-6;  // rounding leaves far less
  // What is no number is no way either.
  if (!(LengthOf(wayOfU) > kNoWay && LengthOf(wayOfV) > kNoWay)) return std::nullopt;
  const KvWVector along = DirectionOf(wayOfU), normal = Cross(along, DirectionOf(wayOfV));
  return LengthOf(normal) > kNoWay && IsInReach(point)
             ? std::optional(KvWPlane{point, along, DirectionOf(normal)})
             : std::nullopt;
}

}  // namespace norvlumo
