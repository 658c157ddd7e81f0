/*
 * Evaluates the support at the same (u, v) and moves the result along the normal of the support.
 * Where the cross product of the tangents is too short to give a direction, Tangents::Form names
 * the tangent that vanishes, and NormalProbe steps towards the middle of the bounds until it meets
 * a usable pair. That pair supplies the normal itself or, when the normal comes from higher
 * derivatives, only its sign.
 */
#include "norvlumo/reader/geometry/surfaces/proc_offset_surface.h"

#include "norvlumo/numerics/offset.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

struct Tangents {
  Vec3 u, v;

  Vec3 Normal() const { return CrossProduct(u, v); }
  bool HaveNormal() const { return Length(Normal()) > 1e-6; }

  // Which tangent vanishes beside the other; kRegular for neither.
  NormalForm Form() const {
    const double lengthU = Length(u), lengthV = Length(v), normal = Length(Normal());
    // The cross product is the product of both lengths and the sine of the angle, so this asks
    // whether the sine is at least the shorter length. Lengths 0 and 2 give 0 >= 0, hence
    // kWithoutU; parallel tangents of lengths 1 and 2 give 0 >= 2, which is false, hence kRegular.
    if (lengthV > lengthU && normal >= lengthU * lengthU * lengthV) return NormalForm::kWithoutU;
    if (lengthU > lengthV && normal >= lengthV * lengthV * lengthU) return NormalForm::kWithoutV;
    return NormalForm::kRegular;
  }
};

// Looks for a normal beside a point that has none, towards the middle of the bounds.
struct NormalProbe {
  const CKvSurface& support;
  Vec2 at;
  Vec2 middle;
  Quadrant side;
  EvalMode mode;

  // Moves in one parameter, and takes anew the tangents that the form does not trust.
  Tangents Along(double Vec2::*parameter, NormalForm form, Tangents tangents) const {
    for (const double step : kProbeSteps) {
      if (tangents.HaveNormal()) break;
      Vec2 beside = at;
      // From v = 0 with the middle at 0.5 the step is added, from v = 1 it is subtracted, which
      // keeps the probe from leaving through the nearer end.
      beside.*parameter += middle.*parameter < at.*parameter ? -step : step;
      Derivatives<Vec3> partials(Orders::Triangle(1));
      if (support.Evaluate(beside, side, mode, partials) != kEvalDone) continue;
      if (form != NormalForm::kWithoutV) tangents.u = partials(1, 0);
      if (form != NormalForm::kWithoutU) tangents.v = partials(0, 1);
    }
    return tangents;
  }

  // A vanished u tangent is sought along v only, and a vanished v tangent along u only. The
  // regular form tries v, then u from the original point again; the second pass stops at once if
  // the first found a normal. When both fail, the last tangents met are returned.
  Tangents Search(NormalForm form, Tangents tangents) const {
    if (form != NormalForm::kWithoutV) tangents = Along(&Vec2::v, form, tangents);
    if (form != NormalForm::kWithoutU) tangents = Along(&Vec2::u, form, tangents);
    return tangents;
  }
};

// The tangents are those met nearby; their derivatives stay those of the point.
Derivatives<Vec3> BorrowedNormal(const Derivatives<Vec3>& partials, const Orders& orders,
                                 const Tangents& nearby) {
  auto alongU = Differentiate(partials, 1, 0, orders), alongV = Differentiate(partials, 0, 1, orders);
  alongU[0] = nearby.u;
  alongV[0] = nearby.v;
  return CrossProductDerivatives(alongU, alongV);
}

}  // namespace

ParameterRange CKvProcOffsetSurface::GetUBounds() const {
  if (!data_) return kMissingRange;
  return {FromNaturalU(data_->uLimits.start), FromNaturalU(data_->uLimits.end)};
}

ParameterRange CKvProcOffsetSurface::GetVBounds() const {
  if (!data_) return kMissingRange;
  return {FromNaturalV(data_->vLimits.start), FromNaturalV(data_->vLimits.end)};
}

EvalStatus CKvProcOffsetSurface::Evaluate(const Vec2& at, Quadrant side, EvalMode mode,
                                          PointDerivatives& out) const {
  if (!support_) return kEvalNoBasis;
  if (!data_) return kEvalFailed;
  const Orders& orders = out.GetOrders();
  // The normal is made of first derivatives, so its own derivatives need higher orders of the
  // support than the caller asked for.
  if (std::max(orders.u, orders.v) >= kMaxOrder) return kEvalOrderTooHigh;
  // Enough for every form of the normal, so that the support is asked once.
  PointDerivatives partials(OrdersForNormal(orders, NormalForm::kWithoutU));
  if (const EvalStatus status = support_->Evaluate(at, side, mode, partials); status != kEvalDone)
    return status;

  const Tangents tangents{partials(1, 0), partials(0, 1)};
  // A support that is itself an offset gets here with probing set while an outer surface searches.
  // It then answers directly instead of starting a search of its own for each step.
  if (tangents.HaveNormal() || mode.probing) {
    out = OffsetAlong(SurfaceNormalDerivatives(partials, orders), data_->distance, partials);
    return kEvalDone;
  }
  const NormalForm form = tangents.Form();
  const Vec2 middle{0.5 * (GetUMin() + GetUMax()), 0.5 * (GetVMin() + GetVMax())};
  const Tangents nearby =
      NormalProbe{*support_, at, middle, side, {.extends = mode.extends, .probing = true}}.Search(form,
                                                                                                  tangents);
  const auto normal = form == NormalForm::kRegular ? BorrowedNormal(partials, orders, nearby)
                                                   : SurfaceNormalDerivatives(partials, orders, form);
  // A normal derived from higher derivatives may point against Su x Sv. With a negative product, a
  // distance of 2 becomes -2, and the offset stays on the side it has nearby.
  const double sense = DotProduct(normal[0], nearby.Normal()) < 0 ? -1 : 1;
  out = OffsetAlong(normal, sense * data_->distance, partials);
  return kEvalDone;
}
