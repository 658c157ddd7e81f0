// What the writer puts into a spec stream, the parser finds there.
#include <gtest/gtest.h>

#include <map>
#include <optional>
#include <set>
#include <vector>

#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/records/spec_stream_writer.h"
#include "tests/part/part_fixture.h"

namespace norvlumo::testing {
namespace {

using Block = CKvSpecBlock;
using Object = CKvSpecObject;

// What the writer was told about one object, kept to compare with the parsed one at the same
// position.
struct GivenObject {
  std::uint32_t number;
  int kind;
  std::string name;
  std::optional<double> real;  // of a literal
};

struct WrittenSpecStream {
  std::string name;
  int kind;
  std::vector<GivenObject> objects;
  std::vector<std::uint8_t> bytes;
};

// Notes the objects before composing, because ComposeSpecStream gets the stream and the identity
// by non-const reference. The order of the entries is the order in which the parser has to return
// them.
WrittenSpecStream Write(std::string name, int kind, SpecStream& stream, Release release,
                        const SpecProfile& profile, DocumentIdentity& identity) {
  WrittenSpecStream written{std::move(name), kind, {}, {}};
  for (const auto& entry : stream.entries) {
    const SpecObjectRecord& object = entry->object;
    // Index 0 means that the record carries its name itself; any other index points into the
    // dictionary of the stream, and the text there is the name.
    const std::string_view indexed = stream.dictionary.names.TextOf(static_cast<int>(object.nameIndex));
    written.objects.push_back({object.objectNumber, static_cast<std::uint8_t>(object.kind),
                               object.nameIndex == 0 ? object.name : std::string(indexed),
                               object.literal ? object.literal->real : std::nullopt});
  }
  written.bytes = ComposeSpecStream(stream, release, profile, identity).Take();
  return written;
}

// Builds one part with a publication, a selection set holding four kinds of member and a length
// parameter, then writes its three streams. The features come first, which the tests using front()
// rely on. The results own their bytes and outlive the part.
std::vector<WrittenSpecStream> StreamsOfPart(Release release, BodyKind body) {
  PartMaker maker;
  const auto part = maker.Part(release, body);
  // Feature 9 is the body, listed as a MechanicalTool in the tree at the end; the selection set
  // members refer to it too.
  part->publications.push_back({.kind = 1, .featureId = 9, .name = "Pin"});
  part->CreateSelectionSet("Faces");
  for (const int kind : {1, 2, 3, 4}) {
    part->AddSelectionSetMember(1, {.kind = kind, .featureId = 9, .firstLabel = 12, .secondLabel = 3});
  }
  KvWParameter width;
  width.name = CopyText("Width");
  width.type = 5;
  width.values.valueCount = 1;
  width.values.realValues = new double[1]{2.5};
  part->AddBodyParameters(width, 1);

  // The order matters: records are added first and completed afterwards, and the streams are
  // written only when nothing more will be added.
  part->AddCatalogManagerRecord();
  part->BuildProductStructure();
  part->CompleteSpecRecords();
  part->CompleteSelectionSetMembers();
  SpecStreams& streams = part->specStreams;
  std::vector<WrittenSpecStream> written;
  // The same identity goes through all three calls, so identifiers can be kept distinct across the
  // streams and not just within one.
  written.push_back(Write("features", CKvSpecStream::kPart, streams.main, release, spec_profiles::kFeatures,
                          part->identity));
  written.push_back(Write("product", CKvSpecStream::kProduct, streams.partProduct, release,
                          spec_profiles::kPartProduct, part->identity));
  written.push_back(Write("selection sets", CKvSpecStream::kSelectionSets, streams.selectionSets, release,
                          spec_profiles::kFeatures, part->identity));
  return written;
}

// Where the properties of the last object end.
std::uint32_t EndOfObjects(const Block& block) {
  // Reads the last object, so the block must have been parsed and hold at least one.
  return (*Block::GetObject(&block, Block::GetObjectCount(&block) - 1)->GetDetails()->offsets)[3];
}

TEST(WrittenSpecStreams, ParseToTheirLastByte) {
  const V5ContainerStruct record;
  for (const Release release : kWrittenReleases) {
    for (const BodyKind body : {BodyKind::kPartBody, BodyKind::kGeometricalSet}) {
      for (const WrittenSpecStream& stream : StreamsOfPart(release, body)) {
        SCOPED_TRACE("V5R" + std::to_string(Number(release)) + ", " + stream.name);
        Block block(record, nullptr, true);
        block.AttachStream(stream.bytes, stream.kind);
        // Nothing below makes sense for a stream that was not parsed, so this stops the test
        // instead of going on.
        ASSERT_EQ(block.Parse(), Block::ParseResult::kParsed);

        // Must stop the test on a mismatch, since the loop uses one index for both lists.
        ASSERT_EQ(Block::GetObjectCount(&block), static_cast<int>(stream.objects.size()));
        for (int i = 0; i < Block::GetObjectCount(&block); ++i) {
          const GivenObject& given = stream.objects[static_cast<std::size_t>(i)];
          const Object* object = Block::GetObject(&block, i);
          EXPECT_EQ(Object::GetId(object), given.number);
          EXPECT_EQ(Object::GetKind(object), given.kind);
          EXPECT_STREQ(Object::GetName(object), given.name.c_str());
          // Only literals with a real value go on to the comparison, which is exact because the
          // number is stored and not computed.
          if (!given.real) continue;
          EXPECT_EQ(CKvSpecVal::GetDouble(Object::GetLiteralValue(object), 0), *given.real);
        }
        // After the objects stand an end mark and, from V5R17 on, the names.
        const auto& sections = block.GetSectionOffsets()->places;
        const auto size = static_cast<std::uint32_t>(stream.bytes.size());
        // The end mark takes two bytes up to kR12 and one byte later. Before kR17 the stream stops
        // right after it; from then on the names begin there, at sections[1], and sections[13]
        // marks their end, which is the end of the stream. A byte too many or too few breaks one
        // of these equations.
        EXPECT_EQ(EndOfObjects(block) + (release <= kR12 ? 2 : 1), release < kR17 ? size : sections[1]);
        EXPECT_EQ(sections[13], release < kR17 ? 0 : size);
      }
    }
  }
}

TEST(WrittenSpecStreams, NoTwoObjectsOfADocumentHaveOneIdentifier) {
  const V5ContainerStruct record;
  for (const Release release : kWrittenReleases) {
    // Made anew for each release but shared by its three streams, so a repeat in another stream is
    // noticed as well.
    std::set<std::vector<std::uint8_t>> identifiers;
    std::size_t count = 0;
    for (const WrittenSpecStream& stream : StreamsOfPart(release, BodyKind::kPartBody)) {
      Block block(record, nullptr, true);
      block.AttachStream(stream.bytes, stream.kind);
      ASSERT_EQ(block.Parse(), Block::ParseResult::kParsed);
      for (int i = 0; i < Block::GetObjectCount(&block); ++i) {
        const Object* object = Block::GetObject(&block, i);
        // Lists are left out of both the set and the count, so they cannot upset the comparison.
        if (Object::GetKind(object) == static_cast<int>(ObjectKind::kList)) continue;
        const auto bytes = object->GetIdentifierBytes();
        identifiers.emplace(bytes.begin(), bytes.end());
        ++count;
      }
    }
    // The set drops repeats while the count does not, so the two differ as soon as one identifier
    // occurs twice.
    EXPECT_EQ(identifiers.size(), count) << Number(release);
  }
}

// Compares update stamps, where the higher one is the newer. The chain runs from the part, 2, over
// the plane, 3, to its internal feature, 4; as 4 is already above 27000, so are the others in the
// chain.
TEST(WrittenSpecStreams, ObjectsAreNewerThanWhatTheyAreMadeFrom) {
  const V5ContainerStruct record;
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(Number(release));
    const WrittenSpecStream stream = StreamsOfPart(release, BodyKind::kGeometricalSet).front();
    Block block(record, nullptr, false);
    block.AttachStream(stream.bytes, stream.kind);
    ASSERT_EQ(block.Parse(), Block::ParseResult::kParsed);
    const auto change = [&](std::uint32_t number) {
      return Block::FindFeature(&block, number)->GetUpdateStamp();
    };
    EXPECT_GT(change(3), change(4)) << "a plane and its internal feature";
    EXPECT_GT(change(2), change(9)) << "the part and its body";
    EXPECT_GT(change(2), change(3));
    EXPECT_GT(change(4), 27'000U) << "higher than catalogs count";
  }
}

// Object number to type and father.
using Tree = std::map<std::uint32_t, std::pair<std::string, std::uint32_t>>;

TEST(WrittenSpecStreams, HaveTypesAndFathersInEveryRelease) {
  // Father 0 stands for none, as with the part and the DefaultValuesBag. Each plane has an
  // internal feature of its own: 4 under 3, 6 under 5 and 8 under 7. The LENGTH numbered 15
  // belongs to the body, 9, to which StreamsOfPart gave the parameter Width.
  const Tree expected = {{2, {"MechanicalPart", 0}},
                         {3, {"GSMPlane", 2}},
                         {4, {"GSMInternal", 3}},
                         {5, {"GSMPlane", 2}},
                         {6, {"GSMInternal", 5}},
                         {7, {"GSMPlane", 2}},
                         {8, {"GSMInternal", 7}},
                         {9, {"MechanicalTool", 2}},
                         {10, {"DefaultValuesBag", 0}},
                         {11, {"MechanicalPartProperties", 2}},
                         {12, {"VOLUME", 11}},
                         {13, {"AREA", 11}},
                         {14, {"MASS", 11}},
                         {15, {"LENGTH", 9}}};
  const V5ContainerStruct record;
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(Number(release));
    const WrittenSpecStream stream = StreamsOfPart(release, BodyKind::kPartBody).front();
    Block block(record, nullptr, false);
    block.AttachStream(stream.bytes, stream.kind);
    ASSERT_EQ(block.Parse(), Block::ParseResult::kParsed);
    Tree tree;
    // Goes by the expected numbers, so further objects in the stream do not disturb the result.
    for (const auto& [number, unused] : expected) {
      const Object* object = Block::FindFeature(&block, number);
      // Features and literals are looked up separately, so a number not found among the features
      // is tried as a literal.
      if (object == nullptr) object = Block::FindLiteral(&block, number);
      const Object* father = Object::GetFather(object);
      const char* type = Object::GetLateTypeName(object);
      // A missing type becomes an empty text and a missing father 0, so that either shows up as a
      // difference when the trees are compared as a whole.
      tree[number] = {type == nullptr ? "" : type, father == nullptr ? 0 : Object::GetId(father)};
    }
    EXPECT_EQ(tree, expected);
  }
}

}  // namespace
}  // namespace norvlumo::testing
