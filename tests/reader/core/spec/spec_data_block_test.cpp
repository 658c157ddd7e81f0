/*
 * Checks how a spec data block is read from raw bytes whose layout depends on the type name, the
 * version and the kind of stream, and what is left of it when the bytes are cut, claim too much or
 * are random. The fixture tests go through Read, which wraps the value bytes in a stream and fills
 * the shared block, so a second Read in a test replaces the results of the first. The results are
 * then asked through static accessors that take a pointer to the block. In the byte lists a small
 * integer is written as itself plus 129, so 129 is 0, 130 is 1 and 140 is 11.
 */
#include "norvlumo/reader/core/spec/spec_data_block.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/base/missing_values.h"
#include "norvlumo/reader/core/spec/spec_stream.h"

using norvlumo::kSpecR17;
using norvlumo::kSpecR17Beta;
using norvlumo::kSpecR18;
using norvlumo::kSpecR21;
using norvlumo::SpecVersion;

namespace {

using Block = CKvSpecDataBlock;
using Bytes = std::vector<std::uint8_t>;

std::vector<std::int32_t> IntsOf(const Block& block) {
  std::vector<std::int32_t> ints;
  for (int i = 0; i < Block::GetIntCount(&block); ++i) ints.push_back(Block::GetInt(&block, i));
  return ints;
}

std::vector<double> DoublesOf(const Block& block) {
  std::vector<double> doubles;
  for (int i = 0; i < Block::GetDoubleCount(&block); ++i) doubles.push_back(Block::GetDouble(&block, i));
  return doubles;
}

// The stream is attached to bytes, which is a member so that it outlives Read and IsDone can
// compare the position with its size.
struct SpecDataBlockTest : testing::Test {
  // A block named "n" of a type, with the bytes of its values and one more byte after them.
  bool Read(SpecVersion version, std::string_view type, const Bytes& values,
            std::int32_t kind = CKvSpecStream::kPart) {
    norvlumo::ByteBuffer buffer;
    // A text follows a byte with its length plus one, so "n" is written as 2 and the letter. The
    // closing zero belongs to no value, and a read that goes too far would consume it and make
    // IsDone fail.
    buffer.U8(2).Text("n").U8(static_cast<std::uint8_t>(type.size() + 1)).Text(type).Raw(values).U8(0);
    bytes = buffer.Take();
    stream.Attach(bytes, kind);
    stream.SetSpecVersion(version);
    // Starts from an empty block, so that values of an earlier Read cannot pass for those of this
    // one.
    block = {};
    return block.ReadValues(stream);
  }
  // Whether the values were read to their end.
  bool IsDone() const { return stream.Tell() + 1 == bytes.size(); }

