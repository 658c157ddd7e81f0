// The polynomials of a record's Hermite table. T is one quantity (double), or two or three that follow
// each other (Vec2, Vec3).
#pragma once

#include <cstring>

#include "norvlumo/numerics/derivatives.h"
#include "norvlumo/numerics/hermite.h"
#include "norvlumo/numerics/knot_search.h"
#include "norvlumo/reader/brep/records/curve_records.h"

namespace norvlumo {

class HermiteSpans {
public:
  HermiteSpans(const KnotHead& knots, const HermiteTable& table, bool isQuintic)
      : knots_(knots), table_(table), isQuintic_(isQuintic) {}
  // A quintic without second derivatives takes those of the cubic, and so is the cubic.
  explicit HermiteSpans(const HermiteCurve& curve)
      : HermiteSpans(curve.knots, curve.table,
                     curve.knots.degree == 5 && curve.table.HasSecondDerivatives()) {}

  static bool CanEvaluate(const HermiteCurve* curve) {
    return curve != nullptr && (curve->knots.degree == 3 || curve->knots.degree == 5);
  }

  template <typename T>
  numerics::HermiteCoefficients<T> Coefficients(int span, std::size_t quantity) const {
    const auto end = static_cast<std::size_t>(span);
    const double length = knots_.breakpoints[end] - knots_.breakpoints[end - 1];
    const auto a = End<T>(end - 1, quantity), b = End<T>(end, quantity);
    return isQuintic_ ? HermiteQuinticCoefficients(length, a, b) : HermiteCubicCoefficients(length, a, b);
  }

  // Six values. False for a span that does not exist.
  bool CopyCoefficients(int span, std::size_t quantity, double* out) const {
    if (span < 1 || span > knots_.SpanCount()) return false;
    std::ranges::copy(Coefficients<double>(span, quantity), out);
    return true;
  }

  // Writes the first row of `out`.
  template <typename T>
  void Eval(const numerics::SpanPosition& at, std::size_t quantity, numerics::Derivatives<T>& out) const {
    numerics::EvalPolynomialDerivatives<T>(Coefficients<T>(at.span, quantity), at.local, out);
  }

private:
  template <typename T>
  numerics::HermiteEnd<T> End(std::size_t breakpoint, std::size_t quantity) const {
    const auto read = [&](std::size_t order) {
      T value;
      std::memcpy(&value, table_.Row(order, breakpoint) + quantity, sizeof value);
      return value;
    };
    return {read(0), read(1), isQuintic_ ? read(2) : T{}};
  }

  const KnotHead& knots_;
  const HermiteTable& table_;
  bool isQuintic_;
};

}  // namespace norvlumo
