#include "norvlumo/reader/brep/records/point_records.h"

#include "norvlumo/format/edge_curve_forms.h"
#include "norvlumo/reader/brep/records/curve_link_records.h"
#include "norvlumo/reader/brep/records/pcurve_records.h"
#include "norvlumo/reader/brep/records/record_cursor.h"
#include "norvlumo/reader/brep/records/record_types.h"

namespace norvlumo {
namespace {

// Points on these store no span.
bool IsOneSpanCurve(std::int32_t type) {
  return type == record_type::kEdgeLine || type == record_type::kEdgeArc;
}

// An end of a child curve. The item stays as it is on a curve of another type.
void GetChildCurveLimit(RecordCursor& bytes, std::size_t position, bool isEnd, SpanParameter& item) {
  const auto limit = [&](const ParameterRange& range) { return isEnd ? range.end : range.start; };
  const std::int32_t type = bytes.ChildType(position);
  if (type == record_type::kLine) {
    item = {1, limit(bytes.Child<LineData>(position).range)};
  } else if (type == record_type::kEdgeLine) {
    item.local = limit(bytes.Child<EdgeLineData>(position).range);
  } else if (type == record_type::kEdgeArc) {
    item.local = limit(bytes.Child<EdgeArcData>(position).natural);
  } else if (type == record_type::kEdgePolynomialCurve) {
    const KnotHead& knots = bytes.Child<EdgePolynomialCurveData>(position).knots;
    const std::int64_t span = isEnd ? knots.SpanCount() : 1;
    item = {static_cast<std::int32_t>(span - knots.indexOffset), isEnd ? knots.LastSpanLength() : 0};
  } else if (record_type::IsCurveLink(type)) {
    item.local = limit(bytes.Child<CurveLinkData>(position).range);
    item.span = IsOneSpanCurve(bytes.GrandchildType(position)) ? 1 : 0;
  }
}

void ReadCodedItems(RecordCursor& bytes, std::vector<SpanParameter>& items) {
  constexpr CurveEnd kPreset{3};
  const std::uint8_t form = bytes.Byte();
  items.resize(bytes.ChildCount());
  for (std::size_t k = 0; k < items.size(); ++k) {
    SpanParameter& item = items[k];
    const bool hasSpan = !IsOneSpanCurve(bytes.ChildType(k));
    if (!hasSpan) item.span = 1;
    if (k == 0 && HasBit(form, kFirstAsSecond)) continue;
    const bool isInFirstByte = k < kEndsInFirstByte;
    const auto end = CurveEnd((isInFirstByte ? form >> EndShift(k) : bytes.Byte()) & 3);
    if (end == CurveEnd::kNone) {
      item.local = bytes.Real();
      if (hasSpan) item.span = bytes.ReadCompactInt();
    } else if (end != kPreset) {
      GetChildCurveLimit(bytes, k, (end == CurveEnd::kEnd) == isInFirstByte, item);
    }
  }
  if (HasBit(form, kFirstAsSecond) && items.size() > 1) items[0] = items[1];
}

}  // namespace

DecodedRecord DecodePointRecord(RecordCursor& bytes) {
  auto point = std::make_unique<PointData>();
  bytes.Fill(point->coordinates);
  return point;
}

DecodedRecord DecodePointOnSurfaceRecord(RecordCursor& bytes) {
  auto point = std::make_unique<SurfacePointData>();
  bytes.Fill(point->parameters);
  return point;
}

DecodedRecord DecodePointOnCurveRecord(RecordCursor& bytes) {
  auto point = std::make_unique<CurvePointData>();
  bytes.Fill(point->items.emplace_back());
  return point;
}

DecodedRecord DecodePointOnEdgeCurveRecord(RecordCursor& bytes) {
  auto point = std::make_unique<CurvePointData>();
  if (bytes.GetRelease() >= kR23) {
    ReadCodedItems(bytes, point->items);
    return point;
  }
  const auto count =
      static_cast<std::int64_t>(bytes.GetRelease() >= kR21 ? bytes.ChildCount() : bytes.HeadCount());
  point->items.resize(bytes.Fitting(count, sizeof(double) + 1));
  for (SpanParameter& item : point->items) bytes.Fill(item);
  return point;
}

}  // namespace norvlumo
