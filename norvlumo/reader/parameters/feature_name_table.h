// The English names under which features, parameters and their types are shown, and the codes of magnitudes.
// Documents hold neither.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class CKvFeatureNameTable {
public:
  // Three names depend on the release: 20 for V5R20.
  explicit CKvFeatureNameTable(std::int32_t release) : release_(release) {}

  // By the catalog of a spec object and its internal name, such as "Point" for "GSMZeroDim" in catalog 0.
  std::optional<std::string> FindDisplayName(std::int32_t catalog, std::string_view name) const;
  // The internal name where there is none.
  std::string GetDisplayName(std::int32_t catalog, std::string_view name) const {
    return FindDisplayName(catalog, name).value_or(std::string(name));
  }

  // 4 for "LENGTH" up to 417; 0 for a name that is no magnitude. These are not the writer's codes.
  static std::int32_t GetMagnitudeCode(std::string_view name);

private:
  std::int32_t release_;
};

namespace norvlumo {

// What stands for a display name that is not known: the internal name without "GSM".
constexpr std::string_view FillerDisplayName(std::string_view name) {
  return name.starts_with("GSM") ? name.substr(3) : name;
}

// Of a list in which a blank follows each name.
std::vector<std::string_view> SplitNames(std::string_view names);

}  // namespace norvlumo
