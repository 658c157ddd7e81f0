// The curves that wires are made of, each with its record.
#pragma once

#include <cstdint>
#include <optional>
#include <variant>
#include <vector>

#include "norvlumo/entities/exact_extent.h"
#include "norvlumo/entities/knots.h"
#include "norvlumo/part/geometry/brep_records.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {

// origin + t * direction, for t from start to end.
struct LineCurve {
  KvWVector origin;
  KvWVector direction;
  double start = 0.0;
  double end = 0.0;

  // Nothing between a point and itself.
  static std::optional<LineCurve> Between(const KvWVector& from, const KvWVector& to);
  KvWVector PointAt(double parameter) const { return Sum(origin, Scaled(direction, parameter)); }
};

// center + radius cos(angle) u + minor radius sin(angle) v, with the axes as the host gave them.
struct ConicCurve {
  KvWVector center, u, v;
  double radius = 0.0;
  std::optional<double> minorRadius;  // none for a circle
  KvWLimit angles;                    // in degrees

  // 0, or the code of what is wrong with it.
  int Check() const;
  // Where it ends within the distance at which V5 takes two points for one.
  bool IsFull() const;
  // A full one ends exactly 360 after its start.
  ConicCurve WithWholeTurn() const;
  // The same points in the same order, as V5's own have them.
  ConicCurve Rising() const;
  KvWVector PointAt(double degrees) const;
  // The parameter is the angle in radians times this.
  double Scale() const;
  KvWLimit Parameters() const {
    return {ToRadians(angles.first) * Scale(), ToRadians(angles.second) * Scale()};
  }
};

// A B-spline as its host gives it.
struct HostSpline {
  HostKnots knots;
  int pointCount;
  const KvWVector* points;
  const double* weights;  // null unless it is rational

  // 0, or the code of what is wrong with it.
  int Check() const;
};

// A copy of one that has passed its check.
struct SplineCurve {
  explicit SplineCurve(const HostSpline& spline);
  HostKnots Knots() const {
    return {degree, static_cast<int>(knots.size()), knots.data(), multiplicities.data()};
  }

  int degree;
  std::vector<double> knots;
  std::vector<int> multiplicities;
  std::vector<KvWVector> points;
  std::vector<double> weights;
};

using WireCurve = std::variant<LineCurve, ConicCurve, SplineCurve>;

// The parameters at which a curve starts and ends: as an edge curve tells them, and as points do.
struct CurveEnds {
  KvWLimit limits;
  CurveParameter start, end;
};
CurveEnds EndsOf(const WireCurve& curve);

void AddTo(ExactExtent& extent, const WireCurve& curve);
void AppendCurve(GeometryRecords& records, std::uint32_t id, const WireCurve& curve);

}  // namespace norvlumo
