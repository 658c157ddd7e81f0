#include "norvlumo/reader/geometry/curves/kv_edge.h"

#include <tuple>

#include "norvlumo/reader/geometry/geometry_factory.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

const CKvEntity* OwningFace(const CKvEntity& curve) {
  const CKvEntity* segment = curve.GetParent();
  const CKvEntity* loop = segment ? segment->GetParent() : nullptr;
  return loop && loop->GetType() == entity_type::kLoop ? loop->GetParent() : nullptr;
}

// Where the curve comes from, or where it goes.
Quadrant QuadrantOfSide(CurveSide side, const Vec2& tangent) {
  const bool ahead = side == CurveSide::kRight;
  const bool highU = (tangent.u >= 0) == ahead;
  if ((tangent.v >= 0) == ahead) return highU ? Quadrant::kHighHigh : Quadrant::kLowHigh;
  return highU ? Quadrant::kHighLow : Quadrant::kLowLow;
}

}  // namespace

CKvEdge::CKvEdge(std::int32_t id, EntityContext* context, const CKvEntity* owner)
    : CKvCurve(id, context, owner), support_(CreateSupportSurface()) {
  if (!support_ || !support_->HasLinearConversion()) return;
  scale_ = FromNatural({1, 1}, true);
  shift_ = FromNatural({0, 0}, false);
  isLinear_ = true;
}

std::unique_ptr<CKvSurface> CKvEdge::CreateSupportSurface() const {
  return NewSupportSurface(*this, OwningFace(*this));
}

inline Vec2 CKvEdge::FromNatural(const Vec2& natural, bool isIncrement) const {
  if (!isLinear_) {
    return {support_->FromNaturalU(natural.u, isIncrement), support_->FromNaturalV(natural.v, isIncrement)};
  }
  const Vec2 scaled{scale_.u * natural.u, scale_.v * natural.v};
  return isIncrement ? scaled : scaled + shift_;
}

void CKvEdge::ConvertByChainRule(UVDerivatives& uv) const {
  const auto u =
      support_->FromNaturalUDerivatives(MapDerivatives(uv, [](const Vec2& natural) { return natural.u; }));
  for (int k = 0; k <= uv.Order(); ++k) uv[k] = {u[k], support_->FromNaturalV(uv[k].v, k > 0)};
}

inline bool CKvEdge::Evaluate2D(double t, CurveSide side, EvalMode mode, UVDerivatives& out) const {
  if (!support_ || !EvaluateNatural(t, side, mode, out)) return false;
  if (isLinear_) {
    for (int k = 0; k <= out.Order(); ++k) out[k] = FromNatural(out[k], k > 0);
  } else {
    ConvertByChainRule(out);
  }
  return IsFinite(out[0]);
}

EvalStatus CKvEdge::EvalDerivatives2D(double t, std::int32_t order, double* out, CurveSide side,
                                      EvalKey key) const {
  if (const EvalStatus status = CheckOrder(order, key); status != kEvalDone) return status;
  UVDerivatives uv(order);
  const bool isDone = Evaluate2D(t, side, ModeOfDerivatives(key), uv);
  for (int k = 0; out && k <= order; ++k) Store(isDone ? uv[k] : Vec2{}, out + 2 * k);
  return isDone ? kEvalDone : kEvalFailed;
}

EvalStatus CKvEdge::Eval2D(double t, double* point, double* first, double* second, CurveSide side,
                           EvalKey key) const {
  const int order = OrderOfOutputs(first, second, key);
  UVDerivatives uv(order);
  if (!Evaluate2D(t, side, ModeOfEval(key), uv)) return kEvalFailed;
  Store(uv[0], point);
  if (order >= 1) Store(uv[1], first);
  for (int k = 2; k <= order; ++k) Store(uv[k], second + 2 * (k - 2));
  return kEvalDone;
}

EvalStatus CKvEdge::Evaluate(double t, CurveSide side, EvalMode mode, PointDerivatives& out) const {
  const int order = out.Order();
  const bool hasSide = side != CurveSide::kAny;
  if (order == 0 && !hasSide && isLinear_) {
    UVDerivatives natural(0);
    if (!EvaluateNatural(t, side, mode, natural)) return kEvalFailed;
    const Vec2 at = FromNatural(natural[0], false);
    return IsFinite(at) ? support_->Evaluate(at, Quadrant::kAny, mode, out) : kEvalFailed;
  }
  UVDerivatives uv(hasSide ? std::max(order, 1) : order);
  if (!Evaluate2D(t, side, mode, uv)) return kEvalFailed;
  const Quadrant quadrant = hasSide ? QuadrantOfSide(side, uv[1]) : Quadrant::kAny;
  if (order == 0) return support_->Evaluate(uv[0], quadrant, mode, out);
  PointDerivatives partials(Orders::Triangle(order));
  const EvalStatus status = support_->Evaluate(uv[0], quadrant, mode, partials);
  if (status == kEvalDone) out = ComposeSurfaceCurveDerivatives(partials, uv);
  return status;
}

bool CKvEdge::GetUVBox(double t0, double t1, double& uMin, double& uMax, double& vMin, double& vMax) const {
  if (!support_ || !std::isfinite(t1 - t0)) return false;
  const auto box = NaturalBox(Range::Between(t0, t1));
  if (!box) return false;
  const Vec2 low = FromNatural({box->u.low, box->v.low}, false);
  const Vec2 high = FromNatural({box->u.high, box->v.high}, false);
  if (!IsFinite(low) || !IsFinite(high)) return false;
  // A conversion may run backwards.
  std::tie(uMin, uMax) = std::minmax(low.u, high.u);
  std::tie(vMin, vMax) = std::minmax(low.v, high.v);
  return true;
}

std::optional<CKvEdge::UVBox> CKvEdge::BoxOfExtremes(const Range& piece,
                                                     std::initializer_list<double> turns) const {
  std::optional<UVBox> box;
  const auto add = [&](double t) {
    UVDerivatives uv(0);
    if (!EvaluateNatural(t, CurveSide::kAny, ModeOfEval(), uv) || !IsFinite(uv[0])) return false;
    if (!box) box = UVBox{{uv[0].u, uv[0].u}, {uv[0].v, uv[0].v}};
    box->u.Add(uv[0].u);
    box->v.Add(uv[0].v);
    return true;
  };
  if (!add(piece.low) || !add(piece.high)) return std::nullopt;
  for (const double t : turns) {
    if (piece.HoldsInside(t)) add(t);
  }
  return box;
}
