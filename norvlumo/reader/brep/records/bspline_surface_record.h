// The record of a B-spline surface.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "norvlumo/reader/brep/records/knot_head.h"

namespace norvlumo {

// In u or in v. There are more poles than the degree.
struct BSplineDirection {
  KnotHead knots;
  std::vector<double> fullKnots;
  SpanParameter minimum{1, 0};
  SpanParameter maximum{1, 0};
  double parameterScale = 1;
  double parameterShift = 0;
  std::int16_t endSkip = 0;  // spans after the last that the surface counts as its own
  std::int16_t mark = -1;

  std::size_t PoleCount() const { return fullKnots.size() - static_cast<std::size_t>(knots.degree) - 1; }
  ParameterRange Limits() const;
  // The breakpoints without those that are skipped at either end; nothing when more are skipped than exist.
  std::optional<ParameterRange> OwnRange() const;
};

struct BSplineSurfaceRecordStruct final : EntityRecordData {
  static constexpr std::int16_t kUnitWeights = 100;

  BSplineDirection u;
  BSplineDirection v;
  // x, y, z of pole (i, j) from 3 (i v.PoleCount() + j) on, not multiplied by its weight.
  std::vector<double> controlPoints;
  std::vector<double> weights;    // in the same order; empty when the flag is 0
  std::int16_t rationalFlag = 0;  // kUnitWeights when all weights are 1

  bool IsRational() const { return rationalFlag != 0 && rationalFlag != kUnitWeights; }
};

DecodedRecord DecodeBSplineSurfaceRecord(RecordCursor& bytes);

}  // namespace norvlumo
