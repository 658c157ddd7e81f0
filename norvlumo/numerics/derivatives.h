// A function of one or two parameters, known at one point by its derivatives up to some order, and exact
// arithmetic on such functions:
//
//   const Derivatives<double> radius = ..., angle = ...;
//   const Derivatives<double> x = ProductDerivatives(radius, CosDerivatives(angle));
//
// A result has the orders of the first argument; the other arguments have at least these.
#pragma once

#include <algorithm>
#include <array>
#include <cassert>
#include <cstddef>
#include <memory>
#include <span>

#include "norvlumo/numerics/vector.h"

namespace norvlumo::numerics {

// The highest order in one parameter that the arithmetic takes.
inline constexpr int kMaxOrder = 39;

inline constexpr auto kBinomial = [] {
  std::array<std::array<double, kMaxOrder + 1>, kMaxOrder + 1> table{};
  for (std::size_t n = 0; n <= kMaxOrder; ++n) {
    table[n][0] = 1;
    for (std::size_t k = 1; k <= n; ++k) table[n][k] = table[n - 1][k - 1] + table[n - 1][k];
  }
  return table;
}();
inline double Binomial(int n, int k) {
  return kBinomial[static_cast<std::size_t>(n)][static_cast<std::size_t>(k)];
}

// Which derivatives are known: those taken i <= u times in u and j <= v times in v, with i + j <= total.
struct Orders {
  int u, v, total;

  static Orders Curve(int n) { return {n, 0, n}; }
  static Orders Triangle(int n) { return {n, n, n}; }
  static Orders Rectangle(int nu, int nv) { return {nu, nv, nu + nv}; }

  int LastOfRow(int j) const { return u < total - j ? u : total - j; }
  // Calls visit(i, j), with i running fastest.
  template <typename Visit>
  void ForEach(Visit visit) const {
    for (int j = 0; j <= v; ++j) {
      for (int i = 0, last = LastOfRow(j); i <= last; ++i) visit(i, j);
    }
  }
};

// All entries begin as zero. Orders up to (5, 5) need no heap.
template <typename T>
class Derivatives {
public:
  explicit Derivatives(const Orders& orders) : orders_(orders) {
    if (Size() > kInline) {
      heap_ = std::make_unique<T[]>(Size());
      entries_ = heap_.get();
    }
    entries_[0] = T{};
    std::fill(entries_ + 1, entries_ + Size(), T{});
  }
  explicit Derivatives(int order) : Derivatives(Orders::Curve(order)) {}
  Derivatives(const Derivatives& other) : Derivatives(other.orders_) { *this = other; }
  // Keeps its own orders.
  Derivatives& operator=(const Derivatives& other) {
    orders_.ForEach([&](int i, int j) { (*this)(i, j) = other(i, j); });
    return *this;
  }

  const Orders& GetOrders() const { return orders_; }
  int Order() const { return orders_.u; }

  T& operator()(int i, int j) { return entries_[Place(i, j)]; }
  const T& operator()(int i, int j) const { return entries_[Place(i, j)]; }
  // In the first parameter alone.
  T& operator[](int i) { return entries_[i]; }
  const T& operator[](int i) const { return entries_[i]; }

private:
  static constexpr std::size_t kInline = 36;

  std::size_t Size() const { return static_cast<std::size_t>((orders_.u + 1) * (orders_.v + 1)); }
  int Place(int i, int j) const {
    assert(j <= orders_.v && i <= orders_.LastOfRow(j));
    return j * (orders_.u + 1) + i;
  }

