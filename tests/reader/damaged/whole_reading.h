// What is left of a file, in a few figures.
#pragma once

#include <cstddef>
#include <string>

namespace norvlumo::testing {

struct Findings {
  std::string failure;  // empty for a whole document
  std::size_t objects = 0;
  std::size_t entities = 0;
  std::size_t layers = 0;
  std::size_t filters = 0;
  std::size_t links = 0;
  std::size_t previewBytes = 0;

  friend bool operator==(const Findings&, const Findings&) = default;
};

// The survey, and the queries of the entity table, which hosts don't reach.
Findings ReadEverything(const std::string& path);

}  // namespace norvlumo::testing
