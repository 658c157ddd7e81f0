/*
 * Turns lines, arcs, cubic splines and B-splines in a surface's parameter plane into the bytes of
 * a record and, beside them, a function that gives their points. A Create checks the host's input
 * first, then writes the values in the layout of the part's release and hands both to QueueOn,
 * which stores them and queues the entity. The bytes go out later, in AppendRecords, behind the id
 * of the surface. Bytes and function are built separately from the same input, so a change to one
 * needs its counterpart in the other.
 */
#include "norvlumo/entities/topology/pcurves.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "norvlumo/entities/spline_shape.h"
#include "norvlumo/entities/surfaces/surface.h"
#include "norvlumo/entities/topology/brep_entity.h"
#include "norvlumo/entities/topology/edge_curve.h"
#include "norvlumo/format/edge_curve_forms.h"
#include "norvlumo/numerics/hermite.h"
#include "norvlumo/numerics/knot_search.h"
#include "norvlumo/numerics/vector.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/records/geometry_values.h"
#include "norvlumo/session/host_arrays.h"

namespace norvlumo {
namespace {

constexpr int kLeastKnots = 2;

KvWLimit Along(const KvWLimit& from, double way, const KvWLimit& direction) {
  return {from.first + way * direction.first, from.second + way * direction.second};
}

// Through a point at each knot, with its tangent there.
class CubicPath {
public:
  // Copies the host's columns, so that the path can outlive the call that made it.
  CubicPath(std::span<const double> knots, const std::array<const double*, 4>& columns)
      : knots_(knots.begin(), knots.end()) {
    for (std::size_t i = 0; i < knots.size(); ++i)
      ends_.push_back({{columns[0][i], columns[1][i]}, {columns[2][i], columns[3][i]}, {}});
  }

  KvWLimit operator()(double t) const {
    // Spans count from 1: with knots 0, 2 and 5, span 2 runs from ends_[1] to ends_[2] and is 3
    // long.
    const auto [number, local] = numerics::LocateBreakpointSpan(knots_, t);
    const auto span = static_cast<std::size_t>(number);
    const auto cubic =
        numerics::HermiteCubicCoefficients(knots_[span] - knots_[span - 1], ends_[span - 1], ends_[span]);
    const numerics::Vec2 point = cubic[0] + local * (cubic[1] + local * (cubic[2] + local * cubic[3]));
    return {point.u, point.v};
  }

private:
  std::vector<double> knots_;
  std::vector<numerics::HermiteEnd<numerics::Vec2>> ends_;
};

// From V5R23 on a B-spline begins with the stretch that is used, without what is usual there.
void AppendNurbsHead(ByteBuffer& data, Release release, bool isRational, const CurveParameter& start,
                     const CurveParameter& end) {
  // A set bit stands for a value that is then not written, so flags and fields have to agree. From
  // span 1 at 0 to span 3 at 4, only the short 3 and the real 4 follow. Both spans must be set, as
  // they are read wherever they are not 1.
  data.U8((isRational ? kRationalNurbs : 0) | (start.span == 1 ? kNurbsFromFirstSpan : 0) |
          (end.span == 1 ? kNurbsToFirstSpan : 0) | (start.value == 0 ? kNurbsFromZero : 0) | kUnscaledNurbs);
  if (start.span != 1) AppendShort(data, release, *start.span);
  if (end.span != 1) AppendShort(data, release, *end.span);
  if (start.value != 0) data.F64(start.value);
  data.F64(end.value);
}

}  // namespace

PointOnCurve PcurveEntity::PointAt(double parameter) const {
  const CurveParameter on =
      knots_.empty() ? CurveParameter{parameter} : GetSegmentAndParam(knots_, parameter);
  // Compares exactly, span included: a parameter just beside an end counts as none. If both ends
  // are the same, the start wins. Without ends_ the answer is kNone.
  const auto isAt = [&](std::size_t end) {
    return ends_ && on.value == (*ends_)[end].value && on.span == (*ends_)[end].span;
  };
  return {geometryId_, on, isAt(0) ? CurveEnd::kStart : isAt(1) ? CurveEnd::kEnd : CurveEnd::kNone};
}

KvWLimit PcurveEntity::Ends() const {
  // Without ends_, as for B-splines, both values are 0, which does not mean a curve at 0.
  return ends_ ? KvWLimit{ends_->front().value, ends_->back().value} : KvWLimit{};
}

bool PcurveEntity::IsEvenLine() const {
  return type_ == EntityType::kEdgeLine && Part().GetEntity(surface_)->Type() != EntityType::kBSplineSurface;
}

// Takes the bytes and the shape as they are, though both were made with the old surface's limits
// or patches; hence the need for one of the same kind. The copy starts without an edge curve.
int PcurveEntity::CopyOnto(int surface) const {
  ByteBuffer values;
  values.Raw(values_);
  const auto copy = std::make_shared<PcurveEntity>(Part(), type_);
  copy->ends_ = ends_;
  return copy->QueueOn(surface, recordType_, std::move(values), shape_, knots_);
}

CurveInSpace PcurveEntity::InSpace() const {
  return {shape_, Find<SurfaceEntity>(Part(), surface_)->InSpace()};
}

void PcurveEntity::NoteNeed() const {
  if (edgeCurve != 0) Find<CEdgeCurve>(Part(), edgeCurve)->NoteNeed();
}

bool PcurveEntity::IsSurface(int id) const { return Find<SurfaceEntity>(Part(), id) != nullptr; }

int PcurveEntity::QueueOn(int surface, record_type::Code type, ByteBuffer values, PcurveShape shape,
                          std::span<const double> knots) {
  surface_ = surface;
  recordType_ = type;
  values_ = values.Take();
  knots_.assign(knots.begin(), knots.end());
  shape_ = std::move(shape);
  return Queue();
}

void PcurveEntity::AppendRecords(GeometryRecords& records) const {
  // One that no edge curve has taken is still written; only a dropped edge curve keeps its pcurve
  // out.
  const auto* curve = Find<CEdgeCurve>(Part(), edgeCurve);
  if (curve != nullptr && curve->IsDropped()) return;
  records.Begin(recordType_, geometryId_, {static_cast<std::uint32_t>(surface_)}).Raw(values_);
}

}  // namespace norvlumo

