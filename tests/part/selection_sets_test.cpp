#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "tests/part/parsed_stream.h"
#include "tests/part/part_fixture.h"
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

std::vector<int> MembersOfSet(const ParsedStream& sets, int set) {
  const CKvSpecDataBlock* block = CKvSpecObject::FindDataBlock(sets[set], "Set");
  std::vector<int> members;
  for (int i = 0; i < CKvSpecDataBlock::GetObjectIdCount(block); ++i) {
    members.push_back(CKvSpecDataBlock::GetObjectId(block, i));
  }
  return members;
}

int LinkedFeature(const ParsedStream& sets, int member) {
  return CKvSpecDataBlock::GetLinkId(CKvSpecObject::FindDataBlock(sets[member], "SetObject"), 0);
}

TEST(SelectionSets, MembersFollowTheSetsInTheOrderOfTheSets) {
  PartMaker maker;
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(release);
    const auto part = maker.Part(release);
    for (const char* name : {"Holes", "", "Pins"}) part->CreateSelectionSet(name);
    part->AddSelectionSetMember(3, {.featureId = 0x102});
    part->AddSelectionSetMember(1, {.kind = ElementReference::kFace, .featureId = 9, .firstLabel = 12});
    part->AddSelectionSetMember(1, {.featureId = 5});
    const auto sets = ParsedStream::SelectionSets(*part);
    ASSERT_EQ(sets.Count(), 7);
    EXPECT_EQ(sets.Name(1), "catalogManager");
    EXPECT_EQ(sets.Name(2) + sets.Name(3) + sets.Name(4), "HolesSet2Pins");
    EXPECT_THAT(MembersOfSet(sets, 2), ElementsAre(5, 6));
    EXPECT_THAT(MembersOfSet(sets, 3), IsEmpty());
    EXPECT_THAT(MembersOfSet(sets, 4), ElementsAre(7));
    EXPECT_EQ(LinkedFeature(sets, 6), 5);
    EXPECT_EQ(LinkedFeature(sets, 7), 0x102);
  }
}

TEST(SelectionSets, TheLengthsInAPathCountTheNamesOfItsCells) {
  struct Case {
    int kind;
    std::uint32_t label;
    std::string length, steps, end;
  };
  PartMaker maker;
  for (const auto& [kind, label, length, steps, end] : {
           Case{ElementReference::kFace, 3, "68", "4C0000004A000900000042392E532E36302E", "4444302E"},
           Case{ElementReference::kFace, 12, "6A", "4E0000004C000900000042392E532E36322E", "44424443302E"},
           Case{ElementReference::kSolidEdge, 3, "B9", "9D0000009B000900000042372E492E", "4444302E302E"},
           Case{ElementReference::kSheetEdge, 3, "6E", "5200000050000900000042372E422E36302E",
                "4444302E302E302E312E"},
       }) {
    const auto part = maker.Part(kR16);
    part->CreateSelectionSet("Cells");
    part->AddSelectionSetMember(1, {.kind = kind, .featureId = 9, .firstLabel = label, .secondLabel = 3});
    const auto sets = ParsedStream::SelectionSets(*part);
    EXPECT_THAT(sets.Hex(), HasSubstr("82828681E5" + length + "0000001103" +
                                      part->identity.Of(part_containers::kGraphicAttributes).hex + steps));
    EXPECT_THAT(sets.Hex(), HasSubstr(end + "054341544941FEFEFEFE81"));
  }
}

}  // namespace
}  // namespace norvlumo::testing
