// What the calls refuse, and what becomes of values out of range.
#include <cmath>
#include <functional>

#include "norvlumo/session/vectors.h"
#include "tests/annotations/annotated_file.h"
#include "tests/support/shape_host.h"

namespace norvlumo::testing {
namespace {

class AnnotationValues : public AnnotatedPartTest {
protected:
  // The change works on the copy that is returned. It must take its argument by reference, or its
  // effect would be lost.
  template <typename Kind, typename Change>
  static Kind With(Kind annotation, Change change) {
    change(annotation);
    return annotation;
  }
};

// Each refusal has its code, and a refused call leaves nothing in the file: at the end there are
// two views, for the two datums that were taken.
TEST_F(AnnotationValues, Refusals) {
  Begin(kR30);
  const auto badColor = [](auto& annotation) { annotation.textProperties.textColor.g = -1; };
  const auto leaders = [](std::vector<KvWLeader> given) {
    // The leaders are captured by value, because the returned function outlives the parameter.
    return [given](auto& annotation) { SetLeaders(annotation.viewSet, given); };
  };
  KvWLeader withoutPoints, withoutGaps = MakeLeader(1), withoutChildren = MakeLeader(1),
                           parent = MakeLeader(1);
  // Each leader now claims two entries of an array that is not set here.
  withoutPoints.pointCount = withoutGaps.gapCount = withoutChildren.childCount = 2;
  // The parent's own counts are left as they were made and only its child is wrong, so the check
  // has to go down into the children.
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
  // Just past what is taken further down: there 32 leaders pass, each from MakeLeader(15), while
  // here 33 leaders or a single MakeLeader(16) are refused.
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
  // The label is taken by the datum before. Labels differ by case, so the small letter is still
  // free, and its datum is element 2 because the refused one got no number.
  EXPECT_EQ(Set(MakeDatum("A")), -5099);
  EXPECT_EQ(Set(MakeDatum("a")), 0);
  EXPECT_EQ(Module().GetDatumElementID("a"), 2);
  EXPECT_EQ(Close()->Records("View").size(), 2U);
}

// V5's own axes have no rounding. Hosts have some.
TEST_F(AnnotationValues, AViewHasTwoAxes) {
  // Lengths may be off by 0.001 but not by 0.002. The last pair taken has a dot product of about
  // -0.0015, while 0.0021 is refused.
  Begin(kR30);
  CKvWPoint3D point;
  point.CreateEntity({}, nullptr);
  const std::pair<KvWVector, KvWVector> refused[] = {{{}, {}},
                                                     {{1, 0, 0}, {}},
                                                     {{1, 0, 0}, {1, 0, 0}},
                                                     {{1, 0, 0}, {0.0021, 1, 0}},
                                                     {{1.002, 0, 0}, {0, 1, 0}},
                                                     {{1, 0, 0}, {0, 0.998, 0}},
                                                     {{std::nan(""), 0, 0}, {0, 1, 0}}},
                                        taken[] = {{{0.999, 0, 0}, {0, 1.001, 0}},
                                                   {{0.707, 0.707, 0}, {0, 0, 1}},
                                                   {{-0.766, -0.487, 0.419}, {-0.417, 0.874, 0.25}}};
  // Sets the same axes through nine calls, eight annotations and a capture, and returns their
  // results in that order.
  const auto setAll = [&](const std::pair<KvWVector, KvWVector>& axes) {
    const auto inView = [&](auto annotation) {
      annotation.viewSet.viewPlane = {{1, 2, 3}, axes.first, axes.second};
      return annotation;
    };
    const KvWCapture capture = inView(KvWCapture());
    // A datum's label must be new, so it is made from the first axis, whose x differs between the
    // pairs that are taken.
    return std::vector{Set(inView(MakeText())),         Set(inView(MakeFlagNote())),
                       Set(inView(MakeNoa())),          Set(inView(MakeTolerance())),
                       Set(inView(MakeRoughness())),    Set(inView(MakeDatum(std::to_string(axes.first.x)))),
                       Set(inView(MakeTarget())),       Set(point, inView(MakeText())),
                       Module().CreateCapture(&capture)};
  };
  // The pointer difference is the index of the pair, to tell which one failed.
  for (const auto& axes : refused) EXPECT_EQ(setAll(axes), std::vector(9, -1)) << &axes - refused;
  for (const auto& axes : taken) {
    const std::vector<int> results = setAll(axes);
    // Accepted calls return 0 or a positive number depending on the host, so the smallest result
    // speaks for all nine.
    EXPECT_GE(*std::ranges::min_element(results), 0) << &axes - taken;
  }

  const auto file = Close();
  const Objects supports = file->Records("SketchSupport");
  // Three pairs taken by nine calls each. The refused ones have left no support.
  ASSERT_EQ(supports.size(), 27U);
  // The axes given were up to 0.001 off, yet those written must be of unit length and
  // perpendicular to within 1e-15, so they have to be corrected on the way to the file.
  const auto expectExact = [](const KvWVector& u, const KvWVector& v) {
    EXPECT_NEAR(LengthOf(u), 1, 1e-15);
    EXPECT_NEAR(LengthOf(v), 1, 1e-15);
    EXPECT_NEAR(Dot(u, v), 0, 1e-15);
  };
  for (Object support : supports) {
    const std::vector<double> plane = RealsOf(support, "DataBloc");
    expectExact({plane[0], plane[1], plane[2]}, {plane[3], plane[4], plane[5]});
  }
  for (Object surface : file->Features("CATMmrTTRS")) {
    const CKvSpecDataBlock* axes = CKvSpecObject::FindDataBlock(surface, "LocalAxis");
    const auto axis = [&](int at) {
      return KvWVector{CKvSpecDataBlock::GetDouble(axes, at), CKvSpecDataBlock::GetDouble(axes, at + 1),
                       CKvSpecDataBlock::GetDouble(axes, at + 2)};
    };
    // Three numbers come before the axes, so the first axis starts at 3 and the second at 6.
    expectExact(axis(3), axis(6));
  }
}

// It is written with its body, which would be lost.
TEST_F(AnnotationValues, AFaceRefusesALongAddressAtOnce) {
  Begin(kR30);
  const auto annotate = [](CKvWFace& face, int position) {
    // Only the first face gets annotations.
    if (position != 0) return;
    KvWDrwFlagNote note = MakeFlagNote();
    note.links[note.linkCount++] = CopyText(std::string(70'000, 'x').c_str());
    EXPECT_LT(Set(face, note), 0);
    // The result 1 shows that the refused note was not counted.
    EXPECT_EQ(Set(face, MakeText()), 1);
  };
  const ShapeHost host;
  EXPECT_GT(host.Solid(host.Shell(host.Faces(Box(), {.onFace = annotate}))), 0);
  EXPECT_EQ(Close()->Records("View").size(), 1U);
}

// The calls write into the host's own structures, and the module changes other fields than a point
// does. These calls bypass the Set helpers, which would hide that.
TEST_F(AnnotationValues, WhatHostsSeeChanged) {
  Begin(kR30);
  CKvWPoint3D point;
  point.CreateEntity({}, nullptr);
  KvWDrwText text = MakeText("a\tb\nc");
  KvWDrwFlagNote note = MakeFlagNote("a\nb");
  note.hiddenText = CopyText("a\tb\nc");
  text.textProperties.fontSize = note.textProperties.fontSize = 0.0;

  EXPECT_EQ(Module().SetAnnotation(&text), 0);
  // The module corrects the size of a text but leaves its tab. With a flag note it is the other
  // way round: the texts are changed and the size stays 0.
  EXPECT_STREQ(text.texts[0].text, "a\tb\nc");
  EXPECT_EQ(text.textProperties.fontSize, 0.2);
  EXPECT_EQ(Module().SetAnnotation(&note), 0);
  EXPECT_STREQ(note.nameTexts[0].text, "a b");
  // A hidden text keeps its line break and loses only the tab, while the name has its line break
  // replaced by a space.
  EXPECT_STREQ(note.hiddenText, "a b\nc");
  EXPECT_EQ(note.textProperties.fontSize, 0.0);

  // A point changes both the texts and the size, for either kind of annotation.
  EXPECT_EQ(point.SetAnnotation(&text), 3);
  EXPECT_STREQ(text.texts[0].text, "a b\nc");
  EXPECT_EQ(point.SetAnnotation(&note), 4);
  EXPECT_EQ(note.textProperties.fontSize, 0.2);

  const auto file = Close();
  // Flag notes are DrwText records too, so the four calls give four records in their order: text,
  // note, text, note. What is written is the same through either host, whatever was changed in the
  // structures.
  const Objects texts = file->Records("DrwText");
  EXPECT_EQ(TextsOf(texts.at(0), "RTFString"), TextsOf(texts.at(2), "RTFString"));
  EXPECT_EQ(TextsOf(texts.at(1), "RTFString"), TextsOf(texts.at(3), "RTFString"));
}

TEST_F(AnnotationValues, OutOfRange) {
  Begin(kR30);
  // Results of these calls are not looked at; the test is about what the records hold in place of
  // such values.
  const auto noAnchor = [](auto& annotation) { annotation.viewSet.anchorPos = 9; };
  KvWDrwRoughness roughness = With(MakeRoughness(), noAnchor);
  roughness.roughnessContact = 2;
  roughness.roughnessType = roughness.surfaceLay = 0;
  Set(roughness);
  Set(With(MakeDatum(), noAnchor));
  KvWDrwText text = With(MakeText(), noAnchor);
  text.textProperties.frameType = 13;
  // A leader with nothing filled in. It still gets a position in the file, with the single x of
  // -2.
  SetLeaders(text.viewSet, {KvWLeader()});
  CKvWPoint3D point;
  point.CreateEntity({}, nullptr);
  Set(point, text);

  const auto file = Close();
  Object symbol = file->Records("DftRough").at(0);
  EXPECT_EQ(IntOf(symbol, "GlobalParameter"), 68);
  EXPECT_EQ(IntOf(symbol, "AnchorPosition"), 36);
  // With roughnessType and surfaceLay at 0 the first text is an empty group, yet the value of the
  // roughness is still written at place 7.
  EXPECT_TRUE(TextsOf(symbol, "Texts").at(0).ends_with(" }}"));
  EXPECT_TRUE(TextsOf(symbol, "Texts").at(7).ends_with(" Ra 3.2}}"));
  EXPECT_EQ(IntOf(file->Records("DrwDatumFeature").at(0), "HorzAnchor"), 1);
  Object record = file->Records("DrwText").at(0);
  EXPECT_EQ(IntOf(record, "AnchorPos"), 1);
  // The frame type 13 that was given is written as 11.
  EXPECT_EQ(IntOf(Linked(record, "GlobalTextFrame").at(0), "DescriptNo"), 11);
  EXPECT_EQ(RealsOf(Linked(Linked(record, "LeaderList").at(0), "PointAssoc").at(0), "XViewCoord"),
            std::vector{-2.0});
}

}  // namespace
}  // namespace norvlumo::testing
