#include <gtest/gtest.h>

#include <algorithm>

#include "tests/part/part_fixture.h"

namespace norvlumo::testing {
namespace {

const SpecAttributeRecord& List(const std::vector<SpecAttributeRecord>& attributes) {
  return *std::ranges::find(attributes, "_FtrList", &SpecAttributeRecord::name);
}

KvWParameter Length(const char* name) {
  KvWParameter length;
  length.name = CopyText(name);
  length.type = 5;
  return length;
}

TEST(FeatureLists, ParametersStandInFrontOfABodysFeatures) {
  PartMaker maker;
  const auto part = maker.Part(6, BodyKind::kOrderedGeometricalSet);  // inside the first body, as object 15
  ASSERT_EQ(part->AddBodyParameters(Length("a"), 1), 0);
  ASSERT_EQ(part->AddBodyParameters(Length("b"), 1), 0);
  part->CompleteSpecRecords();
  const SpecAttributeRecord& list = List(Feature(*part, part->GetBodyFeatureId(1)).data.attributes);
  EXPECT_EQ(list.typeCode, "8481");
  EXPECT_EQ(list.value.substr(0, 6), "919290");
}

TEST(FeatureLists, CurvesNameTheirMaterials) {
  for (const auto& [release, list] : {std::pair{6, "83819091"}, {8, "838190819181"}}) {
    PartMaker maker;
    const auto part = maker.Part(release);
    SpecEntry curve;
    curve.object.AddAttribute("MaterialLiteral", "");
    curve.data.AddAttribute("MaterialLiteral", "", "FE");
    const auto number = int(part->specStreams.main.NextObjectNumber());
    part->specStreams.main.Append(std::move(curve));
    part->entityLiterals = {{number, 15}, {number, 16}};
    part->CompleteCurveMaterialLists();

    const SpecEntry& written = Feature(*part, number);
    EXPECT_EQ(written.object.attributes.front().name, "_FtrList");
    EXPECT_EQ(written.data.attributes.front().typeCode, list);
    EXPECT_EQ(written.data.attributes.back().value, "FE");
    EXPECT_TRUE(part->entityLiterals.empty());
  }
}

}  // namespace
}  // namespace norvlumo::testing
