#include <gtest/gtest.h>

#include "norvlumo/api/values/owning_value.h"
#include "tests/containers/written_file.h"
#include "tests/part/part_fixture.h"

namespace norvlumo::testing {
namespace {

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
  for (int release = 0; release < kReleaseCount; ++release) {
    SCOPED_TRACE(release);
    PartMaker maker;
    const auto part = maker.Part(release);
    part->content.selectionSets = part->content.partNamedViews = part->content.defaultCamera = true;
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
    ExpectNumbersToAgree(WrittenFile(part->path));
  }
}

}  // namespace
}  // namespace norvlumo::testing
