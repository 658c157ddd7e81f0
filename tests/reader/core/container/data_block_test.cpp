#include "norvlumo/reader/core/container/data_block.h"

#include <gtest/gtest.h>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/reader/loader/loader_fixture.h"

namespace {

using norvlumo::ByteBuffer;
using norvlumo::ByteOrder;
using Bytes = std::vector<std::uint8_t>;

constexpr std::size_t kBlockLength = 6256;

// A parameter block whose floats tell their own place.
Bytes ParameterBlock(ByteOrder order, std::string_view name = "") {
  ByteBuffer block(order);
  for (std::size_t place = 0; place < kBlockLength; place += 4) block.F32(static_cast<float>(place));
  Bytes bytes = block.Take();
  std::fill_n(bytes.begin(), 8, std::uint8_t{0});
  std::copy(name.begin(), name.end(), bytes.begin());
  bytes[56] = 2;
  bytes[4996] = 1;
  bytes[2049] = 7;
  return bytes;
}

std::string FailureOf(auto read) try {
  DataBlock block(ByteOrder::kLittle);
  read(block);
  return "";
} catch (const CKvException& failure) {
  return failure.GetMessage();
}

TEST(DataBlock, ReadsParameterBlocks) {
  for (const ByteOrder order : {ByteOrder::kLittle, ByteOrder::kBig}) {
    DataBlock block(order);
    EXPECT_EQ(DataBlock::GetValue21(&block), 0);
    block.standard = block.ReadParameterBlock(ParameterBlock(order));
    EXPECT_EQ(block.standard->values[0], 1516);
    EXPECT_EQ(block.standard->flags[0], 7);
    EXPECT_EQ(DataBlock::GetValue18(&block), 3520);
    EXPECT_EQ(DataBlock::GetValue21(&block), 4292);
    std::int32_t flag = 9;
    double first = 9, second = 9;
    EXPECT_FALSE(DataBlock::GetPairValues(&block, flag, first, second));
    EXPECT_EQ(flag, 0);
    block.named = block.standard;
    EXPECT_TRUE(DataBlock::GetPairValues(&block, flag, first, second));
    EXPECT_EQ(flag, 1);
    EXPECT_EQ(first, 2360);
    EXPECT_EQ(second, 2368);
  }
  EXPECT_EQ(FailureOf([](DataBlock& block) { block.ReadParameterBlock(Bytes(kBlockLength - 1)); }),
            "Buffer not as excepted @DataBlockReading");
}

TEST(DataBlock, FindsBlocksByName) {
  ByteBuffer blocks;
  blocks.Raw(Bytes(8)).U16(2).Raw(Bytes(6));
  blocks.Raw(ParameterBlock(ByteOrder::kLittle, "ISO")).Raw(ParameterBlock(ByteOrder::kLittle, "ANSI_LNG"));
  DataBlock found(ByteOrder::kLittle);
  found.ReadNamedParameterBlock(blocks.Bytes(), "ANSI");
  EXPECT_FALSE(found.named);
  found.ReadNamedParameterBlock(blocks.Bytes(), "ANSI_LNG");
  EXPECT_TRUE(found.named);
  const auto cut = blocks.Bytes().first(30);
  EXPECT_EQ(FailureOf([&](DataBlock& block) { block.ReadNamedParameterBlock(cut, "ISO"); }),
            "Offset Exceeded Length @ DataBlock");
  EXPECT_EQ(FailureOf([&](DataBlock& block) { block.ReadNamedParameterBlock(cut, "JIS"); }),
            "Offset Exceeded Length @DataBlock");
}

TEST(DataBlock, ReadsEntriesOfBothKinds) {
  const auto entry = [](std::uint8_t kind, std::uint8_t shape, std::uint8_t fill) {
    Bytes bytes(312);
    std::fill_n(bytes.begin(), 16, std::uint8_t{' '});
    bytes[1] = 'a';
    bytes[3] = 'b';
    bytes[17] = kind;
    bytes[22] = shape;
    bytes[23] = fill;
    bytes[31] = 0x40;  // the highest bytes of reals
    bytes[39] = 0xC0;
    bytes[84] = 18;
    bytes[120] = 19;
    bytes[176] = 5;
    bytes[177] = 7;
    bytes[184] = 6;
    bytes[248] = 30;
    return bytes;
  };
  ByteBuffer list;
  list.Raw(Bytes(12)).U32(1).U32(0).U32(1).U32(0).U32(1).U32(0).U32(3).Raw(Bytes(16 + 80 + 328 + 64));
  list.Raw(entry(7, 1, 0)).Raw(entry(1, 3, 1)).Raw(entry(2, 1, 0));
  DataBlock read(ByteOrder::kLittle);
  read.ReadEntries(list.Bytes());
  const std::vector<DataBlockEntry>& entries = read.entries;
  ASSERT_EQ(entries.size(), 3u);
  EXPECT_EQ(entries[0].name, "ab");
  EXPECT_EQ(entries[0].kind, 1);
  EXPECT_EQ(entries[0].indexes[0], 18u);
  EXPECT_EQ(entries[0].indexes[1], 0u);
  EXPECT_EQ(entries[0].bytes[0], 5);
  EXPECT_EQ(entries[0].bytes[1], 7);
  EXPECT_EQ(entries[0].bytes[4], 6);
  EXPECT_EQ(entries[0].reals[0], 2.0);
  EXPECT_EQ(entries[0].reals[1], -2.0);
  EXPECT_EQ(entries[0].reals[7], -1.0);
  EXPECT_EQ(entries[1].bytes[0], 255);
  EXPECT_EQ(entries[1].bytes[4], 255);
  EXPECT_EQ(entries[1].reals[6], 1.0);
  EXPECT_EQ(entries[2].kind, 2);
  EXPECT_EQ(entries[2].indexes[0], 30u);
  EXPECT_EQ(entries[2].bytes[0], 0);
}

TEST(DataBlock, RefusesCountsWhoseLengthsWrapAround) {
  const auto failure = [](std::uint32_t before, std::uint32_t count) {
    ByteBuffer list;
    list.Raw(Bytes(12)).U32(before).U32(0).U32(0).U32(0).U32(0).U32(0).U32(count).Raw(Bytes(16 + 400));
    return FailureOf([&](DataBlock& block) { block.ReadEntries(list.Bytes()); });
  };
  EXPECT_EQ(failure(1, 1), "");
  EXPECT_EQ(failure(0x10000001, 1), "Offset Exceeded Length @DataBlock");
  EXPECT_EQ(failure(1, 0x20000001), "Offset Exceeded Length @ DataBlock");
}

using DataBlockOfFile = norvlumo::testing::LoaderTest;

TEST_F(DataBlockOfFile, IsBuiltFromTheItemsOfTheDirectoryOrNotAtAll) {
  struct Case {
    std::size_t standardLength;
    std::size_t nameLength;
    bool hasBlock;
    bool hasNamed;
  };
  for (const ByteOrder order : {ByteOrder::kLittle, ByteOrder::kBig}) {
    for (const Case& each : {Case{kBlockLength, 16, true, true},
                             {kBlockLength, 8, true, false},
                             {kBlockLength - 8, 16, false, false}}) {
      Bytes standard = ParameterBlock(order);
      standard.resize(each.standardLength);
      Bytes name = {'I', 'S', 'O'};
      name.resize(each.nameLength);
      ByteBuffer blocks(order);
      blocks.Raw(Bytes(8)).U16(1).Raw(Bytes(6)).Raw(ParameterBlock(order, "ISO"));
      norvlumo::testing::V5FileBuilder file(order);
      // Of two items of a type the later one counts.
      file.AddContainer("CATProdCont", Features()).AddItem(169, Bytes(8)).AddItem(169, standard);
      WholeDocument document(Write(file.AddItem(168, name).AddItem(281, blocks.Take())));
      EXPECT_EQ(document.GetFailure(), "");
      const DataBlock* block = document.GetDataBlock().get();
      EXPECT_EQ(DataBlock::GetValue21(block), each.hasBlock ? 4292 : 0);
      EXPECT_EQ(block != nullptr && block->named, each.hasNamed);
    }
  }
}

}  // namespace
