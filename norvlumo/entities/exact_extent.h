// The box around exact curves and surfaces. What bulges between two of their points counts, too.
#pragma once

#include <array>
#include <functional>
#include <limits>
#include <optional>

#include "norvlumo/api/values/geometry.h"

namespace norvlumo {

// How far the stored box of a thing reaches beyond it.
inline constexpr double kMarginOfBodies = 0.1, kMarginOfCurves = 0.001;

class ExactExtent {
public:
  // Points that no box can hold don't count.
  void Add(const KvWVector& point, const KvWVector& bulge = {});
  void AddCurve(const std::function<KvWVector(double)>& pointAt, const KvWLimit& range);
  // The points within a part of the parameters for which the function is true.
  void AddSurface(const std::function<KvWVector(const KvWLimit&)>& pointAt, const KvWLimit& u,
                  const KvWLimit& v, const std::function<bool(const KvWLimit&)>& isInside);

  // Least and greatest x, then y, then z, as records have them. None around nothing.
  std::optional<std::array<float, 6>> Box(double margin) const;

private:
  static constexpr double kFar = std::numeric_limits<double>::infinity();
  std::array<double, 3> min_{kFar, kFar, kFar}, max_{-kFar, -kFar, -kFar};
};

}  // namespace norvlumo
