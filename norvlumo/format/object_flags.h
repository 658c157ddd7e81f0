// What a spec object tells of itself in the bytes beside its name.
#pragma once

#include <cstdint>

namespace norvlumo {

// Up to V5R18: a number follows, which tells it from others of its name.
inline constexpr std::uint8_t kNumberedObject = 1;

// From V5R19 on, before the flags: texts follow the dates.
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
