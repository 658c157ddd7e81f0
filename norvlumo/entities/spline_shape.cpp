#include "norvlumo/entities/spline_shape.h"

#include <algorithm>
#include <limits>
#include <memory>

#include "norvlumo/numerics/bspline.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {

struct SplineArrays {
  std::vector<double> u, v, poles, weights;
};

namespace {

constexpr double kNowhere = std::numeric_limits<double>::quiet_NaN();

// Each knot as often as it counts.
std::vector<double> Repeated(const HostKnots& knots) {
  std::vector<double> all;
  for (int i = 0; i < knots.count; ++i)
    all.insert(all.end(), static_cast<std::size_t>(knots.multiplicities[i]), knots.values[i]);
  return all;
}

// The polar form of the piece after a knot, at as many parameters as the degree: the shares of its poles.
std::vector<double> SharesOfPoles(std::span<const double> knots, std::size_t piece,
                                  std::span<const double> parameters) {
  const std::size_t degree = parameters.size();
  std::vector<double> shares{1};
  for (std::size_t step = degree; step > 0; --step) {
    // A point of this step lies between two of the step before.
    std::vector<double> before(shares.size() + 1);
    for (std::size_t i = 0; i < shares.size(); ++i) {
      const std::size_t low = piece + 1 + i - shares.size();
      const double start = knots[low], way = knots[low + degree + 1 - step] - start;
      const double share = (parameters[step - 1] - start) / way;
      before[i] += (1 - share) * shares[i];
      before[i + 1] += share * shares[i];
    }
    shares = std::move(before);
  }
  return shares;
}

void AddScaled(KvWVector& sum, double factor, const KvWVector& point) {
  sum = Sum(sum, Scaled(point, factor));
}
void AddScaled(KvWLimit& sum, double factor, const KvWLimit& point) {
  sum = {sum.first + factor * point.first, sum.second + factor * point.second};
}

std::vector<double> Flattened(std::span<const KvWVector> points) {
  std::vector<double> values;
  values.reserve(3 * points.size());
  for (const auto& [x, y, z] : points) values.insert(values.end(), {x, y, z});
  return values;
}
std::vector<double> Flattened(std::span<const KvWLimit> points) {
  std::vector<double> values;
  values.reserve(2 * points.size());
  for (const auto& [u, v] : points) values.insert(values.end(), {u, v});
  return values;
}

template <typename Point>
std::shared_ptr<const SplineArrays> ArraysOf(std::vector<double> u, std::vector<double> v,
                                             std::span<const Point> points, const double* weights) {
  auto arrays =
      std::make_shared<SplineArrays>(SplineArrays{std::move(u), std::move(v), Flattened(points), {}});
  if (weights != nullptr) arrays->weights.assign(weights, weights + points.size());
  return arrays;
}

}  // namespace

std::optional<FilledKnots> FilledKnots::Of(const HostKnots& knots) {
  const int full = knots.degree + 1;
  if (knots.multiplicities[0] == full && knots.multiplicities[knots.count - 1] == full) return std::nullopt;
  const std::vector<double> old = Repeated(knots);
  const auto degree = static_cast<std::size_t>(knots.degree);
  const double start = old[degree], end = old[old.size() - 1 - degree];
  FilledKnots filled;
  filled.degree_ = knots.degree;
  for (int i = 0; i < knots.count; ++i) {
    if (knots.values[i] < start || knots.values[i] > end) continue;
    filled.values_.push_back(knots.values[i]);
    filled.multiplicities_.push_back(knots.multiplicities[i]);
  }
  filled.multiplicities_.front() = filled.multiplicities_.back() = full;

  const std::vector<double> all = Repeated(filled.Knots());
  for (std::size_t pole = 0; pole + degree + 1 < all.size(); ++pole) {
    std::size_t piece = pole;
    while (all[piece] == all[piece + 1]) ++piece;
    const auto after = std::upper_bound(old.begin(), old.end(), all[piece]);
    const auto before = static_cast<std::size_t>(after - old.begin()) - 1;
    filled.poles_.push_back(
        {before - degree, SharesOfPoles(old, before, std::span(all).subspan(pole + 1, degree))});
  }
  return filled;
}

