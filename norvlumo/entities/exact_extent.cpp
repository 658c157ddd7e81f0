#include "norvlumo/entities/exact_extent.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

constexpr double kFlat = 0.001;

double At(const KvWLimit& range, int step, int steps) {
  return std::lerp(range.first, range.second, static_cast<double>(step) / steps);
}

// How far a curve may pass between a point and its neighbours: an eighth of its second difference.
KvWVector BulgeAt(const KvWVector& before, const KvWVector& point, const KvWVector& after) {
  const KvWVector bend = Scaled(Sum(Sum(before, after), Scaled(point, -2)), 0.125);
  return {std::abs(bend.x), std::abs(bend.y), std::abs(bend.z)};
}

}  // namespace

void ExactExtent::Add(const KvWVector& point, const KvWVector& bulge) {
  const double place[] = {point.x, point.y, point.z}, beyond[] = {bulge.x, bulge.y, bulge.z};
  for (std::size_t axis = 0; axis < 3; ++axis) {
    if (!(std::abs(place[axis]) + beyond[axis] < std::numeric_limits<float>::max())) continue;
    min_[axis] = std::min(min_[axis], place[axis] - beyond[axis]);
    max_[axis] = std::max(max_[axis], place[axis] + beyond[axis]);
  }
}

void ExactExtent::AddCurve(const std::function<KvWVector(double)>& pointAt, const KvWLimit& range) {
  constexpr int kFewest = 4, kMost = 256;
  std::vector<KvWVector> points;
  std::vector<KvWVector> bulges;
  double greatest = 0;
  for (int steps = kFewest; steps <= kMost; steps *= 4) {
    points.clear();
    for (int step = 0; step <= steps; ++step) points.push_back(pointAt(At(range, step, steps)));
    bulges.assign(points.size(), {});
    greatest = 0;
    for (std::size_t i = 1; i + 1 < points.size(); ++i) {
      bulges[i] = BulgeAt(points[i - 1], points[i], points[i + 1]);
      greatest = std::max(greatest, LengthOf(bulges[i]));
    }
    if (!(greatest > kFlat)) break;
  }
  for (std::size_t i = 0; i < points.size(); ++i) Add(points[i], greatest > kFlat ? bulges[i] : KvWVector{});
}

void ExactExtent::AddSurface(const std::function<KvWVector(const KvWLimit&)>& pointAt, const KvWLimit& u,
                             const KvWLimit& v, const std::function<bool(const KvWLimit&)>& isInside) {
  for (const int steps : {2, 12}) {
    const auto size = static_cast<std::size_t>(steps + 1);
    std::vector<KvWVector> points;
    for (int i = 0; i <= steps; ++i) {
      for (int j = 0; j <= steps; ++j) points.push_back(pointAt({At(u, i, steps), At(v, j, steps)}));
    }
    double greatest = 0;
    for (int i = 1; i < steps; ++i) {
      for (int j = 1; j < steps; ++j) {
        const auto at = static_cast<std::size_t>(i) * size + static_cast<std::size_t>(j);
        const KvWVector bulge = Sum(BulgeAt(points[at - 1], points[at], points[at + 1]),
                                    BulgeAt(points[at - size], points[at], points[at + size]));
        greatest = std::max(greatest, LengthOf(bulge));
        if (steps > 2 && isInside({At(u, i, steps), At(v, j, steps)})) Add(points[at], bulge);
      }
    }
    if (!(greatest > kFlat)) return;  // it counts as flat: its borders will do
  }
}

std::optional<std::array<float, 6>> ExactExtent::Box(double margin) const {
  std::array<float, 6> box{};
  for (std::size_t axis = 0; axis < 3; ++axis) {
    if (min_[axis] > max_[axis]) return std::nullopt;
    box[2 * axis] = static_cast<float>(min_[axis] - margin);
    box[2 * axis + 1] = static_cast<float>(max_[axis] + margin);
  }
  return box;
}

}  // namespace norvlumo
