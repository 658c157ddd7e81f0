// Links of spec records to an object of another container, as hex text:
//
//   E5 33000000 11 03 IDENTIFIER 07000000 0500 09 object number 05 "CATIA" 0C ... 04 mark
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace norvlumo {

// The identifier is that of the container, 32 hex digits. The link ends with the date of the object, by which
// a program sees whether its number was given to another one since.
std::string ObjectLink(std::string_view container, std::uint32_t objectNumber, std::uint32_t date);
// In links to features of annotations, which have no dates.
inline constexpr std::uint32_t kUndated = 0;
// The same without the name, as links to the objects of other documents and of catalogs are.
std::string BareObjectLink(std::string_view container, std::uint32_t objectNumber, std::uint32_t date);
// The same with the date as it is stored, 8 hex digits.
std::string BareObjectLink(std::string_view container, std::uint32_t objectNumber, std::string_view date);

}  // namespace norvlumo
