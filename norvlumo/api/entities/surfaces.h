// Surfaces. A bare one carries pcurves and faces (see topology.h); it has no name and no attributes. One that
// stands alone is a sheet between its limits, or a datum plane: CreateEntity gives the id of that, and -12001
// when the handle was made for a part body.
//
// A bare surface may be wider than its face, and must be where the face spans less than a surface may.
// Surfaces of revolution and of extrusion come as B-splines.
//
// Angles are radians. The sweep runs about the z axis, from the x axis towards the y axis, and ends after
// its start, also beyond 2 pi. One that stands alone makes one turn at most, also around its tube, and its
// latitudes end at pi / 2: else the code of its kind. Axes are taken as they are given: they should be
// orthogonal and of unit length. The normal of a surface is the direction of u times that of v.
//
// A cylinder, cone, sphere or torus that reaches too far, or has an axis of zeros, is refused with the code
// of its kind, and such a plane with -1. But the lengths of bare ones may be unbounded, as kernels have them.
#pragma once

#include "norvlumo/api/entities/entity.h"

// (u, v) is origin + u * uVector + v * vVector.
class NORVLUMO_API CKvWPlanarSurface : public CKvWSurface {
public:
  int CreateEntity(const KvWVector& origin, const KvWVector& uVector, const KvWVector& vVector,
                   bool datumPlane, const char* name);

  using CKvWEntity::AddToSelectionSet;
  using CKvWEntity::SetColor;
  using CKvWEntity::SetCurveLineThickness;
  using CKvWEntity::SetCurveLineType;
  using CKvWEntity::SetLayer;
  using CKvWEntity::SetParameter;
  using CKvWEntity::SetPublication;
  using CKvWEntity::SetVisibility;
};

namespace norvlumo {

// The attributes of the surfaces that stand alone as sheets.
class NORVLUMO_API RoundSurfaceHandle : public CKvWSurface {
public:
  using CKvWEntity::AddToSelectionSet;
  using CKvWEntity::SetColor;
  using CKvWEntity::SetEdgeLineThickness;
  using CKvWEntity::SetEdgeLineType;
  using CKvWEntity::SetLayer;
  using CKvWEntity::SetMaterial;
  using CKvWEntity::SetPublication;
  using CKvWEntity::SetVisibility;
};

}  // namespace norvlumo

// u is radius * sweep angle, v the length along uVector times vVector: the frame of a cylinder is
// right-handed, while the others take all three axes. Where a mirrored part has a left-handed one, negate v
// and the lengths.
class NORVLUMO_API CKvWCylindricalSurface : public norvlumo::RoundSurfaceHandle {
public:
  // -5024 for a radius below 0.001, a sweep below 0.1 degrees, one that starts below 0 (add a full turn), or
  // lengths that do not rise.
  int CreateEntity(const KvWPlane& plane, double radius, double startSweepAngle, double endSweepAngle,
                   double startLength, double endLength, bool standAlone, const char* name);
};

// u is the sweep angle, v the length along the side: there the cone has the radius + v * sin(slantAngle), at
// the height v * cos(slantAngle).
class NORVLUMO_API CKvWConicalSurface : public norvlumo::RoundSurfaceHandle {
public:
  // The slant angle is that between side and axis, above 0 and below pi. -5025 for another, a negative
  // radius, a sweep below 0.01 degrees, or one that starts below 0 (add a full turn). In session mode a sheet
  // of radius 0 starts at the apex.
  int CreateEntity(const KvWVector& origin, const KvWVector& xVector, const KvWVector& yVector,
                   const KvWVector& zVector, double slantAngle, double radius, double startSweepAngle,
                   double endSweepAngle, double startLength, double endLength, bool standAlone,
                   const char* name);
};

// u is radius * sweep angle, v radius * latitude, which the generator angles limit.
class NORVLUMO_API CKvWSphericalSurface : public norvlumo::RoundSurfaceHandle {
public:
  // -5026 for a radius below 0.001 or a sweep below 0.1 degrees.
  int CreateEntity(const KvWVector& center, const KvWVector& xVector, const KvWVector& yVector,
                   const KvWVector& zVector, double radius, double startSweepAngle, double endSweepAngle,
                   double startGenAngle, double endGenAngle, bool standAlone, const char* name);
};

// u is radius * sweep angle, v genRadius * the angle around the tube, from its outer equator towards the z
// axis.
class NORVLUMO_API CKvWToroidalSurface : public norvlumo::RoundSurfaceHandle {
public:
  // Of a tube that crosses the axis, the core part is what lies beyond it. -5027 for radii or arcs below
  // 0.001.
  int CreateEntity(const KvWVector& origin, const KvWVector& xVector, const KvWVector& yVector,
                   const KvWVector& zVector, double radius, double genRadius, double startSweepAngle,
                   double endSweepAngle, double startGenAngle, double endGenAngle, bool standAlone,
                   const char* name, bool corePart);
};

// Always bare. u and v are the values of the knots, which are given as for CKvWBSpline3D. It ends with them,
// also where it closes. So a face of a sheet that crosses the seam loses what lies beyond it: make two.
class NORVLUMO_API CKvWBSplineSurface : public CKvWSurface {
public:
  // The points, and the weights if there are any, have a row along v for each position in u. -5021 when they
  // do not fit the knots, for weights that are all 0, and for knots that fall or count more than degree + 1
  // times.
  int CreateEntity(int uDegree, int uKnotCount, const double* uKnots, const int* uMultiplicities, int vDegree,
                   int vKnotCount, const double* vKnots, const int* vMultiplicities, int pointCount,
                   const KvWVector* points, const double* weights);
};
