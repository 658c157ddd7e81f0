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
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;

KvWFileProperties PropertiesOfEveryKind() {
  KvWFileProperties properties;
  properties.partNumber = CopyText("Bracket");
  properties.revision = CopyText("B");
  properties.source = KvW_BOUGHT;
  properties.addedPropertyCount = 6;
  properties.addedProperties = new KvWAddedProperty[6];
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
    CNamedView(*part).Create(KvWPartNamedView());
    CDefaultNamedView(*part).Create(KvWCamera());
    part->preview = {0xFF, 0xD8};
    part->fileProperties = PropertiesOfEveryKind();
    for (const int kind : {1, 2, 3}) {
      part->publications.push_back({.kind = kind, .featureId = 9, .name = "P" + std::to_string(kind)});
    }
    part->CreateSelectionSet("Faces");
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
  Waiting(CCatV5Part& part, std::uint32_t id, bool shown) : CCatV5Entity(part, EntityType::kPoint) {
    geometryId_ = id;
    specId_ = id + 1000;
    shown_ = shown;
    geometry_ = std::make_unique<GeometryRecords>(part.release);
    geometry_->Begin({10, 2, true}, id, {}).U8(0x77);
  }
  std::string GetGeometryIdText() const override { return IdText(geometryId_); }
  bool HasFeature() const override { return true; }

private:
  static std::string IdText(std::uint32_t id) {
    std::string text;
    AppendHexNumber(text, id);
    return text;
  }
};

std::vector<std::uint32_t> Numbers(const std::string& stream) {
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
  }
  ASSERT_EQ(part->WriteAndCloseDocument(), 1);
  for (const auto& handle : handles) EXPECT_EQ(handle->Document(), nullptr);

  const WrittenFile file(part->path);
  const std::string geometry = file.Stream("Cont_f04075b5_52c_4163d933_286");
  EXPECT_THAT(BytesToHex(geometry),
              ::testing::HasSubstr("A9030201000000100100000077A9030201000000100100000077"));
  EXPECT_THAT(Numbers(file.Stream("Cont_f04075b5_52c_4163d934_28a")), ElementsAre(0, 0, 1, 115, 0, 0));
  EXPECT_THAT(
      Numbers(file.Stream("Cont_f04075b5_52c_4163d934_28c")),
      ElementsAre(2, 0, 2, 1, 15, 1, 0xFFFFFFFF, 1, 0xFFFFFFFF, 1, 2, 1, 10809, 2, 1115, 1116, 2, 15, 15));
}

TEST(WrittenPart, AFullDiskIsAFailure) {
  if (!std::filesystem::exists("/dev/full")) GTEST_SKIP();
  ScratchDirectory folder;
  std::filesystem::create_symlink("/dev/full", folder.File("a.CATPart"));
  CCatV5Part part(folder.File("a.CATPart"), "");
  part.InitializePart(KvWPartOpt(), false);
  EXPECT_EQ(part.WriteAndCloseDocument(), -5604);
  EXPECT_FALSE(part.output.IsOpen());
}

}  // namespace
}  // namespace norvlumo::testing
