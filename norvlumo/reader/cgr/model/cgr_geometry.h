// Vectors, matrices and bounding volumes of a CGR. Lengths are millimetres.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/lists.h"

using CgrVector = std::array<float, 3>;
// Row by row.
using CgrPlacement = std::array<float, 16>;

inline constexpr CgrPlacement kCgrIdentity{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

class NORVLUMO_API CKvBoundingSphere : public CKvObject {
public:
  CKvBoundingSphere() = default;
  CKvBoundingSphere(float firstValue, float secondValue, const CgrVector& center)
      : firstValue_(firstValue), secondValue_(secondValue), center_(center) {}

  // The radius.
  float GetFirstValue() const { return firstValue_; }
  // As stored.
  float GetSecondValue() const { return secondValue_; }
  const float* GetCenter() const { return center_.data(); }
  // The same two, as the spheres of annotations name them.
  float GetFirstScalar() const { return firstValue_; }
  float GetSecondScalar() const { return secondValue_; }

private:
  float firstValue_ = 0;
  float secondValue_ = 0;
  CgrVector center_{};
};

// A box and a sphere around a face or a section of a pipe. All zeros stand for no bounds.
class NORVLUMO_API CKv3DBoundingGeomPrim : public CKvObject {
public:
  // In the order of the queries.
  explicit CKv3DBoundingGeomPrim(const std::array<float, 10>& values) : values_(values) {}

  const float* GetBoxCenter() const { return &values_[0]; }
  // Half the extents of the box.
  const float* GetBoxDimensions() const { return &values_[3]; }
  const float* GetSphereCenter() const { return &values_[6]; }
  float GetSphereRadius() const { return values_[9]; }

private:
  std::array<float, 10> values_;
};

namespace norvlumo {

inline CgrPlacement MultiplyFlatMatrix(const CgrPlacement& left, const CgrPlacement& right) {
  CgrPlacement product{};
  for (std::size_t row = 0; row < 16; row += 4) {
    for (std::size_t column = 0; column < 4; ++column) {
      for (std::size_t k = 0; k < 4; ++k) product[row + column] += left[row + k] * right[4 * k + column];
    }
  }
  return product;
}

// Both give null for an index outside the list.
template <typename List>
auto PointeeAt(List& list, std::int64_t index) {
  const auto* owner = ElementAt(list, index);
  return owner == nullptr ? nullptr : owner->get();
}
inline const float* TripleAt(const std::vector<float>& triples, std::int64_t index) {
  return ElementAt(triples, 3 * index);
}

}  // namespace norvlumo
