/*
 * Turns a line in a surface's parameter space into bytes, in one of several layouts that the
 * release selects. AppendPlaneLine is the way in: before R18 it writes direction and scale apart,
 * later it folds them into one step. From R20 on KindOf looks for lines of constant u or v, which
 * need only that constant and the limits. From R23 on a head byte comes first, whose flags tell
 * what is left out because it equals a limit of the surface or the extent of the model.
 */
#include "norvlumo/part/geometry/plane_line.h"

#include "norvlumo/format/edge_curve_forms.h"
#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/records/geometry_values.h"

namespace norvlumo {
namespace {

// Compares exactly, without tolerance: a value is left out only if it can be restored bit for bit,
// apart from the sign of a zero.
bool IsPair(const KvWLimit& pair, double first, double second) {
  return pair.first == first && pair.second == second;
}

// A line of constant u or v has no place for where it starts in the other.
EdgeLineKind KindOf(const KvWLimit& origin, const KvWLimit& step) {
  // With origin (5, 0) and step (0, 1), t is v itself, so 5 and the limits tell the whole line. A
  // step of (0, -1) or (0, 2) stays general.
  if (IsPair(step, 0, 1) && origin.second == 0) return kLineOfConstantU;
  if (IsPair(step, 1, 0) && origin.first == 0) return kLineOfConstantV;
  return kGeneralLine;
}

void AppendMaskedSide(ByteBuffer& data, EdgeLineKind kind, const PlaneLine& line,
                      const SurfaceLimits& surface) {
  // "across" limits the coordinate that is constant, "along" the one that runs with t.
  const bool isOfU = kind == kLineOfConstantU;
  const KvWLimit &across = surface[isOfU ? 0 : 1], &along = surface[isOfU ? 1 : 0];
  const struct {
    double value, limit;
    std::uint8_t flag;
  } values[] = {{isOfU ? line.origin.first : line.origin.second, across.first, kNoFirstCoordinate},
                {line.limits.first, along.first, kNoLineStart},
                {line.limits.second, along.second, kNoLineEnd}};
  std::uint8_t head = kind;
  // NaN equals nothing, so with kNoLimits no flag is set and all three values are written.
  for (const auto& [value, limit, flag] : values) head |= value == limit ? flag : 0;
  data.U8(head);
  // Same comparison and order as for the flags, so that the head tells exactly which values
  // follow.
  for (const auto& [value, limit, flag] : values) {
    if (value != limit) data.F64(value);
  }
}

void AppendMaskedLine(ByteBuffer& data, double extent, const KvWLimit& step, const PlaneLine& line) {
  const auto& [origin, direction, limits, scale] = line;
  const bool isAsModel = IsPair(limits, -extent, extent), isEven = limits.second == -limits.first;
  const bool isDown = IsPair(step, 0, -1), isBack = IsPair(step, -1, 0);
  // Limits of -5 and 5 set kNoLineEnd, and only -5 follows. Limits at the model's extent are even
  // too, so they are tested first; then neither is written.
  std::uint8_t head = isAsModel ? kNoLineStart : isEven ? kNoLineEnd : 0;
  head |= isDown ? kNoDirectionU : isBack ? kNoDirectionV : 0;
  // The origin is left out of two sides of a square that is as large as the model.
  if (isAsModel && isDown && IsPair(origin, -extent, 0)) {
    // Nothing follows the head here: limits, direction and origin are all told by its flags.
    data.U8(head | kNoFirstCoordinate);
  } else if (isAsModel && isBack && IsPair(origin, 0, extent)) {
    data.U8(head | kNoSecondCoordinate);
  } else {
    data.U8(head);
    if (!isAsModel) data.F64(limits.first);
    if (!isAsModel && !isEven) data.F64(limits.second);
    AppendPairs(data, {origin});
    if (!isDown && !isBack) AppendPairs(data, {step});
  }
}

}  // namespace

void AppendPlaneLine(ByteBuffer& data, Release release, const PlaneLine& line, const SurfaceLimits& surface) {
  const auto& [origin, direction, limits, scale] = line;
  if (release < kR18) {
    AppendPairs(data, {origin});
    AppendPairs(data.Hex("CDF8CEFECDF8CEFE"), {direction, limits});
    data.F64(scale);
    return;
  }
  // The scale has no place of its own here.
  const KvWLimit step{direction.first * scale, direction.second * scale};
  // Before R20 the layout has no place for a kind, so a line must be written as a general one even
  // where u or v is constant.
  const EdgeLineKind kind = release < kR20 ? kGeneralLine : KindOf(origin, step);
  if (release >= kR23) {
    kind == kGeneralLine ? AppendMaskedLine(data, kModelExtent[release], step, line)
                         : AppendMaskedSide(data, kind, line, surface);
    return;
  }
  if (release >= kR20) AppendShort(data, release, kind);
  if (kind == kGeneralLine) {
    AppendPairs(data, {origin, step, limits});
  } else {
    // KindOf has made sure that the other coordinate of the origin is 0 and the step is 1, so
    // nothing is lost without them.
    AppendPairs(data.F64(kind == kLineOfConstantU ? origin.first : origin.second), {limits});
  }
}

}  // namespace norvlumo
