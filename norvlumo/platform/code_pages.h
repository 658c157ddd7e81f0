// Text in the legacy code pages that V5 documents carry.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace norvlumo::platform {

// Text of one of the code pages 932, 936, 949, 950 or 1250 to 1258 as UTF-16. Empty for any other page
// and for bytes that the page does not hold.
std::optional<std::u16string> CodePageToUtf16(std::string_view text, int codePage);

}  // namespace norvlumo::platform
