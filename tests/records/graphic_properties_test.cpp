/*
 * Checks how graphic properties are packed into hex values and changed there. A byte of flags says
 * which fields follow, so adding a field means rewriting the flags, the length and the order,
 * while fields set before must survive.
 */
#include "norvlumo/records/graphic_properties.h"

#include <gtest/gtest.h>

namespace norvlumo {
namespace {

TEST(GraphicPropertiesTest, AStyleGrowsInAnyOrder) {
  const KvWColor color{10, 20, 30};
  SpecEntry entry;
  const auto change = [&](const GraphicStyle& style) {
    ChangeGraphicStyle(entry, "VPLine", style);
    return entry.FindValue("VPLine")->value;
  };
  // The second byte is E6 plus the number of bytes behind it. Flags 10, 08, 01 and 02 stand for
  // thickness, line type, color and opacity, but the fields are stored as color, opacity, type,
  // thickness, whatever the order of the calls.
  EXPECT_EQ(change({.lineThickness = 3}), "8EE9841003");
  EXPECT_EQ(change({.lineType = 2}), "8EEA84180203");
  EXPECT_EQ(change({.color = color}), "8EED84190A141E0203");
  EXPECT_EQ(change({.opacity = 200}), "8EEE841B0A141EC80203");
  EXPECT_EQ(entry.attributeValues.size(), 1u);
  EXPECT_EQ(EncodeGraphicStyle({}), "8EE88400");
}

// As V5 stores them: the last byte tells which of the fields are in force.
TEST(GraphicPropertiesTest, AnInstanceStoresWhatItHasAndWhatItDenies) {
  constexpr KvWColor kGreen{0, 255, 0};
  // The flags 31 are color, thickness and 20 for the closing byte, and 11 says that both fields
  // are in force. A field that is only denied, as in the next case, is present with a filler but
  // missing from the closing byte.
  EXPECT_EQ(EncodeInstanceStyle({.color = kGreen, .lineThickness = 53}, 0), "8EED843100FF003511");
  EXPECT_EQ(EncodeInstanceStyle({}, kWithColor), "8EEC8421FFFFFF00");
  EXPECT_EQ(EncodeInstanceStyle({.opacity = 128}, kWithColor | kWithOpacity), "8EED8423FFFFFF8002");
  EXPECT_EQ(EncodeInstanceStyle({}, kAllFields), "8EEF843BFFFFFFFF010200");
}

TEST(GraphicPropertiesTest, LayerAndVisibilityLeaveEachOtherAlone) {
  struct Case {
    std::string_view built, hidden, onLayer300, hiddenOnLayer300;
  };
  // Hiding adds the bits 09. Layer 300 is 256 + 44: 40 in the flags and 2C behind them. The second
  // value has no layer byte, so it grows from E9 to EA.
  for (const auto& [built, hidden, onLayer, hiddenOnLayer] : {
           Case{"8EEA84C4FF00", "8EEA84CDFF00", "8EEA84442C00", "8EEA844D2C00"},
           Case{"8EE9842200", "8EE9842B00", "8EEA84442C00", "8EEA844D2C00"},
       }) {
    SpecEntry entry;
    entry.AddValue("VPGlobal", built);
    // This refers to the stored text itself, so the checks below see each change only while the
    // value is edited in place.
    const std::string& value = entry.FindValue("VPGlobal")->value;
    SetLayer(entry, 300);
    EXPECT_EQ(value, onLayer);
    Hide(entry);
    EXPECT_EQ(value, hiddenOnLayer);

    entry.FindValue("VPGlobal")->value = built;
    Hide(entry);
    EXPECT_EQ(value, hidden);
    SetLayer(entry, 300);
    EXPECT_EQ(value, hiddenOnLayer);
  }
}

TEST(GraphicPropertiesTest, AValueThatEndsEarlyIsReadAsFarAsItGoes) {
  // EB announces five bytes but only three follow, so just the red part can be read.
  EXPECT_EQ(DecodeGraphicStyle("8EEB8401FF").color->r, 255);
  EXPECT_FALSE(DecodeGraphicStyle("").color);
}

}  // namespace
}  // namespace norvlumo
