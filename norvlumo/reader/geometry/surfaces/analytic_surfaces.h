// Planes, cylinders, cones, spheres and tori. Below, E(u) is cos u xAxis + sin u yAxis.
#pragma once

#include "norvlumo/reader/brep/records/analytic_surface_records.h"
#include "norvlumo/reader/geometry/surfaces/kv_surface.h"
#include "norvlumo/reader/geometry/with_record.h"

namespace norvlumo {

// Compares the length with one turn, so two turns do not count. From 0 to 6.2831853 passes, being
// about 7e-9 short; from 0 to 6.2831 does not.
inline bool IsFullTurn(const ParameterRange& bounds, double tolerance = 1e-8) {
  return std::abs(bounds.end - bounds.start - numerics::kFullTurn) < tolerance;
}

// Its record converts its parameters; without one they become 0.
template <typename Data, std::int32_t kType>
class AnalyticSurface : public WithRecord<CKvSurface, Data, kType> {
public:
  using WithRecord<CKvSurface, Data, kType>::WithRecord;

  // A result of 0 may be a converted value or the lack of a record; the caller cannot tell which
  // from the number.
  double ToNaturalU(double u, bool isIncrement = false) const override {
    return this->data_ ? this->data_->ToNaturalU(u, isIncrement) : 0;
  }
  double ToNaturalV(double v, bool isIncrement = false) const override {
    return this->data_ ? this->data_->ToNaturalV(v, isIncrement) : 0;
  }
  // Without a record, a round trip through ToNaturalU and back ends in 0, not in the value it
  // began with.
  double FromNaturalU(double u, bool isIncrement = false) const override {
    return this->data_ ? this->data_->FromNaturalU(u, isIncrement) : 0;
  }
  double FromNaturalV(double v, bool isIncrement = false) const override {
    return this->data_ ? this->data_->FromNaturalV(v, isIncrement) : 0;
  }
};

// One whose u is the angle about an axis.
template <typename Data, std::int32_t kType>
class RoundSurface : public AnalyticSurface<Data, kType> {
public:
  using AnalyticSurface<Data, kType>::AnalyticSurface;

  // Read from the record at each call; nothing is cached here.
  ParameterRange GetUBounds() const override { return this->data_ ? this->data_->URange() : kMissingRange; }
  ParameterRange GetVBounds() const override { return this->data_ ? this->data_->VRange() : kMissingRange; }
  // Goes through the virtual GetUBounds, so an override of the bounds also decides closure. A
  // range from 0 to pi is open.
  bool IsClosedU() const override { return IsFullTurn(GetUBounds()); }
};

// Tests the axes as the record stores them and is false for null, so callers may pass data_
// unchecked. CKvCylinder needs no such test, because its third axis is the cross product of the
// other two.
inline bool HasRightHandedAxes(const SurfaceAxes* axes) {
  using numerics::ToVec3;
  return axes && IsRightHanded(ToVec3(axes->xAxis), ToVec3(axes->yAxis), ToVec3(axes->zAxis));
}

}  // namespace norvlumo

// origin + u uDirection + v vDirection. Its bounds are always -1e6 and 1e6.
class NORVLUMO_API CKvPlane
    : public norvlumo::AnalyticSurface<norvlumo::PlaneData, norvlumo::record_type::kPlane> {
  using Data = norvlumo::PlaneData;

public:
  using AnalyticSurface::AnalyticSurface;

  bool GetOrigin(double* origin) const { return CopyField(&Data::origin, origin); }
  bool GetUDirection(double* direction) const { return CopyField(&Data::uDirection, direction); }
  bool GetVDirection(double* direction) const { return CopyField(&Data::vDirection, direction); }
  // Maps a step in parameters, so the origin takes no part. With directions (1, 0, 0) and (0, 1,
  // 0), uv = (2, 3) gives (2, 3, 0). Without a record it returns false and leaves vector as it
  // was.
  bool ParameterVectorToSpace(const double* uv, double* vector) const;

  // These hold without a record too, whereas the round surfaces then give kMissingRange.
  norvlumo::ParameterRange GetUBounds() const override { return {-1e6, 1e6}; }
  norvlumo::ParameterRange GetVBounds() const override { return GetUBounds(); }
  bool NeedsParameterConversion() const override { return data_ && data_->NeedsParameterConversion(); }
  // Parameters outside the bounds are not clamped; the plane simply goes on.
  EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant, norvlumo::EvalMode,
                      PointDerivatives& out) const override;
};

// origin + radius E(u) + v xAxis x yAxis
class NORVLUMO_API CKvCylinder
    : public norvlumo::RoundSurface<norvlumo::CylinderData, norvlumo::record_type::kCylinder> {
  using Data = norvlumo::CylinderData;

public:
  using RoundSurface::RoundSurface;

  bool GetOrigin(double* origin) const { return CopyField(&Data::origin, origin); }
  bool GetXAxis(double* axis) const { return CopyField(&Data::xAxis, axis); }
  bool GetYAxis(double* axis) const { return CopyField(&Data::yAxis, axis); }
  double GetRadius() const { return Field(&Data::radius); }

  // The axes enter with their stored lengths. With unit axes x and y, the origin at 0 and radius
  // 2, the parameters (0, 3) give (2, 0, 3).
  EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant, norvlumo::EvalMode,
                      PointDerivatives& out) const override;
};

