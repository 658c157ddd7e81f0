/*
 * Closes parts and reads the files back from disk. One test fills a part with each kind of content
 * for each release and checks that the file agrees with itself. Another queues entities whose
 * geometry is still unwritten and checks the streams that the close makes of them. The last one
 * closes a part on a device that refuses data. Content is often put straight into the part's
 * members, so these tests depend on how the close reads those members.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "norvlumo/api/values/owning_value.h"
#include "norvlumo/containers/default_view.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/part/named_view.h"
#include "norvlumo/session/entity.h"
#include "tests/containers/written_file.h"
#include "tests/part/part_fixture.h"
#include "tests/support/made_camera.h"
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;
using ::testing::ElementsAreArray;

KvWFileProperties PropertiesOfEveryKind() {
  KvWFileProperties properties;
  properties.partNumber = CopyText("Bracket");
  properties.revision = CopyText("B");
  properties.source = KvW_BOUGHT;
  properties.addedPropertyCount = 6;
  properties.addedProperties = new KvWAddedProperty[6];
  // The loop below runs over these kinds, so their number must match the size of the array and the
  // count above.
  const int kinds[] = {0, 1, 2, 3, 5, 300};  // the last is unknown to early releases
  for (int i = 0; i < 6; ++i) {
    properties.addedProperties[i].name = CopyText(std::to_string(kinds[i]).c_str());
    properties.addedProperties[i].valueType = kinds[i];
  }
  return properties;
}

TEST(WrittenPart, HoldsEveryKindOfContent) {
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(release);
    PartMaker maker;
    const auto part = maker.Part(release);
    part->content.selectionSets = true;
    KvWPartNamedView view;
    view.camera = kPlainCamera;
    CNamedView(*part).Create(view);
    CDefaultNamedView(*part).Create(kPlainCamera);
    part->preview = {0xFF, 0xD8};
    part->fileProperties = PropertiesOfEveryKind();
    for (const int kind : {1, 2, 3}) {
      // Goes straight into the list and so passes by the checks that Publish makes.
      part->publications.push_back({.kind = kind, .featureId = 9, .name = "P" + std::to_string(kind)});
    }
    part->CreateSelectionSet("Faces");
    // The nameless set is the second one, and the members below go into it, while "Faces" stays
    // empty.
    part->CreateSelectionSet("");
    for (const int kind : {1, 2, 3, 4}) {
      part->AddSelectionSetMember(2, {.kind = kind, .featureId = 9, .firstLabel = 12, .secondLabel = 3});
    }
    ASSERT_EQ(part->WriteAndCloseDocument(), 1);
    ExpectToAgree(WrittenFile(part->path));
  }
}

// An entity whose one geometry record waits to be written.
class Waiting : public CCatV5Entity {
public:
  // Fills in by hand what an entity needs at the close. The feature number is the id plus 1000, so
  // ids 115 and 116 belong to features 1115 and 1116.
  Waiting(CCatV5Part& part, std::uint32_t id, bool shown) : CCatV5Entity(part, EntityType::kPoint) {
    geometryId_ = id;
    specId_ = id + 1000;
    shown_ = shown;
    geometry_ = std::make_unique<GeometryRecords>(part.release);
    // A record with a single byte of data, 77, which can be recognised in the geometry stream
    // later.
    geometry_->Begin(record_type::kPoint, id, {}).U8(0x77);
  }
  bool HasFeature() const override { return true; }
};

std::vector<std::uint32_t> Numbers(const std::string& stream) {
  // Reads four bytes at a time with the low byte first, so the length of the stream must be a
  // multiple of four.
  ByteCursor cursor({reinterpret_cast<const std::uint8_t*>(stream.data()), stream.size()},
                    ByteOrder::kLittle);
  std::vector<std::uint32_t> numbers;
  while (!cursor.AtEnd()) numbers.push_back(cursor.Read<std::uint32_t>().value());
  return numbers;
}

TEST(WrittenPart, HoldsEntitiesThatWaitedForTheClose) {
  PartMaker maker;
  const auto part = maker.Part(kR22);
  part->defaultPlanesOff = true;
  std::vector<std::shared_ptr<CCatV5Entity>> handles;
  for (const std::uint32_t id : {115U, 116U}) {
    handles.push_back(std::make_shared<Waiting>(*part, id, id == 115));
    part->QueueEntity(static_cast<int>(id), handles.back());
    // Ties the feature of each entity to its geometry, with the same numbers that Waiting gave
    // itself.
    part->graphicAttributes.push_back({id + 1000, id, {}});
  }
  ASSERT_EQ(part->WriteAndCloseDocument(), 1);
  // The handles live on after the close, so they must no longer lead to a document.
  for (const auto& handle : handles) EXPECT_EQ(handle->Document(), nullptr);

  const WrittenFile file(part->path);
  const auto dataOf = [&](const ContainerClass& container) {
    return file.Stream(part->identity.Of(container).DataStreamName());
  };
  const std::string geometry = dataOf(part_containers::kGeometry);
  EXPECT_THAT(BytesToHex(geometry), ::testing::HasSubstr("B20302010577B20302010577"));
  // Just 115 is listed, since 116 was made hidden.
  EXPECT_THAT(Numbers(dataOf(part_containers::kSeeBody)), ElementsAre(1, 115, 0, 0, 0, 0));
  // The part and its body, without results; the planes and both entities, which no body holds.
  constexpr std::uint32_t kNone = 0xFFFFFFFF;
  // Taken from the part itself, so the expectation follows the features and holds no fixed counts
  // of changes.
  const auto change = [&](int feature) { return part->specStreams.main.ChangeOf(feature); };
  // The last groups begin with their own counts. Seven changes belong to features 2 and 9, the
  // planes 3, 5 and 7, and the two entities, whose change is 0. The group of 5 names the planes
  // and entities, then gives five times no result.
  EXPECT_THAT(
      Numbers(dataOf(part_containers::kBRepMode)),
      ElementsAreArray({4U,    2U,        2U,        0U,        9U,        2U,        2U,    9U,    2U,
                        kNone, kNone,     2U,        kNone,     kNone,     2U,        kNone, kNone,  //
                        7U,    change(2), change(9), change(3), change(5), change(7), 0U,    0U,     //
                        5U,    3U,        5U,        7U,        1115U,     1116U,     5U,    kNone, kNone,
                        kNone, kNone,     kNone,  //
                        7U,    0U,        0U,        0U,        0U,        0U,        0U,    0U}));
}

TEST(WrittenPart, AFullDiskIsAFailure) {
  // On Linux this device can be opened but fails each write as if the disk were full. Elsewhere
  // the test is skipped.
  if (!std::filesystem::exists("/dev/full")) GTEST_SKIP();
  ScratchDirectory folder;
  // The link bears the name of the document, so the part opens its usual path and the writing ends
  // up at the device.
  std::filesystem::create_symlink("/dev/full", folder.File("a.CATPart"));
  CCatV5Part part(folder.File("a.CATPart"), "");
  part.InitializePart(KvWPartOpt(), false);
  EXPECT_EQ(part.WriteAndCloseDocument(), -5604);
  // The output must be closed after a failure too, not just after a success.
  EXPECT_FALSE(part.output.IsOpen());
}

}  // namespace
}  // namespace norvlumo::testing
