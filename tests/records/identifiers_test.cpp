/*
 * Checks how objects get identifiers within a stream. The first object of an hour carries its
 * identifier in full, and later ones of that hour point back to it with a flag and a short number.
 * The flags depend on the shared sequence, so the order of calls matters.
 */
#include "norvlumo/records/identifiers.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/records/spec_records.h"

namespace norvlumo {
namespace {

class ObjectIdentifiersTest : public testing::Test {
protected:
  static constexpr std::uint32_t kStamp = 0x4163D932;

  SpecObjectRecord Assign(int kind, std::uint32_t stamp, std::uint32_t code) {
    SpecObjectRecord object;
    identifiers.Assign(object, {kind, stamp, code, "F04075B50000052C"}, sequence);
    return object;
  }

  ObjectIdentifiers identifiers;
  SequenceNumbers sequence;
};

TEST_F(ObjectIdentifiersTest, TheFirstOfAnHourIsWrittenInFull) {
  const SpecObjectRecord first = Assign(9, kStamp, 11);
  EXPECT_EQ(first.objectId, "FE");
  EXPECT_EQ(first.idFlag, 0xF6);
  EXPECT_EQ(first.identifier, "F04075B50000052C4163D9320000000B");

  const SpecObjectRecord second = Assign(9, kStamp + 4, 0x550A0000);
  // The stamp lies 2310 seconds into its hour, and the code counts with its bytes reversed, as
  // 0xA55 = 2645. So 2310 * 1000000 + 2645 = 0x89AFD7D5 is stored behind 80, low byte first.
  EXPECT_EQ(second.objectId, "80D5D7AF89");
  EXPECT_EQ(second.idFlag, 0);
  EXPECT_EQ(second.identifier, "");

  EXPECT_EQ(Assign(10, kStamp, 11).objectId, "FE") << "each stream kind counts by itself";
}

TEST_F(ObjectIdentifiersTest, OnlyEightHoursCanBeExtended) {
  // Nine hours each start with a full identifier. The eighth is still found at flag 7, but the
  // ninth was not kept and is written in full again.
  for (std::uint32_t hour = 0; hour < 9; ++hour) {
    EXPECT_EQ(Assign(9, kStamp + hour * 3600, 11).idFlag, 0xF6);
  }
  EXPECT_EQ(Assign(9, kStamp + 7 * 3600, 11).idFlag, 7);
  EXPECT_EQ(Assign(9, kStamp + 8 * 3600, 11).idFlag, 0xF6);
}

TEST_F(ObjectIdentifiersTest, CountsIdentifiersWrittenByOtherMeans) {
  // The number taken here is 0, so the full identifier that follows is number 1, and the next
  // object must point to 1.
  sequence.Next(9);
  Assign(9, kStamp, 11);
  EXPECT_EQ(Assign(9, kStamp, 12).idFlag, 1);
}

TEST(RandomId, HasThirtyTwoDigitsWithTheTimeAmongThem) {
  // The time is read before the identifier is made, so the stamp inside cannot be smaller.
  const std::uint32_t before = CurrentTimeStamp();
  const std::string id = MakeRandomId();
  EXPECT_THAT(id, testing::MatchesRegex("[0-9a-f]{32}"));
  EXPECT_GE(std::stoul(id.substr(16, 8), nullptr, 16), before);
  EXPECT_NE(id, MakeRandomId());
}

}  // namespace
}  // namespace norvlumo
