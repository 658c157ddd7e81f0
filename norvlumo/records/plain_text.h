// The texts of hosts as records hold them.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>

namespace norvlumo {

// Bell to carriage return. In names they become blanks.
constexpr bool IsControlByte(char byte) { return byte >= 7 && byte <= 13; }

}  // namespace norvlumo

// Most names that a host hands in pass through it.
inline std::string DuplicateTextBlankControls(std::string_view text) {
  std::string copy(text);
  std::ranges::replace_if(copy, norvlumo::IsControlByte, ' ');
  return copy;
}

// The same of a text that may be null.
inline std::string HostText(const char* text) {
  return text == nullptr ? "" : DuplicateTextBlankControls(text);
}