template <typename Point>
void FilledKnots::Combine(PoleNet<Point>& net, bool ofRows) const {
  const std::size_t columns = net.rowSize, rows = net.points.size() / columns;
  const std::size_t lines = ofRows ? rows : columns, step = ofRows ? 1 : columns,
                    across = ofRows ? columns : 1;
  const std::size_t newAcross = ofRows ? poles_.size() : 1;
  std::vector<Point> points(lines * poles_.size());
  std::vector<double> weights(net.weights.empty() ? 0 : points.size());
  for (std::size_t line = 0; line < lines; ++line) {
    for (std::size_t i = 0; i < poles_.size(); ++i) {
      const auto& [first, shares] = poles_[i];
      Point point{};
      double weight = 0;
      for (std::size_t k = 0; k < shares.size(); ++k) {
        const std::size_t old = line * across + (first + k) * step;
        const double share = shares[k] * (net.weights.empty() ? 1 : net.weights[old]);
        AddScaled(point, share, net.points[old]);
        weight += share;
      }
      const std::size_t made = line * newAcross + i * step;
      if (weights.empty()) {
        points[made] = point;
      } else {
        AddScaled(points[made], 1 / weight, point);
        weights[made] = weight;
      }
    }
  }
  net.points = std::move(points);
  net.weights = std::move(weights);
  if (ofRows) net.rowSize = poles_.size();
}

void FilledKnots::Refit(PoleNet<KvWVector>& net, bool ofRows) const { Combine(net, ofRows); }
void FilledKnots::Refit(PoleNet<KvWLimit>& net) const { Combine(net, true); }

std::function<KvWLimit(double)> SplineInPlane(const HostKnots& knots, const KvWLimit* points,
                                              const double* weights) {
  const std::span poles(points, static_cast<std::size_t>(knots.ControlPointCount()));
  return [order = knots.degree + 1, arrays = ArraysOf(Repeated(knots), {}, poles, weights)](double t) {
    numerics::Derivatives<numerics::Vec2> point(0);
    const bool isThere = EvalBSplineCurve({{arrays->u, order}, arrays->poles, arrays->weights, 2}, t,
                                          numerics::Side::kAny, point);
    return isThere ? KvWLimit{point[0].u, point[0].v} : KvWLimit{kNowhere, kNowhere};
  };
}

std::function<KvWVector(double)> SplineInSpace(const HostKnots& knots, const KvWVector* points,
                                               const double* weights) {
  const std::span poles(points, static_cast<std::size_t>(knots.ControlPointCount()));
  return [order = knots.degree + 1, arrays = ArraysOf(Repeated(knots), {}, poles, weights)](double t) {
    numerics::Derivatives<numerics::Vec3> point(0);
    const bool isThere = EvalBSplineCurve({{arrays->u, order}, arrays->poles, arrays->weights, 3}, t,
                                          numerics::Side::kAny, point);
    return isThere ? KvWVector{point[0].x, point[0].y, point[0].z} : KvWVector{kNowhere, kNowhere, kNowhere};
  };
}

SplineNet::SplineNet(const HostKnots& u, const HostKnots& v, const KvWVector* points, const double* weights)
    : uOrder_(u.degree + 1),
      vOrder_(v.degree + 1),
      arrays_(
          ArraysOf(Repeated(u), Repeated(v),
                   std::span(points, static_cast<std::size_t>(u.ControlPointCount() * v.ControlPointCount())),
                   weights)) {}

std::array<KvWVector, 3> SplineNet::Eval(const KvWLimit& at, int order) const {
  numerics::Derivatives<numerics::Vec3> point(numerics::Orders::Triangle(order));
  const bool isThere =
      EvalBSplineSurface({{arrays_->u, uOrder_}, {arrays_->v, vOrder_}, arrays_->poles, arrays_->weights},
                         {at.first, at.second}, numerics::Side::kAny, numerics::Side::kAny, point);
  if (!isThere) return {{{kNowhere, kNowhere, kNowhere}}};
  const auto given = [](const numerics::Vec3& a) { return KvWVector{a.x, a.y, a.z}; };
  if (order == 0) return {given(point[0])};
  return {given(point[0]), given(point(1, 0)), given(point(0, 1))};
}

}  // namespace norvlumo
