// Annotated parts, written and read again. Closing checks types, owners and links of all records.
#include "tests/annotations/annotated_file.h"
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

using Reals = std::vector<double>;
using Texts = std::vector<std::string>;

// Every test starts with an open part that already holds one point, so annotations can be set on
// the part or on that point.
class PartAnnotations : public AnnotatedPartTest, public ::testing::WithParamInterface<Release> {
protected:
  void SetUp() override {
    Begin(GetParam());
    // A fatal failure in SetUp keeps the test body from running without its point.
    ASSERT_GT(point_.CreateEntity({1, 2, 3}, "Corner"), 0);
  }

  // On the part, and with leaders on the point.
  template <typename Annotation>
  void SetTwice(Annotation free, Annotation onPoint, std::vector<KvWLeader> leaders) {
    // On the part Set returns 0, on geometry the running number. The free annotation takes a
    // number too, which is why the count moves by two: the seven pairs end at 14.
    EXPECT_EQ(Set(free), 0);
    SetLeaders(onPoint.viewSet, std::move(leaders));
    onPoint.viewSet.isParallelToScreen = true;
    onPoint.textProperties.frameType = 3;
    onPoint.textProperties.fontName = CopyText("Arial (TrueType)");
    count_ += 2;
    EXPECT_EQ(Set(point_, onPoint), count_);
  }

  CKvWPoint3D point_;
  int count_ = 0;
};

