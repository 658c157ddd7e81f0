#include "norvlumo/session/document_files.h"

#include <algorithm>

#include "norvlumo/platform/files.h"

using norvlumo::PathParts;
namespace platform = norvlumo::platform;

PathParts DocumentFiles::SplitPath(std::string_view path) {
  PathParts parts;
  if (path.size() >= 2 && path[1] == ':') {
    parts.drive = path.substr(0, 2);
    path.remove_prefix(2);
  }
  const std::size_t nameStart = path.find_last_of("/\\") + 1;  // 0 without a slash
  parts.folder = path.substr(0, nameStart);
  path.remove_prefix(nameStart);
  const std::size_t point = std::min(path.rfind('.'), path.size());
  parts.name = path.substr(0, point);
  parts.extension = path.substr(point);
  return parts;
}

int DocumentFiles::IsNameAscii(std::string_view text) {
  const bool ascii = std::all_of(text.begin(), text.end(), [](unsigned char byte) { return byte <= 127; });
  return ascii ? 0 : -1;
}

bool DocumentFiles::IsFileNameAccepted(std::string_view path) {
  const std::size_t backslash = path.rfind('\\');
  if (backslash != std::string_view::npos && IsNameAscii(path.substr(backslash)) != 0) return false;
  return !platform::AbsolutePath(path).starts_with(R"(\\.\)");
}

int DocumentFiles::CheckFileAccess(std::string_view path, int mode) {
  return platform::HasFileAccess(path, mode) ? 0 : -1;
}
