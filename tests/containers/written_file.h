// A written document as a reader finds it: its streams through the directory, names through their lists.
#pragma once

#include <gtest/gtest.h>

#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/format/byte_cursor.h"
#include "norvlumo/format/identifier_text.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {

// Little-endian suits most streams; the directory and the lists of names are big-endian and must
// say so.
inline ByteCursor CursorOn(std::string_view bytes, ByteOrder order = ByteOrder::kLittle) {
  return ByteCursor({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()}, order);
}

// 16-bit characters as bytes, up to the first zero.
inline std::string TakeName(ByteCursor& cursor) {
  std::string name;
  const std::uint32_t length = cursor.Read<std::uint32_t>().value();
  const std::string_view characters = cursor.TakeText(length).value();
  // The high byte of each character comes first, so the letters stand at odd places: 00 44 00 61
  // 00 00 gives "Da". The whole field is taken even if the name ends early, which leaves the
  // cursor at the next value.
  for (std::size_t i = 1; i < length && characters[i] != '\0'; i += 2) name += characters[i];
  return name;
}

// The number is two above the place of the stream in the directory. The kind is 1 for a list and 2
// for other streams.
struct NameListEntry {
  std::uint32_t number;
  int kind;
  std::string name;
  bool operator==(const NameListEntry&) const = default;
};

inline std::vector<NameListEntry> ReadNameList(std::string_view bytes) {
  ByteCursor cursor = CursorOn(bytes, ByteOrder::kBig);
  // The first number is the length of the whole list, with its own four bytes counted. The length
  // at the start of each entry counts itself in the same way.
  EXPECT_EQ(cursor.Read<std::uint32_t>(), bytes.size());
  cursor.Skip(4);
  std::vector<NameListEntry> entries(cursor.Read<std::uint32_t>().value());
  for (NameListEntry& entry : entries) {
    const std::size_t start = cursor.Position();
    const std::uint32_t length = cursor.Read<std::uint32_t>().value();
    entry.number = cursor.Read<std::uint32_t>().value();
    entry.kind = cursor.Read<std::uint16_t>().value();
    entry.name = TakeName(cursor);
    EXPECT_EQ(cursor.Position() - start, length);
  }
  EXPECT_TRUE(cursor.AtEnd());
  return entries;
}

struct WrittenStream {
  std::array<std::uint64_t, 3> times;
  std::uint32_t number;
  bool isList;  // of streams
  std::string name;
  std::string bytes;
  bool isMarked;
  // The number of the list that holds the next stream in the directory. The last stream has none
  // after it and carries the length of the directory instead.
  std::uint32_t link;
};

// Reads the whole file at construction and checks the frame on the way; afterwards the streams
// stand in the order of the directory. A frame that does not agree is reported as a test failure
// where the reading can go on.
class WrittenFile {
public:
  explicit WrittenFile(const std::string& path) : bytes_(ReadWholeFile(path)) {
    ByteCursor cursor = CursorOn(bytes_, ByteOrder::kBig);
    // Here stand the start and the length of the directory, which must end exactly with the file.
    cursor.Seek(8);
    const std::uint32_t start = cursor.Read<std::uint32_t>().value();
    directoryLength = cursor.Read<std::uint32_t>().value();
    EXPECT_EQ(start + directoryLength, bytes_.size());
    cursor.Seek(start);
    EXPECT_EQ(cursor.TakeText(15), "CATIA_V5 CB0001");
    cursor.Skip(8);
    const std::uint16_t count = cursor.Read<std::uint16_t>().value();
    EXPECT_EQ(cursor.Read<std::uint16_t>(), count + 1);
    streamLength = cursor.Read<std::uint32_t>().value();
    EXPECT_EQ(cursor.Read<std::uint32_t>(), bytes_.size());
    cursor.Seek(start + 162);
    // The header takes 64 bytes. With the lengths of all streams added, the sum must be the start
    // of the directory, so a gap or an overlap that changes the sum is found.
    std::size_t total = 64;
    for (std::uint16_t i = 0; i < count; ++i) total += Take(cursor).bytes.size();
    EXPECT_EQ(total, start) << "streams and header fill the file up to the directory";
    EXPECT_EQ(cursor.TakeText(8), std::string_view("CB__END\0", 8));
  }

