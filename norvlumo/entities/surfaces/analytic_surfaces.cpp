#include "norvlumo/entities/surfaces/analytic_surfaces.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <numeric>

#include "norvlumo/entities/surfaces/surface_mesh.h"
#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/records/geometry_values.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

using std::numbers::pi;

double WidthOf(const KvWLimit& range) { return range.second - range.first; }
KvWLimit Times(const KvWLimit& range, double factor) { return {range.first * factor, range.second * factor}; }
// The full turn that has these angles in its middle.
KvWLimit TurnAround(const KvWLimit& angles) {
  const double middle = (angles.first + angles.second) / 2;
  return {middle - pi, middle + pi};
}

// ---- What is large enough, within reach, and runs forward. No NaN passes. ----

bool IsRound(double radius, double degrees) {
  return radius >= 0.001 && degrees >= 0.1 && degrees * radius >= 0.01;
}

// A host that computes its angles may miss a start at 0.
KvWLimit WithCleanStart(const KvWLimit& sweep) {
  return {std::abs(sweep.first) < 1e-9 ? 0 : sweep.first, sweep.second};
}

// How far it reaches along its axis. Bare ones are often unbounded, with the greatest of all numbers.
double LengthFrom(const KvWLimit& lengths, bool standsAlone) {
  return standsAlone ? std::max(std::abs(lengths.first), std::abs(lengths.second)) : 0;
}

// Beyond these ranges the angles of one that stands alone are degrees. Hosts round pi.
constexpr double kRoundingOfAngles = 0.01;
bool IsWithinTurn(const KvWLimit& angles) { return std::abs(WidthOf(angles)) <= 2 * pi + kRoundingOfAngles; }
bool AreLatitudes(const KvWLimit& angles) {
  return std::max(std::abs(angles.first), std::abs(angles.second)) <= pi / 2 + kRoundingOfAngles;
}

bool IsSound(const SurfaceFrame& frame) {
  const auto& [origin, x, y, z] = frame;
  return AreFinite(origin, x, y, z) && HaveLengths(x, y, z);
}

// The lengths of a bare one are not stored.
bool IsValid(const CylinderShape& cylinder, bool standsAlone) {
  const auto& [plane, radius, sweep, lengths] = cylinder;
  const double reach = std::hypot(radius, LengthFrom(lengths, standsAlone));
  return AreFinite(plane) && HaveLengths(plane.uVector, plane.vVector) &&
         AreInReach(LengthOf(plane.origin) + reach, sweep.second) &&
         IsRound(radius, WidthOf(sweep) * (180 / pi)) && sweep.first >= 0 && WidthOf(lengths) > 0 &&
         (!standsAlone || IsWithinTurn(sweep));
}

bool IsValid(const ConeShape& cone, bool standsAlone) {
  const auto& [frame, slantAngle, radius, sweep, lengths] = cone;
  const double reach = std::hypot(radius, LengthFrom(lengths, standsAlone));
  return IsSound(frame) && AreFinite(lengths) && AreInReach(LengthOf(frame.origin) + reach, sweep.second) &&
         ToDegrees(std::abs(pi / 2 - slantAngle)) < 90 && ToDegrees(WidthOf(sweep)) >= 0.01 && radius >= 0 &&
         sweep.first >= 0 && (!standsAlone || IsWithinTurn(sweep));
}

bool IsValid(const SphereShape& sphere, bool standsAlone) {
  const auto& [frame, radius, sweep, latitudes] = sphere;
  return IsSound(frame) &&
         AreInReach(LengthOf(frame.origin) + radius, sweep.first, sweep.second, latitudes.first,
                    latitudes.second) &&
         IsRound(radius, ToDegrees(WidthOf(sweep))) &&
         (!standsAlone || (IsWithinTurn(sweep) && AreLatitudes(latitudes)));
}

