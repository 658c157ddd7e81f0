#include "norvlumo/reader/geometry/curves/analytic_edges.h"

#include "norvlumo/reader/geometry/surfaces/analytic_surfaces.h"
using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

// Of center + first cos t + second sin t.
Range HarmonicRange(double center, double first, double second, const Range& piece) {
  const double phase = std::atan2(second, first);
  const double amplitude = std::hypot(first, second);
  const Range cosines = CosineRange({piece.low - phase, piece.high - phase});
  return {center + amplitude * cosines.low, center + amplitude * cosines.high};
}

Ellipse<Vec3> OnPlane(const Ellipse<Vec2>& natural, const PlaneData& plane) {
  const auto image = [&](const Vec2& uv) {
    return plane.FromNaturalU(uv.u, true) * ToVec3(plane.uDirection) +
           plane.FromNaturalV(uv.v, true) * ToVec3(plane.vDirection);
  };
  return {ToVec3(plane.origin) + image(natural.center), image(natural.first), image(natural.second)};
}

// (constant + x x) to a power
ParameterDerivatives PowerOfSquareSum(double constant, const ParameterDerivatives& x, double exponent) {
  ParameterDerivatives sum = ProductDerivatives(x, x);
  sum[0] += constant;
  return PowerDerivatives(sum, exponent);
}

}  // namespace

bool CKvEdgeLine::GetDirection(double* direction) const {
  if (data_) std::ranges::copy(data_->Direction(), direction);
  return data_ != nullptr;
}

ParameterRange CKvEdgeLine::GetBounds() const { return data_ ? data_->range : kMissingRange; }

bool CKvEdgeLine::ProjectPoint(const double* point, double& t, double tolerance) const {
  const CKvSurface* support = GetSupportSurface();
  if (!support || support->GetType() != record_type::kPlane)
    return CKvEdge::ProjectPoint(point, t, tolerance);
  const auto atZero = SampleAt(0);
  return atZero && ProjectOnLine(point, *atZero, t, tolerance);
}

bool CKvEdgeLine::EvaluateNatural(double t, CurveSide, EvalMode, UVDerivatives& out) const {
  if (!data_) return false;
  const Vec2 direction = ToVec2(data_->Direction());
  out[0] = ToVec2(data_->origin) + t * direction;
  if (out.Order() > 0) out[1] = direction;
  return true;
}

void CKvEllipticEdge::SetShape(const EdgeCenter& center, double firstRadius, double secondRadius,
                               double angle) {
  const CKvSurface* support = GetSupportSurface();
  if (!support) return;
  const Turn turn(angle);
  shape_ = Shape{{support->SpanToGlobalU(center.center[0], support->SpanToKnotIndexU(center.centerSpans[0])),
                  support->SpanToGlobalV(center.center[1], support->SpanToKnotIndexV(center.centerSpans[1]))},
                 firstRadius * Vec2{turn.Cos(), turn.Sin()},
                 secondRadius * Vec2{-turn.Sin(), turn.Cos()}};
  if (const auto* plane = GetEntityData<PlaneData>(support->GetId(), Table()))
    inSpace_ = OnPlane(*shape_, *plane);
}

bool CKvEllipticEdge::GetCenter(double* center) const {
  if (shape_) Store(shape_->center, center);
  return shape_.has_value();
}

bool CKvEllipticEdge::EvaluateNatural(double t, CurveSide, EvalMode, UVDerivatives& out) const {
  if (shape_) shape_->Eval(t, out);
  return shape_.has_value();
}

EvalStatus CKvEllipticEdge::Evaluate(double t, CurveSide side, EvalMode mode, PointDerivatives& out) const {
  if (!inSpace_) return CKvEdge::Evaluate(t, side, mode, out);
  inSpace_->Eval(t, out);
  return kEvalDone;
}

std::optional<CKvEdge::UVBox> CKvEllipticEdge::NaturalBox(const Range& piece) const {
  if (!shape_) return std::nullopt;
  const auto& [center, first, second] = *shape_;
  return UVBox{HarmonicRange(center.u, first.u, second.u, piece),
               HarmonicRange(center.v, first.v, second.v, piece)};
}

CKvEdgeArc::CKvEdgeArc(std::int32_t id, EntityContext* context, const CKvEntity* owner)
    : Conic(id, context, owner) {
  if (data_) SetShape(*data_, data_->radius, data_->radius, 0);
}

CKvEdgeEllipse::CKvEdgeEllipse(std::int32_t id, EntityContext* context, const CKvEntity* owner)
    : Conic(id, context, owner) {
  if (data_) SetShape(*data_, data_->majorRadius, data_->minorRadius, data_->axisAngle);
}

ParameterDerivatives CKvEdgeParabola::FromNaturalDerivatives(const ParameterDerivatives& natural) const {
  if (!data_) return CKvCurve::FromNaturalDerivatives(natural);
  return std::numbers::sqrt2 *
         ProductDerivatives(natural, PowerOfSquareSum(4, 1 / data_->focal * natural, -0.25));
}

bool CKvEdgeParabola::EvaluateNatural(double t, CurveSide, EvalMode, UVDerivatives& out) const {
  if (!data_) return false;
  const Vec2 coefficients[] = {ToVec2(data_->vertex), ToVec2(data_->secondDirection),
                               0.5 / data_->focal * ToVec2(data_->axis)};
  EvalPolynomialDerivatives<Vec2>(coefficients, t, out);
  return true;
}

// Here and for the hyperbola, a coordinate that never turns back gives a parameter that is not finite.
std::optional<CKvEdge::UVBox> CKvEdgeParabola::NaturalBox(const Range& piece) const {
  if (!data_) return std::nullopt;
  const auto turn = [&](std::size_t i) { return -data_->focal * data_->secondDirection[i] / data_->axis[i]; };
  return BoxOfExtremes(piece, {turn(0), turn(1)});
}

ParameterDerivatives CKvEdgeHyperbola::FromNaturalDerivatives(const ParameterDerivatives& natural) const {
  if (!data_) return CKvCurve::FromNaturalDerivatives(natural);
  const ParameterDerivatives x = 1 / data_->semiAxisB * natural;
  const ParameterDerivatives slope = PowerOfSquareSum(1, LinearDerivatives(x[0], 1, x.Order()), -0.5);
  const auto asinh =
      Tabulate(x.GetOrders(), [&](int k, int) { return k == 0 ? std::asinh(x[0]) : slope[k - 1]; });
  return CompositeDerivatives(asinh, x);
}

bool CKvEdgeHyperbola::EvaluateNatural(double t, CurveSide, EvalMode, UVDerivatives& out) const {
  if (!data_) return false;
  const Vec2 first = data_->semiAxisA * ToVec2(data_->firstAxis);
  const Vec2 second = data_->semiAxisB * ToVec2(data_->secondAxis);
  const double cycle[] = {std::cosh(t), std::sinh(t)};
  for (int k = 0; k <= out.Order(); ++k) out[k] = cycle[k % 2] * first + cycle[1 - k % 2] * second;
  out[0] = out[0] + ToVec2(data_->center);
  return true;
}

std::optional<CKvEdge::UVBox> CKvEdgeHyperbola::NaturalBox(const Range& piece) const {
  if (!data_) return std::nullopt;
  const auto turn = [&](std::size_t i) {
    return std::atanh(-data_->semiAxisB * data_->secondAxis[i] / (data_->semiAxisA * data_->firstAxis[i]));
  };
  return BoxOfExtremes(piece, {turn(0), turn(1)});
}