TEST_P(PartAnnotations, EveryKindFreeAndOnAPoint) {
  std::vector flat{MakeLeader(2), MakeLeader(3)};
  flat[1].xValues[0] = 9;
  SetTwice(MakeText(), MakeText("Second"), LeaderTree());
  SetTwice(MakeFlagNote(), MakeFlagNote(), LeaderTree());
  SetTwice(MakeNoa(), MakeNoa("Other"), LeaderTree());
  SetTwice(MakeTolerance(), MakeTolerance(), LeaderTree());
  SetTwice(MakeRoughness(), MakeRoughness(), {});
  // The datum must be set before the target of the next line, which looks up its number by the
  // label B.
  SetTwice(MakeDatum("A"), MakeDatum("B"), flat);
  SetTwice(MakeTarget(), MakeSemanticTarget(Module().GetDatumElementID("B")), flat);
  // An unknown datum is no error. The target is filed and numbered, but written as a
  // "NonSemanticTarget"; so is the next one, whose datum A stands free on the part.
  EXPECT_EQ(Set(point_, MakeSemanticTarget(77)), 15);
  EXPECT_EQ(Set(point_, MakeSemanticTarget(Module().GetDatumElementID("A"))), 16) << "A has no geometry";

  KvWCapture capture;
  capture.viewSet.isLeader = true;
  capture.textProperties.frameType = 2;
  EXPECT_EQ(Module().CreateCapture(&capture), 1);
  capture.threeDState = capture.activeViewState = true;
  capture.viewSet.viewPlane = kAnnotationPlane;
  capture.layer = 300;
  EXPECT_EQ(Module().CreateCapture(&capture), 2);
  // 2 is given twice and 17 is beyond the 16 annotations. The call reports -1 but keeps what it
  // knows: the capture must hold annotations 2 and 12, once each.
  const int shown[] = {2, 12, 2, 17};
  EXPECT_EQ(Module().UpdateCaptureWithAnnotations(2, 4, shown), -1) << "17 is unknown";
  EXPECT_EQ(Module().UpdateCaptureWithBodies(2, 1, shown), GetParam() >= kR16 ? 0 : -8113);

  const auto file = Close();
  ExpectNumbersToAgree(WrittenFile(path_));
  const Objects annotations = file->Listed(file->Features("CATTPSSet").at(0), "SetBloc");
  ASSERT_EQ(annotations.size(), 16U);
  Texts classes;
  for (Object annotation : annotations) classes.push_back(ClassOf(annotation).substr(6));
  EXPECT_EQ(classes, (Texts{"Text", "Text", "FlagNote", "FlagNote", "Noa", "Noa", "NonSemanticGDT",
                            "NonSemanticGDT", "Roughness", "Roughness", "NonSemanticDatum", "Datum",
                            "NonSemanticTarget", "Target", "NonSemanticTarget", "NonSemanticTarget"}));
  // The seven annotations of the pairs on the point and the two extra targets, each with a surface
  // of its own. Free ones have none.
  EXPECT_EQ(file->Features("CATMmrTTRS").size(), 9U);
  for (Object component : file->Features("CATMmrRGE")) {
    EXPECT_EQ(NameOf(file->Listed(component, "ReferencedGeom").at(0)), "GSMPoint");
  }

  // The datum and its target know each other, and own their literals.
  Object datum = annotations[11], target = annotations[13];
  EXPECT_EQ(file->Listed(datum, "TargetsBloc"), Objects{target});
  // The surface of the target itself comes first, then that of its datum. Code that wants the
  // target's own geometry must take the first.
  EXPECT_EQ(file->Listed(target, "TTRSBloc").at(1), file->Listed(datum, "TTRSBloc").at(0));
  // Only datum B and its target have a label as a literal; the other datum and the other targets
  // have none.
  const Objects labels = file->Literals("Label");
  ASSERT_EQ(labels.size(), 2U);
  EXPECT_EQ(CKvSpecObject::GetFather(labels[0]), datum);
  EXPECT_EQ(CKvSpecObject::GetFather(labels[1]), target);
  EXPECT_EQ(TextsOf(CKvSpecObject::GetLiteralValue(labels[1])), Texts{"A1"});
  EXPECT_STREQ(CKvSpecObject::GetLateTypeName(labels[1]), "String");
  Object size = file->Literals("SecondDim").at(0);
  EXPECT_EQ(CKvSpecObject::GetFather(size), target);
  EXPECT_EQ(CKvSpecVal::GetDouble(CKvSpecObject::GetLiteralValue(size), 0), 4.0);
  EXPECT_EQ(TextsOf(CKvSpecObject::GetLiteralValue(file->Literals("Text").at(1))), Texts{"Other"});

  Objects members = file->Listed(file->Features("CATTPSCapture").at(1), "CaptureBloc");
  // A capture may be listed in the block beside the annotations; only the latter are compared.
  std::erase_if(members, [](Object member) { return ClassOf(member) == "CATTPSCapture"; });
  EXPECT_EQ(members, (Objects{annotations[1], datum}));

  // Who moves one annotation in V5 moves no other. All its leaders hold on to its geometry, each for itself.
  for (Object annotation : annotations) {
    const Objects surfaces = file->Listed(annotation, "TTRSBloc");
    Object record = file->RecordOf(annotation);
    Objects positions = Linked(record, "AssocPos");
    // A free annotation has no surface and so no position. The target has two surfaces, but still
    // one position.
    EXPECT_EQ(positions.size(), std::min<std::size_t>(surfaces.size(), 1)) << NameOf(record);
    for (Object leader : Linked(record, "LeaderList")) {
      const Objects own = Linked(leader, "PointAssoc");
      ASSERT_EQ(own.size(), std::min<std::size_t>(surfaces.size(), 1)) << NameOf(record);
      // Only the outer leaders are tied to the geometry. The branches below them have no position.
      for (Object child : Linked(leader, "LeaderList")) EXPECT_EQ(Linked(child, "PointAssoc"), Objects());
      if (own.empty()) continue;
      EXPECT_EQ(CKvSpecObject::GetFather(own[0]), leader);
      // The position of a leader starts where its line starts, at the first x of its list.
      EXPECT_EQ(RealsOf(own[0], "XViewCoord").at(0), RealsOf(leader, "XList").at(0)) << NameOf(record);
      positions.push_back(own[0]);
    }
    for (Object position : positions) {
      // The position refers to the annotation's own surface, for a target too, never to that of
      // the datum.
      EXPECT_EQ(spec_lookups::RawIdOf(position, "PositionnalReference"),
                CKvSpecObject::GetSignedId(surfaces[0]));
    }
  }

  // All kinds have the form of the release.
  for (Object annotation : annotations) {
    // From R19 on the block holds two reals, and from R20 on there is a status block as well.
    // Every kind is checked, as each must follow the release.
    if (GetParam() >= kR19) {
      EXPECT_EQ(CKvSpecDataBlock::GetDoubleCount(CKvSpecObject::FindDataBlock(annotation, "AnnotBloc")), 2)
          << ClassOf(annotation);
    }
    if (GetParam() >= kR20) {
      EXPECT_NE(CKvSpecObject::FindDataBlock(annotation, "StatusBloc"), nullptr) << ClassOf(annotation);
    }
  }
  for (Object record : file->Records("DrwText"))
    EXPECT_TRUE(TextsOf(record, "RTFString").at(0).starts_with(R"({{\fonttbl)"));

  Object text = file->RecordOf(annotations[1]);
  const Objects leaders = Linked(text, "LeaderList");
  ASSERT_EQ(leaders.size(), 2U);
  EXPECT_EQ(RealsOf(leaders[0], "GapList"), (Reals{0.25, 0.5}));
  EXPECT_EQ(RealsOf(Linked(leaders[0], "LeaderList").at(1), "YList"), (Reals{-1, -2, -3}));
  EXPECT_EQ(RealsOf(Linked(leaders[0], "PointAssoc").at(0), "XViewCoord"), Reals{1});
  // Two axes and then the origin of the plane.
  EXPECT_EQ(RealsOf(Linked(file->Records("View").at(0), "AbsoluteAxis").at(0), "DataBloc"),
            (Reals{0, 1, 0, 0, 0, 1, 10, 20, 30}));
  for (Object note : {annotations[0], annotations[2]}) {
    EXPECT_EQ(OrEmpty(CKvSpecDataBlock::GetString(CKvSpecObject::FindDataBlock(note, "TextBloc"), 0)), "");
  }

  Object table = AllOf(file->document.FindBlock("V4AnndCont")).at(1);
  const Texts files = TextsOf(table, "DrwDiscFontName"), names = TextsOf(table, "DrwV4FontName");
  // The two lists are parallel, a file for each name, so they must stay equally long. The names
  // are filled up with blanks to eight letters.
  ASSERT_EQ(files.size(), 48U);
  ASSERT_EQ(names.size(), 48U);
  EXPECT_EQ(Texts(files.end() - 4, files.end()), (Texts{"SSS2.font", "SSS2.font", "Monos.pfb", "arial.ttf"}));
  EXPECT_EQ(Texts(names.end() - 5, names.end()),
            (Texts{"DSUK    ", "ISO2    ", "ISO5    ", "1AA197QQ", "A9NDZQ3M"}));
}

