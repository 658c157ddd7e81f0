/*
 * Writes parts through PartFile for chosen releases and optional contents, reads each file back
 * with WrittenFile, and compares its streams with expected bytes or sizes. Streams of one name,
 * such as the properties after each container, are told apart by their place among their
 * namesakes. These places follow the order in which the document writes its containers, so a
 * container added or moved shifts the places of those after it. Where a size changes with the
 * release, a table holds it.
 */
#include "tests/containers/part_file.h"

#include <gmock/gmock.h>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/hex_text.h"
#include "tests/containers/written_file.h"
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

// The names begin with a byte of value 3, which belongs to the name in the directory. Stream
// compares whole names, so without it nothing would be found.
constexpr const char kStorage[] = "\003CATStorageProperty";
constexpr const char kSets[] = "\003CATPropertySets";

// One bit for each optional content: Content(31) turns on all five and Content(16) the annotations
// alone. Bit 32 is ignored here, so a caller can use it for something else.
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
    // The 64 values cover each of the 32 contents twice, once with a picture and once without. The
    // remainder spreads them over the releases, which is far fewer files than every content in
    // every release.
    PartFile part(kWrittenReleases[bits % kReleaseCount], Content(bits));
    if (bits & 32) part.part.preview = {0xFF, 0xD8};
    part.Write();
    const WrittenFile file(part.path);
    ExpectToAgree(file);
    const std::string& preview = file.Stream("\005CATPreview");
    // The length is given because the expected text begins with zeros; made from the bare literal,
    // the view would end at the first of them and be empty.
    EXPECT_EQ(preview.substr(0, 6), std::string_view("\0\0\0\0\xFF\xD8", 6));
    // A host's picture of two bytes follows four others, which makes exactly 6. Without one the
    // stream begins with the same six bytes but must have another length.
    EXPECT_EQ(preview.size() == 6, (bits & 32) != 0) << "a host's picture, or a neutral one";
  }
}

TEST(PartFile, MarksStreamsUpToV5R16) {
  for (const Release release : {kR16, kR17}) {
    PartFile part(release, Content(31));
    part.Write();
    // The loop binds a data member of the temporary, which keeps the whole WrittenFile alive until
    // the loop ends. A function that returned a reference to the streams would not do so before
    // C++23.
    for (const WrittenStream& stream : WrittenFile(part.path).streams) {
      EXPECT_EQ(stream.isMarked, release < kR17 && !stream.bytes.empty()) << stream.name;
    }
  }
}

TEST(PartFile, AContainerTellsItsClassAndIdentifierInTheFormOfTheRelease) {
  // The whole stream as hexadecimal digits, two for each byte, so that 2 * 84 zeros stand for 84
  // bytes. Only the first byte, the tag before the names and the form of the identifier vary.
  const auto expected = [](std::string_view format, std::string_view kind, std::string_view identifier) {
    return std::string(format) + "11000000" + BytesToHex("DASSAULT-SYSTEMES") + "05000000" +
           BytesToHex("CATIA") + "0600000030343138303350" + std::string(2 * 84, '0') + "3412" +
           BytesToHex("CATStorageProperty") + "800100000000" + std::string(kind) + "003410" +
           BytesToHex("CATUnicodeString") + "A0020000000020" + BytesToHex("CATMFBRP") + "9FA0020000000020" +
           BytesToHex("CATMFBRP") + "9F" + std::string(identifier) + "9F360846494E4A504C2020";
  };
  // The releases on both sides of the two changes: the form of the identifier changes with V5R14,
  // the first byte with V5R22.
  for (const Release release : {kR13, kR14, kR21, kR22}) {
    PartFile part(release);
    part.Write();
    const std::string& identifier = part.part.identity.Of(part_containers::kGraphicAttributes).hex;
    // Before V5R14 the identifier stands as an encoded array of characters under a class name;
    // later its bytes follow 3B10 directly. This and the shorter tag make up the 60 bytes by which
    // the properties shrink in the size table below, from 300 to 240.
    const std::string inPieces = "00340D" + BytesToHex("CATOctetArray") + "E003000000002210000000" +
                                 EncodeCharArray(identifier) + "9F";
    EXPECT_EQ(BytesToHex(WrittenFile(part.path).Stream(kStorage, 3)),
              release < kR14
                  ? expected("4E", "22010000002203000000", inPieces)
                  : expected(release < kR22 ? "4E" : "4D", "220C000000340103", "3B10" + identifier))
        << release;
  }
}

