/*
 * Answers questions about spans from the knots where there are some, and otherwise from the reason
 * they are missing, so callers need no branch of their own. Without knots, Locate returns Count()
 * and writes local only for kOneSpan.
 */
#include "norvlumo/reader/geometry/span_table.h"

namespace norvlumo {

std::int32_t SpanTable::Count() const {
  if (knots_) return knots_->SpanCount();
  if (reason_ == Without::kOneSpan) return 1;
  return reason_ == Without::kNoBasisCurve ? kNotFound : 0;
}

std::int32_t SpanTable::Locate(double parameter, double& local) const {
  if (!knots_) {
    if (reason_ == Without::kOneSpan) local = parameter;
    return Count();
  }
  const auto position = LocateBreakpointSpan(knots_->breakpoints, parameter, CurveSide::kAny, beyond_);
  local = position.local;
  return position.span;
}

double SpanTable::ToGlobal(double local, std::int32_t knotIndex) const {
  if (knots_) return knots_->SpanToGlobalParameter(local, knotIndex);
  if (reason_ == Without::kOneSpan) return local;
  return reason_ == Without::kNoBasisCurve ? kMissingReal : 0;
}

// Without knots, kOneSpan and kNoSupport hand the span back unchanged, while kNoRecord gives 0 and
// kNoBasisCurve gives kNotFound, both through Count().
std::int32_t SpanTable::KnotIndex(std::int32_t span) const {
  if (knots_) return knots_->SpanToKnotIndex(span);
  return reason_ == Without::kOneSpan || reason_ == Without::kNoSupport ? span : Count();
}

std::span<const double> SpanTable::Breakpoints() const {
  return knots_ ? std::span(knots_->breakpoints) : std::span<const double>();
}

}  // namespace norvlumo
