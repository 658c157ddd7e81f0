/*
 * Turns the spans of B-spline curves and surfaces into polynomials in powers of the distance from
 * the start of the span, and evaluates them. A conversion takes all derivatives at the start of a
 * span and divides them by factorials. PiecewisePowerBasis does this for a span when it is first
 * asked for and keeps the result; its Eval finds the span, fetches the piece and evaluates it at
 * the local parameters. Coefficients stay homogeneous until the end of an evaluation.
 */
#include "norvlumo/numerics/power_basis.h"

namespace norvlumo::numerics {
namespace {

double Factorial(int n) { return n < 2 ? 1 : n * Factorial(n - 1); }

// The coefficients are those of Taylor's series at the start of the span.
PowerPatch PatchOfDerivatives(const Derivatives<Vec4>& atStart) {
  const Orders& orders = atStart.GetOrders();
  // Eval reads rows of countU coefficients, one row for each power of v, so ForEach has to run
  // through i within each j.
  PowerPatch patch{orders.u + 1, orders.v + 1, {}};
  orders.ForEach(
      [&](int i, int j) { patch.coefficients.push_back(1 / (Factorial(i) * Factorial(j)) * atStart(i, j)); });
  return patch;
}

std::optional<double> SpanStart(const BSplineBasis& basis, double t) {
  const auto interval = basis.Locate(t, Side::kRight);
  if (!interval) return std::nullopt;
  return basis.knots[static_cast<std::size_t>(*interval)];
}

// Knots {0, 0, 0, 1, 2, 2, 2} have the nonempty intervals 2 and 3, which start at 0 and 1; the
// last knot closes the list as {0, 1, 2}. The result is either empty or has at least two entries.
std::vector<double> DistinctKnots(const BSplineBasis& basis) {
  std::vector<double> breakpoints;
  for (const int interval : BuildKnotSpanList(basis.knots)) {
    breakpoints.push_back(basis.knots[static_cast<std::size_t>(interval)]);
  }
  if (!breakpoints.empty()) breakpoints.push_back(basis.knots.back());
  return breakpoints;
}

}  // namespace

void PowerPatch::Eval(const Vec2& local, Derivatives<Vec3>& out) const {
  const Orders& orders = out.GetOrders();
  const auto rowLength = static_cast<std::size_t>(countU);
  Derivatives<Vec4> sum(orders);
  Derivatives<Vec4> row(orders.u);
  for (auto b = static_cast<std::size_t>(countV); b-- > 0;) {
    EvalPolynomialDerivatives(std::span(coefficients).subspan(b * rowLength, rowLength), local.u, row);
    // Horner's scheme in v, with derivatives: the j-th one of v * sum + row is v times the j-th of
    // sum plus j times the one before. Tabulate completes its table before the assignment, so the
    // old sums are read throughout.
    sum = Tabulate(orders, [&](int i, int j) {
      return local.v * sum(i, j) + (j == 0 ? row[i] : static_cast<double>(j) * sum(i, j - 1));
    });
  }
  out = HomogeneousToCartesian(sum);
}

// One homogeneous coordinate, not divided by the weight. It is a polynomial in u only if countV is
// 1; otherwise the rows follow one another.
Polynomial PowerPatch::Component(double Vec4::*component) const {
  Polynomial polynomial;
  for (const Vec4& coefficient : coefficients) polynomial.push_back(coefficient.*component);
  return polynomial;
}

std::optional<PowerPatch> BSplineSpanToPowerBasis(const BSplineCurve& curve, double t) {
  const auto start = SpanStart(curve.basis, t);
  if (!start) return std::nullopt;
  // The order less one is the degree, so Taylor's series ends there and is exact. The parameter
  // counts from the start of the span, not from t.
  Derivatives<Vec4> atStart(curve.basis.order - 1);
  if (!EvalBSplineCurve(curve, *start, Side::kRight, atStart)) return std::nullopt;
  return PatchOfDerivatives(atStart);
}

std::optional<PowerPatch> BSplineSurfacePatchToPowerBasis(const BSplineSurface& surface, const Vec2& at) {
  const auto startU = SpanStart(surface.u, at.u);
  const auto startV = SpanStart(surface.v, at.v);
  if (!startU || !startV) return std::nullopt;
  // A full rectangle, since a patch has mixed terms up to both degrees at once.
  Derivatives<Vec4> atStart(Orders::Rectangle(surface.u.order - 1, surface.v.order - 1));
  if (!EvalBSplineSurface(surface, {*startU, *startV}, Side::kRight, Side::kRight, atStart)) {
    return std::nullopt;
  }
  return PatchOfDerivatives(atStart);
}

// Entry k of a polynomial belongs to the k-th power of the distance from knots[interval]. With
// order 2 and an interval of length 2 they are {1, -0.5} and {0, 0.5}. The interval is not checked
// here.
std::vector<Polynomial> SpanBasisPolynomials(const BSplineBasis& basis, int interval) {
  BasisDerivatives atStart;
  BSplineBasisDerivatives(basis, interval, basis.knots[static_cast<std::size_t>(interval)], basis.order - 1,
                          atStart);
  std::vector<Polynomial> polynomials;
  for (int function = 0; function < basis.order; ++function) {
    Polynomial& polynomial = polynomials.emplace_back();
    for (int k = 0; k < basis.order; ++k) polynomial.push_back(atStart.rows[k][function] / Factorial(k));
  }
  return polynomials;
}

// A curve is treated as a surface with a single span in v. The pieces are sized from the
// breakpoints, which must therefore be initialized first.
PiecewisePowerBasis::PiecewisePowerBasis(const BSplineCurve& curve)
    : curve_(curve),
      breakpointsU_(DistinctKnots(curve.basis)),
      breakpointsV_{0, 1},
      pieces_(breakpointsU_.size() * breakpointsV_.size()) {}

PiecewisePowerBasis::PiecewisePowerBasis(const BSplineSurface& surface)
    : surface_(surface),
      breakpointsU_(DistinctKnots(surface.u)),
      breakpointsV_(DistinctKnots(surface.v)),
      pieces_(breakpointsU_.size() * breakpointsV_.size()) {}

const PowerPatch* PiecewisePowerBasis::Piece(int spanU, int spanV) {
  if (spanU < 1 || spanU >= std::ssize(breakpointsU_) || spanV < 1 || spanV >= std::ssize(breakpointsV_)) {
    return nullptr;
  }
  const auto i = static_cast<std::size_t>(spanU - 1);
  const auto j = static_cast<std::size_t>(spanV - 1);
  // Rows are as long as the breakpoints, one more than the spans, so the last slot of each stays
  // unused.
  auto& piece = pieces_[j * breakpointsU_.size() + i];
  // A failed conversion leaves the slot empty and is tried again at the next call. Since this
  // writes to shared state, concurrent calls need a lock.
  if (!piece) {
    piece = curve_ ? BSplineSpanToPowerBasis(*curve_, breakpointsU_[i])
                   : BSplineSurfacePatchToPowerBasis(surface_, {breakpointsU_[i], breakpointsV_[j]});
  }
  return piece ? &*piece : nullptr;
}

bool PiecewisePowerBasis::Eval(const Vec2& at, Derivatives<Vec3>& out) {
  // Also ensures the two breakpoints that LocateBreakpointSpan asserts.
  if (pieces_.empty()) return false;
  // Outside the breakpoints the end piece is continued: with {0, 1, 2}, 2.5 gives span 2 and local
  // 1.5.
  const SpanPosition u = LocateBreakpointSpan(breakpointsU_, at.u);
  const SpanPosition v = LocateBreakpointSpan(breakpointsV_, at.v);
  const PowerPatch* piece = Piece(u.span, v.span);
  // Without a piece, `out` keeps what it held.
  if (piece) piece->Eval({u.local, v.local}, out);
  return piece != nullptr;
}

}  // namespace norvlumo::numerics
