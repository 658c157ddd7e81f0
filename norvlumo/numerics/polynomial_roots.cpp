/*
 * Finds all complex roots of a polynomial. Real coefficients are scaled and negligible leading
 * ones dropped; then exact zeros at both ends are stripped, the lower ones counting as roots at 0.
 * What remains has nonzero first and last coefficients, on which the steps below rely. Up to
 * degree 2 it is solved directly, above that by improving guesses for all roots together. The
 * roots are sorted at the end.
 */
#include "norvlumo/numerics/polynomial_roots.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "norvlumo/numerics/vector.h"

namespace norvlumo::numerics {
namespace {

constexpr double kEpsilon = std::numeric_limits<double>::epsilon();

std::vector<Complex> QuadraticRoots(std::span<const Complex> c) {
  Complex root = std::sqrt(c[1] * c[1] - 4.0 * c[2] * c[0]);
  // The sum that does not cancel.
  if ((std::conj(c[1]) * root).real() < 0) root = -root;
  // For {2, -3, 1} the square root 1 turns into -1, q is 2, and the roots are 2 and 2 / 2 = 1. As
  // c[0] is not zero, q is not either.
  const Complex q = -0.5 * (c[1] + root);
  return {q / c[2], c[0] / q};
}

// Roots may differ in size by many powers of ten. The upper hull of the points (k, log |c[k]|) tells how
// many lie near which circle.
std::vector<Complex> FirstGuesses(std::span<const Complex> c) {
  std::vector<Complex> guesses;
  // Each pass covers the coefficients from `from` to `to` and adds one guess per step, so there
  // are as many guesses as the degree. For {-1000, 1110, -111, 1}, with roots 1, 10 and 100, the
  // radii are about 0.9, 10 and 111.
  for (std::size_t from = 0, to; from + 1 < c.size(); from = to) {
    double radius = std::numeric_limits<double>::infinity();
    // Makes the loop advance even if no candidate compares as smaller.
    to = c.size() - 1;
    for (std::size_t k = from + 1; k < c.size(); ++k) {
      if (c[k] == 0.0) continue;
      const double candidate =
          std::pow(std::abs(c[from]) / std::abs(c[k]), 1 / static_cast<double>(k - from));
      // Of equal radii the farthest coefficient wins, which puts all their roots on one circle.
      if (candidate <= radius) {
        radius = candidate;
        to = k;
      }
    }
    for (std::size_t k = from; k < to; ++k) {
      // Off the real axis, which real coefficients would never leave.
      const double angle = kFullTurn * static_cast<double>(k - from) / static_cast<double>(to - from) + 0.7 +
                           static_cast<double>(from);
      guesses.push_back(radius * Complex(std::cos(angle), std::sin(angle)));
    }
  }
  return guesses;
}

// Aberth's method: a step of Newton's for one root, pushed away from the others. False once the value at
// the root is no more than its rounding error.
bool ImproveRoot(std::span<const Complex> c, std::vector<Complex>& roots, Complex& root) {
  const double modulus = std::abs(root);
  Complex value = 0, slope = 0;
  double size = 0;
  for (std::size_t k = c.size(); k-- > 0;) {
    // The slope needs the value from before this step, so it goes first. `size` runs along as a
    // bound for the terms summed, from which the rounding error is estimated.
    slope = slope * root + value;
    value = value * root + c[k];
    size = size * modulus + std::abs(c[k].real()) + std::abs(c[k].imag());
  }
  // A NaN value counts as finished too.
  if (!(std::abs(value) > 2 * kEpsilon * size)) return false;
  Complex push = 0;
  for (const Complex& other : roots) {
    // Compares values, not positions: this skips the root itself, and also one that coincides with
    // it and would divide by zero.
    if (other != root) push += 1.0 / (root - other);
  }
  root -= value / (slope - value * push);
  return true;
}

std::vector<Complex> NonZeroRoots(std::span<const Complex> c) {
  constexpr int kMostRounds = 100;
  if (c.size() == 1) return {};
  if (c.size() == 2) return {-c[0] / c[1]};
  if (c.size() == 3) return QuadraticRoots(c);
  std::vector<Complex> roots = FirstGuesses(c);
  bool moved = true;
  for (int round = 0; moved && round < kMostRounds; ++round) {
    moved = false;
    // Roots are improved in place, so later ones in a round already see the new values. The
    // operator does not short-circuit, so every root gets its turn.
    for (Complex& root : roots) moved |= ImproveRoot(c, roots, root);
  }
  return roots;
}

}  // namespace

std::vector<Complex> FindPolynomialRootsComplex(std::span<const Complex> coefficients) {
  while (!coefficients.empty() && coefficients.back() == 0.0) {
    coefficients = coefficients.first(coefficients.size() - 1);
  }
  if (coefficients.empty()) return {};
  std::size_t zeros = 0;
  while (coefficients[zeros] == 0.0) ++zeros;
  std::vector<Complex> roots = NonZeroRoots(coefficients.subspan(zeros));
  // Appends the roots at 0: {0, 0, -6, 2} has 3 from the rest and ends as 0, 0, 3.
  roots.resize(roots.size() + zeros);
  // NaN has no place in an order, and std::sort needs a valid one, so such roots go to the end
  // unsorted.
  const auto numbers = std::partition(roots.begin(), roots.end(),
                                      [](const Complex& root) { return !std::isnan(root.real()); });
  std::sort(roots.begin(), numbers, [](const Complex& a, const Complex& b) { return a.real() < b.real(); });
  return roots;
}

std::vector<Complex> SolvePolynomial(std::span<const double> coefficients) {
  double largest = 0;
  for (const double coefficient : coefficients) largest = std::max(largest, std::abs(coefficient));
  if (largest < 1e-15) return {};
  std::vector<Complex> scaled;
  for (const double coefficient : coefficients) scaled.emplace_back(coefficient / largest);
  while (!scaled.empty() && std::abs(scaled.back().real()) < 1e-14) scaled.pop_back();

  std::vector<Complex> roots = FindPolynomialRootsComplex(scaled);
  for (Complex& root : roots) {
    // Clears what rounding left, relative to the real part. A purely imaginary root is not
    // touched.
    if (std::abs(root.imag()) < 1e-12 * std::abs(root.real())) root.imag(0);
  }
  return roots;
}

std::vector<Complex> SolvePolynomialScaled(std::span<const double> coefficients) {
  std::vector<Complex> roots = SolvePolynomial(coefficients);
  // {2, -3, 1, 0} gives 1, 2, 2. The copy keeps the fill value apart from the storage being
  // resized.
  if (!roots.empty()) roots.resize(coefficients.size() - 1, Complex(roots.back()));
  return roots;
}

}  // namespace norvlumo::numerics
