// The blocks whose content the format fixes, by themselves and beside those of real documents.
#include "norvlumo/containers/project_marks.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "tests/containers/part_file.h"
#include "tests/containers/product_file.h"
#include "tests/containers/written_file.h"
#include "tests/support/release_text.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

std::string AsLetters(std::span<const std::uint8_t> bytes) { return {bytes.begin(), bytes.end()}; }

// Each stored byte is the letter combined by exclusive or with the letter before it, the first
// with 0xFF. "Pa" is stored as AF 31: AF ^ FF gives 50, 'P', and 31 ^ 50 gives 61, 'a'. The chain
// starts anew with each call, so text must be passed in the same pieces in which it was stored.
std::string DecodeMarks(std::string_view stored) {
  std::string text;
  for (const char byte : stored) text += static_cast<char>(byte ^ (text.empty() ? '\xFF' : text.back()));
  return text;
}

// The names, each with a semicolon.
std::string DecodeFlags(std::string_view block) {
  using namespace std::string_view_literals;
  // Zeros stand inside the head, so it needs the sv suffix to keep its full length. The octal 17
  // and 14 before the two names are their lengths, 15 and 12.
  constexpr auto kHead = "\1\1\0\1\0\0\0\17\0CATProjectFlags\1\0\0\0\14\0ProjectFlags\14\0\0\0"sv;
  // Any other head gives an empty text instead of a failure, because samples pass through here
  // too. The comparison with real documents refuses an empty text for a written block.
  if (!block.starts_with(kHead)) return "";
  ByteCursor cursor = CursorOn(block.substr(kHead.size()));
  std::string names;
  for (auto count = cursor.Read<std::uint32_t>().value(); count > 0; --count) {
    // Each name is a 32-bit 13, a 32-bit length and the letters, which form a chain of their own.
    EXPECT_EQ(cursor.Read<std::uint32_t>(), 13U);
    names += DecodeMarks(cursor.TakeText(cursor.Read<std::uint32_t>().value()).value()) + ';';
  }
  EXPECT_TRUE(cursor.AtEnd());
  return names;
}

// Unlike the flags, all names of a project form one chain, so the text is decoded as a whole and
// cut afterwards by the 32-bit lengths of the header. For a product these are 12, 14 and 14.
// Letters left over at the end mean that the two blocks disagree.
std::string DecodeProject(const ProjectMarks& marks) {
  const std::string text = DecodeMarks(AsLetters(marks.Project()));
  const std::vector<std::uint8_t> header = marks.ProjectHeader();
  ByteCursor lengths(header), letters = CursorOn(text);
  std::string names;
  while (!lengths.AtEnd()) (names += letters.TakeText(lengths.Read<std::uint32_t>().value()).value()) += ';';
  EXPECT_TRUE(letters.AtEnd());
  return names;
}

// The names up to V5R9 are in every part; the argument lists the later releases that added one.
// PartMarks({10}) gives 12 names.
std::string PartMarks(std::initializer_list<int> from10On) {
  std::string names =
      "Part CXR1 WEEK 52 livraison 19 decembre;Part V5R2;Part V5R3;Part V5R4;Part V5R5;Part V5R6;Part V5R7;"
      "Part V5R8;V5R8_SP1;V5R8_SP3;Part V5R9;";
  for (const int release : from10On) names += "Part V5R" + std::to_string(release) + ';';
  return names;
}

