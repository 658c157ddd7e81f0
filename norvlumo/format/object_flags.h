// What stands beside the class of a spec object, from V5R19 on.
#pragma once

#include <cstdint>

namespace norvlumo {

// In the byte before the flags: texts follow the dates.
inline constexpr std::uint8_t kWithTexts = 0x08;

enum ObjectFlags : std::uint8_t {
  kUnused = 0x04,    // it has no inputs, and is none of another object
  kNumbered = 0x08,  // a number tells it from others of its name
};
constexpr bool HasInstanceNumber(std::uint8_t flags) {
  constexpr std::uint8_t kOtherForms = 0x12;
  return (flags & (kNumbered | kOtherForms)) == kNumbered;
}

}  // namespace norvlumo
