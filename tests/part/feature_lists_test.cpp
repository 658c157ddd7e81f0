/*
 * Checks the _FtrList attributes that a part's root, bodies, geometry and curves get: which
 * members they hold, in what order, and how an empty one is marked. The tests build a part with
 * PartMaker and add bodies, geometry and parameters to it. The lists are completed afterwards, by
 * a direct call or within ParsedStream::Features, so everything must be added before that. Members
 * are object numbers, which count the records of the main stream from 1.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/entities/curves/line.h"
#include "norvlumo/entities/curves/point.h"
#include "tests/part/parsed_stream.h"
#include "tests/part/part_fixture.h"
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;

// Type 5 is a length. No value is set, as these tests look only at who lists the parameter.
KvWParameter Length(const char* name) {
  KvWParameter length;
  length.name = CopyText(name);
  length.type = 5;
  return length;
}

TEST(FeatureLists, ParametersStandInFrontOfABodysFeatures) {
  PartMaker maker;
  const auto part =
      maker.Part(kR16, BodyKind::kOrderedGeometricalSet);  // inside the first body, as object 15
  ASSERT_EQ(part->AddBodyParameters(Length("a"), 1), 0);
  ASSERT_EQ(part->AddBodyParameters(Length("b"), 1), 0);
  part->CompleteSpecRecords();
  const SpecLinkRecord& list = *Feature(*part, part->GetBodyFeatureId(1)).data.FindLink("_FtrList");
  // The parameters are appended after feature 15 and so get the higher numbers 16 and 17, yet they
  // stand in front of it in the list.
  EXPECT_THAT(list.members, ElementsAre(16, 17, 15));
}

TEST(FeatureLists, OnlyAnEmptyListCountsAsNeverSet) {
  PartMaker maker;
  const auto part = maker.Part(kR16);
  // The declarators are initialized from left to right, so that described is the last body and
  // GetBodyCount() below names it.
  const int empty = part->CreateGeometricalSet({}, 0, 0, false),
            described = part->CreateGeometricalSet({}, 0, 0, false);
  ASSERT_EQ(part->AddBodyParameters(Length("a"), part->GetBodyCount()), 0);
  part->CompleteSpecRecords();
  const auto formOf = [&](int body) {
    return Feature(*part, body).object.FindAttribute("_FtrList")->head.form;
  };
  EXPECT_EQ(formOf(empty), kList | kSource | kComponent | kUnset);
  EXPECT_EQ(formOf(described), kList | kSource | kComponent);
}

TEST(FeatureLists, EveryKindOfOwnerReadsBackWithItsMembers) {
  PartMaker maker;
  for (const Release release : kWrittenReleases) {
    for (const BodyKind first : {BodyKind::kPartBody, BodyKind::kHybridBody}) {
      SCOPED_TRACE(release);
      const auto part = maker.Part(release, first);
      // The argument is evaluated before the body runs, so the size read here already counts the
      // new parameter. It is the parameter's object number as long as that is the last record
      // appended.
      const auto add = [&](int result) {
        EXPECT_EQ(result, 0);
        return static_cast<int>(part->specStreams.main.entries.size());
      };
      const int outer = part->CreateGeometricalSet({}, 0, 0, true);  // body 2
      const int hybrid = part->CreateHybridBody({}, outer, 2);
      const int solid = part->CreateMechanicalBody(0, {});
      const auto point = std::make_shared<CPoint3D>(*part, 2);
      const auto line = std::make_shared<CLine3D>(*part, 2);
      ASSERT_GT(point->Create({1, 2, 3}, "P"), 0);
      ASSERT_GT(line->Create({0, 0, 0}, {1, 0, 0}, nullptr), 0);
      const int pointFeature = static_cast<int>(point->SpecId()),
                lineFeature = static_cast<int>(line->SpecId());
      const int ofPoint = add(point->SetParameter(Length("a")));
      const int ofLine = add(line->SetParameter(Length("a")));
      const int ofOuter = add(part->AddBodyParameters(Length("a"), 2));
      const int ofHybrid = add(part->AddBodyParameters(Length("a"), 3));
      const int secondOfLine = add(line->SetParameter(Length("b")));

      const auto features = ParsedStream::Features(*part);
      EXPECT_THAT(features.Members(2, "_FtrList"), ElementsAre(3, 5, 7, 9, 11, outer, solid));
      // ofOuter was appended after the hybrid body, the point and the line, and still comes first.
      EXPECT_THAT(features.Members(outer, "_FtrList"),
                  ElementsAre(ofOuter, hybrid, pointFeature, lineFeature));
      EXPECT_THAT(features.Members(hybrid, "_FtrList"), ElementsAre(ofHybrid));
      EXPECT_THAT(features.Members(solid, "_FtrList"), ElementsAre());
      EXPECT_THAT(features.Members(pointFeature, "_FtrList"), ElementsAre(ofPoint));
      EXPECT_THAT(features.Members(lineFeature, "_FtrList"), ElementsAre(ofLine, secondOfLine));
      EXPECT_EQ(features.Father(outer), 2);
      EXPECT_EQ(features.Father(hybrid), outer);
      EXPECT_STREQ(CKvSpecObject::GetLateTypeName(features[hybrid]), "HybridBody");
      EXPECT_STREQ(CKvSpecObject::GetLateTypeName(features[solid]), "MechanicalTool");
    }
  }
}

TEST(FeatureLists, CurvesNameTheirMaterials) {
  PartMaker maker;
  const auto part = maker.Part(kR16);
  SpecEntry curve;
  curve.object.AddAttribute("MaterialLiteral", {});
  curve.data.Link("MaterialLiteral", 15);
  // Taken before Append, since the next free number moves on with it.
  const auto number = int(part->specStreams.main.NextObjectNumber());
  part->specStreams.main.Append(std::move(curve));
  // Two pairs with the same curve have to end up in one list, in the order of the pairs.
  part->entityLiterals = {{number, 15}, {number, 16}};
  part->CompleteCurveMaterialLists();

  const SpecEntry& written = Feature(*part, number);
  // The list is added behind what the curve already has, and the curve's own link to 15 stays as
  // it was.
  EXPECT_EQ(written.object.attributes.back().name, "_FtrList");
  EXPECT_THAT(written.data.links.back().members, ElementsAre(15, 16));
  EXPECT_EQ(written.data.links.front().object, 15);
  EXPECT_TRUE(part->entityLiterals.empty());
}

}  // namespace
}  // namespace norvlumo::testing
