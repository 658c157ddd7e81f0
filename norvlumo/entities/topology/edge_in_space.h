// An edge in space, from its start to its end.
#pragma once

#include <cmath>
#include <vector>

#include "norvlumo/entities/topology/edge_curve.h"
#include "norvlumo/entities/topology/pcurves.h"

namespace norvlumo {

// As far apart, in millimetres, real solids have the curves of an edge and the ends of neighbours in a loop.
inline constexpr double kUsualGap = 0.1;

struct EdgeInSpace {
  CurveInSpace curve;
  KvWLimit limits;

  EdgeInSpace(const CCatV5Part& part, const CEdgeCurve& merged)
      : EdgeInSpace(PcurveOf(part, merged), merged) {}
  // On the first or the second of its pcurves.
  EdgeInSpace(const CCatV5Part& part, const CEdgeCurve& merged, std::size_t side)
      : curve(Find<PcurveEntity>(part, merged.Curve().curves[side])->InSpace()),
        limits(merged.Curve().limits[side]) {}
  KvWVector At(double share) const { return curve.PointAt(std::lerp(limits.first, limits.second, share)); }

private:
  EdgeInSpace(const PcurveEntity& pcurve, const CEdgeCurve& merged)
      : curve(pcurve.InSpace()), limits(merged.GetPCurveLimits(static_cast<int>(pcurve.GeometryId()))) {}

  // A curve in space can stand in front of the pcurves.
  static const PcurveEntity& PcurveOf(const CCatV5Part& part, const CEdgeCurve& merged) {
    const std::vector<std::uint32_t>& curves = merged.Curve().curves;
    const auto* first = Find<PcurveEntity>(part, curves.front());
    return first != nullptr ? *first : *Find<PcurveEntity>(part, curves[1]);
  }
};

}  // namespace norvlumo
