/*
 * Reads the identifier as four big-endian words, whatever the processor's own order, and joins
 * them with underscores.
 */
#include "norvlumo/format/identifier_text.h"

#include <cstdio>

#include "norvlumo/format/byte_order.h"

namespace norvlumo {

std::string IdentifierText(std::span<const std::uint8_t, 16> identifier) {
  std::string text;
  for (std::size_t word = 0; word < 4; ++word) {
    // Eight digits at most, and the closing null.
    char digits[9];
    std::snprintf(digits, sizeof digits, "%x",
                  LoadNumber<std::uint32_t>(identifier.data() + word * 4, ByteOrder::kBig));
    if (word > 0) text += '_';
    text += digits;
  }
  return text;
}

}  // namespace norvlumo
