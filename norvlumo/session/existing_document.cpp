// The identifier of a document that exists already, found without reading its directory.
#include <algorithm>
#include <array>
#include <cstdint>
#include <string_view>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/session/document.h"

namespace platform = norvlumo::platform;

namespace {

// The names of the product and feature containers, as they follow each other in a file's directory. The
// identifier stands after them.
constexpr std::string_view kMark("CATProdCont\0CATFeatCont", 23);
constexpr std::int64_t kIdentifierOffset = 32;

// The position of the mark in a file, -1 without one.
std::int64_t FindMark(std::FILE* file) {
  std::string window;
  std::array<char, 1 << 16> block;
  for (std::int64_t windowStart = 0;;) {
    const std::size_t count = std::fread(block.data(), 1, block.size(), file);
    if (count == 0) return -1;
    window.append(block.data(), count);
    const std::size_t found = window.find(kMark);
    if (found != std::string::npos) return windowStart + static_cast<std::int64_t>(found);
    // The mark may straddle two blocks.
    const std::size_t passed = window.size() - std::min(window.size(), kMark.size() - 1);
    window.erase(0, passed);
    windowStart += static_cast<std::int64_t>(passed);
  }
}

}  // namespace

int CCatiaV5File::ReadExistingDocumentId(std::string_view path, std::string& identifier) {
  const norvlumo::FileExtension extension = GetDocumentKind(path);
  if (extension == norvlumo::FileExtension::kCgr || extension == norvlumo::FileExtension::kMaterial)
    return -1;
  const platform::FileHandle file = platform::OpenFile(path, "rb");
  if (!file) return -1;
  const std::int64_t mark = FindMark(file.get());
  std::array<std::uint8_t, 16> bytes;
  if (mark < 0 || !platform::SeekFile(file.get(), mark + kIdentifierOffset) ||
      std::fread(bytes.data(), 1, bytes.size(), file.get()) != bytes.size()) {
    return -1;
  }
  identifier = norvlumo::BytesToHex(bytes);
  return 0;
}
