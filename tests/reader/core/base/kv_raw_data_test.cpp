/*
 * Checks that byte access and the reading of a referenced id answer bad positions, short records
 * and null with -1 or 0.
 */
#include "norvlumo/reader/core/base/kv_raw_data.h"

#include <gtest/gtest.h>

namespace {

TEST(KvByteBuffer, AnswersOutsideItsBytes) {
  const CKvByteBuffer buffer(4);
  EXPECT_EQ(CKvByteBuffer::GetByte(&buffer, 3), 0);
  EXPECT_EQ(CKvByteBuffer::GetByte(&buffer, 4), -1);
  EXPECT_EQ(CKvByteBuffer::GetByte(&buffer, -1), -1);
  EXPECT_EQ(CKvByteBuffer::GetByte(nullptr, 0), -1);
}

TEST(KvRawData, NamesTheReferencedObject) {
  std::vector<std::uint8_t> record(29);
  record[0] = 17;
  record[25] = 5;
  record[26] = 1;
  const auto id = [&] {
    const CKvRawData data{record};
    return CKvRawData::GetReferencedId(&data);
  };
  // Bytes 25 to 28 hold the id, lowest first: 5 + 1 * 256 = 261. A record of 28 bytes is too
  // short.
  EXPECT_EQ(id(), 261);
  record[0] = 16;
  EXPECT_EQ(id(), 0);
  record[0] = 17;
  record.pop_back();
  EXPECT_EQ(id(), 0);
  EXPECT_EQ(CKvRawData::GetReferencedId(nullptr), 0);
}

}  // namespace
