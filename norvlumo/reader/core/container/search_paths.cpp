#include "norvlumo/reader/core/container/search_paths.h"

#include <algorithm>
#include <new>

#include "norvlumo/format/lasting.h"
#include "norvlumo/reader/core/base/lists.h"
#include "norvlumo/reader/core/base/text_helpers.h"

namespace {

std::vector<std::string>& KnownSearchPaths() {
  static norvlumo::Lasting<std::vector<std::string>> paths;
  return *paths;
}

}  // namespace

CKv_ERROR AddSearchPaths(const std::vector<std::string>& paths, std::vector<std::int32_t>& status) try {
  constexpr std::int32_t kMissing = 0;
  constexpr std::int32_t kAdded = 1;
  constexpr std::int32_t kKnown = 2;
  std::vector<std::string>& known = KnownSearchPaths();
  status.clear();
  status.reserve(paths.size());
  for (const std::string& path : paths) {
    const auto isSame = [&](const std::string& other) { return EqualIgnoringCase(other, path); };
    if (CheckFileAccess(path.c_str(), 0) != 0) {
      status.push_back(kMissing);
    } else if (std::ranges::any_of(known, isSame)) {
      status.push_back(kKnown);
    } else {
      known.push_back(path);
      status.push_back(kAdded);
    }
  }
  const std::ptrdiff_t added = std::ranges::count(status, kAdded);
  if (added == 0) return CKV_NONE_ADDED;
  return added == std::ssize(paths) ? CKV_DONE : CKV_SOME_ADDED;
} catch (const std::bad_alloc&) {
  return CKV_OUT_OF_MEMORY;
}

const char* GetSearchPath(std::int32_t index) {
  const std::string* path = norvlumo::ElementAt(KnownSearchPaths(), index);
  return path == nullptr ? nullptr : path->c_str();
}

std::int32_t GetSearchPathCount() { return static_cast<std::int32_t>(KnownSearchPaths().size()); }
void ClearSearchPaths() { KnownSearchPaths().clear(); }
