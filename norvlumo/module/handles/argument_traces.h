// The lines in which the session log tells the arguments of handles.
#pragma once

#include <initializer_list>
#include <utility>

#include "norvlumo/entities/knots.h"
#include "norvlumo/module/handles/handle_frame.h"

namespace norvlumo {

inline void TraceVector(const char* label, const KvWVector& vector) {
  Trace("%s: %14.8f %14.8f %14.8f\n", label, vector.x, vector.y, vector.z);
}

inline void TracePair(const char* label, const KvWLimit& pair) {
  Trace("%s: %14.8f %14.8f\n", label, pair.first, pair.second);
}

inline void TraceReals(std::initializer_list<std::pair<const char*, double>> values) {
  for (const auto& [label, value] : values) Trace("%s: %14.8f\n", label, value);
}

inline void TraceIds(const char* countLabel, int count, const int* ids) {
  Trace("%s: %d\n", countLabel, count);
  for (const int id : HostItems(ids, count)) Trace("\t%d\n", id);
}

inline void TraceKnots(const HostKnots& knots, const char* degreeLabel = "Degree",
                       const char* countLabel = "NumberOfKnots") {
  Trace("%s: %d\n%s: %d\n", degreeLabel, knots.degree, countLabel, knots.count);
  for (int i = 0; knots.HasArrays() && i < knots.count; ++i) {
    Trace("\t%14.8f\t%d\n", knots.values[i], knots.multiplicities[i]);
  }
}

inline void TraceCoordinates(const KvWVector& point) {
  Trace("\t%14.8f %14.8f %14.8f", point.x, point.y, point.z);
}
inline void TraceCoordinates(const KvWLimit& point) { Trace("\t%14.8f %14.8f", point.first, point.second); }

template <typename Point>
void TraceControlPoints(int count, const Point* points, const double* weights) {
  Trace("Rational: %d\nNumberOfCtrlPoints: %d\n", weights != nullptr, count);
  for (const Point& point : HostItems(points, count)) {
    TraceCoordinates(point);
    if (weights != nullptr) Trace(" %14.8f", *weights++);
    Trace("\n");
  }
}

}  // namespace norvlumo
