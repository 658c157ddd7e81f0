#include "norvlumo/reader/core/base/stream_decoding.h"

#include <algorithm>
#include <cmath>
#include <limits>

using norvlumo::ByteCursor;

namespace {

template <typename T>
bool ReadNumbers(ByteCursor& bytes, std::span<T> values) {
  const auto stored = bytes.Take(values.size_bytes());
  if (!stored) return false;
  for (std::size_t i = 0; i < values.size(); ++i) {
    values[i] = norvlumo::LoadNumber<T>(stored->data() + i * sizeof(T), bytes.Order());
  }
  return true;
}

template <std::size_t width>
void SwapBytes(void* values, std::size_t count) {
  auto* bytes = static_cast<std::uint8_t*>(values);
  for (std::size_t i = 0; i < count; ++i) std::reverse(bytes + i * width, bytes + (i + 1) * width);
}

// Values with bit 1 of their first byte set are stored as their complement.
template <typename T>
T Complemented(std::uint8_t first, T value) {
  return (first & 2) != 0 ? static_cast<T>(~value) : value;
}

}  // namespace

bool ReadDoubles(ByteCursor& bytes, std::span<double> values) { return ReadNumbers(bytes, values); }
bool ReadFloats(ByteCursor& bytes, std::span<float> values) { return ReadNumbers(bytes, values); }
bool ReadInt32s(ByteCursor& bytes, std::span<std::int32_t> values) { return ReadNumbers(bytes, values); }
bool ReadInt16s(ByteCursor& bytes, std::span<std::int16_t> values) { return ReadNumbers(bytes, values); }

std::optional<std::int32_t> ReadCompactInt(ByteCursor& bytes) {
  ByteCursor rest = bytes;
  const auto first = rest.Read<std::uint8_t>();
  if (!first) return std::nullopt;
  std::optional<std::uint32_t> value;
  switch (*first) {
    case 4:
    case 6:
      value = rest.Read<std::uint8_t>();
      break;
    case 8:
    case 10:
      value = rest.Read<std::uint16_t>();
      break;
    case 12:
    case 14:
      // Three bytes, lowest first in either byte order.
      if (const auto low = rest.Take(3)) value = (*low)[0] | (*low)[1] << 8 | (*low)[2] << 16;
      break;
    case 16:
    case 18:
      value = rest.Read<std::uint32_t>();
      break;
    default:
      value = *first >> 2;
  }
  if (!value) return std::nullopt;
  bytes = rest;
  return static_cast<std::int32_t>(Complemented(*first, *value));
}

std::optional<std::int16_t> ReadCompactInt16(ByteCursor& bytes) {
  ByteCursor rest = bytes;
  const auto first = rest.Read<std::uint8_t>();
  if (!first) return std::nullopt;
  std::optional<std::uint32_t> value;
  switch (*first & 0x0F) {
    case 4:
    case 6:
      value = rest.Read<std::uint8_t>();
      break;
    case 8:
    case 10:
      value = rest.Read<std::uint16_t>();
      break;
    default:
      bytes = rest;
      return static_cast<std::int16_t>(Complemented(*first, *first >> 2));
  }
  if (!value) return std::nullopt;
  bytes = rest;
  return static_cast<std::int16_t>(Complemented(*first, *value + (*first >> 4) * 256u));
}

std::optional<std::uint32_t> ReadMaskedCompactInt(ByteCursor& bytes) {
  ByteCursor rest = bytes;
  const auto first = rest.Read<std::uint8_t>();
  if (!first) return std::nullopt;
  std::uint32_t value = *first & 0x7F;
  if ((*first & 0x87) == 0 || *first == 11) {
    value = 0;
    for (int byte = 0; byte < 4; ++byte) {
      if ((*first >> (3 + byte) & 1) == 0) continue;
      const auto next = rest.Read<std::uint8_t>();
      if (!next) return std::nullopt;
      value |= std::uint32_t{*next} << (8 * byte);
    }
  }
  bytes = rest;
  return value;
}

std::int32_t TruncateToInt(double value) {
  using Limits = std::numeric_limits<std::int32_t>;
  if (std::isnan(value)) return 0;
  return static_cast<std::int32_t>(std::clamp<double>(value, Limits::min(), Limits::max()));
}

void SwapBytes32(void* values, std::size_t count) { SwapBytes<4>(values, count); }
void SwapBytes16(void* values, std::size_t count) { SwapBytes<2>(values, count); }
