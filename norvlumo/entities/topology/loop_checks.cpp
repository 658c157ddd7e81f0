#include "norvlumo/entities/topology/loop_checks.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <unordered_map>
#include <unordered_set>
#include <utility>

#include "norvlumo/entities/exact_extent.h"
#include "norvlumo/entities/topology/edge_curve.h"
#include "norvlumo/entities/topology/edge_in_space.h"
#include "norvlumo/entities/topology/pcurves.h"
#include "norvlumo/numerics/vector.h"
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

// The farthest that a pcurve ends from the start of the next one.
double WidestStep(const CCatV5Part& part, const LoopDraft& loop) {
  double widest = 0;
  KvWVector last = EndsOf(part, loop.uses.back())[1];
  for (const LoopDraft::Use& use : loop.uses) {
    const auto [start, end] = EndsOf(part, use);
    // A point that cannot be had is no fault.
    if (const double gap = DistanceOf(last, start); gap > widest) widest = gap;
    last = end;
  }
  return widest;
}

// Each pcurve ends where the next one starts, but for the usual gap, the one that the host tells, and a
// thousandth of the loop's size.
bool IsClosed(const CCatV5Part& part, const LoopDraft& loop) {
  constexpr double kShareOfSize = 0.001;
  const double widest = WidestStep(part, loop);
  if (widest <= kUsualGap) return true;  // few loops need their size
  double size = 0, toldGap = 0;
  const KvWVector corner = EndsOf(part, loop.uses.back())[1];
  for (const LoopDraft::Use& use : loop.uses) {
    size = std::max(size, DistanceOf(corner, EndsOf(part, use)[1]));
    toldGap = std::max(toldGap, Find<CEdgeCurve>(part, use.edgeCurve)->ToldGap());
  }
  return widest <= kUsualGap + toldGap + kShareOfSize * size;
}

constexpr double kSamePlace = 0.001;

// Whether all of it lies in one place, on each surface. One with a place that cannot be had does not.
bool HasNoLength(const CCatV5Part& part, const CEdgeCurve& curve) {
  constexpr int kSteps = 16;
  // Its pcurves are a mistake where they lie apart.
  if (curve.WidestGap() > kUsualGap + curve.ToldGap()) return false;
  for (std::size_t side = 0; side < curve.Curve().curves.size(); ++side) {
    const EdgeInSpace edge(part, curve, side);
    const KvWVector start = edge.At(0);
    for (int step = kSteps; step > 0; --step) {  // the ends of most edges tell
      if (!(DistanceOf(start, edge.At(static_cast<double>(step) / kSteps)) <= kSamePlace)) return false;
    }
  }
  return true;
}

double DistanceToChord(const KvWVector& point, const KvWVector& from, const KvWVector& to) {
  const auto exact = [](const KvWVector& v) { return numerics::Vec3{v.x, v.y, v.z}; };
  return numerics::PointSegmentDistance(exact(point), exact(from), exact(to));
}

// Whether all of an edge is farther from a point. One that cannot be had is not.
bool PassesBy(const EdgeInSpace& edge, const KvWVector& point, double distance) {
  for (const int chords : {64, 1024}) {  // fewer may cut a bend off
    double nearest = std::numeric_limits<double>::infinity();
    KvWVector last = edge.At(0);
    for (int chord = 1; chord <= chords && !(nearest <= distance); ++chord) {
      const KvWVector next = edge.At(static_cast<double>(chord) / chords);
      if (const double length = DistanceToChord(point, last, next); length < nearest) nearest = length;
      last = next;
    }
    if (!(nearest > distance && std::isfinite(nearest))) return false;
  }
  return true;
}

bool AreApart(const EdgeInSpace& one, const EdgeInSpace& other, double distance) {
  constexpr int kSteps = 16;
  for (int step = 0; step <= kSteps; ++step) {
    const double share = static_cast<double>(step) / kSteps;
    const KvWVector a = one.At(share), b = other.At(share);
    if (!(DistanceOf(a, b) > distance)) continue;
    // Between their ends sound curves may run unlike each other.
    if (step % kSteps == 0 || PassesBy(other, a, distance) || PassesBy(one, b, distance)) return true;
  }
  return false;
}

double SizeOf(const CCatV5Part& part, const EdgeUses& uses) {
  ExactExtent extent;
  for (const int id : uses.CurveIds()) {
    const EdgeInSpace edge(part, *Find<CEdgeCurve>(part, id));
    for (const double share : {0.0, 0.5, 1.0}) extent.Add(edge.At(share));
  }
  const auto box = extent.Box(0);
  return box ? std::hypot((*box)[1] - (*box)[0], (*box)[3] - (*box)[2], (*box)[5] - (*box)[4]) : 0;
}

}  // namespace

