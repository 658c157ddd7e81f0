// A curve of a part. An edge can be a piece of one, between the parameters of its CKvCurveSegment:
//
//   const auto curve = segment.CreateCurve();
//   KvPolyline polyline;
//   curve->Discretize(segment.GetStartParameter(), segment.GetEndParameter(), polyline, 1e6, 0.01);
//
// Evaluations, bounds and projections use the curve parameter; points and links of the document refer to
// the natural one. A parameter that cannot be had is -1e38. Outputs that are pointers may be null.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "norvlumo/numerics/derivatives.h"
#include "norvlumo/numerics/differences.h"
#include "norvlumo/reader/brep/kv_entity.h"
#include "norvlumo/reader/brep/records/record_values.h"
#include "norvlumo/reader/geometry/evaluation.h"
#include "norvlumo/reader/geometry/span_table.h"

// As many parameters as points.
struct KvPolyline {
  std::vector<double> parameters;
  std::vector<Coordinates> points;
};

class NORVLUMO_API CKvCurve : public CKvEntity {
public:
  using PointDerivatives = norvlumo::numerics::Derivatives<norvlumo::numerics::Vec3>;

  using CKvEntity::CKvEntity;

  // Writes order + 1 vectors, the point first; zeros on a failure other than of the order. B-splines stop
  // at both ends of their knots, Hermite curves and piecewise laws at the far one.
  EvalStatus EvalDerivatives(double t, std::int32_t order, double* out, CurveSide side = CurveSide::kAny,
                             EvalKey key = EvalKey::kNone) const;
  // Continues the end pieces, except of edge B-splines and, without a side, of edge polynomials. With
  // kThirdDerivative, `second` has room for the third derivative after it. A failure writes nothing.
  EvalStatus Eval(double t, double* point, double* first = nullptr, double* second = nullptr,
                  CurveSide side = CurveSide::kAny, EvalKey key = EvalKey::kNone) const;
  std::optional<Coordinates> PointAt(double t) const;

  double GetStartParameter() const { return GetBounds().start; }
  double GetEndParameter() const { return GetBounds().end; }
  virtual norvlumo::ParameterRange GetBounds() const = 0;
  // Where the curve is defined, ascending. False, with -1e7 and 1e7, where that is everywhere.
  virtual bool GetParameterRange(double& minimum, double& maximum) const;

  // An increment is a difference of parameters or a derivative: it is scaled, but not shifted.
  virtual double ToNaturalParameter(double t, bool /*isIncrement*/ = false) const { return t; }
  virtual double FromNaturalParameter(double natural, bool /*isIncrement*/ = false) const { return natural; }
  // The conversion is not linear.
  virtual bool NeedsParameterConversion() const { return false; }

  // Spans count from 1, and a local parameter from the start of its span. A curve without knots is one
  // span that starts at 0. A stored span becomes the argument of SpanToGlobalParameter by SpanToKnotIndex.
  std::int32_t GetSpanCount() const;
  std::int32_t LocateSpan(double t, double& local) const;
  double SpanToGlobalParameter(double local, std::int32_t span) const;
  std::int32_t SpanToKnotIndex(std::int32_t span) const;

  // The ends lie within 1e-4 of each other; for a periodic curve the first derivatives do too.
  bool IsClosed() const;
  bool IsPeriodic() const;
  // True for a CKvEdge.
  virtual bool IsOnSurface() const { return false; }

  // The parameter at which the curve passes within the tolerance of a point, searched from `start`. This and
  // the next two take any place within the tolerance, or none: the nearest one to a point more than 0.1 mm
  // off the curve is found on the polyline of Discretize.
  bool InvertPoint(const double* point, double start, double& t, double tolerance) const;
  // The same without a start. Failing that, the nearest point is accepted up to a distance of 0.1. The answer
  // can lie up to 0.1 mm beyond the range, and farther on a straight curve.
  bool ProjectPointInRange(const double* point, double t0, double t1, double& t, double tolerance) const;
  // Between the bounds; lines, and edge lines on planes, have none here and keep to the tolerance.
  virtual bool ProjectPoint(const double* point, double& t, double tolerance) const;

  // A polyline from t0 to t1 from which the curve departs by no more than the sag. 0, or kNotFound for a
  // length or sag that is not positive, a failing evaluation, more than four million points (also when a span
  // begins at twice that rate), or a curve that no halving of its chords brings within the sag.
  std::int32_t Discretize(double t0, double t1, KvPolyline& polyline, double maxChordLength,
                          double sag) const;
  // Shortens the step from t to `next` until its chord would do for Discretize, and writes the point at its
  // end. 1 if it stays, 0 if it was shortened, else kNotFound.
  std::int32_t RefineStep(double t, double& next, double* nextPoint, double maxChordLength, double sag) const;

  // Derivatives by differences of points inside `range` (two values; null for GetParameterRange), or with
  // `withinSpan` inside the knot interval of a B-spline. The scheme serves where no other fits. An output
  // without an estimate stays as it is. 1; 0 on failure; 2 where the third has no room for its steps.
  std::int32_t EvalNumericDerivatives(double t, const double* range, double* first, double* second,
                                      double* third, double step, norvlumo::numerics::Scheme scheme,
                                      bool withinSpan) const;

  // For the library. The one evaluator of a class fills the orders of `out`, which comes as zeros.
  virtual EvalStatus Evaluate(double t, CurveSide side, norvlumo::EvalMode mode,
                              PointDerivatives& out) const = 0;
  // The conversion of a function, by the chain rule where it is not linear.
  virtual norvlumo::ParameterDerivatives FromNaturalDerivatives(
      const norvlumo::ParameterDerivatives& natural) const;
  virtual norvlumo::SpanTable Spans() const { return norvlumo::SpanTable(); }
  // Point and first derivative, as Eval gives them.
  struct Sample {
    double t;
    norvlumo::numerics::Vec3 point, tangent;
  };
  std::optional<Sample> SampleAt(double t, CurveSide side = CurveSide::kAny) const;

protected:
  // The order that the outputs of Eval ask for.
  static int OrderOfOutputs(const double* first, const double* second, EvalKey key) {
    return second ? (key == EvalKey::kThirdDerivative ? 3 : 2) : first ? 1 : 0;
  }
  // Closed form for the line origin + t direction.
  static bool ProjectOnLine(const double* point, const Sample& atZero, double& t, double tolerance);
};

namespace norvlumo {

inline std::optional<numerics::Vec3> CurvePoint(const CKvCurve& curve, double t) {
  const auto point = curve.PointAt(t);
  return point ? std::optional(numerics::ToVec3(*point)) : std::nullopt;
}

// What Discretize does, with a limit on the points beside those at breakpoints.
bool DiscretizeCurve(const CKvCurve& curve, double t0, double t1, double maxChordLength, double sag,
                     std::size_t mostPoints, KvPolyline& polyline);

}  // namespace norvlumo
