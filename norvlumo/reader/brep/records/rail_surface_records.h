// The records of surfaces between two rails. Along u each quantity is a quintic Hermite curve; the tables
// have a row for each breakpoint, and second derivatives.
#pragma once

#include <cstddef>
#include <cstdint>

#include "norvlumo/reader/brep/records/knot_head.h"

namespace norvlumo {

struct RailSurface {
  // Where x, y and z of the rails begin among the quantities.
  static constexpr std::size_t kFirstRail = 0;
  static constexpr std::size_t kSecondRail = 3;

  KnotHead knots;
  HermiteTable table;
  ParameterRange vLimits;
};

// Arcs about a centre from the first rail to the second.
struct FilletCRRecordStruct final : EntityRecordData, RailSurface {
  static constexpr std::size_t kCenter = 6;
  static constexpr std::size_t kAngle = 9;

  double vLength = 0;
  // The v at which a section reaches the second rail: vLength, from V5R29 on a number of its own.
  double sectionLength = 0;
  std::int16_t mode = 0;
};

// Straight lines from the first rail to the second.
struct RuleSurfaceRecordStruct final : EntityRecordData, RailSurface {
  ParameterRange ruling;  // the v of the two rails
};

DecodedRecord DecodeFilletCRRecord(RecordCursor& bytes);
DecodedRecord DecodeRuleSurfaceRecord(RecordCursor& bytes);

}  // namespace norvlumo
