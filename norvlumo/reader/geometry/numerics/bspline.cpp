#include "norvlumo/reader/geometry/numerics/bspline.h"

#include <type_traits>

namespace norvlumo::numerics {
namespace {

// The poles of a curve or surface, as points (Vec3) or in homogeneous form (Vec4).
template <typename T>
class PoleNet {
public:
  PoleNet(std::span<const double> poles, std::span<const double> weights, int dimension)
      : poles_(poles), weights_(weights), dimension_(static_cast<std::size_t>(dimension)) {}

  bool Holds(std::size_t count) const {
    return count <= poles_.size() / dimension_ && (weights_.empty() || count <= weights_.size());
  }

  // The sum of `count` poles from `first` on, each times its factor.
  T Combine(std::size_t first, const double* factors, int count) const {
    const double* pole = poles_.data() + first * dimension_;
    const double* weights = weights_.empty() ? nullptr : weights_.data() + first;
    T sum{};
    for (int k = 0; k < count; ++k, pole += dimension_) {
      double factor = factors[k];
      if constexpr (std::is_same_v<T, Vec4>) {
        if (weights) factor *= weights[k];
        sum.w += factor;
      }
      sum.x += factor * pole[0];
      sum.y += factor * pole[1];
      if (dimension_ == 3) sum.z += factor * pole[2];
    }
    return sum;
  }

private:
  std::span<const double> poles_;
  std::span<const double> weights_;
  std::size_t dimension_;
};

template <typename T>
bool SumCurvePoles(const BSplineCurve& curve, double t, Side side, Derivatives<T>& out) {
  const PoleNet<T> net(curve.poles, curve.weights, curve.dimension);
  const auto interval = curve.basis.Locate(t, side);
  if (!interval || !net.Holds(static_cast<std::size_t>(curve.basis.PoleCount()))) return false;
  BasisDerivatives basis;
  BSplineBasisDerivatives(curve.basis, *interval, t, out.Order(), basis);
  const auto first = static_cast<std::size_t>(basis.firstPole);
  for (int k = 0; k <= out.Order(); ++k) {
    out[k] = k <= basis.lastRow ? net.Combine(first, basis.rows[k], curve.basis.order) : T{};
  }
  return true;
}

template <typename T>
bool SumSurfacePoles(const BSplineSurface& surface, const Vec2& at, Side sideU, Side sideV,
                     Derivatives<T>& out) {
  const auto intervalU = surface.u.Locate(at.u, sideU);
  const auto intervalV = surface.v.Locate(at.v, sideV);
  if (!intervalU || !intervalV) return false;
  const PoleNet<T> net(surface.poles, surface.weights, 3);
  const auto rowLength = static_cast<std::size_t>(surface.v.PoleCount());
  if (!net.Holds(static_cast<std::size_t>(surface.u.PoleCount()) * rowLength)) return false;

  const Orders& orders = out.GetOrders();
  BasisDerivatives inU, inV;
  BSplineBasisDerivatives(surface.u, *intervalU, at.u, orders.u, inU);
  BSplineBasisDerivatives(surface.v, *intervalV, at.v, orders.v, inV);
  orders.ForEach([&](int i, int j) { out(i, j) = T{}; });
  for (int j = 0; j <= inV.lastRow; ++j) {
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

}  // namespace

std::optional<int> BSplineBasis::Locate(double t, Side side) const {
  if (order < 1 || order > kMaxSplineOrder || PoleCount() < order) return std::nullopt;
  const int interval = FindKnotInterval(knots, t, side);
  if (interval < order - 1 || interval >= PoleCount()) return std::nullopt;
  return interval;
}

// The functions of each degree come from those of the degree below. For the k-th derivatives the last k
// of these steps derive instead of blending.
void BSplineBasisDerivatives(const BSplineBasis& basis, int interval, double t, int order,
                             BasisDerivatives& out) {
  const int degree = basis.order - 1;
  const double* next = basis.knots.data() + interval + 1;
  out.firstPole = interval - degree;
  out.lastRow = std::min(order, degree);
  double* values = out.rows[0];
  values[0] = 1;
  for (int d = 1; d <= degree; ++d) {
    const int firstDerived = degree - d + 1;
    for (int k = firstDerived; k <= out.lastRow; ++k) {
      const double* below = k == firstDerived ? values : out.rows[k];
      double carried = 0;
      for (int r = 0; r < d; ++r) {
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

bool EvalBSplineCurve(const BSplineCurve& curve, double t, Side side, Derivatives<Vec3>& out) {
  if (curve.weights.empty()) return SumCurvePoles(curve, t, side, out);
  Derivatives<Vec4> homogeneous(out.GetOrders());
  if (!SumCurvePoles(curve, t, side, homogeneous)) return false;
  out = HomogeneousToCartesian(homogeneous);
  return true;
}

bool EvalBSplineSurface(const BSplineSurface& surface, const Vec2& at, Side sideU, Side sideV,
                        Derivatives<Vec3>& out) {
  if (surface.weights.empty()) return SumSurfacePoles(surface, at, sideU, sideV, out);
  Derivatives<Vec4> homogeneous(out.GetOrders());
  if (!SumSurfacePoles(surface, at, sideU, sideV, homogeneous)) return false;
  out = HomogeneousToCartesian(homogeneous);
  return true;
}

}  // namespace norvlumo::numerics
