// Where the vertices of a segment lie on its curve. Most points store that; for the others it is searched by
// distance, from the most likely parameter to the least.
#pragma once

#include <optional>

#include "norvlumo/reader/geometry/surfaces/kv_surface.h"
#include "norvlumo/reader/topology/kv_curve_segment.h"

namespace norvlumo {

double ParameterOfStored(const SpanParameter& stored, const CKvCurve& curve);
// Nothing also for the missing parameter.
std::optional<Coordinates> PointOnCurve(const CKvCurve& curve, double parameter);

// Whether a step in (u, v) leads around a surface, back to the same point.
bool LeadsAround(const CKvSurface& surface, const UvCoordinates& from, const UvCoordinates& step);

// Where two parameters fit, an end for a loop's table keeps both, for the loop to choose.
enum class EndUse { kAlone, kForTable };
// Status, parameter and alternative. The curve is the segment's, or null.
SegmentEnd FindSegmentEnd(const CKvCurveSegment& segment, const CKvCurve* curve, bool isEnd, EndUse use);

// Both ends for a loop's table; see CKvCurveSegment::ComputeEndData.
std::int32_t FindSegmentEnds(const CKvCurveSegment& segment, const CKvCurve* curve, SegmentEndStruct& ends);

// See CKvCurveSegment::AdjustParameters.
std::int32_t AdjustParameters(const CKvCurveSegment& segment, const CKvCurve* curve, double& start,
                              double& end);
// Makes two ends that were found one by one those of the piece that the segment covers.
void AdjustSegmentEnds(const CKvCurveSegment& segment, const CKvCurve* curve, SegmentEndStruct& ends);

}  // namespace norvlumo
