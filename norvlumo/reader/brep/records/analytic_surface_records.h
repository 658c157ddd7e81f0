// The records of planes, cylinders, cones, spheres and tori. A surface has the parameters that evaluation
// takes, and natural ones, in which points and edge curves refer to it. An increment is a difference of
// parameters: it is scaled, but not shifted.
#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

#include "norvlumo/reader/brep/records/record_values.h"

namespace norvlumo {

// A scale that is nearer to 1, or an offset nearer to 0, needs no conversion.
inline constexpr double kLeastConversion = 1e-8;

// origin + u uDirection + v vDirection.
struct PlaneData final : EntityRecordData {
  Coordinates origin{};
  Coordinates uDirection{};
  Coordinates vDirection{};
  double uScale = 1;
  double vScale = 1;
  ParameterRange uLimits;
  ParameterRange vLimits;

  double ToNaturalU(double u, bool = false) const { return u / uScale; }
  double ToNaturalV(double v, bool = false) const { return v / vScale; }
  double FromNaturalU(double u, bool = false) const { return u * uScale; }
  double FromNaturalV(double v, bool = false) const { return v * vScale; }
  bool NeedsParameterConversion() const {
    return std::abs(uScale - 1) > kLeastConversion || std::abs(vScale - 1) > kLeastConversion;
  }
};

// origin + radius (cos u xAxis + sin u yAxis) + v xAxis × yAxis.
struct CylinderData final : EntityRecordData {
  Coordinates origin{};
  Coordinates xAxis{};
  Coordinates yAxis{};
  double radius = 0;
  ParameterRange uLimits;  // natural: lengths along the circle
  ParameterRange vLimits;
  double uScale = 1;
  double vScale = 1;

  double ToNaturalU(double u, bool = false) const { return u * radius / uScale; }
  double ToNaturalV(double v, bool = false) const { return v / vScale; }
  double FromNaturalU(double u, bool = false) const { return u * uScale / radius; }
  double FromNaturalV(double v, bool = false) const { return v * vScale; }
  ParameterRange URange() const { return {FromNaturalU(uLimits.start), FromNaturalU(uLimits.end)}; }
  ParameterRange VRange() const { return {FromNaturalV(vLimits.start), FromNaturalV(vLimits.end)}; }
};

// As stored: those of a sphere may be of any length.
struct SurfaceAxes {
  Coordinates origin{};
  Coordinates xAxis{};
  Coordinates yAxis{};
  Coordinates zAxis{};
};
void ReadSurfaceAxes(RecordCursor& bytes, SurfaceAxes& axes);

// origin + (radius + v cos angle) (cos u xAxis + sin u yAxis) + v sin angle zAxis.
struct ConeData final : EntityRecordData, SurfaceAxes {
  double angle = 0;  // between a generating line and the plane of the circle at v = 0
  double radius = 0;
  ParameterRange uLimits;
  ParameterRange vLimits;
  double uScale = 1;
  double vScale = 1;
  double vOffset = 0;

  double HalfAngle() const { return std::numbers::pi / 2 - angle; }
  double ToNaturalU(double u, bool = false) const { return u * uScale; }
  double ToNaturalV(double v, bool isIncrement = false) const {
    return v * vScale + (isIncrement ? 0 : vOffset);
  }
  double FromNaturalU(double u, bool = false) const { return u / uScale; }
  double FromNaturalV(double v, bool isIncrement = false) const {
    return (v - (isIncrement ? 0 : vOffset)) / vScale;
  }
  ParameterRange URange() const { return uLimits; }
  // Real cones with an offset state their limits without it.
  ParameterRange VRange() const { return vLimits; }
  // The scale of u is not asked.
  bool NeedsParameterConversion() const {
    return std::abs(vOffset) > kLeastConversion || std::abs(vScale - 1) > kLeastConversion;
  }
};

// origin + radius (cos v (cos u xAxis + sin u yAxis) + sin v zAxis), with the axes made unit.
struct SphereData final : EntityRecordData, SurfaceAxes {
  double radius = 0;
  ParameterRange uLimits;
  ParameterRange vLimits;
  double scale = 1;

  double ToNaturalU(double u, bool = false) const { return u * scale; }
  double ToNaturalV(double v, bool = false) const { return v * scale; }
  double FromNaturalU(double u, bool = false) const { return u / scale; }
  double FromNaturalV(double v, bool = false) const { return v / scale; }
  ParameterRange URange() const { return uLimits; }
  ParameterRange VRange() const { return vLimits; }
};

// origin + (majorRadius + minorRadius cos v) (cos u xAxis + sin u yAxis) + minorRadius sin v zAxis.
struct TorusData final : EntityRecordData, SurfaceAxes {
  double majorRadius = 0;
  double minorRadius = 0;
  ParameterRange uLimits;
  ParameterRange vLimits;  // in either order, and with the offset
  double uScale = 1;
  double vScale = 1;
  double vOffset = 0;

  double ToNaturalU(double u, bool = false) const { return u * uScale; }
  double ToNaturalV(double v, bool = false) const { return v * vScale; }
  double FromNaturalU(double u, bool = false) const { return u / uScale; }
  double FromNaturalV(double v, bool = false) const { return v / vScale; }
  ParameterRange URange() const { return uLimits; }
  ParameterRange VRange() const {
    return {(std::min)(vLimits.start, vLimits.end) - vOffset,
            (std::max)(vLimits.start, vLimits.end) - vOffset};
  }
};

DecodedRecord DecodePlaneRecord(RecordCursor& bytes);
DecodedRecord DecodeCylinderRecord(RecordCursor& bytes);
DecodedRecord DecodeConeRecord(RecordCursor& bytes);
DecodedRecord DecodeSphereRecord(RecordCursor& bytes);
DecodedRecord DecodeTorusRecord(RecordCursor& bytes);

}  // namespace norvlumo
