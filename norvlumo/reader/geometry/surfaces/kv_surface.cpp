/*
 * Builds the calls that surface classes share on top of their own Evaluate, GetUBounds and
 * GetVBounds. EvalDerivatives and Eval work out the orders that are wanted, let Evaluate fill one
 * table of partials, reject a point that is not finite and copy the table out as vectors of three
 * doubles. EvalRobust runs Eval first, then replaces what it can by finite differences of points.
 * The remaining methods relate parameters to natural ones, give ranges, and pass span questions to
 * the tables from SpansU and SpansV.
 */
#include "norvlumo/reader/geometry/surfaces/kv_surface.h"

#include <functional>

#include "norvlumo/numerics/differences.h"
#include "norvlumo/reader/geometry/geometry_owners.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

struct Partial {
  int u, v;
};

// The outputs of Eval, and what follows the last of them for kThirdDerivative.
constexpr Partial kEvalOutputs[] = {{0, 0}, {1, 0}, {0, 1}, {2, 0}, {1, 1}, {0, 2}, {2, 1}, {1, 2}, {2, 2}};
constexpr Partial kThirdPartials[] = {{3, 0}, {0, 3}, {3, 1}, {1, 3}, {3, 2}, {2, 3}, {3, 3}};

constexpr double kSameTransform = 1e-8;

// Whether parameter = scale * natural + offset, as the ends have it, holds between them.
template <typename ToNatural>
bool FitConversion(const ParameterRange& bounds, ToNatural toNatural, double& scale, double& offset) {
  const double width = bounds.end - bounds.start;
  // For bounds 0 to 10 whose natural values are 0 to 5, the scale is 2 and the offset 0. Empty
  // bounds divide 0 by 0, and the NaN fails every comparison below, so the answer is false.
  scale = width / (toNatural(bounds.end) - toNatural(bounds.start));
  offset = bounds.start - scale * toNatural(bounds.start);
  // The two ends fit by construction, so only points between them can reveal a conversion that is
  // not linear.
  return std::ranges::all_of(std::array{0.25, 0.5, 0.75}, [&](double share) {
    const double parameter = bounds.start + share * width;
    return std::abs(parameter - scale * toNatural(parameter) - offset) <= kSameTransform;
  });
}

// The centre of a central stencil, moved inwards where it has to; none where the stencil does not fit.
std::optional<double> CenterInside(double t, double reach, const Range& range) {
  // With t = 0.05, a reach of 0.2 and the range 0 to 1, the centre moves to 0.25. In a short range
  // the move can push the other side out, hence the check that follows.
  const double center = t - reach < range.low ? t + reach : t + reach > range.high ? t - reach : t;
  if (ChooseScheme(center, reach, range) != Scheme::kCentral) return std::nullopt;
  return center;
}

std::optional<Vec3> EstimatePartial(const CKvSurface& surface, const Vec2& at, const Partial& partial,
                                    const Range& rangeU, const Range& rangeV) {
  const int order = partial.u + partial.v;
  // A quotient of order n divides by the step to the power n, which magnifies rounding errors, so
  // higher orders start with a wider step.
  const double first = order == 1 ? 0.01 : 0.1;
  if (partial.v == 0) {
    return EstimateDerivativeInRange([&](double u) { return SurfacePoint(surface, u, at.v); }, at.u, order,
                                     FitStep(first, order, rangeU), rangeU);
  }
  if (partial.u == 0) {
    return EstimateDerivativeInRange([&](double v) { return SurfacePoint(surface, at.u, v); }, at.v, order,
                                     FitStep(first, order, rangeV), rangeV);
  }
  // Both directions share one step, so it is fitted to the range of u and then to that of v.
  const double start = FitStep(FitStep(first, partial.u, rangeU), partial.v, rangeV);
  const auto centerU = CenterInside(at.u, partial.u * start, rangeU);
  const auto centerV = CenterInside(at.v, partial.v * start, rangeV);
  if (!centerU || !centerV) return std::nullopt;
  const auto quotient = [&](double step) {
    // The inner quotient differentiates in u at a fixed v, and the outer one differences its
    // results in v. For (2, 1) that is a second difference in u inside a first difference in v.
    const auto inU = [&](double v) {
      return DifferenceQuotient([&](double u) { return SurfacePoint(surface, u, v); }, *centerU, partial.u,
                                step, Scheme::kCentral);
    };
    return DifferenceQuotient(inU, *centerV, partial.v, step, Scheme::kCentral);
  };
  return RefineDifferences(quotient, Refinement::OfOrder(order, start));
}

}  // namespace

