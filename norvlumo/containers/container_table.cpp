#include "norvlumo/containers/container_table.h"

#include <cstddef>
#include <numeric>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "norvlumo/containers/drafting_standard.h"
#include "norvlumo/containers/stream_numbers.h"
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

constexpr std::size_t kWord = 8;

// Types of entries in "Indexe".
constexpr std::string_view kContainerEntry = "2E00000000000000";
constexpr std::string_view kStandardEntry = "008F000000000000";
constexpr std::string_view kSymbolsEntry = "02CA000000000000";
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
  std::optional<std::uint32_t> childCount;  // where it is not the number of all that belongs to it
  std::uint16_t furtherItems = 0;           // behind class and identifier; composed in content
  std::optional<std::uint32_t> streamSize;  // of the spec stream behind these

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
    body.U16(1).U16(3 + furtherItems).U32(place);
    body.U16(1).U16(108).U32(2).U32(childCount.value_or(children.size() + ring.size() - 1)).U32(0);
    body.U16(2).U16(8321).U32(static_cast<std::uint32_t>(1 + names.Size() / kWord)).Raw(names.Bytes());
    body.U16(3).U16(247).U32(3).Hex(identifier);
    return body.Raw(content).Take();
  }
};

class TableBuilder {
public:
  static constexpr std::size_t kNone = static_cast<std::size_t>(-1);

  bool standardIsInner = false;  // the entries of the drafting standard are marked like inner containers

  explicit TableBuilder(const DocumentIdentity& identity) : identity_(identity) {}

  // A container inside another one, or the outermost.
  std::size_t Add(std::size_t owner, const ContainerClass& container, std::uint32_t place = 1) {
    const std::size_t added = entries_.size();
    if (owner != kNone) entries_[owner].children.push_back(added);
    Entry& entry = entries_.emplace_back();
    entry.container = container;
    entry.place = place;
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
    (table.dataBeforeStream.empty() ? table.dataBeforeStream : table.dataBehindStream) = data.Take();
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

// The container of the annotations with those inside it. The drafting standard and the older drafting
// elements hang on the first of these, which is the result.
std::size_t AddDrafting(TableBuilder& table, std::size_t compound, const ContainerClass& container,
                        std::span<const ContainerClass> inner, std::uint32_t place,
                        const DraftingContent& drafting) {
  const std::size_t annotations = table.Add(compound, container, place);
  const std::size_t elements = annotations + 1;
  for (place = 1; const ContainerClass& innerContainer : inner) {
    table.Add(annotations, innerContainer, place++);
  }

  table.AddToRing(elements, kStandardEntry, DraftingStandardEntry(drafting.fontDescriptors));
  table.AddToRing(elements, kSymbolsEntry, DraftingSymbolsEntry(drafting.fontDescriptors.size()));
  return elements;
}

void AddDraftingElements(TableBuilder& table, std::size_t owner, const DraftingContent& drafting) {
  for (const std::string& element : drafting.elements) {
    constexpr std::size_t kLengthDigits = 8;  // the element begins with its length
    table.AddToRing(owner, kElementEntry, HexToBytes(std::string_view(element).substr(kLengthDigits)));
  }
}

ContainerTable PartTable(const CCatiaV5File& part) {
  using namespace part_containers;
  const ContentFlags& content = part.content;

  TableBuilder table(part.identity);
  const std::size_t root = table.Add(TableBuilder::kNone, kApplication);
  const std::size_t compound = table.Add(root, kCompound);
  std::uint32_t place = 1;
  table.Add(compound, kProduct, place++);
  const std::size_t spec = table.Add(compound, kSpec, place++);
  for (const ContainerClass* container :
       {&kGeometry, &kGraphicAttributes, &kSeeBody, &kBRepMode, &kStandard, &kVisualisation}) {
    table.Add(compound, *container, place++);
  }

  if (content.selectionSets) table.Add(spec, kSelectionSets, place++);
  if (content.materials) table.Add(compound, kMaterials, place++);
  if (content.partNamedViews) table.Add(compound, kNamedViews, place++);
  if (content.defaultCamera) table.Add(compound, kDefaultView, place++);
  if (content.annotations) {
    const std::size_t elements = AddDrafting(table, compound, kDrafting, kInDrafting, place, part.drafting);
    AddDraftingElements(table, elements, part.drafting);
  }
  return table.Finish();
}

ContainerTable ProductTable(const CCatiaV5File& product) {
  using namespace product_containers;
  const ContentFlags& content = product.content;

  TableBuilder table(product.identity);
  const std::size_t root = table.Add(TableBuilder::kNone, kProduct);
  table.standardIsInner = true;
  table[root].furtherItems = 1;
  table[root].content = HexToBytes("0400FC3F");  // the spec stream, which begins with its length
  table[root].streamSize = product.innerStreamSize + 4;

  const std::size_t compound = table.Add(root, kCompound);
  if (content.productNamedViews) table.Add(compound, kNamedViews, 2);
  if (content.materials) table.Add(compound, kMaterials, 2);
  if (content.sections) table.Add(compound, kSections, 2);
  if (content.scenes || content.defaultCamera) table.Add(compound, kDefaultView, 1);
  if (content.scenes && ProductStreamNumbers::HasNewScenes(product.release)) {
    table.Add(compound, kNewScenes, 2);
  } else if (content.scenes) {
    table.Add(compound, kScenes, 2);
    table.Add(compound, kSceneComponents, 3);
  }
  if (content.annotations) {
    table.Add(compound, kTolerancing, 2);
    const std::size_t elements = AddDrafting(table, compound, kDrafting, kInDrafting, 3, product.drafting);
    table.Add(compound, kStandard, 9);
    AddDraftingElements(table, elements, product.drafting);
  }
  // In a product the containers are counted in pairs.
  table[compound].childCount = static_cast<std::uint32_t>((table[compound].children.size() + 1) / 2);
  return table.Finish();
}

ContainerTable MaterialTable(const CCatiaV5File& document) {
  using namespace material_containers;

  TableBuilder table(document.identity);
  const std::size_t root = table.Add(TableBuilder::kNone, kMaterials);
  ByteBuffer items;
  items.U16(4).U16(8384).U32(10).U32(1).U32(0).Text("V5USERID").U32(2).U32(1);
  items.U32(15).U32(0).U32(1).U32(0).U32(1).U32(0).U32(3).U32(2).Text("CATMaterialCont").U8(0);
  items.U16(5).U16(16380).U32(document.innerStreamSize / kWord + 1);
  table[root].furtherItems = 2;
  table[root].content = items.Take();
  table[root].streamSize = document.innerStreamSize;

  const std::size_t compound = table.Add(root, kCompound);
  return table.Finish({compound, root});
}

}  // namespace

ContainerTable MakeContainerTable(const CCatiaV5File& document) {
  if (document.IsPart()) return PartTable(document);
  return document.IsProduct() ? ProductTable(document) : MaterialTable(document);
}

}  // namespace norvlumo
