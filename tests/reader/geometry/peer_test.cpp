// Our curves and surfaces against those that Open CASCADE makes of the same records.
#include <GeomAPI_ProjectPointOnCurve.hxx>

#include "tests/reader/geometry/geometry_checks.h"
#include "tests/reader/geometry/real_records.h"
#include "tests/support/peer_geometry.h"

namespace norvlumo::testing {
namespace {

// A derivative is a difference of coordinates, divided by the span once for each order: so is its rounding.
void ExpectSame(const double* ours, const gp_XYZ& theirs, const double* point, double spanPowers) {
  // For a point of length 99, a span of 0.01 and order 2, the allowance is 1e-11 * 100 / 1e-4 =
  // 1e-5. The relative term in the next line covers large derivatives.
  const double rounding = 1e-11 * (1 + Length(numerics::ToVec3(point))) / spanPowers;
  EXPECT_LE((gp_XYZ(ours[0], ours[1], ours[2]) - theirs).Modulus(), 1e-9 * theirs.Modulus() + rounding);
}

// The cap at 1 keeps long spans from tightening the tolerance: a room of 100 gives 1 for any
// order.
double Power(const InsideSpan& at, int order) { return std::pow(std::min(at.room, 1.0), order); }

TEST(Peer, AgreesOnCurves) {
  NORVLUMO_NEED_SAMPLES();
  ForSomeRecords(NewCurve, [](const CKvCurve& curve) {
    const auto peer = PeerCurve(curve.GetId(), curve.Table());
    // False leaves the record out of the count of those judged.
    if (peer.IsNull()) return false;
    const InsideSpan at = PlaceInsideSpan(curve.GetBounds(), curve.Spans());
    double ours[4][3];
    EXPECT_EQ(curve.EvalDerivatives(at.t, 3, ours[0]), kEvalDone);
    ExpectSame(ours[0], peer->Value(at.t).XYZ(), ours[0], 1);
    for (int k = 1; k <= 3; ++k) ExpectSame(ours[k], peer->DN(at.t, k).XYZ(), ours[0], Power(at, k));

    const gp_Pnt beside(ours[0][0] + 0.01, ours[0][1] - 0.02, ours[0][2] + 0.03);
    // As at.t lies at 0.4321 of the span, this range runs from 0.0321 to 0.9321 of it and crosses
    // no breakpoint.
    const double from = at.t - 0.4 * at.room, to = at.t + 0.5 * at.room;
    double t = 0;
    EXPECT_TRUE(curve.ProjectPointInRange(beside.XYZ().GetData(), from, to, t, 1e-7));
    GeomAPI_ProjectPointOnCurve theirs(beside, peer, from, to);
    // The peer looks for perpendicular feet and may find none when the nearest point is an end of
    // the range. Distances are compared rather than parameters, and ours may be the shorter.
    if (theirs.NbPoints() > 0) {
      EXPECT_LE(beside.Distance(peer->Value(t)), theirs.LowerDistance() + 1e-6);
    }
    return true;
  });
}

TEST(Peer, AgreesOnSurfaces) {
  NORVLUMO_NEED_SAMPLES();
  ForSomeRecords(NewSurface, [](const CKvSurface& surface) {
    const auto peer = PeerSurface(surface.GetId(), surface.Table());
    if (peer.IsNull()) return false;
    const InsideSpan u = PlaceInsideSpan(surface.GetUBounds(), surface.SpansU());
    const InsideSpan v = PlaceInsideSpan(surface.GetVBounds(), surface.SpansV());
    // For this type the peer's first parameter is our v, so both the arguments and the indices of
    // the partials are swapped.
    const bool isExchanged = surface.GetType() == record_type::kRevolve;
    gp_Pnt point;
    // The first index counts derivatives by the peer's first parameter, the second by its other
    // one. Only entries with a sum up to 3 are filled.
    gp_Vec d[4][4];
    peer->D3(isExchanged ? v.t : u.t, isExchanged ? u.t : v.t, point, d[1][0], d[0][1], d[2][0], d[0][2],
             d[1][1], d[3][0], d[0][3], d[2][1], d[1][2]);
    d[0][0] = point.XYZ();
    double ours[10][3];
    EXPECT_EQ(surface.EvalDerivatives(u.t, v.t, 3, 3, ours[0], true), kEvalDone);
    // The ten vectors are read in the order in which ForEach visits the pairs, so next must
    // advance once per pair.
    numerics::Orders::Triangle(3).ForEach([&, next = 0](int i, int j) mutable {
      SCOPED_TRACE(10 * i + j);
      ExpectSame(ours[next++], (isExchanged ? d[j][i] : d[i][j]).XYZ(), ours[0], Power(u, i) * Power(v, j));
    });
    return true;
  });
}

}  // namespace
}  // namespace norvlumo::testing
