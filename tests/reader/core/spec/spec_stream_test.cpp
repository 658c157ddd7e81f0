/*
 * Checks the decoding of numbers and strings from a byte buffer by CKvSpecStream. The fixture
 * attaches literal bytes to one stream, and the tests read them in sequence, so each expected
 * value also depends on the earlier reads having consumed the right number of bytes. Byte order,
 * version and string table are state of the stream that affects later reads.
 */
#include "norvlumo/reader/core/spec/spec_stream.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/reader/core/base/kv_exception.h"

using norvlumo::kSpecR17;
using norvlumo::kSpecR17Beta;

namespace {

using Bytes = std::vector<std::uint8_t>;

// Over moves the content into the fixture before attaching it, so the bytes last as long as the
// stream reads them.
struct SpecStreamTest : testing::Test {
  CKvSpecStream& Over(Bytes content) {
    bytes = std::move(content);
    stream.Attach(bytes, CKvSpecStream::kPart);
    return stream;
  }

  Bytes bytes;
  CKvSpecStream stream;
};

// One byte counts from 129, so 208 is 79. From 209 on a second byte follows: 228, 255 is (228 -
// 209) * 256 + 255 = 5119. After 128 come four bytes, low byte first, and 100 reads as 0.
TEST_F(SpecStreamTest, ReadsCompactIntegersOfEveryLength) {
  Over({129, 208, 209, 5, 228, 0xFF, 128, 1, 2, 0, 0, 100, 129});
  for (const std::int32_t value : {0, 79, 5, 5119, 513, 0, 0}) EXPECT_EQ(stream.ReadCompactInt(), value);
  EXPECT_EQ(stream.Tell(), bytes.size());
}

TEST_F(SpecStreamTest, ReadsNumbersInTheStreamsOrder) {
  Over({1, 0, 0, 0, 0x3F, 0x80, 0, 0});
  stream.SetByteOrderWord(1);
  EXPECT_EQ(stream.ReadInt32(), 1);
  stream.SetByteOrderWord(2);
  EXPECT_EQ(stream.ReadFloat(), 1.0f);
  stream.Seek(0);
  EXPECT_EQ(stream.ReadInt32(), 16777216);
}

TEST_F(SpecStreamTest, ReadsTaggedDoubles) {
  Over({231, 233, 7, 230, 0, 0, 0, 0, 0, 0, 0, 0x40});
  for (const double value : {1.0, -1.0, 0.0, 2.0}) EXPECT_EQ(stream.ReadTaggedDouble(), value);
}

// A short string starts with its length plus one, a long one with 0 and a four-byte length. Number
// 52 means the first string read, and 50 with a four-byte 2 the second. The numbers 51, 53 and 254
// name none yet and give null.
TEST_F(SpecStreamTest, NamesStringsByTheirNumber) {
  Over({2, 'A', 52, 51, 53, 254, 0, 2, 0, 0, 0, 'B', 'C', 50, 2, 0, 0, 0});
  const char* first = stream.ReadString();
  EXPECT_STREQ(first, "A");
  EXPECT_EQ(stream.ReadString(), first);
  for (int absent = 0; absent < 3; ++absent) EXPECT_EQ(stream.ReadString(), nullptr);
  const char* second = stream.ReadString();
  EXPECT_STREQ(second, "BC");
  EXPECT_EQ(stream.ReadString(), second);
}

TEST_F(SpecStreamTest, EmptyStringsTakeANumberFromV5R17On) {
  for (const auto& [version, number] : {std::pair{kSpecR17Beta, 52}, {kSpecR17, 53}}) {
    Over({1, 2, 'A', static_cast<std::uint8_t>(number)});
    stream.ClearStringTable();
    stream.SetSpecVersion(version);
    EXPECT_STREQ(stream.ReadString(), "");
    stream.ReadString();
    EXPECT_STREQ(stream.ReadString(), "A") << number;
  }
}

TEST_F(SpecStreamTest, StringsOutliveTheBytes) {
  Over({4, 'L', 'i', 'd'});
  const char* string = stream.ReadString();
  stream.Detach();
  bytes = {};
  EXPECT_STREQ(string, "Lid");
}

TEST(SpecStream, FoldsLatin1OnRequest) {
  const Bytes bytes{5, 0xC3, 0xA9, 0xC2, 0xB0};
  CKvSpecStream stream(true);
  stream.Attach(bytes, CKvSpecStream::kPart);
  EXPECT_STREQ(stream.ReadString(), "\xE9\xB0");
}

TEST_F(SpecStreamTest, ReadsPastTheEndThrowAndStopThere) {
  // The unary plus turns each lambda into a function pointer, giving the list the single element
  // type it needs.
  const auto reads = {
      +[](CKvSpecStream& s) { s.Skip(4), s.ReadByte(); },
      +[](CKvSpecStream& s) { s.Skip(5); },
      +[](CKvSpecStream& s) { s.Seek(0xFFFFFFFF); },
      +[](CKvSpecStream& s) { s.ReadDouble(); },
      +[](CKvSpecStream& s) { s.ReadBytes(5); },
      +[](CKvSpecStream& s) { s.ReadBytes(-1); },
      +[](CKvSpecStream& s) { s.ReadCount(); },
      +[](CKvSpecStream& s) { s.Skip(4), s.Remaining(); },
      +[](CKvSpecStream& s) { s.Skip(1), s.ReadByteBuffer(); },
  };
  for (const auto read : reads) {
    // Attached anew each time, because a failed read leaves the position at the end.
    Over({208, 252, 0, 0});
    try {
      read(stream);
      ADD_FAILURE() << "no exception";
    } catch (const CKvException& exception) {
      EXPECT_EQ(exception.GetMessage(), "Out of buffer range @ Spec Stream");
      EXPECT_EQ(stream.Tell(), bytes.size());
    }
  }
}

}  // namespace
