#include "norvlumo/part/geometry/brep_records.h"

#include <algorithm>
#include <utility>

#include "norvlumo/format/release_tags.h"
#include "norvlumo/part/geometry/plane_line.h"
#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/records/geometry_values.h"

namespace norvlumo {
namespace {

int SignOf(bool isForward) { return isForward ? 1 : -1; }

void AppendCount(ByteBuffer& data, Release release, std::size_t count) {
  if (release == kR10) {
    data.U32(static_cast<std::uint32_t>(count));
  } else {
    AppendVarInt(data, static_cast<std::uint32_t>(count));
  }
}

// Edge curves end with their gap; from V5R21 on only where there is one.
void AppendGap(ByteBuffer& data, Release release, double gap) {
  if (release <= kR20 || gap > 0) data.F64(gap);
  if (release <= kR20) data.Hex(release == kR20 ? "01" : "00000000");
}

void AppendLinkHead(ByteBuffer& data, Release release, const EdgeCurveRecord& curve, std::size_t count) {
  if (release >= kR21) {
    data.U8(kPlainCurveLink | (curve.gap > 0 ? 0 : kNoCurveGap) | (count == 1 ? kOneCurveLink : 0) |
            (curve.link == CurveLink::kNone ? kNoCurveLink : 0));
  }
  if (release <= kR20 || (release <= kR22 && count > 1)) AppendCount(data, release, count);
  if (release >= kR23) {
    data.U8(static_cast<std::uint8_t>(kPlainCurveLimits | kEachCurveLink * count |
                                      (curve.limits[0].first == curve.ends.first ? kNoCurveStart : 0) |
                                      (curve.limits[0].second == curve.ends.second ? kNoCurveEnd : 0)));
  }
}

void AppendLink(ByteBuffer& data, Release release, const EdgeCurveRecord& curve) {
  const auto& [first, second] = curve.limits;
  if (release <= kR20 || curve.link != CurveLink::kNone)
    AppendShort(data, release, static_cast<int>(curve.link));
  if (curve.link == CurveLink::kNone) return;
  AppendReals(data, {first.first, first.second, curve.gap});
  if (curve.link == CurveLink::kSameParameter) return;
  const auto [least, greatest] = std::minmax(second.first, second.second);
  AppendReals(data, {least, greatest});
  if (curve.link == CurveLink::kShifted) {
    const double length = first.second - first.first, way = second.second - second.first;
    const double scale = length == 0 || way == 0 ? 1.0 : length / way;
    AppendReals(data, {scale, first.second - scale * second.second});
  } else {
    AppendCount(data, release, curve.between.size() + 2);
    for (const bool isSecond : {false, true}) {
      data.F64(curve.limits[isSecond].first);
      for (const KvWLimit& pair : curve.between) data.F64(isSecond ? pair.second : pair.first);
      data.F64(curve.limits[isSecond].second);
    }
  }
}

// Bits fill bytes from the least significant one up.
class PackedBits {
public:
  explicit PackedBits(ByteBuffer& data, std::uint8_t first = 0, int used = 0)
      : data_(data), byte_(first), used_(used) {}

