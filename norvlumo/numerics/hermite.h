// The polynomial of a span from what is known at its two ends, in ascending powers of the distance from its
// start. T is a number or a vector. A span of length 0 gives the polynomial of its start.
#pragma once

#include <array>

namespace norvlumo::numerics {

template <typename T>
struct HermiteEnd {
  T value, slope, curvature;  // the derivatives 0 to 2
};

template <typename T>
using HermiteCoefficients = std::array<T, 6>;

// Matches values and slopes; the last two coefficients are zero.
template <typename T>
HermiteCoefficients<T> HermiteCubicCoefficients(double length, const HermiteEnd<T>& a,
                                                const HermiteEnd<T>& b) {
  const double r = length == 0 ? 0 : 1 / length;
  const T secant = r * (b.value - a.value);
  return {a.value,
          a.slope,
          r * (3.0 * secant - 2.0 * a.slope - b.slope),
          r * r * (a.slope + b.slope - 2.0 * secant),
          T{},
          T{}};
}

template <typename T>
HermiteCoefficients<T> HermiteQuinticCoefficients(double length, const HermiteEnd<T>& a,
                                                  const HermiteEnd<T>& b) {
  const double r = length == 0 ? 0 : 1 / length;
  const T secant = r * (b.value - a.value);
  return {a.value,
          a.slope,
          0.5 * a.curvature,
          r * (r * (10.0 * secant - 6.0 * a.slope - 4.0 * b.slope) + 0.5 * b.curvature - 1.5 * a.curvature),
          r * r * (r * (8.0 * a.slope + 7.0 * b.slope - 15.0 * secant) + 1.5 * a.curvature - b.curvature),
          r * r * r * (r * (6.0 * secant - 3.0 * (a.slope + b.slope)) + 0.5 * (b.curvature - a.curvature))};
}

}  // namespace norvlumo::numerics
