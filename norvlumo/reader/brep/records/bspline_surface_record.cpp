#include "norvlumo/reader/brep/records/bspline_surface_record.h"

#include <algorithm>
#include <cmath>

#include "norvlumo/reader/brep/records/compressed_net.h"
#include "norvlumo/reader/brep/records/record_cursor.h"

namespace norvlumo {
namespace {

using NetSurface = BSplineSurfaceRecordStruct;

// The flags of the streams whose nets are compressed. Each is one bit from the flags of common streams.
enum CompressingWriter : std::uint16_t {
  kWithByteFlag = 0x75F5,
  kWithPlainTail = 0x77F5,
  kWithOptionsInR22 = 0xF506,
  kWithOptions = 0xF508,
};

bool IsCompressing(std::uint16_t flags) {
  return flags == kWithByteFlag || flags == kWithPlainTail || flags == kWithOptionsInR22 ||
         flags == kWithOptions;
}

// Its form follows that of the multiplicities before it.
std::int16_t ReadRationalFlag(RecordCursor& bytes, bool isImplied) {
  const std::uint16_t flags = bytes.Flags();
  if (bytes.GetRelease() == kR21 && (isImplied ? IsCompressing(flags) : flags == kWithByteFlag))
    return bytes.Byte();
  const bool isOmitted =
      isImplied ? IsCompressing(flags) : flags == kWithOptionsInR22 || flags == kWithOptions;
  return bytes.IsCompact() && isOmitted ? 0 : bytes.Short();
}

// Each clear bit of a word brings its fields.
void ReadNetOptions(RecordCursor& bytes, NetSurface& surface) {
  constexpr std::int64_t kUnusedReals[] = {8, 6, 4, 0};
  BSplineDirection& u = surface.u;
  BSplineDirection& v = surface.v;
  const auto options = static_cast<std::uint16_t>(bytes.ReadCompactInt16());
  const auto shorts = [&](unsigned bit, auto&... fields) {
    if (!HasBit(options, bit)) ((fields = bytes.ReadCompactInt16()), ...);
  };
  const auto reals = [&](unsigned bit, auto&... fields) {
    if (!HasBit(options, bit)) bytes.Fill(fields...);
  };
  std::int16_t unused;
  surface.rationalFlag = options & 1;
  shorts(0x4, u.endSkip, v.endSkip);
  shorts(0x8, u.mark, v.mark);
  shorts(0x10, u.minimum.span, v.minimum.span);
  shorts(0x20, u.maximum.span);
  shorts(0x40, v.maximum.span);
  reals(0x80, u.minimum.local, v.minimum.local);
  reals(0x100, u.maximum.local);
  reals(0x200, v.maximum.local);
  reals(0x400, u.parameterScale, v.parameterScale);
  reals(0x800, u.parameterShift, v.parameterShift);
  shorts(0x1000, unused);
  shorts(0x2000, unused);
  bytes.SkipReals(kUnusedReals[options >> 14]);
}

// From both ends inwards. A weight may repeat the first, or mirror the one at the other end.
void ReadMirroredRow(RecordCursor& bytes, bool hasRepeats, std::span<double> row) {
  unsigned mirrored = bytes.Read<std::uint16_t>();
  const std::size_t repeats = hasRepeats ? bytes.Read<std::uint16_t>() : 0;
  RequireUsable(repeats < row.size());
  std::ranges::fill(row.first(repeats + 1), bytes.Real());
  for (std::size_t i = 0; i < row.size() / 2; ++i, mirrored >>= 1) {
    if (i > repeats) row[i] = bytes.Real();
    row[row.size() - 1 - i] = HasBit(mirrored, 1) ? row[i] : bytes.Real();
  }
  if (row.size() % 2 == 1) row[row.size() / 2] = bytes.Real();
}

void ReadCodedWeights(RecordCursor& bytes, std::size_t columns, std::span<double> weights) {
  constexpr std::uint8_t kPlain = 0, kMirrored = 1, kAsBefore = 2, kRepeated = 5;
  for (std::size_t first = 0; first < weights.size(); first += columns) {
    const std::span<double> row = weights.subspan(first, columns);
    const std::uint8_t code = bytes.Byte();
    if (code == kPlain) bytes.Numbers(row);
    if (code == kMirrored || code == kRepeated) ReadMirroredRow(bytes, code == kRepeated, row);
    if (code == kAsBefore && first > 0)
      std::ranges::copy(weights.subspan(first - columns, columns), row.begin());
  }
}

void ReadNetWeights(RecordCursor& bytes, std::size_t columns, NetSurface& surface) {
  surface.weights.resize(surface.controlPoints.size() / 3);
  if (bytes.GetRelease() < kR26 || bytes.Flags() == kWithOptions) {
    bytes.Numbers<double>(surface.weights);
  } else {
    ReadCodedWeights(bytes, columns, surface.weights);
  }
  if (std::ranges::none_of(surface.weights, [](double weight) { return std::abs(weight - 1) > 1e-8; })) {
    surface.rationalFlag = NetSurface::kUnitWeights;
  }
}

void SkipNetExtra(RecordCursor& bytes) {
  if (bytes.Flags() != kWithByteFlag) {
    const std::int16_t kind = bytes.Short();
    if (kind != 0 && kind != 1) return;
    bytes.Integer();
    if (bytes.IsCompact()) bytes.Skip(1);
  }
  bytes.SkipReals(8);
}

void ReadNetTail(RecordCursor& bytes, NetSurface& surface) {
  BSplineDirection& u = surface.u;
  BSplineDirection& v = surface.v;
  for (SpanParameter* limit : {&u.minimum, &u.maximum, &v.minimum, &v.maximum}) limit->span = bytes.Short();
  bytes.Fill(u.minimum.local, u.maximum.local, v.minimum.local, v.maximum.local, u.parameterScale,
             u.parameterShift, v.parameterScale, v.parameterShift);
  SkipNetExtra(bytes);
  for (BSplineDirection* direction : {&u, &v}) {
    if (bytes.AtEnd() || (bytes.GetRelease() < kR10 && direction->knots.indexOffset == 0)) continue;
    bytes.Fill(direction->endSkip);
    if (!bytes.AtEnd() && bytes.Byte() != 0) bytes.Fill(direction->mark);
  }
}

}  // namespace

ParameterRange BSplineDirection::Limits() const {
  const auto global = [&](const SpanParameter& limit) {
    return knots.SpanToGlobalParameter(limit.local, knots.SpanToKnotIndex(limit.span));
  };
  return {global(minimum), global(maximum)};
}

std::optional<ParameterRange> BSplineDirection::OwnRange() const {
  const auto first = static_cast<std::size_t>(knots.indexOffset);
  const auto skipped = static_cast<std::size_t>(endSkip);
  const std::vector<double>& breakpoints = knots.breakpoints;
  if (first >= breakpoints.size() || skipped >= breakpoints.size()) return std::nullopt;
  return ParameterRange{breakpoints[first], breakpoints[breakpoints.size() - 1 - skipped]};
}

DecodedRecord DecodeBSplineSurfaceRecord(RecordCursor& bytes) {
  constexpr std::size_t kBytesOfPole = 3 * sizeof(double);
  auto surface = std::make_unique<NetSurface>();
  surface->u.knots = ReadKnotHead(bytes).head;
  StoredKnotHead second = ReadKnotHead(bytes);
  surface->v.knots = std::move(second.head);
  surface->rationalFlag = ReadRationalFlag(bytes, second.isImplied);

  // The first row and the first column are stored whole in every form.
  const std::size_t rows = CheckedPoleCount(surface->u.knots, bytes, kBytesOfPole);
  const std::size_t columns = CheckedPoleCount(surface->v.knots, bytes, kBytesOfPole);
  const std::uint16_t flags = bytes.Flags();
  surface->controlPoints = IsCompressing(flags)
                               ? ReadCompressedNet(bytes, rows, columns)
                               : bytes.List(static_cast<std::int64_t>(std::uint64_t{3} * rows * columns));
  const bool hasOptions = flags == kWithOptions || (flags == kWithOptionsInR22 && bytes.GetRelease() == kR22);
  if (hasOptions) ReadNetOptions(bytes, *surface);
  if (surface->rationalFlag != 0) ReadNetWeights(bytes, columns, *surface);
  if (!hasOptions) ReadNetTail(bytes, *surface);
  for (BSplineDirection* direction : {&surface->u, &surface->v})
    direction->fullKnots = direction->knots.FullKnots();
  return surface;
}

}  // namespace norvlumo
