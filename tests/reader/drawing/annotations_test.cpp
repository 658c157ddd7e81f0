#include "norvlumo/reader/drawing/annotations/annotation_factory.h"
#include "tests/reader/drawing/made_drawing.h"

namespace norvlumo::testing {
namespace {

using namespace drawing;
using Annotation = CKvDrwAnnotationEntity::Annotation;

class DrawingAnnotations : public MadeDrawing {
protected:
  template <typename Class>
  const Class& Made(const CKvSpecObject* feature, const DrwViewTransform& transform = {}) {
    return dynamic_cast<const Class&>(
        *made_.emplace_back(CreateAnnotation(feature, document_ ? *document_ : Open(), transform)));
  }
  // Its characters are 2 high, and so 1.75 wide.
  template <typename... Groups>
  SpecNode& TextOf(Groups... groups) {
    std::string& rtf = rtf_.emplace_back(R"({{\fonttbl{\f1 SSS4;}}{\colortbl\red0\green0\blue0;})");
    (rtf.append(R"({\ql\fs2000\f1\cf1\expnd0)").append(*groups == '\\' ? "" : " ").append(groups).append("}"),
     ...);
    return Feature(drafting_type::kText).Texts("RTFString", {rtf.append("}").c_str()});
  }
  SpecNode& LeaderOf(CKvSpecObject* owner, const std::vector<double>& x, const std::vector<double>& y,
                     std::int32_t anchor) {
    return Feature(drafting_type::kLeader, owner)
        .Reals("XList", x)
        .Reals("YList", y)
        .Ints("AnchorPoint", {anchor});
  }

