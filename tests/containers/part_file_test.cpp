#include "tests/containers/part_file.h"

#include <gmock/gmock.h>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/hex_text.h"
#include "tests/containers/written_file.h"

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
    PartFile part(bits % kReleaseCount, Content(bits));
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
    PartFile part(8, Content(bits));
    part.Write();
    EXPECT_EQ(WrittenFile(part.path).directoryLength,
              9202 + 4 * part.part.productContainer.text.size() + more);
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
  for (const int release : {6, 7}) {
    for (const Row& row : rows) {
      SCOPED_TRACE(row.bits);
      PartFile part(release, Content(row.bits));
      part.Write();
      const WrittenFile file(part.path);
      EXPECT_EQ(file.distance, row.distance);
      std::vector<std::uint32_t> links;
      for (const WrittenStream& stream : file.streams) {
        if (stream.isList && stream.number >= 38) links.push_back(stream.link);
        EXPECT_EQ(stream.isMarked, release < 7 && !stream.bytes.empty()) << stream.name;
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
  const std::pair<int, std::string> rows[] = {
      {9, expected("4E", "22010000002203000000",
                   "00340D" + BytesToHex("CATOctetArray") + "E003000000002210000000" +
                       EncodeCharArray(identifier) + "9F")},
      {13, expected("4E", "220C000000340103", "3B10" + identifier)},
      {14, expected("4D", "220C000000340103", "3B10" + identifier)}};
  for (const auto& [release, hex] : rows) {
    PartFile part(release);
    part.Write();
    EXPECT_EQ(BytesToHex(WrittenFile(part.path).Stream(kStorage, 3)), hex) << release;
  }
}

TEST(PartFile, TheEmptyContainersOfAnnotationsHaveTheLengthsOfTheirRelease) {
  constexpr ByRelease<std::size_t> kGeometry{{0, 110},  {1, 115},  {2, 124},  {7, 129},  {8, 130},
                                             {10, 155}, {11, 156}, {12, 155}, {13, 157}, {14, 155},
                                             {15, 179}, {16, 183}, {17, 190}};
  constexpr ByRelease<std::size_t> kAttributes{{0, 25}, {11, 29}, {13, 33}, {19, 41}};
  for (int release = 0; release < kReleaseCount; ++release) {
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
      {"Format", 0, {{0, 24}}},
      {"GesToler", 0, {{0, 1540}}},
      {"Indexe", 0, {{0, 440}}},
      {"Data", 0, {{0, 912}}},
      {"Project",
       0,
       {{0, 165},
        {1, 175},
        {2, 185},
        {3, 195},
        {4, 205},
        {5, 215},
        {8, 225},
        {10, 245},
        {12, 255},
        {13, 265},
        {14, 275},
        {15, 285},
        {16, 295},
        {17, 305},
        {18, 315},
        {19, 325},
        {20, 335},
        {21, 345},
        {22, 355}}},
      {"ProjectHeader",
       0,
       {{0, 56},
        {1, 60},
        {2, 64},
        {3, 68},
        {4, 72},
        {5, 76},
        {8, 80},
        {10, 88},
        {12, 92},
        {13, 96},
        {14, 100},
        {15, 104},
        {16, 108},
        {17, 112},
        {18, 116},
        {19, 120},
        {20, 124},
        {21, 128},
        {22, 132}}},
      {"TimeStamp", 0, {{0, 7}}},
      {kStorage, 0, {{0, 308}, {7, 248}}},   // product structure
      {kStorage, 1, {{0, 306}, {10, 246}}},  // spec
      {kSets, 1, {{0, 283}, {7, 373}, {8, 391}, {10, 427}}},
      {kStorage, 2, {{0, 300}, {10, 240}}},  // geometry
      {kStorage, 3, {{0, 300}, {10, 240}}},  // graphic attributes
      {kStorage, 4, {{0, 314}, {10, 254}}},  // shown entities
      {kSets, 2, {{0, 75}, {10, 100}}},
      {kStorage, 5, {{0, 326}, {10, 266}}},  // B-rep modes
      {kStorage, 6, {{0, 306}, {10, 246}}},  // layers and filters
      {kStorage, 7, {{0, 306}, {10, 246}}},  // visualisation
      {kStorage, 8, {{0, 323}, {7, 258}}},   // document
      {kSets, 3, {{0, 289}, {7, 354}, {10, 830}}},
      {kStorage, 9, {{0, 251}, {7, 244}, {10, 231}}},  // application, with the file name at first
  };
  for (int release = 0; release < kReleaseCount; ++release) {
    PartFile part(release);
    part.Write();
    const WrittenFile file(part.path);
    for (const Row& row : rows) {
      EXPECT_EQ(file.Stream(row.name, row.place).size(), row.size[release]) << row.name << " " << row.place;
    }
  }
}

TEST(PartFile, OptionalContainersHaveTheirSizes) {
  PartFile early(6, Content(31));
  early.Write();
  PartFile late(7, Content(31));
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
