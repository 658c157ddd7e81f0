// Links of spec records to an object of another container, as hex text:
//
//   E5 33000000 11 03 IDENTIFIER 07000000 0500 09 object number 05 "CATIA" 0C ... 04 mark
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace norvlumo {

// The identifier is that of the container, 32 hex digits. Some objects have a mark of their own, 8 digits.
std::string ObjectLink(std::string_view container, std::uint32_t objectNumber,
                       std::string_view mark = "00000000");
// The same without the name, as links to the objects of other documents and of catalogs are.
std::string BareObjectLink(std::string_view container, std::uint32_t objectNumber, std::string_view mark);

}  // namespace norvlumo
