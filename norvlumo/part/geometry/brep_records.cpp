#include "norvlumo/part/geometry/brep_records.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/release_tags.h"
#include "norvlumo/records/geometry_values.h"

namespace norvlumo {
namespace {

// An edge curve's one piece, in front of its limits.
constexpr ByRelease<std::string_view> kBeforeLimits{
    {kR10, "010000000000"}, {kR11, "810000"}, {kR20, "8101"}, {kR21, "0F"}};
// From V5R23 on a byte tells which limits follow, and the number of links.
constexpr std::uint8_t kBothLimits = 0x84, kFromZero = 0x85, kLimitsOfCurve = 0x87, kBothOfTwoLinks = 0x88;

// A point on a curve has a parameter on the edge curve and one on each curve, each with the number of its
// span. From V5R23 on one byte says where it is.
constexpr ByRelease<std::string_view> kFirstSpan{
    {kR10, "01000000"}, {kR20, "05"}, {kR21, "01000000"}, {kR22, "05"}};
constexpr std::string_view kCurveEnds[] = {"80", "88", "84"};  // by CurveEnd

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

// From V5R21 on a byte tells which of the links' values are those of most edge curves.
void AppendLinkHead(ByteBuffer& data, Release release, const MergedCurve& curve, std::size_t count) {
  constexpr std::uint8_t kTwoLinks = 0x02, kOneLink = 0x0A, kNoLink = 0x0E, kWithoutGap = 0x01;
  const std::uint8_t form = count > 1 ? kTwoLinks : curve.link == CurveLink::kNone ? kNoLink : kOneLink;
  if (release >= kR21) data.U8(form | (curve.gap > 0 ? 0 : kWithoutGap));
  if (release <= kR20 || (release <= kR22 && count > 1)) AppendCount(data, release, count);
  if (release >= kR23) data.U8(count > 1 ? kBothOfTwoLinks : kBothLimits);
}

void AppendLink(ByteBuffer& data, Release release, const MergedCurve& curve) {
  const auto& [first, second] = curve.limits;
  if (release <= kR20 || curve.link != CurveLink::kNone)
    AppendShort(data, release, static_cast<int>(curve.link));
  if (curve.link == CurveLink::kNone) return;
  AppendReals(data, {first.first, first.second, curve.gap});
  if (curve.link == CurveLink::kSameParameter) return;
  const auto [least, greatest] = std::minmax(second.first, second.second);
  AppendReals(data, {least, greatest});
  if (curve.link == CurveLink::kShifted) {
    const double way = second.second - second.first;
    const double scale = way == 0 ? 1.0 : (first.second - first.first) / way;
    AppendReals(data, {scale, first.second - scale * second.second});
  } else {
    AppendCount(data, release, 2);
    AppendPairs(data, curve.limits);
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

void AppendEdgeCurve(GeometryRecords& records, std::uint32_t id, std::uint32_t curve, const KvWLimit& stretch,
                     Limits limits) {
  const Release release = records.GetRelease();
  ByteBuffer& data = records.Begin(record_type::kEdgeCurve, id, {curve}).Hex(kBeforeLimits[release]);
  if (release < kR23) {
    AppendPairs(data, {stretch});
    AppendGap(data, release, 0.0);
  } else if (limits == Limits::kOfCurve) {
    data.U8(kLimitsOfCurve);
  } else if (stretch.first == 0.0) {
    data.U8(kFromZero).F64(stretch.second);
  } else {
    AppendPairs(data.U8(kBothLimits), {stretch});
  }
}

void AppendPointOnEdgeCurve(GeometryRecords& records, std::uint32_t id, std::uint32_t edgeCurve,
                            std::uint32_t curve, const CurveParameter& parameter, CurveEnd end) {
  const Release release = records.GetRelease();
  ByteBuffer& data = records.Begin(record_type::kPointOnEdgeCurve, id, {edgeCurve, curve});
  const auto appendParameter = [&] {
    data.F64(parameter.value);
    if (parameter.span) {
      AppendLong(data, release, *parameter.span);
    } else {
      data.Hex(kFirstSpan[release]);
    }
  };
  if (release < kR23) {
    if (release <= kR20) AppendCount(data, release, 2);
    appendParameter();
    appendParameter();
    return;
  }
  data.Hex(kCurveEnds[static_cast<int>(end)]);
  if (end == CurveEnd::kOwn) appendParameter();
}

void AppendMergedCurve(GeometryRecords& records, std::uint32_t id, const MergedCurve& curve) {
  const Release release = records.GetRelease();
  const std::size_t links = std::max<std::size_t>(curve.curves.size(), 2) - 1;
  const bool isOneCurve = curve.link != CurveLink::kByLimits;
  ByteBuffer& data =
      records.Begin(isOneCurve ? record_type::kEdgeCurve : record_type::kMergedCurve, id, curve.curves);
  AppendLinkHead(data, release, curve, links);
  for (std::size_t i = 0; i < links; ++i) AppendLink(data, release, curve);
  AppendPairs(data, {curve.limits[0]});
  AppendGap(data, release, curve.gap);
}

void AppendPointOnMergedCurve(GeometryRecords& records, std::uint32_t id, std::uint32_t edgeCurve,
                              const CurveParameter& parameter, std::span<const PointOnPcurve> pcurves) {
  const Release release = records.GetRelease();
  std::vector<std::uint32_t> references{edgeCurve};
  for (const PointOnPcurve& point : pcurves) references.push_back(point.pcurve);
  ByteBuffer& data = records.Begin(record_type::kPointOnEdgeCurve, id, references);
  if (release <= kR20) AppendCount(data, release, references.size());
  if (release >= kR23) data.U8(0);
  AppendLong(data.F64(parameter.value), release, parameter.span.value_or(1));
  for (const auto& [pcurve, on] : pcurves) {
    data.F64(on.value);
    if (on.span || release < kR23) AppendLong(data, release, on.span.value_or(1));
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

void AppendSquareSheet(GeometryRecords& records, const SquareSheet& sheet, double extent, Limits limits) {
  const bool ofCurve = limits == Limits::kOfCurve;
  LoopRecord loop{.surface = sheet.surface};
  for (std::size_t i = 0; i < 4; ++i) {
    const auto& [line, curve, edge, vertex, pointsOfVertex] = sheet.sides[i];
    const std::uint32_t start = curve + 1, end = curve + 2, before = sheet.sides[(i + 3) % 4].edgeCurve + 2;
    AppendEdgeCurve(records, curve, line, {-extent, extent}, limits);
    AppendPointOnEdgeCurve(records, start, curve, line, {-extent},
                           ofCurve ? CurveEnd::kStartOfCurve : CurveEnd::kOwn);
    AppendPointOnEdgeCurve(records, end, curve, line, {extent},
                           ofCurve ? CurveEnd::kEndOfCurve : CurveEnd::kOwn);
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
