// What is worked out when it is first asked for, and then kept.
//
// When making it throws, nothing is kept, and the next who asks makes it: a value that is put there first and
// filled then would count as whole when memory runs out.
#pragma once

#include <optional>

namespace norvlumo {

template <typename Value, typename Make>
Value& MadeOnce(std::optional<Value>& kept, Make make) {
  if (!kept) kept = make();
  return *kept;
}

// The value that a map keeps for a key.
template <typename Map, typename Make>
typename Map::mapped_type& MadeOnce(Map& map, const typename Map::key_type& key, Make make) {
  const auto kept = map.find(key);
  return kept != map.end() ? kept->second : map.emplace(key, make()).first->second;
}

}  // namespace norvlumo
