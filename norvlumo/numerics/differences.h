// Derivatives estimated from points alone: difference quotients with a step that shrinks until they stop
// agreeing better.
#pragma once

#include <optional>

#include "norvlumo/numerics/derivatives.h"

namespace norvlumo::numerics {

enum class Scheme { kCentral = 0, kBackward = 1, kForward = 2 };

// The first of central, forward and backward whose points, up to `reach` from t, lie in the range.
inline std::optional<Scheme> ChooseScheme(double t, double reach, const Range& range) {
  const bool below = t - reach >= range.low;
  if (t + reach <= range.high) return below ? Scheme::kCentral : Scheme::kForward;
  return below ? std::optional(Scheme::kBackward) : std::nullopt;
}

// The step, or a tenth of the range where `order` steps would fill it.
inline double FitStep(double step, int order, const Range& range) {
  return order * step >= range.Width() ? 0.1 * range.Width() : step;
}

// The quotient of an order, from points up to order * step from t. `function` gives an optional Vec3.
template <typename Function>
std::optional<Vec3> DifferenceQuotient(Function function, double t, int order, double step, Scheme scheme) {
  const double spacing = scheme == Scheme::kCentral ? 2 * step : step;
  const double top = scheme == Scheme::kBackward ? t : t + order * step;
  Vec3 sum{};
  for (int k = 0; k <= order; ++k) {
    const std::optional<Vec3> point = function(top - k * spacing);
    if (!point) return std::nullopt;
    sum += (k % 2 == 0 ? 1 : -1) * Binomial(order, k) * *point;
  }
  return sum / std::pow(spacing, order);
}

struct Refinement {
  double step;
  double factor;           // from one step to the next
  double floor;            // steps stay above it
  bool skipFirst = false;  // the first quotient alone is never the result, if there is a second

  // The denominator of a quotient of this total order shrinks tenfold with each step.
  static Refinement OfOrder(int order, double first) {
    return {first, std::pow(0.1, 1.0 / order), order == 1 ? 1e-8 : 1e-5};
  }
};

// The mean of the two successive values of quotient(step) that agree best. None if there is no step, or a
// quotient fails.
template <typename Quotient>
std::optional<Vec3> RefineDifferences(Quotient quotient, const Refinement& refinement) {
  constexpr int kMostSteps = 20;
  constexpr double kSettled = 1e-4;
  std::optional<Vec3> best;
  Vec3 previous{};
  double bestError = 1;
  double step = refinement.step;
  for (int pass = 0; pass < kMostSteps && step > refinement.floor; ++pass, step *= refinement.factor) {
    const std::optional<Vec3> estimate = quotient(step);
    if (!estimate) return std::nullopt;
    const double error = pass == 0 ? bestError : PointDistance(*estimate, previous);
    if (error <= bestError || (pass == 1 && refinement.skipFirst)) {
      best = pass == 0 ? *estimate : 0.5 * (*estimate + previous);
      bestError = error;
    }
    if (error < kSettled && error >= 2 * bestError) break;
    previous = *estimate;
  }
  return best;
}

// The derivative of an order of a function of one parameter.
template <typename Function>
std::optional<Vec3> EstimateDerivative(Function function, double t, int order, Scheme scheme,
                                       const Refinement& refinement) {
  return RefineDifferences([&](double step) { return DifferenceQuotient(function, t, order, step, scheme); },
                           refinement);
}

// The same with the scheme that fits into the range; none if none does.
template <typename Function>
std::optional<Vec3> EstimateDerivativeInRange(Function function, double t, int order, double step,
                                              const Range& range) {
  const auto scheme = ChooseScheme(t, order * step, range);
  if (!scheme) return std::nullopt;
  return EstimateDerivative(function, t, order, *scheme, Refinement::OfOrder(order, step));
}

// From the values at -2, -1, 1 and 2 steps. T is a number or a vector.
template <typename T>
T FivePointDerivative(double step, const T& before2, const T& before, const T& after, const T& after2) {
  return (before2 - 8.0 * before + 8.0 * after - after2) / (12 * step);
}

}  // namespace norvlumo::numerics
