/*
 * Checks view planes and annotations handed in by the host before they are added to the document,
 * so that the node writers can cast, index and read them without tests of their own. Both entry
 * points check the release and null first, then the structure, then that the numbers are finite,
 * and add the value only when nothing was refused. A view plane must be created before the
 * annotations that name it. Refusals are negative codes, with -1 for a number that is not finite.
 */
#include <algorithm>

#include "norvlumo/api/codes.h"
#include "norvlumo/cgr/annotations.h"
#include "norvlumo/format/utf8.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

template <typename Shape>
bool HasPoints(const Shape& shape) {
  return HoldsItems(shape.points, shape.pointCount);
}

// The array holds two floats for each point. Callers must have run HasPoints first, as this reads
// the points.
bool HasFiniteNumbers(const KvWCGR2DPolyLine& line) {
  return AreFinite(HostItems(line.points, line.pointCount, 2));
}
bool HasFiniteNumbers(const KvWCGR2DArcCircle& arc) {
  return AreFinite(arc.center, arc.radius, arc.startAngle, arc.endAngle);
}
bool HasFiniteNumbers(const KvWCGR2DArcEllipse& arc) {
  return AreFinite(arc.center, arc.firstRadius, arc.secondRadius, arc.startAngle, arc.endAngle);
}
bool HasFiniteNumbers(const KvWCGR2DPolygon& polygon) {
  return AreFinite(HostItems(polygon.points, polygon.pointCount, 2));
}
bool HasFiniteNumbers(const KvWCGR2DRectangle& rectangle) {
  return AreFinite(rectangle.bottomLeft, rectangle.topRight);
}
bool HasFiniteNumbers(const KvWCGR2DGeometricText& text) {
  return AreFinite(text.position, text.geometry, text.values);
}
// The direction and angle count only where AppendArrow would write them, so a plain symbol may
// hold anything there.
bool HasFiniteNumbers(const KvWCGRArrowSymbol& arrow, bool isOfAxis = false) {
  return AreFinite(arrow.point, arrow.size) &&
         (!HasDirection(arrow, isOfAxis) || AreFinite(arrow.direction, arrow.angle));
}
bool HasFiniteNumbers(const KvWCGRLeader& leader) {
  return HasFiniteNumbers(leader.line) && HasFiniteNumbers(leader.arrow);
}

// The cast proves that the object is of the class its type number claims, which AppendShape later
// takes for granted. The branches are chosen at compile time by the fields a class has: points for
// lines and polygons, text for texts.
template <typename Class>
int CheckAs(const KvWCGRGraphicPrimitive& primitive) {
  const auto* shape = dynamic_cast<const Class*>(&primitive);
  if (shape == nullptr) return codes::kBadCgrAnnotation;
  if constexpr (requires { shape->points; }) {
    if (!HasPoints(*shape)) return codes::kBadTessellation;
  } else if constexpr (requires { shape->text; }) {
    // A null text passes, since AppendText writes a space for it.
    if (shape->text != nullptr && !CountUtf8Characters(shape->text)) return codes::kBadCgrAnnotation;
  }
  return HasFiniteNumbers(*shape) ? 0 : -1;
}

int CheckPrimitives(const KvWCGRGraphicPrimitive* const* primitives, int count) {
  // By their types.
  constexpr int (*kChecks[])(const KvWCGRGraphicPrimitive&) = {
      CheckAs<KvWCGR2DPolyLine>, CheckAs<KvWCGR2DArcCircle>, CheckAs<KvWCGR2DArcEllipse>,
      CheckAs<KvWCGR2DPolygon>,  CheckAs<KvWCGR2DRectangle>, CheckAs<KvWCGR2DGeometricText>,
      CheckAs<KvWCGRArrowSymbol>};
  if (!HoldsItems(primitives, count)) return codes::kBadTessellation;
  for (const KvWCGRGraphicPrimitive* primitive : HostItems(primitives, count)) {
    // The range test must come before the lookup: the type is the index into kChecks, whose order
    // has to follow CgrPrimitiveType. Type 5, for instance, must find the check for texts.
    if (primitive == nullptr || !IsInRange(primitive->primitiveType, kCgrPolyLine, kCgrArrow))
      return codes::kBadCgrAnnotation;
    if (const int refusal = kChecks[primitive->primitiveType](*primitive)) return refusal;
  }
  return 0;
}

