/*
 * Evaluates a law and its derivatives by walking down the tree of its parts. EvalLawDerivatives
 * puts side and mode into an evaluator, where they stay the same for all parts, and Eval picks the
 * formula by kind. Compound laws evaluate their parts to the order of `out` and join them by the
 * quotient rule, a weighted sum or the chain rule. A part that fails ends the walk, and `out` may
 * then be partly overwritten.
 */
#include "norvlumo/reader/geometry/curves/laws.h"

namespace norvlumo {
namespace {

using LawDerivatives = numerics::Derivatives<double>;

struct LawEvaluator {
  CurveSide side;
  EvalMode mode;

  bool Eval(const Law& law, double t, LawDerivatives& out) const {
    const std::vector<double>& n = law.numbers;
    switch (law.kind) {
      case LawKind::kPolynomial:
        // The shift is not counted: 33 numbers are 32 coefficients, thus degree 31, and still
        // pass.
        if (n.size() - 1 > kMostLawCoefficients) return false;
        EvalPolynomialDerivatives(std::span(n).first(n.size() - 1), t - n.back(), out);
        return true;
      case LawKind::kCosine:
        // The numbers are not passed in their stored order: the law is n[0] cos(n[2] t - n[1]) +
        // n[3].
        out = numerics::CosineLawDerivatives(n[0], n[2], n[1], n[3], t, out.Order());
        return true;
      case LawKind::kAtanCosine:
        out = numerics::AtanCosineLawDerivatives(n[0], n[1], n[2], n[3], n[4], t, out.Order());
        return true;
      case LawKind::kLinear:
        EvalPolynomialDerivatives(std::span(n), t, out);
        return true;
      case LawKind::kQuotient:
        return Quotient(law, t, out);
      case LawKind::kCombination:
        return Combination(law, t, out);
      case LawKind::kPiecewise:
        return Piecewise(law, t, out);
      case LawKind::kComposition:
        return Composition(law, t, out);
    }
    return false;
  }

  bool Quotient(const Law& law, double t, LawDerivatives& out) const {
    LawDerivatives denominator(out.Order());
    if (!Eval(law.parts[0], t, out) || !Eval(law.parts[1], t, denominator)) return false;
    out = RationalDerivatives(out, denominator);
    return true;
  }

  bool Combination(const Law& law, double t, LawDerivatives& out) const {
    // Sets the constant and clears the derivatives, as the terms below are added to what `out`
    // holds.
    out = numerics::LinearDerivatives(law.numbers.back(), 0, out.Order());
    LawDerivatives term(out.Order());
    for (std::size_t i = 0; i < law.parts.size(); ++i) {
      // Tested before the part is evaluated, so that a part without a formula does no harm under
      // such a factor.
      if (std::abs(law.numbers[i]) <= kLeastLawFactor) continue;
      if (!Eval(law.parts[i], t, term)) return false;
      for (int k = 0; k <= out.Order(); ++k) out[k] += law.numbers[i] * term[k];
    }
    return true;
  }

  bool Piecewise(const Law& law, double t, LawDerivatives& out) const {
    if (law.parts.empty()) return false;
    const auto beyond = mode.extends ? numerics::Beyond::kExtend : numerics::Beyond::kClampFarEnd;
    // At a breakpoint `side` picks the piece. Pieces count from 1, and `local` starts at 0 in
    // each.
    const auto [piece, local] = LocateBreakpointSpan(law.numbers, t, side, beyond);
    return Eval(law.parts[static_cast<std::size_t>(piece - 1)], local, out);
  }

  bool Composition(const Law& law, double t, LawDerivatives& out) const {
    LawDerivatives inner(out.Order());
    // The inner law must come first, since its value is the parameter of the outer one. Until the
    // chain rule is applied, `out` holds derivatives by that inner value.
    if (!Eval(law.parts[1], t, inner) || !Eval(law.parts[0], inner[0], out)) return false;
    out = CompositeDerivatives(out, inner);
    return true;
  }
};

}  // namespace

bool EvalLawDerivatives(const Law& law, double t, CurveSide side, EvalMode mode, LawDerivatives& out) {
  return LawEvaluator{side, mode}.Eval(law, t, out);
}

}  // namespace norvlumo
