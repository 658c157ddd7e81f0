#include "norvlumo/entities/topology/loop_checks.h"

#include <algorithm>
#include <array>

#include "norvlumo/entities/topology/edge_curve.h"
#include "norvlumo/entities/topology/pcurves.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

// Where the loop enters the edge, and where it leaves it, on the surface of its face.
std::array<KvWVector, 2> EndsOf(const CCatV5Part& part, const LoopDraft::Use& use) {
  const auto [start, end] = Find<CEdgeCurve>(part, use.edgeCurve)->GetPCurveLimits(use.pcurve);
  const CurveInSpace curve = Find<PcurveEntity>(part, use.pcurve)->InSpace();
  std::array<KvWVector, 2> ends{curve.PointAt(start), curve.PointAt(end)};
  if (!use.isForward) std::swap(ends[0], ends[1]);
  return ends;
}

// Each pcurve ends where the next one starts, as exactly as real solids do: to a tenth of a millimetre, the
// gap that the host tells, and a thousandth of the loop's size.
bool IsClosed(const CCatV5Part& part, const LoopDraft& loop) {
  constexpr double kUsualGap = 0.1, kShareOfSize = 0.001;
  double size = 0, toldGap = 0, widest = 0;
  KvWVector last = EndsOf(part, loop.uses.back())[1];
  const KvWVector corner = last;
  for (const LoopDraft::Use& use : loop.uses) {
    const auto [start, end] = EndsOf(part, use);
    // A point that cannot be had is no fault.
    if (const double gap = DistanceOf(last, start); gap > widest) widest = gap;
    size = std::max(size, DistanceOf(corner, end));
    toldGap = std::max(toldGap, Find<CEdgeCurve>(part, use.edgeCurve)->ToldGap());
    last = end;
  }
  return widest <= kUsualGap + toldGap + kShareOfSize * size;
}

}  // namespace

int CheckLoops(const CCatV5Part& part, std::span<const ShellFace> faces) {
  int refusal = 0;
  for (const ShellFace& face : faces) {
    for (const LoopDraft& loop : face.draft.loops) {
      for (const LoopDraft::Use& use : loop.uses) {
        const auto [start, end] = Find<CEdgeCurve>(part, use.edgeCurve)->points;
        if (start == 0 || end == 0) return codes::kNotAPointOnEdgeCurve;
      }
      if (loop.uses.size() < 2) refusal = codes::kTooFewEdges;
    }
  }
  return refusal;
}

std::vector<int> TakeOpenFaces(const CCatV5Part& part, std::vector<ShellFace>& faces) {
  std::vector<int> numbers;
  std::erase_if(faces, [&](const ShellFace& face) {
    const bool isClosed =
        std::ranges::all_of(face.draft.loops, [&](const LoopDraft& loop) { return IsClosed(part, loop); });
    if (!isClosed) numbers.push_back(face.draft.number);
    return !isClosed;
  });
  return numbers;
}

std::vector<int> FindBorders(std::span<const ShellFace> faces) {
  const EdgeUses uses(faces);
  const auto joinsTwoFaces = [&](std::span<const std::uint32_t> at) {
    if (at.size() != 2) return false;
    const EdgeUses::Use &one = uses[at[0]], &other = uses[at[1]];
    return one.face != other.face || one.loopStart == other.loopStart;
  };
  std::vector<int> borders;
  for (std::uint32_t curve = 0; curve < uses.CurveIds().size(); ++curve) {
    if (!joinsTwoFaces(uses.UsesOf(curve))) borders.push_back(uses.CurveIds()[curve]);
  }
  return borders;
}

}  // namespace norvlumo
