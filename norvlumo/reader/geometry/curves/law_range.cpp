// The range of a law, by interval arithmetic on its values and slopes. An interval on which the slope keeps
// its sign, or whose values cannot exceed those met so far, is done; any other is halved.
#include <deque>
#include <limits>

#include "norvlumo/numerics/polynomial.h"
#include "norvlumo/reader/geometry/curves/laws.h"

namespace norvlumo {
namespace law_bounds {
namespace {

using numerics::Range;

// Stands for "no bound known", as where a denominator can be 0. RangeByHalving may still get a
// finite bound from the halves.
constexpr Range kAnyValue{-std::numeric_limits<double>::infinity(), std::numeric_limits<double>::infinity()};

Range operator+(const Range& a, const Range& b) { return {a.low + b.low, a.high + b.high}; }
Range operator+(const Range& a, double b) { return {a.low + b, a.high + b}; }
// A factor of 0 is taken apart because 0 times an infinite end would be NaN.
Range operator*(double a, const Range& b) {
  return a == 0 ? Range{0, 0} : Range::Between(a * b.low, a * b.high);
}
// The extremes of a product lie at products of ends, so two scaled copies of b cover them: [-1, 2]
// times [3, 4] joins [-4, -3] and [6, 8] to [-4, 8]. An infinite width gives up at once, before
// any end is multiplied.
Range operator*(const Range& a, const Range& b) {
  if (!std::isfinite(a.Width()) || !std::isfinite(b.Width())) return kAnyValue;
  Range product = a.low * b;
  product.Add(a.high * b);
  return product;
}
// The ends change places: [2, 4] becomes [0.25, 0.5]. An interval that holds 0 has no finite
// bound.
Range Reciprocal(const Range& a) { return a.Holds(0) ? kAnyValue : Range{1 / a.high, 1 / a.low}; }

// Hold all that a law takes on an interval, and perhaps more.
struct Bounds {
  Range value, slope;
};

std::optional<Bounds> Enclose(const Law& law, const Range& t);

// a cos(b t - c)
Bounds EncloseCosine(double a, double b, double c, const Range& t) {
  const Range angle = b * t + -c;
  // The slope is -a b sin(angle), written as a b cos(angle + pi/2) so that CosineRange serves for
  // both.
  return {a * CosineRange(angle), a * b * CosineRange(angle + numerics::kPi / 2)};
}

// Encloses n[0] atan(g) + n[4] with g = n[1] cos(n[2] t + n[3]). The arctangent rises everywhere,
// so its ends come from the ends of g; the slope is n[0] g' / (1 + g g).
Bounds EncloseAtanCosine(const std::vector<double>& n, const Range& t) {
  const auto [g, slope] = EncloseCosine(n[1], n[2], -n[3], t);
  Range square = Range::Between(g.low * g.low, g.high * g.high);
  // Squares of the ends alone miss the least square inside: g in [-1, 2] gives [1, 4], which has
  // to become [0, 4].
  if (g.Holds(0)) square.low = 0;
  return {n[0] * Range{std::atan(g.low), std::atan(g.high)} + n[4], n[0] * (slope * Reciprocal(square + 1))};
}

std::optional<Bounds> EnclosePolynomial(const std::vector<double>& n, const Range& t) {
  // The last number is no coefficient but the shift: the powers are of t - n.back().
  const auto coefficients = std::span(n).first(n.size() - 1);
  if (coefficients.size() > kMostLawCoefficients) return std::nullopt;
  return Bounds{PolynomialRange(coefficients, t + -n.back()),
                PolynomialRange(numerics::PolynomialDerivative(coefficients), t + -n.back())};
}

std::optional<Bounds> EncloseQuotient(const Law& law, const Range& t) {
  const auto g = Enclose(law.parts[0], t), h = Enclose(law.parts[1], t);
  if (!g || !h) return std::nullopt;
  const Range reciprocal = Reciprocal(h->value);
  const Range value = g->value * reciprocal;
  // The quotient rule in the form (g' - (g / h) h') / h, which uses the enclosure of the value
  // again.
  return Bounds{value, (g->slope + -1 * (value * h->slope)) * reciprocal};
}

std::optional<Bounds> EncloseCombination(const Law& law, const Range& t) {
  // The last number is the constant of the sum; the ones before it are the factors of the parts in
  // their order.
  Bounds sum{{law.numbers.back(), law.numbers.back()}, {0, 0}};
  for (std::size_t i = 0; i < law.parts.size(); ++i) {
    const double factor = law.numbers[i];
    // The evaluation skips the same terms. The two tests must agree, or the range would not fit
    // the values, and a part that cannot be evaluated would fail here but not there.
    if (std::abs(factor) <= kLeastLawFactor) continue;
    const auto term = Enclose(law.parts[i], t);
    if (!term) return std::nullopt;
    sum = {sum.value + factor * term->value, sum.slope + factor * term->slope};
  }
  return sum;
}

// Each part runs in a parameter that is 0 at its own start. With breakpoints 0, 2, 5 and t = [1,
// 4], the first part is enclosed on [1, 2] and the second on [0, 2].
std::optional<Bounds> EnclosePiecewise(const Law& law, const Range& t) {
  if (law.parts.empty()) return std::nullopt;
  const auto first = numerics::LocateBreakpointSpan(law.numbers, t.low);
  const auto last = numerics::LocateBreakpointSpan(law.numbers, t.high);
  std::optional<Bounds> all;
  for (int span = first.span; span <= last.span; ++span) {
    const auto i = static_cast<std::size_t>(span - 1);
    const auto piece =
        Enclose(law.parts[i], {span == first.span ? first.local : 0,
                               span == last.span ? last.local : law.numbers[i + 1] - law.numbers[i]});
    if (!piece) return std::nullopt;
    if (!all) {
      all = piece;
      continue;
    }
    all->value.Add(piece->value);
    // With this slope RangeByHalving cannot call the interval monotonic, and its reach is
    // infinite, so just the bounds of the values count there.
    all->slope = kAnyValue;  // pieces need not meet
  }
  return all;
}

// The values of the inner law are the interval of the outer one, and the slopes multiply by the
// chain rule. An unbounded inner law is not passed on, since the outer enclosures work on finite
// intervals.
std::optional<Bounds> EncloseComposition(const Law& law, const Range& t) {
  const auto inner = Enclose(law.parts[1], t);
  if (!inner) return std::nullopt;
  if (!std::isfinite(inner->value.Width())) return Bounds{kAnyValue, kAnyValue};
  const auto outer = Enclose(law.parts[0], inner->value);
  if (!outer) return std::nullopt;
  return Bounds{outer->value, outer->slope * inner->slope};
}

// An empty result means that the law cannot be bounded at all and ends the search; kAnyValue means
// just that this interval is too wide.
std::optional<Bounds> Enclose(const Law& law, const Range& t) {
  const std::vector<double>& n = law.numbers;
  switch (law.kind) {
    case LawKind::kPolynomial:
      return EnclosePolynomial(n, t);
    case LawKind::kCosine: {
      const Bounds cosine = EncloseCosine(n[0], n[2], n[1], t);
      return Bounds{cosine.value + n[3], cosine.slope};
    }
    case LawKind::kAtanCosine:
      return EncloseAtanCosine(n, t);
    case LawKind::kLinear:
      return Bounds{n[1] * t + n[0], {n[1], n[1]}};
    case LawKind::kQuotient:
      return EncloseQuotient(law, t);
    case LawKind::kCombination:
      return EncloseCombination(law, t);
    case LawKind::kPiecewise:
      return EnclosePiecewise(law, t);
    case LawKind::kComposition:
      return EncloseComposition(law, t);
  }
  return std::nullopt;
}

// Without a sum of several terms or a quotient, the bounds of the values are their range.
bool EnclosesExactly(const Law& law) {
  // Terms are bounded apart, as if each could reach its extreme at another t: t - t on [0, 1] is
  // enclosed in [-1, 1], though it is 0 throughout.
  if (law.kind == LawKind::kQuotient || (law.kind == LawKind::kCombination && law.parts.size() > 1))
    return false;
  return std::ranges::all_of(law.parts, EnclosesExactly);
}

std::optional<double> ValueOfLaw(const Law& law, double t) {
  numerics::Derivatives<double> value(0);
  if (!EvalLawDerivatives(law, t, CurveSide::kAny, ModeOfEval(), value)) return std::nullopt;
  return std::isfinite(value[0]) ? std::optional(value[0]) : std::nullopt;
}

// `met` holds values that the law really takes, `range` what is to be returned. The ends of an
// open interval are already in `met`: they are ends of the whole or the middle of an interval
// halved before.
std::optional<Range> RangeByHalving(const Law& law, const Range& interval, Range met) {
  constexpr int kMostHalvedIntervals = 1000;
  Range range = met;
  std::deque<Range> open{interval};
  for (int halved = 0; !open.empty(); open.pop_front()) {
    const Range t = open.front();
    const auto bounds = Enclose(law, t);
    const auto middle = ValueOfLaw(law, t.Middle());
    if (!bounds || !middle) return std::nullopt;
    met.Add(*middle);
    // A monotonic law has its extremes at the ends, which are met already.
    if (bounds->slope.low >= 0 || bounds->slope.high <= 0) continue;
    // No value is farther from the middle one than the steepest slope times half the width: slopes
    // in [-2, 3] on a width of 0.5 give 0.75. The smaller of this and the direct enclosure is kept
    // on both sides.
    const double reach = std::max(-bounds->slope.low, bounds->slope.high) * t.Width() / 2;
    const Range values{std::max(bounds->value.low, *middle - reach),
                       std::min(bounds->value.high, *middle + reach)};
    const double slack = 1e-10 * std::max(std::abs(met.low), std::abs(met.high));
    // Once 1000 intervals are halved, those left add their bounds as they stand. The result then
    // still holds every value but can be wider. At most 2001 intervals are looked at.
    if (halved < kMostHalvedIntervals && (values.low < met.low - slack || values.high > met.high + slack)) {
      ++halved;
      // New halves go to the end, so the widest intervals are halved first. The current one stays
      // at the front until the loop removes it.
      open.insert(open.end(), {{t.low, t.Middle()}, {t.Middle(), t.high}});
    } else {
      range.Add(values);
    }
  }
  // `met` has grown since `range` was copied from it.
  range.Add(met);
  return range;
}

}  // namespace
}  // namespace law_bounds

// Both ends must have finite values, even where the enclosure alone gives the answer; otherwise
// there is no range.
std::optional<numerics::Range> LawRange(const Law& law, const numerics::Range& interval) {
  const auto start = law_bounds::ValueOfLaw(law, interval.low),
             end = law_bounds::ValueOfLaw(law, interval.high);
  if (!start || !end) return std::nullopt;
  if (!law_bounds::EnclosesExactly(law)) {
    return law_bounds::RangeByHalving(law, interval, numerics::Range::Between(*start, *end));
  }
  const auto bounds = law_bounds::Enclose(law, interval);
  return bounds ? std::optional(bounds->value) : std::nullopt;
}

}  // namespace norvlumo
