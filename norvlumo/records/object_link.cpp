#include "norvlumo/records/object_link.h"

#include "norvlumo/format/hex_text.h"

std::string norvlumo::ObjectLink(std::string_view container, std::uint32_t objectNumber,
                                 std::string_view mark) {
  std::string link = "E5330000001103";
  link.append(container).append("07000000050009");
  AppendHexNumber(link, objectNumber);
  return link.append("0543415449410C").append("0000000000000000000004").append(mark);
}
