// Real documents, from the folder that NORVLUMO_SAMPLES names. They belong to their authors and stay outside
// the project.
#pragma once

#include <algorithm>
#include <array>
#include <cctype>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace norvlumo::testing {

inline std::string SampleFolder() {
  const char* folder = std::getenv("NORVLUMO_SAMPLES");
  return folder == nullptr ? "" : folder;
}

// The paths of those with this extension, in any letter case, in order. None without a folder.
inline std::vector<std::string> Samples(std::string_view extension) {
  const auto lower = [](unsigned char letter) { return std::tolower(letter); };
  std::vector<std::string> paths;
  if (SampleFolder().empty()) return paths;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(SampleFolder())) {
    if (std::ranges::equal(entry.path().extension().string(), extension, {}, lower, lower)) {
      paths.push_back(entry.path().string());
    }
  }
  std::ranges::sort(paths);
  return paths;
}

inline bool HasSamples() {
  const auto exist = [](std::string_view extension) { return !Samples(extension).empty(); };
  return std::ranges::any_of(std::array{".CATPart", ".CATProduct", ".CATDrawing", ".CATMaterial", ".cgr"},
                             exist);
}

}  // namespace norvlumo::testing
