// What holds for every curve and surface, whether real or made by hand. Each gives by how much it is missed.
#pragma once

#include "norvlumo/reader.h"

namespace norvlumo::testing {

// A parameter that lies well inside a span, and the length of that span, cut to the bounds.
struct InsideSpan {
  double t, room;
};
InsideSpan PlaceInsideSpan(const ParameterRange& bounds, const SpanTable& spans);

// Of each derivative up to the third from the difference of the order below, as a share of its size.
double DerivativeError(const CKvCurve& curve, const InsideSpan& at);
double DerivativeError(const CKvSurface& surface, const InsideSpan& u, const InsideSpan& v);

// Of the conversions there and back.
double ConversionError(const CKvCurve& curve, double t);
double ConversionError(const CKvSurface& surface, double u, double v);

// How far 100 points lie outside the box, and how far it reaches beyond them as a share of its size.
struct BoxError {
  double outside, loose;
};
BoxError UVBoxError(const CKvEdge& edge, const ParameterRange& piece);

// The most that the curve departs from its polyline.
double Sag(const CKvCurve& curve, const ParameterRange& piece, double wanted);

// Between a point of the curve and the one that it projects onto.
double ProjectionError(const CKvCurve& curve, const ParameterRange& piece, double share, double tolerance);

}  // namespace norvlumo::testing
