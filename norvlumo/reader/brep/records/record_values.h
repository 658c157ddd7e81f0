// The small values that decoded records are made of. Lengths are millimetres, angles radians.
#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "norvlumo/reader/core/container/entity_record.h"

using Coordinates = std::array<double, 3>;
using UvCoordinates = std::array<double, 2>;

namespace norvlumo {

// A parameter as records store it: a span, counted from 1, and the distance from the span's start.
struct SpanParameter {
  std::int32_t span = 0;
  double local = 0;
};

struct ParameterRange {
  double start = 0;
  double end = 0;
};

// Three columns and an origin.
struct RecordFrame {
  std::array<Coordinates, 3> columns{};
  Coordinates origin{};

  Coordinates MapVector(const Coordinates& vector) const {
    Coordinates mapped;
    for (std::size_t i = 0; i < 3; ++i) {
      mapped[i] = columns[0][i] * vector[0] + columns[1][i] * vector[1] + columns[2][i] * vector[2];
    }
    return mapped;
  }
  Coordinates MapPoint(const Coordinates& point) const {
    const Coordinates mapped = MapVector(point);
    return {mapped[0] + origin[0], mapped[1] + origin[1], mapped[2] + origin[2]};
  }
};

// A decoder reads one payload from the cursor, which says how it fails.
class RecordCursor;
using DecodedRecord = std::unique_ptr<EntityRecordData>;

}  // namespace norvlumo
