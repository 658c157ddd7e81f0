#include "norvlumo/reader/drawing/geometry/spline_interpolation.h"

#include <algorithm>
#include <cmath>

#include "norvlumo/numerics/bspline.h"
#include "norvlumo/numerics/linear_solver.h"

namespace norvlumo::drawing {
namespace {

// The derivative of that order has this value at the parameter.
struct Condition {
  double parameter;
  int order;
  std::array<double, 2> value;
};

std::vector<double> ComputeSplineKnots(std::span<const Condition> conditions, std::size_t degree) {
  std::vector<double> knots(degree + 1, conditions.front().parameter);
  knots.reserve(conditions.size() + degree + 1);
  for (std::size_t j = 1; j + degree < conditions.size(); ++j) {
    // By differences, so that the average of equal parameters is exact.
    const double first = conditions[j].parameter;
    knots.push_back(first +
                    ((conditions[j + 1].parameter - first) + (conditions[j + 2].parameter - first)) / 3);
  }
  knots.insert(knots.end(), degree + 1, conditions.back().parameter);
  return knots;
}

// The basis functions at ascending parameters, so that no interval is searched for.
class BasisWalk {
public:
  explicit BasisWalk(const InterpolatedSpline& spline)
      : basis_{spline.knots, spline.degree + 1}, interval_(spline.degree) {}

  const numerics::BasisDerivatives& At(double parameter, int order) {
    while (interval_ + 1 < basis_.PoleCount() &&
           basis_.knots[static_cast<std::size_t>(interval_) + 1] <= parameter)
      ++interval_;
    numerics::BSplineBasisDerivatives(basis_, interval_, parameter, order, values_);
    return values_;
  }

private:
  numerics::BSplineBasis basis_;
  int interval_;
  numerics::BasisDerivatives values_;
};

// The band is factored; the values are the right-hand sides, two to a row, and become the solution.
bool SolveBandSystem(const numerics::Matrix& band, std::vector<double>& values) {
  const std::size_t half = band.Columns() / 2;
  const std::size_t rows = band.Rows();
  for (std::size_t axis = 0; axis < 2; ++axis) {
    const auto x = [&](std::size_t row) -> double& { return values[2 * row + axis]; };
    for (std::size_t i = 0; i < rows; ++i)
      for (std::size_t j = i - std::min(i, half); j < i; ++j) x(i) -= band(i, j + half - i) * x(j);
    for (std::size_t i = rows; i-- > 0;) {
      for (std::size_t j = i + 1; j < std::min(rows, i + half + 1); ++j) x(i) -= band(i, j + half - i) * x(j);
      if (band(i, half) == 0) return false;
      x(i) /= band(i, half);
    }
  }
  return std::ranges::all_of(values, [](double value) { return std::isfinite(value); });
}

std::optional<InterpolatedSpline> MeetConditions(std::span<const Condition> conditions) {
  const std::size_t degree = std::min<std::size_t>(3, conditions.size() - 1);
  InterpolatedSpline spline{static_cast<int>(degree), ComputeSplineKnots(conditions, degree), {}};
  numerics::Matrix band(conditions.size(), 2 * degree + 1);
  spline.poles.reserve(2 * conditions.size());
  BasisWalk walk(spline);
  for (std::size_t row = 0; row < conditions.size(); ++row) {
    const auto& [parameter, order, value] = conditions[row];
    const numerics::BasisDerivatives& basis = walk.At(parameter, order);
    const auto first = static_cast<std::size_t>(basis.firstPole);
    if (basis.lastRow < order || first > row || first + degree < row) return std::nullopt;
    for (std::size_t i = 0; i <= degree; ++i) band(row, first + i + degree - row) = basis.rows[order][i];
    spline.poles.insert(spline.poles.end(), value.begin(), value.end());
  }
  if (!numerics::FactorLU(band, band.Columns()) || !SolveBandSystem(band, spline.poles)) return std::nullopt;
  return spline;
}

double SpeedAt(const InterpolatedSpline& spline, const numerics::BasisDerivatives& basis) {
  double x = 0, y = 0;
  for (int i = 0; i <= spline.degree; ++i) {
    const auto pole = 2 * static_cast<std::size_t>(basis.firstPole + i);
    x += basis.rows[1][i] * spline.poles[pole];
    y += basis.rows[1][i] * spline.poles[pole + 1];
  }
  return std::hypot(x, y);
}

}  // namespace

std::optional<InterpolatedSpline> InterpolateSpline(std::span<const SplinePoint> points) {
  if (points.size() < 2) return std::nullopt;
  std::vector<Condition> positions{{0, 0, points.front().position}};
  positions.reserve(points.size());
  for (const SplinePoint& point : points.subspan(1)) {
    const Condition last = positions.back();
    const double parameter =
        last.parameter + std::hypot(point.position[0] - last.value[0], point.position[1] - last.value[1]);
    if (!std::isfinite(parameter) || parameter <= last.parameter) return std::nullopt;
    positions.push_back({parameter, 0, point.position});
  }
  // The curve through the positions alone gives the tangents their lengths.
  auto plain = MeetConditions(positions);
  if (!plain) return std::nullopt;

  std::vector<Condition> conditions;
  conditions.reserve(3 * points.size());
  BasisWalk walk(*plain);
  for (std::size_t k = 0; k < points.size(); ++k) {
    conditions.push_back(positions[k]);
    if (!points[k].tangent) continue;
    const double parameter = positions[k].parameter;
    const double speed = SpeedAt(*plain, walk.At(parameter, 1));
    const auto [x, y] = *points[k].tangent;
    conditions.push_back({parameter, 1, {speed * x, speed * y}});
    if (points[k].curvature) {
      const double bend = speed * speed * *points[k].curvature;
      conditions.push_back({parameter, 2, {-bend * y, bend * x}});
    }
    // The end mirrors the start, which keeps the diagonal from being zero.
    if (k + 1 == points.size())
      std::reverse(conditions.end() - (points[k].curvature ? 3 : 2), conditions.end());
  }
  if (conditions.size() == positions.size()) return plain;
  return MeetConditions(conditions);
}

}  // namespace norvlumo::drawing
