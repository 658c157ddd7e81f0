#include "norvlumo/annotations/annotated_geometry.h"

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

}  // namespace norvlumo
