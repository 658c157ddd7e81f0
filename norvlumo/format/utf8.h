// UTF-8 as V5 documents hold it: characters of the basic plane, one to three bytes each.
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace norvlumo {

// The number of characters, or nothing where the text is not well-formed. Four-byte sequences, over-long
// forms and encoded surrogates are not.
std::optional<std::size_t> CountUtf8Characters(std::string_view text);

// Nothing for a text that holds surrogates or one of the units 0xFFFE and 0xFFFF.
std::optional<std::string> Utf16ToStrictUtf8(std::u16string_view text);

}  // namespace norvlumo