  Orders orders_;
  T inline_[kInline];
  T* entries_ = inline_;
  std::unique_ptr<T[]> heap_;
};

// The table whose entries are entry(i, j).
template <typename Entry>
auto Tabulate(const Orders& orders, Entry entry) {
  Derivatives<decltype(entry(0, 0))> table(orders);
  orders.ForEach([&](int i, int j) { table(i, j) = entry(i, j); });
  return table;
}

// The image under a linear map.
template <typename T, typename Map>
auto MapDerivatives(const Derivatives<T>& a, Map map) {
  return Tabulate(a.GetOrders(), [&](int i, int j) { return map(a(i, j)); });
}

template <typename T>
Derivatives<T> operator+(const Derivatives<T>& a, const Derivatives<T>& b) {
  return Tabulate(a.GetOrders(), [&](int i, int j) { return a(i, j) + b(i, j); });
}
template <typename T>
Derivatives<T> operator-(const Derivatives<T>& a, const Derivatives<T>& b) {
  return Tabulate(a.GetOrders(), [&](int i, int j) { return a(i, j) - b(i, j); });
}
template <typename T>
Derivatives<T> operator*(double s, const Derivatives<T>& a) {
  return MapDerivatives(a, [s](const T& entry) { return s * entry; });
}

// The function that is `a` derived di times in u and dj times in v.
template <typename T>
Derivatives<T> Differentiate(const Derivatives<T>& a, int di, int dj, const Orders& orders) {
  return Tabulate(orders, [&](int i, int j) { return a(i + di, j + dj); });
}

// Entry (k, l) of a product of any kind, by the rule of Leibniz.
template <typename A, typename B, typename Multiply>
auto ProductEntry(const Derivatives<A>& a, const Derivatives<B>& b, int k, int l, Multiply multiply) {
  decltype(multiply(a[0], b[0])) sum{};
  for (int j = 0; j <= l; ++j) {
    for (int i = 0; i <= k; ++i) {
      sum = sum + Binomial(k, i) * Binomial(l, j) * multiply(a(i, j), b(k - i, l - j));
    }
  }
  return sum;
}

template <typename T>
Derivatives<T> ProductDerivatives(const Derivatives<double>& s, const Derivatives<T>& a) {
  return Tabulate(s.GetOrders(), [&](int k, int l) {
    return ProductEntry(s, a, k, l, [](double factor, const T& entry) { return factor * entry; });
  });
}

// a / w. Not finite where w is 0.
template <typename T>
Derivatives<T> RationalDerivatives(const Derivatives<T>& a, const Derivatives<double>& w) {
  Derivatives<T> quotient(a.GetOrders());
  a.GetOrders().ForEach([&](int k, int l) {
    // The entry that is sought is still zero, so the product holds all other terms.
    const T known = ProductEntry(w, quotient, k, l, [](double factor, const T& q) { return factor * q; });
    quotient(k, l) = (a(k, l) - known) / w[0];
  });
  return quotient;
}

Derivatives<Vec3> CrossProductDerivatives(const Derivatives<Vec3>& a, const Derivatives<Vec3>& b);
Derivatives<double> DotProductDerivatives(const Derivatives<Vec3>& a, const Derivatives<Vec3>& b);
// a / |a|. The square of the length is raised to 1e-100, so that a zero function stays zero.
Derivatives<Vec3> UnitVectorDerivatives(const Derivatives<Vec3>& a);
// The point of a rational curve or surface.
Derivatives<Vec3> HomogeneousToCartesian(const Derivatives<Vec4>& a);
void TransformPointDerivatives(const Frame& frame, Derivatives<Vec3>& points);

// outer(inner), in the orders of `inner`. `outer` is taken at the value of `inner`, up to its total order.
Derivatives<double> CompositeDerivatives(const Derivatives<double>& outer, const Derivatives<double>& inner);
// surface(u(t), v(t)), in the order n of `curve`. The surface is known up to the total order n.
Derivatives<Vec3> ComposeSurfaceCurveDerivatives(const Derivatives<Vec3>& surface,
                                                 const Derivatives<Vec2>& curve);

// Cosine and sine of one angle, with their derivatives of any order.
class Turn {
public:
  explicit Turn(double angle) : Turn(std::cos(angle), std::sin(angle)) {}
  double Cos(int order = 0) const { return cycle_[order & 3]; }
  double Sin(int order = 0) const { return cycle_[(order + 3) & 3]; }
  // The point cos x + sin y of an ellipse about the origin.
  template <typename T>
  T Along(const T& x, const T& y, int order = 0) const {
    return Cos(order) * x + Sin(order) * y;
  }

private:
  Turn(double c, double s) : cycle_{c, -s, -c, s} {}

  double cycle_[4];
};

// center + cos t first + sin t second
template <typename T>
struct Ellipse {
  T center, first, second;

  void Eval(double t, Derivatives<T>& out) const {
    const Turn turn(t);
    out[0] = center + turn.Along(first, second);
    for (int k = 1; k <= out.Order(); ++k) out[k] = turn.Along(first, second, k);
  }
};

// Of a positive base.
Derivatives<double> PowerDerivatives(const Derivatives<double>& base, double exponent);

Derivatives<double> CosDerivatives(const Derivatives<double>& angle);
Derivatives<double> SinDerivatives(const Derivatives<double>& angle);
// (radius cos angle, radius sin angle, height)
Derivatives<Vec3> CylindricalDerivatives(const Derivatives<double>& radius, const Derivatives<double>& angle,
                                         const Derivatives<double>& height);
// A linear function of one parameter.
Derivatives<double> LinearDerivatives(double value, double slope, int order);
// a cos(b t - c) + d
Derivatives<double> CosineLawDerivatives(double a, double b, double c, double d, double t, int order);
// a atan(b cos(c t + d)) + e
Derivatives<double> AtanCosineLawDerivatives(double a, double b, double c, double d, double e, double t,
                                             int order);

// Writes the polynomial with these coefficients of ascending powers into the first row of `out`.
template <typename T>
void EvalPolynomialDerivatives(std::span<const T> coefficients, double t, Derivatives<T>& out) {
  const int order = out.Order();
  T value{};
  for (int i = 1; i <= order; ++i) out[i] = T{};
  for (std::size_t k = coefficients.size(); k-- > 0;) {
    for (int i = order; i > 0; --i)
      out[i] = t * out[i] + static_cast<double>(i) * (i > 1 ? out[i - 1] : value);
    value = t * value + coefficients[k];
  }
  out[0] = value;
}

}  // namespace norvlumo::numerics
