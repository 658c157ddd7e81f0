// The drafting standard is written as real documents have it, and the reader finds its way in it.
#include "norvlumo/containers/drafting_standard.h"

#include <gtest/gtest.h>

#include <map>

#include "norvlumo/format/byte_cursor.h"
#include "norvlumo/reader/core/container/data_block.h"

namespace norvlumo::testing {
namespace {

using Bytes = std::span<const std::uint8_t>;

// By their types. The views are into the entry.
std::map<int, Bytes> ItemsOf(Bytes entry) {
  std::map<int, Bytes> items;
  ByteCursor cursor(entry);
  cursor.Skip(2);
  const int count = cursor.Read<std::uint16_t>().value();
  cursor.Skip(4);
  for (int place = 1; place <= count; ++place) {
    EXPECT_EQ(cursor.Read<std::uint16_t>(), place);
    const int type = cursor.Read<std::uint16_t>().value();
    // The length counts words of 8 bytes and includes the item's own header, so an item of 3 words
    // has 16 bytes of data.
    items[type] = cursor.Take(8 * cursor.Read<std::uint32_t>().value() - 8).value();
  }
  EXPECT_TRUE(cursor.AtEnd());
  return items;
}

// FNV-1a with 32 bits: XOR comes before the multiplication, which is meant to wrap around. Empty
// data gives the starting value.
std::uint32_t HashOf(Bytes bytes) {
  std::uint32_t hash = 0x811C9DC5;
  for (const std::uint8_t byte : bytes) hash = (hash ^ byte) * 0x01000193;
  return hash;
}

// The hashes are those of real documents, without fonts of their own.
TEST(DraftingStandard, IsTheSameToTheByteAsInRealDocuments) {
  using Hashes = std::map<int, std::uint32_t>;
  // Item 170 is there in R11 alone, 169 changes with R14 and 281 with R19.
  const std::pair<Release, Hashes> cases[] = {
      {kR11, {{281, 0xE53252DF}, {282, 0x9DBB8F20}, {168, 0xDE964FDB}, {169, 0xC3AA9A6B}, {170, 0xF41292D5}}},
      {kR14, {{281, 0xE53252DF}, {282, 0x9DBB8F20}, {168, 0xDE964FDB}, {169, 0x80D2F81C}}},
      {kR19, {{281, 0x32B796EC}, {282, 0x9DBB8F20}, {168, 0xDE964FDB}, {169, 0x80D2F81C}}},
  };
  for (const auto& [release, real] : cases) {
    Hashes written;
    // The list keeps both entries alive during the loop, which the views from ItemsOf need.
    for (const auto& entry : {DraftingStandardEntry(release, {}), DimensionDefaultsEntry(release)}) {
      for (const auto& [type, data] : ItemsOf(entry)) written[type] = HashOf(data);
    }
    // Compares whole maps, so an item too many or too few fails as well as a wrong hash.
    EXPECT_EQ(written, real) << Number(release);
  }
}

TEST(DraftingStandard, TheReaderFindsEachStandardAndTheFormatsBehindTheFonts) {
  // Two fonts, since what stands behind them moves with their number and must still be found.
  const DraftingFont fonts[] = {{"1AA197QQ"}, {.code = "HIBQPIFM", .isProportional = true}};
  const std::vector<std::uint8_t> entry = DraftingStandardEntry(kR19, fonts);
  std::map<int, Bytes> items = ItemsOf(entry);

  constexpr std::size_t kTextLeaderGap = 21;
  // Names are filled up with spaces to eight characters. The gaps are compared exactly and so must
  // be float: 2.54f is not equal to 2.54.
  const std::tuple<std::string_view, float, int> standards[] = {{"ISO     ", 3.f, 1},
                                                                {"ANSI    ", 2.54f, 2},
                                                                {"DIN     ", 0.5f, 1},
                                                                {"JIS     ", 0.5f, 1},
                                                                {"ASME    ", 2.54f, 2}};
  for (const auto& [name, gap, kind] : standards) {
    // A new block for each name, so that a result of the round before can't pass for this one.
    DataBlock block(ByteOrder::kLittle);
    block.ReadNamedParameterBlock(items[281], name);
    ASSERT_TRUE(block.named) << name;
    EXPECT_EQ(block.named->values[kTextLeaderGap], gap) << name;
    EXPECT_EQ(block.named->kind, kind) << name;
  }

  DataBlock block(ByteOrder::kLittle);
  block.ReadEntries(items[282]);
  ASSERT_EQ(block.entries.size(), 23U);
  EXPECT_EQ(block.entries.front().name, "TOL_NUM2");
  EXPECT_EQ(block.entries.front().reals[5], 0.7);
  EXPECT_EQ(block.entries[21].name, "ISOCOMB");
  EXPECT_EQ(block.entries[21].kind, 2);
}

}  // namespace
}  // namespace norvlumo::testing
