#include "norvlumo/entities/topology/vertex_fans.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <unordered_map>

#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

// One that shares an edge curve with the other lies at its other end, however short it is.
bool TouchInFace(const EdgeUses& uses, const VertexFan& one, const VertexFan& other) {
  bool shareFace = false;
  for (const FanMember& a : one) {
    for (const FanMember& b : other) {
      if (a.curve == b.curve) return false;
      for (const std::uint32_t use : uses.UsesOf(a.curve)) {
        shareFace |= std::ranges::any_of(
            uses.UsesOf(b.curve), [&](std::uint32_t across) { return uses[use].face == uses[across].face; });
      }
    }
  }
  return shareFace;
}

class FanFinder {
public:
  FanFinder(const EdgeUses& uses, const FanRules& rules)
      : uses_(uses), rules_(rules), curves_(uses.CurveIds().size()), walkedBy_(uses.Count(), kNone) {}

  std::vector<VertexFan> Find() {
    for (std::uint32_t use = 0; use < uses_.Count(); ++use) {
      const auto [hasStart, hasEnd] = curves_[uses_[use].curve].hasFan;
      if (hasStart && hasEnd && !rules_.isSecondPass) continue;
      Walk(use);
      if (IsNew()) Keep();
    }
    std::erase_if(fans_, [](const VertexFan& fan) { return fan.empty(); });
    return std::move(fans_);
  }

private:
  static constexpr std::uint32_t kNone = UINT32_MAX;

  struct Curve {
    std::vector<std::uint32_t> fans;
    std::array<bool, 2> hasFan = {};           // at its start and its end
    std::array<std::uint32_t, 2> inWalk = {};  // how often the fan at hand holds each
  };

  // A curve that leaves the vertex in its loop.
  void Add(const EdgeUses::Use& leaving) {
    fan_.push_back({leaving.curve, !leaving.isForward});
    isSmall_ = isSmall_ && leaving.loopSize <= 2;
  }

  // Around the vertex at which a use ends, until the walk is back, meets the border, or would repeat itself.
  void Walk(std::uint32_t start) {
    const EdgeUses::Use& first = uses_[start];
    fan_ = {{first.curve, first.isForward}};
    isSmall_ = true;
    bool isClosed = false;
    for (std::uint32_t use = start; use != kNone && std::exchange(walkedBy_[use], start) != start;) {
      Add(uses_.After(use));
      use = Across(fan_.back().curve, uses_[use].face, first.curve, isClosed);
    }
    // A closed curve at the border has both its ends here.
    if (isClosed && rules_.isSecondPass && first.loopSize > 2 && rules_.hasOnePcurve[first.curve] &&
        fan_.back().curve == uses_.Before(start).curve) {
      Add(first);
    }
  }

  // The first use of a curve in another face that leads on. None after the face that closes the fan.
  std::uint32_t Across(std::uint32_t curve, std::uint32_t face, std::uint32_t firstCurve,
                       bool& isClosed) const {
    std::uint32_t closingFace = kNone;
    for (const std::uint32_t use : uses_.UsesOf(curve)) {
      if (uses_[use].face == face) continue;
      if (closingFace != kNone && uses_[use].face != closingFace) break;
      if (uses_.After(use).curve != firstCurve) return use;
      closingFace = uses_[use].face;
    }
    isClosed = closingFace != kNone;
    return kNone;
  }

  bool IsNew() {
    for (const auto [curve, isEnd] : fan_) ++curves_[curve].inWalk[isEnd];
    const bool isNew = CompareWithKnownFans();
    for (const FanMember& member : fan_) curves_[member.curve].inWalk = {};
    return isNew;
  }

  // A known fan of a sheet that is a part of the one at hand gives way to it.
  bool CompareWithKnownFans() {
    for (const FanMember& member : fan_) {
      for (const std::uint32_t number : curves_[member.curve].fans) {
        VertexFan& known = fans_[number];
        if (known.empty()) continue;
        // Both vertices between loops of two edges have the same curves.
        if (isSmall_ && known.size() == fan_.size()) break;
        const std::size_t shared = SharedWith(known);
        if (rules_.isSolid) {
          if (shared == known.size() || shared == fan_.size()) return false;
        } else if (shared == std::min(known.size(), fan_.size())) {
          if (known.size() >= fan_.size()) return false;
          known = VertexFan();
          return true;
        }
      }
    }
    return true;
  }

