/*
 * Builds the binary list of what a storage holds from one flat vector of entries. An entry's
 * number is its place plus 2, so the order in which entries are added fixes the numbering. ListOf
 * passes the direct members of a storage to a NameList, whose length and count stay open until
 * Take.
 */
#include "norvlumo/containers/storage_tree.h"

#include <algorithm>
#include <stdexcept>

#include "norvlumo/records/encoders.h"

namespace norvlumo {

NameList& NameList::Add(StorageKind kind, std::uint32_t number, std::string_view name) {
  // Two bytes for each character and for the closing zero. The fixed fields add 14, the length
  // itself included: a name of 4 ASCII characters gives 10 and 24.
  const auto nameLength = static_cast<std::uint32_t>(2 * (name.size() + 1));
  bytes_.U32(14 + nameLength).U32(number).U16(static_cast<std::uint16_t>(kind)).U32(nameLength);
  AppendTextUtf16(bytes_, name);
  ++count_;
  return *this;
}

std::vector<std::uint8_t> NameList::Take() {
  bytes_.Patch(0, static_cast<std::uint32_t>(bytes_.Size()));
  bytes_.Patch(8, count_);
  return bytes_.Take();
}

std::uint32_t StorageTree::AddStorage(std::uint32_t holder, std::string_view name) {
  entries_.push_back({StorageKind::kStorage, holder, std::string(name)});
  return NumberAt(entries_.size() - 1);
}

void StorageTree::AddStream(std::uint32_t holder, std::string_view name) {
  entries_.push_back({StorageKind::kStream, holder, std::string(name)});
}

ContainerStream StorageTree::ListOf(std::string_view storage) const {
  const auto found = std::ranges::find_if(entries_, [&](const Entry& entry) {
    return entry.kind == StorageKind::kStorage && entry.name == storage;
  });
  if (found == entries_.end()) throw std::logic_error("a document has no storage " + std::string(storage));

  const std::uint32_t holder = NumberAt(static_cast<std::size_t>(found - entries_.begin()));
  NameList list(holder);
  // Place 0 stays out: the outermost storage is its own holder and would otherwise stand in its
  // own list.
  for (std::size_t place = entries_.size() - 1; place > 0; --place) {
    const Entry& entry = entries_[place];
    if (entry.holder == holder) list.Add(entry.kind, NumberAt(place), entry.name);
  }
  return {found->name, list.Take()};
}

}  // namespace norvlumo
