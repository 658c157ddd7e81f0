#include "norvlumo/containers/container_table.h"

#include <cstddef>
#include <numeric>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "norvlumo/containers/document_containers.h"
#include "norvlumo/containers/drafting_standard.h"
#include "norvlumo/containers/file_header.h"
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

constexpr std::size_t kWord = 8;
constexpr Release kFirstWithInnerUsers = kR23;  // in the container inside the outermost, too
constexpr std::size_t kItemCountField = 2;      // in the body of a container's entry

// Types of entries in "Indexe".
constexpr std::string_view kContainerEntry = "2E00000000000000";
constexpr std::string_view kStandardEntry = "008F000000000000";
constexpr std::string_view kDimensionsEntry = "02CA000000000000";
constexpr std::string_view kElementEntry = "0162010000000000";

constexpr std::uint32_t kContainerLink = 0x1A000000;
constexpr std::uint32_t kElementLink = 0x7A000000;

struct Entry {
  std::string_view type = kContainerEntry;

  // Of a container.
  ContainerClass container{};
  std::string_view identifier;
  std::uint32_t place = 1;                  // in its own container
  std::vector<std::size_t> children;        // the containers in it
  bool hasUser = false;                     // tells its class once more, with a user's name
  std::optional<std::uint32_t> streamSize;  // of the spec stream after these, whole words

  std::vector<std::uint8_t> content;
  std::vector<std::size_t> ring;  // the entry itself and what hangs on it

  std::uint32_t word = 0;      // in "Indexe"
  std::uint32_t position = 0;  // in "Data"
  std::uint32_t previous = 0;
  std::uint32_t next = 0;

  std::uint16_t LinkCount() const {
    return type == kElementEntry ? 2 : static_cast<std::uint16_t>(children.size());
  }
  std::uint16_t IndexWords() const { return static_cast<std::uint16_t>(5 + (LinkCount() + 1) / 2); }

  std::vector<std::uint8_t> Body() const {
    if (type != kContainerEntry) return content;
    ByteBuffer names;
    names.Text(container.type).U8(0).Text(container.parent).U8(0);
    names.PadTo(kWord);
    ByteBuffer body;
    std::uint16_t items = 3;
    body.U16(1).U16(0).U32(place);
    body.U16(1).U16(108).U32(2).U32(static_cast<std::uint32_t>(children.size() + ring.size() - 1)).U32(0);
    body.U16(2).U16(8321).U32(static_cast<std::uint32_t>(1 + names.Size() / kWord)).Raw(names.Bytes());
    body.U16(3).U16(247).U32(3).Hex(identifier);
    if (hasUser) {
      ByteBuffer user;
      user.U32(1)
          .U32(0)
          .Text("V5USERID")
          .U32(2)
          .U32(1)
          .U32(static_cast<std::uint32_t>(container.type.size()));
      user.U32(0).U32(1).U32(0).U32(1).U32(0).U32(3).U32(2).Text(container.type).U8(0).PadTo(kWord);
      body.U16(++items).U16(8384).U32(static_cast<std::uint32_t>(1 + user.Size() / kWord)).Raw(user.Bytes());
    }
    if (streamSize) body.U16(++items).U16(16380).U32(static_cast<std::uint32_t>(1 + *streamSize / kWord));
    body.Patch(kItemCountField, items);
    return body.Take();
  }
};

class TableBuilder {
public:
  static constexpr std::size_t kNone = static_cast<std::size_t>(-1);

  bool standardIsInner = false;  // the entries of the drafting standard are marked like inner containers

  explicit TableBuilder(const DocumentIdentity& identity) : identity_(identity) {}

  // A container inside another one, after those already there, or the outermost.
  std::size_t Add(std::size_t owner, const ContainerClass& container) {
    const std::size_t added = entries_.size();
    if (owner != kNone) entries_[owner].children.push_back(added);
    const std::size_t place = owner == kNone ? 1 : entries_[owner].children.size();
    Entry& entry = entries_.emplace_back();
    entry.container = container;
    entry.place = static_cast<std::uint32_t>(place);
    entry.identifier = identity_.Of(container).hex;
    entry.ring = {added};
    return added;
  }

  void AddToRing(std::size_t owner, std::string_view type, std::vector<std::uint8_t> content) {
    entries_[owner].ring.push_back(entries_.size());
    Entry& entry = entries_.emplace_back();
    entry.type = type;
    entry.content = std::move(content);
  }

  Entry& operator[](std::size_t entry) { return entries_[entry]; }