TEST(PartFile, TheEmptyContainersOfAnnotationsHaveTheLengthsOfTheirRelease) {
  // An entry holds from its release until the next entry, so V5R13 to V5R16 share the 124 of
  // V5R12. Only releases that change a size need one.
  constexpr ByRelease<std::size_t> kGeometry{{kR10, 110}, {kR11, 115}, {kR12, 124}, {kR17, 129}, {kR18, 130},
                                             {kR20, 155}, {kR21, 156}, {kR22, 155}, {kR23, 157}, {kR24, 151},
                                             {kR25, 175}, {kR26, 179}, {kR27, 186}};
  constexpr ByRelease<std::size_t> kAttributes{{kR10, 25}, {kR18, 54},  {kR21, 58}, {kR23, 62},
                                               {kR24, 91}, {kR26, 149}, {kR29, 157}};
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(release);
    PartFile part(release, Content(16));
    part.Write();
    const WrittenFile file(part.path);
    const auto data = [&](int inner) {
      return part.part.identity.Of(part_containers::kInDrafting[inner]).DataStreamName();
    };
    const std::string& geometry = file.Stream(data(3));
    EXPECT_EQ(geometry.size(), kGeometry[release]);
    // One byte and then a 32-bit length, which counts only what follows it: in V5R10 a stream of
    // 110 bytes tells 105.
    EXPECT_EQ(CursorOn(std::string_view(geometry).substr(1)).Read<std::uint32_t>(), geometry.size() - 5);
    EXPECT_EQ(file.Stream(data(4)).size(), kAttributes[release]);
  }
}

TEST(PartFile, StreamsHaveTheSizesOfTheirRelease) {
  struct Row {
    const char* name;
    int place;
    ByRelease<std::size_t> size;
  };
  // The place counts only streams of the same name. "ProjectHeader" takes four bytes for each name
  // in "Project": 56 bytes for 14 names in V5R10. V5R20 adds two names of ten letters, so the one
  // grows by 8 to 88 and the other by 20 to 245.
  const Row rows[] = {
      {"Format", 0, {{kR10, 24}}},
      {"GesToler", 0, {{kR10, 1540}}},
      {"Indexe", 0, {{kR10, 440}}},
      {"Data", 0, {{kR10, 912}, {kR15, 992}, {kR23, 1072}}},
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
      {kStorage, 0, {{kR10, 308}, {kR14, 248}}},  // product structure
      {kStorage, 1, {{kR10, 306}, {kR14, 246}}},  // spec
      {kStorage, 2, {{kR10, 300}, {kR14, 240}}},  // geometry
      {kStorage, 3, {{kR10, 300}, {kR14, 240}}},  // graphic attributes
      {kStorage, 4, {{kR10, 314}, {kR14, 254}}},  // shown entities
      {kSets, 2, {{kR10, 75}, {kR17, 100}}},
      {kStorage, 5, {{kR10, 326}, {kR14, 266}}},               // B-rep modes
      {kStorage, 6, {{kR10, 306}, {kR14, 246}}},               // layers and filters
      {kStorage, 7, {{kR10, 306}, {kR14, 246}}},               // visualisation
      {kStorage, 8, {{kR10, 323}, {kR14, 258}}},               // document
      {kStorage, 9, {{kR10, 251}, {kR14, 244}, {kR20, 231}}},  // application, with the file name at first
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
  PartFile part(kR16, Content(31));
  part.Write();
  const WrittenFile file(part.path);
  // Selection sets, which have no property sets, materials, named views, default view, annotations.
  const std::size_t properties[] = {254, 257, 250, 270, 246};
  // One fewer than the properties, since selection sets have none: the first entry is that of
  // materials. The optional containers stand before those of the document and the application, so
  // their properties start at place 8 and their property sets at place 3.
  const std::size_t sets[] = {74, 70, 70, 94};
  for (int i = 0; i < 5; ++i) EXPECT_EQ(file.Stream(kStorage, 8 + i).size(), properties[i]);
  for (int i = 0; i < 4; ++i) EXPECT_EQ(file.Stream(kSets, 3 + i).size(), sets[i]);
}

}  // namespace
}  // namespace norvlumo::testing
