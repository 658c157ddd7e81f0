#include "norvlumo/containers/properties/property_containers.h"

#include <gmock/gmock.h>

#include "norvlumo/format/hex_text.h"
#include "tests/containers/part_file.h"
#include "tests/containers/written_file.h"
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

using ::testing::AllOf;
using ::testing::HasSubstr;
using ::testing::Not;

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
  EXPECT_EQ(record.size(), 230 + 1 + std::string_view("Part1.CATPart").size());
  EXPECT_THAT(record, HasSubstr("\x34\x0DPart1.CATPart\x9F\x3B\x10"));
  PartFile current(kR20);
  EXPECT_THAT(Compose<CCatStorageProperty2>(current.part), Not(HasSubstr("Part1")));
}

TEST(StorageProperty, CutsAFileNameThatDoesNotFit) {
  PartFile file(kR19);
  std::string name;
  while (name.size() < 300) name += "\xC3\xA4";
  file.part.path = "folder/" + name + ".CATPart";
  // 255 less the extension is odd, and every character takes two bytes.
  EXPECT_THAT(Compose<CCatStorageProperty2>(file.part),
              HasSubstr("\x34\xFE" + name.substr(0, 246) + ".CATPart\x9F"));
}

TEST(PropertySets, NameTheReleaseThatWroteTheDocument) {
  const auto sets = [](Release release) {
    PartFile file(release);
    return Compose<CCatPropertySets>(file.part);
  };
  EXPECT_THAT(sets(kR10), HasSubstr("<Version>5/<Version><Release>10/<Release><ServicePack>0/<ServicePack>"
                                    "<BuildDate>10-17-2002.11.00/<BuildDate>"));
  EXPECT_THAT(sets(kR17), AllOf(HasSubstr("CATIAV5R16"), HasSubstr("<Release>17/<Release>")));
  EXPECT_EQ(sets(kR18)[3], 2);
  EXPECT_EQ(sets(kR19)[3], 3) << "one more than follow";
  EXPECT_EQ(sets(kR19).size(), sets(kR18).size());
  // The release of the first save stands in front, but for three releases that name an older one last.
  for (const Release release : {kR24, kR25, kR27, kR28}) {
    const std::string text = sets(release);
    const bool last = release == kR25 || release == kR27;
    EXPECT_EQ(text.find("FirstStreamed") > text.find("OMBDocument_0001"), last) << release;
    EXPECT_THAT(text.substr(text.find("FirstStreamed")),
                HasSubstr("<Release>" + std::to_string(Number(last ? kR24 : release)) + "/<Release>"));
  }
}

TEST(Catia1, ListsWhatTheDocumentHolds) {
  PartFile file(kR15);
  const std::vector<NameListEntry> plain = ReadNameList(Compose<CCATIA1>(file.part));
  EXPECT_EQ(plain.size(), 18U);
  EXPECT_EQ(plain.front(), (NameListEntry{40, 2, "\003CATPropertySets"}));
  EXPECT_EQ(plain.back(), (NameListEntry{4, 2, "Format"}));

  ContentFlags& content = file.part.content;
  content.selectionSets = content.materials = content.partNamedViews = true;
  content.annotations = content.defaultCamera = true;
  file.part.preview = {1};
  const std::vector<NameListEntry> full = ReadNameList(Compose<CCATIA1>(file.part));
  EXPECT_EQ(full.size(), 23U);
  EXPECT_EQ(full.front(), (NameListEntry{64, 2, "\005CATPreview"}));
}

}  // namespace
}  // namespace norvlumo::testing
