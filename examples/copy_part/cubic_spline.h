// The one way in which all that the writer lacks becomes a cubic B-spline: curves in space and on surfaces,
// and surfaces, which are curves of curves.
#pragma once

#include <algorithm>
#include <array>
#include <stdexcept>
#include <valarray>
#include <vector>

// In millimetres: how far a spline may be, in each coordinate, from what it follows.
inline constexpr double kTolerance = 1e-4;
// Points within this distance are one to V5.
inline constexpr double kSamePoint = 1e-3;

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
// isNear(t, place, kTolerance) holds for the places of the spline. It steps over jumps between points that
// are one to V5.
template <typename MotionAt, typename IsNear>
CubicSpline Follow(const std::vector<double>& breaks, MotionAt motionAt, IsNear isNear) {
  constexpr std::size_t kMostKnots = 10'000;
  const double shortest = 1e-9 * (breaks.back() - breaks.front());
  CubicSpline spline{{breaks.front()}, {motionAt(breaks.front())}};
  std::vector<double> ahead(breaks.rbegin(), breaks.rend() - 1);
  while (!ahead.empty()) {
    const double from = spline.knots.back(), to = ahead.back(), step = to - from;
    const Motion start = spline.motions.back(), end = motionAt(to);
    const auto isWithin = [&](double tolerance) {
      return std::ranges::all_of(std::array{0.25, 0.5, 0.75}, [&](double s) {
        const double r = 1 - s;
        const std::valarray<double> place = r * r * (1 + 2 * s) * start.place +
                                            s * s * (1 + 2 * r) * end.place +
                                            step * s * r * (r * start.speed - s * end.speed);
        return isNear(from + s * step, place, tolerance);
      });
    };
    if (isWithin(kTolerance) || (isNear(to, start.place, kSamePoint) && isWithin(kSamePoint))) {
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
  return Follow(breaks, motionAt, [&](double t, const std::valarray<double>& place, double tolerance) {
    return std::abs(place - motionAt(t).place).max() <= tolerance;
  });
}
