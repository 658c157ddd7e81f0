/*
 * Evaluates surfaces spanned between two rails. RailSection reads the rails at one u, and the
 * evaluators blend them across v: CKvRuleSurface linearly, CKvFilletCR by weights that follow an
 * arc about the centre. CKvRailSurface supplies the knots, bounds, spans and coefficients for
 * both, and answers with an empty or missing value when there is no record.
 */
#include "norvlumo/reader/geometry/surfaces/rail_surfaces.h"

#include "norvlumo/numerics/bspline.h"
#include "norvlumo/reader/geometry/surfaces/rail_section.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

// Below this angle the fillet uses the chord, as the weights of the arc divide by the sine of the
// angle.
constexpr double kFlatAngle = 1e-7;
constexpr double kVanishingAngle = 1e-12;

// What the round section becomes as its angle goes to 0.
void CollapseSection(const RailSection& section, double share, Derivatives<Vec3>& out) {
  const Vec3 rail = section.FirstRail()[0];
  out[0] = rail;
  if (out.GetOrders().v > 0) out(0, 1) = {};
  if (out.Order() < 2) return;
  const double slope = section.Angle()[1];
  // This is the second derivative of the bulge of the arc, which survives although the section has
  // shrunk to a point. Halfway along with a slope of 2, the factor is (0.25 - 0.5) * 4 = -1, so
  // the term points away from the centre; at both rails it is 0.
  out(2, 0) += (share * share - share) * slope * slope * (section.Center()[0] - rail);
}

}  // namespace

CKvRailSurface::CKvRailSurface(std::int32_t id, EntityContext* context, const CKvEntity* owner)
    : CKvSurface(id, context, owner), rails_(GetEntityData<RailSurface>(id, Table())) {}

std::int32_t CKvRailSurface::GetRailSpanCount() const { return SpansU().Count(); }

std::vector<double> CKvRailSurface::GetKnots() const {
  // No poles follow these knots, so the size of the record does not limit their multiplicities.
  if (!rails_ || std::ranges::max(rails_->knots.multiplicities) > kMaxSplineOrder) return {};
  return rails_->knots.FullKnots();
}

// The limit on multiplicities in GetKnots does not apply here, so the count can be positive while
// that list is empty.
std::int64_t CKvRailSurface::GetKnotCount() const { return rails_ ? rails_->knots.FullKnotCount() : -1; }

ParameterRange CKvRailSurface::GetUBounds() const {
  return rails_ ? ParameterRange{rails_->knots.First(), rails_->knots.Last()} : kMissingRange;
}

ParameterRange CKvRailSurface::GetVBounds() const { return rails_ ? rails_->vLimits : kMissingRange; }

SpanTable CKvRailSurface::SpansU() const { return SpanTable(rails_ ? &rails_->knots : nullptr); }

bool CKvRailSurface::GetSpanCoefficients(std::int32_t span, std::size_t first,
                                         std::initializer_list<double*> outputs) const {
  if (!rails_) return false;
  const HermiteSpans spans(rails_->knots, rails_->table, true);
  for (double* output : outputs) {
    // Consecutive outputs take consecutive quantities, as x, y and z of a rail do. A failure
    // leaves the earlier outputs written.
    if (!spans.CopyCoefficients(span, first++, output)) return false;
  }
  return true;
}

bool CKvFilletCR::GetURange(double& minimum, double& maximum) const {
  return WriteRange(GetUBounds(), 1, minimum, maximum);
}

EvalStatus CKvFilletCR::Evaluate(const Vec2& at, Quadrant side, EvalMode mode, PointDerivatives& out) const {
  if (!data_) return kEvalFailed;
  const double length = data_->sectionLength;
  const RailSection section(*data_, at.u, side, mode, out.GetOrders());
  const auto angle = section.Angle();
  if (std::abs(angle[0]) < kFlatAngle) {
    out = section.Straight(at.v, length);
    if (std::abs(angle[0]) < kVanishingAngle && !mode.straightSections)
      CollapseSection(section, at.v / length, out);
    return kEvalDone;
  }
  const auto swept = section.Spread(angle, at.v, length);
  // The weight of C2 runs from 0 to 1 and that of C1 from 1 to 0. For a right angle at half the
  // length, both are 0.7071, which puts the point on the arc rather than on the chord.
  const auto ofSecond = RationalDerivatives(SinDerivatives(swept), SinDerivatives(angle));
  const auto ofFirst = CosDerivatives(swept) - ProductDerivatives(CosDerivatives(angle), ofSecond);
  const auto center = section.Center();
  out = center + ProductDerivatives(ofFirst, section.FirstRail() - center) +
        ProductDerivatives(ofSecond, section.SecondRail() - center);
  return kEvalDone;
}

bool CKvRuleSurface::GetURange(double& minimum, double& maximum) const {
  return WriteRange(GetUBounds(), 0, minimum, maximum);
}

EvalStatus CKvRuleSurface::Evaluate(const Vec2& at, Quadrant side, EvalMode mode,
                                    PointDerivatives& out) const {
  if (!data_) return kEvalFailed;
  const auto [start, end] = data_->ruling;
  // With a ruling from 2 to 6, v = 3 becomes 1 of 4, a quarter of the way from CA to CB.
  out = RailSection(*data_, at.u, side, mode, out.GetOrders()).Straight(at.v - start, end - start);
  return kEvalDone;
}
