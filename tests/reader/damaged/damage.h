// Damage of the kinds that accidents and attackers do. A seed gives the same damage on every system.
#pragma once

#include <cstddef>
#include <cstdint>
#include <random>
#include <span>

#include "tests/support/v5_file_builder.h"

namespace norvlumo::testing {

class Damage {
public:
  explicit Damage(std::uint32_t seed) : random_(seed) {}

  // From 0 to count - 1.
  std::size_t Pick(std::size_t count) { return random_() % count; }

  // Changes a few places: bits, marks of the format, counts and lengths at their extremes, bytes from
  // elsewhere.
  void Overwrite(std::span<std::uint8_t> bytes);
  // Takes bytes out, repeats some, or puts a number in long form in place of one byte.
  void Splice(Bytes& bytes);

private:
  std::size_t Place(std::size_t size);
  Bytes ExtremeNumber(std::size_t left);

  std::mt19937 random_;
};

}  // namespace norvlumo::testing
