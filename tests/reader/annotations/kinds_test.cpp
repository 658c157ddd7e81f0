// Names, lists, leaders, welds and indicators, on objects made by hand.
#include "tests/reader/annotations/made_set.h"

namespace norvlumo::testing {
namespace {

using MadeKinds = MadeSet;

// Builds tolerancing annotations object by object with the MadeSet helpers and checks what the
// reader answers about them: names, counts, leaders, welds, indicators, surfaces and cameras. A
// test first makes objects and gives them data blocks, then asks through Get or Set. The first of
// these calls finishes the nodes and loads the part, so whatever a test makes has to come before
// it. References to nodes end there as well, which is why ids that are compared later are taken
// early. The two ToleranceDisplay tests need no part and ask about a DataBlockEntry directly.
TEST_F(MadeKinds, NamesFollowTypeIdReleaseAndStandard) {
  UseStandard("ISO");
  struct Case {
    const char* lateType;
    const char* stored;
    std::int32_t level;
    const char* shown;
  };
  // Rows have to stand in the order in which the loop below meets their kinds, as the names are
  // compared as one ordered list. Where a stored name starts with 32 hexadecimal digits, a
  // readable name takes their place and the suffix stays: with ".4" it ends as "Position.4". A
  // name without them, such as "Mine.4", is shown as it is. The two reference frames differ by one
  // level, 52402 and 52403, and so hold the boundary between their two names.
  const Case cases[] = {
      {"CATTPSText", "f4a2d3943ddc11d3a929006094b99c4b", 0, "Text"},
      {"CATTPSText", "Mine.4", 0, "Mine.4"},
      {"CATTPSDatum", "75a60f95400611d3a92c006094b99c4b.3", 1099999, "Simple Datum.3"},
      {"CATTPSNonSemanticDatum", "7cecb0fca0ed11d3a94e006094b99c4b.3", 1100000, "Datum Feature.3"},
      {"CATTPSReferenceFrame", "335352e6432a11d3a92d006094b99c4b.1", 52402, "Datum Reference Frame.1"},
      {"CATTPSReferenceFrame", "335352e6432a11d3a92d006094b99c4b.2", 52403, "Datum system.2"},
      {"CATTPSToleranceWithDRF", "75a60f8b400611d3a92c006094b99c4b.4", 0, "Position.4"},
      {"CATTPSRoughness", "75a60f9a400611d3a92c006094b99c4b.1", 0, "Roughness.1"},
      {"CATTPSBasicDim", "75a60f99400611d3a92c006094b99c4b.7", 0, "Basic dimension.7"},
  };
  // The view that the fixture makes comes first, since the kinds are walked upwards from 1.
  std::vector<std::string> expected{"Section View.1"};
  for (const Case& one : cases) {
    Give(Annotation(one.lateType, one.stored).object, "CATIARelease", {{one.level}});
    expected.push_back(one.shown);
  }
  Feature({catalogs::kTolerancing, "TPSCGPoint"}).Texts("Name", {"0123456789abcdef0123456789abcdef.Cone.5"});
  // Has a type number and no name; no entry is expected for it.
  Feature({catalogs::kTolerancing, 18});
  expected.push_back("Cone Apex.5");
  std::vector<std::string> names;
  for (std::int32_t kind = 1; kind < KvTPSKind::kCount; ++kind) {
    // The first call of Set() here loads the part, so nothing may be made from this point on.
    for (int i = 0; i < CountOfKind(Set(), kind); ++i)
      names.push_back(NameOfShape(Get<CKvTPSShape>(kind, i)));
  }
  EXPECT_EQ(names, expected);
}

TEST_F(MadeKinds, ADimensionThatAToleranceDisplaysIsReachedThroughItAlone) {
  const int displayed = Annotation("CATTPSDimension").object.Id();
  const int free = Annotation("CATTPSDimension").object.Id();
  const int tolerance = Annotation("CATTPSNonSemanticGDT").object.Id();
  // Found again by its id, since the node from Annotation was not kept.
  Give(CKvSpecBlock::FindObject(features_, static_cast<std::uint32_t>(tolerance)), "DimVisuBloc",
       {.ids = {displayed}});
  // A datum that lists dimensions does not take them out of the set: the free one is still counted
  // and captured below.
  Give(Annotation("CATTPSDatum").object, "DimsVisuBloc", {.ids = {free, displayed}});
  Annotation("CATTPSNoa");
  Give(Reference("CATTPSCapture"), "CaptureBloc", {.ids = {displayed, free, tolerance}});

  EXPECT_EQ(CountOfKind(Set(), KvTPSKind::kDimension), 1);
  Shape shape;
  // Two dimensions were made, so positions 0 and 1 exist although one is counted. The one past the
  // count is missing, and position 2 is the first out of range.
  EXPECT_EQ(Set().GetAnnotation(KvTPSKind::kDimension, 1, shape), CKV_OBJECT_MISSING);
  EXPECT_EQ(Set().GetAnnotation(KvTPSKind::kDimension, 2, shape), CKV_OUT_OF_RANGE);
  EXPECT_EQ(IdOf(Ask(*Get<CKvTPSGeometricTolerance>(KvTPSKind::kTolerance),
                     &CKvTPSGeometricTolerance::GetDimension)),
            displayed);
  // Five annotations were drawn under the dress-up of this view, and three of them count as its
  // members.
  EXPECT_EQ(Ask(*Get<CKvTPSProjectedView>(KvTPSKind::kView), &CKvTPSProjectedView::GetMemberCount), 3);
  const auto capture = Get<CKvTPSCapture>(KvTPSKind::kCapture);
  EXPECT_EQ(Ask(*capture, &CKvTPSCapture::GetCapturedAnnotationCount), 2);
  // The capture stores displayed, free and tolerance in this order. Leaving out the displayed
  // dimension moves the free one to index 0, so indexes follow what remains and not what is
  // stored.
  capture->GetCapturedAnnotation(0, shape);
  EXPECT_EQ(IdOf(shape), free);
  EXPECT_EQ(capture->GetCapturedAnnotation(2, shape), CKV_NOTHING);
}

TEST_F(MadeKinds, ComponentsThatAreSharedOrCyclicCountOnce) {
  SpecNode& top = Reference("CATMmrTTRS");
  // Closes a cycle: top will hold this surface through the levels above it, and this one holds
  // top.
  int below = Ttrs(0, {Reference("CATMmrRGE").Id(), top.Id()}).Id();
  // Each level names the one below twice, which makes 2^64 routes down to the lowest surface. A
  // walk that does not remember where it has been would not come to an end.
  for (int level = 0; level < 64; ++level) below = Ttrs(0, {below, below}).Id();
  Give(top, "Components", {.ids = {below, Reference("CATMmrRGE").Id()}});
  Give(Annotation("CATTPSText").object, "TTRSBloc", {.ids = {top.Id()}});
  std::int32_t count = 0;
  EXPECT_EQ(Get<CKvTPSText>(KvTPSKind::kText)->GetGeometryCount(count, true), CKV_DONE);
  // The two CATMmrRGE objects, one beside the cycle and one at its bottom.
  EXPECT_EQ(count, 2);
}

TEST_F(MadeKinds, UserSurfacesKnowWhatRepresentsThem) {
  SpecNode& represented = Ttrs(3);
  SpecNode& representing = Ttrs(4);
  Give(represented, "TTRSRespec", {{2, 0}});
  Give(representing, "Nature", {{0, 1}});
  // The link goes from the representing surface to the represented one, while the datum below
  // names the representing one. The reader has to turn this round: it answers code 3 first and
  // reaches code 4 from there.
  Give(representing, "RepresentedTTRS", {.ids = {represented.Id()}});
  // Six values for the two triples of a class 1 surface: 1, 2, 3 go to the first and 4, 5, 6 to
  // the second, so first[2] is 3 and second[0] is 4.
  Give(representing, "TTRSRespec",
       {{3, 0},
        {Length(1).Id(), Length(2).Id(), Length(3).Id(), Length(4).Id(), Length(5).Id(), Length(6).Id()}});
  Give(representing, "TTRSClass", {{1}});
  Give(Annotation("CATTPSDatum").object, "TTRSBloc", {.ids = {representing.Id()}});
  CKvTPSShape::Surface surface;
  Get<CKvTPSSimpleDatum>(KvTPSKind::kDatum)->GetGeometry(0, surface);
  ASSERT_EQ(CodeOf(surface), 3);
  const auto other = Ask(*surface, &CKvUserSurface::GetRepresentingSurface);
  ASSERT_EQ(CodeOf(other), 4);
  CKvUserSurface::Parameters first, second;
  // TTRSClass is 1, so parameters of class 2 are refused even though six values are stored.
  EXPECT_EQ(other->GetClass2Parameters(first, second), CKV_NOTHING_TO_RESOLVE);
  EXPECT_EQ(other->GetClass1Parameters(first, second), CKV_DONE);
  EXPECT_EQ(std::pair(RealOf(first[2]), RealOf(second[0])), std::pair(3.0, 4.0));
}

TEST_F(MadeKinds, ItsDistancesFromTheViewAddUp) {
  for (const char* lateType : {"CATTPSText", "CATTPSRoughness", "CATTPSNonSemanticGDT"})
    Annotation(lateType, "Made.1", {catalogs::kDrafting, "DrwText"}, {6.5, -2});
  TextDataStruct text;
  TextStyleStruct style;
  Get<CKvTPSText>(KvTPSKind::kText)->GetTextData(text, style);
  CKvTPSAnnotation::Placement roughness, tolerance;
  Get<CKvTPSRoughness>(KvTPSKind::kRoughness)->GetPosition(roughness);
  Get<CKvTPSGeometricTolerance>(KvTPSKind::kTolerance)->GetPosition(tolerance);
  // Both stored distances count, 6.5 - 2 = 4.5, and the three kinds of annotation have to agree on
  // it.
  EXPECT_THAT((std::array{text.shift, roughness.shift, tolerance.shift}), ::testing::Each(4.5));
}

TEST_F(MadeKinds, LeadersInSpaceFollowThoseInThePlaneAndOutliveTheirAnnotation) {
  const Drawn text = Annotation("CATTPSText");
  SpecNode& flat = Drafted({catalogs::kDrafting, "DrwLeader"}, text.feature);
  flat->SetName("DrwLeader");
  flat.Links("LeaderList", {flat}).Ints("AnchorPoint", {0}).Reals("XList", {0});
  // The last point has no Z of its own: three values in X and Y, two in Z.
  SpecNode& inSpace = Drafted({catalogs::kIndicators, 10}, text.feature)
                          .Reals("XList", {1, 2, 3})
                          .Reals("YList", {4, 5, 6})
                          .Reals("ZList", {7, 8});
  // Without a telling type number, the ZList makes it a leader in space. The next one has neither,
  // and cannot be built.
  SpecNode& ofUntoldType = Drafted({catalogs::kIndicators, -1}, text.feature).Reals("ZList", {8, 9});
  SpecNode& other = Drafted({catalogs::kIndicators, -1}, text.feature);
  // Leaders are numbered through both lists: 0 is flat, 1 inSpace, 2 ofUntoldType and 3 other, so
  // 4 is the first out of range.
  text.feature.Links("LeaderList", {flat}).Links("3DLeaderList", {inSpace, ofUntoldType, other});
  std::unique_ptr<CKvTPSLeaderGeneric> found;
  EXPECT_EQ(Get<CKvTPSText>(KvTPSKind::kText)->GetLeader(found, 4), CKV_OUT_OF_RANGE);
  EXPECT_EQ(Get<CKvTPSText>(KvTPSKind::kText)->GetLeader(found, 3), CKV_NOT_BUILT);
  ASSERT_EQ(Get<CKvTPSText>(KvTPSKind::kText)->GetLeader(found, 2), CKV_DONE);
  EXPECT_EQ(Ask(*found, &CKvTPSShape::GetType), KvTPSKind::k3DLeader);
  ASSERT_EQ(Get<CKvTPSText>(KvTPSKind::kText)->GetLeader(found, 1), CKV_DONE);
  // The text that gave the leader was a temporary and is gone by now; what follows is asked of the
  // leader alone.
  const auto leader = As<CKvTPS3DLeader>(std::move(found));
  EXPECT_THAT(Ask(*leader, &CKvTPS3DLeader::GetStartPoint3D), ElementsAre(1, 4, 7));
  std::array<double, 3> point;
  // Points are numbered after the start point, so index 1 is the third stored one: X 3, Y 6, and 0
  // for the Z that is absent. Index 2 would be a fourth.
  EXPECT_EQ(leader->GetPoint3D(point, 1), CKV_DONE);
  EXPECT_THAT(point, ElementsAre(3, 6, 0));
  EXPECT_EQ(leader->GetPoint3D(point, 2), CKV_OUT_OF_RANGE);
  Ask(*leader, &CKvTPSShape::GetAssociatedPosition, CKV_OBJECT_MISSING);
}

TEST_F(MadeKinds, WeldsHaveTwoLayouts) {
  // Three integers make the simple layout: a symbol for each of two sides, then the modifiers
  // packed into bytes. 0x0305 gives 5 as the first modifier and 3 as the second. A symbol of 40 is
  // answered as -1.
  Annotation("CATTPSWeld")
      .feature.Ints("WeldingSymbols", {40, 7, 0x0305})
      .Ints("IdentificationLine", {65536})
      .Texts("EncodedStrings", {"{5}", R"({{\symb <DIAMETER>}})"});
  // Eight integers make the staggered layout. Side 0 reads entries 0, 3 and 6, which hold 1, 3 and
  // 6; side 1 reads its symbol from entry 7; side 2 reads 2 and 4 from entries 1 and 4.
  Annotation("CATTPSWeld")
      .feature.Ints("GlobalParameter", {21 << 2})
      .Ints("WeldingSymbols", {1, 2, 0, 3, 4, 0, 6, 9});
  // The codes start at 0 and the statuses are dropped, so a call that writes nothing shows as 0.
  const auto codesOf = [](const CKvTPSWeld& weld, int side) {
    std::array<std::int32_t, 3> codes{};
    weld.GetWeldingSymbolCode(codes[0], side);
    weld.GetWeldingSymbolFirstModifier(codes[1], side);
    weld.GetWeldingSymbolSecondModifier(codes[2], side);
    return codes;
  };
  const auto simple = Get<CKvTPSWeld>(KvTPSKind::kWeld), staggered = Get<CKvTPSWeld>(KvTPSKind::kWeld, 1);
  EXPECT_THAT(codesOf(*simple, 0), ElementsAre(-1, 5, 3));
  EXPECT_THAT(codesOf(*simple, 1), ElementsAre(7, 0, 0));
  EXPECT_THAT(codesOf(*simple, 2), ElementsAre(0, 0, 0));
  EXPECT_THAT(codesOf(*staggered, 0), ElementsAre(1, 3, 6));
  EXPECT_THAT(codesOf(*staggered, 1), ElementsAre(9, 0, 0));
  EXPECT_THAT(codesOf(*staggered, 2), ElementsAre(2, 4, 0));
  EXPECT_THAT(codesOf(*staggered, 3), ElementsAre(-1, 0, 0));
  EXPECT_FALSE(Ask(*simple, &CKvTPSWeld::GetIdentificationLineFlag2));
  // 65536 is bit 16 alone, which sets the third flag and leaves the second clear.
  EXPECT_TRUE(Ask(*simple, &CKvTPSWeld::GetIdentificationLineFlag3));
  EXPECT_TRUE(Ask(*staggered, &CKvTPSWeld::GetIdentificationLineFlag2, CKV_ATTRIBUTE_MISSING));
  Ask(*simple, &CKvTPSWeld::GetStaggeredDisplay, CKV_NOTHING_TO_RESOLVE);
  Ask(*staggered, &CKvTPSWeld::GetStaggeredDisplay, CKV_NOTHING);
  std::string text;
  EXPECT_EQ(simple->GetEncodedText(0, text), CKV_DONE);
  // The status tells that symbols were replaced, yet the text is filled: the diameter symbol
  // becomes "D".
  EXPECT_EQ(simple->GetEncodedText(1, text), CKV_HAS_SYMBOLS);
  EXPECT_EQ(text, "D");
}

TEST_F(MadeKinds, RowsOfTolerancesHaveIndicators) {
  SpecNode& indicator =
      Drafted({catalogs::kIndicators, 7}).Ints("Symbol", {6}).Ints("HasCaption", {1}).Texts("Caption", {"B"});
  // BoxNumber gives the boxes of each row, 0 and 2, and StringList runs on across the rows. Both
  // strings therefore belong to the second row.
  Annotation("CATTPSNonSemanticGDT")
      .feature.Ints("BoxNumber", {0, 2})
      .Texts("StringList", {"x", "y"})
      .Links("IndicatorRows", {Drafted(), Drafted().Links("Indicators", {indicator})});
  const auto tolerance = Get<CKvTPSGeometricTolerance>(KvTPSKind::kTolerance);
  std::string text, flags;
  // Rows count from 1 and boxes from 0. A row without boxes answers with an empty text and is no
  // error, whereas row 0 does not exist.
  EXPECT_EQ(tolerance->GetBoxText(1, 0, text, flags), CKV_DONE);
  EXPECT_EQ(text, "");
  EXPECT_EQ(tolerance->GetBoxText(2, 1, text, flags), CKV_DONE);
  EXPECT_EQ(text, "y");
  EXPECT_EQ(tolerance->GetBoxText(0, 0, text, flags), CKV_OUT_OF_RANGE);
  std::unique_ptr<CKvTPSAuxiliaryFeatureIndicator> row;
  // An empty indicator row succeeds as well and leaves the pointer null, so callers have to check
  // both.
  EXPECT_EQ(tolerance->GetAuxiliaryFeatureIndicator(1, row), CKV_DONE);
  EXPECT_FALSE(row);
  ASSERT_EQ(tolerance->GetAuxiliaryFeatureIndicator(2, row), CKV_DONE);
  std::int32_t code = 0;
  row->GetIndicatorType(0, code);
  EXPECT_EQ(code, 3);
  EXPECT_EQ(row->GetIndicatorSymbol(0, code), CKV_NOTHING);
  CKvTPSAnnotation::FormattedText caption;
  ASSERT_EQ(row->GetIndicatorCaption(0, caption), CKV_DONE);
  EXPECT_EQ(Ask(*caption, &CKvTPSFormattedText::GetText), "B");
}

TEST_F(MadeKinds, ADefaultAnnotationAppliesByAValueOrToSurfaces) {
  for (const int mode : {0, 1}) {
    SpecNode& text = Annotation("CATTPSText").object;
    Give(text, "IsADefAnnotBloc", {{1}});
    // Both texts have the value and the surfaces. The second integer alone differs: 0 applies by
    // the value, 1 to the surfaces, and each refuses the questions of the other.
    Give(text, "DefAnnotBloc", {{8, mode}, {Length(2.5).Id()}});
    Give(text, "TTRSBloc", {.ids = {Ttrs(1).Id(), Ttrs(2).Id()}});
  }
  using Mode = CKvTPSAnnotApplicationMode;
  const auto byValue = Ask(*Get<CKvTPSText>(KvTPSKind::kText), &CKvTPSShape::GetApplicationMode);
  const auto toSurfaces = Ask(*Get<CKvTPSText>(KvTPSKind::kText, 1), &CKvTPSShape::GetApplicationMode);
  EXPECT_EQ(RealOf(Ask(*byValue, &Mode::GetParameter)), 2.5);
  Ask(*byValue, &Mode::GetSurfaceCount, CKV_NOTHING_TO_RESOLVE);
  EXPECT_EQ(Ask(*toSurfaces, &Mode::GetSurfaceCount), 2);
  Ask(*toSurfaces, &Mode::GetValue, CKV_NOTHING_TO_RESOLVE);
}

TEST_F(MadeKinds, ACaptureCanCacheItsCamera) {
  // Fourteen reals are enough for a cached camera, whose last value is values[13]. With one fewer,
  // the kind is 0.
  for (const std::size_t count : {14U, 13U})
    Give(Reference("CATTPSCapture"), "CacheCam", {.ints = {1, 1}, .reals = std::vector<double>(count, 2)});
  std::int32_t kind = -1;
  CKvTPSCapture::CachedCamera cached;
  std::unique_ptr<CKvNamedView> named;
  Get<CKvTPSCapture>(KvTPSKind::kCapture)->GetCamera(kind, cached, named);
  EXPECT_EQ(std::tuple(kind, cached.values[13], cached.flag), std::tuple(2, 2.0, true));
  Get<CKvTPSCapture>(KvTPSKind::kCapture, 1)->GetCamera(kind, cached, named);
  EXPECT_EQ(kind, 0);
}

TEST(ToleranceDisplay, ASimpleOneTranslatesItsCodes) {
  using Bytes = std::array<std::uint8_t, 5>;
  // The first row spells out its types because the braces of the others cannot be deduced. 255 and
  // a space both turn into -1. The fourth byte is 2 in the first two rows but code4 is 0 and then
  // 1, so it does not depend on that byte alone.
  for (const auto& [bytes, codes] : {std::pair(Bytes{255, 1, 1, 2, 0}, std::array{-1, 1, 0, 1}),
                                     {{3, ' ', 0, 2, 7}, {3, -1, 1, 7}},
                                     {{0, 9, 0, ' ', 2}, {0, 2, -1, 2}}}) {
    const DataBlockEntry entry{.name = "", .bytes = bytes};
    const auto values = Ask(CKvSimpleTolInfo(entry), &CKvSimpleTolInfo::GetSimpleValues);
    EXPECT_EQ((std::array{values.code1, values.code2, values.code4, values.code5}), codes);
  }
}

TEST(ToleranceDisplay, ACombinationTakesTheFieldsThatItsEntryFills) {
  // The words 1 and 3 arrive as integer1 and integer3, the third and fourth flags as 4 and -1
  // (from 255), and the fifth real, 8, as real3.
  const DataBlockEntry entry{.name = "",
                             .kind = 2,
                             .words = {1, 3},
                             .flags = {0, 0, 4, 255},
                             .reals = {6, 7, 0, 0, 8},
                             .indexes = {2}};
  const auto values = Ask(CKvComboTolInfo(entry), &CKvComboTolInfo::GetComboValues);
  EXPECT_EQ(
      std::tuple(values.integer1, values.integer2, values.integer3, values.flag1, values.flag2, values.real3),
      std::tuple(1, 2, 3, 4, -1, 8.0));
}

}  // namespace
}  // namespace norvlumo::testing
