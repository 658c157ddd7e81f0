// Texts that can be null, texts as bytes, the fields of a row, and the case of letters.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace norvlumo {

constexpr bool HasText(const char* text) { return text != nullptr && *text != '\0'; }
constexpr std::string_view TextOrEmpty(const char* text) { return text == nullptr ? "" : text; }

inline std::string_view TextOf(std::span<const std::uint8_t> bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
inline std::span<const std::uint8_t> AsBytes(std::string_view text) {
  return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

// Of a row whose fields stand between bars; nothing where it has fewer.
constexpr std::optional<std::string_view> FieldOf(std::string_view row, std::size_t index) {
  for (; index > 0; --index) {
    const std::size_t bar = row.find('|');
    if (bar == row.npos) return std::nullopt;
    row.remove_prefix(bar + 1);
  }
  return row.substr(0, row.find('|'));
}

// These change the letters of ASCII only, whatever the host's locale is.
constexpr char SmallLetter(char letter) {
  return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
}
constexpr char CapitalLetter(char letter) {
  return letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter;
}
inline std::string InSmallLetters(std::string_view text) {
  std::string changed(text);
  for (char& letter : changed) letter = SmallLetter(letter);
  return changed;
}
inline std::string InCapitals(std::string_view text) {
  std::string changed(text);
  for (char& letter : changed) letter = CapitalLetter(letter);
  return changed;
}

}  // namespace norvlumo