  // A stream by its place among those of its name.
  const std::string& Stream(std::string_view name, int place = 0) const {
    for (const WrittenStream& stream : streams) {
      // The place is counted down only at streams of the right name, because the name is tested
      // first. Place 2 thus passes over two of them.
      if (stream.name == name && place-- == 0) return stream.bytes;
    }
    ADD_FAILURE() << "no stream " << name;
    static const std::string none;
    return none;
  }

  // That of a container, told by its class, which stands in the properties after it.
  const std::string& DataOf(std::string_view containerClass) const {
    // Remembers the latest data stream while going through the directory, and takes it once
    // properties after it contain the class. This relies on the data standing before its
    // properties. If none match, the stream that has the class itself as its name is looked up.
    const WrittenStream* data = nullptr;
    for (const WrittenStream& stream : streams) {
      if (stream.name.starts_with("Cont_")) data = &stream;
      if (stream.name.ends_with("CATStorageProperty") && data != nullptr &&
          stream.bytes.find(containerClass) != std::string::npos) {
        return data->bytes;
      }
    }
    return Stream(containerClass);
  }

  std::vector<WrittenStream> streams;
  std::uint32_t directoryLength;
  std::uint32_t streamLength;  // of all that are no lists, as the head of the directory tells

private:
  const WrittenStream& Take(ByteCursor& cursor) {
    // The reference returned holds only until the next call, since a longer vector may move its
    // streams. The constructor uses it at once.
    WrittenStream& stream = streams.emplace_back();
    cursor.Skip(12);
    for (std::uint64_t& time : stream.times) {
      // The lower half of a time comes first, although each half is big-endian in itself.
      const std::uint64_t low = cursor.Read<std::uint32_t>().value();
      time = low | std::uint64_t{cursor.Read<std::uint32_t>().value()} << 32;
    }
    cursor.Skip(36);
    stream.name = TakeName(cursor);
    const std::uint32_t rest = cursor.Read<std::uint32_t>().value();
    const std::size_t restStart = cursor.Position();
    stream.number = cursor.Read<std::uint32_t>().value();
    stream.isList = cursor.Read<std::uint16_t>() == 1;
    cursor.Skip(4);
    const std::uint32_t size = cursor.Read<std::uint32_t>().value();
    cursor.Skip(64);
    // An empty stream has no record of its extent, so these 20 bytes are missing from its entry
    // and must not be skipped.
    if (size > 0) {
      cursor.Skip(4);
      const std::uint32_t offset = cursor.Read<std::uint32_t>().value();
      // A length past the end of the file is cut by substr without a word; the comparison with the
      // size told earlier finds it.
      stream.bytes = bytes_.substr(offset, cursor.Read<std::uint32_t>().value());
      EXPECT_EQ(stream.bytes.size(), size);
      cursor.Skip(8);
    }
    stream.isMarked = cursor.Read<std::uint32_t>() == 1U;
    stream.link = cursor.Read<std::uint32_t>().value();
    // The length of the rest does not count its own four bytes, unlike the lengths in the lists of
    // names.
    EXPECT_EQ(cursor.Position() - restStart, rest);
    return stream;
  }

  std::string bytes_;
};

