/*
 * Draws the five kinds of surface with random sizes, each in the frame it is handed. Every
 * function creates a handle, calls its CreateEntity and returns a Shape with the result, the
 * attributes and a distance that is zero for points on the surface. The distances capture by
 * value, because they are called after the drawing is gone. The table at the end is how other code
 * reaches the functions.
 */
#include <cmath>

#include "tests/memory/part/shapes.h"

namespace norvlumo::memory {
namespace {

// Angles in radians.
struct Sweep {
  double start, end;

  // The start is declared first, so the end can build on it. The span is 1 to 6, short of a full
  // turn of about 6.28, though the end itself may reach 9.
  explicit Sweep(Choices& choices) : start(choices.Real(0, 3)), end(start + choices.Real(1, 6)) {}
};

// How far a value lies outside its limits.
double Beyond(double value, double low, double high) {
  // Zero within the limits: for 0 to 10, a value of 7 gives 0 and 12 gives 2.
  return std::abs(value - std::clamp(value, low, high));
}

// The plane is spanned by the fixed y and z axes and takes just the origin from the frame, so the
// distance is the difference in x, whatever way the frame is turned.
Shape DrawPlane(const Drawing& drawing) {
  const std::shared_ptr plane = drawing.host.New<CKvWPlanarSurface>();
  const KvWVector at = drawing.frame.origin;
  return {plane->CreateEntity(at, {0, 1, 0}, {0, 0, 1}, true, drawing.name), Attributes(plane),
          [=](const KvWVector& other) { return std::abs(other.x - at.x); }};
}

Shape DrawCylinder(const Drawing& drawing) {
  const std::shared_ptr cylinder = drawing.host.New<CKvWCylindricalSurface>();
  const Frame& frame = drawing.frame;
  const double radius = drawing.choices.Real(1, 15), length = drawing.choices.Real(1, 15);
  const Sweep sweep(drawing.choices);
  return {cylinder->CreateEntity({frame.origin, frame.x, frame.y}, radius, sweep.start, sweep.end, 0, length,
                                 true, drawing.name),
          Attributes(cylinder), [=](const KvWVector& other) {
            const KvWVector point = frame.Of(other);
            // Joins the gap to the radius with the overshoot along the axis. With radius 5 and
            // length 10, the point (3, 4, 12) has gaps of 0 and 2, so 2 in all. The sweep is not
            // checked.
            return std::hypot(std::hypot(point.x, point.y) - radius, Beyond(point.z, 0, length));
          }};
}

Shape DrawCone(const Drawing& drawing) {
  const std::shared_ptr cone = drawing.host.New<CKvWConicalSurface>();
  const Frame& frame = drawing.frame;
  const double radius = drawing.choices.Real(1, 10), length = drawing.choices.Real(1, 10), slant = 0.4;
  const Sweep sweep(drawing.choices);
  return {cone->CreateEntity(frame.origin, frame.x, frame.y, frame.z, slant, radius, sweep.start, sweep.end,
                             0, length, true, drawing.name),
          Attributes(cone), [=](const KvWVector& other) {
            // The radius grows with height by the tangent of the slant: from 5 at the base it is
            // about 9.23 at height 10. The gap is measured across the axis and not at right angles
            // to the surface, which makes no difference where it is zero.
            const KvWVector point = frame.Of(other);
            return std::hypot(std::hypot(point.x, point.y) - radius - point.z * std::tan(slant),
                              Beyond(point.z, 0, length));
          }};
}

Shape DrawSphere(const Drawing& drawing) {
  const std::shared_ptr sphere = drawing.host.New<CKvWSphericalSurface>();
  const Frame& frame = drawing.frame;
  const double radius = drawing.choices.Real(1, 15);
  const Sweep sweep(drawing.choices);
  // The sphere is cut off at -1 and 1 radians of latitude, but the distance asks only for the
  // radius.
  return {sphere->CreateEntity(frame.origin, frame.x, frame.y, frame.z, radius, sweep.start, sweep.end, -1, 1,
                               true, drawing.name),
          Attributes(sphere), [=](const KvWVector& other) {
            const KvWVector point = frame.Of(other);
            return std::abs(std::hypot(point.x, point.y, point.z) - radius);
          }};
}

Shape DrawTorus(const Drawing& drawing) {
  const std::shared_ptr torus = drawing.host.New<CKvWToroidalSurface>();
  const Frame& frame = drawing.frame;
  // The tube is at most 6 and the radius at least 8, so the torus never meets itself at the axis.
  const double radius = drawing.choices.Real(8, 12), tube = drawing.choices.Real(1, 6);
  const Sweep sweep(drawing.choices), around(drawing.choices);
  return {torus->CreateEntity(frame.origin, frame.x, frame.y, frame.z, radius, tube, sweep.start, sweep.end,
                              around.start, around.end, true, drawing.name, false),
          Attributes(torus), [=](const KvWVector& other) {
            const KvWVector point = frame.Of(other);
            // First the distance from the circle in the middle of the tube, then that from the
            // tube's wall. With radius 10 and tube 3, the point (13, 0, 0) gives 3 and then 0.
            return std::abs(std::hypot(std::hypot(point.x, point.y) - radius, point.z) - tube);
          }};
}

}  // namespace

// The extern declaration in the header gives this constant external linkage; without it a const at
// this level would be private to the file.
const std::vector<ShapeKind> kSurfaces = {
    {"plane", DrawPlane},   {"cylinder", DrawCylinder}, {"cone", DrawCone},
    {"sphere", DrawSphere}, {"torus", DrawTorus},
};

}  // namespace norvlumo::memory
