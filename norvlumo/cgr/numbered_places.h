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

  // Of those that are accepted. Nothing farther away than the limit; the least number where several are.
  template <typename Accepts>
  std::optional<std::size_t> Nearest(const float* place, float limit, Accepts accepts) const {
    std::optional<std::size_t> nearest;
    const double along = Along(place);
    const auto isInReach = [&](const Place& other) {  // else neither are those beyond
      if (!(std::abs(other.along - along) <= limit)) return false;
      const float distance = DistanceBetween(place, other.coordinates);
      const bool isNearer = distance < limit || (distance == limit && other.number < nearest.value_or(-1));
      if (isNearer && accepts(other.number)) limit = distance, nearest = other.number;
      return true;
    };
    const auto beside = std::ranges::lower_bound(places_, along, {}, &Place::along);
    for (auto other = beside; other != places_.end() && isInReach(*other);) ++other;
    for (auto other = beside; other != places_.begin() && isInReach(other[-1]);) --other;
    return nearest;
  }

private:
  static double Along(const float* place) { return Dot({place[0], place[1], place[2]}, kSlantedDirection); }

  std::vector<Place> places_;
};

}  // namespace norvlumo
