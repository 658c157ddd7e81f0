/*
 * Evaluates B-spline curves and surfaces, with derivatives, at a parameter. A call finds the knot
 * interval, computes the basis functions that are not zero there and sums the poles with them as
 * factors. With weights the sum is made in homogeneous form and then divided out. Plain points of
 * planar curves up to degree 5 take a shorter way that blends the poles directly. Bad input makes
 * the evaluators return false, so the result has to be tested before the output is used.
 */
#include "norvlumo/numerics/bspline.h"

#include <type_traits>

namespace norvlumo::numerics {
namespace {

// Cannot be mistaken for an interval, since those that IntervalOf accepts start at the degree,
// which is at least 0.
constexpr int kNoInterval = -1;

// Not an optional, which would come back through memory and hold up each evaluation.
int IntervalOf(const BSplineBasis& basis, double t, Side side) {
  const int degree = basis.order - 1;
  // A cubic needs at least 4 poles. The test comes before the cut below, which would otherwise ask
  // for more knots than there are.
  if (degree < 0 || basis.order > kMaxSplineOrder || basis.PoleCount() <= degree) return kNoInterval;
  // Between two knots neither the side nor the runs at the ends matter.
  const auto skipped = static_cast<std::size_t>(degree);
  // Leaves out as many knots at each end as the degree says. For a cubic with the knots 0 0 0 0 1
  // 2 2 2 2 this leaves 0 1 2.
  const auto inner = basis.knots.subspan(skipped, basis.knots.size() - 2 * skipped);
  const auto [span, local] = LocateBreakpointSpan(inner, t);
  // For t = 0.5 in that example the span is 1, so the interval is 3 + 1 - 1 = 3, from knot 3 (0)
  // to knot 4 (1). A t that lies on a knot or outside goes on to the full search, where the side
  // counts.
  if (local > 0 && t < inner[static_cast<std::size_t>(span)]) return degree + span - 1;
  const int interval = FindKnotInterval(basis.knots, t, side);
  // The example has 5 poles, so the intervals 3 and 4 are accepted. Others lack the full set of
  // basis functions.
  return interval < degree || interval >= basis.PoleCount() ? kNoInterval : interval;
}

// The poles of a curve or surface, as points (Vec3) or in homogeneous form (Vec4).
template <typename T>
class PoleNet {
public:
  PoleNet(std::span<const double> poles, std::span<const double> weights, int dimension)
      : poles_(poles), weights_(weights), dimension_(static_cast<std::size_t>(dimension)) {}

  // Has to be asked before Combine, which reads through plain pointers without a test. Empty
  // weights mean that there are none.
  bool Holds(std::size_t count) const {
    return count * dimension_ <= poles_.size() && (weights_.empty() || count <= weights_.size());
  }

