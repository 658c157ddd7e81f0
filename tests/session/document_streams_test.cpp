/*
 * Checks the bytes that DocumentStreams writes to its output file, its geometry stream and a
 * separate buffer. The same values must give the same bytes in each place, and the counts returned
 * must match what was written. Byte order is set by two flags that the tests change between
 * writes, so the order of the statements matters.
 */
#include "norvlumo/session/document_streams.h"

#include <gtest/gtest.h>

#include "norvlumo/format/hex_text.h"
#include "tests/support/scratch_directory.h"

using norvlumo::ByteBuffer;
using norvlumo::BytesToHex;

namespace {

class DocumentStreamsTest : public testing::Test {
protected:
  // What one write leaves in a buffer.
  template <typename Write>
  std::string Written(Write write) {
    // A new buffer for each write, so its size is exactly what the returned count must be.
    ByteBuffer buffer;
    const int count = write(buffer);
    EXPECT_EQ(count, static_cast<int>(buffer.Size()));
    return BytesToHex(buffer.Bytes());
  }

  norvlumo::testing::ScratchDirectory directory;
  DocumentStreams streams;
};

TEST_F(DocumentStreamsTest, NumbersFollowTheByteOrderAndTextsDoNot) {
  const auto number = [&](ByteBuffer& buffer) { return streams.WriteInt32ToBuffer(buffer, 0x01020304); };
  // The fifth digit has no partner and is dropped, which leaves two bytes.
  const auto text = [&](ByteBuffer& buffer) { return streams.WriteHexTextToBuffer(buffer, "0aFf1"); };
  const auto run = [&](ByteBuffer& buffer) { return streams.WriteBytesToBuffer(buffer, "abc", 3); };
  const auto longRun = [&](ByteBuffer& buffer) {
    return streams.WriteBytesToBuffer(buffer, "0123456789", 10);
  };
  EXPECT_EQ(Written(number), "01020304");
  EXPECT_EQ(Written(text), "0AFF");
  // Without rawBytes a run of three bytes is reversed, whereas the run of ten keeps its order.
  EXPECT_EQ(Written(run), "636261");
  EXPECT_EQ(Written(longRun), "30313233343536373839");
  streams.rawBytes = true;
  EXPECT_EQ(Written(number), "04030201");
  EXPECT_EQ(Written(run), "616263");
  // With both flags off a number has its low byte first, just as with rawBytes on.
  streams.rawBytes = streams.bigEndian = false;
  EXPECT_EQ(Written(number), "04030201");
}

TEST_F(DocumentStreamsTest, EveryDestinationGetsTheSameBytes) {
  streams.bigEndian = false;
  const std::string path = directory.File("out");
  ASSERT_TRUE(streams.output.Open(path));
  ASSERT_TRUE(streams.geometryStream.Open(directory.Path(), "geometry"));

  ByteBuffer buffer;
  // Each value goes to the file, the geometry stream and the buffer in turn, so all three hold the
  // same sequence of 2, 8, 5 and 4 bytes.
  streams.WriteInt16(-2);
  streams.WriteInt16ToGeometryStream(-2);
  streams.WriteInt16ToBuffer(buffer, -2);
  streams.WriteDouble(0.5);
  streams.WriteDoubleToGeometryStream(0.5);
  streams.WriteDoubleToBuffer(buffer, 0.5);
  EXPECT_EQ(streams.WriteCompactInt(254), 5);
  EXPECT_EQ(streams.WriteCompactIntToStream(streams.geometryStream, 254), 5);
  EXPECT_EQ(streams.WriteCompactIntToBuffer(buffer, 254), 5);
  EXPECT_EQ(streams.WriteCompactSize(1284), 4);
  EXPECT_EQ(streams.WriteCompactSizeToStream(streams.geometryStream, 1284), 4);
  EXPECT_EQ(streams.WriteCompactSizeToBuffer(buffer, 1284), 4);

  // Appends the geometry behind what the file already holds, which is why the file has the
  // sequence twice. It has to happen before the file is closed.
  streams.geometryStream.MoveTo(streams.output);
  ASSERT_TRUE(streams.output.Close());
  const std::string once = BytesToHex(buffer.Bytes());
  EXPECT_EQ(once, "FEFF000000000000E03F32CB00000004FDD150");
  EXPECT_EQ(BytesToHex(norvlumo::testing::ReadWholeFile(path)), once + once);
}

TEST_F(DocumentStreamsTest, TextsAndTimesOfTheOutputFile) {
  const std::string path = directory.File("out");
  ASSERT_TRUE(streams.output.Open(path));
  // Two bytes for each character and two zero bytes at the end make 6. The byte E9 comes out as
  // FFE9, as a signed char does when widened.
  EXPECT_EQ(streams.WriteTextUtf16("A\xE9"), 6);
  // A time of zero takes a short form of 2 bytes, any other shown here the full 18.
  EXPECT_EQ(streams.WriteTimeRecord(0), 2);
  EXPECT_EQ(streams.WriteTimeRecord(0x01020304), 18);
  EXPECT_EQ(streams.WriteCompactSizeOfKind(10, 12), 2);
  ASSERT_TRUE(streams.output.Close());
  EXPECT_EQ(BytesToHex(norvlumo::testing::ReadWholeFile(path)),
            "0041FFE90000"
            "8100"
            "FEF6F04075B50000052C040302010000028E"
            "0C01");
}

TEST_F(DocumentStreamsTest, ARecordReceivesItsLength) {
  const std::string path = directory.File("out");
  streams.bigEndian = false;
  ASSERT_TRUE(streams.output.Open(path));
  ByteBuffer buffer;
  streams.WriteHexText("FF7C0400000000AABBCCDD");
  streams.WriteHexTextToBuffer(buffer, "FF7C0400000000AABBCCDD");
  // Bytes 3 to 6, right behind the one at position 2, become 10 with the low byte first; the rest
  // of the record stays.
  streams.PatchRecordLength(2, 10);
  streams.PatchRecordLengthInBuffer(buffer, 2, 10);
  // Shows that writing goes on at the end of the file and not behind the patched length.
  streams.WriteByte(0xEE);
  ASSERT_TRUE(streams.output.Close());
  EXPECT_EQ(BytesToHex(norvlumo::testing::ReadWholeFile(path)), "FF7C040A000000AABBCCDDEE");
  EXPECT_EQ(BytesToHex(buffer.Bytes()), "FF7C040A000000AABBCCDD");

  // The buffer has 11 bytes. A length of 12 does not fit, nor does a start at 7, whose four length
  // bytes would end at position 11.
  EXPECT_ANY_THROW(streams.PatchRecordLengthInBuffer(buffer, 2, 12));
  EXPECT_ANY_THROW(streams.PatchRecordLengthInBuffer(buffer, 7, 10));
}

}  // namespace
