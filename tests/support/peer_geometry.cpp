/*
 * Builds curves and surfaces of Open CASCADE from decoded records, so that tests can hold them
 * against the reader's own evaluation. PeerCurve and PeerSurface pass an entity to MakeCurve and
 * MakeSurface, which ask for one record type after another and build the twin of the first that is
 * there. Placement lets splines and lines in space share their code with those on a plane. Offset
 * and swept surfaces come back to the two outer functions for their support or profile. A
 * Standard_Failure, from the checks here or from the library, ends as a null handle, like a record
 * without a twin.
 */
#include "tests/support/peer_geometry.h"

#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_Circle.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_OffsetSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <Standard_Failure.hxx>

#include "norvlumo/reader/brep/records/bspline_surface_record.h"
#include "norvlumo/reader/brep/records/derived_surface_records.h"
#include "norvlumo/reader/brep/records/pcurve_records.h"
#include "norvlumo/reader/brep/topology_queries.h"

namespace norvlumo::testing {
namespace {

gp_XYZ Xyz(const Coordinates& c) { return {c[0], c[1], c[2]}; }

// The array refers to the memory of the vector and copies nothing, so the vector must outlive its
// use; a temporary lasts to the end of the constructor call. The vector must not be empty, as
// front() is taken.
template <typename T>
NCollection_Array1<T> ArrayOf(const std::vector<T>& values) {
  return {values.front(), 1, static_cast<int>(values.size())};
}

// The peer has no axes of another length, or at another angle.
bool AreUnitAxes(const Coordinates& x, const Coordinates& y) {
  // The sum of both errors in length and of the cosine between the axes has to stay under the
  // bound. Here * is the dot product.
  return std::abs(Xyz(x).Modulus() - 1) + std::abs(Xyz(y).Modulus() - 1) + std::abs(Xyz(x) * Xyz(y)) < 1e-12;
}

gp_Ax2 AxesOf(const Coordinates& origin, const Coordinates& x, const Coordinates& y) {
  // The library would scale the axes to length 1 without a word and give a curve or surface that
  // differs from the record, so they are refused first.
  if (!AreUnitAxes(x, y)) throw Standard_Failure("axes");
  return {Xyz(origin), Xyz(x) ^ Xyz(y), Xyz(x)};
}

gp_Ax3 AxesOf(const SurfaceAxes& axes) {
  // The frame starts right-handed, with x ^ y as its main direction. If the record's z axis points
  // the other way, as (0, 0, -1) with x and y along the first two axes, it is reversed, which
  // gp_Ax3 allows and gp_Ax2 does not. A z axis that still differs, by tilt or by length, is
  // refused.
  gp_Ax3 frame(AxesOf(axes.origin, axes.xAxis, axes.yAxis));
  if (frame.Direction().XYZ() * Xyz(axes.zAxis) < 0) frame.ZReverse();
  if ((frame.Direction().XYZ() - Xyz(axes.zAxis)).Modulus() > 1e-12) throw Standard_Failure("axes");
  return frame;
}

// Places the coordinates of a record: as they are, or on a plane.
struct Placement {
  // Null for coordinates in space, three to a point. With a plane there are two to a point, in its
  // parameters.
  const PlaneData* plane;