EvalStatus CKvSurface::EvalDerivatives(double u, double v, std::int32_t orderU, std::int32_t orderV,
                                       double* out, bool triangular, Quadrant side, EvalKey key) const {
  if (std::min(orderU, orderV) < 0 || (triangular && orderU != orderV)) return kEvalBadOrder;
  if (const EvalStatus status = CheckOrder(std::max(orderU, orderV), key); status != kEvalDone) return status;
  PointDerivatives partials(triangular ? Orders::Triangle(orderU) : Orders::Rectangle(orderU, orderV));
  EvalStatus status = Evaluate({u, v}, side, ModeOfDerivatives(key), partials);
  // Only the point is tested; derivatives that are not finite pass through with kEvalDone.
  if (status == kEvalDone && !IsFinite(partials[0])) status = kEvalFailed;
  if (!out) return status;
  partials.GetOrders().ForEach([&](int i, int j) {
    // Each vector takes three doubles: a triangle of order 2 fills 18, and so does a rectangle of
    // orders 2 and 1. The zeros cover failures of Evaluate, while the two early returns above
    // leave the array untouched.
    Store(status == kEvalDone ? partials(i, j) : Vec3{}, out);
    out += 3;
  });
  return status;
}

EvalStatus CKvSurface::Eval(double u, double v, double* point, double* su, double* sv, double* suu,
                            double* suv, double* svv, double* suuv, double* suvv, double* suuvv,
                            Quadrant side, EvalKey key) const {
  // The sequence has to match kEvalOutputs, because the loops below pair the two by index.
  double* const outputs[] = {point, su, sv, suu, suv, svv, suuv, suvv, suuvv};
  const bool wantsThird = suuvv && key == EvalKey::kThirdDerivative;
  Orders orders = wantsThird ? Orders::Rectangle(3, 3) : Orders::Curve(0);
  for (std::size_t k = 1; k < std::size(outputs); ++k) {
    if (!outputs[k]) continue;
    const auto [i, j] = kEvalOutputs[k];
    // The total is tracked apart from u and v: su and sv alone need a total of 1, which spares the
    // mixed partial, while suv raises it to 2.
    orders = {std::max(orders.u, i), std::max(orders.v, j), std::max(orders.total, i + j)};
  }
  PointDerivatives partials(orders);
  // This comes before the first Store, so that a failure leaves the caller's values alone.
  // Whatever status the evaluator gave, the caller sees kEvalFailed.
  if (Evaluate({u, v}, side, ModeOfEval(key), partials) != kEvalDone || !IsFinite(partials[0])) {
    return kEvalFailed;
  }
  for (std::size_t k = 0; k < std::size(outputs); ++k) {
    if (outputs[k]) Store(partials(kEvalOutputs[k].u, kEvalOutputs[k].v), outputs[k]);
  }
  if (wantsThird) {
    // The pointer advances before each store, which keeps (2, 2) in the first three doubles; (3,
    // 0) starts at index 3 and (3, 3) at index 21.
    for (const auto [i, j] : kThirdPartials) Store(partials(i, j), suuvv += 3);
  }
  return kEvalDone;
}

std::optional<Coordinates> CKvSurface::PointAt(double u, double v) const {
  Coordinates point;
  return Eval(u, v, point.data()) == kEvalDone ? std::optional(point) : std::nullopt;
}

