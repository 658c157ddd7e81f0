// Places that have a number each, to find the nearest of many.
#pragma once

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "norvlumo/session/bounds.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {

class NumberedPlaces {
public:
  struct Place {
    double along;
    const float* coordinates;
    std::size_t number;
  };

  // One that is not finite is none.
  void Add(const float* place, std::size_t number) {
    if (const double along = Along(place); std::isfinite(along)) places_.push_back({along, place, number});
  }
  // Before one is looked for.
  void Sort() { std::ranges::sort(places_, {}, &Place::along); }
  const std::vector<Place>& All() const { return places_; }

  // Of those that are accepted and nearer than the limit; the least number where several are as near.
  template <typename Accepts>
  std::optional<std::size_t> Nearest(const float* place, float limit, Accepts accepts) const {
    std::optional<std::size_t> nearest;
    const double along = Along(place);
    auto above = std::ranges::lower_bound(places_, along, {}, &Place::along), below = above;
    while (above != places_.end() || below != places_.begin()) {
      const bool isAbove = below == places_.begin() ||
                           (above != places_.end() && above->along - along < along - below[-1].along);
      const Place& other = isAbove ? *above++ : *--below;
      if (std::abs(other.along - along) > limit) break;
      const float distance = DistanceBetween(place, other.coordinates);
      const bool isNearer = distance < limit || (distance == limit && nearest && other.number < *nearest);
      if (isNearer && accepts(other.number)) limit = distance, nearest = other.number;
    }
    return nearest;
  }

private:
  static double Along(const float* place) { return Dot({place[0], place[1], place[2]}, kSlantedDirection); }

  std::vector<Place> places_;
};

}  // namespace norvlumo