TEST(ProjectMarks, FlagsHaveTheirLengthAndNamesInEveryRelease) {
  using namespace property_sets;
  // Both ends of a range count. The size follows from the names: 46 bytes of head, 4 for the
  // count, and 8 more than its letters for each name. "Product CXR4" has 12 letters, so its block
  // has 46 + 4 + 8 + 12 = 70 bytes.
  const struct {
    const ProjectFlags& flags;
    Release from, to;
    std::size_t size;
    std::string names;
  } cases[] = {
      {kProductStructure, kR10, kR32, 70, "Product CXR4;"},
      {kPartSpec, kR10, kR10, 283, PartMarks({10})},
      {kPartSpec, kR13, kR13, 337, PartMarks({10, 11, 12, 13})},
      {kPartSpec, kR15, kR17, 373, PartMarks({10, 11, 12, 13, 14, 15})},
      {kPartSpec, kR18, kR19, 391, PartMarks({10, 11, 12, 13, 14, 15, 18})},
      {kPartSpec, kR20, kR21, 427, PartMarks({10, 11, 12, 13, 14, 15, 18, 19, 20})},
      {kPartSpec, kR23, kR23, 463, PartMarks({10, 11, 12, 13, 14, 15, 18, 19, 20, 22, 23})},
      {kSeeBody, kR10, kR16, 75, "SeeBodyCont V5R10;"},
      {kSeeBody, kR17, kR32, 100, "SeeBodyCont V5R10;SeeBodyCont V5R17;"},
      {kMaterials, kR10, kR32, 74, "Material V5R11GA;"},
      {kTolerancing, kR10, kR32, 74, "CATTTRSCont V5R7;"},
      {kSections, kR10, kR32, 68, "CATIA V5R8;"},
      {kNewScenes, kR10, kR32, 68, "CATIA V5R8;"},
      {kCameras, kR10, kR10, 69, "Camera V5R9;"},
      {kCameras, kR11, kR11, 70, "Camera V5R11;"},
      {kCameras, kR12, kR32, 70, "Camera V5R12;"},
      {kDrafting, kR10, kR13, 94, "Drafting CXR10;MirrorConts_OK;"},
      {kDrafting, kR14, kR15, 94, "MirrorConts_OK;Drafting CXR14;"},
      {kDrafting, kR16, kR32, 94, "MirrorConts_OK;Drafting CXR16;"},
  };
  for (const auto& row : cases) {
    for (const Release release : kWrittenReleases) {
      if (release < row.from || release > row.to) continue;
      const std::vector<std::uint8_t> block = row.flags.Bytes(release);
      EXPECT_EQ(block.size(), row.size) << row.names << release;
      EXPECT_EQ(DecodeFlags(AsLetters(block)), row.names) << release;
    }
  }
}

TEST(ProjectMarks, TheHeaderCutsTheProjectIntoItsNames) {
  // The names are those of the last release that changed them: V5R19 still ends with the name of
  // V5R18, and the name of V5R19 comes only with V5R20.
  const std::pair<ProjectMarks, std::string> cases[] = {
      {ProjectMarks::OfProduct(), "Product CXR4;"},
      {ProjectMarks::OfMaterialDocument(), "Material V5R11GA;"},
      {ProjectMarks::OfPart(kR10), PartMarks({10})},
      {ProjectMarks::OfPart(kR19), PartMarks({10, 11, 12, 13, 14, 15, 18})},
      {ProjectMarks::OfPart(kR23), PartMarks({10, 11, 12, 13, 14, 15, 18, 19, 20, 22, 23})},
  };
  for (const auto& [marks, names] : cases) {
    EXPECT_EQ(DecodeProject(marks), names + "CompoundFlagOn;R5_DocId_Flags;");
  }
}

// The fixed blocks of a document by what they are.
std::map<std::string, std::string> FixedBlocksOf(const std::string& path, DocumentKind kind) {
  V5ContainerStruct record;
  EXPECT_EQ(OpenDocumentContainer(path, record), OpenResult::kOpened) << path;
  const auto numbered = [&](std::int32_t stream) {
    return AsLetters(ReadContainerStream(stream, record).value());
  };
  // Of streams with the same name the last one stays. That does for the project blocks and the
  // lists named by an identifier; properties and property sets occur many times and are reached
  // through those lists instead.
  std::map<std::string, std::int32_t> streams;
  for (std::int32_t i = 0; i < GetContainerStreamCount(record); ++i)
    streams[GetContainerStreamName(i, record)] = i;

  std::map<std::string, std::string> blocks;
  for (const char* name : {"Project", "ProjectHeader"}) blocks[name] = numbered(streams.at(name));
  // The hash takes the place of the block, so a difference shows only that there is one. Hashes
  // are compared within one run and must not be stored as expected values.
  for (const DirectoryEntry& entry : record.directoryEntries) {
    for (const DirectoryItem& item : entry) {
      // Too long to be shown.
      if (item.type == DirectoryItem::kNamedBlocks)
        blocks["drafting standards"] = std::to_string(std::hash<std::string>()(AsLetters(item.data)));
    }
  }
  for (const ContainerEntry& container : record.containers) {
    if (!streams.contains(container.identifier)) continue;
    for (const NameListEntry& entry : ReadNameList(numbered(streams[container.identifier]))) {
      // Numbers in a list are two higher than the place in the directory: number 2 is the first
      // stream, at place 0.
      const auto stream = static_cast<std::int32_t>(entry.number - 2);
      if (entry.name == kPropertySets) blocks["flags of " + container.name] = DecodeFlags(numbered(stream));
      if (entry.name == kStorageProperty && container.name == "CATMFBRP") {
        const std::string property = numbered(stream);
        // From the class name to just before the identifier: 16 letters, 7 bytes, "CATMFBRP", 8
        // bytes, "CATMFBRP" and one closing byte make 48. What follows differs from document to
        // document. Properties without the class name make substr throw.
        blocks["names of CATMFBRP"] = property.substr(property.find("CATUnicodeString"), 48);
      }
    }
    if (container.name != "CGMGeom" || kind != DocumentKind::kPart) continue;
    const std::string geometry = AsLetters(ReadContainerData(container, record).value());
    ByteCursor head = CursorOn(std::string_view(geometry).substr(5));
    blocks["version text"] = head.TakeText(head.Read<std::uint32_t>().value()).value();
    // The last place where these two reals stand side by side. The block starts 32 bytes before
    // them and is 50 long, so 32 + 16 leaves its last two bytes, 48 and 49, for the versions. It
    // is kept only if they are equal, since a sample saved by a later version than made it has no
    // written counterpart.
    const std::size_t last = geometry.rfind(AsLetters(ByteBuffer().F64(0.0087266463).F64(0.0001).Bytes()));
    const std::string model = geometry.substr(last - 32, 50);
    // The versions that made and that saved it.
    if (model[48] == model[49]) blocks["reals and versions"] = model;
  }
  return blocks;
}

