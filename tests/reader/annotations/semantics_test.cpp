// The meaning of tolerances, reference frames, datums and dimensions, on objects made by hand.
#include "norvlumo/format/annotation_codes.h"
#include "tests/reader/annotations/made_set.h"

namespace norvlumo::testing {
namespace {

// Builds tolerances, reference frames, datums and dimensions node by node and checks what the
// CKvTPS interfaces tell of their meaning. A test picks a standard where it matters, fills named
// blocks with ints, reals and ids through Give, and only then reads. Tolerance, Dimension and
// Frame fetch an object of their kind by its place in the order of making and hand back its
// semantic interface, so an annotation added in the middle of a test shifts the later indexes. The
// two Told functions flatten a whole frame to one string, so that grouping, modifiers and
// compartments are compared at once.
class MadeSemantics : public MadeSet {
protected:
  SpecNode& Position() {
    return Annotation("CATTPSToleranceWithDRF", "75a60f8b400611d3a92c006094b99c4b.1").object;
  }
  auto Tolerance(int index = 0) {
    return Ask(*Get<CKvTPSGeometricTolerance>(KvTPSKind::kTolerance, index),
               &CKvTPSGeometricTolerance::GetSemantic);
  }
  auto Dimension(int index) {
    return Ask(*Get<CKvTPSDimension>(KvTPSKind::kDimension, index), &CKvTPSDimension::GetSemantic);
  }
  auto Frame(int index = 0) {
    return Ask(*Get<CKvTPSReferenceFrame>(KvTPSKind::kReferenceFrame, index),
               &CKvTPSReferenceFrame::GetSemantic);
  }
  // Its datums are named A, B, C and so on.
  SpecNode& MakeFrame(const std::vector<std::int32_t>& separators, const std::vector<std::int32_t>& nesting) {
    // Four names allow at most three separators, since a frame has one datum more than it has
    // separators.
    constexpr const char* kNames[] = {"A", "B", "C", "D"};
    BlockData cells{separators};
    // The bound is inclusive for that extra datum: separators {2, 1} make A, B and C. New datums
    // are made for each frame, so two frames never share one.
    for (std::size_t i = 0; i <= separators.size(); ++i)
      cells.ids.push_back(Annotation("CATTPSDatum", kNames[i]).object.Id());
    SpecNode& frame = Reference("CATTPSReferenceFrame");
    Give(frame, "FrameBloc", cells);
    Give(frame, "DRFCollectionsBloc", {nesting});
    return frame;
  }
};

// Groups in brackets; after a datum its modifiers, each with its surface or value.
std::string Told(const CKvTPSShape::Collection& datums) {
  std::string told;
  for (const CKvTPSDRFDatum* datum : ItemsOf<CKvTPSDRFDatum>(datums)) {
    // A group is told by recursion before its own modifiers are read, so these follow the closing
    // bracket, as in "(AB).21".
    if (const auto* group = dynamic_cast<const CKvTPSDRFDatumGroup*>(datum))
      told += "(" + Told(Ask(*group, &CKvTPSDRFDatumGroup::GetElements)) + ")";
    else
      told += NameOfShape(
          Ask(dynamic_cast<const CKvTPSDRFSingleDatum&>(*datum), &CKvTPSDRFSingleDatum::GetDatum));
    // Read for groups and single datums alike, because both derive from CKvTPSDRFDatum.
    const auto modifiers = Ask(*datum, &CKvTPSDRFDatum::GetModifiers);
    for (const CKvTPSDatumModifier* modifier : ItemsOf<CKvTPSDatumModifier>(modifiers)) {
      told += "." + std::to_string(Ask(*modifier, &CKvTPSDatumModifier::GetModifierType));
      std::int32_t count = 0;
      // Called directly and not through Ask, because a modifier without a surface is no failure
      // here: any status but CKV_DONE just leaves the part out.
      if (CKvTPSShape::Surface surface; modifier->GetSurface(surface) == CKV_DONE)
        told += "s" + std::to_string(CodeOf(surface));
      // Rounded to a whole number, because std::to_string on a double would print 7 as 7.000000.
      if (double value = 0; modifier->GetValue(count, value) == CKV_DONE)
        told += "=" + std::to_string(std::lround(value));
    }
  }
  return told;
}

// Each of the three compartments ends in "|", even when empty, so A alone in the first gives
// "A|||".
std::string Told(const CKvTPSDRFSemantic& frame) {
  std::string told;
  for (const auto get :
       {&CKvTPSDRFSemantic::GetPrimary, &CKvTPSDRFSemantic::GetSecondary, &CKvTPSDRFSemantic::GetTertiary}) {
    // Both are made anew in each round, so an empty compartment cannot show the datums of the one
    // before.
    CKvTPSDRFSemantic::Compartment compartment;
    CKvTPSShape::Collection datums;
    // A getter that succeeds with a null compartment means an empty one, and datums stays empty.
    // Only a failing call gives "?".
    const bool isSound =
        (frame.*get)(compartment) == CKV_DONE && (!compartment || compartment->GetDatums(datums) == CKV_DONE);
    told += (isSound ? Told(datums) : "?") + "|";
  }
  return told;
}

TEST_F(MadeSemantics, FramesUnderIsoHaveGroups) {
  UseStandard("ISO");
  MakeFrame({1, 1}, {});
  // Separator 2 keeps B in the compartment of A, and 1 starts the next one for C. In the nesting,
  // -1 opens a group at A and 1 closes it after B, which gives "(AB)|C||".
  MakeFrame({2, 1}, {-1, 1, 0});
  MakeFrame({2, 2}, {-2, 0, 2});
  // The group opened at A is still open when separator 1 starts a new compartment, and nothing
  // closes it. Both compartments are then unreadable, while the third is merely empty: "?|?||".
  MakeFrame({1}, {-1, 0});
  SpecNode& modified = MakeFrame({2, 1}, {-1, 1, 0});
  // Two modifier slots for each datum, with -1 or 0 for none: A has 1 and 10, B has nothing, C has
  // 12. They are told as 15, 20 and 22.
  Give(modified, "DRFBloc", {{1, 10, -1, 0, 12, -1}});
  // The pair 11, -1 belongs to the group and is told as 21. The surfaces are handed out in reading
  // order to the modifiers that take one: 1 to A, 2 to the group once it closes, 3 to C.
  Give(modified, "DRFModifierBloc", {{11, -1}, {Ttrs(1).Id(), Ttrs(2).Id(), Ttrs(3).Id()}});
  int index = 0;
  for (const char* told : {"A|B|C|", "(AB)|C||", "((ABC))|||", "?|?||", "(A.15.20s1B).21s2|C.22s3||"})
    EXPECT_EQ(Told(*Frame(index++)), told);
}

TEST_F(MadeSemantics, OtherFramesHaveValuesAndDegreesOfFreedom) {
  UseStandard("ASME");
  // The same separators and nesting as the grouped ISO frame, yet no brackets are expected: under
  // ASME, A and B stand side by side in the first compartment.
  SpecNode& frame = MakeFrame({2, 1}, {-1, 1, 0});
  // The first three ints are one modifier for each datum, 6 for A, 2 for B and none for C, told as
  // 27 and 24. The real 7 lies in the place of B and becomes its "=7".
  Give(frame, "DRFBloc", {.ints = {6, 2, 0, 0, 1, 0}, .reals = {0, 7}});
  // The second entry is for the second compartment. As bits, 5 = 1 + 4, so the first and third of
  // its six degrees of freedom are set.
  Give(frame, "DRFDOFBloc", {{0, 5}});
  // The second id is a length and not a text. The call then reports CKV_WRONG_VALUE, but still
  // hands over the text that it could read and leaves the other places empty.
  Give(frame, "FrameBoxBloc", {.ids = {Text("A-B").Id(), Length(1).Id()}});
  EXPECT_EQ(Told(*Frame()), "A.27B.24=7|C||");
  const auto second = Ask(*Frame(), &CKvTPSDRFSemantic::GetSecondary);
  EXPECT_THAT(Ask(*second, &CKvTPSDRFElements::GetDegreesOfFreedom), ElementsAre(1, 0, 1, 0, 0, 0));
  EXPECT_TRUE(Ask(*second, &CKvTPSDRFElements::GetCompartmentFlag));
  EXPECT_THAT(Ask(*Get<CKvTPSReferenceFrame>(KvTPSKind::kReferenceFrame),
                  &CKvTPSReferenceFrame::GetFrameBoxTexts, CKV_WRONG_VALUE),
              ElementsAre("A-B", "", ""));
}

TEST_F(MadeSemantics, AToleranceHasAValueOrBoundaries) {
  using Semantic = CKvTPSGDTSemantic;
  const int frame = Reference("CATTPSReferenceFrame").Id();
  const int dimension = Annotation("CATTPSBasicDim").object.Id();
  SpecNode& valued = Position();
  // The second int tells how the zone is given: 1 here for a value, 2 in the tolerance below for
  // boundaries. The value is the second length, 0.2, not the first.
  Give(valued, "TolBloc", {{0, 1, 9 << 24 | 64, 5, 20, 0, 0, 0, 1}, {Length(0.1).Id(), Length(0.2).Id()}});
  Give(valued, "TolWiDRF", {{0, 2, 0, 0, 1}, {frame, Length(0.3).Id(), Length(0.4).Id()}});
  // A reference frame is put among the dimensions on purpose. It keeps its place in the list, but
  // is null when asked for as a dimension.
  Give(valued, "BasicDimBloc", {.ids = {dimension, frame}});
  Give(valued, "ProjTolBloc", {{1}, {Ttrs(8).Id(), dimension, Length(0).Id(), Length(6).Id()}});
  Give(valued, "TolWithDRFProjExtBloc", {{0}});
  // The name is the same as that of the first tolerance, but with boundaries in place of a value,
  // so GetToleranceValue has to answer CKV_NOTHING.
  Give(Position(), "TolBloc", {{0, 2}, {Ttrs(1).Id(), Ttrs(2).Id(), 0}});
  Annotation("CATTPSNonSemanticGDT", "75a60f80400611d3a92c006094b99c4b.1");

  const auto first = Tolerance();
  EXPECT_EQ(Ask(*first, &Semantic::GetToleranceType), 11);
  EXPECT_EQ(RealOf(Ask(*first, &Semantic::GetToleranceValue)), 0.2);
  EXPECT_THAT(Ask(*first, &Semantic::GetModifiers), ElementsAre(1, 4, 12));
  EXPECT_EQ(IdOf(Ask(*first, &Semantic::GetReferenceFrame)), frame);
  EXPECT_THAT(ItemsOf<CKvTPSDimension>(Ask(*first, &Semantic::GetBasicDimensions)),
              ElementsAre(::testing::NotNull(), nullptr));
  const auto composite = Ask(*first, &Semantic::GetCompositeTolerance);
  std::int32_t kind = -1;
  Parameter value, second;
  EXPECT_EQ(composite->GetSecondSegmentValue(kind, value), CKV_DONE);
  EXPECT_EQ(RealOf(value), 0.3);
  EXPECT_THAT(Ask(*composite, &CKvGDTCompositeTolerance::GetSecondSegmentDatums), ElementsAre(1, 1, 0));
  CKvTPSShape::Surface one, other;
  EXPECT_EQ(first->GetProjectedZone(one, value, second), CKV_DONE);
  EXPECT_EQ(std::pair(CodeOf(one), RealOf(second)), std::pair(8, 6.0));
  Shape ofLength, ofSecond;
  EXPECT_EQ(first->GetProjectedZoneDimensions(ofLength, ofSecond), CKV_DONE);
  // The block lists a single dimension. It goes with the second length, 6, and the first has no
  // shape, hence id 0.
  EXPECT_EQ(std::pair(IdOf(ofLength), IdOf(ofSecond)), std::pair(0, dimension));

  Ask(*Tolerance(1), &Semantic::GetToleranceValue, CKV_NOTHING);
  EXPECT_EQ(Tolerance(1)->GetZoneBoundaries(one, other), CKV_DONE);
  EXPECT_EQ(CodeOf(other), 2);
  EXPECT_FALSE(Ask(*Get<CKvTPSGeometricTolerance>(KvTPSKind::kTolerance, 2),
                   &CKvTPSGeometricTolerance::GetSemantic, CKV_NOTHING));
}

// The names "My.1" to "My.4" tell no kind, so there the drawn ToleranceType is the only source.
// With nothing drawn, or with 15, the tolerance stays semantic but its type is not told. A type
// that is not semantic stays so even when flatness is drawn.
TEST_F(MadeSemantics, ARenamedToleranceHasTheKindThatItsFrameShows) {
  struct Case {
    const char* lateType;
    const char* name;
    std::vector<std::int32_t> drawn;
    std::int32_t characteristic;  // 0: the kind is not told, -1: not semantic
  };
  using Semantic = CKvTPSGDTSemantic;
  const std::vector<Case> cases{
      {"CATTPSToleranceWithoutDRF", "GDT_FLATNESS", {KvToleranceType::kFlatness}, Semantic::kFlatness},
      {"CATTPSToleranceWithDRF", "My.1", {KvToleranceType::kTotalRunout, 1}, Semantic::kTotalRunout},
      {"CATTPSToleranceWithDRF", "75a60f8b400611d3a92c006094b99c4b.1", {1}, Semantic::kPosition},
      {"CATTPSToleranceWithDRF", "My.2", {}, 0},
      {"CATTPSToleranceWithDRF", "My.3", {15}, 0},
      {"CATTPSNonSemanticGDT", "My.4", {KvToleranceType::kFlatness}, -1},
  };
  for (const Case& one : cases) {
    Annotation(one.lateType, one.name).feature.Ints("ToleranceType", one.drawn);
  }
  for (int i = 0; const Case& one : cases) {
    const auto tolerance = Get<CKvTPSGeometricTolerance>(KvTPSKind::kTolerance, i++);
    const CKv_ERROR status = one.characteristic < 0 ? CKV_NOTHING : CKV_DONE;
    EXPECT_EQ(Ask(*tolerance, &CKvTPSGeometricTolerance::IsSemantic, status), status == CKV_DONE);
    const auto semantic = Ask(*tolerance, &CKvTPSGeometricTolerance::GetSemantic, status);
    // Stops the test on a mismatch, so that a null semantic is not used below.
    ASSERT_EQ(semantic != nullptr, status == CKV_DONE) << one.name;
    if (!semantic) continue;
    // Where the kind is not told, the output is compared too and must be 0.
    EXPECT_EQ(Ask(*semantic, &Semantic::GetToleranceType, one.characteristic > 0 ? CKV_DONE : CKV_NOTHING),
              one.characteristic)
        << one.name;
  }
}

TEST_F(MadeSemantics, ADimensionAnswersForItsKindOfTolerance) {
  using Semantic = CKvTPSDimensionSemantic;
  UseStandard("ANSI", 2);
  const int text = Annotation("CATTPSText").object.Id();
  SpecNode& limited = Annotation("CATTPSDimension").object;
  // The 2 after the first int makes this a dimension with limits, so it has no general tolerance.
  // The other dimension has 3 there and answers with one.
  Give(limited, "DimensionBloc", {{1, 2, 0, 0, 1, 0, 1}, {Length(-0.1).Id(), Length(0.2).Id(), 0}});
  Give(limited, "DimFreeStateBloc", {{0}});
  Give(limited, "TextVisuBloc", {.ids = {text}});
  SpecNode& thread = Annotation("CATTPSDimension").object;
  Give(thread, "DimensionBloc", {{1, 3, 4}, {0, 0, Text("6g").Id()}});
  Give(thread, "TolGeneralBloc", {{4}});
  Give(thread, "PitchBloc", {{1}});
  // The pitch is not in the dimension itself: it is found through the thread feature, its link to
  // the hole and the "Pas" of that hole, 1.25.
  Give(thread, "MfParamBloc",
       {.ids = {
            Feature({catalogs::kTolerancing, "TPSCGThread"})
                .Links("PartThread", {Feature({catalogs::kPartDesign, "Hole"}).Links("Pas", {Length(1.25)})})
                .Id()}});

  Parameter lower, upper;
  // isStandard starts as the opposite of what is expected, so the check fails if the call leaves
  // it alone.
  bool flag = false, isStandard = true;
  EXPECT_EQ(Dimension(0)->GetLimits(lower, upper, flag), CKV_DONE);
  EXPECT_EQ(std::tuple(RealOf(lower), RealOf(upper), flag), std::tuple(-0.1, 0.2, true));
  Ask(*Dimension(0), &Semantic::GetGeneralTolerance, CKV_NOTHING_TO_RESOLVE);
  std::vector<std::int32_t> codes;
  Shape shown;
  EXPECT_EQ(Dimension(0)->GetModifiers(codes, shown), CKV_DONE);
  EXPECT_THAT(codes, ElementsAre(32, 29, 31));
  EXPECT_EQ(IdOf(shown), text);

  EXPECT_EQ(Ask(*Dimension(1), &Semantic::GetGeneralTolerance), "ANSI B4.3-1978-f");
  double pitch = 0;
  EXPECT_EQ(Dimension(0)->GetThread(flag, pitch, lower, isStandard), CKV_NOTHING_TO_RESOLVE);
  EXPECT_EQ(Dimension(1)->GetThread(flag, pitch, lower, isStandard), CKV_DONE);
  EXPECT_EQ(std::tuple(flag, pitch, lower != nullptr, isStandard), std::tuple(true, 1.25, true, false));
}

TEST_F(MadeSemantics, DatumsUnderIsoHaveExactDimensions) {
  UseStandard("JIS", 3);
  const int dimension = Annotation("CATTPSBasicDim").object.Id();
  // Both datums get the same blocks and differ only in their surface. Surface 4 answers for exact
  // dimensions but not for the text, and surface 12 the other way round.
  for (const int surface : {4, 12}) {
    SpecNode& datum = Annotation("CATTPSDatum").object;
    Give(datum, "TTRSBloc", {.ids = {Ttrs(surface).Id()}});
    Give(datum, "DatumTheoExactBloc", {{0, 1}});
    Give(datum, "BasicDimBloc", {.ids = {dimension}});
    Give(datum, "TextVisuBloc", {.texts = {"LD"}});
  }
  const auto semanticOf = [&](int index) {
    return Ask(*Get<CKvTPSSimpleDatum>(KvTPSKind::kDatum, index), &CKvTPSSimpleDatum::GetSemantic);
  };
  // Both flags start as the opposite of the stored 0 and 1, so each has to be written. The one
  // dimension listed goes to the second place, because the first is flagged as absent.
  bool hasFirst = true, hasSecond = false;
  Shape first, second;
  std::int32_t code = 0;
  EXPECT_EQ(semanticOf(0)->GetTheoreticallyExactDimensions(hasFirst, first, hasSecond, second), CKV_DONE);
  EXPECT_EQ(std::tuple(hasFirst, IdOf(first), hasSecond, IdOf(second)),
            std::tuple(false, 0, true, dimension));
  EXPECT_EQ(semanticOf(1)->GetTheoreticallyExactDimensions(hasFirst, first, hasSecond, second),
            CKV_NOTHING_TO_RESOLVE);
  EXPECT_EQ(semanticOf(0)->GetTextVisualization(code, first), CKV_NOTHING_TO_RESOLVE);
  EXPECT_EQ(semanticOf(1)->GetTextVisualization(code, first), CKV_DONE);
  EXPECT_EQ(code, 3);
}

}  // namespace
}  // namespace norvlumo::testing
