// Text in the legacy code pages that V5 documents carry.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace norvlumo::platform {

// Text of one of the code pages 932, 936, 949, 950 or 1250 to 1258 as UTF-16. Nothing for any other page
// and for bytes that the page does not hold.
std::optional<std::u16string> CodePageToUtf16(std::string_view text, int codePage);
// Nothing for any other page and for characters that the page lacks.
std::optional<std::string> Utf16ToCodePage(std::u16string_view text, int codePage);
// In the system's own single-byte text, which is Latin-1 outside Windows. What that lacks becomes '?'.
std::optional<std::string> Utf16ToSystemText(std::u16string_view text);
// Whether the bytes begin like little-endian UTF-16: with its mark, or mostly with characters below 256.
bool LooksLikeUtf16(std::string_view bytes);

}  // namespace norvlumo::platform