// After so many texts no name has a number of one byte.
TEST_P(PartAnnotations, ManyTextsThenOddOnes) {
  constexpr int kTexts = 300;
  for (int i = 0; i < kTexts; ++i) Set(MakeText("Text " + std::to_string(i)));
  KvWDrwGeometricalTolerance tolerance = MakeTolerance();
  // Clears the first row but for its type, so the tolerance has a row with nearly nothing to tell.
  tolerance.rows[0] = KvWToleranceDetails();
  tolerance.rows[0].toleranceType = 3;
  SetTexts(tolerance.upperTexts, tolerance.upperTextCount, {"above"});
  EXPECT_EQ(Set(tolerance), 0);
  // The labels run from empty to longer than one byte can count, and some are words that the
  // format itself may use. Each must come back unchanged and in this order.
  const Texts labels = {"", std::string(49, 'x'), std::string(300, 'y'), "CATCatalogManager", "Version", "Z"};
  for (const std::string& label : labels) EXPECT_GT(Set(point_, MakeDatum(label)), 0);

  KvWDrwNoteObjectAttribute note = MakeNoa(nullptr);
  // The new name is in place before the old one is released, so the note owns exactly one string
  // throughout.
  ReleaseText(std::exchange(note.featureName, CopyText("BrpLocation")));
  // The count claims far more links than are set here; the note must be accepted all the same.
  note.linkCount = 1000;
  note.links[3] = CopyText("only.pdf");
  EXPECT_EQ(Set(note), 0);
  KvWCapture capture;
  capture.name = CopyText("CATEarlySpecBrpLocation");
  EXPECT_EQ(Module().CreateCapture(&capture), 1);

  const auto file = Close();
  const Objects texts = file->Records("DrwText");
  // The 300 texts were set first and so come first; the records behind them belong to the later
  // annotations.
  ASSERT_GT(texts.size(), std::size_t{kTexts});
  for (std::size_t i = 0; i < kTexts; ++i) {
    EXPECT_TRUE(TextsOf(texts[i], "RTFString").at(0).ends_with(" Text " + std::to_string(i) + "}}")) << i;
  }
  EXPECT_TRUE(TextsOf(file->Records("DftGDT").at(0), "UpperText").at(0).ends_with("above}}"));
  Texts read;
  for (Object literal : file->Records("LittSubText")) {
    read.push_back(OrEmpty(CKvSpecVal::GetText(CKvSpecObject::GetLiteralValue(literal), 0)));
  }
  EXPECT_EQ(read, labels);
  // Names given by the caller get a running number at the end: 1 for the note, 2 for the capture.
  EXPECT_EQ(NameOf(file->Features("CATTPSNoa").at(0)), "BrpLocation_1");
  EXPECT_EQ(NameOf(file->Features("CATTPSCapture").at(0)), "CATEarlySpecBrpLocation_2");
  // From R16 on the last text drawn is the name of the capture, with its number.
  if (GetParam() >= kR16) {
    EXPECT_TRUE(TextsOf(texts.back(), "RTFString").at(0).ends_with("Location_2}}"));
  }
}

