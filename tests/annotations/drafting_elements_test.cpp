/*
 * Composes drafting elements as hexadecimal text and checks the layout of their bytes. A helper
 * turns an element into bytes, walks from section to section by the sizes they state, and returns
 * these sizes with that of the whole. The tests compare them for datums, targets and roughness,
 * and look for fixed runs of digits where the content matters.
 */
#include "norvlumo/annotations/drafting/drafting_elements.h"

#include <gtest/gtest.h>

#include "norvlumo/format/hex_text.h"
#include "tests/support/made_annotations.h"

namespace norvlumo::testing {
namespace {

using Sizes = std::vector<std::uint32_t>;

// The size that the element states, then those of its sections, which must fill it.
Sizes SizesOf(const std::string& element) {
  const std::vector<std::uint8_t> bytes = HexToBytes(element);
  const auto at = [&](std::size_t place) {
    return LoadNumber<std::uint32_t>(&bytes.at(place), ByteOrder::kLittle);
  };
  Sizes sizes{at(0)};
  std::size_t place = 12;
  for (; place < bytes.size(); place += 8 * sizes.back()) {
    EXPECT_EQ(bytes[place], sizes.size());
    sizes.push_back(at(place + 4));
  }
  EXPECT_EQ(place, bytes.size());
  // The size counts words of eight bytes and covers four bytes more than are here. For 63 words
  // that is 504 = 500 + 4, where 500 is the head of 12 and 61 words of sections.
  EXPECT_EQ(8 * sizes[0], bytes.size() + 4);
  EXPECT_EQ(bytes[6], sizes.size() - 1);
  return sizes;
}

TEST(DraftingElements, Datums) {
  KvWDrwDatumElement datum = MakeDatum("ABCD");
  EXPECT_EQ(SizesOf(DatumElement(datum, 3, 49, kR14)), (Sizes{63, 7, 24, 2, 15, 2, 7, 4}));
  SetLeaders(datum.viewSet, {MakeLeader(2), MakeLeader(3)});
  EXPECT_EQ(SizesOf(DatumElement(datum, 3, 49, kR14)), (Sizes{78, 7, 24, 2, 30, 2, 7, 4}));
  // A word more for every eight letters, from the fifth on. 70'000 letters would need 8807 words
  // by that rule; 8249 shows that the label is cut.
  for (const auto& [length, words] :
       {std::pair{0U, 57U}, {1, 57}, {5, 58}, {12, 58}, {13, 59}, {70'000, 8249}}) {
    datum = MakeDatum(std::string(length, 'x'));
    datum.viewSet.isLeader = false;
    const std::string element = DatumElement(datum, 3, 49, kR14);
    EXPECT_EQ(SizesOf(element)[0], words) << length;
    EXPECT_NE(
        element.find("0400A3000900000002020100010101020000000000000000000000000000000000000000000049400000"
                     "0000000049400000000000000000000000000000000000000100000000000500A400"),
        std::string::npos);
  }
}

TEST(DraftingElements, Versions) {
  // Two digits for each byte, so this is byte 28.
  constexpr std::size_t kVersion = 2 * (12 + 8 + 8);
  for (const auto& [release, version] :
       {std::pair{kR10, "18"}, {kR17, "18"}, {kR18, "1A"}, {kR20, "1A"}, {kR21, "1B"}, {kR32, "1B"}}) {
    EXPECT_EQ(DatumElement(MakeDatum("A"), 3, 49, release).substr(kVersion, 2), version);
    EXPECT_EQ(TargetElement(MakeSemanticTarget(1), 3, 49, release).substr(kVersion, 2), version);
  }
}

TEST(DraftingElements, Targets) {
  KvWDrwDatumTarget target = MakeSemanticTarget(1);
  // The text expected below shows the limits: the tiny size becomes 0, the huge one 1e+12.
  target.semantic.dimensions[0] = 1e-7;
  target.semantic.dimensions[1] = 2e12;
  const std::string rectangle = TargetElement(target, 4, 50, kR14);
  EXPECT_EQ(SizesOf(rectangle), (Sizes{83, 7, 24, 2, 15, 2, 16, 15}));
  EXPECT_NE(rectangle.find(BytesToHex("0x1e+12")), std::string::npos);
  EXPECT_NE(rectangle.find("00000040920A063F"), std::string::npos) << "the angle of its frame";

  constexpr std::string_view kDiameter = "0000803F0100090009070501000000000000000000000100F5000000";
  EXPECT_EQ(rectangle.find(kDiameter), std::string::npos);
  target.semantic.targetForm = 2;
  EXPECT_NE(TargetElement(target, 4, 50, kR14).find(kDiameter), std::string::npos);
}

TEST(DraftingElements, Roughness) {
  KvWDrwRoughness roughness = MakeRoughness();
  // The lay, 0 and 9 included, changes no size.
  for (const int lay : {1, 8, 0, 9}) {
    roughness.surfaceLay = lay;
    EXPECT_EQ(SizesOf(RoughnessElement(roughness, 3, 49)), (Sizes{89, 7, 17, 2, 2, 36, 23})) << lay;
  }
}

}  // namespace
}  // namespace norvlumo::testing