  // The entries stand in "Data" in the order of the index, or in that given.
  ContainerTable Finish(std::vector<std::size_t> dataOrder = {}) {
    if (dataOrder.empty()) {
      dataOrder.resize(entries_.size());
      std::iota(dataOrder.begin(), dataOrder.end(), 0);
    }
    std::uint32_t word = 1;
    for (Entry& entry : entries_) entry.word = std::exchange(word, word + entry.IndexWords());
    CloseRings();

    ContainerTable table;
    std::uint32_t position = 1;
    ByteBuffer data;
    for (const std::size_t i : dataOrder) {
      Entry& entry = entries_[i];
      const std::vector<std::uint8_t> body = entry.Body();
      const std::size_t size = 2 * sizeof(std::uint32_t) + body.size() + entry.streamSize.value_or(0);
      const auto words = static_cast<std::uint32_t>(size / kWord);
      entry.position = std::exchange(position, position + words);
      data.U32(entry.word).U32(words).Raw(body);
      if (entry.streamSize) table.dataBeforeStream = std::exchange(data, ByteBuffer()).Take();
    }
    (table.dataBeforeStream.empty() ? table.dataBeforeStream : table.dataAfterStream) = data.Take();
    table.dataWords = position - 1;
    table.index = Index();
    table.indexWords = word - 1;
    return table;
  }

private:
  void CloseRings() {
    for (const Entry& owner : entries_) {
      const std::size_t count = owner.ring.size();
      for (std::size_t i = 0; i < count; ++i) {
        Entry& entry = entries_[owner.ring[i]];
        entry.previous = entries_[owner.ring[(i + count - 1) % count]].word;
        entry.next = entries_[owner.ring[(i + 1) % count]].word;
      }
    }
  }

  std::vector<std::uint8_t> Index() const {
    ByteBuffer index;
    std::uint16_t number = 0;
    for (const Entry& entry : entries_) {
      const bool isInner =
          entry.type == kContainerEntry ? number > 0 : entry.type != kElementEntry && standardIsInner;
      index.U16(entry.IndexWords()).U16(191).Hex(entry.type).U32(0xE7000200);
      index.U16(++number).U16(256).U32(entry.position).U32(entry.previous).U32(entry.next);
      index.U16(entry.LinkCount()).U16(isInner).U32(0);
      for (const std::size_t child : entry.children) index.U32(entries_[child].word | kContainerLink);
      if (entry.type == kElementEntry) index.U32(entry.word | kElementLink).U32(entry.word | kElementLink);
      index.PadTo(kWord);
    }
    return index.Take();
  }

  const DocumentIdentity& identity_;
  std::vector<Entry> entries_;
};

// Annotations bring the drafting standard and the older drafting elements, which hang on the first container
// inside theirs. The elements end the table.
void AddDraftingStandard(TableBuilder& table, std::size_t owner, const CCatiaV5File& document) {
  table.AddToRing(owner, kStandardEntry, DraftingStandardEntry(document.release, document.drafting.fonts));
  table.AddToRing(owner, kDimensionsEntry, DimensionDefaultsEntry(document.release));
}

void AddDraftingElements(TableBuilder& table, std::size_t owner, const DraftingContent& drafting) {
  for (const std::string& element : drafting.elements) {
    constexpr std::size_t kLengthDigits = 8;  // the element begins with its length
    table.AddToRing(owner, kElementEntry, HexToBytes(std::string_view(element).substr(kLengthDigits)));
  }
}

const ContainerClass& CompoundContainer(const CCatiaV5File& document) {
  if (document.IsPart()) return part_containers::kCompound;
  return document.IsProduct() ? product_containers::kCompound : material_containers::kCompound;
}

}  // namespace

ContainerTable MakeContainerTable(const CCatiaV5File& document) {
  TableBuilder table(document.identity);
  const std::size_t root = table.Add(TableBuilder::kNone, document.OutermostContainer());
  const std::size_t compound = table.Add(root, CompoundContainer(document));
  table[root].hasUser = document.release >= kFirstWithUsers;
  table[compound].hasUser = document.release >= kFirstWithInnerUsers;
  if (!document.IsPart()) table[root].streamSize = document.innerStreamSize;
  table.standardIsInner = document.IsProduct();

  std::optional<std::size_t> drafting;
  for (const HeldContainer* held : ContainersOf(document)) {
    const std::size_t container = table.Add(compound, held->container);
    for (const ContainerClass& inner : held->inner) table.Add(container, inner);
    if (held->inner.empty()) continue;
    drafting = container + 1;  // annotations alone have containers inside theirs
    AddDraftingStandard(table, *drafting, document);
  }
  if (drafting) AddDraftingElements(table, *drafting, document.drafting);

  const bool isMaterial = !document.IsPart() && !document.IsProduct();
  return isMaterial ? table.Finish({compound, root}) : table.Finish();
}

}  // namespace norvlumo
