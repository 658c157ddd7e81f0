#include "norvlumo/reader/geometry/curves/equation_edge.h"

#include <tuple>

#include "norvlumo/reader/geometry/curves/laws.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

ParameterRange CKvEdgeEquCurve::GetBounds() const { return data_ ? data_->range : ParameterRange(); }

bool CKvEdgeEquCurve::GetParameterRange(double& minimum, double& maximum) const {
  if (!data_) return CKvEdge::GetParameterRange(minimum, maximum);
  std::tie(minimum, maximum) = std::minmax(data_->lawRange.start, data_->lawRange.end);
  return true;
}

bool CKvEdgeEquCurve::EvaluateNatural(double t, CurveSide side, EvalMode mode, UVDerivatives& out) const {
  Derivatives<double> u(out.Order()), v(out.Order());
  if (!data_ || !EvalLawDerivatives(data_->uLaw, t, side, mode, u) ||
      !EvalLawDerivatives(data_->vLaw, t, side, mode, v)) {
    return false;
  }
  for (int k = 0; k <= out.Order(); ++k) out[k] = {u[k], v[k]};
  return true;
}

std::optional<CKvEdge::UVBox> CKvEdgeEquCurve::NaturalBox(const Range& piece) const {
  if (!data_) return std::nullopt;
  const auto u = LawRange(data_->uLaw, piece), v = LawRange(data_->vLaw, piece);
  if (!u || !v) return std::nullopt;
  return UVBox{*u, *v};
}
