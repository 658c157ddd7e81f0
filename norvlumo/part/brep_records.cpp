#include "norvlumo/part/brep_records.h"

#include <string_view>

#include "norvlumo/format/by_release.h"

namespace norvlumo {
namespace {

constexpr GeometryRecordType kVertexPoint{13, 5};
constexpr GeometryRecordType kPointOnCurve{14, 6};
constexpr GeometryRecordType kEdgeCurve{192, 36};
constexpr GeometryRecordType kBody{500, 91};
constexpr GeometryRecordType kWire{502, 92};
constexpr GeometryRecordType kVertex{510, 93, true};
constexpr GeometryRecordType kEdge{511, 94, true};

constexpr ByRelease<std::string_view> kBodyEnd{
    {0, "01000000000001"}, {10, "05001400"}, {11, "01000000000001"}, {12, "05001400"}};
constexpr ByRelease<std::string_view> kWireEnd{{0, "01000300"}, {10, "050D"}, {11, "01000300"}, {12, "050D"}};

// An edge curve's one piece, around its limits.
constexpr ByRelease<std::string_view> kBeforeLimits{
    {0, "010000000000"}, {1, "810000"}, {10, "8101"}, {11, "0F"}};
constexpr ByRelease<std::string_view> kAfterLimits{
    {0, "000000000000000000000000"}, {10, "000000000000000001"}, {11, ""}};
constexpr std::string_view kLimits[] = {"84", "85", "87"};  // by EdgeLimits

// A point on a curve has two parameters, on the edge curve and on the curve, each with the number of its
// span. From release index 13 on one says where it is.
constexpr ByRelease<std::string_view> kParameterCount{{0, "02000000"}, {1, "82"}, {11, ""}};
constexpr ByRelease<std::string_view> kFirstSpan{{0, "01000000"}, {10, "05"}, {11, "01000000"}, {12, "05"}};
constexpr std::string_view kCurveEnds[] = {"80", "88", "84"};  // by CurveEnd

}  // namespace

void AppendBody(GeometryRecords& records, std::uint32_t id, std::uint32_t content) {
  records.Begin(kBody, id, {content}, kBodyFlags).Hex(kBodyEnd[records.Release()]);
}

void AppendWire(GeometryRecords& records, std::uint32_t id, std::span<const std::uint32_t> edges) {
  ByteBuffer& data = records.Begin(kWire, id, edges);
  AppendVarInt(data, static_cast<std::uint32_t>(edges.size()));
  for (std::size_t i = 0; i < edges.size(); ++i) data.U16(1).U16(1);  // runs along the edge
  data.Hex(kWireEnd[records.Release()]);
}

void AppendEdgeCurve(GeometryRecords& records, std::uint32_t id, std::uint32_t curve, double start,
                     double end, EdgeLimits limits) {
  const int release = records.Release();
  ByteBuffer& data = records.Begin(kEdgeCurve, id, {curve}).Hex(kBeforeLimits[release]);
  if (release < 13) {
    data.F64(start).F64(end).Hex(kAfterLimits[release]);
    return;
  }
  data.Hex(kLimits[static_cast<int>(limits)]);
  if (limits == EdgeLimits::kOwn) data.F64(start);
  if (limits != EdgeLimits::kOfCurve) data.F64(end);
}

void AppendPointOnCurve(GeometryRecords& records, std::uint32_t id, std::uint32_t edgeCurve,
                        std::uint32_t curve, double parameter, CurveEnd end) {
  const int release = records.Release();
  ByteBuffer& data = records.Begin(kPointOnCurve, id, {edgeCurve, curve});
  if (release < 13) {
    data.Hex(kParameterCount[release]);
    for (int i = 0; i < 2; ++i) data.F64(parameter).Hex(kFirstSpan[release]);
    return;
  }
  data.Hex(kCurveEnds[static_cast<int>(end)]);
  if (end == CurveEnd::kOwn) data.F64(parameter).Hex(kFirstSpan[release]);
}

void AppendVertexPoint(GeometryRecords& records, std::uint32_t id,
                       std::initializer_list<std::uint32_t> points) {
  records.Begin(kVertexPoint, id, points);
}

void AppendVertex(GeometryRecords& records, std::uint32_t id, std::uint32_t vertexPoint) {
  records.Begin(kVertex, id, {vertexPoint}).U8(0);
}

void AppendEdge(GeometryRecords& records, std::uint32_t id, const Edge& edge, std::uint8_t flags) {
  constexpr std::uint8_t kEnd = 0x21;
  const auto& [curve, vertices, points] = edge;
  const std::array<std::uint32_t, 5> references{curve, vertices[0], vertices[1], points[0], points[1]};
  // In release index 11 readers find the curve through the first point.
  const std::size_t first = records.Release() == 11 ? 1 : 0;
  records.Begin(kEdge, id, std::span(references).subspan(first), flags).U8(kEnd);
}

}  // namespace norvlumo