using norvlumo::AreFinite;
using norvlumo::ByteBuffer;
using norvlumo::Find;
using norvlumo::HostItems;
using namespace norvlumo::releases;

int CEdgeLine::Create(int surface, const norvlumo::PlaneLine& line) {
  if (!IsSurface(surface)) return codes::kNotASurface;
  if (!AreFinite(line.origin, line.direction, line.limits, line.scale)) return -1;
  constexpr std::size_t kLongest = 64;
  ByteBuffer values;
  values.Reserve(kLongest);
  AppendPlaneLine(values, Part().release, line, Find<norvlumo::SurfaceEntity>(Part(), surface)->Limits());
  // The limits stay as the host gave them, since the scale is applied only in the shape: from (1,
  // 2) along (0, 1) with scale 2, parameter 3 gives (1, 8).
  ends_ = {{{line.limits.first}, {line.limits.second}}};
  return QueueOn(surface, norvlumo::record_type::kEdgeLine, std::move(values),
                 [line](double t) { return norvlumo::Along(line.origin, t * line.scale, line.direction); });
}

// Clamps before the cast, which is undefined for reals out of range: 3e9 becomes 2147483647.
// Fractions are cut off, so 2.9 gives 2.
std::int32_t CEdgeArc::PatchNumber(double number) {
  return std::isnan(number) ? 0 : static_cast<std::int32_t>(std::clamp<double>(number, INT32_MIN, INT32_MAX));
}

int CEdgeArc::Create(int surface, const KvWLimit& center, const KvWLimit& patches, double radius,
                     const KvWLimit& angles, double scale) {
  if (!IsSurface(surface)) return codes::kNotASurface;
  // Negated so that NaN is refused here too. The second bound is on the arc's length, whichever
  // way it runs: radius 2 over 0.03 radians gives 0.06 and passes, radius 0.05 over 1 radian does
  // not.
  if (!(radius >= 0.001 && std::abs(angles.second - angles.first) * radius >= 0.058))
    return codes::kArcTooSmall;
  if (!AreFinite(center, patches, radius, angles, scale)) return -1;

  const Release release = Part().release;
  // Parameters of an arc are lengths along it, not angles: radius 2 from 0 to 1.5 radians runs
  // from 0 to 3.
  const double start = angles.first * radius, end = angles.second * radius;
  ByteBuffer values;
  AppendPairs(values, {center});
  if (release < kR21 || Part().GetEntity(surface)->Type() != norvlumo::EntityType::kPlanarSurface) {
    for (const double patch : {patches.first, patches.second}) {
      AppendLong(values, release, PatchNumber(patch));
    }
  }
  AppendReals(values, {radius, start, end});
  const bool isUnscaled = release >= kR21 && scale == 1;
  if (release >= kR21) values.U8(isUnscaled);
  if (!isUnscaled) values.F64(scale);
  // Half a circumference before the middle of the arc, where a full turn centred on it would
  // start. For radius 2 from 0 to 3 that is 1.5 - 6.283 = -4.783.
  if (release >= kR11) values.F64((start + end - 2 * std::numbers::pi * radius) * 0.5);
  // The record keeps the center as given, relative to its patch; the shape needs it in the
  // parameters of the whole surface, so the start of the patch is added.
  const KvWLimit span = Find<norvlumo::SurfaceEntity>(Part(), surface)
                            ->SpanStart(PatchNumber(patches.first), PatchNumber(patches.second));
  const KvWLimit middle{span.first + center.first, span.second + center.second};
  ends_ = {{{start}, {end}}};
  return QueueOn(surface, norvlumo::record_type::kEdgeArc, std::move(values), [=](double t) {
    const double angle = t / radius * scale;
    return norvlumo::Along(middle, radius, {std::cos(angle), std::sin(angle)});
  });
}

