// Conversions between UTF-8, UTF-16, UTF-32 and the legacy code pages, with the lenient rules of the Unicode
// Consortium's reference code: lone surrogates pass through. Nothing comes of a text that cannot be
// converted.
#pragma once

#include <optional>
#include <string>
#include <string_view>

std::optional<std::string> WideToUtf8(std::u16string_view text);
std::optional<std::u16string> Utf8ToWide(std::string_view text);
std::optional<std::u32string> WideToUtf32(std::u16string_view text);
std::optional<std::u16string> Utf32ToWide(std::u32string_view text);
std::optional<std::string> Utf32ToUtf8(std::u32string_view text);
std::optional<std::u32string> Utf8ToUtf32(std::string_view text);
// Of the code pages 932, 936, 949, 950 and 1250 to 1258.
std::optional<std::string> CodePageToUtf8(std::string_view text, int codePage);
std::optional<std::string> Utf8ToCodePage(std::string_view text, int codePage);

// Whether the first character is complete and legal. The rest of the text is not looked at.
bool IsLegalUtf8Start(const char* text);
