// What the entities with members hand out alike.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

// A member that cannot be made, with the type of the record that stands in place of its geometry; -1 without
// one.
struct UnsupportedMember {
  std::int32_t position = 0;
  std::int32_t type = 0;

  friend bool operator==(const UnsupportedMember&, const UnsupportedMember&) = default;
};

// In the parameters of a face's surface. It begins empty.
struct UvBox {
  double uMin = 1e300;
  double uMax = -1e300;
  double vMin = 1e300;
  double vMax = -1e300;
};

// All members in their order; null where one cannot be made.
template <typename Member>
using Members = std::vector<std::unique_ptr<Member>>;