// origin + (radius + v sin halfAngle) E(u) + v cos halfAngle zAxis
class NORVLUMO_API CKvCone : public norvlumo::RoundSurface<norvlumo::ConeData, norvlumo::record_type::kCone> {
  using Data = norvlumo::ConeData;

public:
  using RoundSurface::RoundSurface;

  bool GetOrigin(double* origin) const { return CopyField(&Data::origin, origin); }
  bool GetXAxis(double* axis) const { return CopyField(&Data::xAxis, axis); }
  bool GetYAxis(double* axis) const { return CopyField(&Data::yAxis, axis); }
  bool GetZAxis(double* axis) const { return CopyField(&Data::zAxis, axis); }
  double GetRadius() const { return Field(&Data::radius); }
  // Asks the record for the half angle instead of returning the angle field that Evaluate reads.
  // By the formula above, a half angle of 30 degrees goes with a stored angle of 60: the radius
  // grows by 0.5 for each unit of v.
  double GetHalfAngle() const { return data_ ? data_->HalfAngle() : norvlumo::kMissingReal; }
  double GetUScale() const { return Field(&Data::uScale); }
  bool HasRightHandedFrame() const { return norvlumo::HasRightHandedAxes(data_); }

  // Among the round surfaces here, only the cone puts this question to its record.
  bool NeedsParameterConversion() const override { return data_ && data_->NeedsParameterConversion(); }
  // With unit axes, v measures along the slant, not the axis. For radius 2 and a half angle of 30
  // degrees, v = 4 gives a circle of radius 4 at height 3.46, and v = -4 the apex. Evaluate does
  // not stop there; beyond it the radius is negative.
  EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant, norvlumo::EvalMode,
                      PointDerivatives& out) const override;
};

// center + radius (cos v E(u) + sin v zAxis)
class NORVLUMO_API CKvSphere
    : public norvlumo::RoundSurface<norvlumo::SphereData, norvlumo::record_type::kSphere> {
  using Data = norvlumo::SphereData;

public:
  // Declared here, not inherited as in the other round surfaces, because frame_ has to be filled
  // from the record.
  CKvSphere(std::int32_t id, EntityContext* context, const CKvEntity* owner);

  bool GetCenter(double* center) const { return CopyField(&Data::origin, center); }
  // Of unit length, whatever the record holds.
  bool GetXAxis(double* axis) const { return CopyAxis(frame_.x, axis); }
  bool GetYAxis(double* axis) const { return CopyAxis(frame_.y, axis); }
  bool GetZAxis(double* axis) const { return CopyAxis(frame_.z, axis); }
  double GetRadius() const { return Field(&Data::radius); }
  double GetScale() const { return Field(&Data::scale); }
  // Judges the stored axes, not the normalized ones in frame_.
  bool HasRightHandedFrame() const { return norvlumo::HasRightHandedAxes(data_); }

  // Closed only if v itself spans a full turn; bounds from -pi/2 to pi/2, pole to pole, are open.
  bool IsClosedV() const override { return IsFullTurn(GetVBounds()); }
  EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant, norvlumo::EvalMode,
                      PointDerivatives& out) const override;

private:
  // The test for a record keeps the zero frame of a surface without one from being handed out as
  // axes.
  bool CopyAxis(const norvlumo::numerics::Vec3& axis, double* out) const;

  // Written only in the constructor. It stays zero without a record, so its users must test data_
  // first.
  norvlumo::numerics::Frame frame_{};
};

// center + (majorRadius + minorRadius cos v) E(u) + minorRadius sin v zAxis
class NORVLUMO_API CKvTorus
    : public norvlumo::RoundSurface<norvlumo::TorusData, norvlumo::record_type::kTorus> {
  using Data = norvlumo::TorusData;

public:
  using RoundSurface::RoundSurface;

  bool GetCenter(double* center) const { return CopyField(&Data::origin, center); }
  bool GetXAxis(double* axis) const { return CopyField(&Data::xAxis, axis); }
  bool GetYAxis(double* axis) const { return CopyField(&Data::yAxis, axis); }
  bool GetZAxis(double* axis) const { return CopyField(&Data::zAxis, axis); }
  double GetMajorRadius() const { return Field(&Data::majorRadius); }
  double GetMinorRadius() const { return Field(&Data::minorRadius); }
  double GetUScale() const { return Field(&Data::uScale); }
  double GetVScale() const { return Field(&Data::vScale); }
  bool HasRightHandedFrame() const { return norvlumo::HasRightHandedAxes(data_); }

  // Independent of closure in u: a torus may go fully round its axis while its tube covers only
  // part of a turn.
  bool IsClosedV() const override { return IsFullTurn(GetVBounds()); }
  // With radii 5 and 2, the parameters (0, pi/2) give center + 5 xAxis + 2 zAxis, the top of the
  // tube.
  EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant, norvlumo::EvalMode,
                      PointDerivatives& out) const override;
};