  std::size_t SharedWith(const VertexFan& known) const {
    std::size_t pairs = 0;
    for (const auto [curve, isEnd] : known) {
      const auto& ends = curves_[curve].inWalk;
      pairs += rules_.isSecondPass ? ends[isEnd] : ends[0] + ends[1];
    }
    return pairs;
  }

  void Keep() {
    for (const auto [curve, isEnd] : fan_) {
      if (!isSmall_) curves_[curve].hasFan[isEnd] = true;
      curves_[curve].fans.push_back(static_cast<std::uint32_t>(fans_.size()));
    }
    fans_.push_back(fan_);
  }

  const EdgeUses& uses_;
  const FanRules& rules_;
  std::vector<Curve> curves_;
  std::vector<std::uint32_t> walkedBy_;  // by use: the start of the last walk that passed it
  std::vector<VertexFan> fans_;          // empty where one gave way

  VertexFan fan_;        // at hand
  bool isSmall_ = true;  // no loop that it passed has more than two edges
};

}  // namespace

EdgeUses::EdgeUses(std::span<const ShellFace> faces) {
  std::unordered_map<int, std::uint32_t> numbers(2 * faces.size());
  for (std::uint32_t face = 0; face < faces.size(); ++face) {
    for (const LoopDraft& loop : faces[face].draft.loops) {
      const std::uint32_t start = Count(), size = static_cast<std::uint32_t>(loop.uses.size());
      for (const LoopDraft::Use& use : loop.uses) {
        const auto [number, isNew] =
            numbers.try_emplace(use.edgeCurve, static_cast<std::uint32_t>(curveIds_.size()));
        if (isNew) curveIds_.push_back(use.edgeCurve);
        uses_.push_back({use.pcurve, number->second, face, start, size, use.isForward});
      }
    }
  }

  // Each curve's stretch is filled from its end, which leaves its start.
  firstOfCurve_.resize(curveIds_.size() + 1);
  for (const Use& use : uses_) ++firstOfCurve_[use.curve];
  std::partial_sum(firstOfCurve_.begin(), firstOfCurve_.end(), firstOfCurve_.begin());
  byCurve_.resize(uses_.size());
  for (std::uint32_t use = Count(); use-- > 0;) byCurve_[--firstOfCurve_[uses_[use].curve]] = use;
}

std::optional<std::uint32_t> EdgeUses::FindSeamEdge() const {
  std::uint32_t first = Count();
  for (std::size_t i = 1; i < byCurve_.size(); ++i) {
    const Use &one = uses_[byCurve_[i - 1]], &other = uses_[byCurve_[i]];
    if (one.curve == other.curve && one.loopStart == other.loopStart)
      first = std::min(first, byCurve_[i - 1]);
  }
  return first == Count() ? std::nullopt : std::optional(uses_[first].curve);
}

std::vector<VertexFan> FindVertexFans(const EdgeUses& uses, const FanRules& rules) {
  return FanFinder(uses, rules).Find();
}

void JoinTouchingFans(const EdgeUses& uses, std::span<const KvWVector> places, std::vector<VertexFan>& fans) {
  constexpr double kSamePlace = 0.001;  // no edge is shorter
  std::vector<std::pair<double, std::size_t>> order;
  order.reserve(fans.size());
  for (const KvWVector& place : places) {
    // A place that cannot be had is none.
    if (const double along = Dot(place, kSlantedDirection); std::isfinite(along))
      order.emplace_back(along, &place - places.data());
  }
  std::ranges::sort(order);
  for (auto one = order.begin(); one != order.end(); ++one) {
    for (auto other = one + 1; other != order.end() && other->first - one->first <= kSamePlace; ++other) {
      const auto [first, second] = std::minmax(one->second, other->second);
      VertexFan &kept = fans[first], &joined = fans[second];
      if (DistanceOf(places[first], places[second]) > kSamePlace || !TouchInFace(uses, kept, joined))
        continue;
      kept.insert(kept.end(), joined.begin(), joined.end());
      joined.clear();
    }
  }
  std::erase_if(fans, [](const VertexFan& fan) { return fan.empty(); });
}

}  // namespace norvlumo
