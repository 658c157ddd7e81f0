// When the catalog of a release changed each of its types. Links to a type end with that date, by which a
// program sees whether an object was made with an older catalog.
#pragma once

#include <cstdint>
#include <string_view>

#include "norvlumo/format/catalogs.h"
#include "norvlumo/format/release.h"

namespace norvlumo {

inline constexpr std::string_view kNoDate = "00000000";

// As links store it, 8 hex digits.
std::string_view DateOfType(Catalog catalog, std::uint32_t index, Release release);

}  // namespace norvlumo