// Turns on the contents whose blocks are to be compared, writes a document into a scratch
// directory and reads it through the same function as the samples, so both sides are cut alike.
std::map<std::string, std::string> WrittenBlocks(DocumentKind kind, Release release) {
  ContentFlags content;
  content.materials = content.defaultCamera = content.annotations = true;
  if (kind == DocumentKind::kPart) {
    PartFile file(release, content);
    file.Write();
    return FixedBlocksOf(file.path, kind);
  }
  content.sections = content.scenes = true;
  ProductFile file(release, content);
  file.Write();
  return FixedBlocksOf(file.path, kind);
}

// A sample that began in an older release may keep that one's values, so one of each kind and release must
// do.
TEST(FixedBlocks, AreThoseOfRealDocuments) {
  NORVLUMO_NEED_SAMPLES();
  // For each kind and release, and each name of a block, the different values found in the
  // samples.
  std::map<std::pair<DocumentKind, Release>, std::map<std::string, std::set<std::string>>> seen;
  for (const auto& [kind, extension] :
       {std::pair{DocumentKind::kPart, ".CATPart"}, {DocumentKind::kProduct, ".CATProduct"}}) {
    for (const std::string& path : Samples(extension)) {
      const Release release{ProbeDocument(path).release};
      // There is no written document to compare with for such a release, so the sample is not even
      // opened.
      if (!IsWritten(release)) continue;
      for (const auto& [name, block] : FixedBlocksOf(path, kind)) seen[{kind, release}][name].insert(block);
    }
  }
  std::set<std::string> compared;
  for (const auto& [documents, real] : seen) {
    for (const auto& [name, block] : WrittenBlocks(documents.first, documents.second)) {
      // No sample of this kind and release has the block. Such blocks are passed over silently,
      // which is why the names that were compared are collected.
      if (!real.contains(name)) continue;
      SCOPED_TRACE(name + " of V5R" + std::to_string(Number(documents.second)));
      // Every text starts with the empty one, so an empty block of flags would match any sample
      // below.
      ASSERT_NE(block, "");
      compared.insert(name);
      // A real document may carry further names after those written here, so its flags need only
      // begin with them. Other blocks must be equal to the last byte.
      if (name.starts_with("flags")) {
        EXPECT_THAT(real.at(name), ::testing::Contains(::testing::StartsWith(block)));
      } else {
        EXPECT_THAT(real.at(name), ::testing::Contains(block));
      }
    }
  }
  // With few samples the loop could compare nothing and still pass; these blocks at least must
  // have been reached.
  EXPECT_THAT(compared, ::testing::IsSupersetOf(
                            {"Project", "flags of CATPrtCont", "names of CATMFBRP", "drafting standards"}));
  RecordProperty("compared", ::testing::PrintToString(compared));
}

}  // namespace
}  // namespace norvlumo::testing
