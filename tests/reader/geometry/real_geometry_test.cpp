// The rules of every curve and surface, on some records of each type in each real part.
#include "tests/reader/geometry/geometry_checks.h"
#include "tests/reader/geometry/real_records.h"

namespace norvlumo::testing {
namespace {

TEST(RealGeometry, CurvesKeepTheRules) {
  NORVLUMO_NEED_SAMPLES();
  ForSomeRecords(NewCurve, [](const CKvCurve& curve) {
    const ParameterRange bounds = curve.GetBounds();
    const InsideSpan at = PlaceInsideSpan(bounds, curve.Spans());
    // DifferenceError stops refining below 1e-7, a tenth of this limit, so raising its cutoff
    // would eat into the margin here.
    EXPECT_LT(DerivativeError(curve, at), 1e-6);
    EXPECT_LT(ConversionError(curve, at.t), 1e-9);
    EXPECT_LE(Sag(curve, bounds, 0.1), 0.1);
    // The projected point lies on the curve itself, so the ideal distance is zero and the whole
    // 0.001 is the tolerance handed to the projection.
    EXPECT_LE(ProjectionError(curve, bounds, 0.37, 0.001), 0.001);
    if (const auto* edge = dynamic_cast<const CKvEdge*>(&curve)) {
      // The box may miss sampled points by rounding alone, yet may be up to a tenth larger than
      // they need, as 100 samples can fall short of the extremes.
      EXPECT_LT(UVBoxError(*edge, bounds).outside, 1e-8);
      EXPECT_LT(UVBoxError(*edge, bounds).loose, 0.1);
    }
    return true;
  });
}

TEST(RealGeometry, SurfacesKeepTheRules) {
  NORVLUMO_NEED_SAMPLES();
  ForSomeRecords(NewSurface, [](const CKvSurface& surface) {
    const InsideSpan u = PlaceInsideSpan(surface.GetUBounds(), surface.SpansU());
    const InsideSpan v = PlaceInsideSpan(surface.GetVBounds(), surface.SpansV());
    EXPECT_LT(DerivativeError(surface, u, v), 1e-6);
    EXPECT_LT(ConversionError(surface, u.t, v.t), 1e-9);
    return true;
  });
}

}  // namespace
}  // namespace norvlumo::testing
