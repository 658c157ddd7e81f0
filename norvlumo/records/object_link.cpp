/*
 * Composes links to objects of other containers as hex text. All variants go through ComposeLink
 * and differ only in head, name and the form in which the date arrives.
 */
#include "norvlumo/records/object_link.h"

#include "norvlumo/format/hex_text.h"

namespace norvlumo {
namespace {

std::string ComposeLink(std::string_view head, std::string_view container, std::uint32_t objectNumber,
                        std::string_view name, std::string_view mark) {
  constexpr std::size_t kDigits = 120;  // with what callers put around it
  std::string link;
  link.reserve(kDigits);
  link.append(head).append("1103").append(container).append("07000000050009");
  AppendHexNumber(link, objectNumber);
  return link.append(name).append("0C0000000000000000000004").append(mark);
}

// In the same byte order as the object number in the link.
std::string StoredDate(std::uint32_t date) {
  std::string digits;
  AppendHexNumber(digits, date);
  return digits;
}

}  // namespace

std::string ObjectLink(std::string_view container, std::uint32_t objectNumber, std::uint32_t date) {
  // The second byte of the head goes with the name: this one takes six bytes, the bare 00 one, and
  // 33 is five more than 2E.
  return ComposeLink("E533000000", container, objectNumber, "054341544941", StoredDate(date));
}

std::string BareObjectLink(std::string_view container, std::uint32_t objectNumber, std::uint32_t date) {
  return BareObjectLink(container, objectNumber, StoredDate(date));
}

std::string BareObjectLink(std::string_view container, std::uint32_t objectNumber, std::string_view date) {
  // The date is appended unchanged, so it has to be in stored form already.
  return ComposeLink("E52E000000", container, objectNumber, "00", date);
}

}  // namespace norvlumo