// Every number in a list of streams leads to the stream of that name, and the directory tells of each stream
// which list holds the next one.
inline void ExpectNumbersToAgree(const WrittenFile& file) {
  // From the number of a stream to the number of the list that names it.
  std::map<std::uint32_t, std::uint32_t> holders;
  std::size_t length = 0;
  for (const WrittenStream& list : file.streams) {
    if (!list.isList) {
      length += list.bytes.size();
      continue;
    }
    for (const NameListEntry& entry : ReadNameList(list.bytes)) {
      // A number below 2 wraps round to a very large one, so this one test covers both ends before
      // the number is used as an index.
      ASSERT_LT(entry.number - 2, file.streams.size()) << entry.name;
      const WrittenStream& stream = file.streams[entry.number - 2];
      EXPECT_EQ(entry.name, stream.name) << list.name;
      EXPECT_EQ(entry.kind, stream.isList ? 1 : 2) << entry.name;
      holders[entry.number] = list.number;
    }
  }
  EXPECT_EQ(file.streamLength, length);
  EXPECT_EQ(holders.size() + 1, file.streams.size()) << "one list holds each, but for the outermost";
  // The first stream is the outermost list and has no holder, so the links begin with the second:
  // each stream tells the holder of the one after it.
  for (std::size_t i = 1; i < file.streams.size(); ++i) {
    EXPECT_EQ(file.streams[i - 1].link, holders[file.streams[i].number]) << file.streams[i].name;
  }
  EXPECT_EQ(file.streams.back().link, file.directoryLength);
}

// The identifier texts of the containers that "Indexe" leads to in "Data".
inline std::set<std::string> ListedContainers(const WrittenFile& file) {
  constexpr std::uint16_t kContainer = 46;
  std::set<std::string> identifiers;
  ByteCursor index = CursorOn(file.Stream("Indexe"));
  ByteCursor data = CursorOn(file.Stream("Data"));
  while (!index.AtEnd()) {
    // An entry begins with its length in units of eight bytes, and its kind follows after two more
    // bytes. Entries of other kinds are passed over by that length.
    const std::size_t start = index.Position();
    const std::size_t words = index.Read<std::uint16_t>().value();
    index.Skip(2);
    if (index.Read<std::uint16_t>() == kContainer) {
      index.Skip(14);
      // Places in "Data" count units of eight bytes from 1, so place 5 is byte 32. The record
      // found there begins with the place of its index entry, counted likewise: an entry at byte
      // 16 is 3.
      data.Seek(8 * (index.Read<std::uint32_t>().value() - std::size_t{1}));
      EXPECT_EQ(data.Read<std::uint32_t>(), start / 8 + 1);
      data.Skip(32);
      data.Skip(8 * std::size_t{data.Read<std::uint32_t>().value()});  // the classes
      identifiers.insert(IdentifierText(data.Take(16).value().first<16>()));
    }
    // A length of zero would keep the loop at the same entry for ever, and a seek that fails has
    // no next entry.
    if (words == 0 || !index.Seek(start + 8 * words)) throw std::runtime_error("the index breaks off");
  }
  return identifiers;
}

// Numbers, lengths and containers are the same wherever the file tells them.
inline void ExpectToAgree(const WrittenFile& file) {
  ExpectNumbersToAgree(file);

  ByteCursor lengths = CursorOn(file.Stream("GesToler"));
  // Two pairs of numbers tell the ends of "Data" and "Indexe", in units of eight bytes counted
  // from 1. For an "Indexe" of 440 bytes the number is 56, as 8 * (56 - 1) = 440.
  for (const std::size_t offset : {12, 28}) {
    lengths.Seek(offset);
    for (const char* name : {"Data", "Indexe"}) {
      EXPECT_EQ(8 * (lengths.Read<std::uint32_t>().value() - 1), file.Stream(name).size()) << name;
    }
  }

  std::set<std::string> containers = ListedContainers(file);
  std::set<std::string> named{"CATIA1", file.streams.at(0).name};
  for (const NameListEntry& entry : ReadNameList(file.Stream("CATIA1"))) named.insert(entry.name);
  for (const WrittenStream& stream : file.streams) {
    if (stream.isList) {
      EXPECT_TRUE(named.contains(stream.name)) << stream.name;
    } else if (stream.name.starts_with("Cont_")) {
      // The identifier follows the five letters of "Cont_". Erasing it also finds a second stream
      // for the same container, as the second time nothing is left to erase.
      EXPECT_EQ(containers.erase(stream.name.substr(5)), 1U) << stream.name;
    }
  }
  EXPECT_EQ(containers.size(), 2U) << "only the outermost and the compound container have no data stream";
}

}  // namespace norvlumo::testing