void LeaveOutPoles(const CCatV5Part& part, std::vector<ShellFace>& faces) {
  const auto forEachLoop = [&](auto&& visit) {
    for (ShellFace& face : faces) std::ranges::for_each(face.draft.loops, visit);
  };
  std::unordered_map<int, std::vector<int>> poles;  // with the pcurves by which the loops take them
  forEachLoop([&](const LoopDraft& loop) {
    for (const LoopDraft::Use& use : loop.uses) {
      if (HasNoLength(part, *Find<CEdgeCurve>(part, use.edgeCurve)))
        poles[use.edgeCurve].push_back(use.pcurve);
    }
  });
  if (poles.empty()) return;

  const auto isPole = [&](const LoopDraft::Use& use) { return poles.contains(use.edgeCurve); };
  auto leftOut = poles;
  forEachLoop([&](const LoopDraft& loop) {
    LoopDraft rest = loop;
    if (std::erase_if(rest.uses, isPole) == 0) return;
    // Many in a row can be as long as an arc.
    const auto closesAsWell = [&] {
      return IsClosed(part, loop) && WidestStep(part, rest) <= WidestStep(part, loop) + kSamePlace;
    };
    if (rest.uses.size() >= 2 && closesAsWell()) return;
    for (const LoopDraft::Use& use : loop.uses) leftOut.erase(use.edgeCurve);
  });
  forEachLoop([&](LoopDraft& loop) {
    std::erase_if(loop.uses, [&](const LoopDraft::Use& use) { return leftOut.contains(use.edgeCurve); });
  });
  for (const auto& [id, pcurves] : poles) {
    CEdgeCurve& curve = *Find<CEdgeCurve>(part, id);
    if (!leftOut.contains(id)) {
      curve.NoteNeed();
      continue;
    }
    curve.isLeftOut = true;
    std::vector<int> same = curve.TakeMadeAgain(pcurves);
    same.push_back(id);
    for (const int each : same) {
      part.shellBuild->visual.edgeIds.emplace(each, 0);
      // An edge of another shell keeps them.
      if (auto* edgeCurve = Find<CEdgeCurve>(part, each)) edgeCurve->attributes = nullptr;
    }
  }
}

int CheckLoops(const CCatV5Part& part, std::span<const ShellFace> faces) {
  int refusal = 0;
  // The pcurves that got a second stretch after their loop. Of two loops one is meant for it.
  std::unordered_set<int> shared;
  for (const ShellFace& face : faces) {
    for (const LoopDraft& loop : face.draft.loops) {
      for (const LoopDraft::Use& use : loop.uses) {
        const auto [start, end] = Find<CEdgeCurve>(part, use.edgeCurve)->points;
        if (start == 0 || end == 0) return codes::kNotAPointOnEdgeCurve;
        if (Find<PcurveEntity>(part, use.pcurve)->otherStretch != 0 && !shared.insert(use.pcurve).second)
          return codes::kNotAPcurve;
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
    if (one.face == other.face) return one.loopStart == other.loopStart;
    return one.isForward != other.isForward;
  };
  std::vector<int> borders;
  for (std::uint32_t curve = 0; curve < uses.CurveIds().size(); ++curve) {
    if (!joinsTwoFaces(uses.UsesOf(curve))) borders.push_back(uses.CurveIds()[curve]);
  }
  return borders;
}

std::vector<int> FindClefts(const CCatV5Part& part, std::span<const ShellFace> faces) {
  constexpr double kShareOfSize = 0.002;
  // Hardly any edge is, so that few shells need their size.
  const auto mayBeCleft = [&](int id) {
    const CEdgeCurve& curve = *Find<CEdgeCurve>(part, id);
    return curve.Curve().curves.size() == 2 && curve.WidestGap() > kUsualGap + curve.ToldGap();
  };
  std::vector<int> clefts;
  for (const ShellFace& face : faces) {
    for (const LoopDraft& loop : face.draft.loops) {
      for (const LoopDraft::Use& use : loop.uses) {
        if (mayBeCleft(use.edgeCurve)) clefts.push_back(use.edgeCurve);
      }
    }
  }
  if (clefts.empty()) return clefts;

  const EdgeUses uses(faces);
  const double usual = kUsualGap + kShareOfSize * SizeOf(part, uses);
  const auto isCleft = [&](int id) {
    const CEdgeCurve& curve = *Find<CEdgeCurve>(part, id);
    return AreApart({part, curve, 0}, {part, curve, 1}, usual + curve.ToldGap());
  };
  // Each once, if two faces have it.
  std::ranges::sort(clefts);
  std::vector<int> between;
  for (auto it = clefts.begin(); (it = std::adjacent_find(it, clefts.end())) != clefts.end();) {
    if (isCleft(*it)) between.push_back(*it);
    it = std::upper_bound(it, clefts.end(), *it);
  }
  return between;
}

}  // namespace norvlumo