  // The sum of `count` poles from `first` on, each times its factor.
  T Combine(std::size_t first, const double* factors, int count) const {
    const double* pole = poles_.data() + first * dimension_;
    const double* weights = weights_.empty() ? nullptr : weights_.data() + first;
    T sum{};
    for (int k = 0; k < count; ++k, pole += dimension_) {
      double factor = factors[k];
      // The weight is multiplied in here, so the poles are expected without it. If there are no
      // weights, each counts as 1. The form for Vec3 ignores weights, so callers use it only when
      // there are none.
      if constexpr (std::is_same_v<T, Vec4>) {
        if (weights) factor *= weights[k];
        sum.w += factor;
      }
      sum.x += factor * pole[0];
      sum.y += factor * pole[1];
      // Poles of dimension 2 leave z at 0.
      if (dimension_ == 3) sum.z += factor * pole[2];
    }
    return sum;
  }

private:
  std::span<const double> poles_;
  std::span<const double> weights_;
  std::size_t dimension_;
};

// The net is tested for the full number of poles, not just those of the interval. On false, out
// has not been written.
template <typename T>
bool SumCurvePoles(const BSplineCurve& curve, double t, Side side, Derivatives<T>& out) {
  const PoleNet<T> net(curve.poles, curve.weights, curve.dimension);
  const auto interval = curve.basis.Locate(t, side);
  if (!interval || !net.Holds(static_cast<std::size_t>(curve.basis.PoleCount()))) return false;
  BasisDerivatives basis;
  BSplineBasisDerivatives(curve.basis, *interval, t, out.Order(), basis);
  const auto first = static_cast<std::size_t>(basis.firstPole);
  for (int k = 0; k <= out.Order(); ++k) {
    // Derivatives above the degree are zero, such as the third of a quadratic. The basis has no
    // rows for them.
    out[k] = k <= basis.lastRow ? net.Combine(first, basis.rows[k], curve.basis.order) : T{};
  }
  return true;
}

// Sums along v first and then along u, so that one sum along v serves all the u derivatives that
// need it.
template <typename T>
bool SumSurfacePoles(const BSplineSurface& surface, const Vec2& at, Side sideU, Side sideV,
                     Derivatives<T>& out) {
  const auto intervalU = surface.u.Locate(at.u, sideU);
  const auto intervalV = surface.v.Locate(at.v, sideV);
  if (!intervalU || !intervalV) return false;
  const PoleNet<T> net(surface.poles, surface.weights, 3);
  // The poles of one u index lie together, with v running fastest. With 5 poles along v, the pole
  // (2, 3) is number 2 * 5 + 3 = 13.
  const auto rowLength = static_cast<std::size_t>(surface.v.PoleCount());
  if (!net.Holds(static_cast<std::size_t>(surface.u.PoleCount()) * rowLength)) return false;

  const Orders& orders = out.GetOrders();
  BasisDerivatives inU, inV;
  BSplineBasisDerivatives(surface.u, *intervalU, at.u, orders.u, inU);
  BSplineBasisDerivatives(surface.v, *intervalV, at.v, orders.v, inV);
  // The sums below add to out, so they need zeros to start from. Derivatives above the degree are
  // not reached by the loops and keep this zero.
  orders.ForEach([&](int i, int j) { out(i, j) = T{}; });
  for (int j = 0; j <= inV.lastRow; ++j) {
    // The derivatives wanted in u can depend on the one in v, and there is no row above the degree
    // to read.
    const int last = std::min(orders.LastOfRow(j), inU.lastRow);
    for (int a = 0; a < surface.u.order; ++a) {
      const std::size_t first =
          static_cast<std::size_t>(inU.firstPole + a) * rowLength + static_cast<std::size_t>(inV.firstPole);
      const T alongV = net.Combine(first, inV.rows[j], surface.v.order);
      for (int i = 0; i <= last; ++i) out(i, j) = out(i, j) + inU.rows[i][a] * alongV;
    }
  }
  return true;
}

// One of de Boor's steps, which makes kCount points of one more. `next` is the knot that ends the interval.
template <std::size_t kCount>
inline Vec2 BlendPoints(const std::array<Vec2, kCount + 1>& points, const double* next, double t) {
  if constexpr (kCount == 0) {
    return points[0];
  } else {
    std::array<Vec2, kCount> blended;
    for (std::size_t r = 0; r < kCount; ++r) {
      // Point r is blended between the knots next[r - kCount] and next[r]. At the lower knot the
      // share is 0 and gives points[r], at the upper it is 1 and gives points[r + 1].
      const double low = (next - kCount)[r];
      // The two knots enclose the interval, so the difference is above 0 as long as the interval
      // itself is not empty.
      const double share = (t - low) / (next[r] - low);
      blended[r] = (1 - share) * points[r] + share * points[r + 1];
    }
    return BlendPoints<kCount - 1>(blended, next, t);
  }
}

// From the poles of an interval, for a degree that the compiler knows: it leaves no loop.
template <std::size_t kDegree>
Vec2 PlanarPoint(const double* poles, const double* next, double t) {
  // Reads kDegree + 1 pairs of coordinates, so poles has to point at the first pole of the
  // interval, not of the curve.
  std::array<Vec2, kDegree + 1> points;
  for (std::size_t r = 0; r < points.size(); ++r) points[r] = ToVec2(poles + 2 * r);
  return BlendPoints<kDegree>(points, next, t);
}

}  // namespace

// Turns the inner mark for no interval into an empty optional for callers outside.
std::optional<int> BSplineBasis::Locate(double t, Side side) const {
  const int interval = IntervalOf(*this, t, side);
  return interval == kNoInterval ? std::nullopt : std::optional(interval);
}

// The functions of each degree come from those of the degree below. For the k-th derivatives the last k
// of these steps derive instead of blending.
void BSplineBasisDerivatives(const BSplineBasis& basis, int interval, double t, int order,
                             BasisDerivatives& out) {
  const int degree = basis.order - 1;
  // The knots are reached relative to the end of the interval: next[r] lies after it and next[r -
  // d] at or before its start.
  const double* next = basis.knots.data() + interval + 1;
  out.firstPole = interval - degree;
  out.lastRow = std::min(order, degree);
  double* values = out.rows[0];
  values[0] = 1;
  for (int d = 1; d <= degree; ++d) {
    // With degree 3 and order 2, step 1 derives nothing, step 2 starts row 2, and step 3 starts
    // row 1 and derives row 2 again. Each row k has then been derived k times.
    const int firstDerived = degree - d + 1;
    // This loop has to run before the blending below, because it reads in values the functions of
    // degree d - 1, which the blending overwrites.
    for (int k = firstDerived; k <= out.lastRow; ++k) {
      const double* below = k == firstDerived ? values : out.rows[k];
      double carried = 0;
      for (int r = 0; r < d; ++r) {
        // Each function is read before its place is written, so a row can be derived in place. For
        // degree 1 on an interval from 0 to 2 the share is 1/2, and the row becomes -1/2 and 1/2.
        const double share = d * below[r] / (next[r] - next[r - d]);
        out.rows[k][r] = carried - share;
        carried = share;
      }
      out.rows[k][d] = carried;
    }
    double carried = 0;
    for (int r = 0; r < d; ++r) {
      // The reciprocal does not wait for the degree below.
      const double share = values[r] * (1 / (next[r] - next[r - d]));
      // For degree 1 on an interval from 0 to 2 with t = 0.5 the share is 1/2, so the values
      // become 0.75 and 0.25. Their sum stays 1 from step to step.
      values[r] = carried + (next[r] - t) * share;
      carried = (t - next[r - d]) * share;
    }
    values[d] = carried;
  }
}

bool EvalBSplineCurve(const BSplineCurve& curve, double t, Side side, Derivatives<Vec4>& out) {
  return SumCurvePoles(curve, t, side, out);
}

bool EvalBSplineSurface(const BSplineSurface& surface, const Vec2& at, Side sideU, Side sideV,
                        Derivatives<Vec4>& out) {
  return SumSurfacePoles(surface, at, sideU, sideV, out);
}

// Without weights the sum is the point itself. With weights the derivatives of the quotient need
// those of the numerator and of w, so they are computed together in Vec4 first.
bool EvalBSplineCurve(const BSplineCurve& curve, double t, Side side, Derivatives<Vec3>& out) {
  if (curve.weights.empty()) return SumCurvePoles(curve, t, side, out);
  Derivatives<Vec4> homogeneous(out.GetOrders());
  if (!SumCurvePoles(curve, t, side, homogeneous)) return false;
  out = HomogeneousToCartesian(homogeneous);
  return true;
}

bool EvalBSplineCurve(const BSplineCurve& curve, double t, Side side, Derivatives<Vec2>& out) {
  // Points on the edges of faces are asked most often.
  static constexpr std::array kPointByDegree{PlanarPoint<0>, PlanarPoint<1>, PlanarPoint<2>,
                                             PlanarPoint<3>, PlanarPoint<4>, PlanarPoint<5>};
  // An order of 0 becomes a huge number in this unsigned type, fails the comparison with the table
  // size and is refused later by Locate.
  const auto degree = static_cast<std::size_t>(curve.basis.order - 1);
  if (out.Order() == 0 && curve.dimension == 2 && curve.weights.empty() && degree < kPointByDegree.size()) {
    const auto interval = curve.basis.Locate(t, side);
    // The short way does not use PoleNet, so it makes its own test that there are two coordinates
    // for each pole.
    if (!interval || std::ssize(curve.poles) / 2 < curve.basis.PoleCount()) return false;
    const auto last = static_cast<std::size_t>(*interval);
    // Locate gives at least the degree, so last - degree does not fall below 0. For a cubic in
    // interval 4 the poles start at number 1 and next is knot 5.
    out[0] = kPointByDegree[degree](&curve.poles[2 * (last - degree)], &curve.basis.knots[last + 1], t);
    return true;
  }
  // Weighted curves, derivatives and higher degrees go through space. For a curve of dimension 3
  // this drops z.
  Derivatives<Vec3> inSpace(out.Order());
  if (!EvalBSplineCurve(curve, t, side, inSpace)) return false;
  for (int k = 0; k <= out.Order(); ++k) out[k] = {inSpace[k].x, inSpace[k].y};
  return true;
}

// Chooses between plain and homogeneous sums as for curves. The orders wanted are taken from out,
// so the caller has to set them up before the call.
bool EvalBSplineSurface(const BSplineSurface& surface, const Vec2& at, Side sideU, Side sideV,
                        Derivatives<Vec3>& out) {
  if (surface.weights.empty()) return SumSurfacePoles(surface, at, sideU, sideV, out);
  Derivatives<Vec4> homogeneous(out.GetOrders());
  if (!SumSurfacePoles(surface, at, sideU, sideV, homogeneous)) return false;
  out = HomogeneousToCartesian(homogeneous);
  return true;
}

}  // namespace norvlumo::numerics
