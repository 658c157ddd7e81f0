/*
 * Builds container tables for parts, products and material documents and checks that index and
 * data fit each other. ReadIndex decodes the index into entries; ExpectToHangTogether follows each
 * one into the data, adds up their sizes and hands them to ExpectPlacesInOrder for the order
 * inside containers. The spec stream is not in the table, so its size must be given both to the
 * document and to the check. Other tests compare exact bytes, where a change of layout shows at
 * once.
 */
#include "norvlumo/containers/container_table.h"

#include <gtest/gtest.h>

#include <map>
#include <optional>
#include <set>

#include "norvlumo/format/byte_cursor.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/materials/material_document.h"
#include "norvlumo/product/product_document.h"
#include "tests/containers/part_file.h"

namespace norvlumo::testing {
namespace {

// Numbers of entries and positions count words of 8 bytes from 1. An entry's number is the word
// where it starts in the index, so it changes when an entry before it grows.
struct IndexEntry {
  std::uint32_t word, position, previous, next;
  std::vector<std::uint32_t> links;
};

// An entry has 40 bytes before its links: its length in words at 0, the position at 20, the
// neighbors at 24 and 28 and the number of links at 32.
std::vector<IndexEntry> ReadIndex(const ContainerTable& table) {
  std::vector<IndexEntry> entries;
  ByteCursor cursor(table.index);
  while (!cursor.AtEnd()) {
    const std::size_t start = cursor.Position();
    const std::uint16_t words = cursor.Read<std::uint16_t>().value();
    IndexEntry& entry = entries.emplace_back();
    // An entry of 6 words at byte 0 has the number 1, and the next, at byte 48, has 48 / 8 + 1 =
    // 7.
    entry.word = static_cast<std::uint32_t>(start / 8 + 1);
    cursor.Skip(18);
    entry.position = cursor.Read<std::uint32_t>().value();
    entry.previous = cursor.Read<std::uint32_t>().value();
    entry.next = cursor.Read<std::uint32_t>().value();
    entry.links.resize(cursor.Read<std::uint16_t>().value());
    cursor.Skip(6);
    // The highest byte of a link is not part of the number: 0700001A is the number 7 with 1A above
    // it.
    for (std::uint32_t& link : entry.links) link = cursor.Read<std::uint32_t>().value() & 0xFFFFFF;
    // Goes by the stated length, since an odd number of links leaves four bytes unused at the end.
    EXPECT_TRUE(cursor.Seek(start + 8U * words));
  }
  return entries;
}

// The containers in one have the places 1, 2, 3 ..., and it tells their number.
void ExpectPlacesInOrder(const std::vector<IndexEntry>& entries, const std::vector<std::uint8_t>& data) {
  std::map<std::uint32_t, std::uint32_t> positions;
  // Position 100 is byte 8 * 99 = 792 of the data.
  for (const IndexEntry& entry : entries) positions[entry.word] = 8U * (entry.position - 1);
  // Beyond the end this gives no value, which equals no number, so the comparison fails instead of
  // reading outside the data.
  const auto numberAt = [&](std::size_t offset) {
    ByteCursor cursor(data);
    return cursor.Seek(offset) ? cursor.Read<std::uint32_t>() : std::nullopt;
  };
  // Offsets in bytes from the start of a container's data.
  constexpr std::size_t kPlace = 12, kCount = 24;
  for (const IndexEntry& entry : entries) {
    // Such an entry holds no containers, so there is no count or place to compare.
    if (entry.links.empty() || entry.links.front() == entry.word) continue;  // an older drafting element
    EXPECT_EQ(numberAt(positions[entry.word] + kCount), entry.links.size());
    std::uint32_t place = 0;
    for (const std::uint32_t link : entry.links) EXPECT_EQ(numberAt(positions[link] + kPlace), ++place);
  }
}

// Every entry leads to its own in "Data" and, by links and rings, only to entries.
void ExpectToHangTogether(const ContainerTable& table, std::uint32_t streamSize) {
  std::vector<std::uint8_t> data = table.dataBeforeStream;
  // Zeros fill the room of the spec stream, because positions behind it count its bytes too.
  data.resize(data.size() + streamSize);
  data.insert(data.end(), table.dataAfterStream.begin(), table.dataAfterStream.end());
  EXPECT_EQ(data.size(), 8U * table.dataWords);
  EXPECT_EQ(table.index.size(), 8U * table.indexWords);

  const std::vector<IndexEntry> entries = ReadIndex(table);
  std::set<std::uint32_t> words;
  for (const IndexEntry& entry : entries) words.insert(entry.word);
  std::uint32_t listed = 0;
  std::set<std::uint32_t> linked;
  for (const IndexEntry& entry : entries) {
    ByteCursor cursor(data);
    ASSERT_TRUE(cursor.Seek(8U * (entry.position - 1)));
    EXPECT_EQ(cursor.Read<std::uint32_t>(), entry.word);
    // The second number in the data of an entry is its size in words, with both numbers included.
    // The sum over all entries must give the whole stream, so a gap or a wrong size shows up
    // below.
    listed += cursor.Read<std::uint32_t>().value();
    EXPECT_TRUE(words.contains(entry.previous) && words.contains(entry.next));
    for (const std::uint32_t link : entry.links) {
      EXPECT_TRUE(words.contains(link)) << link;
      linked.insert(link);
    }
  }
  EXPECT_EQ(listed, table.dataWords) << "the entries fill the stream";
  ExpectPlacesInOrder(entries, data);
}

// The first number of an element is its size in words, which includes the four bytes of the
// entry's number in front: 4 + 12 bytes are 2 words, 4 + 20 bytes are 3.
DraftingContent TwoElements() {
  return {.fonts = {{"1AA197QQ"}},
          .elements = {"02000000"
                       "01000000"
                       "03000000",
                       "03000000"
                       "01000000"
                       "04000000"
                       "0102030405060708"}};
}

TEST(ContainerTable, OfAPartHangsTogether) {
  // Each of the five bits switches one kind of content, so the 32 rounds cover all combinations.
  for (unsigned bits = 0; bits < 32; ++bits) {
    SCOPED_TRACE(bits);
    ContentFlags content;
    content.selectionSets = bits & 1;
    content.materials = bits & 2;
    content.partNamedViews = bits & 4;
    content.defaultCamera = bits & 8;
    content.annotations = bits & 16;
    PartFile file(kR19, content);
    // Set in all rounds, though the sizes below count the elements just where there are
    // annotations.
    file.part.drafting = TwoElements();
    const ContainerTable table = MakeContainerTable(file.part);
    ExpectToHangTogether(table, 0);

    // One container for each kind of content; those of annotations bring more.
    const std::uint32_t groups =
        content.selectionSets + content.materials + content.partNamedViews + content.defaultCamera;
    // Links take four bytes, so two share a word of the index, and an odd one still needs a whole
    // word: three more containers take 2 words.
    const std::uint32_t pairs = (groups + content.annotations + 1) / 2;
    // For bits = 3 there are two groups and one word of links: 55 + 10 + 1 = 66 words of index and
    // 124 + 24 = 148 words of data.
    EXPECT_EQ(table.indexWords, 55 + 5 * groups + pairs + content.annotations * (43U + 2 * 6));
    EXPECT_EQ(table.dataWords,
              124 + 12 * groups + content.defaultCamera + content.annotations * (7522U + 10 + 2 + 3));
  }
}

TEST(ContainerTable, OfAProductHangsTogetherAroundItsSpecStream) {
  for (const Release release : {kR12, kR13}) {
    for (unsigned bits = 0; bits < 64; ++bits) {
      SCOPED_TRACE(bits);
      CCatV5Product product("", release, false, "");
      // Has to be set before the table is made and must equal the size given to
      // ExpectToHangTogether below. It is a multiple of 8, since the data is counted in words.
      product.innerStreamSize = 80;
      product.content.productNamedViews = bits & 1;
      product.content.materials = bits & 2;
      product.content.sections = bits & 4;
      product.content.scenes = bits & 8;
      product.content.defaultCamera = bits & 16;
      product.content.annotations = bits & 32;
      product.drafting = TwoElements();
      const ContainerTable table = MakeContainerTable(product);
      EXPECT_EQ(table.dataBeforeStream.size(), 96U);
      ExpectToHangTogether(table, 80);
    }
  }
}

TEST(ContainerTable, BeginsWithTheOutermostContainer) {
  CCatV5Product product("", kR15, false, "");
  // Fixes the identifier, which is otherwise not known to the test and would stand in the bytes
  // below.
  product.identity.Keep(product_containers::kProduct, "0123456789ABCDEF0123456789ABCDEF");
  product.innerStreamSize = 616;
  const ContainerTable table = MakeContainerTable(product);
  // From 01006C00 on, each item starts with its number, its type and its length in words with this
  // header included. The last one announces the spec stream: 4E is 78 words, one for the header
  // and 616 / 8 = 77 for the stream.
  EXPECT_EQ(BytesToHex(table.dataBeforeStream),
            "0100000063000000"
            "0100050001000000"
            "01006C00020000000100000000000000"
            "0200812004000000"
            "43415450726F64436F6E7400"
            "43415446656174436F6E7400"
            "0300F700030000000123456789ABCDEF0123456789ABCDEF"
            "0400C0200A000000"
            "01000000000000005635555345524944"
            "02000000010000000B00000000000000"
            "01000000000000000100000000000000"
            "030000000200000043415450726F6443"
            "6F6E740000000000"
            "0500FC3F4E000000");
  EXPECT_EQ(BytesToHex(table.index),
            "0600BF002E00000000000000000200E70100000101000000010000000100000001000000000000000700001A00000000"
            "0500BF002E00000000000000000200E7020000016400000007000000070000000000010000000000");
  // The outermost container fills 63 (99) words, 176 bytes before the stream and 616 in it; the
  // next one starts at word 100 and takes 12.
  EXPECT_EQ(table.dataWords + 1, 112U);
}

TEST(ContainerTable, MarksTheDraftingStandardOfProductsOnly) {
  const auto standardEntry = [](CCatiaV5File& document) {
    document.content.annotations = true;
    const std::string index = BytesToHex(MakeContainerTable(document).index);
    // 64 digits are 32 bytes, so this is the word that starts with the number of links. The mark
    // of a product is in the two bytes after that number, which ReadIndex skips.
    return index.substr(index.find("0500BF00008F") + 64, 16);
  };
  CCatV5Product product("", kR19, false, "");
  EXPECT_EQ(standardEntry(product), "0000010000000000");
  PartFile file(kR19);
  EXPECT_EQ(standardEntry(file.part), "0000000000000000");
}

TEST(ContainerTable, OfAMaterialDocumentEndsWithTheSpecStream) {
  CCatV5Material document("", kR19, false);
  document.innerStreamSize = 64;
  const ContainerTable table = MakeContainerTable(document);
  EXPECT_EQ(table.dataBeforeStream.size(), 280U);
  EXPECT_TRUE(table.dataAfterStream.empty());
  ExpectToHangTogether(table, 64);
  // The outermost container comes first in the index but second in the data: its position 0D is
  // byte 96, behind the 12 words of the container at position 1. This lets the spec stream end the
  // data.
  EXPECT_EQ(BytesToHex(table.index),
            "0600BF002E00000000000000000200E7010000010D000000010000000100000001000000000000000700001A00000000"
            "0500BF002E00000000000000000200E7020000010100000007000000070000000000010000000000");
}

// The header's mark and the outermost container's user came together; the next container's came later.
TEST(ContainerTable, NamesUsersFromV5R15On) {
  for (const auto& [release, users] : {std::pair{kR14, 0}, {kR15, 1}, {kR22, 1}, {kR23, 2}}) {
    PartFile file(release);
    const std::string data = BytesToHex(MakeContainerTable(file.part).dataBeforeStream);
    int found = 0;
    // Moves on by one digit after each find, as the search would otherwise find the same place
    // forever.
    for (std::size_t at = 0; (at = data.find(BytesToHex("V5USERID"), at)) != std::string::npos; ++at) ++found;
    EXPECT_EQ(found, users) << release;
    file.Write();
    // The mark doesn't count users: it is 2 with one user and also with two.
    EXPECT_EQ(ReadWholeFile(file.path)[59], users == 0 ? 0 : 2) << release;
  }
}

}  // namespace
}  // namespace norvlumo::testing
