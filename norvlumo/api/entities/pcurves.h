// Pcurves: curves in the (u, v) space of a bare surface, by which edges bound its faces. See surfaces.h for
// what u and v are, and topology.h for what follows. -5045 when the id is not that of a surface.
#pragma once

#include "norvlumo/api/entities/entity.h"

// origin + t * scale * direction, for t within the limits: the length, if direction and scale are 1 long.
class NORVLUMO_API CKvWEdgeLine : public CKvWPcurve {
public:
  int CreateEntity(int surface, const KvWLimit& origin, const KvWLimit& direction, const KvWLimit& limits,
                   double scale);
};

// Its angles are radians; its parameter, as edge curves give it, is radius * angle.
class NORVLUMO_API CKvWEdgeArc : public CKvWPcurve {
public:
  // The patches are the numbers of the surface's spans in which the centre lies, and from whose start it
  // counts: 1 and 1 unless it is a B-spline. The scale is 1, or else the arc's angles are its parameters
  // times the scale / radius. They may be negative, fall, or pass a full turn. -5022 for a radius below 0.001
  // or an arc shorter than 0.058 along itself, which a spline can be.
  int CreateEntity(int surface, KvWLimit center, KvWLimit patches, double radius, KvWLimit angles,
                   double scale);
};

// A cubic spline through a point at each knot, with its tangent there, whatever its degree: take 3, and the
// multiplicities 4, 2, ..., 2, 4. Its parameter is that of the knots. The tangents are derivatives by it:
// those of unit length flatten the curve, unless the knots count lengths.
class NORVLUMO_API CKvWEdgeSpline : public CKvWPcurve {
public:
  // -5012 for a degree below 1, -5013 for fewer than 2 or more than 32,768 knots, -5023 for another number of
  // points, and for knots that fall or count more than degree + 1 times. As for CKvWBSpline3D, a value that
  // stands in several places in a row is one knot.
  int CreateEntity(int surface, int degree, int knotCount, const double* knots, const int* multiplicities,
                   int pointCount, const double* uValues, const double* vValues, const double* uTangents,
                   const double* vTangents);
};

// A B-spline, given like CKvWBSpline3D, of which the stretch between the limits is used.
class NORVLUMO_API CKvWEdgeNURBS : public CKvWPcurve {
public:
  // -5012 and -5013 as above; -5028 for knots that fall or count more than degree + 1 times, for points that
  // do not fit them, and for weights that are all 0.
  int CreateEntity(int surface, int degree, int knotCount, const double* knots, const int* multiplicities,
                   int pointCount, const KvWLimit* points, const KvWLimit& limits, const double* weights);
};
