// The English names under which features, parameters and their types are shown, and the codes of magnitudes.
// Documents hold neither.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "norvlumo/format/release.h"

class CKvFeatureNameTable {
public:
  // Three names depend on the release.
  explicit CKvFeatureNameTable(norvlumo::Release release) : release_(release) {}

  // By the catalog of a spec object and its internal name, such as "Point" for "GSMZeroDim" in catalog 0.
  std::optional<std::string> FindDisplayName(std::int32_t catalog, std::string_view name) const;
  // The internal name where there is none.
  std::string GetDisplayName(std::int32_t catalog, std::string_view name) const {
    return FindDisplayName(catalog, name).value_or(std::string(name));
  }

  // 4 for "LENGTH" up to 417; 0 for a name that is no magnitude. These are not the writer's codes.
  static std::int32_t GetMagnitudeCode(std::string_view name);

private:
  norvlumo::Release release_;
};