  std::size_t Dimension() const { return plane ? 2 : 3; }
  gp_XYZ Vector(const double* c) const {
    if (!plane) return {c[0], c[1], c[2]};
    // The scales turn parameters into lengths: (3, 1) with scales 2 and 1 goes 6 along u and 1
    // along v. The origin is left out, as directions and derivatives must not be shifted.
    return c[0] * plane->uScale * Xyz(plane->uDirection) + c[1] * plane->vScale * Xyz(plane->vDirection);
  }
  gp_XYZ Point(const double* c) const { return plane ? Vector(c) + Xyz(plane->origin) : Vector(c); }
};

Handle(Geom_Curve) PeerSpline(const BSplineCurve& d, const Placement& place) {
  std::vector<gp_Pnt> poles;
  for (std::size_t i = 0; i < d.poles.size(); i += place.Dimension())
    poles.emplace_back(place.Point(&d.poles[i]));
  // Weights of 1 leave a polynomial spline as it is, so one constructor serves both kinds.
  const std::vector<double> weights = d.IsRational() ? d.weights : std::vector<double>(poles.size(), 1);
  return new Geom_BSplineCurve(ArrayOf(poles), ArrayOf(weights), ArrayOf(d.knots.breakpoints),
                               ArrayOf(d.knots.multiplicities), d.knots.degree);
}

// Each span as a Bézier piece.
Handle(Geom_Curve) PeerHermite(const HermiteCurve& d, const Placement& place) {
  // Quintic pieces need second derivatives. Without them the curve is built from cubic ones,
  // whatever degree the record gives.
  const int degree = d.knots.degree == 5 && d.table.HasSecondDerivatives() ? 5 : 3;
  const std::vector<double>& t = d.knots.breakpoints;
  // Pole k counted from breakpoint at, where h is the signed length of the span. Rows 0, 1 and 2
  // are read as points, first and second derivatives. With P, D and S for these, a quintic has the
  // poles P, P + h/5 D and P + 2h/5 D + h²/20 S.
  const auto pole = [&](std::size_t at, double h, int k) -> gp_Pnt {
    const gp_XYZ point = place.Point(d.table.Row(0, at)) + k * h / degree * place.Vector(d.table.Row(1, at));
    return k < 2 ? point : point + h * h / 20 * place.Vector(d.table.Row(2, at));
  };
  std::vector<gp_Pnt> poles{pole(0, 0, 0)};
  for (std::size_t i = 1; i < t.size(); ++i) {
    for (int k = 1; k <= degree; ++k) {
      // The first half of the poles comes from the start of the span, the rest from its end with h
      // negative. A cubic span from 2 to 5 has h = 3, so its inner poles are the start plus its
      // derivative and the end minus its derivative.
      poles.push_back(2 * k < degree ? pole(i - 1, t[i] - t[i - 1], k)
                                     : pole(i, t[i - 1] - t[i], degree - k));
    }
  }
  // Neighbouring spans share one pole, hence the multiplicity equal to the degree inside and one
  // more at the ends. Three breakpoints of a cubic give 4, 3, 4 and 7 poles.
  std::vector<int> multiplicities(t.size(), degree);
  multiplicities.front() = multiplicities.back() = degree + 1;
  return new Geom_BSplineCurve(ArrayOf(poles), ArrayOf(t), ArrayOf(multiplicities), degree);
}

template <typename Line>
Handle(Geom_Curve) PeerLine(const Line& d, const Placement& place) {
  const gp_XYZ origin = place.Point(d.origin.data()), direction = place.Vector(d.Direction().data());
  // A spline of degree 1 keeps the stored parameter. Geom_Line would scale the direction to length
  // 1 and so measure by length.
  const std::vector<gp_Pnt> poles{origin + d.range.start * direction, origin + d.range.end * direction};
  return new Geom_BSplineCurve(ArrayOf(poles), ArrayOf(std::vector{d.range.start, d.range.end}),
                               ArrayOf(std::vector{2, 2}), 1);
}

Handle(Geom_Curve) MakeCurve(std::int32_t id, const V5ContainerStruct& table) {
  Placement place{nullptr};
  if (record_type::IsPcurve(GetEntityTypeCode(id, table))) {
    // The first child of a curve on a surface is that surface. If it is no plane, there is no
    // simple way to place the coordinates, and the result is null.
    place.plane = GetEntityData<PlaneData>(GetRecordFirstChild(id, table), table);
    if (!place.plane) return {};
  }
  if (const auto* d = GetEntityData<BSplineCurve>(id, table)) return PeerSpline(*d, place);
  if (const auto* d = GetEntityData<HermiteCurve>(id, table)) return PeerHermite(*d, place);
  if (const auto* d = GetEntityData<LineData>(id, table)) return PeerLine(*d, place);
  if (const auto* d = GetEntityData<EdgeLineData>(id, table)) return PeerLine(*d, place);
  if (const auto* d = GetEntityData<ArcData>(id, table)) {
    return new Geom_Circle(AxesOf(d->center, d->firstAxis, d->secondAxis), d->radius);
  }
  if (const auto* d = GetEntityData<EllipseData>(id, table)) {
    return new Geom_Ellipse(AxesOf(d->center, d->firstAxis, d->secondAxis), d->majorRadius, d->minorRadius);
  }
  // Radius and axes are used unscaled, so the plane must need no conversion of its parameters. The
  // axes are set up at the origin and then moved to the centre.
  if (const auto* d = GetEntityData<EdgeArcData>(id, table); d && !place.plane->NeedsParameterConversion()) {
    gp_Ax2 axes = AxesOf({}, place.plane->uDirection, place.plane->vDirection);
    axes.SetLocation(place.Point(d->center.data()));
    return new Geom_Circle(axes, d->radius);
  }
  return {};
}

Handle(Geom_Surface) PeerSplineSurface(const BSplineSurfaceRecordStruct& d) {
  const int rows = static_cast<int>(d.u.PoleCount()), columns = static_cast<int>(d.v.PoleCount());
  TColgp_Array2OfPnt poles(1, rows, 1, columns);
  TColStd_Array2OfReal weights(1, rows, 1, columns);
  for (int k = 0; k < rows * columns; ++k) {
    const auto index = static_cast<std::size_t>(k);
    // The poles are stored row after row, with v running fastest, while the arrays count from 1.
    // With 5 columns, k = 7 goes to row 2, column 3.
    poles(k / columns + 1, k % columns + 1) = Placement{nullptr}.Point(&d.controlPoints[3 * index]);
    weights(k / columns + 1, k % columns + 1) = d.IsRational() ? d.weights[index] : 1;
  }
  return new Geom_BSplineSurface(poles, weights, ArrayOf(d.u.knots.breakpoints),
                                 ArrayOf(d.v.knots.breakpoints), ArrayOf(d.u.knots.multiplicities),
                                 ArrayOf(d.v.knots.multiplicities), d.u.knots.degree, d.v.knots.degree);
}

Handle(Geom_Surface) MakeSurface(std::int32_t id, const V5ContainerStruct& table) {
  if (const auto* d = GetEntityData<BSplineSurfaceRecordStruct>(id, table)) return PeerSplineSurface(*d);
  if (const auto* d = GetEntityData<PlaneData>(id, table)) {
    return new Geom_Plane(gp_Ax3(AxesOf(d->origin, d->uDirection, d->vDirection)));
  }
  if (const auto* d = GetEntityData<CylinderData>(id, table)) {
    return new Geom_CylindricalSurface(AxesOf(d->origin, d->xAxis, d->yAxis), d->radius);
  }
  if (const auto* d = GetEntityData<ConeData>(id, table)) {
    return new Geom_ConicalSurface(AxesOf(*d), d->HalfAngle(), d->radius);
  }
  if (const auto* d = GetEntityData<SphereData>(id, table))
    return new Geom_SphericalSurface(AxesOf(*d), d->radius);
  if (const auto* d = GetEntityData<TorusData>(id, table)) {
    return new Geom_ToroidalSurface(AxesOf(*d), d->majorRadius, d->minorRadius);
  }
  if (const auto* d = GetEntityData<ProcOffsetSurfaceData>(id, table)) {
    const std::int32_t support = GetRecordFirstChild(id, table);
    const auto basis = PeerSurface(support, table);
    // A twin with u and v exchanged has its normal turned round, so an offset would go to the
    // other side.
    if (basis.IsNull() || GetEntityTypeCode(support, table) == record_type::kRevolve) return {};
    // The last argument drops the constructor's check of continuity, which could otherwise refuse
    // the basis.
    return new Geom_OffsetSurface(basis, d->distance, true);
  }
  const auto* swept = GetEntityData<ProfileRange>(id, table);
  // The profile goes through PeerCurve, so a failure there is a null profile. The test below
  // covers that and a record that is not swept at all.
  const auto profile = swept ? PeerCurve(GetEdgeCurveId(id, table), table) : nullptr;
  if (profile.IsNull()) return {};
  if (const auto* d = GetEntityData<RevolveData>(id, table)) {
    return new Geom_SurfaceOfRevolution(profile, AxesOf(d->origin, d->xAxis, d->yAxis).Axis());
  }
  const gp_XYZ direction = Xyz(GetEntityData<ExtrudeData>(id, table)->direction);
  // The library would scale the direction to length 1, and the parameter along it would no longer
  // match the record.
  if (std::abs(direction.Modulus() - 1) > 1e-12) return {};
  return new Geom_SurfaceOfLinearExtrusion(profile, direction);
}

}  // namespace

Handle(Geom_Curve) PeerCurve(std::int32_t entity, const V5ContainerStruct& table) try {
  return MakeCurve(entity, table);
} catch (const Standard_Failure&) {
  return {};
}

Handle(Geom_Surface) PeerSurface(std::int32_t entity, const V5ContainerStruct& table) try {
  return MakeSurface(entity, table);
} catch (const Standard_Failure&) {
  return {};
}

}  // namespace norvlumo::testing
