#include "norvlumo/numerics/fitting.h"

#include <algorithm>

#include "norvlumo/numerics/linear_solver.h"
#include "norvlumo/numerics/offset.h"

namespace norvlumo::numerics {
namespace {

bool AreCollinearWithin(std::span<const Vec3> points, double tolerance) {
  if (points.empty()) return false;
  const Vec3 toLast = points.back() - points[0];
  const Vec3 toMiddle = points[points.size() / 2] - points[0];
  const Vec3 chord = SumOfMagnitudes(toMiddle) > SumOfMagnitudes(toLast) ? toMiddle : toLast;
  if (Length(chord) < 1e-16) return false;
  return std::ranges::all_of(points, [&, direction = chord / Length(chord)](const Vec3& point) {
    return SumOfMagnitudes(CrossProduct(point - points[0], direction)) <= tolerance;
  });
}

double SampleParameter(std::size_t index, std::size_t count) {
  return count < 2 ? 0 : static_cast<double>(index) / static_cast<double>(count - 1);
}

// A row for each sample, a column for each coefficient.
Matrix PowersAtSamples(std::size_t countU, std::size_t countV) {
  Matrix powers(countU * countV, countU * countV);
  for (std::size_t row = 0; row < powers.Rows(); ++row) {
    for (std::size_t column = 0; column < powers.Columns(); ++column) {
      powers(row, column) = std::pow(SampleParameter(row / countV, countU), column % countU) *
                            std::pow(SampleParameter(row % countV, countV), column / countU);
    }
  }
  return powers;
}

Vec3 OffsetSample(const PowerPatch& patch, const Vec2& at, double distance) {
  const auto partials = [&](const Vec2& where) {
    Derivatives<Vec3> out(Orders::Triangle(1));
    patch.Eval(where, out);
    return out;
  };
  const auto here = partials(at);
  Vec3 su = here(1, 0), sv = here(0, 1);
  // A partial that vanishes is taken a little further inside.
  for (const double step : kProbeSteps) {
    if (IsNullVector(su)) su = partials({at.u, at.v > 0.5 ? at.v - step : at.v + step})(1, 0);
    if (IsNullVector(sv)) sv = partials({at.u > 0.5 ? at.u - step : at.u + step, at.v})(0, 1);
  }
  return here[0] + distance * NormalizeVector(CrossProduct(su, sv));
}

}  // namespace

bool ArePointsCollinear(std::span<const Vec3> points) { return AreCollinearWithin(points, 1e-4); }

bool ArePointsCollinear(std::span<const Vec2> points) {
  std::vector<Vec3> inSpace;
  for (const Vec2& point : points) inSpace.push_back({point.u, point.v, 0});
  return AreCollinearWithin(inSpace, 1e-8);
}

std::optional<PowerPatch> FitPowerSurfaceToGrid(int countU, int countV, std::span<const Vec3> points) {
  if (countU < 1 || countV < 1) return std::nullopt;
  Matrix samples(points.size(), 3);
  for (std::size_t i = 0; i < points.size(); ++i) Store(points[i], &samples(i, 0));
  auto solution =
      GaussJordanSolve(PowersAtSamples(static_cast<std::size_t>(countU), static_cast<std::size_t>(countV)),
                       std::move(samples));
  if (!solution) return std::nullopt;
  PowerPatch patch{countU, countV, {}};
  for (std::size_t i = 0; i < points.size(); ++i) {
    const Vec3 c = ToVec3(&(*solution)(i, 0));
    patch.coefficients.push_back({c.x, c.y, c.z, i == 0 ? 1.0 : 0.0});
  }
  return patch;
}

std::optional<std::vector<Polynomial>> FitQuinticToSamples(std::span<const double> samples) {
  constexpr std::size_t kCount = 6;
  if (samples.size() % kCount != 0) return std::nullopt;
  const std::size_t components = samples.size() / kCount;
  Matrix values(kCount, components);
  for (std::size_t i = 0; i < samples.size(); ++i) values(i / components, i % components) = samples[i];
  const auto solution = GaussJordanSolve(PowersAtSamples(kCount, 1), std::move(values));
  if (!solution) return std::nullopt;
  std::vector<Polynomial> quintics(components);
  for (std::size_t component = 0; component < components; ++component) {
    for (std::size_t k = 0; k < kCount; ++k) quintics[component].push_back((*solution)(k, component));
  }
  return quintics;
}

std::optional<PowerPatch> OffsetPowerSurface(const PowerPatch& patch, double distance) {
  const auto countU = static_cast<std::size_t>(patch.countU);
  const auto countV = static_cast<std::size_t>(patch.countV);
  std::vector<Vec3> samples;
  for (std::size_t a = 0; a < countU; ++a) {
    for (std::size_t b = 0; b < countV; ++b) {
      samples.push_back(
          OffsetSample(patch, {SampleParameter(a, countU), SampleParameter(b, countV)}, distance));
    }
  }
  return FitPowerSurfaceToGrid(patch.countU, patch.countV, samples);
}

}  // namespace norvlumo::numerics