bool IsValid(const TorusShape& torus, bool standsAlone) {
  const double sweep = WidthOf(torus.sweep), around = std::abs(WidthOf(torus.tubeAngles));
  return IsSound(torus.frame) &&
         AreInReach(LengthOf(torus.frame.origin) + torus.radius + torus.tubeRadius, torus.sweep.first,
                    torus.sweep.second, torus.tubeAngles.first, torus.tubeAngles.second) &&
         torus.radius >= 0.000101 && sweep >= 0.0001 && sweep * torus.radius >= 0.001 &&
         torus.tubeRadius >= 0.001 && around >= 1e-5 && around * torus.tubeRadius >= 0.001 &&
         (!standsAlone || (IsWithinTurn(torus.sweep) && IsWithinTurn(torus.tubeAngles)));
}

// ---- Records ----

// A bare cone of a kernel can be endless. Its record ends with the model, or at its apex.
KvWLimit LengthsInModel(const ConeShape& cone, Release release) {
  const double extent = kModelExtent[release], apex = 0 - cone.radius / std::sin(cone.slantAngle);
  auto [start, end] = cone.lengths;
  if (end > 0 && !IsInReach(end)) end = extent;
  if (start < 0 && !IsInReach(start)) start = apex < end ? std::max(-extent, apex) : -extent;
  return {start, end};
}

// Along the axis it reaches as far as the model.
SurfaceLimits LimitsOf(const CylinderShape& cylinder, Release release) {
  return {Times(cylinder.sweep, cylinder.radius), KvWLimit{-kModelExtent[release], kModelExtent[release]}};
}

// From V5R21 on a byte in front of the directions tells which components are 0, and one in front of the
// scales which of those are 1; such values are left out, and so is the start of the period where it is that
// of the sweep.
ByteBuffer ValuesOf(const CylinderShape& cylinder, Release release) {
  const auto& [plane, radius, sweep, lengths] = cylinder;
  const SurfaceLimits limits = LimitsOf(cylinder, release);
  const auto [start, end] = limits[0];
  const double period = (end + start - 2 * pi * radius) * 0.5;
  const std::array directions{plane.uVector.x, plane.uVector.y, plane.uVector.z,
                              plane.vVector.x, plane.vVector.y, plane.vVector.z};
  const bool isPacked = release >= kR21;
  ByteBuffer data;
  AppendVectors(data, {plane.origin});
  if (isPacked) {
    std::uint8_t zeros = 0;
    for (std::size_t i = 0; i < directions.size(); ++i) zeros |= (directions[i] == 0) << i;
    data.U8(zeros);
  }
  for (const double component : directions) {
    if (!isPacked || component != 0) data.F64(component);
  }
  AppendPairs(data.F64(radius), limits);
  if (isPacked) {
    constexpr std::uint8_t kUnscaled = 3, kPeriodOfSweep = 4;
    data.U8(period == start ? kUnscaled | kPeriodOfSweep : kUnscaled);
  } else {
    AppendReals(data, {1.0, 1.0});
  }
  if (release >= kR11 && !(isPacked && period == start)) data.F64(period);
  return data;
}

// The same surface with the same parameters. V5's cones widen along their axis.
ConeShape Widening(ConeShape cone) {
  if (cone.slantAngle > pi / 2) {
    cone.slantAngle = pi - cone.slantAngle;
    cone.frame.z = Scaled(cone.frame.z, -1);
  }
  return cone;
}

// The record has the angle between the side and the base.
ByteBuffer ValuesOf(const ConeShape& cone) {
  ByteBuffer data;
  AppendVectors(data, {cone.frame.origin, cone.frame.x, cone.frame.y, cone.frame.z});
  AppendReals(data, {pi / 2 - cone.slantAngle, cone.radius});
  AppendPairs(data, {cone.sweep, cone.lengths});
  AppendReals(data, {1.0, 1.0, 0.0});
  AppendPairs(data, {TurnAround(cone.sweep)});
  return data;
}

ByteBuffer ValuesOf(const SphereShape& sphere, Release release) {
  const auto& [frame, radius, sweep, latitudes] = sphere;
  ByteBuffer data;
  AppendVectors(data,
                {frame.origin, Scaled(frame.x, radius), Scaled(frame.y, radius), Scaled(frame.z, radius)});
  AppendPairs(data.F64(radius), {sweep, latitudes});
  data.F64(radius);
  if (release >= kR11) data.F64((sweep.second + sweep.first - 2 * pi) * radius * 0.5);
  return data;
}

