#include "tests/reader/damaged/damage.h"

#include <algorithm>
#include <iterator>

namespace norvlumo::testing {
namespace {

// Bytes that begin a long form: of an integer, a buffer, a string and its number, and of the integers of
// geometry.
constexpr std::uint8_t kLongForms[] = {128, 128, 128, 229, 0, 50, 16, 0x78};
// Those that end a list or stand for a small number.
constexpr std::uint8_t kMarks[] = {0, 1, 127, 128, 129, 130, 208, 228, 229, 230, 253, 254, 255};

}  // namespace

// Heads hold what the rest depends on, so they get more than their share.
std::size_t Damage::Place(std::size_t size) {
  constexpr std::size_t kHead = 160;
  return Pick(Pick(6) == 0 ? std::min(size, kHead) : size);
}

// Four bytes of either order. Some just fit the bytes that are left, some wrap around when they are
// multiplied.
Bytes Damage::ExtremeNumber(std::size_t left) {
  const auto fitting = static_cast<std::uint32_t>(left);
  const std::uint32_t numbers[] = {0,           1,           0xFFFF,     0xFFFFFF,   0x10000001,
                                   0x20000001,  0x7FFFFFFF,  0x80000000, 0xFFFFFFF4, 0xFFFFFFFF,
                                   fitting / 2, fitting - 5, fitting};
  ByteBuffer number(Pick(3) == 0 ? ByteOrder::kBig : ByteOrder::kLittle);
  return number.U32(numbers[Pick(std::size(numbers))]).Take();
}

void Damage::Overwrite(std::span<std::uint8_t> bytes) {
  if (bytes.empty()) return;
  for (std::size_t places = Pick(2) == 0 ? 1 : 2 + Pick(4); places > 0; --places) {
    const std::span<std::uint8_t> rest = bytes.subspan(Place(bytes.size()));
    Bytes patch = {rest[0]};
    switch (Pick(6)) {
      case 0:
        patch[0] ^= static_cast<std::uint8_t>(1 << Pick(8));
        break;
      case 1:
        patch[0] = kMarks[Pick(std::size(kMarks))];
        break;
      case 2:  // A reference leads to a neighbour, which may close a cycle.
        patch[0] = static_cast<std::uint8_t>(patch[0] + Pick(17) - 8);
        break;
      case 3:
        patch[0] = static_cast<std::uint8_t>(Pick(256));
        break;
      case 4:
        patch = ExtremeNumber(rest.size());
        if (Pick(2) == 0) patch.insert(patch.begin(), kLongForms[Pick(std::size(kLongForms))]);
        break;
      default:
        const auto source = bytes.subspan(Pick(bytes.size()));
        patch.assign(source.begin(), source.begin() + std::min(source.size(), 1 + Pick(24)));
    }
    std::copy_n(patch.begin(), std::min(patch.size(), rest.size()), rest.begin());
  }
}

void Damage::Splice(Bytes& bytes) {
  if (bytes.empty()) return;
  const std::size_t place = Place(bytes.size());
  const std::size_t left = bytes.size() - place;
  const auto first = bytes.begin() + place;
  const auto last = first + std::min(left, 1 + Pick(40));
  switch (Pick(4)) {
    case 0:
      bytes.erase(first, last);
      break;
    case 1: {
      const Bytes repeated(first, last);
      bytes.insert(first, repeated.begin(), repeated.end());
      break;
    }
    default:
      *first = kLongForms[Pick(std::size(kLongForms))];
      const Bytes number = ExtremeNumber(left);
      bytes.insert(first + 1, number.begin(), number.end());
  }
}

}  // namespace norvlumo::testing
