/*
 * Converts text between encodings with UTF-32 as the hub: the direct UTF-16 and UTF-8 conversions
 * chain two of the UTF-32 steps, and the code page functions go through UTF-16 and the platform. A
 * step that fails returns an empty optional, which the chained functions hand on, so no partly
 * converted text gets out.
 */
#include "norvlumo/reader/core/base/text_conversion.h"

#include "norvlumo/format/utf8.h"
#include "norvlumo/platform/code_pages.h"

namespace {

constexpr char32_t kReplacement = 0xFFFD;
constexpr char32_t kLastCharacter = 0x10FFFF;

constexpr bool IsHighSurrogate(char32_t unit) { return unit >= 0xD800 && unit <= 0xDBFF; }
constexpr bool IsLowSurrogate(char32_t unit) { return unit >= 0xDC00 && unit <= 0xDFFF; }

}  // namespace

std::optional<std::u32string> WideToUtf32(std::u16string_view text) {
  std::u32string characters;
  characters.reserve(text.size());
  for (std::size_t i = 0; i < text.size(); ++i) {
    char32_t character = text[i];
    // The bound is tested before the next unit is read. A surrogate without its partner fails the
    // test and is stored as it stands.
    if (IsHighSurrogate(character) && i + 1 < text.size() && IsLowSurrogate(text[i + 1])) {
      // 0xD83D 0xDE00 gives 0x10000 + (0x3D << 10) + 0x200 = 0x1F600. The increment consumes the
      // second half.
      character = 0x10000 + ((character - 0xD800) << 10) + (text[++i] - 0xDC00u);
    }
    characters += character;
  }
  return characters;
}

std::optional<std::u16string> Utf32ToWide(std::u32string_view text) {
  std::u16string units;
  units.reserve(text.size());
  for (char32_t character : text) {
    // Surrogate values are replaced here, so a lone one that WideToUtf32 let through does not
    // survive the way back.
    if (character > kLastCharacter || IsHighSurrogate(character) || IsLowSurrogate(character)) {
      character = kReplacement;
    }
    if (character < 0x10000) {
      units += static_cast<char16_t>(character);
    } else {
      // 0x1F600 leaves 0xF600 after the subtraction: the upper bits 0x3D give 0xD83D, the lower
      // ten 0x200 give 0xDE00.
      units += static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10));
      units += static_cast<char16_t>(0xDC00 + ((character - 0x10000) & 0x3FF));
    }
  }
  return units;
}

std::optional<std::string> Utf32ToUtf8(std::u32string_view text) {
  std::string utf8;
  utf8.reserve(text.size());
  for (const char32_t character : text) {
    // One value beyond the range rejects the whole text, whereas Utf32ToWide substitutes it.
    if (character > kLastCharacter) return std::nullopt;
    norvlumo::AppendUtf8(utf8, character);
  }
  return utf8;
}

std::optional<std::u32string> Utf8ToUtf32(std::string_view text) {
  std::u32string characters;
  characters.reserve(text.size());
  while (!text.empty()) {
    // The call takes the character off the front of the view, which is what ends the loop.
    const auto character = norvlumo::TakeUtf8Character(text);
    if (!character) return std::nullopt;
    characters += *character;
  }
  return characters;
}

// The result can be dereferenced unchecked because WideToUtf32 returns a value for every input.
std::optional<std::string> WideToUtf8(std::u16string_view text) { return Utf32ToUtf8(*WideToUtf32(text)); }

std::optional<std::u16string> Utf8ToWide(std::string_view text) {
  const auto characters = Utf8ToUtf32(text);
  return characters ? Utf32ToWide(*characters) : std::nullopt;
}

std::optional<std::string> CodePageToUtf8(std::string_view text, int codePage) {
  const auto wide = norvlumo::platform::CodePageToUtf16(text, codePage);
  return wide ? WideToUtf8(*wide) : std::nullopt;
}

std::optional<std::string> Utf8ToCodePage(std::string_view text, int codePage) {
  const auto wide = Utf8ToWide(text);
  return wide ? norvlumo::platform::Utf16ToCodePage(*wide, codePage) : std::nullopt;
}

bool IsLegalUtf8Start(const char* text) {
  if (text == nullptr) return false;
  std::string_view rest = text;
  // An empty text counts as legal.
  return rest.empty() || norvlumo::TakeUtf8Character(rest).has_value();
}