ByteBuffer ValuesOf(const TorusShape& torus) {
  const auto& [frame, radius, tubeRadius, sweep, tubeAngles, isCore] = torus;
  KvWLimit tubeRange = TurnAround(tubeAngles);
  if (tubeRadius > radius) {
    const double atAxis = std::acos(-radius / tubeRadius);
    tubeRange = isCore ? KvWLimit{atAxis, 2 * pi - atAxis} : KvWLimit{-atAxis, atAxis};
  }
  ByteBuffer data;
  AppendVectors(data, {frame.origin, frame.x, frame.y, frame.z});
  AppendReals(data, {radius, tubeRadius});
  AppendPairs(data, {sweep, TurnAround(sweep), tubeAngles, tubeRange});
  AppendReals(data, {radius, tubeRadius, 0.0});
  return data;
}

// ---- Their points, at parameters as pcurves give them ----

KvWVector Revolved(const SurfaceFrame& frame, double angle, double radius, double height) {
  const KvWVector outward = Sum(Scaled(frame.x, std::cos(angle)), Scaled(frame.y, std::sin(angle)));
  return Sum(frame.origin, Sum(Scaled(outward, radius), Scaled(frame.z, height)));
}

SurfaceShape ShapeOf(const CylinderShape& cylinder) {
  const auto& [origin, x, y] = cylinder.plane;
  return [frame = SurfaceFrame{origin, x, y, Cross(x, y)}, radius = cylinder.radius](const KvWLimit& at) {
    return Revolved(frame, at.first / radius, radius, at.second);
  };
}

SurfaceShape ShapeOf(const ConeShape& cone) {
  return [cone](const KvWLimit& at) {
    return Revolved(cone.frame, at.first, cone.radius + at.second * std::sin(cone.slantAngle),
                    at.second * std::cos(cone.slantAngle));
  };
}

// A sphere is a tube around a point.
SurfaceShape TubeShape(const SurfaceFrame& frame, double distance, double radius) {
  const double sweepRadius = distance > 0 ? distance : radius;
  return [=](const KvWLimit& at) {
    const double around = at.second / radius;
    return Revolved(frame, at.first / sweepRadius, distance + radius * std::cos(around),
                    radius * std::sin(around));
  };
}
SurfaceShape ShapeOf(const SphereShape& sphere) { return TubeShape(sphere.frame, 0, sphere.radius); }
SurfaceShape ShapeOf(const TorusShape& torus) {
  return TubeShape(torus.frame, torus.radius, torus.tubeRadius);
}

// ---- What annotations on their faces move with ----

// At v = 0 it has this radius, and runs off at this angle to its axis.
std::optional<KvWPlane> FaceAxesOf(const SurfaceFrame& frame, const KvWLimit& sweep, double radius,
                                   double slantAngle = 0) {
  const double angle = std::midpoint(sweep.first, sweep.second);
  const auto inSpace = [&](double x, double y, double z) {
    return Sum(Sum(Scaled(frame.x, x), Scaled(frame.y, y)), Scaled(frame.z, z));
  };
  const double cosine = std::cos(angle), sine = std::sin(angle), outwards = std::sin(slantAngle);
  return AxesOfSurface(Revolved(frame, angle, radius, 0), inSpace(-radius * sine, radius * cosine, 0),
                       inSpace(outwards * cosine, outwards * sine, std::cos(slantAngle)));
}

// ---- What pictures tell of their faces ----

// Of the direction x and y are told; its z has the sign of the first size.
ExactShape AroundAxis(ExactShape::Kind kind, const KvWVector& point, const KvWVector& axis, double first,
                      double second = 0) {
  const auto [x, y, z] = ToFloats(point);
  const auto [along, across, up] = ToFloats(DirectionOf(axis));
  const auto signedFirst = static_cast<float>(up < 0 ? -first : first);
  return {kind, {x, y, z, along, across, signedFirst, static_cast<float>(second)}};
}

