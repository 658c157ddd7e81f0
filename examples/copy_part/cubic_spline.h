// The one way in which all that the writer lacks becomes a cubic B-spline: curves in space and on surfaces,
// and surfaces, which are curves of curves.
#pragma once

#include <stdexcept>
#include <valarray>
#include <vector>

// In millimetres: how far a spline may be, in each coordinate, from what it follows. V5 takes two points for
// one that are ten times as far apart.
inline constexpr double kTolerance = 1e-4;

// A point of any number of coordinates, and how it changes with the parameter.
struct Motion {
  std::valarray<double> place, speed;
};

// At its knots it has the places and speeds of what it follows.
struct CubicSpline {
  // Two for each knot.
  std::vector<std::valarray<double>> Poles() const {
    std::vector<std::valarray<double>> poles;
    for (std::size_t i = 0; i < knots.size(); ++i) {
      const auto& [place, speed] = motions[i];
      const double before = i == 0 ? 0 : knots[i] - knots[i - 1];
      const double after = i + 1 == knots.size() ? 0 : knots[i + 1] - knots[i];
      poles.push_back(place - before / 3 * speed);
      poles.push_back(place + after / 3 * speed);
    }
    return poles;
  }

  std::vector<double> knots;
  std::vector<Motion> motions;
};

// How often each knot counts.
inline std::vector<int> Multiplicities(const std::vector<double>& knots) {
  std::vector<int> multiplicities(knots.size(), 2);
  multiplicities.front() = multiplicities.back() = 4;
  return multiplicities;
}

// Has a knot at each of the breaks, which rise, and between two of them as many more as it takes until
// isNear(t, place) holds for the places of the spline.
template <typename MotionAt, typename IsNear>
CubicSpline Follow(const std::vector<double>& breaks, MotionAt motionAt, IsNear isNear) {
  constexpr std::size_t kMostKnots = 10'000;
  const double shortest = 1e-9 * (breaks.back() - breaks.front());
  CubicSpline spline{{breaks.front()}, {motionAt(breaks.front())}};
  std::vector<double> ahead(breaks.rbegin(), breaks.rend() - 1);
  while (!ahead.empty()) {
    const double from = spline.knots.back(), to = ahead.back(), step = to - from;
    const Motion start = spline.motions.back(), end = motionAt(to);
    const auto isNearAt = [&](double s) {
      const double r = 1 - s;
      return isNear(from + s * step, r * r * (1 + 2 * s) * start.place + s * s * (1 + 2 * r) * end.place +
                                         step * s * r * (r * start.speed - s * end.speed));
    };
    if (isNearAt(0.25) && isNearAt(0.5) && isNearAt(0.75)) {
      spline.knots.push_back(to);
      spline.motions.push_back(end);
      ahead.pop_back();
    } else if (step > shortest && spline.knots.size() < kMostKnots) {
      ahead.push_back(from + step / 2);
    } else {
      throw std::runtime_error("a curve that no spline follows");
    }
  }
  return spline;
}

// In space, where the coordinates are millimetres.
template <typename MotionAt>
CubicSpline Follow(const std::vector<double>& breaks, MotionAt motionAt) {
  return Follow(breaks, motionAt, [&](double t, const std::valarray<double>& place) {
    return std::abs(place - motionAt(t).place).max() <= kTolerance;
  });
}
