// Parts as hosts write them, in both modes: whatever they hold, the tables of the file agree with its
// streams.
#include <gtest/gtest.h>

#include <memory>
#include <set>
#include <string>

#include "norvlumo/format/by_release.h"
#include "norvlumo/norvlumo.h"
#include "tests/containers/written_file.h"
#include "tests/support/release_text.h"
#include "tests/support/running_session.h"

namespace norvlumo::testing {
namespace {

// Each kind is one bit, so kinds can be combined, and kAll is the sum of the six. A new kind needs
// the next power of two and a larger kAll.
enum Content : unsigned {
  kSelectionSet = 1,
  kNamedView = 2,
  kDefaultCamera = 4,
  kPreview = 8,
  kEntities = 16,
  kVisualisation = 32,
  kAll = 63
};

struct WholeCase {
  Release release;
  int bodyType;
  unsigned content;
};

// The module and the interface of a part have these operations in common.
void AddOptionalContainers(auto& part, unsigned content) {
  KvWPartNamedView view;
  view.camera = {
      .focus = 5, .param = 1, .type = KvW_PARALLEL, .origin = {}, .sight = {1, 0, 0}, .zenith = {0, 0, 1}};
  // A kind that was not asked for counts as 0, which passes the check below, so a negative result
  // is what fails. The five bytes of the preview leave out the final zero of the literal.
  const int results[] = {content & kSelectionSet ? part.CreateSelectionSet("Set") : 0,
                         content & kNamedView ? part.CreateNamedView(&view) : 0,
                         content & kDefaultCamera ? part.SetDefaultCameraView(&view.camera) : 0,
                         content & kPreview ? part.SetPreview("image", 5) : 0};
  for (const int result : results) EXPECT_GE(result, 0);
}

KvWBodyProp BodyOfType(int type) {
  KvWBodyProp properties;
  properties.bodyType = type;
  return properties;
}

void WriteThroughInterface(const std::string& path, const WholeCase& given) {
  // Declared first, so that the session is still running when everything below it is destroyed.
  const RunningSession session;
  KvWPartOpt options;
  options.filePath = path.c_str();
  options.release = KvWV5Rx(IndexOf(given.release));
  options.bodyProperties = new KvWBodyProp(BodyOfType(given.bodyType));
  options.visualisation = (given.content & kVisualisation) != 0;
  CKvWCATPart* part = nullptr;
  // A failure here leaves just this function. The caller wraps the call so that the test stops as
  // well.
  ASSERT_EQ(session.Module().CreateV5CATPart(&options, part), 0);
  AddOptionalContainers(*part, given.content);
  if (given.content & kEntities) {
    KvWBodyProp set = BodyOfType(0);
    const int body = part->CreateBody(&set, 0);
    CKvWEntity* point = nullptr;
    CKvWEntity* line = nullptr;
    ASSERT_GE(part->CreateKvWEntity(0, point, body), 0);
    ASSERT_GE(part->CreateKvWEntity(1, line, body), 0);
    // The casts rely on the numbers passed above: 0 makes a point and 1 makes a line.
    EXPECT_GT(static_cast<CKvWPoint3D*>(point)->CreateEntity({1, 2, 3}, nullptr), 0);
    EXPECT_GT(static_cast<CKvWLine3D*>(line)->CreateEntity({0, 0, 0}, {1, 2, 3}, nullptr), 0);
    part->RemoveEntity(point);
    part->RemoveEntity(line);
  }
  EXPECT_EQ(session.Module().CloseV5CATPart(part), 1);
}

void WriteThroughSession(const std::string& path, const WholeCase& given) {
  const RunningSession session;
  KvWBodyProp mainBody = BodyOfType(given.bodyType);
  // The body, the release and the visualisation are handed over before the file is created, since
  // creating it takes just a path and a flag.
  ASSERT_EQ(session.Module().InitializeCATPart(&mainBody, KvWV5Rx(IndexOf(given.release)),
                                               (given.content & kVisualisation) != 0),
            0);
  const int id = session.Module().CreateV5File(path.c_str(), false);
  ASSERT_GT(id, 0);
  AddOptionalContainers(session.Module(), given.content);
  if (given.content & kEntities) {
    KvWBodyProp set = BodyOfType(0);
    EXPECT_GT(session.Module().CreateCurrentBody(&set, 0), 0);
    // These entities are given neither part nor body. They land in the current body of the open
    // file, which is why that body is created just before.
    EXPECT_GT(CKvWPoint3D().CreateEntity({1, 2, 3}, nullptr), 0);
    EXPECT_GT(CKvWLine3D().CreateEntity({0, 0, 0}, {1, 2, 3}, nullptr), 0);
  }
  EXPECT_EQ(session.Module().CloseV5File(id), 1);
}

// Passes over records that tell their lengths, and gives their number. No two have the same id.
std::uint32_t SkipRecords(ByteCursor& stream, std::uint16_t type, std::set<std::uint32_t>& ids) {
  // A count comes first, then for each record two bytes of type, four of id, four of length and
  // the data itself. The caller hands in the same set of ids for each type, so an id may not
  // return under another type either.
  const std::uint32_t count = stream.Read<std::uint32_t>().value();
  for (std::uint32_t i = 0; i < count; ++i) {
    EXPECT_EQ(stream.Read<std::uint16_t>(), type);
    EXPECT_TRUE(ids.insert(stream.Read<std::uint32_t>().value()).second);
    EXPECT_TRUE(stream.Skip(stream.Read<std::uint32_t>().value()));
  }
  return count;
}

void ExpectToHold(const WrittenFile& file, unsigned content, Release release) {
  const auto count = [&](Content kind, std::uint32_t many) { return content & kind ? many : 0; };
  // With all kinds present this is 40 + 3 + 4 + 4 + 1 = 52. Preview, entities and visualisation do
  // not change the number of streams.
  ASSERT_EQ(file.streams.size(),
            40 + count(kSelectionSet, 3) + count(kNamedView, 4) + count(kDefaultCamera, 4) + 1);

  const std::string_view geometry = file.DataOf("CGMGeom");
  // The length stands after the first byte and counts what follows it: one byte and the four of
  // the length itself are left out, hence the 5.
  EXPECT_EQ(CursorOn(geometry.substr(1)).Read<std::uint32_t>(), geometry.size() - 5);

  ByteCursor attributes = CursorOn(file.DataOf("CATMFBRP"));
  attributes.Skip(release < kR29 ? 7 : 11);
  std::set<std::uint32_t> ids;
  EXPECT_EQ(SkipRecords(attributes, 2, ids), 3 + count(kEntities, 2));
  EXPECT_GE(SkipRecords(attributes, 3, ids), 15 + count(kEntities, 2));
  constexpr ByRelease<std::size_t> kGraphSize{{kR10, 10}, {kR18, 39},  {kR21, 43}, {kR23, 47},
                                              {kR24, 76}, {kR26, 134}, {kR29, 138}};
  // What is left depends on the release and not on the content, so entities must have added all
  // their bytes in the two runs of records above.
  EXPECT_EQ(attributes.Remaining(), kGraphSize[release]);
  EXPECT_EQ(attributes.Read<std::uint32_t>(), 0U);
  const std::uint32_t keys = SkipRecords(attributes, 5, ids);
  EXPECT_EQ(attributes.Read<std::uint16_t>(), keys);
  // The set is sorted, so the table must list the lowest ids of all the records read so far, in
  // rising order and as many as there are records of type 5.
  for (auto key = ids.begin(); key != std::next(ids.begin(), keys); ++key) {
    EXPECT_EQ(attributes.Read<std::uint32_t>(), *key);
  }

  // A position among the streams of the file. The stream is there in each case and is merely empty
  // when no tessellation was asked for or the release is older than kR19.
  constexpr std::size_t kVisualisationData = 34;
  const std::string& tessellation = file.streams[kVisualisationData].bytes;
  if ((content & kVisualisation) != 0 && release >= kR19) {
    EXPECT_TRUE(tessellation.starts_with("V5_CFV2"));
  } else {
    EXPECT_EQ(tessellation, "");
  }
  if (content & kPreview) {
    // Four zero bytes stand before the image.
    EXPECT_EQ(file.Stream("\005CATPreview"), std::string(4, '\0') + "image");
  }
}

class WholeFile : public ::testing::TestWithParam<Release> {};

TEST_P(WholeFile, AgreesWithItself) {
  const Release release = GetParam();
  const ScratchDirectory folder;
  const std::string path = folder.File("part.CATPart");
  // Both functions share one signature, so the same contents go through either way of writing.
  // That makes 2 * 4 * 8 = 64 files for a release, or 32 before kR14.
  for (const auto write : {WriteThroughInterface, WriteThroughSession}) {
    for (int bodyType = 0; bodyType < 4; ++bodyType) {
      if (release < kR14 && bodyType % 2 == 1) continue;  // hybrid design came later
      // Content{} is the case with nothing extra. A plain 0 would have another type than the rest,
      // and the list could not be deduced.
      for (const unsigned content : {Content{}, kSelectionSet, kNamedView, kDefaultCamera, kPreview,
                                     kEntities, kVisualisation, kAll}) {
        SCOPED_TRACE(::testing::Message() << "body type " << bodyType << ", content " << content);
        ASSERT_NO_FATAL_FAILURE(write(path, {release, bodyType, content}));
        // The writer has returned by now and its session has ended, so what is read here is the
        // finished file.
        const WrittenFile file(path);
        ExpectToAgree(file);
        ExpectToHold(file, content, GetParam());
      }
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Release, WholeFile, ::testing::ValuesIn(kWrittenReleases));

}  // namespace
}  // namespace norvlumo::testing
