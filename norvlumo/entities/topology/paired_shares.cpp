#include "norvlumo/entities/topology/paired_shares.h"

#include <algorithm>

#include "norvlumo/numerics/crossing.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

// Goes along both curves at once. Places are one up to a distance.
class CommonWalk {
public:
  CommonWalk(const EdgeInSpace& one, const EdgeInSpace& other, double onePlace)
      : one_(one), other_(other), onePlace_(onePlace) {}

  // To a share of the first curve. In a long step the second may come near elsewhere, as the turns of a
  // thread do.
  bool GoTo(double share, int halvings = 8) {
    if (Step(share)) return true;
    return halvings > 0 && GoTo((shares_.first + share) / 2, halvings - 1) && GoTo(share, halvings - 1);
  }
  // Whether the second curve need not go on to reach a place, or has ended there.
  bool IsAt(const KvWVector& place) const {
    return DistanceOf(place, otherPlace_) <= onePlace_ || DistanceOf(place, other_.At(1)) <= onePlace_;
  }
  const KvWLimit& Shares() const { return shares_; }
  double Distance() const { return DistanceOf(place_, otherPlace_); }

private:
  // The second curve goes on until it is level with the first. Unlike its nearest point that place is also
  // found where a curve rests.
  bool Step(double share) {
    constexpr double kLevel = 1e-9;
    const KvWVector place = one_.At(share), step = Sum(place, Scaled(place_, -1));
    const double length = LengthOf(step);
    const auto lead = [&](const KvWVector& point) {
      return Dot(Sum(point, Scaled(place, -1)), step) / length;
    };
    numerics::FunctionPoint behind{shares_.second, lead(otherPlace_)}, ahead = behind;
    // At first the same part of what is left as on the first curve.
    double reach = (share - shares_.first) / (1 - shares_.first) * (1 - shares_.second);
    for (; ahead.value < 0 && ahead.at < 1; reach *= 2) {
      behind = ahead;
      ahead.at = std::min(ahead.at + reach, 1.0);
      ahead.value = lead(other_.At(ahead.at));
    }
    if (!(behind.value < 0 && ahead.value >= 0)) return false;
    const double otherShare =
        numerics::FindCrossing([&](double at) { return lead(other_.At(at)); }, behind, ahead, kLevel);
    const KvWVector otherPlace = other_.At(otherShare);
    if (!(DistanceOf(place, otherPlace) <= onePlace_ && otherShare > shares_.second && otherShare < 1))
      return false;
    shares_ = {share, otherShare};
    place_ = place;
    otherPlace_ = otherPlace;
    return true;
  }

  const EdgeInSpace &one_, &other_;
  const double onePlace_;
  KvWLimit shares_ = {0, 0};
  KvWVector place_ = one_.At(0), otherPlace_ = other_.At(0);
};

std::optional<PairedShares> PairWithin(double onePlace, const EdgeInSpace& one, const EdgeInSpace& other) {
  constexpr int kSteps = 17;  // about as many as in real edges
  CommonWalk walk(one, other, onePlace);
  PairedShares pairs{.gap = std::max(walk.Distance(), DistanceOf(one.At(1), other.At(1)))};
  double widestHere = 0;
  for (int step = 1; step < kSteps && pairs.gap <= onePlace; ++step) {
    const double share = static_cast<double>(step) / kSteps;
    const KvWVector place = one.At(share);
    widestHere = std::max(widestHere, DistanceOf(place, other.At(share)));
    if (walk.GoTo(share)) {
      pairs.between.push_back(walk.Shares());
      pairs.gap = std::max(pairs.gap, walk.Distance());
    } else if (!walk.IsAt(place)) {
      return {};
    }
  }
  const bool areNearer = !pairs.between.empty() && pairs.gap <= std::min(onePlace, widestHere / 2);
  return areNearer ? std::optional(std::move(pairs)) : std::nullopt;
}

}  // namespace

std::optional<PairedShares> PairShares(const EdgeInSpace& one, const EdgeInSpace& other, double widest) {
  constexpr double kAlike = 0.001;
  // The shares that were measured can be the ends of pieces, where both curves meet.
  for (const double share : {0.488, 0.786})
    widest = std::max(widest, DistanceOf(one.At(share), other.At(share)));
  if (widest <= kAlike) return {};

  // The wider one looks, the sooner the turns of a fine thread are taken for each other.
  for (const double onePlace : {0.007, 0.025, kUsualGap}) {
    if (auto pairs = PairWithin(onePlace, one, other)) return pairs;
  }
  return {};
}

}  // namespace norvlumo
