/*
 * Checks the builder that turns values into journal markup: how numbers, flags, texts and lists
 * are written, and how a missing name differs from an empty one. Calls can be chained and the
 * result read as a string, or the builder is given a file and passes its text on while it grows.
 */
#include "norvlumo/journal/entry_text.h"

#include <gtest/gtest.h>

#include <cfloat>
#include <limits>
#include <vector>

#include "norvlumo/platform/files.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo {
namespace {

TEST(EntryText, WritesEveryKindOfValue) {
  EntryText text;
  // Doubles get sixteen decimals, so 1e-20 shrinks to zero but keeps its sign, while floats get
  // six. SixDecimals shortens just the value it wraps: the 4.0 beside it stays long.
  text.Element("Reals", 1.0, -0.25, 1e-20, -1e-20)
      .Element("Float", 1.5F, -0.25F)
      .Element("Short", SixDecimals{KvWVector{1.0, 2.5, -3.0}}, 4.0)
      .Line("Mixed", std::numeric_limits<int>::min(), true, false, static_cast<unsigned char>(255), KvW_SHOW)
      .Open("Texts")
      .Joined("<&", std::string("a"), static_cast<const char*>(nullptr), "")
      .Close("Texts");
  EXPECT_EQ(std::string(text),
            "<Reals>1.0000000000000000,-0.2500000000000000,0.0000000000000000,-0.0000000000000000</Reals>"
            "<Float>1.500000,-0.250000</Float>"
            "<Short>1.000000,2.500000,-3.000000,4.0000000000000000</Short>"
            "<Mixed>-2147483648,1,0,255,1</Mixed>\n"
            "<Texts><&,a,,</Texts>");
}

TEST(EntryText, ListsWithoutItemsAreEmpty) {
  const int items[] = {7, 8, 9};
  EntryText text;
  // A count that is zero or negative, or an array that is null, gives an empty list instead of a
  // read.
  text.Element("All", List(items))
      .Element("One", List(1, items))
      .Element("None", List(0, items))
      .Element("Negative", List(-2, items))
      .Element("Missing", List(3, static_cast<const KvWVector*>(nullptr)));
  EXPECT_EQ(std::string(text),
            "<All>7,8,9</All><One>7</One><None></None><Negative></Negative><Missing></Missing>");
}

TEST(EntryText, WritesTheLargestRealsWhole) {
  const std::string text(EntryText().Joined(-DBL_MAX));
  // Sign, 309 digits, point and sixteen decimals: 327 characters, none cut off.
  EXPECT_EQ(text.size(), 1 + 309 + 1 + 16U);
  EXPECT_EQ(text.substr(0, 18), "-17976931348623157");
}

TEST(EntryText, GoesToItsFileAsItGrows) {
  const testing::ScratchDirectory folder;
  const std::vector<int> items(100'000, 1234);
  {
    const platform::FileHandle file = platform::OpenFile(folder.File("text"), "wb");
    EntryText text(file.get());
    text.Element("L", List(static_cast<int>(items.size()), items.data()));
    // The whole text has about 500,000 characters, so most of it must have left the builder
    // already.
    EXPECT_LT(std::string_view(text).size(), 100'000U);
    text.Flush();
  }
  const std::string content = testing::ReadWholeFile(folder.File("text"));
  // Opening tag 3, five characters for each number with its comma, less the last comma, closing
  // tag 4: 500,006.
  EXPECT_EQ(content.size(), 3 + items.size() * 5 - 1 + 4);
  EXPECT_EQ(content.substr(0, 12), "<L>1234,1234");
  EXPECT_EQ(content.substr(content.size() - 9), ",1234</L>");
}

TEST(NameElement, TellsMissingFromEmpty) {
  EXPECT_EQ(NameElement(nullptr), "<EN>Default</EN>");
  EXPECT_EQ(NameElement(""), "<EN></EN>");
  EXPECT_EQ(NameElement("A<B"), "<EN>A<B</EN>");
}

}  // namespace
}  // namespace norvlumo
