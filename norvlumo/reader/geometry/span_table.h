// The spans of one parameter of a curve or surface, counted from 1.
#pragma once

#include <cstdint>
#include <span>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/brep/records/knot_head.h"
#include "norvlumo/reader/geometry/evaluation.h"

namespace norvlumo {

class NORVLUMO_API SpanTable {
public:
  // Why there are no knots; each reason has its own answers.
  enum class Without { kOneSpan, kNoRecord, kNoBasisCurve, kNoSupport };

  explicit SpanTable(Without reason = Without::kOneSpan) : reason_(reason) {}
  // Null stands for a missing record.
  explicit SpanTable(const KnotHead* knots, numerics::Beyond beyond = numerics::Beyond::kExtend)
      : knots_(knots), beyond_(beyond) {}

  std::int32_t Count() const;
  std::int32_t Locate(double parameter, double& local) const;
  double ToGlobal(double local, std::int32_t knotIndex) const;
  std::int32_t KnotIndex(std::int32_t span) const;
  // Empty without knots.
  std::span<const double> Breakpoints() const;

private:
  const KnotHead* knots_ = nullptr;
  numerics::Beyond beyond_ = numerics::Beyond::kExtend;
  Without reason_ = Without::kNoRecord;
};

}  // namespace norvlumo