EvalStatus CKvSurface::EvalRobust(double u, double v, const double* box, double* su, double* sv, double* suu,
                                  double* suv, double* svv, double* suuv, double* suvv, double* suuvv) const {
  // The null in place of the point keeps the indices in step with kEvalOutputs and keeps order 0
  // away from EstimatePartial.
  double* const outputs[] = {nullptr, su, sv, suu, suv, svv, suuv, suvv, suuvv};
  if (std::ranges::none_of(outputs, std::identity())) return kEvalDone;
  // The exact values go in first and serve as the fallback wherever no estimate is found below.
  if (Eval(u, v, nullptr, su, sv, suu, suv, svv) != kEvalDone) return kEvalFailed;
  Range rangeU{}, rangeV{};
  if (box) {
    rangeU = {box[0], box[1]};
    rangeV = {box[2], box[3]};
  } else {
    GetURange(rangeU.low, rangeU.high);
    GetVRange(rangeV.low, rangeV.high);
  }
  for (std::size_t k = 0; k < std::size(outputs); ++k) {
    if (!outputs[k]) continue;
    if (const auto found = EstimatePartial(*this, {u, v}, kEvalOutputs[k], rangeU, rangeV))
      Store(*found, outputs[k]);
  }
  return kEvalDone;
}

bool CKvSurface::WriteRange(const ParameterRange& bounds, double margin, double& minimum, double& maximum) {
  const Range range = Range::Between(bounds.start, bounds.end);
  minimum = range.low - margin;
  maximum = range.high + margin;
  return true;
}

bool CKvSurface::GetURange(double& minimum, double& maximum) const {
  minimum = -kUnboundedParameter;
  maximum = kUnboundedParameter;
  return false;
}

bool CKvSurface::GetVRange(double& minimum, double& maximum) const {
  // The qualified name bypasses virtual dispatch. A class that overrides GetURange alone, as
  // CKvFilletCR does, would otherwise report its range of u for v.
  return CKvSurface::GetURange(minimum, maximum);
}

bool CKvSurface::GetOwnerUVBox(UvBox& box) const {
  const auto* face = dynamic_cast<const SurfaceOwner*>(GetParent());
  return face && face->GetUVBox(box) == 1;
}

CKvSurface::TransformKind CKvSurface::GetParameterTransform(double& uScale, double& uOffset, double& vScale,
                                                            double& vOffset) const {
  const bool fitsU = FitConversion(
      GetUBounds(), [this](double u) { return ToNaturalU(u); }, uScale, uOffset);
  // Both fits run before either result is tested, so all four outputs are written even for
  // kNotLinear.
  const bool fitsV = FitConversion(
      GetVBounds(), [this](double v) { return ToNaturalV(v); }, vScale, vOffset);
  if (!fitsU || !fitsV) return TransformKind::kNotLinear;
  const auto same = [](double a, double b) { return std::abs(a - b) < kSameTransform; };
  if (same(uScale, 1) && same(vScale, 1)) {
    return same(uOffset, 0) && same(vOffset, 0) ? TransformKind::kIdentity : TransformKind::kShift;
  }
  // Offsets no longer matter here: scales of 2 and 2 give kOneScale with or without a shift,
  // scales of 2 and 1 give kTwoScales.
  return same(uScale, vScale) ? TransformKind::kOneScale : TransformKind::kTwoScales;
}

ParameterDerivatives CKvSurface::FromNaturalUDerivatives(const ParameterDerivatives& natural) const {
  // The bound member still dispatches to an override of FromNaturalU, but its default argument is
  // lost, so ConvertLinearly has to pass isIncrement itself.
  return ConvertLinearly(natural, std::bind_front(&CKvSurface::FromNaturalU, this));
}

std::int32_t CKvSurface::LocateSpanU(double u, double& local) const { return SpansU().Locate(u, local); }
std::int32_t CKvSurface::LocateSpanV(double v, double& local) const { return SpansV().Locate(v, local); }
double CKvSurface::SpanToGlobalU(double local, std::int32_t span) const {
  return SpansU().ToGlobal(local, span);
}
double CKvSurface::SpanToGlobalV(double local, std::int32_t span) const {
  return SpansV().ToGlobal(local, span);
}
std::int32_t CKvSurface::SpanToKnotIndexU(std::int32_t span) const { return SpansU().KnotIndex(span); }
std::int32_t CKvSurface::SpanToKnotIndexV(std::int32_t span) const { return SpansV().KnotIndex(span); }
