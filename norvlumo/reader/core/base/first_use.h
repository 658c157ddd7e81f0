// What is worked out when it is first asked for, and then kept.
#pragma once

namespace norvlumo {

// The value that a map keeps for a key. When making it throws, nothing is kept, and the next who asks makes
// it.
template <typename Map, typename Make>
typename Map::mapped_type& MadeOnce(Map& map, const typename Map::key_type& key, Make make) {
  const auto kept = map.find(key);
  return kept != map.end() ? kept->second : map.emplace(key, make()).first->second;
}

}  // namespace norvlumo
