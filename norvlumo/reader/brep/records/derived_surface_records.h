// The records of surfaces that are made from their children: swept from a profile curve, or offset from,
// transformed from or carried by a support surface.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "norvlumo/reader/brep/records/analytic_surface_records.h"

namespace norvlumo {

// How u runs along the profile curve, the first child.
struct ProfileRange {
  std::array<SpanParameter, 2> uLimits;  // on the profile
  double uScale = 1;
  double uOffset = 0;

  bool IsReversed() const { return uScale < 0; }
  SpanParameter UMinSpan() const { return uLimits[IsReversed() ? 1 : 0]; }
  SpanParameter UMaxSpan() const { return uLimits[IsReversed() ? 0 : 1]; }
};

// profile(u) + v direction.
struct ExtrudeData final : EntityRecordData, ProfileRange {
  Coordinates direction{};
  ParameterRange vLimits;

  double SignedOffset() const { return IsReversed() ? -uOffset : uOffset; }
  double ToNaturalU(double u, bool isIncrement = false) const {
    return u / uScale - (isIncrement ? 0 : SignedOffset());
  }
  double FromNaturalU(double u, bool isIncrement = false) const {
    return uScale * (u + (isIncrement ? 0 : SignedOffset()));
  }
  ParameterRange VRange() const { return vLimits; }
};

// The profile, turned by the angle v about zAxis through origin.
struct RevolveData final : EntityRecordData, ProfileRange, SurfaceAxes {
  ParameterRange vLimits;  // natural: the angle times vReference
  double vReference = 1;
  double vScale = 1;

  double ToNaturalU(double u, bool isIncrement = false) const {
    return (u - (isIncrement ? 0 : uOffset)) / uScale;
  }
  double FromNaturalU(double u, bool isIncrement = false) const {
    return u * uScale + (isIncrement ? 0 : uOffset);
  }
  double ToNaturalV(double v, bool = false) const { return v * vReference / vScale; }
  double FromNaturalV(double v, bool = false) const { return v / vReference * vScale; }
  ParameterRange VRange() const { return {FromNaturalV(vLimits.start), FromNaturalV(vLimits.end)}; }
};

struct OffsetSurfaceData final : EntityRecordData {
  double distance = 0;
  std::array<double, 4> limits{};
};

struct ProcOffsetSurfaceData final : EntityRecordData {
  double distance = 0;
  ParameterRange uLimits;
  ParameterRange vLimits;
};

// Its support carries its geometry, as for the next three.
struct FilletRecordStruct final : EntityRecordData {
  std::optional<double> parameter;
  double value = 0;
  std::array<std::int16_t, 6> numbers{};  // the second tells whether there is a parameter
};

struct DraftRecordStruct final : EntityRecordData {
  std::array<std::int16_t, 2> numbers{};
};

struct ChamferRecordStruct final : EntityRecordData {
  std::array<std::int16_t, 3> numbers{};
  std::uint8_t flag = 0;
};

struct SpecSurfaceRecordStruct final : EntityRecordData {
  std::int16_t first = 0;
  std::array<double, 4> values{};
};

// In the spans of the support.
struct SupportLimits {
  SpanParameter uMin, vMin, uMax, vMax;
};

// transform(support).
struct LinTrfRecordStruct final : EntityRecordData, SupportLimits {
  RecordFrame transform;
};

// outputFrame(bend(localFrame(support))), with bend(x, y, z) = (x cos k y, x sin k y, z).
struct NonLinTrfRecordStruct final : EntityRecordData, SupportLimits {
  double factor = 0;
  std::int16_t kind = 0;
  std::vector<double> parameters;  // at least one
  RecordFrame localFrame;
  RecordFrame outputFrame;

  double BendRate() const { return parameters.front(); }  // k
};

DecodedRecord DecodeExtrudeRecord(RecordCursor& bytes);
DecodedRecord DecodeRevolveRecord(RecordCursor& bytes);
DecodedRecord DecodeOffsetSurfaceRecord(RecordCursor& bytes);
DecodedRecord DecodeProcOffsetSurfaceRecord(RecordCursor& bytes);
DecodedRecord DecodeFilletRecord(RecordCursor& bytes);
DecodedRecord DecodeDraftRecord(RecordCursor& bytes);
DecodedRecord DecodeChamferRecord(RecordCursor& bytes);
DecodedRecord DecodeSpecSurfaceRecord(RecordCursor& bytes);
DecodedRecord DecodeLinTrfRecord(RecordCursor& bytes);
DecodedRecord DecodeNonLinTrfRecord(RecordCursor& bytes);

}  // namespace norvlumo
