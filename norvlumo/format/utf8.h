// UTF-8. V5 documents hold characters of the basic plane only, one to three bytes each.
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace norvlumo {

// The first character of a text, which is taken off it; nothing where its bytes are cut or illegal.
std::optional<char32_t> TakeUtf8Character(std::string_view& text);
// Surrogates are written like other characters.
void AppendUtf8(std::string& text, char32_t character);

// The number of characters, or nothing where the text is not well-formed. Four-byte sequences, over-long
// forms and encoded surrogates are not.
std::optional<std::size_t> CountUtf8Characters(std::string_view text);

// Nothing for a text that holds surrogates or one of the units 0xFFFE and 0xFFFF.
std::optional<std::string> Utf16ToStrictUtf8(std::u16string_view text);

}  // namespace norvlumo