TEST_P(PartAnnotations, ATargetOfNoKnownTypeLeavesWhatFollowsReadable) {
  KvWDrwDatumTarget target = MakeTarget();
  target.targetType = 3;
  EXPECT_EQ(Set(target), 0);
  // This point is filed after the odd target. It can be found in its body only if the target was
  // written with a length the reader agrees with.
  EXPECT_GT(CKvWPoint3D().CreateEntity({4, 5, 6}, nullptr), 0);
  const auto file = Close();
  EXPECT_EQ(file->Features("CATTPSNonSemanticTarget").size(), 1U);
  const Objects points = file->Literals("GSMPoint");
  ASSERT_EQ(points.size(), 2U);
  EXPECT_EQ(NameOf(CKvSpecObject::GetFather(points[1])), "Open_body");
}

TEST_P(PartAnnotations, ATargetShowsTheSizeOfItsArea) {
  KvWDrwDatumTarget target = MakeSemanticTarget(0);
  target.semantic.targetForm = 2;
  EXPECT_EQ(Set(point_, target), 1);
  const auto file = Close();
  // From R26 on the size stands in the text of the target, with a sign for the diameter. Before
  // that it is a literal of its own.
  if (GetParam() >= kR26) {
    const std::string text = TextsOf(file->Records("DftDatumTarget").at(0), "RTFString").at(0);
    EXPECT_NE(text.find("<DIAMETER>"), std::string::npos) << text;
    EXPECT_NE(text.find("12.5"), std::string::npos) << text;
  } else {
    const Object size = file->Records("LittSubText").at(0);
    EXPECT_STREQ(CKvSpecVal::GetText(CKvSpecObject::GetLiteralValue(size), 0), "12.5");
  }
}

TEST_P(PartAnnotations, ACaptureAlone) {
  KvWCapture capture;
  capture.activeViewState = true;
  capture.hiddenText = CopyText("hidden");
  EXPECT_EQ(Module().CreateCapture(&capture), 1);
  const auto file = Close();
  // The capture brings a view with it, but only from R16 on. Without a name it is called
  // "Capture.1".
  EXPECT_EQ(file->Features("CATTPSView").size(), GetParam() >= kR16 ? 1U : 0U);
  EXPECT_EQ(NameOf(file->Features("CATTPSCapture").at(0)), "Capture.1");
}

INSTANTIATE_TEST_SUITE_P(AllReleases, PartAnnotations, ::testing::ValuesIn(kWrittenReleases));

}  // namespace
}  // namespace norvlumo::testing
