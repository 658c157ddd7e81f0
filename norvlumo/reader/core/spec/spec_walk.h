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

  // No document nests nearly so deep. A damaged one that does would make each of its many objects pay for
  // the whole chain of fathers, so the walk ends there, too.
  static constexpr std::size_t kMostFathers = 256;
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
