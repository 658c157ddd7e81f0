#include "norvlumo/entities/surfaces/bspline_surface.h"

#include <algorithm>
#include <numeric>

#include "norvlumo/entities/spline_shape.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/records/geometry_values.h"
#include "norvlumo/session/host_arrays.h"
#include "norvlumo/session/vectors.h"

using namespace norvlumo::releases;

namespace norvlumo {
namespace {

bool IsNet(const HostKnots& u, const HostKnots& v, int pointCount) {
  const auto areSound = [](const HostKnots& knots) {
    return knots.HasArrays() && knots.HaveSoundMultiplicities() && knots.LeaveRoomForSpline();
  };
  return areSound(u) && areSound(v) && u.ControlPointCount() * v.ControlPointCount() == pointCount;
}

// The whole of the surface is used, with its parameters as they are, and it is not extended.
void AppendSurfaceLimits(ByteBuffer& data, Release release, const HostKnots& u, const HostKnots& v) {
  for (const int span : {1, u.count - 1, 1, v.count - 1}) AppendShort(data, release, span);
  AppendReals(data, {0.0, u.End().value, 0.0, v.End().value, 1.0, 0.0, 1.0, 0.0});
  const bool isCompact = HasCompactIntegers(release);
  data.Hex(isCompact ? "010101" : "00000000");
  for (int i = 0; i < (isCompact ? 8 : 9); ++i) data.F64(0.0);
  if (isCompact) data.U16(1).U16(1);
  for (int direction = 0; direction < 2; ++direction) AppendSplineEnd(data, release);
}

// V5 doesn't look beyond its limits. The derivatives tell how far u and v go from end to end.
std::optional<KvWPlane> AxesInNet(const SplineNet& net, std::span<const double> u,
                                  std::span<const double> v) {
  const auto [point, alongU, alongV] =
      net.WithDerivatives({std::midpoint(u.front(), u.back()), std::clamp(0.0, v.front(), v.back())});
  return AxesOfSurface(point, Scaled(alongU, u.back() - u.front()), Scaled(alongV, v.back() - v.front()));
}

}  // namespace
}  // namespace norvlumo

int CBSplineSurface::Create(const norvlumo::HostKnots& u, const norvlumo::HostKnots& v, int pointCount,
                            const KvWVector* points, const double* weights) {
  if (const int refusal = norvlumo::CheckKnots({u, v})) return refusal;
  if (pointCount < 1) return codes::kNoControlPoints;
  const std::span givenWeights = norvlumo::HostItems(weights, pointCount);
  if (points == nullptr || !norvlumo::IsNet(u, v, pointCount) || norvlumo::AreAllZero(givenWeights))
    return codes::kNoNet;

  const auto count = static_cast<std::size_t>(pointCount);
  const auto rowSize = static_cast<std::size_t>(v.ControlPointCount());
  // A pole far from all faces harms none.
  if (!norvlumo::AreFinite(u.Values(), v.Values(), std::span(points, count), givenWeights)) return -1;
  if (!u.NeverFall() || !v.NeverFall()) return codes::kNoNet;
  const auto filledU = norvlumo::FilledKnots::Of(u), filledV = norvlumo::FilledKnots::Of(v);
  if (filledU || filledV) {
    norvlumo::PoleNet<KvWVector> net({points, count}, weights, rowSize);
    if (filledU) filledU->Refit(net, false);
    if (filledV) filledV->Refit(net);
    return Create(filledU ? filledU->Knots() : u, filledV ? filledV->Knots() : v, net.Count(),
                  net.points.data(), net.Weights());
  }

  const Release release = Part().release;
  norvlumo::ByteBuffer values;
  AppendKnots(values, release, u);
  AppendKnots(values, release, v);
  AppendShort(values, release, weights == nullptr ? 0 : 1);
  AppendVectors(values, std::span(points, count));
  for (std::size_t row = 0; weights != nullptr && row < count; row += rowSize) {
    if (release >= kR26) values.U8(0);  // the row is given in full
    AppendReals(values, std::span(weights + row, rowSize));
  }
  norvlumo::AppendSurfaceLimits(values, release, u, v);
  uKnots_.assign(u.Values().begin(), u.Values().end());
  vKnots_.assign(v.Values().begin(), v.Values().end());
  norvlumo::SplineNet net(u, v, points, weights);
  faceAxes_ = norvlumo::AxesInNet(net, uKnots_, vKnots_);
  return QueueBare(norvlumo::record_type::kBSplineSurface, std::move(values), std::move(net));
}

KvWLimit CBSplineSurface::SpanStart(int u, int v) const {
  const auto start = [](const std::vector<double>& knots, int span) {
    return knots[static_cast<std::size_t>(std::clamp(span, 1, static_cast<int>(knots.size())) - 1)];
  };
  return {start(uKnots_, u), start(vKnots_, v)};
}