int CEdgeSpline::Create(int surface, const norvlumo::HostKnots& knots, int pointCount,
                        const std::array<const double*, 4>& columns) {
  if (const int refusal = norvlumo::CheckKnots({knots}, norvlumo::kLeastKnots)) return refusal;
  // The columns are read up to pointCount and indexed by knot, so there must be exactly one point
  // for each entry of the knots.
  if (!knots.HasArrays() || std::ranges::count(columns, nullptr) > 0 || pointCount != knots.count ||
      !knots.HaveSoundMultiplicities())
    return codes::kBadSplinePoints;
  if (!IsSurface(surface)) return codes::kNotASurface;
  const auto isFinite = [&](const double* column) { return AreFinite(HostItems(column, pointCount)); };
  if (!AreFinite(knots.Values()) || !std::ranges::all_of(columns, isFinite)) return -1;
  if (!knots.NeverFall()) return codes::kBadSplinePoints;

  const Release release = Part().release;
  ByteBuffer values;
  AppendKnots(values, release, knots);
  if (norvlumo::HasCompactIntegers(release)) {
    AppendShort(values, release, pointCount);
    values.U8(1);
  } else {
    values.I32(pointCount);
  }
  for (const double* column : columns) AppendReals(values, std::span(column, knots.Values().size()));
  AppendShort(values, release, 0);  // no second derivatives
  AppendReals(values, {knots.Values().front(), knots.Values().back()});
  AppendSplineEnd(values, release);
  if (release >= kR29) values.U8(0);
  // Ends are kept with their spans, as PointAt compares these too.
  ends_ = {{norvlumo::GetLimitSegmentAndParam(knots.Values(), false),
            norvlumo::GetLimitSegmentAndParam(knots.Values(), true)}};
  return QueueOn(surface, norvlumo::record_type::kEdgePolynomialCurve, std::move(values),
                 norvlumo::CubicPath(knots.Values(), columns), knots.Values());
}

int CEdgeNURBS::Create(int surface, const norvlumo::HostKnots& knots, int pointCount, const KvWLimit* points,
                       const double* weights, const KvWLimit& limits) {
  if (const int refusal = norvlumo::CheckKnots({knots}, norvlumo::kLeastKnots)) return refusal;
  if (!knots.HasArrays() || points == nullptr) return codes::kBadControlData;
  if (!IsSurface(surface)) return codes::kNotASurface;
  // Weights may be null for a curve that is not rational, but not all zero.
  if (knots.ControlPointCount() != pointCount || !knots.HaveSoundMultiplicities() ||
      !knots.LeaveRoomForSpline() || norvlumo::AreAllZero(HostItems(weights, pointCount)))
    return codes::kBadControlData;
  const auto count = static_cast<std::size_t>(pointCount);
  if (!AreFinite(knots.Values(), std::span(points, count), HostItems(weights, pointCount), limits)) return -1;
  if (!knots.NeverFall()) return codes::kBadControlData;
  // Starts over with the filled knots and the poles refitted to them. This ends only if filled
  // knots need no further filling. The new poles die on return, so the shape must not point into
  // them.
  if (const auto filled = norvlumo::FilledKnots::Of(knots)) {
    norvlumo::PoleNet<KvWLimit> poles({points, count}, weights, count);
    filled->Refit(poles);
    return Create(surface, filled->Knots(), poles.Count(), poles.points.data(), poles.Weights(), limits);
  }

  const Release release = Part().release;
  const bool isRational = weights != nullptr;
  const auto start = norvlumo::GetSegmentAndParam(knots.Values(), limits.first);
  const auto end = norvlumo::GetSegmentAndParam(knots.Values(), limits.second);
  ByteBuffer values;
  // From kR23 on the used stretch stands in front of the knots, before that behind the poles and
  // weights. The limits may be narrower than the knots.
  if (release >= kR23) {
    norvlumo::AppendNurbsHead(values, release, isRational, start, end);
  } else {
    AppendShort(values, release, isRational);
  }
  AppendKnots(values, release, knots);
  AppendPairs(values, std::span(points, count));
  if (weights != nullptr) AppendReals(values, std::span(weights, count));
  if (release < kR23) {
    AppendSplineLimits(values, release, start, end);
    AppendSplineEnd(values.U8(0), release);
  }
  // ends_ stays unset here, so PointAt never reports an end of a B-spline.
  return QueueOn(surface, norvlumo::record_type::kEdgeBSplineCurve, std::move(values),
                 norvlumo::SplineInPlane(knots, points, weights), knots.Values());
}
