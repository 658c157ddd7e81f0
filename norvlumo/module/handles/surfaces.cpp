/*
 * Turns the host's arguments for planes, cylinders, cones, spheres, tori and B-spline surfaces
 * into entities. Each method gives norvlumo::CreateEntity or CreateUnnamed three callbacks, which
 * trace the arguments, build the surface and journal the outcome. Apart from the plane, the
 * arguments are first grouped in a local struct that the build callback uses, while the journal
 * callback reads the host's arguments again, so a change to an argument has to be made in both.
 * The callbacks capture by reference and must therefore have run before the method returns.
 */
#include "norvlumo/api/entities/surfaces.h"

#include "norvlumo/entities/surfaces/analytic_surfaces.h"
#include "norvlumo/entities/surfaces/bspline_surface.h"
#include "norvlumo/entities/surfaces/plane.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/handles/argument_traces.h"
#include "norvlumo/part/geometry/reference_planes.h"

using norvlumo::Trace;
using norvlumo::TraceReals;
using norvlumo::TraceVector;

namespace {

// Only the label of the origin varies: the sphere passes "Center", the cone and the torus
// "Origin". The axis labels are fixed, so the three surfaces share one trace layout.
void TraceFrame(const char* originLabel, const norvlumo::SurfaceFrame& frame) {
  TraceVector(originLabel, frame.origin);
  TraceVector("XVector", frame.x);
  TraceVector("YVector", frame.y);
  TraceVector("ZVector", frame.z);
}

// The second range is one of "Length" or of "GenAngle".
void TraceLimits(const KvWLimit& sweep, const char* label, const KvWLimit& range, bool standAlone) {
  // The sweep comes first, and label is then put into both names of the second range. With
  // "Length" and {0, 2.5} the first line is "StartLength: " followed by 0.00000000, padded with
  // four blanks to a width of 14.
  TraceReals({{"StartSweepAngle", sweep.first}, {"EndSweepAngle", sweep.second}});
  Trace("Start%s: %14.8f\nEnd%s: %14.8f\nFlagOfStandalone: %d\n", label, range.first, label, range.second,
        standAlone);
}

}  // namespace

int CKvWPlanarSurface::CreateEntity(const KvWVector& origin, const KvWVector& uVector,
                                    const KvWVector& vVector, bool datumPlane, const char* name) {
  // journalsStoredName is set for the plane, the sphere and the torus, but not for the cylinder
  // and the cone. A change to how the option is handled therefore reaches just those three.
  return norvlumo::CreateEntity<CPlanarSurface>(
      *this, name, {.journalsStoredName = true},
      [&] {
        Trace("CKvWPlanarSurface::CreateEntity\n");
        TraceVector("Origin", origin);
        TraceVector("UVector", uVector);
        TraceVector("VVector", vVector);
        Trace("DatumPlanFlag: %d\n", datumPlane);
      },
      [&](CPlanarSurface& plane, const char* stored) {
        // The braces rely on the order origin, U, V. All three have the same type, so the compiler
        // would not notice a swap.
        return plane.Create({origin, uVector, vVector}, datumPlane, stored);
      },
      [&](const char* journalled, int result, CCatiaV5File& document) {
        // The host gives no limits for a plane, so the journal entry gets one derived from the
        // document's release. An extent of 1000 gives {-1000, 1000}, used for both directions. The
        // table is indexed by the release itself and needs an entry for each release a document
        // can have.
        const double extent = norvlumo::kModelExtent[document.release];
        const KvWLimit range{-extent, extent};
        CLogFile::PlanarSurface(origin, uVector, vVector, 1.0, 1.0, range, range, datumPlane, journalled,
                                result, document);
      });
}

