// Every curve and surface of a document gives a point; the first few of each type are asked all else.
#include <algorithm>
#include <cmath>
#include <map>

#include "norvlumo/reader.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

// Bounds the cost for documents with many entities, as the full questions are far dearer than one
// point.
constexpr int kAskedOfEachType = 4;

// Halves before it adds, so that two large bounds cannot overflow: 1.5e308 and 1.5e308 give
// 1.5e308, while their sum would be infinite.
double Middle(const ParameterRange& bounds) { return bounds.start / 2 + bounds.end / 2; }

// On a piece of some millimetres, since a damaged curve may be of any length.
void AskPolylines(const CKvCurve& curve, double t) {
  double point[3], tangent[3], found = 0;
  if (curve.Eval(t, point, tangent) != kEvalDone) return;
  // A length of 10 divided by the speed of the curve gives a step in its parameter. A tangent of
  // length 5 gives 2, or 1.5 if the end is only that far away. The small addend avoids a division
  // by zero where the tangent vanishes; the distance to the end then decides. As t is the middle
  // of the bounds, t - reach does not fall below the start.
  const double reach = std::min(std::abs(curve.GetEndParameter() - t),
                                10 / (1e-9 + std::hypot(tangent[0], tangent[1], tangent[2])));
  // The range is lopsided, so the point searched for is not at its middle: with t = 10 and a reach
  // of 2 it runs from 8 to 11.
  if (!curve.ProjectPointInRange(point, t - reach, t + reach / 2, found, 0.001)) return;
  KvPolyline polyline;
  curve.Discretize(t - reach, t + reach / 2, polyline, 1e6, 0.2);
  curve.InvertPoint(point, t + reach / 8, found, 0.001);
  // The assignment sets found to the far end of the piece and passes the variable itself.
  curve.RefineStep(t, found = t + reach, point, 1, 0.1);
}

void AskCurve(const CKvCurve& curve) {
  const double t = Middle(curve.GetBounds());
  // Twelve numbers hold a point and three derivatives of three coordinates each.
  double out[12], low = 0, high = 0;
  curve.EvalDerivatives(t, 3, out);
  // One past the end of the range, to evaluate the curve outside its own bounds.
  curve.Eval(curve.GetEndParameter() + 1, out, out + 3, out + 6, CurveSide::kLeft, EvalKey::kThirdDerivative);
  curve.FromNaturalParameter(curve.ToNaturalParameter(t));
  curve.GetParameterRange(low, high);
  // The inner call finds the span of t, the next its knot index, and the outer one turns the local
  // parameter 0 there back into a parameter of the curve.
  curve.SpanToGlobalParameter(0, curve.SpanToKnotIndex(curve.LocateSpan(t, low)));
  curve.GetSpanCount();
  curve.IsPeriodic();
  AskPolylines(curve, t);
  if (const auto* edge = dynamic_cast<const CKvEdge*>(&curve)) {
    edge->EvalDerivatives2D(t, 3, out);
    edge->GetUVBox(curve.GetStartParameter(), curve.GetEndParameter(), out[0], out[1], out[2], out[3]);
  }
  if (const auto* line = dynamic_cast<const CKvLine*>(&curve)) line->GetLineKind();
  if (const auto* helix = dynamic_cast<const CKvHelix*>(&curve)) {
    helix->GetStartPoint(out);
    helix->GetEndPitch();
    helix->GetTaperAngle();
  }
}

void AskSurface(const CKvSurface& surface) {
  const double u = Middle(surface.GetUBounds()), v = Middle(surface.GetVBounds());
  // Derivatives up to the third in both directions make 4 by 4 vectors of three coordinates, 48
  // numbers.
  double out[48];
  surface.EvalDerivatives(u, v, 3, 3, out);
  surface.Eval(surface.GetUMin(), surface.GetVMax(), out, out + 3, out + 6, nullptr, nullptr, nullptr,
               nullptr, nullptr, out + 9, Quadrant::kHighLow);
  surface.GetParameterTransform(out[0], out[1], out[2], out[3]);
  surface.GetURange(out[0], out[1]);
  surface.GetVRange(out[0], out[1]);
  surface.SpanToGlobalU(0, surface.SpanToKnotIndexU(surface.LocateSpanU(u, out[0])));
  surface.SpanToGlobalV(0, surface.SpanToKnotIndexV(surface.LocateSpanV(v, out[0])));
  surface.IsClosedU();
  surface.IsClosedV();
  if (const auto* fillet = dynamic_cast<const CKvFilletCR*>(&surface)) {
    fillet->ClassifySection(u, 0.001);
    fillet->EvalSectionConic(u, v, out);
  }
  if (const auto* spline = dynamic_cast<const CKvBSplineSurface*>(&surface)) {
    std::int32_t marker = 0;
    spline->GetParameterBox(out[0], out[1], out[2], out[3]);
    spline->GetActiveRanges(marker, marker, out[0], out[1], out[2], out[3]);
  }
}

}  // namespace

// Takes every entity of the document as a curve or else as a surface. Each of these must give a
// point in the middle of its bounds, and failures are counted rather than reported as problems.
void AskGeometry(EntityContext& document, Report& report) {
  std::map<std::int32_t, int> asked;
  std::int64_t curves = 0, surfaces = 0, withoutPoint = 0;
  for (std::int32_t id = 0; id < std::ssize(document.GetRecord().entities); ++id) {
    if (const auto curve = NewCurve(id, &document, nullptr)) {
      ++curves;
      withoutPoint += !curve->PointAt(Middle(curve->GetBounds()));
      // The count goes up before the comparison, so the first four of a type pass with 1 to 4 and
      // the fifth stops at 5. Surfaces use the same map, by their own type number.
      if (++asked[curve->GetType()] <= kAskedOfEachType) AskCurve(*curve);
    } else if (const auto surface = NewSurface(id, &document, nullptr)) {
      ++surfaces;
      withoutPoint += !surface->PointAt(Middle(surface->GetUBounds()), Middle(surface->GetVBounds()));
      if (++asked[surface->GetType()] <= kAskedOfEachType) AskSurface(*surface);
    }
  }
  // A document without geometry gets no such member at all, rather than one full of zeros.
  if (curves + surfaces == 0) return;
  report.Set("geometry",
             Json::Object{{"curves", curves}, {"surfaces", surfaces}, {"withoutPoint", withoutPoint}});
}

}  // namespace norvlumo::testing
