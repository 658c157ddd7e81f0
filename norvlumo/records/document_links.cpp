/*
 * Turns references to other documents into numbered links and the bytes that describe them.
 * DocumentLinks::To composes the bytes once for each distinct identifier, type and name, and later
 * calls get the known number back. Refer counts a use of such a number, while List notes catalogs
 * in a stream without counting.
 */
#include "norvlumo/records/document_links.h"

#include <algorithm>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/records/errors.h"

namespace norvlumo {
namespace {

// What no manager lists from V5R25 on.
constexpr Catalog kNoLongerListed[] = {catalogs::kLiterals, catalogs::kSurfaces};
constexpr Release kFirstWithoutThem = kR25;

// A text after its length in one or two bytes.
template <typename Length>
void AppendText(ByteBuffer& buffer, std::string_view text) {
  if (text.size() > static_cast<Length>(-1))
    throw FormatLimitError("the name of a linked document is too long");
  buffer.Number(static_cast<Length>(text.size())).Text(text);
}

}  // namespace

std::vector<std::uint8_t> Compose(const DocumentLocator& locator) {
  ByteBuffer file;
  file.U8(1);
  AppendText<std::uint8_t>(file, "File");
  AppendText<std::uint8_t>(file, locator.type);
  if (!locator.name.empty()) AppendText<std::uint16_t>(file, locator.name);
  // The U16 before these bytes must hold their size. With the type "feat", 13 bytes come on top of
  // the name, so 65522 is its greatest length.
  if (file.Size() > 0xFFFF) throw FormatLimitError("the name of a linked document is too long");

  ByteBuffer bytes;
  if (locator.identifier.empty()) {
    bytes.Hex("016F").U32(0);
    AppendText<std::uint8_t>(bytes, "GenericLocate");
  } else {
    bytes.Hex("1103").Hex(locator.identifier).U32(0);
    AppendText<std::uint8_t>(bytes, "CATIA");
  }
  // The 8 covers what stands between this number and the file part: "DocId" with its length byte
  // takes six bytes, the size after it two.
  bytes.U32(static_cast<std::uint32_t>(8 + file.Size()));
  AppendText<std::uint8_t>(bytes, "DocId");
  bytes.U16(static_cast<std::uint16_t>(file.Size())).Raw(file.Bytes());
  return bytes.Take();
}

int DocumentLinks::To(const DocumentLocator& document) {
  const std::tuple key(document.identifier, document.type, document.name);
  if (const auto known = numbers_.find(key); known != numbers_.end()) return known->second;
  links_.push_back({.locator = Compose(document)});
  return numbers_.emplace(key, static_cast<int>(links_.size())).first->second;
}

// A link of 0 wraps to the largest size_t, so at() throws for it as for one past the end.
int DocumentLinks::Refer(int link) {
  ++links_.at(static_cast<std::size_t>(link) - 1).references;
  return link;
}

std::vector<int> DocumentLinks::List(SpecStream& stream, const std::vector<Catalog>& catalogs,
                                     Release ofDocument) {
  stream.listedCatalogs.clear();
  for (const Catalog catalog : catalogs) {
    if (ofDocument >= kFirstWithoutThem && std::ranges::count(kNoLongerListed, catalog) != 0) continue;
    stream.listedCatalogs.push_back(ByName(catalog));
  }
  return stream.listedCatalogs;
}

}  // namespace norvlumo
