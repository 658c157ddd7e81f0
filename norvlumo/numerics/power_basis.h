// The spans of B-splines as polynomials, in powers of the distance from the start of the span.
#pragma once

#include <optional>
#include <vector>

#include "norvlumo/numerics/bspline.h"
#include "norvlumo/numerics/polynomial.h"

namespace norvlumo::numerics {

// A piece of a surface, or with countV = 1 of a curve. Without weights w is the polynomial 1.
struct PowerPatch {
  int countU = 0;
  int countV = 0;
  std::vector<Vec4> coefficients;  // that of u^i v^j at j * countU + i

  // Fills the orders of `out`.
  void Eval(const Vec2& local, Derivatives<Vec3>& out) const;
  // One component of a curve's piece, such as &Vec4::x.
  Polynomial Component(double Vec4::*component) const;
};

// The piece that holds the parameter, on its right where that is a knot. None where evaluation fails.
std::optional<PowerPatch> BSplineSpanToPowerBasis(const BSplineCurve& curve, double t);
std::optional<PowerPatch> BSplineSurfacePatchToPowerBasis(const BSplineSurface& surface, const Vec2& at);

// The basis functions that do not vanish on an interval that Locate gave.
std::vector<Polynomial> SpanBasisPolynomials(const BSplineBasis& basis, int interval);

// For many evaluations of one curve or surface: each piece is converted when it is first needed. The
// arrays of the spline must outlive this.
class PiecewisePowerBasis {
public:
  explicit PiecewisePowerBasis(const BSplineCurve& curve);
  explicit PiecewisePowerBasis(const BSplineSurface& surface);

  // Spans count from 1. Null outside them, and for a piece that cannot be evaluated.
  const PowerPatch* Piece(int spanU, int spanV = 1);
  // Outside the knots the end pieces are extended. A curve ignores v.
  bool Eval(const Vec2& at, Derivatives<Vec3>& out);

private:
  std::optional<BSplineCurve> curve_;
  BSplineSurface surface_;
  std::vector<double> breakpointsU_;
  std::vector<double> breakpointsV_;  // of a curve: 0 and 1
  std::vector<std::optional<PowerPatch>> pieces_;
};

}  // namespace norvlumo::numerics
