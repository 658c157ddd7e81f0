// When the catalog of a release changed each of its types. Links to a type end with that date, by which a
// program sees whether an object was made with an older catalog.
#pragma once

#include <string_view>

#include "norvlumo/format/by_release.h"

namespace norvlumo {

// The link is the hex text of one to a catalog's object, without its last four bytes; so is the date. Empty
// for a type whose date is not known.
std::string_view DateOfType(std::string_view link, Release release);

}  // namespace norvlumo
