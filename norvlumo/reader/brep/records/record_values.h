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

// An affine map: the columns of its matrix, and the image of the origin.
struct RecordFrame {
  std::array<Coordinates, 3> columns{};
  Coordinates origin{};
};

// A decoder reads one payload from the cursor, which says how it fails.
class RecordCursor;
using DecodedRecord = std::unique_ptr<EntityRecordData>;

}  // namespace norvlumo
