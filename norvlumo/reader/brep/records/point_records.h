// The records of points.
#pragma once

#include <vector>

#include "norvlumo/reader/brep/records/record_values.h"

namespace norvlumo {

// Type 10.
struct PointData final : EntityRecordData {
  Coordinates coordinates{};
};

// Type 12: natural parameters on the surface that is the first child.
struct SurfacePointData final : EntityRecordData {
  UvCoordinates parameters{};
};

// Types 11 and 14: item k is the natural parameter on child k. There may be fewer items than children.
struct CurvePointData final : EntityRecordData {
  std::vector<SpanParameter> items;
};

DecodedRecord DecodePointRecord(RecordCursor& bytes);
DecodedRecord DecodePointOnSurfaceRecord(RecordCursor& bytes);
DecodedRecord DecodePointOnCurveRecord(RecordCursor& bytes);
DecodedRecord DecodePointOnEdgeCurveRecord(RecordCursor& bytes);

}  // namespace norvlumo