int CKvWCylindricalSurface::CreateEntity(const KvWPlane& plane, double radius, double startSweepAngle,
                                         double endSweepAngle, double startLength, double endLength,
                                         bool standAlone, const char* name) {
  // Pairs the four loose doubles into two ranges, the sweep angles before the lengths. Angles 0
  // and 3 with lengths 0 and 10 become {0, 3} and {0, 10}. The values are passed on as given:
  // start and end are neither sorted nor compared here.
  const norvlumo::CylinderShape cylinder{
      plane, radius, {startSweepAngle, endSweepAngle}, {startLength, endLength}};
  return norvlumo::CreateEntity<CCylindricalSurface>(
      *this, name, {},
      [&] {
        Trace("CKvWCylindricalSurface::CreateEntity\n");
        TraceVector("OriginOfPlane", plane.origin);
        TraceVector("UVectorOfPlane", plane.uVector);
        TraceVector("VVectorOfPlane", plane.vVector);
        TraceReals({{"Radius", radius}});
        TraceLimits(cylinder.sweep, "Length", cylinder.lengths, standAlone);
      },
      [&](CCylindricalSurface& surface, const char* stored) {
        return surface.Create(cylinder, standAlone, stored);
      },
      [&](const char* journalled, int result, CCatiaV5File& document) {
        // The journal takes the plane and the single start and end values, not the cylinder
        // struct, in the order of the host's parameters.
        CLogFile::CylindricalSurface(plane, radius, startSweepAngle, endSweepAngle, startLength, endLength,
                                     standAlone, journalled, result, document);
      });
}

int CKvWConicalSurface::CreateEntity(const KvWVector& origin, const KvWVector& xVector,
                                     const KvWVector& yVector, const KvWVector& zVector, double slantAngle,
                                     double radius, double startSweepAngle, double endSweepAngle,
                                     double startLength, double endLength, bool standAlone,
                                     const char* name) {
  // The slant angle stands before the radius here, in the host's parameters, in the trace and in
  // the journal. Both are doubles, so a swap in one of these places would compile and go
  // unnoticed.
  const norvlumo::ConeShape cone{{origin, xVector, yVector, zVector},
                                 slantAngle,
                                 radius,
                                 {startSweepAngle, endSweepAngle},
                                 {startLength, endLength}};
  return norvlumo::CreateEntity<CConicalSurface>(
      *this, name, {},
      [&] {
        Trace("CKvWConicalSurface::CreateEntity\n");
        TraceFrame("Origin", cone.frame);
        TraceReals({{"SlantAngle", slantAngle}, {"Radius", radius}});
        TraceLimits(cone.sweep, "Length", cone.lengths, standAlone);
      },
      [&](CConicalSurface& surface, const char* stored) { return surface.Create(cone, standAlone, stored); },
      [&](const char* journalled, int result, CCatiaV5File& document) {
        CLogFile::ConicalSurface(origin, xVector, yVector, zVector, slantAngle, radius, startSweepAngle,
                                 endSweepAngle, startLength, endLength, standAlone, journalled, result,
                                 document);
      });
}

int CKvWSphericalSurface::CreateEntity(const KvWVector& center, const KvWVector& xVector,
                                       const KvWVector& yVector, const KvWVector& zVector, double radius,
                                       double startSweepAngle, double endSweepAngle, double startGenAngle,
                                       double endGenAngle, bool standAlone, const char* name) {
  // The second range is an angle here, not a length. It is stored as latitudes and traced under
  // "GenAngle", so {-1, 1} is printed as StartGenAngle and EndGenAngle.
  const norvlumo::SphereShape sphere{{center, xVector, yVector, zVector},
                                     radius,
                                     {startSweepAngle, endSweepAngle},
                                     {startGenAngle, endGenAngle}};
  return norvlumo::CreateEntity<CSphericalSurface>(
      *this, name, {.journalsStoredName = true},
      [&] {
        Trace("CKvWSphericalSurface::CreateEntity\n");
        TraceFrame("Center", sphere.frame);
        TraceReals({{"Radius", radius}});
        TraceLimits(sphere.sweep, "GenAngle", sphere.latitudes, standAlone);
      },
      [&](CSphericalSurface& surface, const char* stored) {
        return surface.Create(sphere, standAlone, stored);
      },
      [&](const char* journalled, int result, CCatiaV5File& document) {
        CLogFile::SphericalSurface(center, xVector, yVector, zVector, radius, startSweepAngle, endSweepAngle,
                                   startGenAngle, endGenAngle, standAlone, journalled, result, document);
      });
}