  std::deque<std::string> rtf_;
  std::vector<Annotation> made_;
};

constexpr double kOneLine = 3.4285712;

TEST_F(DrawingAnnotations, ATextTakesTheRoomOfItsCharacters) {
  const std::pair<SpecNode&, DrwBox> cases[] = {
      {TextOf("abc"), {0, 5.25, -kOneLine, 0}},
      {TextOf("a\xC3\xA9z"), {0, 5.25, -kOneLine, 0}},
      {TextOf("ab", R"(\par)", "c").Reals("LineSpacing", {1}), {0, 3.5, -2 * kOneLine - 1, 0}},
      {TextOf("abc").Ints("AnchorPos", {29}), {-5.25, 0, 0, kOneLine}},
      {TextOf("abc").Ints("AnchorPos", {22}).Reals("AnnPositionX", {10}),
       {10, 15.25, -kOneLine / 2, kOneLine / 2}},
      {TextOf("abcd").Reals("WrappingWidth", {3}), {0, 3, -4 * kOneLine, 0}},
      {TextOf("abc").Reals("AnnAngle", {90}), {0, kOneLine, 0, 5.25}},
      {TextOf("a", R"(\sub bc)", R"(\super d)"), {0, 1.75 + 2.1, -kOneLine, 0}},
  };
  SpecNode& empty = Feature(drafting_type::kText);
  for (const auto& [text, box] : cases) {
    EXPECT_THAT(Get(Made<CKvDrwText>(text), &CKvDrwText::GetBoundingBox),
                Spans(box.xMin, box.xMax, box.yMin, box.yMax))
        << text.Id();
  }
  Get(Made<CKvDrwText>(empty), &CKvDrwText::GetBoundingBox, CKV_NOTHING);
}

class TextWithLeaders : public DrawingAnnotations, public ::testing::WithParamInterface<const char*> {};

TEST_P(TextWithLeaders, TakesOnlyPointsThatAreKnown) {
  Plain().Texts("StandardName", {GetParam()})->SetName("DrwStandard");
  SpecNode& text = TextOf("abc")
                       .Reals("AnnPositionX", {100})
                       .Reals("AnnPositionY", {100})
                       .Reals("AnchorLeaderDelta", {7, 0});
  SpecNode &leader = LeaderOf(text, {99, 98}, {100, 120}, 0),
           &branch = LeaderOf(leader, {98, 130}, {120, 120}, 2);
  leader.Links("LeaderList", {branch, Feature(drafting_type::kLeader), branch});
  branch.Links("LeaderList", {leader});
  text.Links("LeaderList", {nullptr, Feature(drafting_type::kLeader), leader});
  const double left = GetParam() == std::string_view("Ours") ? 98 : 93;
  EXPECT_THAT(Get(Made<CKvDrwText>(text), &CKvDrwText::GetBoundingBox),
              Spans(left, 130, 100 - kOneLine, 120));
  EXPECT_THAT(Get(Made<CKvDrwLeader>(branch), &CKvDrwLeader::GetBoundingBox), Spans(98, 130, 100, 120));
}
INSTANTIATE_TEST_SUITE_P(Standards, TextWithLeaders, ::testing::Values("ISO", "ASME", "Ours"));

TEST_F(DrawingAnnotations, ATextHandsItsTransformToItsLeaders) {
  SpecNode& text =
      TextOf("a").Reals("AnnPositionX", {4}).Reals("AnnAngle", {30}).Reals("WrappingWidth", {30});
  SpecNode& leader = LeaderOf(text, {0, 4}, {0, 6}, 1).Reals("GapList", {4, 6});
  leader.Links("LeaderList", {LeaderOf(leader, {}, {}, 2)});
  leader.Links("OrientAssoc",
               {Plain().Reals("Point", {9, 9, 9, 9, 0, 0, 4, 6}).Links("PositionnalReference", {text})});
  text.Links("LeaderList", {leader, Plain(), nullptr})->SetInstanceNumber(3);
  const auto& turned = Made<CKvDrwText>(text, kTurned);

  TPSTextData data;
  DrwTextStyle style;
  ASSERT_EQ(turned.GetTextData(data, style), CKV_DONE);
  EXPECT_THAT((DrwPoint{data.x, data.y}), IsAt(5, 2));
  EXPECT_DOUBLE_EQ(data.angle, 30) << "on the paper, whatever the view";
  EXPECT_EQ(Get(turned, &CKvDrwText::GetName), "Text.3");

  Annotation first, other;
  EXPECT_EQ(turned.GetLeader(1, other), CKV_NOT_BUILT);
  EXPECT_EQ(turned.GetLeader(2, other), CKV_OBJECT_MISSING);
  EXPECT_EQ(turned.GetLeader(3, other), CKV_OUT_OF_RANGE);
  ASSERT_EQ(turned.GetLeader(0, first), CKV_DONE);
  const auto& line = dynamic_cast<CKvDrwLeader&>(*first);
  const TPSLeaderStart start = Get(line, &CKvDrwLeader::GetStartPoint);
  EXPECT_THAT((DrwPoint{start.x, start.wrappingWidth}), IsAt(5, 30));
  std::array<DrwPoint, 2> points;
  line.GetPoint(points[0], 0), line.GetGap(points[1], 0);
  EXPECT_THAT(points, ::testing::ElementsAre(IsAt(2, 2), IsAt(2, 3)));
  EXPECT_EQ(line.GetOrientation(other, points), CKV_DONE);
  EXPECT_THAT(points, ::testing::ElementsAre(IsAt(5, 0), IsAt(2, 2)));
  EXPECT_TRUE(dynamic_cast<CKvDrwText*>(other.get()));
  EXPECT_EQ(line.GetChildLeader(other, points[0], 0), CKV_DONE);
  EXPECT_THAT(points[0], IsAt(2, 2));
}

TEST_F(DrawingAnnotations, AToleranceCountsItsBoxesRowByRow) {
  SpecNode& feature = Feature(drafting_type::kTolerance)
                          .Ints("BoxNumber", {2, 0, 2})
                          .Ints("ToleranceType", {5})
                          .Ints("LeaderList", {1});
  feature.Texts("StringList", {"a", "b", R"({{\symb <DIAMETER>}8})"}).Ints("AnchorPosition", {23});
  const auto& tolerance = Made<CKvDrwGeometricTolerance>(feature);
  std::string text, flags;
  EXPECT_EQ(tolerance.GetBoxText(2, 0, text, flags), CKV_DONE);
  EXPECT_EQ(text + flags, "D810");
  EXPECT_EQ(tolerance.GetBoxText(2, 1, text, flags), CKV_DONE);
  EXPECT_EQ(text, "");
  EXPECT_EQ(tolerance.GetBoxText(0, 2, text, flags), CKV_OUT_OF_RANGE);
  std::int32_t type = 0;
  EXPECT_EQ(tolerance.GetToleranceType(1, type), CKV_DONE);
  EXPECT_EQ(type, -1);
  EXPECT_EQ(tolerance.GetToleranceType(3, type), CKV_OUT_OF_RANGE);
  EXPECT_EQ(Get(tolerance, &CKvDrwGeometricTolerance::GetFrame).anchor, 3);
  Get(tolerance, &CKvDrwGeometricTolerance::GetTextStyle, CKV_NOTHING);
  Annotation leader;
  EXPECT_EQ(tolerance.GetLeader(0, leader), CKV_NOTHING);
}

TEST_F(DrawingAnnotations, DatumsAreReadInBothForms) {
  const auto subtext = [&](const char* text) -> SpecNode& {
    return Plain().Links("TextString", {Text(text)});
  };
  SpecNode& older = Feature(drafting_type::kOldDatum)
                        .Links("SubtextList", {subtext("A")})
                        .Ints("HorzAnchor", {1})
                        .Ints("VertAnchor", {2});
  older.Links("TextStyle", {Plain().Reals("CharHeight", {5})}).Reals("AnnPositionY", {7});
  SpecNode& newer = Feature(drafting_type::kDatum)
                        .Texts("RTFString", {R"({\ql{\fs5000 A}})"})
                        .Ints("AnchorPos", {24})
                        .Reals("AnnPositionY", {7});
  SpecNode& olderTarget = Feature(drafting_type::kOldDatumTarget)
                              .Links("SubtextList", {subtext("8"), subtext("A1")})
                              .Ints("HasDiameter", {1});
  SpecNode& newerTarget =
      Feature(drafting_type::kDatumTarget).Texts("RTFString", {R"({{\symb <DIAMETER>}8\par A1})"});
  for (SpecNode* feature : {&older, &newer}) {
    const auto& datum = Made<CKvDrwSimpleDatum>(*feature);
    std::int32_t anchor = 0, mode = 0;
    DrwPoint point;
    datum.GetPosition(anchor, point, mode);
    EXPECT_EQ(std::tuple(anchor, point, mode), std::tuple(4, DrwPoint{0, 7}, feature == &older ? -1 : 2));
    EXPECT_EQ(Get(datum, &CKvDrwSimpleDatum::GetLabel), "A");
    EXPECT_EQ(Get(datum, &CKvDrwDatum::GetTextStyle).height, 5);
    Get(datum, &CKvDrwDatum::GetAngle, CKV_ATTRIBUTE_MISSING);
  }
  for (SpecNode* feature : {&olderTarget, &newerTarget}) {
    std::pair<std::string, std::int32_t> upper;
    EXPECT_EQ(Made<CKvDrwDatumTarget>(*feature).GetUpperText(upper.first, upper.second), CKV_DONE);
    EXPECT_EQ(upper, std::pair(std::string("8"), 1));
    EXPECT_EQ(Get(Made<CKvDrwDatumTarget>(*feature), &CKvDrwDatumTarget::GetLowerText), "A1");
  }
}

TEST_F(DrawingAnnotations, AnAngleHasItsValueInTheMiddleOfItsArc) {
  const auto between = [&](double x1, double y1, double x2, double y2) -> SpecNode& {
    SpecNode& lines = Early("CATDrwDimLinesEarly");
    AddBlock(lines, "DimMath", {}, {0, 0, 0, 0, 0, 0, x1, y1, x2, y2, 0, 0, 1});
    return DimensionOf(lines, lines);
  };
  const std::pair<SpecNode&, DrwPoint> cases[] = {
      {between(5, 0, 0, 5), {5 * std::sqrt(0.5), 5 * std::sqrt(0.5)}},
      {between(0, 5, 5, 0), {-5 * std::sqrt(0.5), -5 * std::sqrt(0.5)}},
      {between(-3, -4, 3, -4), {0, -5}},
      {between(5, 0, -5, 0), {0, 5}},
      {between(-3, 4, -3, 4 + 1e-15), {-3, 4}}};
  for (const auto& [feature, position] : cases) {
    const auto value = Get(Made<CKvDrwDimension>(feature), &CKvDrwDimension::GetDimensionValue);
    EXPECT_THAT(Get(*value, &CKvDrwDimensionValue::GetPosition), IsAt(position[0], position[1]));
  }
}

TEST_F(DrawingAnnotations, RadiiAndDiametersOnCirclesHaveNoExtensionLines) {
  SpecNode& lines = Early("CATDrwDimLinesEarly");
  AddBlock(lines, "DimMath", {}, {1, 2, 3, 4, 0, 0, 5, 6, 7, 8, 0, 0, 1});
  const std::pair<SpecNode&, CKv_ERROR> cases[] = {
      {DimensionOf(lines, lines, KvDimensionType::kLength), CKV_DONE},
      {DimensionOf(lines, lines, KvDimensionType::kRadius), CKV_NOTHING},
      {DimensionOf(lines, lines, KvDimensionType::kDiameter), CKV_NOTHING}};
  for (const auto& [feature, status] : cases) {
    const auto extension = Get(Made<CKvDrwDimension>(feature), &CKvDrwDimension::GetExtensionLine);
    CKvDrwDimPart::Segment first{}, second{};
    EXPECT_EQ(extension->GetLines(first, second), status);
    EXPECT_EQ(second[1], status == CKV_DONE ? (DrwPoint{7, 8}) : DrwPoint{});
  }
}

TEST_F(DrawingAnnotations, ExtensionLinesAreShownWhereTheirAuthorWantsThemAndTheyAreNeeded) {
  using Two = std::array<std::int32_t, 2>;
  const auto lines = [&](const std::vector<std::int32_t>& needs, const Two& visible) -> SpecNode& {
    SpecNode& early = Early("CATDrwDimLinesEarly");
    AddBlock(early, "DimMath", needs);
    AddBlock(early, "ExtensionLine", {0, 0, 0, 0, 0, 0, visible[0], visible[1]});
    return DimensionOf(early, early);
  };
  const std::pair<SpecNode&, Two> cases[] = {{lines({1, 2}, {1, 1}), {1, 0}},
                                             {lines({2, 1}, {1, 1}), {0, 1}},
                                             {lines({1, 1}, {0, 1}), {0, 1}},
                                             {lines({}, {1, 1}), {1, 1}}};
  for (const auto& [feature, shown] : cases) {
    const auto extension = Get(Made<CKvDrwDimension>(feature), &CKvDrwDimension::GetExtensionLine);
    Two answer{};
    EXPECT_EQ(extension->GetInts6And7(answer[0], answer[1]), CKV_DONE);
    EXPECT_EQ(answer, shown) << feature.Id();
  }
}

TEST_F(DrawingAnnotations, ADimensionHasAMainAndADualValue) {
  SpecNode &lines = Early("CATDrwDimLinesEarly"), &early = Early("CATDrwDimValueEarly");
  AddBlock(lines, "ExtensionLine", {0x0A141E00, 0, 0, 0, 0, 1}, {0.5});
  AddBlock(lines, "Funnel", {1, 2}, {3, 4, 5});
  AddBlock(early, "DimValInst", {0, 0, 2}, {}, {"main", "dual"});
  AddBlock(early, "DimValStyle", {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 1, 0});
  AddBlock(early, "DimValCompMain", {255, 0, 2, 3, 4}, {0.01, 5, 0, 0.8},
           {"Font", "a", "b", "", "d", "e", "f", "", ""});
  AddBlock(early, "DimValCompDual", {0, 0, 2, 3}, {}, {"", "", "", "", "", "", "", ""});
  AddBlock(early, "DimTolDual", {0, 0, 0, 2}, {0.1, -0.2}, {"H7"});
  const auto& dimension = Made<CKvDrwDimension>(DimensionOf(lines, early));
  EXPECT_EQ(Get(dimension, &CKvDrwDimension::GetInstanceCode), 7);
  EXPECT_EQ(Get(dimension, &CKvDrwDimension::GetStyleMode), 2);
  const auto value = Get(dimension, &CKvDrwDimension::GetDimensionValue);
  const auto extension = Get(dimension, &CKvDrwDimension::GetExtensionLine);
  made_.clear();

  using Component = CKvDrwDimComponent;
  const auto text = Get(*value, &Component::GetText);
  EXPECT_EQ(Get(*value, &Component::GetValueText), "main");
  EXPECT_FALSE(Get(*value, &Component::GetTolerance));
  EXPECT_EQ(Get(*Get(*value, &Component::GetFormat), &CKvDrwDimFormat::GetFormatInt3), 3);
  EXPECT_THAT(Get(*text, &CKvDrwDimText::GetTexts1To4), ::testing::ElementsAre("a", "b", "", "d"));
  EXPECT_EQ(Get(*text, &CKvDrwDimText::GetTextStyle), (DrwTextStyle{.bold = 1,
                                                                    .underline = 1,
                                                                    .fontName = "Font",
                                                                    .height = 5,
                                                                    .color = KvRgb{},
                                                                    .scale = 80,
                                                                    .spacing = 20}));

  const auto dual = Get(*value, &CKvDrwDimensionValue::GetDualComponent);
  ASSERT_TRUE(dual);
  const auto tolerance = Get(*dual, &Component::GetTolerance);
  ASSERT_TRUE(tolerance);
  EXPECT_EQ(Get(*dual, &Component::GetValueText), "dual");
  EXPECT_EQ(Get(*tolerance, &CKvDrwDimTolerance::GetSecondValue), -0.2);
  EXPECT_THAT(Get(*tolerance, &CKvDrwDimTolerance::GetToleranceTexts), ::testing::ElementsAre("H7", ""));
  // Its block is one integer and one text short.
  EXPECT_EQ(Get(*Get(*tolerance, &CKvDrwDimTolerance::GetFormat), &CKvDrwDimFormat::GetFormatInt3), 1);
  EXPECT_TRUE(Get(*Get(*dual, &Component::GetText), &CKvDrwDimText::GetTexts5And6).empty());

  KvRgb color;
  double real = 0;
  extension->GetLineColor(color, real);
  EXPECT_EQ(color, (KvRgb{10, 20, 30}));
  EXPECT_EQ(Get(*Get(*extension, &CKvDrwDimExtLine::GetFunnel), &CKvDrwDimFunnel::GetFunnelDouble2), 5);
}

TEST_F(DrawingAnnotations, AThreadShowsItsTextInPlaceOfItsDiameter) {
  const auto hole = [&](std::int32_t mode, const char* thread) -> SpecNode& {
    SpecNode& early = Early("CATDrwDimValueEarly");
    AddBlock(early, "DimValInst", {0, 0, mode}, {}, {"20", "0.8"});
    AddBlock(early, "DimValStyle", {0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0});
    for (const char* name : {"DimValCompMain", "DimValCompDual"})
      AddBlock(early, name, {}, {}, {"", "", "", "", "", "<DIAMETER>", "", "", ""});
    return DimensionOf(early, early).Texts("StringValue", {thread});
  };
  const std::tuple<SpecNode&, std::string, std::string> cases[] = {
      {hole(0, "M3"), "M3", ""}, {hole(0, ""), "", "<DIAMETER>"}, {hole(1, "M3"), "20", "<DIAMETER>"}};
  const auto signOf = [](const CKvDrwDimComponent& component) {
    return Get(*Get(component, &CKvDrwDimComponent::GetText), &CKvDrwDimText::GetTexts5And6).at(0);
  };
  for (const auto& [feature, text, sign] : cases) {
    const auto value = Get(Made<CKvDrwDimension>(feature), &CKvDrwDimension::GetDimensionValue);
    EXPECT_EQ(Get(*value, &CKvDrwDimComponent::GetValueText), text);
    EXPECT_EQ(signOf(*value), sign);
    const auto dual = Get(*value, &CKvDrwDimensionValue::GetDualComponent);
    EXPECT_EQ(Get(*dual, &CKvDrwDimComponent::GetValueText, text == "20" ? CKV_DONE : CKV_NOTHING),
              text == "20" ? "0.8" : "");
    EXPECT_EQ(signOf(*dual), "<DIAMETER>");
  }
}

TEST_F(DrawingAnnotations, ADimensionWithoutItsObjectsGivesDefaults) {
  const auto& dimension =
      Made<CKvDrwDimension>(Feature(drafting_type::kDimension).Links("DimensionEarly", {Early("Other")}));
  const auto value = Get(dimension, &CKvDrwDimension::GetDimensionValue);
  const auto line = Get(dimension, &CKvDrwDimension::GetDimensionLine);
  Get(*value, &CKvDrwDimensionValue::GetValue, CKV_OBJECT_MISSING);
  Get(*value, &CKvDrwDimensionValue::GetAngle, CKV_NOTHING);
  EXPECT_FALSE(Get(*value, &CKvDrwDimComponent::GetText, CKV_OBJECT_MISSING));
  EXPECT_EQ(Get(*Get(*value, &CKvDrwDimComponent::GetFormat), &CKvDrwDimFormat::GetFormatInt4), -1);
  EXPECT_EQ(Get(*line, &CKvDrwDimensionLine::GetLineInt9), 1);
  std::pair<std::int32_t, std::int32_t> ends;
  EXPECT_EQ(line->GetEndInts(ends.first, ends.second), CKV_OBJECT_MISSING);
  EXPECT_EQ(ends, std::pair(1, 0));
}

}  // namespace
}  // namespace norvlumo::testing
