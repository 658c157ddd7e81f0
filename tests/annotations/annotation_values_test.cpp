// What the calls refuse, and what becomes of values out of range.
#include <functional>

#include "tests/annotations/annotated_file.h"
#include "tests/support/shape_host.h"

namespace norvlumo::testing {
namespace {

class AnnotationValues : public AnnotatedPartTest {
protected:
  template <typename Kind, typename Change>
  static Kind With(Kind annotation, Change change) {
    change(annotation);
    return annotation;
  }
};

TEST_F(AnnotationValues, Refusals) {
  Begin(kR30);
  const auto badColor = [](auto& annotation) { annotation.textProperties.textColor.g = -1; };
  const auto leaders = [](std::vector<KvWLeader> given) {
    return [given](auto& annotation) { SetLeaders(annotation.viewSet, given); };
  };
  KvWLeader withoutPoints, withoutGaps = MakeLeader(1), withoutChildren = MakeLeader(1),
                           parent = MakeLeader(1);
  withoutPoints.pointCount = withoutGaps.gapCount = withoutChildren.childCount = 2;
  SetLeaders(parent.children, parent.childCount, {withoutPoints});

  EXPECT_EQ(Set(KvWDrwText()), -5078);
  EXPECT_EQ(Set(With(KvWDrwText(), [](auto& text) { text.textCount = 2; })), -5078);
  EXPECT_EQ(Set(With(MakeText(), badColor)), -5080);
  EXPECT_EQ(Set(With(MakeRoughness(), badColor)), -5080);
  EXPECT_EQ(Set(With(KvWDrwDatumElement(), badColor)), -5098);
  EXPECT_EQ(Set(With(MakeFlagNote(), [](auto& note) { note.viewSet.leaders.count = 1; })), -5087);
  for (const KvWLeader& leader : {withoutPoints, withoutGaps, withoutChildren, parent}) {
    EXPECT_EQ(Set(With(MakeNoa(), leaders({leader}))), -5087);
  }
  EXPECT_EQ(Set(With(MakeDatum(), leaders(std::vector(33, MakeLeader(1))))), -5087);
  EXPECT_EQ(Set(With(MakeDatum(), leaders({MakeLeader(16)}))), -5087);
  EXPECT_EQ(Set(With(MakeTarget(), leaders(LeaderTree()))), -5087);
  EXPECT_EQ(Set(MakeSemanticTarget(1)), -1);
  EXPECT_EQ(Set(With(MakeText(), [](auto& text) { text.viewSet.annotPos[0] = 1e16; })), -1);
  EXPECT_EQ(Set(KvWDrwGeometricalTolerance()), -5093);
  EXPECT_EQ(Set(With(MakeTolerance(), [](auto& given) { given.rows[0].toleranceType = 0; })), -5091);
  EXPECT_EQ(Set(With(MakeTolerance(), [](auto& given) { given.rowCount = 0; })), -5093);
  EXPECT_EQ(Set(With(MakeFlagNote(),
                     [](auto& note) {
                       note.links[note.linkCount++] = CopyText(std::string(70'000, 'x').c_str());
                     })),
            -5603);

  EXPECT_EQ(Set(With(MakeDatum("A"), leaders(std::vector(32, MakeLeader(15))))), 0);
  EXPECT_EQ(Set(MakeDatum("A")), -5099);
  EXPECT_EQ(Set(MakeDatum("a")), 0);
  EXPECT_EQ(Module().GetDatumElementID("a"), 2);
  EXPECT_EQ(Close()->Records("View").size(), 2U);
}

// It is written with its body, which would be lost.
TEST_F(AnnotationValues, AFaceRefusesALongAddressAtOnce) {
  Begin(kR30);
  const auto annotate = [](CKvWFace& face, int position) {
    if (position != 0) return;
    KvWDrwFlagNote note = MakeFlagNote();
    note.links[note.linkCount++] = CopyText(std::string(70'000, 'x').c_str());
    EXPECT_LT(Set(face, note), 0);
    EXPECT_EQ(Set(face, MakeText()), 1);
  };
  const ShapeHost host;
  EXPECT_GT(host.Solid(host.Shell(host.Faces(Box(), {.onFace = annotate}))), 0);
  EXPECT_EQ(Close()->Records("View").size(), 1U);
}

TEST_F(AnnotationValues, WhatHostsSeeChanged) {
  Begin(kR30);
  CKvWPoint3D point;
  point.CreateEntity({}, nullptr);
  KvWDrwText text = MakeText("a\tb\nc");
  KvWDrwFlagNote note = MakeFlagNote("a\nb");
  note.hiddenText = CopyText("a\tb\nc");
  text.textProperties.fontSize = note.textProperties.fontSize = 0.0;

  EXPECT_EQ(Module().SetAnnotation(&text), 0);
  EXPECT_STREQ(text.texts[0].text, "a\tb\nc");
  EXPECT_EQ(text.textProperties.fontSize, 0.2);
  EXPECT_EQ(Module().SetAnnotation(&note), 0);
  EXPECT_STREQ(note.nameTexts[0].text, "a b");
  EXPECT_STREQ(note.hiddenText, "a b\nc");
  EXPECT_EQ(note.textProperties.fontSize, 0.0);

  EXPECT_EQ(point.SetAnnotation(&text), 3);
  EXPECT_STREQ(text.texts[0].text, "a b\nc");
  EXPECT_EQ(point.SetAnnotation(&note), 4);
  EXPECT_EQ(note.textProperties.fontSize, 0.2);

  const auto file = Close();
  const Objects texts = file->Records("DrwText");
  EXPECT_EQ(TextsOf(texts.at(0), "RTFString"), TextsOf(texts.at(2), "RTFString"));
  EXPECT_EQ(TextsOf(texts.at(1), "RTFString"), TextsOf(texts.at(3), "RTFString"));
}

TEST_F(AnnotationValues, OutOfRange) {
  Begin(kR30);
  const auto noAnchor = [](auto& annotation) { annotation.viewSet.anchorPos = 9; };
  KvWDrwRoughness roughness = With(MakeRoughness(), noAnchor);
  roughness.roughnessContact = 2;
  roughness.roughnessType = roughness.surfaceLay = 0;
  Set(roughness);
  Set(With(MakeDatum(), noAnchor));
  KvWDrwText text = With(MakeText(), noAnchor);
  text.textProperties.frameType = 13;
  SetLeaders(text.viewSet, {KvWLeader()});
  CKvWPoint3D point;
  point.CreateEntity({}, nullptr);
  Set(point, text);

  const auto file = Close();
  Object symbol = file->Records("DftRough").at(0);
  EXPECT_EQ(IntOf(symbol, "GlobalParameter"), 68);
  EXPECT_EQ(IntOf(symbol, "AnchorPosition"), 36);
  EXPECT_TRUE(TextsOf(symbol, "Texts").at(0).ends_with(" }}"));
  EXPECT_TRUE(TextsOf(symbol, "Texts").at(7).ends_with(" Ra 3.2}}"));
  EXPECT_EQ(IntOf(file->Records("DrwDatumFeature").at(0), "HorzAnchor"), 1);
  Object record = file->Records("DrwText").at(0);
  EXPECT_EQ(IntOf(record, "AnchorPos"), 1);
  EXPECT_EQ(IntOf(Linked(record, "GlobalTextFrame").at(0), "DescriptNo"), 11);
  EXPECT_EQ(RealsOf(Linked(Linked(record, "LeaderList").at(0), "PointAssoc").at(0), "XViewCoord"),
            std::vector{-2.0});
}

}  // namespace
}  // namespace norvlumo::testing
