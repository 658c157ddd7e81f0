/*
 * Looks up the numbers of an older document's objects, by number or by place, and marks those that
 * the new one takes over. Add and AddPlace have to come before Keep, and Find sees only what was
 * kept.
 */
#include "norvlumo/records/kept_objects.h"

#include <utility>

namespace norvlumo {

std::string NameOfStandIn(std::string_view document, std::uint32_t object) {
  return std::string(document).append("#").append(std::to_string(object));
}

void KeptObjects::Add(std::uint32_t number, Object object) { objects_.emplace(number, std::move(object)); }

void KeptObjects::AddPlace(ObjectPlace place, std::uint32_t number) {
  places_.emplace(std::move(place), number);
}

void KeptObjects::Keep(int number) {
  const auto object = objects_.find(static_cast<std::uint32_t>(number));
  if (object != objects_.end()) object->second.isKept = true;
}

int KeptObjects::Keep(const ObjectPlace& place) {
  if (place.owner == 0) return 0;
  for (auto [entry, end] = places_.equal_range(place); entry != end; ++entry) {
    const auto object = objects_.find(entry->second);
    // Tests and marks in one step. With 5 and 9 in one place, successive calls give 5, 9 and then
    // 0.
    if (object == objects_.end() || std::exchange(object->second.isKept, true)) continue;
    return static_cast<int>(entry->second);
  }
  return 0;
}

const KeptObjects::Object* KeptObjects::Find(int number) const {
  const auto object = objects_.find(static_cast<std::uint32_t>(number));
  return object == objects_.end() || !object->second.isKept ? nullptr : &object->second;
}

}  // namespace norvlumo
