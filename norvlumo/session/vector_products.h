// The products of two vectors.
#pragma once

#include "norvlumo/api/values/geometry.h"

namespace norvlumo {

constexpr double Dot(const KvWVector& a, const KvWVector& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr KvWVector Cross(const KvWVector& a, const KvWVector& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

}  // namespace norvlumo
