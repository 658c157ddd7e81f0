#include "norvlumo/part/container_identifier.h"

#include <cstdio>
#include <random>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/identifier_text.h"

namespace norvlumo {
namespace {

std::string HexNumber(std::uint32_t value) {
  char digits[9];
  std::snprintf(digits, sizeof digits, "%08X", value);
  return digits;
}

// Digits other than 0, so that no word of an identifier loses one in its text form.
std::string RandomDigits(std::size_t count) {
  static std::mt19937 generator{std::random_device()()};
  std::uniform_int_distribution<std::size_t> digit(1, 15);
  std::string digits(count, '0');
  for (char& character : digits) character = "0123456789ABCDEF"[digit(generator)];
  return digits;
}

}  // namespace

ContainerIdentifier::ContainerIdentifier(std::string_view hexDigits) : hex(hexDigits.substr(0, 32)) {
  hex.resize(32, '0');
  const std::vector<std::uint8_t> bytes = HexToBytes(hex);
  text = IdentifierText(std::span(bytes).first<16>());
}

PartIdentifiers MakePartIdentifiers(std::uint32_t timeStamp) {
  const std::string time = HexNumber(timeStamp);
  const auto identifier = [&](std::string_view lastZeros, std::size_t lastDigits) {
    return RandomDigits(8) + "00000" + RandomDigits(3) + time + std::string(lastZeros) +
           RandomDigits(lastDigits);
  };
  return {identifier("0000000", 1), identifier("0000000", 1), identifier("00000", 3), identifier("00000", 3)};
}

}  // namespace norvlumo
