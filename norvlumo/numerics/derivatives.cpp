#include "norvlumo/numerics/derivatives.h"

#include <functional>

namespace norvlumo::numerics {
namespace {

constexpr double kLeastSquaredLength = 1e-100;

Derivatives<double> LengthDerivatives(const Derivatives<Vec3>& a) {
  const Derivatives<double> square = DotProductDerivatives(a, a);
  Derivatives<double> length(a.GetOrders());
  a.GetOrders().ForEach([&](int k, int l) {
    length(k, l) =
        k + l == 0 ? std::sqrt(std::max(square[0], kLeastSquaredLength))
                   : (square(k, l) - ProductEntry(length, length, k, l, std::multiplies())) / (2 * length[0]);
  });
  return length;
}

// Taylor's series by Horner's rule: the sum of term(k) change^k / k! up to `last`. `change` has the value 0.
template <typename T, typename AddTerm>
Derivatives<T> SumSeries(const Derivatives<double>& change, int last, AddTerm addTerm) {
  Derivatives<T> sum(change.GetOrders());
  addTerm(last, sum);
  for (int k = last; k > 0; --k) {
    sum = 1.0 / k * ProductDerivatives(change, sum);
    addTerm(k - 1, sum);
  }
  return sum;
}

template <typename Outer>
Derivatives<double> ComposeWith(const Derivatives<double>& inner, Outer outer) {
  Derivatives<double> change = inner;
  change[0] = 0;
  return SumSeries<double>(change, inner.GetOrders().total,
                           [&](int k, Derivatives<double>& sum) { sum[0] += outer(k); });
}

}  // namespace

Derivatives<Vec3> CrossProductDerivatives(const Derivatives<Vec3>& a, const Derivatives<Vec3>& b) {
  return Tabulate(a.GetOrders(), [&](int k, int l) { return ProductEntry(a, b, k, l, CrossProduct); });
}

Derivatives<double> DotProductDerivatives(const Derivatives<Vec3>& a, const Derivatives<Vec3>& b) {
  return Tabulate(a.GetOrders(), [&](int k, int l) { return ProductEntry(a, b, k, l, DotProduct); });
}

Derivatives<Vec3> UnitVectorDerivatives(const Derivatives<Vec3>& a) {
  return RationalDerivatives(a, LengthDerivatives(a));
}

Derivatives<Vec3> HomogeneousToCartesian(const Derivatives<Vec4>& a) {
  return RationalDerivatives(MapDerivatives(a,
                                            [](const Vec4& h) {
                                              return Vec3{h.x, h.y, h.z};
                                            }),
                             MapDerivatives(a, [](const Vec4& h) { return h.w; }));
}

void TransformPointDerivatives(const Frame& frame, Derivatives<Vec3>& points) {
  points.GetOrders().ForEach([&](int i, int j) { points(i, j) = frame.MapVector(points(i, j)); });
  points[0] += frame.origin;
}

Derivatives<double> CompositeDerivatives(const Derivatives<double>& outer, const Derivatives<double>& inner) {
  return ComposeWith(inner, [&](int k) { return outer[k]; });
}

Derivatives<Vec3> ComposeSurfaceCurveDerivatives(const Derivatives<Vec3>& surface,
                                                 const Derivatives<Vec2>& curve) {
  const int order = curve.Order();
  if (order == 1) {
    return Tabulate(curve.GetOrders(), [&](int i, int) {
      return i == 0 ? surface[0] : curve[1].u * surface(1, 0) + curve[1].v * surface(0, 1);
    });
  }
  const auto du = Tabulate(curve.GetOrders(), [&](int i, int) { return i == 0 ? 0 : curve[i].u; });
  const auto dv = Tabulate(curve.GetOrders(), [&](int i, int) { return i == 0 ? 0 : curve[i].v; });
  return SumSeries<Vec3>(dv, order, [&](int j, Derivatives<Vec3>& sum) {
    sum =
        sum + SumSeries<Vec3>(du, order - j, [&](int i, Derivatives<Vec3>& row) { row[0] += surface(i, j); });
  });
}

Derivatives<double> PowerDerivatives(const Derivatives<double>& base, double exponent) {
  return ComposeWith(base, [&](int k) {
    double derived = std::pow(base[0], exponent - k);
    for (int i = 0; i < k; ++i) derived *= exponent - i;
    return derived;
  });
}

Derivatives<double> CosDerivatives(const Derivatives<double>& angle) {
  return ComposeWith(angle, [turn = Turn(angle[0])](int k) { return turn.Cos(k); });
}

Derivatives<double> SinDerivatives(const Derivatives<double>& angle) {
  return ComposeWith(angle, [turn = Turn(angle[0])](int k) { return turn.Sin(k); });
}

Derivatives<Vec3> CylindricalDerivatives(const Derivatives<double>& radius, const Derivatives<double>& angle,
                                         const Derivatives<double>& height) {
  const auto x = ProductDerivatives(radius, CosDerivatives(angle));
  const auto y = ProductDerivatives(radius, SinDerivatives(angle));
  return Tabulate(radius.GetOrders(), [&](int i, int j) { return Vec3{x(i, j), y(i, j), height(i, j)}; });
}

Derivatives<double> LinearDerivatives(double value, double slope, int order) {
  Derivatives<double> line(order);
  line[0] = value;
  if (order > 0) line[1] = slope;
  return line;
}

Derivatives<double> CosineLawDerivatives(double a, double b, double c, double d, double t, int order) {
  const Turn turn(b * t - c);
  Derivatives<double> law(order);
  for (int k = 0; k <= order; ++k, a *= b) law[k] = a * turn.Cos(k);
  law[0] += d;
  return law;
}

Derivatives<double> AtanCosineLawDerivatives(double a, double b, double c, double d, double e, double t,
                                             int order) {
  const auto g = CosineLawDerivatives(b, c, -d, 0, t, order);
  Derivatives<double> law(order);
  law[0] = a * std::atan(g[0]) + e;
  if (order == 0) return law;
  auto denominator = ProductDerivatives(g, g);
  denominator[0] += 1;
  const auto slope = RationalDerivatives(Differentiate(g, 1, 0, Orders::Curve(order - 1)), denominator);
  for (int k = 1; k <= order; ++k) law[k] = a * slope[k - 1];
  return law;
}

}  // namespace norvlumo::numerics