  void Add(bool bit) {
    byte_ |= static_cast<std::uint8_t>(bit << used_);
    if (++used_ == 8) Flush();
  }
  void Flush() {
    if (std::exchange(used_, 0) > 0) data_.U8(std::exchange(byte_, 0));
  }

private:
  ByteBuffer& data_;
  std::uint8_t byte_;
  int used_;
};

}  // namespace

void AppendEdgeCurve(GeometryRecords& records, std::uint32_t id, const EdgeCurveRecord& curve) {
  constexpr double kLeastVisibleGap = 0.001;
  const Release release = records.GetRelease();
  const std::size_t count = curve.curves.size(), links = std::max<std::size_t>(count, 2) - 1;
  const bool isMerged = curve.link == CurveLink::kByPairs || (count == 2 && curve.gap >= kLeastVisibleGap);
  ByteBuffer& data =
      records.Begin(isMerged ? record_type::kMergedCurve : record_type::kEdgeCurve, id, curve.curves);
  AppendLinkHead(data, release, curve, links);
  for (std::size_t i = 0; i < links; ++i) AppendLink(data, release, curve);
  const auto& [start, end] = curve.limits[0];
  if (release < kR23 || start != curve.ends.first) data.F64(start);
  if (release < kR23 || end != curve.ends.second) data.F64(end);
  AppendGap(data, release, curve.gap);
}

// Up to V5R22 each parameter has the number of its span, later only where there can be several.
void AppendPointOnEdgeCurve(GeometryRecords& records, std::uint32_t id, std::uint32_t edgeCurve,
                            const CurveParameter& parameter, std::span<const PointOnCurve> curves) {
  const Release release = records.GetRelease();
  std::vector<std::uint32_t> references{edgeCurve};
  for (const PointOnCurve& point : curves) references.push_back(point.curve);
  ByteBuffer& data = records.Begin(record_type::kPointOnEdgeCurve, id, references);
  const auto append = [&](const CurveParameter& on) {
    AppendLong(data.F64(on.value), release, on.span.value_or(1));
  };
  if (release < kR23) {
    if (release <= kR20) AppendCount(data, release, references.size());
    append(parameter);
    for (const PointOnCurve& point : curves) append(point.parameter);
    return;
  }
  const CurveParameter& first = curves.front().parameter;
  const bool isFirst = parameter.value == first.value && parameter.span.value_or(1) == first.span.value_or(1);
  std::uint8_t form = isFirst ? kFirstAsSecond : 0;
  for (std::size_t i = 0; i < curves.size(); ++i) form |= static_cast<int>(curves[i].end) << EndShift(i + 1);
  data.U8(form);
  if (!isFirst) append(parameter);
  for (const PointOnCurve& point : curves) {
    if (point.end != CurveEnd::kNone) continue;
    data.F64(point.parameter.value);
    if (point.parameter.span) AppendLong(data, release, *point.parameter.span);
  }
}

void AppendPointsOfVertex(GeometryRecords& records, std::uint32_t id, std::span<const std::uint32_t> points) {
  records.Begin(record_type::kPointsOfVertex, id, points);
}

void AppendVertex(GeometryRecords& records, std::uint32_t id, std::uint32_t pointsOfVertex) {
  records.Begin(record_type::kVertex, id, {pointsOfVertex}).U8(0);
}

void AppendEdge(GeometryRecords& records, std::uint32_t id, const EdgeRecord& edge, std::uint8_t flags) {
  constexpr std::uint8_t kAlongCurve = 0x21, kAgainstCurve = 0x22;
  const auto& [curve, vertices, points, isReversed] = edge;
  const std::array<std::uint32_t, 5> references{curve, vertices[0], vertices[1], points[0], points[1]};
  // In V5R21 readers find the curve through the first point.
  const std::size_t first = records.GetRelease() == kR21 ? 1 : 0;
  records.Begin(record_type::kEdge, id, std::span(references).subspan(first), flags)
      .U8(isReversed ? kAgainstCurve : kAlongCurve);
}

void AppendLoop(GeometryRecords& records, std::uint32_t id, const LoopRecord& loop) {
  const Release release = records.GetRelease();
  std::vector<std::uint32_t> references;
  references.reserve(2 * loop.uses.size() + 1);
  for (const LoopRecord::Use& use : loop.uses) references.insert(references.end(), {use.pcurve, use.edge});
  references.push_back(loop.surface);
  ByteBuffer& data = records.Begin(record_type::kLoop, id, references);
  AppendVarInt(data, static_cast<std::uint32_t>(loop.uses.size()));

  if (release <= kR20) {
    for (const bool sign : {loop.orientation, loop.isOuter, false}) AppendShort(data, release, SignOf(sign));
    for (const LoopRecord::Use& use : loop.uses) {
      for (const bool sign : {use.firstSense, use.runsAlong, use.secondSense}) {
        data.U16(static_cast<std::uint16_t>(SignOf(sign)));
      }
    }
  } else {
    constexpr std::uint8_t kOuter = 0x41, kInner = 0x50, kReversed = 0x80;
    data.U8((loop.isOuter ? kOuter : kInner) | (loop.orientation ? 0 : kReversed));
    PackedBits bits(data);
    for (const LoopRecord::Use& use : loop.uses) {
      for (const bool sign : {use.firstSense, use.runsAlong, use.secondSense}) bits.Add(sign);
    }
    bits.Flush();
  }
  AppendShort(data, release, 0);
}

void AppendFace(GeometryRecords& records, std::uint32_t id, const FaceRecord& face, std::uint8_t flags) {
  std::vector<std::uint32_t> references{face.surface};
  references.insert(references.end(), face.loops.begin(), face.loops.end());
  AppendShort(records.Begin(record_type::kFace, id, references, flags), records.GetRelease(),
              SignOf(face.orientation));
}

void AppendShell(GeometryRecords& records, std::uint32_t id, const ShellRecord& shell) {
  constexpr int kMarkers[] = {1, -1, 3};  // by ShellKind
  constexpr std::uint8_t kPackedMarkers[] = {1, 8, 3};
  const Release release = records.GetRelease();
  const auto kind = static_cast<std::size_t>(shell.kind);
  ByteBuffer& data = records.Begin(record_type::kShell, id, shell.faces);
  if (release <= kR20) {
    AppendVarInt(data, static_cast<std::uint32_t>(shell.faces.size()));
    AppendShort(data, release, kMarkers[kind]);
    for (const bool orientation : shell.orientations)
      data.U16(static_cast<std::uint16_t>(SignOf(orientation)));
  } else {
    if (release >= kR28) data.U8(0);
    PackedBits bits(data, kPackedMarkers[kind], 4);
    for (const bool orientation : shell.orientations) bits.Add(orientation);
    bits.Flush();
  }
  AppendShort(data, release, -1);
}

void AppendVolume(GeometryRecords& records, std::uint32_t id, std::span<const std::uint32_t> shells) {
  records.Begin(record_type::kVolume, id, shells);
}

void AppendLump(GeometryRecords& records, std::uint32_t id, std::uint32_t volume) {
  const Release release = records.GetRelease();
  ByteBuffer& data = records.Begin(record_type::kLump, id, {volume});
  AppendLong(data, release, 1);
  AppendShort(data, release, 3);
}

void AppendWire(GeometryRecords& records, std::uint32_t id, std::span<const std::uint32_t> edges) {
  ByteBuffer& data = records.Begin(record_type::kWire, id, edges);
  AppendVarInt(data, static_cast<std::uint32_t>(edges.size()));
  for (std::size_t i = 0; i < edges.size(); ++i) data.U16(1).U16(1);  // runs along the edge
  AppendShort(data, records.GetRelease(), 1);
  AppendShort(data, records.GetRelease(), 3);
}

void AppendBody(GeometryRecords& records, std::uint32_t id, std::span<const std::uint32_t> contents,
                const std::optional<std::array<float, 6>>& box) {
  const Release release = records.GetRelease();
  ByteBuffer& data = records.Begin(record_type::kBody, id, contents, kBodyFlags);
  AppendLong(data, release, static_cast<std::int32_t>(contents.size()));
  data.U8(box ? 1 : 0);
  if (box) {
    for (const float bound : *box) data.F32(bound);
  }
  AppendShort(data, release, kModellerLevel[release]);
}

void AppendSquareSheet(GeometryRecords& records, const SquareSheet& sheet) {
  const Release release = records.GetRelease();
  const double extent = kModelExtent[release];
  const KvWLimit wholeRange{-extent, extent};
  const PlaneLine lines[] = {{{0, -extent}, {1, 0}, wholeRange},
                             {{extent, 0}, {0, 1}, wholeRange},
                             {{0, extent}, {-1, 0}, wholeRange},
                             {{-extent, 0}, {0, -1}, wholeRange}};
  LoopRecord loop{.surface = sheet.surface};
  for (std::size_t i = 0; i < 4; ++i) {
    const auto& [line, curve, edge, vertex, pointsOfVertex] = sheet.sides[i];
    const std::uint32_t start = curve + 1, end = curve + 2, before = sheet.sides[(i + 3) % 4].edgeCurve + 2;
    AppendPlaneLine(records.Begin(record_type::kEdgeLine, line, {sheet.surface}), release, lines[i],
                    {wholeRange, wholeRange});
    AppendEdgeCurve(records, curve, {.curves = {line}, .limits = {wholeRange}, .ends = wholeRange});
    for (const auto& [id, point] : {std::pair(start, PointOnCurve{line, {-extent}, CurveEnd::kStart}),
                                    {end, PointOnCurve{line, {extent}, CurveEnd::kEnd}}}) {
      AppendPointOnEdgeCurve(records, id, curve, point.parameter, {&point, 1});
    }
    AppendPointsOfVertex(records, pointsOfVertex,
                         i == 0 ? std::array{start, before} : std::array{before, start});
    AppendVertex(records, vertex, pointsOfVertex);
    AppendEdge(records, edge, {curve, {vertex, sheet.sides[(i + 1) % 4].vertex}, {start, end}});
    loop.uses.push_back({line, edge});
  }
  AppendLoop(records, sheet.loop, loop);
  AppendFace(records, sheet.face, {sheet.surface, {sheet.loop}}, kUnboundedFlags);
  AppendShell(records, sheet.shell, {{sheet.face}, {true}});
  AppendBody(records, sheet.body, {&sheet.shell, 1});
}

}  // namespace norvlumo
