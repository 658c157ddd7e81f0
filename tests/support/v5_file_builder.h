// Composes V5 container files from streams and containers, independently of the library's writer, so that a
// test can also make what the writer never would.
#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/format/byte_buffer.h"

namespace norvlumo::testing {

using Bytes = std::vector<std::uint8_t>;

// Takes the characters alone; a closing zero is the caller's to add, as HeaderStreams does for
// container names.
inline Bytes ToBytes(std::string_view text) { return Bytes(text.begin(), text.end()); }

// The Add methods gather streams and containers, Build describes the containers in three header
// streams and puts these first, and Compose lays out the bytes and the directory. AddItem works on
// the container added last, so the order of calls matters.
class V5FileBuilder {
public:
  struct Stream {
    std::string name;
    Bytes bytes;
    std::size_t segments = 1;  // an empty stream has none
    bool reversed = false;     // the last segment holds the first bytes
  };

  // The order of the header streams, and a digit: containers are identified by 1_2_3_1, 1_2_3_2 and so on.
  explicit V5FileBuilder(ByteOrder order = ByteOrder::kLittle, std::uint32_t family = 1)
      : order_(order), family_(family) {}

  V5FileBuilder& Add(Stream stream) {
    streams_.push_back(std::move(stream));
    return *this;
  }
  V5FileBuilder& Add(std::string name, Bytes bytes) { return Add(Stream{std::move(name), std::move(bytes)}); }
  // The number is taken before the container is stored, so the first gets 1, as HeaderStreams
  // counts it. It is written in hex: the tenth container is 1_2_3_a. The entry's contents stay
  // empty, since the data goes into a stream.
  V5FileBuilder& AddContainer(std::string name, Bytes data) {
    std::ostringstream words;
    words << std::hex << family_ << "_2_3_" << containers_.size() + 1;
    const std::string identifier = words.str();
    containers_.push_back({std::move(name), {}});
    Add(identifier, NameList({{9, "Cont_" + identifier}}));
    return Add("Cont_" + identifier, std::move(data));
  }
  // A container that the segment directory holds itself.
  V5FileBuilder& AddKeptContainer(std::string name, Bytes contents) {
    containers_.push_back({std::move(name), std::move(contents)});
    return *this;
  }
  // An item of the last container's entry in the segment directory. Its data is filled up to whole words.
  V5FileBuilder& AddItem(std::uint16_t type, Bytes data) {
    // Needs a container added before: on an empty list back() is undefined.
    containers_.back().items.push_back({type, std::move(data)});
    return *this;
  }
  // Begins the file with four more bytes.
  V5FileBuilder& Shift() {
    base_ = 4;
    return *this;
  }

  // With the header streams and the table of contents.
  Bytes Build() const {
    std::vector<Stream> streams = HeaderStreams();
    std::vector<std::pair<std::uint32_t, std::string>> contents;
    const auto append = [&](const std::vector<Stream>& more) {
      streams.insert(streams.end(), more.begin(), more.end());
    };
    append(streams_);
    for (std::size_t i = 0; i < streams.size(); ++i) {
      // The three header streams take 2, 3 and 4, so the first added stream is 5. The table is
      // made before CATIA1 joins the streams and does not list it.
      contents.emplace_back(static_cast<std::uint32_t>(i) + 2, streams[i].name);
    }
    append({{"CATIA1", NameList(contents)}});
    return Compose(streams, base_);
  }

  // The streams alone.
  static Bytes Compose(std::span<const Stream> streams, std::uint32_t base = 0) {
    ByteBuffer file(ByteOrder::kBig);
    // The words at 8 and 12 are filled in once the streams are written. The head takes 7 + 1 + 4 +
    // 4 + 56 = 72 bytes, so without a base the first segment starts at 72.
    file.Raw(Bytes(base)).Text("V5_CFV2").U8(0).U32(0).U32(0).Raw(Bytes(56));
    ByteBuffer directory(ByteOrder::kBig);
    directory.Text("CATIA_V5 CB0001").Raw(Bytes(49)).U32(3).Raw(Bytes(11));
    for (const Stream& stream : streams) AppendStream(stream, base, file, directory);
    directory.Text("CB__END").U8(0);
    // Counted from the base, as the segment offsets are; the directory begins where the segments
    // end.
    file.Patch(base + 8, static_cast<std::uint32_t>(file.Size() - base));
    file.Patch(base + 12, static_cast<std::uint32_t>(directory.Size()));
    // The reader counts the base offset to the directory's length too.
    return file.Raw(directory.Bytes()).Raw(Bytes(base)).Take();
  }

