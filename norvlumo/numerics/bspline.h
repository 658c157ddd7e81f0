// B-spline curves and surfaces over borrowed arrays. A knot vector holds each knot as often as it counts:
// poles + order values. Outside the knots the end piece is extended. Up to order (5, 5) nothing
// here allocates.
#pragma once

#include <optional>
#include <span>

#include "norvlumo/numerics/derivatives.h"
#include "norvlumo/numerics/knot_search.h"

namespace norvlumo::numerics {

inline constexpr int kMaxSplineOrder = 29;

struct BSplineBasis {
  std::span<const double> knots;
  int order = 0;  // the degree plus 1

  int PoleCount() const { return static_cast<int>(knots.size()) - order; }
  // The knot interval of t. None for an order outside 1 to 29, and where the interval lacks its poles.
  std::optional<int> Locate(double t, Side side = Side::kAny) const;
};

struct BSplineCurve {
  BSplineBasis basis;
  std::span<const double> poles;    // `dimension` values each, not multiplied by the weights
  std::span<const double> weights;  // empty for a curve that is not rational
  int dimension = 3;                // with 2, z is 0
};

struct BSplineSurface {
  BSplineBasis u, v;
  std::span<const double> poles;  // x, y, z each; the v index runs fastest
  std::span<const double> weights;
};

// The basis functions that do not vanish on an interval. Row k holds their k-th derivatives.
struct BasisDerivatives {
  int firstPole;  // that of the first function
  int lastRow;    // the rows above it would be zero, or were not asked for
  double rows[kMaxSplineOrder][kMaxSplineOrder];
};
// The interval comes from Locate.
void BSplineBasisDerivatives(const BSplineBasis& basis, int interval, double t, int order,
                             BasisDerivatives& out);

// These fill the orders of `out`, and fail where Locate does or the arrays are too short.
bool EvalBSplineCurve(const BSplineCurve& curve, double t, Side side, Derivatives<Vec2>& out);
bool EvalBSplineCurve(const BSplineCurve& curve, double t, Side side, Derivatives<Vec3>& out);
bool EvalBSplineSurface(const BSplineSurface& surface, const Vec2& at, Side sideU, Side sideV,
                        Derivatives<Vec3>& out);
// The same before the division by the weight, which is 1 where there are no weights.
bool EvalBSplineCurve(const BSplineCurve& curve, double t, Side side, Derivatives<Vec4>& out);
bool EvalBSplineSurface(const BSplineSurface& surface, const Vec2& at, Side sideU, Side sideV,
                        Derivatives<Vec4>& out);

}  // namespace norvlumo::numerics
