// The records of points.
#pragma once

#include <vector>

#include "norvlumo/reader/brep/records/record_values.h"

namespace norvlumo {

struct PointData final : EntityRecordData {
  Coordinates coordinates{};
};

// Natural parameters on the surface that is the first child.
struct SurfacePointData final : EntityRecordData {
  UvCoordinates parameters{};
};

// On a curve or an edge curve. Item k is the natural parameter on child k; there may be fewer items than
// children.
struct CurvePointData final : EntityRecordData {
  std::vector<SpanParameter> items;
};

DecodedRecord DecodePointRecord(RecordCursor& bytes);
DecodedRecord DecodePointOnSurfaceRecord(RecordCursor& bytes);
DecodedRecord DecodePointOnCurveRecord(RecordCursor& bytes);
DecodedRecord DecodePointOnEdgeCurveRecord(RecordCursor& bytes);

}  // namespace norvlumo
