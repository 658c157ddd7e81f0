/*
 * Checks how CKvSpecProperty reads graphic attributes out of raw records. The tests build a
 * property from a hex string or a colour number and pass its address to static readers, which
 * return a status and write the value to an output argument. A flags byte near the start decides
 * which fields follow, so the tables vary it and expect later fields to move. Short and empty
 * records fix what the output holds when a field is missing.
 */
#include <gtest/gtest.h>

#include <array>
#include <tuple>

#include "tests/reader/core/spec/spec_graph.h"

namespace norvlumo::testing {
namespace {

using Property = CKvSpecProperty;

// In these records each field holds its own position. After a kind of 1 to 4 all stand one byte later.
TEST(GraphicRecords, LineFieldsStandInTheOrderOfTheirFlags) {
  // Flag 0x01 puts three bytes before the type, 0x02 and 0x04 one each. For 1F the type (0x08) is
  // therefore at 2 + 3 + 1 + 1 = 7 and the thickness (0x10) at 8.
  for (const auto& [flags, type, thickness] : std::vector<std::tuple<std::string, int, int>>{{"00", 0, 0},
                                                                                             {"07", 0, 0},
                                                                                             {"08", 2, 0},
                                                                                             {"10", 0, 2},
                                                                                             {"18", 2, 3},
                                                                                             {"1A", 3, 4},
                                                                                             {"1C", 3, 4},
                                                                                             {"19", 5, 6},
                                                                                             {"1F", 7, 8},
                                                                                             {"3F", 7, 8}}) {
    SCOPED_TRACE(flags);
    const Property plain = GraphicRecord("VPLine", "84" + flags + "02030405060708FF");
    // With flags 3F the closing 00 stands right behind the thickness, and both fields are still
    // expected: in this kind a zero there must not hide them.
    const Property later = GraphicRecord("VPLine", "0400" + flags + "0203040506070800");
    for (const Property* record : {&plain, &later}) {
      // Shared by all four readers, so one that fails without writing its own fallback, -1 or 1,
      // would show an earlier value.
      std::int32_t value = 0;
      EXPECT_EQ(Property::GetLineType(record, value), type != 0);
      EXPECT_EQ(value, type == 0 ? -1 : type);
      EXPECT_EQ(Property::GetLineRecordType(record, value), type != 0);
      EXPECT_EQ(value, type == 0 ? 1 : type);
      EXPECT_EQ(Property::GetLineThickness(record, value), thickness != 0);
      EXPECT_EQ(value, thickness == 0 ? -1 : thickness);
      EXPECT_EQ(Property::GetLineRecordThickness(record, value), thickness != 0);
      EXPECT_EQ(value, thickness == 0 ? 1 : thickness);
    }
  }
}

// Flags 3B announce colour, opacity, type and thickness, and through 0x20 a second flags byte at
// the end. A field counts when that byte names it too: 10 keeps the thickness alone, 0B keeps all
// the others.
TEST(GraphicRecords, ExtendedFlagsConfirmEachField) {
  const Property thickOnly = GraphicRecord("VPAsm", "843B0A141E37050610");
  const Property allButThick = GraphicRecord("VPAsm", "843B0A141E3705060B");
  std::int32_t value = 0;
  EXPECT_TRUE(Property::GetLineThickness(&thickOnly, value));
  EXPECT_EQ(value, 6);
  EXPECT_FALSE(Property::GetLineType(&thickOnly, value));
  EXPECT_FALSE(Property::IsValidAsmColor(&thickOnly));
  EXPECT_EQ(Property::GetTransparency(&thickOnly, value), 0);

  EXPECT_FALSE(Property::GetLineThickness(&allButThick, value));
  EXPECT_TRUE(Property::GetLineType(&allButThick, value));
  EXPECT_EQ(value, 5);
  EXPECT_TRUE(Property::IsValidAsmColor(&allButThick));
  EXPECT_EQ(Property::GetTransparency(&allButThick, value), 1);
  EXPECT_EQ(Property::GetFlagByte(&allButThick), 11);
  EXPECT_EQ(Property::GetExtendedFlags(&allButThick), 11);

  // With 0x20 alone no field lies between the two flags bytes. GetFlagByte still finds the 7, but
  // GetExtendedFlags answers -1.
  const Property onlyExtended = GraphicRecord("VPAsm", "842007");
  EXPECT_EQ(Property::GetFlagByte(&onlyExtended), 7);
  EXPECT_EQ(Property::GetExtendedFlags(&onlyExtended), -1);
}

// The layers fit 768 plus the byte behind the flags: C8 is 200 and gives 968, E8 gives 1000, but
// FA would give 1018 and becomes -1, as does a missing byte.
TEST(GraphicRecords, GlobalRecordsTellVisibilityAndLayer) {
  // Tells a record without a layer, which must leave the output alone, from a bad layer, which
  // writes -1.
  constexpr int kUntouched = 7777;
  for (const auto& [hex, code, layer] :
       std::vector<std::tuple<std::string_view, int, int>>{{"840900", 2, kUntouched},
                                                           {"840B00", 3, kUntouched},
                                                           {"840200", 1, kUntouched},
                                                           {"842200", 0, kUntouched},
                                                           {"840800", 0, kUntouched},
                                                           {"84C4C800", 0, 968},
                                                           {"84CDE800", 2, 1000},
                                                           {"84C4FA00", 0, -1},
                                                           {"84C4", 0, -1},
                                                           {"", 0, kUntouched}}) {
    SCOPED_TRACE(hex);
    const Property record = GraphicRecord("VPGlobal", hex);
    std::int32_t read = kUntouched;
    Property::ReadLayer(&record, read);
    EXPECT_EQ(read, layer);
    EXPECT_EQ(Property::GetShowPickCode(&record), code);
  }
}

// The stored byte is subtracted from 255: 37 is 55 and gives 200. A record cut off before its
// opacity still answers 2, with 256, which no stored byte can produce.
TEST(GraphicRecords, TransparencyIsStoredAsOpacity) {
  for (const auto& [hex, result, transparency] :
       std::vector<std::tuple<std::string_view, int, int>>{{"84030A141E37", 2, 200},
                                                           {"840237", 2, 200},
                                                           {"84010A141E", -1, 0},
                                                           {"84030A", 2, 256},
                                                           {"", -1, 99}}) {
    SCOPED_TRACE(hex);
    const Property record = GraphicRecord("VPMesh", hex);
    std::int32_t read = 99;
    EXPECT_EQ(Property::GetTransparency(&record, read), result);
    EXPECT_EQ(read, transparency);
  }
}

TEST(GraphicRecords, AColourInOneNumberIsReversed) {
  Property number;
  EXPECT_FALSE(Property::HasColor(&number));
  EXPECT_EQ(Property::GetColorBytes(&number), nullptr);
  // The colour 10, 20, 30 is stored last component first behind a leading 0, which GetColorBytes
  // skips.
  number.SetColorNumber(std::array<std::uint8_t, 4>{0, 30, 20, 10});
  EXPECT_TRUE(Property::HasColor(&number));
  EXPECT_EQ(*Property::GetColorBytes(&number), 30);
  KvRgb color;
  Property::ReadColor(&number, color);
  EXPECT_EQ(color, (KvRgb{10, 20, 30}));
}

TEST(GraphicRecords, AnnotationLinesHaveTwoForms) {
  constexpr KvRgb kNone{-1, -1, -1};
  for (const auto& [hex, isRead, color, type, thickness] :
       std::vector<std::tuple<std::string_view, bool, KvRgb, int, int>>{
           {"801F0A141EFFFF0506", true, {10, 20, 30}, 5, 6},
           {"0400190A141E0506", true, {10, 20, 30}, 5, 6},
           {"841805", true, kNone, 5, 1},
           {"85180506", false, kNone, 1, 1},
           {"", false, kNone, 1, 1}}) {
    const Property record = GraphicRecord("VPLine", hex);
    KvRgb readColor;
    // Both start at 0, so the expected 1 shows that fallbacks are written even when the call
    // returns false.
    std::int32_t readType = 0, readThickness = 0;
    EXPECT_EQ(Property::DecodeLineAttributes(&record, readColor, readType, readThickness), isRead) << hex;
    EXPECT_EQ(std::tie(readColor, readType, readThickness), std::tie(color, type, thickness)) << hex;
  }
}

}  // namespace
}  // namespace norvlumo::testing
