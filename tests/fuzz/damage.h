// Changes to a stream that keep its length. One that moves bytes mostly ends the reading at the next count;
// these get past the parser, to the code that trusts what was parsed.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <random>
#include <span>

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* bytes, std::size_t size, std::size_t mostSize);

namespace norvlumo::testing {

inline constexpr std::size_t kDamageWindow = 16;

// The stream is longer than the window.
inline void DamageOnePlace(std::span<std::uint8_t> stream, std::minstd_rand& random) {
  // How a real begins that is no number, infinite, huge or tiny.
  constexpr std::uint8_t kOddReals[][2] = {{0x7F, 0xF8}, {0x7F, 0xF0}, {0xFF, 0xF0},
                                           {0x7F, 0xEF}, {0x43, 0xF0}, {0x00, 0x10}};
  const auto anywhere = [&] { return &stream[random() % (stream.size() - kDamageWindow)]; };
  std::uint8_t* place = anywhere();
  switch (random() % 6) {
    case 0:  // the neighbour of an id or of a type: cycles, and links to the wrong kind of thing
      *place += static_cast<std::uint8_t>(random() % 9 - 4);
      break;
    case 1:  // what stands elsewhere
      std::memmove(place, anywhere(), 1 + random() % 8);
      break;
    case 2: {  // what follows the same two bytes elsewhere: another value of the same field
      const auto twin = std::search(anywhere(), &stream[stream.size() - kDamageWindow], place, place + 2);
      std::memmove(place, twin, 3 + random() % 8);
      break;
    }
    case 3: {
      const auto& real = kOddReals[random() % std::size(kOddReals)];
      const bool isBigEndian = random() % 4 == 0;
      place[0] = real[!isBigEndian], place[1] = real[isBigEndian];
      break;
    }
    default: {
      const std::size_t width = 1 + random() % kDamageWindow;
      LLVMFuzzerMutate(place, width, width);
    }
  }
}

// Several places at once: a run costs as much with one, and most bytes are numbers that nothing depends on.
inline void Damage(std::span<std::uint8_t> stream, std::minstd_rand& random) {
  for (std::size_t places = 1 + random() % 4; places > 0; --places) DamageOnePlace(stream, random);
}

}  // namespace norvlumo::testing