  Bytes bytes;
  CKvSpecStream stream;
  Block block;
};

TEST_F(SpecDataBlockTest, ReadsTheLayoutOfTheTypeBeforeVersion28) {
  struct Case {
    const char* type;
    Bytes values;
    std::vector<std::int32_t> ints;
    std::vector<double> doubles;
  };
  // In the tolerance data 130 140 is one item of value 11 and 130 141 one of value 12. The eight
  // bytes after 230 in the transfo data are the double -2.75, which is kept as -2, so the fraction
  // is cut off. In the gen data 254 yields the 4 before it a second time.
  const Case cases[] = {
      {"CATTPSToleranceData", {130, 140, 130, 141, 129}, {11, 12}, {}},
      {"CATTPSDeviationData", {131, 231, 233, 129}, {}, {1, -1}},
      {"CATTransfoData", {130, 230, 0, 0, 0, 0, 0, 0, 6, 0xC0, 129}, {-2}, {}},
      {"CATEarlyGenDataEvol", {129, 131, 133, 254, 129}, {4, 4}, {}},
      {"CATEarlyExternalDataEvol",
       {129, 130, 133, 248, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 129},
       {4},
       {}},
      {"CATTPSSetObject of no known type", {}, {}, {}},
      {"CATTPSFlagNoteData",
       {134, 230, 9, 232, 9, 9, 250, 9, 9, 2, 0, 0, 0, 9, 9, 9, 254, 135, 231, 9, 129},
       {6},
       {}},
      {"CATDrwExternalLink", {130, 131, 129, 129}, {2}, {}},
      {"CATTPSDatumData", {208, 129}, {}, {}},
  };
  for (const Case& c : cases) {
    EXPECT_TRUE(Read(kSpecR17Beta, c.type, c.values)) << c.type;
    EXPECT_EQ(IntsOf(block), c.ints) << c.type;
    EXPECT_EQ(DoublesOf(block), c.doubles) << c.type;
  }
  // The loop leaves the stream at its last case, so the first is read again to see that all five
  // value bytes are consumed.
  EXPECT_TRUE(Read(kSpecR17Beta, "CATTPSToleranceData", cases[0].values));
  EXPECT_TRUE(IsDone());
}

TEST_F(SpecDataBlockTest, ReadsSixSectionsFromVersion28On) {
  const Bytes sections{130, 128, 1,   2,   3,   4,       // an integer in long form
                       130, 231,                         // a double
                       130, 2,   's',                    // a string
                       129, 130, 135,                    // none, then one integer
                       131, 254, 130, 140, 231, 7, 129,  // an empty item, then an integer with a buffer
                       0};
  Bytes withTrailer = sections;
  withTrailer.push_back(129);
  EXPECT_TRUE(Read(kSpecR18, "SetObject", withTrailer));
  EXPECT_TRUE(IsDone());
  // The bytes 1 2 3 4 form 0x04030201 with the lowest first, and the tag keeps them in their
  // order. The 6 comes from 135 in short form and has an empty tag.
  EXPECT_THAT(IntsOf(block), testing::ElementsAre(0x04030201, 6, 11));
  EXPECT_EQ(*Block::GetTag(&block, 0), (Block::Tag{1, 2, 3, 4}));
  EXPECT_EQ(*Block::GetTag(&block, 1), Block::Tag{});
  EXPECT_STREQ(Block::GetString(&block, 0), "s");
  EXPECT_EQ(Block::GetBufferCount(&block), 0);

  // The extended trailer takes three more numbers when its first is 1024 or above.
  Bytes extended = sections;
  // 213 0 is 1024, the lowest first number that is followed by three more, here all 0.
  extended.insert(extended.end(), {213, 0, 129, 129, 129});
  EXPECT_TRUE(Read(kSpecR17, "a type without a code", extended));
  EXPECT_TRUE(IsDone());
  EXPECT_EQ(block.GetTypeCode(), 0);
}

TEST_F(SpecDataBlockTest, KeepsTheFirstSetBufferOfTheAnnotationContainer) {
  // The two buffers hold 7 and 8. Only the first is kept, and it does not count among the ordinary
  // buffers.
  const Bytes values{129, 129, 129, 129, 129, 131, 130, 231, 7, 129, 130, 231, 8, 129, 0, 129};
  EXPECT_TRUE(Read(kSpecR18, "CATTPSSetData", values, CKvSpecStream::kTtrs));
  EXPECT_TRUE(IsDone());
  EXPECT_THAT(CKvByteBuffer::GetBytes(Block::GetSetBuffer(&block)), testing::ElementsAre(7));
  EXPECT_EQ(Block::GetBufferCount(&block), 0);
  // The same bytes in a part stream leave no set buffer, so the kind of stream decides.
  EXPECT_TRUE(Read(kSpecR18, "CATTPSSetData", values));
  EXPECT_EQ(Block::GetSetBuffer(&block), nullptr);
}

TEST_F(SpecDataBlockTest, ReadsTheObjectsOfASetPath) {
  // Last item 2; two buffers that name objects 7 and 9, each after its length.
  const auto path = [](std::uint8_t reference) {
    // Each buffer has 12 bytes after its length 12 0 0 0. Counted from 0, byte 5 is the reference
    // and bytes 8 to 11 are the number of the object.
    return Bytes{130, 131, 131, 130, 229, 12, 0, 0, 0, 0, 0, 0, 0, 0, reference, 0, 0, 7, 0, 0,
                 0,   130, 229, 12,  0,   0,  0, 0, 0, 0, 0, 0, 5, 0, 0,         9, 0, 0, 0, 129};
  };
  EXPECT_TRUE(Read(kSpecR17Beta, "SetPath", path(5)));
  EXPECT_TRUE(IsDone());
  EXPECT_EQ(Block::GetBufferCount(&block), 2);
  EXPECT_EQ(Block::GetObjectIdCount(&block), 2);
  EXPECT_EQ(Block::GetObjectId(&block, 0), 7);
  EXPECT_EQ(Block::GetObjectId(&block, 1), 9);
  // With 6 as its reference the first buffer is still stored but names no object, so the index of
  // an object need not be that of its buffer.
  EXPECT_TRUE(Read(kSpecR17Beta, "SetPath", path(6)));
  EXPECT_EQ(Block::GetBufferCount(&block), 2);
  EXPECT_EQ(Block::GetObjectIdCount(&block), 1);
}

TEST_F(SpecDataBlockTest, ItemsThatTakeNoByteAreBoundByTheStream) {
  // The long form claims 0x7FFFFFFF items with two bytes behind it, and not one of them may be
  // stored.
  EXPECT_FALSE(Read(kSpecR17Beta, "SetPath", {129, 128, 0xFF, 0xFF, 0xFF, 0x7F, 0, 0}));
  EXPECT_EQ(Block::GetIntCount(&block), 0);
  // Bytes after the block are no reason to believe in 1024 items, since the next block could count on them
  // again.
  std::vector<std::uint8_t> path = {129, 213, 0};
  path.resize(2000);
  EXPECT_FALSE(Read(kSpecR17Beta, "SetPath", path));
  EXPECT_LT(Block::GetIntCount(&block), 32);
  // 132 is 3, a number small enough to be accepted from the same bytes.
  path[1] = 132;
  EXPECT_TRUE(Read(kSpecR17Beta, "SetPath", path));
  EXPECT_EQ(Block::GetIntCount(&block), 3);
}

TEST_F(SpecDataBlockTest, KeepsWhatWasReadOfACutStream) {
  EXPECT_FALSE(Read(kSpecR17Beta, "CATTPSToleranceData", {130, 140, 200}));
  EXPECT_EQ(IntsOf(block).front(), 11);
  EXPECT_STREQ(Block::GetName(&block), "n");
  // An empty stream raises an exception, whereas the cut one above only returns false.
  stream.Attach({}, 0);
  EXPECT_THROW(block.ReadValues(stream), CKvException);
}

TEST_F(SpecDataBlockTest, AnyBytesGiveABoundedBlock) {
  constexpr const char* kTypes[] = {"SetPath",
                                    "CATTPSFlagNoteData",
                                    "CATEarlyExternalData",
                                    "CATTPSCapturePartInstAndBodyData",
                                    "TTRSLocalAxis",
                                    "CATTPSSetData",
                                    "CATEarlyGenDataEvol",
                                    "CATEarlyExternalDataEvol2",
                                    "CATDrwExternalLink",
                                    "CATEarlyHRVData",
                                    "CATGenDimEarlyData",
                                    "CATTransfoData",
                                    "CATTPSTargetData",
                                    "BasicEasy",
                                    "SetObject"};
  // The fixed seed gives the same bytes in every run, so a failure can be repeated.
  std::mt19937 random(4);
  for (int round = 0; round < 3000; ++round) {
    Bytes values(random() % 200);
    // Mostly bytes that begin something.
    for (auto& byte : values)
      byte = static_cast<std::uint8_t>(random() % 4 == 0 ? random() : 128 + random() % 128);
    for (const char* type : kTypes) {
      // The remainders by 2 and 3 bring both versions together with both kinds of stream within
      // six rounds. The result is ignored, since random bytes may fail or succeed.
      Read(round % 2 == 0 ? kSpecR17Beta : kSpecR21, type, values,
           round % 3 == 0 ? CKvSpecStream::kTtrs : CKvSpecStream::kPart);
      // The limit follows the input, so 100 bytes may give at most 200 entries whatever counts
      // they claim.
      EXPECT_LE(Block::GetIntCount(&block) + Block::GetDoubleCount(&block) + Block::GetBufferCount(&block),
                static_cast<std::int32_t>(2 * bytes.size()));
    }
  }
}

TEST(SpecDataBlock, NamesTheFacetsOfAnAttribute) {
  const std::pair<std::uint8_t, std::pair<std::string, std::string>> cases[] = {
      {0x09, {"SP_OUT", "PRIVATE"}}, {0x04, {"SP_IN", "PUBLIC"}}, {0x02, {"SP_NEUTRAL", "MANDATORY"}}};
  for (const auto& [flags, names] : cases) {
    // One byte carries both facets, so 0x09 has to give SP_OUT through one function and PRIVATE
    // through the other.
    EXPECT_EQ(GetDirectionName(FlagByteCount(flags)), names.first);
    EXPECT_EQ(GetAccessModeName(FlagWidthBits(flags)), names.second);
  }
  EXPECT_STREQ(GetDirectionName(3), "Unknown");
}

TEST_F(SpecDataBlockTest, AnswersOutsideItsLists) {
  ASSERT_TRUE(Read(kSpecR17Beta, "CATTPSToleranceData", {130, 140, 129, 129}));
  // The block holds one integer, so index 1 is the first past its end. Both pointers need the same
  // const type for the list to be deduced.
  for (const Block* asked : {static_cast<const Block*>(nullptr), &std::as_const(block)}) {
    for (const std::int32_t index : {-1, 1}) {
      EXPECT_EQ(Block::GetInt(asked, index), norvlumo::kNotFound);
      EXPECT_EQ(Block::GetDouble(asked, index), -1e38);
      EXPECT_EQ(Block::GetString(asked, index), nullptr);
      EXPECT_EQ(Block::GetBuffer(asked, index), nullptr);
      EXPECT_EQ(Block::GetObjectId(asked, index), -1);
      EXPECT_EQ(Block::GetLinkText(asked, index), nullptr);
    }
  }
}

}  // namespace
