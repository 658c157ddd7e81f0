// The texts of annotations and drawings are RTF, with conventions of their own for engineering symbols. A
// string that does not begin with '{' is plain text. A syntax error ends the text; what stands before it is
// kept.
#pragma once

#include <functional>
#include <string_view>

#include "norvlumo/reader/drafting/text_records.h"

namespace norvlumo {

// symbolMode: whether symbol characters are recognised before the first paragraph decides it.
KvSimpleText ParseRTF(std::string_view rtf, bool symbolMode = true);
KvSimpleText PlainText(std::string_view text);

inline constexpr char16_t kSubstituteSymbol = 8727;
// The character of a symbol's name in a document's standard. Without one a fixed table serves.
using SymbolLookup = std::function<char16_t(std::string_view name)>;

// In the second a symbol is flagged as in the simple form, and not listed.
enum class TextEncoding { kUtf8, kSymbolFont };

// Empty for RTF in which no run is found.
FormattedText ParseFormattedText(std::string_view rtf, const SymbolLookup& lookup = {},
                                 TextEncoding encoding = TextEncoding::kUtf8);

}  // namespace norvlumo
