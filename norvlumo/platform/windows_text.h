// Texts from the functions of Windows that fill a buffer, and tell the room that they need when it is too
// small.
#pragma once

#include <optional>
#include <string>

namespace norvlumo::platform {

// Nothing when the function fails, and for an empty text.
template <typename Fill>
std::optional<std::wstring> FilledText(Fill fill) {
  std::wstring text;
  for (;;) {
    const unsigned long length = fill(text.data(), static_cast<unsigned long>(text.size()));
    if (length == 0) return std::nullopt;
    const bool isWhole = length < text.size();
    text.resize(length);
    if (isWhole) return text;
  }
}

}  // namespace norvlumo::platform
