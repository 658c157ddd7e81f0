// Hex text: two upper-case hexadecimal digits a byte, in file order. Records of V5 streams are kept as hex
// text while they are composed.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/format/byte_order.h"
#include "norvlumo/format/texts.h"

namespace norvlumo {

// Writes the bytes of a hex text to the target and gives their number, half the digits; an odd last digit is
// left out. A character that is no digit counts as 0.
std::size_t HexToBytes(std::string_view hexText, std::uint8_t* target);
std::vector<std::uint8_t> HexToBytes(std::string_view hexText);

void AppendHex(std::string& text, std::span<const std::uint8_t> bytes);
std::string BytesToHex(std::span<const std::uint8_t> bytes);
inline std::string BytesToHex(std::string_view text) { return BytesToHex(AsBytes(text)); }

// Appends a number's bytes, least significant first unless told otherwise.
template <typename T>
void AppendHexNumber(std::string& text, T value, ByteOrder order = ByteOrder::kLittle) {
  std::uint8_t bytes[sizeof(T)];
  StoreNumber(bytes, value, order);
  AppendHex(text, bytes);
}

}  // namespace norvlumo
