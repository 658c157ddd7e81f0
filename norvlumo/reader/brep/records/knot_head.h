// What the records of piecewise curves and surfaces begin with, once for each direction, and the table of
// values that the Hermite ones continue with.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "norvlumo/reader/brep/records/record_values.h"

namespace norvlumo {

// Spans are counted from 1: span i lies between breakpoints[i - 1] and breakpoints[i].
struct KnotHead {
  std::int32_t degree = 0;
  std::int32_t indexOffset = 0;              // spans before the first that the record counts as its own
  std::vector<double> breakpoints;           // at least two; ascending in sound records
  std::vector<std::int32_t> multiplicities;  // one for each breakpoint, at least 1

  std::int32_t SpanCount() const { return static_cast<std::int32_t>(breakpoints.size()) - 1; }
  double First() const { return breakpoints.front(); }
  double Last() const { return breakpoints.back(); }
  double LastSpanLength() const { return Last() - breakpoints[breakpoints.size() - 2]; }
  std::int32_t SpanToKnotIndex(std::int32_t span) const;
  // An index outside the spans gives the first or the last breakpoint.
  double SpanToGlobalParameter(double local, std::int32_t knotIndex) const;

  // Each breakpoint as often as its multiplicity tells.
  std::int64_t FullKnotCount() const;
  std::vector<double> FullKnots() const;
  // Of a B-spline on these knots.
  std::int64_t PoleCount() const { return FullKnotCount() - degree - 1; }
};

// Quantities at every breakpoint, with their first and perhaps their second derivatives.
struct HermiteTable {
  std::size_t quantityCount = 0;
  std::size_t breakpointCount = 0;
  std::vector<double> numbers;  // by order, then breakpoint, then quantity

  bool HasSecondDerivatives() const { return numbers.size() > 2 * breakpointCount * quantityCount; }
  // All quantities of one breakpoint, which is counted from 0.
  const double* Row(std::size_t order, std::size_t breakpoint) const {
    return numbers.data() + (order * breakpointCount + breakpoint) * quantityCount;
  }
  double At(std::size_t order, std::size_t breakpoint, std::size_t quantity) const {
    return Row(order, breakpoint)[quantity];
  }
};

struct StoredKnotHead {
  KnotHead head;
  bool isImplied = false;  // the multiplicities were not stored
};
// The least degree is that of the kind of record; a lower one is raised to it.
StoredKnotHead ReadKnotHead(RecordCursor& bytes, std::int32_t leastDegree = 0);
// The number of poles that the bytes must hold, with so many bytes for each.
std::size_t CheckedPoleCount(const KnotHead& head, RecordCursor& bytes, std::size_t bytesOfPole);
// Curves store one quantity after the other; surfaces store as the table does, always with three orders.
HermiteTable ReadCurveTable(RecordCursor& bytes, std::size_t quantityCount, std::size_t valueCount);
HermiteTable ReadSurfaceTable(RecordCursor& bytes, std::size_t quantityCount, std::size_t valueCount);

}  // namespace norvlumo