// Tests the frame and the axes only if their flags are set, as ViewPlane writes them only then.
// The lambda is needed because an overloaded name can't be passed to all_of.
bool HasFiniteNumbers(const KvWCGRViewPlane& plane) {
  const auto isFinite = [](const auto& shape) { return HasFiniteNumbers(shape); };
  return AreFinite(plane.firstTransformation, plane.secondTransformation, plane.boundingSphere) &&
         (!plane.isViewFrame || isFinite(plane.frame)) &&
         (!plane.isAxisLines || (std::ranges::all_of(plane.axisLines, isFinite) &&
                                 std::ranges::all_of(plane.arrowSymbols, [](const KvWCGRArrowSymbol& arrow) {
                                   // As an axis arrow, so that the direction of type 32 is tested
                                   // too.
                                   return HasFiniteNumbers(arrow, true);
                                 })));
}

}  // namespace

int CreateCGRAnnotViewPlane(CCatiaV5File& document, const KvWCGRViewPlane* plane) {
  if (document.cgrRelease < kFirstNewCgrLayout) return codes::kNotInRelease;
  if (plane == nullptr) return codes::kBadViewPlane;
  if (!std::ranges::all_of(plane->axisLines, HasPoints<KvWCGR2DPolyLine>)) return codes::kBadTessellation;
  KvWCGRViewPlane copy = *plane;
  // One line without points switches off all axes: counts of 2, 2 and 0 leave a plane without axis
  // lines or arrows. This comes before the number test, which then skips them, and works on a copy
  // because the host's plane is const.
  if (!std::ranges::all_of(copy.axisLines, &KvWCGR2DPolyLine::pointCount)) copy.isAxisLines = false;
  if (!HasFiniteNumbers(copy)) return -1;
  return document.AddCgrViewPlane(std::move(copy));
}

int SetCGRAnnotation(CCatiaV5File& document, const KvWCGRAnnotation* annotation) {
  if (document.cgrRelease < kFirstNewCgrLayout) return codes::kNotInRelease;
  if (annotation == nullptr) return codes::kBadCgrAnnotation;
  // Plane numbers start at 1, so with no plane created every number is refused.
  if (!IsInRange(annotation->viewPlaneId, 1, static_cast<int>(document.cgrViewPlanes.size())))
    return codes::kNoSuchViewPlane;
  if (!IsInRange(annotation->annotationType, 1, kAnnotationKinds)) return codes::kBadCgrAnnotation;
  if (const int refusal = CheckPrimitives(annotation->primitives, annotation->primitiveCount)) return refusal;
  const KvWCGRFrame& frame = annotation->frame;
  // A negative shape count is checked as 0 here, unlike the count of primitives above, which is
  // passed as it is.
  if (const int refusal = CheckPrimitives(frame.shapes, std::max(frame.shapeCount, 0))) return refusal;
  // The leader array must be tested first, as the second condition reads it.
  if (!HoldsItems(annotation->leaders, annotation->leaderCount) ||
      !std::ranges::all_of(HostItems(annotation->leaders, annotation->leaderCount),
                           HasPoints<KvWCGR2DPolyLine>, &KvWCGRLeader::line)) {
    return codes::kBadTessellation;
  }
  const bool isFinite =
      AreFinite(annotation->transformation, annotation->boundingSphere) &&
      std::ranges::all_of(HostItems(annotation->leaders, annotation->leaderCount),
                          [](const KvWCGRLeader& leader) { return HasFiniteNumbers(leader); });
  // The primitives and frame shapes are not in this test, since CheckPrimitives has covered their
  // numbers.
  if (!isFinite) return -1;
  document.AddCgrAnnotation(*annotation);
  return 0;
}

}  // namespace norvlumo
