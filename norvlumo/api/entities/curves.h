// Curves in space. Their angles are degrees, counted from the first axis towards the second. Those of an
// ellipse are parameters, not directions: 45 degrees on one of 20 x 10 is (14.1, 7.1). Axes are taken as they
// are given: they should be orthogonal and of unit length.
#pragma once

#include "norvlumo/api/entities/entity.h"

// A circle, when the angles are 360 apart but for rounding, or an arc. One that ends below its start runs
// backwards: the arc from 270 through 0 to 90 ends at 450. -5022 for a radius below 0.001, a shorter arc than
// that, or an axis of zeros.
class NORVLUMO_API CKvWCircle3D : public norvlumo::SpaceCurveHandle {
public:
  // Of the plane only the two axes count.
  int CreateEntity(const KvWVector& center, const KvWPlane& plane, double radius, double startAngle,
                   double endAngle, const char* name);
  // Adds a line without end through the centre, from V5R12. It stays when the circle hides. -5211 for an
  // unknown type, or a reference direction that is zero or leaves the circle's plane.
  int SetAxisLine(KvWAxisLine* axisLine);
};

class NORVLUMO_API CKvWEllipse3D : public norvlumo::SpaceCurveHandle {
public:
  // It starts at 0 or more and below 360 (else -5030), and ends up to 360 later (-5031). The minor radius is
  // at least 0.001 and at most the major one (-5032); -5033 for an arc that is too short, or an axis of
  // zeros.
  int CreateEntity(const KvWVector& center, const KvWVector& majorAxis, const KvWVector& minorAxis,
                   double majorRadius, double minorRadius, double startAngle, double endAngle,
                   const char* name);
};

class NORVLUMO_API CKvWBSpline3D : public norvlumo::SpaceCurveHandle {
public:
  // Rising knots, each with its multiplicity. A value may stand in several places in a row, as in 0 0 0 1 1 1
  // with multiplicities of 1: it is one knot, and its multiplicities add up. There are at most 32,768 knots.
  // Each counts from 1 to degree + 1 times, together degree + 1 + the number of points (else -5020). Weights
  // are null, or one for each point, not all of them 0; points are not multiplied by them. -5012, -5013 and
  // -5014 for a bad degree, knot count and point count.
  int CreateEntity(int degree, int knotCount, const double* knots, const int* multiplicities, int pointCount,
                   const KvWVector* points, const double* weights, const char* name);
};

// A chain of segments, each of which is taken to start where the one before it ends.
class NORVLUMO_API CKvWCompositeCurve : public norvlumo::SpaceCurveHandle {
public:
  // Each adds a segment and gives 0, or the code with which the curve of its kind would be refused.
  int AddLineData(const KvWVector& start, const KvWVector& end);
  int AddCircleData(const KvWVector& center, const KvWPlane& plane, double radius, double startAngle,
                    double endAngle);
  int AddEllipseData(const KvWVector& center, const KvWVector& majorAxis, const KvWVector& minorAxis,
                     double majorRadius, double minorRadius, double startAngle, double endAngle);
  int AddBSplineData(int degree, int knotCount, const double* knots, const int* multiplicities,
                     int pointCount, const KvWVector* points, const double* weights);

  // Of the segments since its last call; right after a success, the same chain once more. -5029 for
  // fewer than two. A closed curve ends where it starts. Below V5R20 it has at most 65,535 segments, an open
  // one two less (-11000).
  int CreateEntity(const char* name, bool closed);
};
