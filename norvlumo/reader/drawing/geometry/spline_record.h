// From the features of a sketched spline to a record of the geometry.
#pragma once

#include <optional>

#include "norvlumo/reader/core/container/container_record.h"
#include "norvlumo/reader/core/spec/spec_object.h"
#include "norvlumo/reader/drawing/view_transform.h"

namespace norvlumo::drawing {

// Of one of the spline's points: the direction of the first sketch element that it lists.
std::optional<DrwPoint> ReadSplineTangent(const CKvSpecObject* point);

// Appends the B-spline through its points, and gives it. Null, and nothing is appended, where a point is
// unusable or InterpolateSpline refuses. The records of the table may move, their decoded data do not.
const EntityRecord* ConvertSplineToBSpline(const CKvSpecObject* spline, V5ContainerStruct& table);

}  // namespace norvlumo::drawing