ExactShape ExactOf(const CylinderShape& cylinder) {
  const auto& [origin, x, y] = cylinder.plane;
  return AroundAxis(ExactShape::kCylinder, origin, Cross(x, y), cylinder.radius);
}
ExactShape ExactOf(const ConeShape& cone) {
  const double toApex = -cone.radius / std::tan(cone.slantAngle);
  return AroundAxis(ExactShape::kCone, Sum(cone.frame.origin, Scaled(cone.frame.z, toApex)),
                    Scaled(cone.frame.z, cone.slantAngle), cone.slantAngle);
}
ExactShape ExactOf(const SphereShape& sphere) {
  const auto [x, y, z] = ToFloats(sphere.frame.origin);
  return {ExactShape::kSphere, {x, y, z, static_cast<float>(sphere.radius)}};
}
ExactShape ExactOf(const TorusShape& torus) {
  return AroundAxis(ExactShape::kTorus, torus.frame.origin, torus.frame.z, torus.radius, torus.tubeRadius);
}

// ---- The faces of those that stand alone, within these ranges of their parameters ----

constexpr KvWLimit kAlongU{1, 0}, kAlongV{0, 1}, kAgainstU{-1, 0}, kAgainstV{0, -1};

SurfacePatch CylinderPatch(const KvWLimit& u, const KvWLimit& v) {
  const KvWLimit height{0, WidthOf(v)};
  return {{{{0, v.second}, kAlongU, u},
           {{u.first, v.first}, kAlongV, height},
           {{0, v.first}, kAlongU, u},
           {{u.second, v.first}, kAlongV, height}},
          {{0, false}, {1, false}, {2, true}, {3, true}}};
}

SurfacePatch ConePatch(const KvWLimit& u, const KvWLimit& v) {
  const KvWLimit width{0, WidthOf(u)}, height{0, WidthOf(v)};
  return {{{{u.first, v.first}, kAlongU, width},
           {{u.second, v.first}, kAlongV, height},
           {{u.first, v.second}, kAlongU, width},
           {{u.first, v.second}, kAgainstV, height}},
          {{0, true}, {1, true}, {2, false}, {3, true}}};
}

// Three sides; the fourth is the apex.
SurfacePatch ApexPatch(const KvWLimit& u, double length) {
  return {{{{u.second, 0}, kAlongV, {0, length}},
           {{u.first, length}, kAlongU, {0, WidthOf(u)}},
           {{u.first, 0}, kAlongV, {0, length}}},
          {{0, true}, {1, false}, {2, false}}};
}

SurfacePatch SpherePatch(const KvWLimit& u, const KvWLimit& v) {
  return {{{{0, v.first}, kAlongU, u},
           {{u.second, 0}, kAlongV, v},
           {{u.second, v.second}, kAgainstU, {0, WidthOf(u)}},
           {{u.first, v.second}, kAgainstV, {0, WidthOf(v)}}},
          {{0, true}, {1, true}, {2, true}, {3, true}}};
}

// Its loop runs clockwise.
SurfacePatch TorusPatch(const KvWLimit& u, const KvWLimit& v) {
  return {{{{0, v.first}, kAlongU, u},
           {{0, v.second}, kAlongU, u},
           {{u.first, 0}, kAlongV, v},
           {{u.second, 0}, kAlongV, v}},
          {{0, false}, {2, true}, {1, true}, {3, false}},
          false};
}

}  // namespace
}  // namespace norvlumo

using norvlumo::ShapeOf;
using norvlumo::Times;

int CCylindricalSurface::Create(norvlumo::CylinderShape cylinder, bool standsAlone, const char* name) {
  if (standsAlone && !CanStandAlone()) return codes::kUnsuitableBody;
  cylinder.sweep = norvlumo::WithCleanStart(cylinder.sweep);
  if (!norvlumo::IsValid(cylinder, standsAlone)) return codes::kBadCylinder;
  limits_ = norvlumo::LimitsOf(cylinder, Part().release);
  const auto& [origin, x, y] = cylinder.plane;
  const KvWVector axis = norvlumo::Cross(x, y);
  axis_ = {origin, axis};
  faceAxes_ = norvlumo::FaceAxesOf({origin, x, y, axis}, cylinder.sweep, cylinder.radius);
  exact_ = norvlumo::ExactOf(cylinder);
  norvlumo::ByteBuffer values = norvlumo::ValuesOf(cylinder, Part().release);
  if (!standsAlone) return QueueBare(norvlumo::record_type::kCylinder, std::move(values), ShapeOf(cylinder));
  const norvlumo::RevolvedFace shown = RevolvedFaceOf(cylinder);
  return CreateSurfaceBody(norvlumo::record_type::kCylinder, std::move(values), ShapeOf(cylinder),
                           norvlumo::CylinderPatch(Times(cylinder.sweep, cylinder.radius), cylinder.lengths),
                           name, &shown);
}

