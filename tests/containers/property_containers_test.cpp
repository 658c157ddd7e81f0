/*
 * Has single property containers written on their own and looks into the bytes of their first
 * stream, without writing a whole document. Compose gives these bytes for a document made by
 * PartFile, whose release, path and contents decide the result. The storage properties are
 * searched for known pieces, while the property sets are read in full by a small parser, so that a
 * wrong count or length shows as well.
 */
#include "norvlumo/containers/properties/property_containers.h"

#include <gmock/gmock.h>

#include "norvlumo/format/hex_text.h"
#include "tests/containers/part_file.h"
#include "tests/containers/written_file.h"
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

using ::testing::HasSubstr;
using ::testing::Not;

// The container must have made at least one stream, as front() needs one. The bytes are copied
// because the container ends with this function.
template <typename Container>
std::string Compose(CCatiaV5File& document) {
  Container container;
  container.Write(document);
  const std::vector<std::uint8_t>& bytes = container.Streams().front().bytes;
  return std::string(bytes.begin(), bytes.end());
}

TEST(StorageProperty, OfTheApplicationNamesTheFileUpToV5R19) {
  PartFile old(kR19);
  const std::string record = Compose<CCatStorageProperty2>(old.part);
  // One byte of length and the 13 letters of the name: 230 + 1 + 13 = 244, the size of the
  // application's properties in files of V5R14 to V5R19.
  EXPECT_EQ(record.size(), 230 + 1 + std::string_view("Part1.CATPart").size());
  EXPECT_THAT(record, HasSubstr("\x34\x0DPart1.CATPart\x9F\x3B\x10"));
  PartFile current(kR20);
  EXPECT_THAT(Compose<CCatStorageProperty2>(current.part), Not(HasSubstr("Part1")));
}

// The length of the name is a single byte. Of the 255 bytes the extension takes 8 and leaves 247;
// the cut must not split a character, so 246 bytes or 123 characters remain, and 246 + 8 = 254 is
// the FE before the name. The folder must not appear.
TEST(StorageProperty, CutsAFileNameThatDoesNotFit) {
  PartFile file(kR19);
  std::string name;
  while (name.size() < 300) name += "\xC3\xA4";
  file.part.path = "folder/" + name + ".CATPart";
  // 255 less the extension is odd, and every character takes two bytes.
  EXPECT_THAT(Compose<CCatStorageProperty2>(file.part),
              HasSubstr("\x34\xFE" + name.substr(0, 246) + ".CATPart\x9F"));
}

// The first byte and the tag of uses go together, in all streams of a document.
TEST(StorageProperty, HasItsSecondFormFromV5R14On) {
  for (const Release release : {kR13, kR14, kR21, kR22}) {
    PartFile file(release);
    const std::string stream = Compose<CCatStorageProperty1>(file.part);
    EXPECT_EQ(stream[0], release < kR22 ? 'N' : 'M') << release;
    // Compares two truths, so the class name must be there before V5R14 and must be missing from
    // then on.
    EXPECT_EQ(stream.find("CATOctetArray") == std::string::npos, release >= kR14) << release;
  }
}

// The names of the sets, the properties of the first set alone, and the texts of the one property
// that lists containers.
struct ReadSets {
  std::vector<std::string> sets, summary, containers;
};

std::string TakeShortText(ByteCursor& cursor) {
  return std::string(cursor.TakeText(cursor.Read<std::uint16_t>().value()).value());
}

// Each value is told by its property; texts of lists are kept.
void TakeValue(ByteCursor& cursor, std::vector<std::string>& texts) {
  constexpr std::uint32_t kShort = 2, kNumber = 3, kList = 12;
  const std::uint32_t type = cursor.Read<std::uint32_t>().value();
  if (type == kShort) return static_cast<void>(cursor.Read<std::uint16_t>());
  // The same four bytes are the number itself, the count of a list or the length of a text,
  // depending on the type. The items of a list each bring their own type, hence the recursion.
  const std::uint32_t value = cursor.Read<std::uint32_t>().value();
  if (type == kNumber) return;
  if (type != kList) return static_cast<void>(texts.emplace_back(cursor.TakeText(value).value()));
  for (std::uint32_t i = 0; i < value; ++i) TakeValue(cursor, texts);
}

ReadSets ReadPropertySets(const std::string& bytes) {
  ReadSets read;
  ByteCursor cursor = CursorOn(bytes);
  cursor.Skip(3);
  const std::uint32_t count = cursor.Read<std::uint32_t>().value();
  for (std::uint32_t set = 0; set < count; ++set) {
    const std::string& name = read.sets.emplace_back(TakeShortText(cursor));
    // This set has no count of properties after its name; reading one would take the cursor out of
    // step.
    if (name == "CATPreview") continue;
    const std::uint32_t properties = cursor.Read<std::uint32_t>().value();
    for (std::uint32_t i = 0; i < properties; ++i) {
      const std::string property = TakeShortText(cursor);
      if (set == 0) read.summary.push_back(property);
      std::vector<std::string> texts;
      // Values nobody asks for must be read too, since only reading them leads to the next
      // property.
      TakeValue(cursor, property == "CATContainersForLinksNotUpdated" ? read.containers : texts);
    }
  }
  EXPECT_TRUE(cursor.AtEnd()) << "as many as announced";
  return read;
}

TEST(PropertySets, HoldWhatTheReleaseKnows) {
  const std::vector<std::string> older{"CATPDMPersistence", "CATBuildLevel", "MinimalVersionToRead",
                                       "LastSaveVersion"};
  const std::vector<std::string> all{"LastSaveVersion",   "MinimalVersionToRead", "CATBuildLevel",
                                     "CATPDMPersistence", "OMBDoc_0002",          "OMBDocument_0001",
                                     "FirstStreamed"};
  // Of the seven names V5R14 lacks "OMBDoc_0002", at index 4, and "FirstStreamed", the last, and
  // so has five. V5R18 lacks only the last. Before V5R14 there are four, in another order, and the
  // order is compared too.
  std::vector<std::string> ofR14 = all, ofR18 = all;
  ofR14.erase(ofR14.begin() + 4);
  ofR14.pop_back();
  ofR18.pop_back();
  for (const auto& [release, summary] :
       {std::pair{kR13, older}, {kR14, ofR14}, {kR16, ofR14}, {kR18, ofR18}, {kR19, all}, {kR32, all}}) {
    PartFile file(release);
    const ReadSets read = ReadPropertySets(Compose<CCatPropertySets>(file.part));
    EXPECT_EQ(read.summary, summary) << release;
    EXPECT_EQ(read.sets.size(), release < kR19 ? 2U : 3U) << release;
  }
}

TEST(PropertySets, ListTheContainersThatCannotLink) {
  ContentFlags annotated;
  annotated.annotations = annotated.materials = annotated.selectionSets = true;
  // The three contents add three entries, 8 to 11, and one of them is a second geometry container,
  // that of the annotations.
  for (const auto& [content, count] : {std::pair{ContentFlags(), 8U}, {annotated, 11U}}) {
    PartFile file(kR20, content);
    const ReadSets read = ReadPropertySets(Compose<CCatPropertySets>(file.part));
    EXPECT_EQ(read.containers.size(), count);
    EXPECT_EQ(std::ranges::count(read.containers, "CGMGeom"), count == 8 ? 1 : 2);
  }
}

}  // namespace
}  // namespace norvlumo::testing