int CKvWToroidalSurface::CreateEntity(const KvWVector& origin, const KvWVector& xVector,
                                      const KvWVector& yVector, const KvWVector& zVector, double radius,
                                      double genRadius, double startSweepAngle, double endSweepAngle,
                                      double startGenAngle, double endGenAngle, bool standAlone,
                                      const char* name, bool corePart) {
  // corePart travels inside the shape, while standAlone goes to Create as an argument of its own.
  // Radius comes before genRadius, and both are doubles, so the order has to match the fields of
  // TorusShape.
  const norvlumo::TorusShape torus{
      {origin, xVector, yVector, zVector}, radius,  genRadius, {startSweepAngle, endSweepAngle},
      {startGenAngle, endGenAngle},        corePart};
  return norvlumo::CreateEntity<CToroidalSurface>(
      *this, name, {.journalsStoredName = true},
      [&] {
        Trace("CKvWToroidalSurface::CreateEntity\n");
        TraceFrame("Origin", torus.frame);
        TraceReals({{"Radius", radius}, {"GenRadius", genRadius}});
        TraceLimits(torus.sweep, "GenAngle", torus.tubeAngles, standAlone);
      },
      [&](CToroidalSurface& surface, const char* stored) {
        return surface.Create(torus, standAlone, stored);
      },
      [&](const char* journalled, int result, CCatiaV5File& document) {
        // Here corePart follows the name, as in the host's parameter list, and is not placed next
        // to standAlone.
        CLogFile::ToroidalSurface(origin, xVector, yVector, zVector, radius, genRadius, startSweepAngle,
                                  endSweepAngle, startGenAngle, endGenAngle, standAlone, journalled, corePart,
                                  result, document);
      });
}

int CKvWBSplineSurface::CreateEntity(int uDegree, int uKnotCount, const double* uKnots,
                                     const int* uMultiplicities, int vDegree, int vKnotCount,
                                     const double* vKnots, const int* vMultiplicities, int pointCount,
                                     const KvWVector* points, const double* weights) {
  // Each direction keeps its degree, knot count, knot values and multiplicities together, so trace
  // and build cannot mix the U set with the V set.
  const norvlumo::HostKnots u{uDegree, uKnotCount, uKnots, uMultiplicities};
  const norvlumo::HostKnots v{vDegree, vKnotCount, vKnots, vMultiplicities};
  // The host passes no name for this surface, so the build callback receives the entity alone.
  // keepsFailedEntity is spelled out as false, whereas the unnamed creations in topology.cpp leave
  // it at its default.
  return norvlumo::CreateUnnamed<CBSplineSurface>(
      *this,
      [&] {
        Trace("CKvWBSplineSurface::CreateEntity\n");
        TraceKnots(u, "U_Degree", "NumberOfUKnots");
        TraceKnots(v, "V_Degree", "NumberOfVKnots");
        norvlumo::TraceControlPoints(pointCount, points, weights);
      },
      [&](CBSplineSurface& surface) {
        // The values and multiplicities of each direction are joined only for the build.
        return surface.Create(norvlumo::JoinedKnots(u), norvlumo::JoinedKnots(v), pointCount, points,
                              weights);
      },
      [&](int result, CCatiaV5File& document) {
        // The journal gets the knots as the host gave them, with values and multiplicities apart,
        // and not the joined form used for the build.
        CLogFile::BSplineSurf(uDegree, uKnotCount, uKnots, uMultiplicities, vDegree, vKnotCount, vKnots,
                              vMultiplicities, pointCount, points, weights, result, document);
      },
      /*keepsFailedEntity=*/false);
}
