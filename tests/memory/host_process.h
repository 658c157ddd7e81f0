// Runs a host in a process of its own: the session keeps its mode, and a crash ends the host alone.
#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>

#include "tests/memory/hosts.h"

namespace norvlumo::memory {

struct Seed {
  void (*host)(Host&);
  std::uint64_t number;
};

// The folder is there and empty. With a list the host says nothing else, and what it prints itself is lost.
Story RunHost(const Seed& seed, const std::string& folder, const std::optional<std::set<Saying>>& only = {});

// The shortest story of the host that still has a difference with the question of this one's first.
Story Reduce(const Seed& seed, Story story);

}  // namespace norvlumo::memory
