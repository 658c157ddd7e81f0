#include "tests/containers/part_file.h"

#include <gmock/gmock.h>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/hex_text.h"
#include "tests/containers/written_file.h"
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

constexpr const char kStorage[] = "\003CATStorageProperty";
constexpr const char kSets[] = "\003CATPropertySets";

ContentFlags Content(unsigned bits) {
  ContentFlags content;
  content.selectionSets = bits & 1;
  content.materials = bits & 2;
  content.partNamedViews = bits & 4;
  content.defaultCamera = bits & 8;
  content.annotations = bits & 16;
  return content;
}

TEST(PartFile, NumbersAgreeWithTheDirectory) {
  for (unsigned bits = 0; bits < 64; ++bits) {
    SCOPED_TRACE(bits);
    PartFile part(kWrittenReleases[bits % kReleaseCount], Content(bits));
    if (bits & 32) part.part.preview = {0xFF, 0xD8};
    part.Write();
    const WrittenFile file(part.path);
    ExpectToAgree(file);
    EXPECT_EQ(file.streams.back().link, file.directoryLength);
    EXPECT_EQ(file.streams.back().name, bits & 32 ? "\005CATPreview" : kStorage);
  }
}

TEST(PartFile, HasADirectoryOfTheExpectedLength) {
  const std::pair<unsigned, std::uint32_t> lengths[] = {{0, 0},   {1, 248},   {2, 912},  {4, 932},
                                                        {8, 932}, {16, 2152}, {31, 5176}};
  for (const auto& [bits, more] : lengths) {
    PartFile part(kR18, Content(bits));
    part.Write();
    EXPECT_EQ(WrittenFile(part.path).directoryLength,
              9202 + 4 * part.part.identity.Of(part_containers::kProduct).text.size() + more);
  }
}

TEST(PartFile, TheDirectoryFollowsTheContent) {
  struct Row {
    unsigned bits;
    std::uint32_t distance;
    std::vector<std::uint32_t> links;  // of the optional containers
  };
  const Row rows[] = {{0, 13610, {}},       {9, 13610, {38}},      {16, 14948, {38}},
                      {2, 12390, {38}},     {4, 12390, {38}},      {18, 16200, {38, 42}},
                      {6, 17496, {38, 42}}, {20, 18900, {38, 42}}, {31, 18900, {38, 42, 42, 42}}};
  for (const Release release : {kR16, kR17}) {
    for (const Row& row : rows) {
      SCOPED_TRACE(row.bits);
      PartFile part(release, Content(row.bits));
      part.Write();
      const WrittenFile file(part.path);
      EXPECT_EQ(file.distance, row.distance);
      std::vector<std::uint32_t> links;
      for (const WrittenStream& stream : file.streams) {
        if (stream.isList && stream.number >= 38) links.push_back(stream.link);
        EXPECT_EQ(stream.isMarked, release < kR17 && !stream.bytes.empty()) << stream.name;
      }
      EXPECT_EQ(links, row.links);
    }
  }
}

TEST(PartFile, AContainerTellsItsClassAndIdentifierInTheFormOfTheRelease) {
  const auto expected = [](std::string_view format, std::string_view kind, std::string_view identifier) {
    return std::string(format) + "11000000" + BytesToHex("DASSAULT-SYSTEMES") + "05000000" +
           BytesToHex("CATIA") + "0600000030343138303350" + std::string(2 * 84, '0') + "3412" +
           BytesToHex("CATStorageProperty") + "800100000000" + std::string(kind) + "003410" +
           BytesToHex("CATUnicodeString") + "A0020000000020" + BytesToHex("CATMFBRP") + "9FA0020000000020" +
           BytesToHex("CATMFBRP") + "9F" + std::string(identifier) + "9F360846494E4A504C2020";
  };
  const std::string identifier = "F04075B50000052C4163D93400000288";
  const std::pair<Release, std::string> rows[] = {
      {kR19, expected("4E", "22010000002203000000",
                      "00340D" + BytesToHex("CATOctetArray") + "E003000000002210000000" +
                          EncodeCharArray(identifier) + "9F")},
      {kR23, expected("4E", "220C000000340103", "3B10" + identifier)},
      {kR24, expected("4D", "220C000000340103", "3B10" + identifier)}};
  for (const auto& [release, hex] : rows) {
    PartFile part(release);
    part.Write();
    EXPECT_EQ(BytesToHex(WrittenFile(part.path).Stream(kStorage, 3)), hex) << release;
  }
}

