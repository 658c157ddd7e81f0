/*
 * Writes the list front to back into one buffer: the constructor leaves zeros for the total length
 * and the count, Add appends entries, and Take patches both in at offsets 0 and 8 once they are
 * known.
 */
#include "norvlumo/containers/name_list.h"

#include "norvlumo/records/encoders.h"

namespace norvlumo {

NameList::NameList(std::uint32_t ownNumber) { bytes_.U32(0).U32(ownNumber).U32(0); }

NameList& NameList::Add(std::uint32_t number, std::uint16_t kind, std::string_view name) {
  // Two bytes per character and two for the closing zero: a name of 3 takes 8, and its entry 14 +
  // 8 = 22.
  const auto nameLength = static_cast<std::uint32_t>(2 * (name.size() + 1));
  bytes_.U32(14 + nameLength).U32(number).U16(kind).U32(nameLength);
  AppendTextUtf16(bytes_, name);
  ++count_;
  return *this;
}

std::vector<std::uint8_t> NameList::Take() {
  bytes_.Patch(0, static_cast<std::uint32_t>(bytes_.Size()));
  bytes_.Patch(8, count_);
  return bytes_.Take();
}

}  // namespace norvlumo