  static Bytes NameList(const std::vector<std::pair<std::uint32_t, std::string>>& names) {
    ByteBuffer list(ByteOrder::kBig);
    list.U32(0).U32(0).U32(static_cast<std::uint32_t>(names.size()));
    for (const auto& [number, name] : names) AppendName(name, list.U32(0).U32(number).U16(0));
    return list.Take();
  }

private:
  struct Item {
    std::uint16_t type;
    Bytes data;
  };
  struct Container {
    std::string name;
    // When empty, the item of type 16380 is left out.
    Bytes contents;
    std::vector<Item> items{};
  };

  static void AppendName(std::string_view name, ByteBuffer& target) {
    // The length counts bytes, the closing two included: Data gives 2 * 4 + 2 = 10.
    target.U32(static_cast<std::uint32_t>(2 * name.size() + 2));
    for (const char unit : name) target.U8(0).U8(static_cast<std::uint8_t>(unit));
    target.U16(0);
  }

  static void AppendStream(const Stream& stream, std::uint32_t base, ByteBuffer& file,
                           ByteBuffer& directory) {
    AppendName(stream.name, directory.Raw(Bytes(72)));
    directory.U32(86).Raw(Bytes(10)).U32(static_cast<std::uint32_t>(stream.bytes.size())).Raw(Bytes(64));
    std::span<const std::uint8_t> rest = stream.bytes;
    std::vector<std::span<const std::uint8_t>> pieces;
    // The rest is shared among the segments left: 10 bytes in 3 give 3, 3 and 4. With more
    // segments than bytes the first come out empty, as 2 bytes in 3 give 0, 1 and 1. Bytes need at
    // least one segment, as left divides.
    for (std::size_t left = stream.segments; !rest.empty(); --left) {
      pieces.push_back(rest.first(rest.size() / left));
      rest = rest.subspan(pieces.back().size());
    }
    if (stream.reversed) std::reverse(pieces.begin(), pieces.end());
    for (const auto piece : pieces) {
      // The offset is the file's size before the piece goes in, so the entry has to be written
      // first.
      directory.U32(0)
          .U32(static_cast<std::uint32_t>(file.Size() - base))
          .U32(static_cast<std::uint32_t>(piece.size()))
          .U32(0)
          .U32(stream.reversed);
      file.Raw(piece);
    }
    directory.Raw(Bytes(8));
  }

  std::vector<Stream> HeaderStreams() const {
    ByteBuffer header(order_), index(order_), data(order_);
    for (std::size_t i = 0; i < containers_.size(); ++i) {
      const Container& container = containers_[i];
      // Each entry is linked to itself.
      const auto word = static_cast<std::uint32_t>(index.Size() / 8 + 1);
      // An entry has 48 bytes, six words of eight, so entries begin at words 1, 7, 13. The place
      // of the container's data is read before that data is appended.
      index.U16(6).U16(0).U16(46).Raw(Bytes(14)).U32(static_cast<std::uint32_t>(data.Size() / 8 + 1));
      index.Raw(Bytes(8)).U16(1).Raw(Bytes(6)).U32(0x1A000000 | word).U32(0);

      ByteBuffer identifier(ByteOrder::kBig);
      // The same numbers as in the name from AddContainer, big-endian even when the header streams
      // are little-endian.
      identifier.U32(family_).U32(2).U32(3).U32(static_cast<std::uint32_t>(i + 1));
      std::vector<Item> items{{247, identifier.Take()}, {8321, ToBytes(container.name)}};
      items[1].data.push_back(0);
      if (!container.contents.empty()) items.push_back({16380, container.contents});
      items.insert(items.end(), container.items.begin(), container.items.end());
      data.Raw(Bytes(10)).U16(static_cast<std::uint16_t>(items.size())).U32(0);
      for (const Item& item : items) {
        // Rounded up, 5 bytes to one word and 16 to two. The stored count adds one for the item's
        // own eight-byte head, and the padding keeps data.Size() / 8 exact for the next container.
        const std::size_t words = (item.data.size() + 7) / 8;
        data.U16(0).U16(item.type).U32(static_cast<std::uint32_t>(words + 1)).Raw(item.data);
        data.Raw(Bytes(words * 8 - item.data.size()));
      }
    }
    // Written after the loop, as it holds the word behind the last index entry: 13 for two
    // containers, 1 for none.
    header.U32(1568).Raw(Bytes(12)).U32(static_cast<std::uint32_t>(index.Size() / 8 + 1)).Raw(Bytes(1520));
    return {{"GesToler", header.Take()}, {"Indexe", index.Take()}, {"Data", data.Take()}};
  }

  ByteOrder order_;
  std::uint32_t family_;
  std::uint32_t base_ = 0;
  std::vector<Stream> streams_;
  std::vector<Container> containers_;
};

}  // namespace norvlumo::testing
