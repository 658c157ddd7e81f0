// A walk from object to object, mostly from son to father. A damaged document can link its objects in a
// circle; there the walk ends as it does at a missing object, after a few rounds at most.
//
//   for (SpecWalk at(object); at; at.Up()) Look(at);
#pragma once

#include <cstddef>

#include "norvlumo/reader/core/spec/spec_object.h"

class SpecWalk {
public:
  explicit SpecWalk(const CKvSpecObject* start) : at_(start), mark_(start) {}

  // Null at the end.
  operator const CKvSpecObject*() const { return at_; }

  // Real documents nest some thirty deep. A damaged one could make each of its many objects pay for a chain
  // of fathers as long as the file, so a walk upwards ends after so many, too.
  static constexpr std::size_t kMostFathers = 1024;
  void Up() { MoveTo(steps_ < kMostFathers ? CKvSpecObject::GetFather(at_) : nullptr); }
  // The mark follows at doubling distances, so that it comes to lie in any circle and is met again.
  void MoveTo(const CKvSpecObject* next) {
    at_ = next == mark_ ? nullptr : next;
    if (++steps_ < stride_) return;
    mark_ = at_;
    stride_ *= 2;
  }

private:
  const CKvSpecObject* at_;
  const CKvSpecObject* mark_;
  std::size_t steps_ = 0;
  std::size_t stride_ = 1;
};

inline bool IsPart(const CKvSpecObject* object) {
  return CKvSpecObject::IsOfType(object, spec_type::kMechanicalPart);
}

// The object itself or its nearest ancestor that passes the test; null when none does.
template <typename Test>
const CKvSpecObject* FindUpwards(const CKvSpecObject* object, Test passes) {
  SpecWalk at(object);
  while (at && !passes(at)) at.Up();
  return at;
}