TEST(PartFile, TheEmptyContainersOfAnnotationsHaveTheLengthsOfTheirRelease) {
  constexpr ByRelease<std::size_t> kGeometry{{kR10, 110}, {kR11, 115}, {kR12, 124}, {kR17, 129}, {kR18, 130},
                                             {kR20, 155}, {kR21, 156}, {kR22, 155}, {kR23, 157}, {kR24, 155},
                                             {kR25, 179}, {kR26, 183}, {kR27, 190}};
  constexpr ByRelease<std::size_t> kAttributes{{kR10, 25}, {kR21, 29}, {kR23, 33}, {kR29, 41}};
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(release);
    PartFile part(release, Content(16));
    part.Write();
    const WrittenFile file(part.path);
    const std::string& geometry = file.Stream("Cont_ad82fa52_550_4435e9a9_953");
    EXPECT_EQ(geometry.size(), kGeometry[release]);
    EXPECT_EQ(CursorOn(std::string_view(geometry).substr(1)).Read<std::uint32_t>(), geometry.size() - 5);
    EXPECT_EQ(file.Stream("Cont_ad82fa52_550_4435e9a9_955").size(), kAttributes[release]);
  }
}

TEST(PartFile, StreamsHaveTheSizesOfTheirRelease) {
  struct Row {
    const char* name;
    int place;
    ByRelease<std::size_t> size;
  };
  const Row rows[] = {
      {"Format", 0, {{kR10, 24}}},
      {"GesToler", 0, {{kR10, 1540}}},
      {"Indexe", 0, {{kR10, 440}}},
      {"Data", 0, {{kR10, 912}}},
      {"Project",
       0,
       {{kR10, 165},
        {kR11, 175},
        {kR12, 185},
        {kR13, 195},
        {kR14, 205},
        {kR15, 215},
        {kR18, 225},
        {kR20, 245},
        {kR22, 255},
        {kR23, 265},
        {kR24, 275},
        {kR25, 285},
        {kR26, 295},
        {kR27, 305},
        {kR28, 315},
        {kR29, 325},
        {kR30, 335},
        {kR31, 345},
        {kR32, 355}}},
      {"ProjectHeader",
       0,
       {{kR10, 56},
        {kR11, 60},
        {kR12, 64},
        {kR13, 68},
        {kR14, 72},
        {kR15, 76},
        {kR18, 80},
        {kR20, 88},
        {kR22, 92},
        {kR23, 96},
        {kR24, 100},
        {kR25, 104},
        {kR26, 108},
        {kR27, 112},
        {kR28, 116},
        {kR29, 120},
        {kR30, 124},
        {kR31, 128},
        {kR32, 132}}},
      {"TimeStamp", 0, {{kR10, 7}}},
      {kStorage, 0, {{kR10, 308}, {kR17, 248}}},  // product structure
      {kStorage, 1, {{kR10, 306}, {kR20, 246}}},  // spec
      {kSets, 1, {{kR10, 283}, {kR17, 373}, {kR18, 391}, {kR20, 427}}},
      {kStorage, 2, {{kR10, 300}, {kR20, 240}}},  // geometry
      {kStorage, 3, {{kR10, 300}, {kR20, 240}}},  // graphic attributes
      {kStorage, 4, {{kR10, 314}, {kR20, 254}}},  // shown entities
      {kSets, 2, {{kR10, 75}, {kR20, 100}}},
      {kStorage, 5, {{kR10, 326}, {kR20, 266}}},  // B-rep modes
      {kStorage, 6, {{kR10, 306}, {kR20, 246}}},  // layers and filters
      {kStorage, 7, {{kR10, 306}, {kR20, 246}}},  // visualisation
      {kStorage, 8, {{kR10, 323}, {kR17, 258}}},  // document
      {kSets, 3, {{kR10, 289}, {kR17, 354}, {kR20, 830}}},
      {kStorage, 9, {{kR10, 251}, {kR17, 244}, {kR20, 231}}},  // application, with the file name at first
  };
  for (const Release release : kWrittenReleases) {
    PartFile part(release);
    part.Write();
    const WrittenFile file(part.path);
    for (const Row& row : rows) {
      EXPECT_EQ(file.Stream(row.name, row.place).size(), row.size[release]) << row.name << " " << row.place;
    }
  }
}

TEST(PartFile, OptionalContainersHaveTheirSizes) {
  PartFile early(kR16, Content(31));
  early.Write();
  PartFile late(kR17, Content(31));
  late.Write();
  const auto size = [](const PartFile& part, std::string_view name, int place = 0) {
    return WrittenFile(part.path).Stream(name, place).size();
  };
  EXPECT_EQ(size(early, "f04075b5_52c_4163d933_28b"), 266U);
  EXPECT_EQ(size(early, "22586154_96c_46d255ec_5ff"), 190U);
  EXPECT_EQ(size(early, "ad82fa52_550_4435e9a9_949"), 570U);
  // Materials, named views, default view, annotations.
  const std::size_t properties[] = {317, 310, 270, 306};
  const std::size_t sets[] = {74, 69, 70, 72};
  for (int i = 0; i < 4; ++i) {
    EXPECT_EQ(size(early, kStorage, 8 + i), properties[i]);
    EXPECT_EQ(size(early, kSets, 3 + i), sets[i]);
  }
  EXPECT_EQ(size(late, kStorage, 11), 246U);
  EXPECT_EQ(size(late, kSets, 6), 94U);
}

}  // namespace
}  // namespace norvlumo::testing
