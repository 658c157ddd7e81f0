/*
 * Does arithmetic on coefficient lists and finds the range of a polynomial or a quotient of two on
 * an interval. For a range, the function is rewritten in a parameter from 0 to 1, the roots of its
 * slope are found there and mapped back, and the original function is evaluated at them and at
 * both ends.
 */
#include "norvlumo/numerics/polynomial.h"

#include <algorithm>

#include "norvlumo/numerics/polynomial_roots.h"

namespace norvlumo::numerics {
namespace {

// The result is as long as the longer operand, even if its highest terms cancel. The root solver
// drops such zeros itself.
Polynomial AddMultiple(Coefficients a, double factor, Coefficients b) {
  Polynomial sum(a.begin(), a.end());
  sum.resize(std::max(a.size(), b.size()));
  for (std::size_t k = 0; k < b.size(); ++k) sum[k] += factor * b[k];
  return sum;
}

// The same function of the parameter that runs from 0 to 1 over the interval. Only there does the size of
// a coefficient tell whether it matters.
Polynomial OnUnitInterval(Coefficients c, const Range& interval) {
  // Repeated Horner steps move the origin to the low end, then power k is scaled by the width to
  // the k. For x squared on 2 to 5, {0, 0, 1} becomes {4, 12, 9}, which is (2 + 3s) squared. With
  // a width of 0 only the constant remains.
  Polynomial moved(c.begin(), c.end());
  double power = 1;
  for (std::size_t k = 0; k < moved.size(); ++k, power *= interval.Width()) {
    for (std::size_t i = moved.size() - 1; i > k; --i) moved[i - 1] += interval.low * moved[i];
    moved[k] *= power;
  }
  return moved;
}

// The roots of a polynomial in the unit parameter, as parameters of the interval.
std::vector<double> RootsInside(Polynomial slope, const Range& interval) {
  // Close roots come out as a pair with a small imaginary part.
  constexpr double kNearlyReal = 1e-5;
  double rest = 0;
  for (std::size_t k = 1; k < slope.size(); ++k) rest += std::abs(slope[k]);
  // Between 0 and 1 the higher terms together stay below the sum of their sizes, so a constant at
  // least as large rules out a root: {5, 2, -1} has 5 against 3. This also ends a constant or zero
  // slope.
  if (slope.empty() || !(rest > std::abs(slope[0]))) return {};
  // Keeps a slope of tiny values from falling under the absolute limit of SolvePolynomial.
  for (double& coefficient : slope) coefficient /= rest;

  std::vector<double> inside;
  for (const Complex& root : SolvePolynomial(slope)) {
    const double x = interval.low + root.real() * interval.Width();
    if (std::abs(root.imag()) < kNearlyReal && interval.HoldsInside(x)) inside.push_back(x);
  }
  return inside;
}

template <typename Function>
Range RangeOfValues(Function function, const Range& interval, const std::vector<double>& critical) {
  // An extreme lies at an end or where the slope is zero. A superfluous critical point does no
  // harm, as its value is taken on the interval too.
  Range values = Range::Between(function(interval.low), function(interval.high));
  for (const double x : critical) values.Add(function(x));
  return values;
}

}  // namespace

double EvalPolynomial(Coefficients c, double x) {
  double value = 0;
  // Horner's scheme: {1, 2, 3} at 2 gives 3, 8, 17. An empty list gives 0.
  for (std::size_t k = c.size(); k-- > 0;) value = value * x + c[k];
  return value;
}

double EvalRationalPolynomial(Coefficients numerator, Coefficients denominator, double x) {
  return EvalPolynomial(numerator, x) / EvalPolynomial(denominator, x);
}

// A constant gives an empty list, which the other functions take as zero.
Polynomial PolynomialDerivative(Coefficients c) {
  Polynomial slope;
  for (std::size_t k = 1; k < c.size(); ++k) slope.push_back(static_cast<double>(k) * c[k]);
  return slope;
}

Polynomial PolynomialAdd(Coefficients a, Coefficients b) { return AddMultiple(a, 1, b); }

Polynomial PolynomialSubtract(Coefficients a, Coefficients b) { return AddMultiple(a, -1, b); }

Polynomial PolynomialMultiply(Coefficients a, Coefficients b) {
  // Without this, the size below would wrap around for two empty lists.
  if (a.empty() || b.empty()) return {};
  Polynomial product(a.size() + b.size() - 1);
  for (std::size_t i = 0; i < a.size(); ++i) {
    for (std::size_t j = 0; j < b.size(); ++j) product[i + j] += a[i] * b[j];
  }
  return product;
}

std::vector<double> PolynomialCriticalPoints(Coefficients c, const Range& interval) {
  return RootsInside(PolynomialDerivative(OnUnitInterval(c, interval)), interval);
}

std::vector<double> RationalPolynomialCriticalPoints(Coefficients numerator, Coefficients denominator,
                                                     const Range& interval) {
  const Polynomial n = OnUnitInterval(numerator, interval);
  const Polynomial d = OnUnitInterval(denominator, interval);
  // The numerator of the quotient rule; the squared denominator cannot change its sign. For (1 +
  // 2s) / (1 + s) it is {2, 2} - {1, 2} = {1, 0}, so there is no critical point.
  return RootsInside(PolynomialSubtract(PolynomialMultiply(PolynomialDerivative(n), d),
                                        PolynomialMultiply(n, PolynomialDerivative(d))),
                     interval);
}

Range PolynomialRange(Coefficients c, const Range& interval) {
  return RangeOfValues([&](double x) { return EvalPolynomial(c, x); }, interval,
                       PolynomialCriticalPoints(c, interval));
}

Range RationalPolynomialRange(Coefficients numerator, Coefficients denominator, const Range& interval) {
  return RangeOfValues([&](double x) { return EvalRationalPolynomial(numerator, denominator, x); }, interval,
                       RationalPolynomialCriticalPoints(numerator, denominator, interval));
}

}  // namespace norvlumo::numerics