int CConicalSurface::Create(norvlumo::ConeShape cone, bool standsAlone, const char* name) {
  if (standsAlone && !CanStandAlone()) return codes::kUnsuitableBody;
  cone.sweep = norvlumo::WithCleanStart(cone.sweep);
  if (!standsAlone) cone.lengths = norvlumo::LengthsInModel(cone, Part().release);
  if (!norvlumo::IsValid(cone, standsAlone)) return codes::kBadCone;
  cone = norvlumo::Widening(cone);
  axis_ = {cone.frame.origin, cone.frame.z};
  faceAxes_ = norvlumo::FaceAxesOf(cone.frame, cone.sweep, cone.radius, cone.slantAngle);
  exact_ = norvlumo::ExactOf(cone);
  if (!standsAlone) return QueueBare(norvlumo::record_type::kCone, norvlumo::ValuesOf(cone), ShapeOf(cone));
  // The cones of document interfaces always start at their start length.
  const bool startsAtApex = cone.radius < 1e-14 && !isBound;
  const norvlumo::RevolvedFace shown = RevolvedFaceOf(cone, startsAtApex);
  return CreateSurfaceBody(norvlumo::record_type::kCone, norvlumo::ValuesOf(cone), ShapeOf(cone),
                           startsAtApex ? norvlumo::ApexPatch(cone.sweep, cone.lengths.second)
                                        : norvlumo::ConePatch(cone.sweep, cone.lengths),
                           name, &shown);
}

int CSphericalSurface::Create(const norvlumo::SphereShape& sphere, bool standsAlone, const char* name) {
  if (standsAlone && !CanStandAlone()) return codes::kUnsuitableBody;
  if (!norvlumo::IsValid(sphere, standsAlone)) return codes::kBadSphere;
  axis_ = {sphere.frame.origin, sphere.frame.z};
  faceAxes_ = norvlumo::FaceAxesOf(sphere.frame, sphere.sweep, sphere.radius);
  exact_ = norvlumo::ExactOf(sphere);
  norvlumo::ByteBuffer values = norvlumo::ValuesOf(sphere, Part().release);
  if (!standsAlone) return QueueBare(norvlumo::record_type::kSphere, std::move(values), ShapeOf(sphere));
  const norvlumo::RevolvedFace shown = RevolvedFaceOf(sphere);
  return CreateSurfaceBody(
      norvlumo::record_type::kSphere, std::move(values), ShapeOf(sphere),
      norvlumo::SpherePatch(Times(sphere.sweep, sphere.radius), Times(sphere.latitudes, sphere.radius)), name,
      &shown);
}

int CToroidalSurface::Create(const norvlumo::TorusShape& torus, bool standsAlone, const char* name) {
  if (standsAlone && !CanStandAlone()) return codes::kUnsuitableBody;
  if (!norvlumo::IsValid(torus, standsAlone)) return codes::kBadTorus;
  axis_ = {torus.frame.origin, torus.frame.z};
  faceAxes_ = norvlumo::FaceAxesOf(torus.frame, torus.sweep, torus.radius + torus.tubeRadius);
  exact_ = norvlumo::ExactOf(torus);
  if (!standsAlone)
    return QueueBare(norvlumo::record_type::kTorus, norvlumo::ValuesOf(torus), ShapeOf(torus));
  const norvlumo::RevolvedFace shown = RevolvedFaceOf(torus);
  return CreateSurfaceBody(
      norvlumo::record_type::kTorus, norvlumo::ValuesOf(torus), ShapeOf(torus),
      norvlumo::TorusPatch(Times(torus.sweep, torus.radius), Times(torus.tubeAngles, torus.tubeRadius)), name,
      &shown);
}
