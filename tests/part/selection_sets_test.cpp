/*
 * Creates selection sets through the part, parses the stream written from them and checks the
 * order of its objects and the lengths inside its paths. The manager is object 1, the sets follow
 * it, and the members come after all the sets. A member that stands for a whole feature carries a
 * link to it, while one that stands for a cell carries a path of bytes with several nested
 * lengths, which the second test spells out for each kind of cell.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "norvlumo/format/hex_text.h"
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
  // Meant for members that stand for whole features. A cell has no such block, as the first test
  // shows.
  return CKvSpecDataBlock::GetLinkId(CKvSpecObject::FindDataBlock(sets[member], "SetObject"), 0);
}

TEST(SelectionSets, MembersFollowTheSetsInTheOrderOfTheSets) {
  PartMaker maker;
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(release);
    const auto part = maker.Part(release);
    for (const char* name : {"Holes", "", "Pins"}) part->CreateSelectionSet(name);
    // The members are added out of turn on purpose. Set 1 is object 2, so its two members become 5
    // and 6, and the member of set 3 becomes 7 though it was added first.
    part->AddSelectionSetMember(3, {.featureId = 0x102});
    part->AddSelectionSetMember(1, {.kind = ElementReference::kFace, .featureId = 9, .firstLabel = 12});
    part->AddSelectionSetMember(1, {.featureId = 5});
    const auto sets = ParsedStream::SelectionSets(*part);
    ASSERT_EQ(sets.Count(), 7);
    EXPECT_EQ(sets.Name(1), "catalogManager");
    EXPECT_EQ(CKvSpecObject::HasProperty(sets[1], "Identifier"), release <= kR17);
    // The set without a name is called after its position, Set2.
    EXPECT_EQ(sets.Name(2) + sets.Name(3) + sets.Name(4), "HolesSet2Pins");
    EXPECT_THAT(MembersOfSet(sets, 2), ElementsAre(5, 6));
    EXPECT_THAT(MembersOfSet(sets, 3), IsEmpty());
    EXPECT_THAT(MembersOfSet(sets, 4), ElementsAre(7));
    EXPECT_EQ(LinkedFeature(sets, 6), 5);
    EXPECT_EQ(LinkedFeature(sets, 7), 0x102);
    EXPECT_EQ(CKvSpecObject::FindDataBlock(sets[5], "SetObject"), nullptr) << "a cell has a path alone";
    for (const std::string number : {"02", "03", "04", "05", "06", "07"})
      EXPECT_THAT(sets.Hex(), HasSubstr("EA" + number + "0000008281"));
  }
}

TEST(SelectionSets, TheLengthsInAPathCountTheNamesOfItsCells) {
  struct Case {
    int kind;
    std::uint32_t label;
    std::string length, inside, steps;
  };
  PartMaker maker;
  for (const auto& [kind, label, length, inside, steps] : {
           Case{ElementReference::kFace, 3, "3D000000", "210000001F00", "Z10G41611B11.S.8.2(E,9,3)0."},
           Case{ElementReference::kFace, 12, "3E000000", "220000002000", "Z10G41611B11.S.9.2(E,9,12)0."},
           Case{ElementReference::kInnerEdge, 3, "5B000000", "3F0000003D00",
                "Z10G41611B11.I.17.11.S.8.2(E,9,3)0.17.11.S.8.2(E,9,3)0.0."},
           Case{ElementReference::kBorder, 3, "43000000", "270000002500",
                "Z10G41611B11.B.8.2(E,9,3)0.0.0.1."},
       }) {
    const auto part = maker.Part(kR16);
    part->CreateSelectionSet("Cells");
    // The second label is passed for each kind, but it shows up just in the steps of the inner
    // edge.
    part->AddSelectionSetMember(1, {.kind = kind, .featureId = 9, .firstLabel = label, .secondLabel = 3});
    const std::string container = part->identity.Of(part_containers::kGraphicAttributes).hex;
    // For the first case the steps have 27 bytes. With the 4 of the feature that makes 31, or 1F,
    // and 2 more for that field itself make 33, or 21. The whole path, with 2 bytes in front, 16
    // for the container, 6 for both lengths and 6 at the end, has 61, or 3D.
    const std::string path = "1103" + container + inside + "09000000" + BytesToHex(steps) + "054341544941";
    EXPECT_THAT(ParsedStream::SelectionSets(*part).Hex(),
                HasSubstr("82828681E5" + length + path + "FEFEFEFE8181"));
  }
}

}  // namespace
}  // namespace norvlumo::testing
