// No host can write a drawing, so these are made in memory.
#include <cstring>
#include <numbers>
#include <sstream>

#include "examples/draw_sheet/dimension_layout.h"
#include "examples/draw_sheet/sheet_drawing.h"
#include "tests/reader/drawing/made_drawing.h"

namespace norvlumo::testing {
namespace {

using namespace drawing;
using namespace KvDimensionType;
using std::numbers::pi;

using Points = std::vector<DrwPoint>;

class LaidOutDimensions : public MadeDrawing {
protected:
  struct Stored {
    std::int32_t type = kDistance;
    DrwPoint start{}, end{};
    double value = 0, moved = 0, lift = 2;
    std::int32_t unit = KvNumberFormat::kMillimetres, smallestPart = 1;
    double step = 0.001;
    std::vector<std::string_view> texts = {};  // before, behind, "R" or the like
    std::array<double, 2> limits{};            // of a tolerance
    std::int32_t tolerance = 1;                // its format
    double aboveGeometry = 10;                 // how high the line lies
    std::array<std::int32_t, 2> needs{1, 1};   // of extension lines
    std::array<double, 2> gaps{}, excesses{};  // of them, on the paper
  };

  // Angles are about the origin. Characters are 4 high, and so 3.5 wide.
  std::vector<DimensionLayout> LayOutAll(const std::vector<Stored>& dimensions, double scale = 1) {
    std::vector<SpecNode*> nodes;
    for (const Stored& stored : dimensions) nodes.push_back(&Dimension(stored));
    const CKvDrwDocument& document = Open();
    std::vector<DimensionLayout> layouts;
    for (SpecNode* node : nodes) {
      const auto layout = LayOut(CKvDrwDimension({**node, document}), {.divisor = 1 / scale});
      layouts.push_back(layout.value());
    }
    return layouts;
  }

private:
  SpecNode& Dimension(const Stored& stored) {
    const auto& [type, start, end, measured, moved, lift, unit, smallestPart, step, texts, limits, tolerance,
                 aboveGeometry, needs, gaps, excesses] = stored;
    SpecNode &lines = Early("CATDrwDimLinesEarly"), &value = Early("CATDrwDimValueEarly");
    AddBlock(lines, "DimMath", {needs[0], needs[1]},
             {start[0], start[1] - aboveGeometry, end[0], end[1] - aboveGeometry, 0, 0, start[0], start[1],
              end[0], end[1], 0, 0, measured});
    AddBlock(lines, "ExtensionLine", {0, 0, 0, 0, 0, 0, 1, 1},
             {0, 0, 0, gaps[0], gaps[1], excesses[0], excesses[1], 0});
    AddBlock(value, "DimValInst", {0, 0, 0}, {0, moved, lift});
    AddBlock(value, "DimValStyle", {0, 0, 0, 0, 0, 2, 0, 0, 0, 0, 0, 0});
    std::vector<std::string_view> all;
    if (!texts.empty()) all = {"", texts[0], texts[1], "", "", texts[2], "", "", ""};
    AddBlock(value, "DimValCompMain", {0, 0, 1, unit, smallestPart}, {step, 4, 0, 1}, all);
    AddBlock(value, "DimTolMain", {0, 0, 0, limits[1] != 0 ? tolerance : 0}, {limits[0], limits[1]},
             {"H7", "g6"});
    return DimensionOf(lines, value, type);
  }
};

TEST_F(LaidOutDimensions, ShowTheirValuesInTheirUnits) {
  using namespace KvNumberFormat;
  struct Case {
    std::int32_t unit;
    double value;
    const char* text;
    double step = 0.001;
    std::int32_t smallestPart = 1;
  };
  constexpr double kDegree = pi / 180;
  const Case cases[] = {
      {kMillimetres, 1500, "1500"},
      {kMillimetres, 38.104, "38.1", 0.01},
      {kMillimetresWithComma, 1500.5, "1500,5"},
      {kInches, 38.1, "1.500"},
      {kInches, 53.974999999, "2.13", 0.01},
      {kFeetAndInches, 457.2, "18\""},
      {kFeetAndInches, 12.7, "0.5\"", 0.01},
      {kFeetAndInches, 12.7, "0\"", 1, 2},
      {kAnsiMillimetres, 1000, "1000.00", 0.01},
      {kAnsiMillimetres, 38.1, "38.10", 0.01},
      {kAnsiMillimetres, 38.1, "38", 1},
      {kDegrees, 22.5 * kDegree, "22.5°"},
      {kDegrees, 63.434 * kDegree, "63.43°", 0.01, 3},
      {kDegrees, 22.51 * kDegree, "22.5166667°", 1, 2},
      {kDegrees, 22.504 * kDegree, "22.5038889°", 1, 1},
      {kDegreesWithComma, 22.5 * kDegree, "22,5°"},
      {kAnsiDegrees, 22.5 * kDegree, "22.50°", 0.01, 3},
      {kRadians, 1.5, "1.5"},
      {kLengthInMillimetres, 1500, "1500"},
      {kLengthInInches, 38.1, "1.5\""},
      {kDecimalDegrees, 22.5 * kDegree, "22.5°"},
      {kDegreesMinutesSeconds, 22.5 * kDegree, "22.5°"},
      {kFeetInches, 12.7, "0.5\"", 0.01},
      {kMicrons, 1.5, "1500"},
      {kPlainMillimetres, 1500, "1500"},
      {kCentimetres, 1500, "150"},
      {kMetres, 1500, "1.5"},
      {kKilometres, 1500, "0.002"},
      {kPlainInches, 38.1, "1.5"},
      {kPlainFeetAndInches, 457.2, "18\""},
      {kGrades, 22.5 * kDegree, "25"},
      {kGrades + 1, 1500, "1500?"},
      {0, 1500, "1500?"},
  };
  std::vector<Stored> dimensions;
  for (const auto& [unit, value, text, step, smallestPart] : cases)
    dimensions.push_back({.value = value, .unit = unit, .smallestPart = smallestPart, .step = step});
  const auto layouts = LayOutAll(dimensions);
  for (std::size_t i = 0; i < layouts.size(); ++i)
    EXPECT_EQ(layouts[i].texts.at(0).characters, cases[i].text) << cases[i].unit << ' ' << cases[i].value;
}

TEST(AValueOnItsLine, LeavesOneThatIsTooShortUnlessItWasMoved) {
  struct Case {
    ValueOnLine value;
    double place;
  };
  constexpr double kHalfScale = 0.5;
  const Case cases[] = {
      {{kDistance, 0, kHalfScale, 13, 10}, 6.5},
      {{kDistance, 0, kHalfScale, 12.9, 10}, -10},
      {{kDistance, 1e-14, kHalfScale, 12.9, 10}, -10},
      {{kDistance, 2, kHalfScale, 12, 10}, 7},
      {{kDiameterBetweenLines, 0, kHalfScale, 4, 10}, -10},
      {{kDiameterOfCylinder, 0, kHalfScale, 4, 10}, -10},
      {{kLength, 0, kHalfScale, 4, 10}, 14},
      {{kLength, 2, kHalfScale, 4, 10}, 1},
      {{kDiameter, 0, kHalfScale, 4, 10}, 14},
      {{kDiameter, 0, kHalfScale, 40, 10}, 20},
      {{kRadius, 0, kHalfScale, 4, 10}, 2},
      {{kRadius, -1e-14, kHalfScale, 4, 10}, 2},
      {{kRadius, 5, kHalfScale, 4, 10}, 14},
      {{kOtherRadius, 0, kHalfScale, 4, 10}, 2},
      {{kOtherRadius, -12, kHalfScale, 4, 10}, 11},
      {{kAngle, 0, kHalfScale, 4, 10}, 2},
      {{kAngle, -8, kHalfScale, 4, 10}, -2},
  };
  for (const auto& [value, place] : cases)
    EXPECT_DOUBLE_EQ(PlaceOf(value), place) << value.type << ' ' << value.moved << ' ' << value.lineLength;
}

TEST_F(LaidOutDimensions, HaveTheirValuesWhereTheyAreStored) {
  // On the paper, all is half as large.
  struct Case {
    Stored stored;
    DrwPoint place;
  };
  const double shift = 20 * pi / 12;  // of 15 degrees
  const auto at = [](double degrees) {
    return DrwPoint{10 * std::cos(degrees * pi / 180), 10 * std::sin(degrees * pi / 180)};
  };
  const Case cases[] = {
      // "20" is 7 wide.
      {{kDistance, {0, 0}, {20, 0}, 20, 4}, {7, 0}},
      {{kDistance, {0, 0}, {0, 18}, 18}, {0, -8.5}},
      {{kLength, {0, 0}, {20, 0}, 20, 4}, {3, 0}},
      {{kRadius, {0, 0}, {20, 0}, 20, 0}, {5, 0}},
      {{kRadius, {0, 0}, {20, 0}, 20, 5}, {18.5, 0}},
      {{kRadius, {0, 0}, {0, -20}, 20, -12}, {0, -18.5}},
      {{kOtherRadius, {0, 0}, {20, 0}, 20, -2}, {11.5, 0}},
      {{kAngle, {20, 0}, {0, 20}, pi / 2, 0}, at(45)},
      {{kAngle, {20, 0}, {0, 20}, pi / 2, shift}, at(60)},
      {{kAngle, {20, 0}, {0, 20}, pi / 2, -shift}, at(30)},
      {{kAngle, {0, 20}, {20, 0}, pi / 2, shift}, at(30)},
      {{kAngle, {0, 20}, {20, 0}, pi / 2, -shift}, at(60)},
      {{kAngle, {20, 0}, {0, 20}, 1.5 * pi, -shift}, at(240)},
      {{kAngle, {0, 20}, {0, -20}, pi, 0}, at(180)},
  };
  std::vector<Stored> dimensions;
  for (const Case& one : cases) dimensions.push_back(one.stored);
  const auto layouts = LayOutAll(dimensions, 0.5);
  for (std::size_t i = 0; i < layouts.size(); ++i)
    EXPECT_THAT(layouts[i].place, IsAt(cases[i].place[0], cases[i].place[1])) << i;
}

TEST_F(LaidOutDimensions, StandInTheMiddleOfTheNumberWithWhatBelongsToIt) {
  struct Case {
    Stored stored;
    std::vector<DimensionLayout::Text> texts;
  };
  const auto on60 = [](double value, std::vector<std::string_view> texts, std::array<double, 2> limits = {},
                       std::int32_t tolerance = 1) {
    return Stored{
        .end = {60, 0}, .value = value, .texts = std::move(texts), .limits = limits, .tolerance = tolerance};
  };
  const Case cases[] = {
      {on60(10, {"2x", "", "<DIAMETER>"}), {{"2xØ10", 4, -3.5}}},
      {on60(63, {"(", ")", ""}), {{"(63", 4, -1.75}, {")", 4, 5.25}}},
      {on60(5, {"", " TYP", "R"}), {{"R5", 4, 0}, {" TYP", 4, 10.5}}},
      {on60(10, {"", "", ""}, {-0.1, 0.1}, 2), {{"10", 4, -8.75}, {" ±0.1", 4, 3.5}}},
      {on60(10, {"", "", ""}, {-0.1, 0.1}, 1), {{"10", 4, -6.125}, {" ±0.1", 2.8, 3.5}}},
      {on60(10, {"", " H", ""}, {-0.1, 0.2}, 3),
       {{"10", 4, -12.25}, {" +0.2 -0.1", 2.8, 3.5}, {" H", 4, 19.25}}},
      {on60(10, {"2x", "", "<DIAMETER>"}, {0, 0.015}, 8), {{"2xØ10", 4, -14}, {" H7/g6", 4, 5.25}}},
      {on60(10, {"", "", ""}, {0, 0.015}, 17), {{"10", 4, -5.25}, {" H7/g6", 2, 3.5}}},
      {on60(10, {"", "", ""}, {0, 0.015}, 21), {{"10", 4, -22.75}, {" H7/g6 +0.015", 4, 3.5}}},
  };
  std::vector<Stored> dimensions;
  for (const Case& one : cases) dimensions.push_back(one.stored);
  const auto layouts = LayOutAll(dimensions);
  for (std::size_t i = 0; i < layouts.size(); ++i) {
    const auto& expected = cases[i].texts;
    EXPECT_THAT(layouts[i].place, IsAt(30, 0)) << i;
    ASSERT_EQ(layouts[i].texts.size(), expected.size()) << i;
    for (std::size_t j = 0; j < expected.size(); ++j) {
      const auto& [characters, height, middleToTheRight] = layouts[i].texts[j];
      EXPECT_EQ(characters, expected[j].characters);
      EXPECT_DOUBLE_EQ(height, expected[j].height) << characters;
      EXPECT_NEAR(middleToTheRight, expected[j].middleToTheRight, 1e-9) << characters;
    }
  }
}

TEST_F(LaidOutDimensions, DrawTheirLinesOnToWhatStandsBeyondAnEnd) {
  const std::vector<std::string_view> twice{"2x", "", ""};
  const double radius = 20;
  const auto onArc = [&](double angle) {
    return DrwPoint{radius * std::cos(angle), radius * std::sin(angle)};
  };
  struct Case {
    Stored stored;
    DrwPoint first, last;
  };
  const Case cases[] = {
      {{.end = {40, 0}, .value = 10}, {0, 0}, {40, 0}},
      {{.end = {5, 0}, .value = 10}, {-12, 0}, {5, 0}},
      {{.end = {5, 0}, .value = 10, .texts = twice}, {-19, 0}, {5, 0}},
      // It is read from the left, so "2x" stands on the side of the second end.
      {{.start = {5, 0}, .value = 10, .texts = twice}, {17, 0}, {0, 0}},
      {{.end = {0, 40}, .value = 10, .moved = 30, .texts = twice}, {0, 0}, {0, 53.5}},
      {{kAngle, onArc(0), onArc(1), 1, radius}, onArc(0), onArc(1.5 + 1.75 / radius)},
      {{kAngle, onArc(0), onArc(1), 1, -radius}, onArc(-0.5 - 1.75 / radius), onArc(1)},
  };
  std::vector<Stored> dimensions;
  for (const Case& one : cases) dimensions.push_back(one.stored);
  const auto layouts = LayOutAll(dimensions);
  for (std::size_t i = 0; i < layouts.size(); ++i) {
    const auto& [stored, first, last] = cases[i];
    ASSERT_EQ(layouts[i].lines.size(), 3) << "with two extension lines";
    EXPECT_THAT(layouts[i].lines[2].front(), IsAt(first[0], first[1])) << i;
    EXPECT_THAT(layouts[i].lines[2].back(), IsAt(last[0], last[1])) << i;
  }
}

TEST_F(LaidOutDimensions, InterruptTheirLinesWithWhatStandsInThem) {
  const auto layouts = LayOutAll({{.end = {40, 0}, .value = 10, .lift = 0, .texts = {"2x", "", ""}}});
  ASSERT_EQ(layouts[0].lines.size(), 4);
  EXPECT_THAT(layouts[0].lines[2].back(), IsAt(9, 0));
  EXPECT_THAT(layouts[0].lines[3].front(), IsAt(24, 0));
}

TEST_F(LaidOutDimensions, HaveExtensionLinesFromTheirGapsToBeyondTheLine) {
  const auto stored = [](double aboveGeometry, std::array<std::int32_t, 2> needs = {1, 1}) {
    return Stored{
        .end = {80, 0}, .aboveGeometry = aboveGeometry, .needs = needs, .gaps = {1, 2}, .excesses = {3, 4}};
  };
  // On the paper, all but gaps and excesses is half as large.
  const auto layouts = LayOutAll({stored(10), stored(-10), stored(3), stored(10, {2, 1})}, 0.5);
  const std::vector<Points> expected[] = {{{{0, -4}, {0, 3}}, {{40, -3}, {40, 4}}},
                                          {{{0, 4}, {0, -3}}, {{40, 3}, {40, -4}}},
                                          {{{0, -0.5}, {0, 3}}},
                                          {{{40, -3}, {40, 4}}}};
  for (std::size_t i = 0; i < layouts.size(); ++i) {
    ASSERT_EQ(layouts[i].lines.size(), expected[i].size() + 1) << "with the dimension line";
    for (std::size_t j = 0; j < expected[i].size(); ++j)
      for (const std::size_t end : {0, 1})
        EXPECT_THAT(layouts[i].lines[j][end], IsAt(expected[i][j][end][0], expected[i][j][end][1])) << i;
  }
}

class DrawnViews : public MadeDrawing {
protected:
  std::string Draw(SpecNode& view) {
    SpecNode& sheet = Plain().Links("ViewList", {view});
    CKvDrwDocument& document = Open();
    ::testing::internal::CaptureStdout();
    DrawSheet(document, CKvDrwSheet(*sheet.operator->(), document));
    return ::testing::internal::GetCapturedStdout();
  }
};

TEST_F(DrawnViews, GiveLinesTheDashesAndTheWidthOfTheirNumbers) {
  const std::pair<const char*, const char*> cases[] = {
      {"0200180101", R"(stroke-width="0.13" stroke-dasharray="none")"},
      {"0200180508", R"(stroke-width="2.6" stroke-dasharray="7 1 1 1 1 1")"},
      {"0200180709", R"(stroke-width="0.13" stroke-dasharray="2 1 10 1")"},
      {"0200180802", R"(stroke-width="0.35" stroke-dasharray="none")"}};
  SpecNode& view = Plain();
  for (const auto& [style, look] : cases)
    view.Lists(Sketched(spec_type::kSketchLine, {0, 0, 1, 0, 0, 5, 1}).Record("VPLine", style));
  const std::string svg = Draw(view);
  std::size_t at = 0;
  for (const auto& [style, look] : cases) {
    at = svg.find("stroke-width", at);
    ASSERT_NE(at, std::string::npos) << style;
    EXPECT_EQ(svg.substr(at, std::strlen(look)), look) << style;
    ++at;
  }
}

class DrawnTexts : public DrawnViews {
protected:
  std::string Draw(const std::vector<CKvSpecObject*>& texts) {
    return DrawnViews::Draw(Plain().Links("DrwDressUp", {Plain().Links("DrwTextList", texts)}));
  }
};

TEST_F(DrawnTexts, GiveEachLineTheLooksOfItsFirstRun) {
  const char* rtf = R"({{\fonttbl{\f1 SSS4;}}{\colortbl\red0\green0\blue0;})"
                    R"({\qr\fs9000\f1\cf1 }{\qc\fs4000\f1\cf1 middle}{\ql\fs2000\f1\cf1  small\par})"
                    R"({\qr\fs3000\f1\cf1 \par}{\qr\fs3000\f1\cf1 right\par}{\ql\fs2000\f1\cf1 left}})";
  SpecNode &hanging = Feature(drafting_type::kText).Texts("RTFString", {rtf}),
           &standing = Feature(drafting_type::kText).Texts("RTFString", {rtf}).Ints("AnchorPos", {23});
  struct Line {
    double right, below, size;
    char anchor[10], text[40];
  };
  std::vector<Line> lines;
  SpecNode& withoutCharacters = Feature(drafting_type::kText).Reals("WrappingWidth", {30});
  std::istringstream svg(Draw({withoutCharacters, hanging, standing}));
  for (std::string written; std::getline(svg, written);) {
    Line line{};
    if (std::sscanf(written.c_str(),
                    "<text transform=\"translate(0 0) rotate(%*f)\" x=\"%lf\" y=\"%lf\" "
                    "font-family=\"monospace\" font-size=\"%lf\" text-anchor=\"%9[a-z]\" "
                    "xml:space=\"preserve\">%39[^<]",
                    &line.right, &line.below, &line.size, line.anchor, line.text) == 5)
      lines.push_back(line);
  }

  struct Case {
    const char *text, *anchor;
    double right, below, height;
  };
  // The first line is 31.5 wide.
  const Case cases[] = {{"middle small", "middle", 15.75, 1.39 * 4, 4},
                        {"right", "end", 31.5, 1.73 * (4 + 3) + 1.39 * 3, 3},
                        {"left", "start", 0, 1.73 * (4 + 3 + 3) + 1.39 * 2, 2}};
  ASSERT_EQ(lines.size(), 2 * std::size(cases));
  EXPECT_NEAR(lines.back().below, -(1.73 - 1.39) * 2, 0.2) << "on its anchor";
  for (std::size_t i = 0; i < std::size(cases); ++i) {
    EXPECT_STREQ(lines[i].text, cases[i].text);
    EXPECT_STREQ(lines[i].anchor, cases[i].anchor);
    EXPECT_NEAR(lines[i].right, cases[i].right, 1e-4) << cases[i].text;
    EXPECT_NEAR(lines[i].below, cases[i].below, 1e-4) << cases[i].text;
    EXPECT_NEAR(lines[i].size, 1.44 * cases[i].height, 1e-4) << cases[i].text;
  }
}

TEST_F(DrawnTexts, AreLeftOutWithWhatIsStoredAsNoNumber) {
  const char* rtf = R"({{\fonttbl{\f1 SSS4;}}{\colortbl\red0\green0\blue0;}{\ql\fs4000\f1\cf1 1}})";
  struct Case {
    std::string_view lost;
    std::int32_t frame = KvTextFrame::kRectangle;
  };
  std::vector<CKvSpecObject*> texts;
  for (const auto& [lost, frame] : {Case{"XList"},
                                    {"AnnPositionX"},
                                    {"AnnPositionX", KvTextFrame::kCircle},
                                    {"AnnAngle"},
                                    {"WrappingWidth"}}) {
    const auto give = [&, &name = lost](SpecNode& node, const char* attribute) -> SpecNode& {
      return node.Reals(attribute, {attribute == name ? std::nan("") : 10});
    };
    SpecNode& text = Feature(drafting_type::kText).Texts("RTFString", {rtf});
    for (const char* attribute : {"AnnPositionX", "AnnAngle", "WrappingWidth"}) give(text, attribute);
    texts.push_back(text.Links("GlobalTextFrame", {Plain().Ints("DescriptNo", {frame})})
                        .Links("LeaderList", {give(Feature(drafting_type::kLeader, text), "XList")}));
  }
  const std::string svg = Draw(texts);
  EXPECT_THAT(svg, ::testing::Not(::testing::HasSubstr("nan")));
  // Of the first text all is drawn but its leader.
  for (const char* drawn : {"<text", "<polyline"}) {
    EXPECT_NE(svg.find(drawn), svg.npos) << drawn;
    EXPECT_EQ(svg.find(drawn), svg.rfind(drawn)) << drawn;
  }
}

TEST_F(DrawnTexts, StandInTheMiddlesOfTheirCircles) {
  const char* rtf = R"({{\fonttbl{\f1 SSS4;}}{\colortbl\red0\green0\blue0;}{\ql\fs4000\f1\cf1 1}})";
  const double halfWidth = 3.5 / 2, halfHeight = 1.7142856 * 4 / 2,
               radius = std::hypot(halfWidth, halfHeight);
  const std::pair<std::int32_t, DrwPoint> cases[] = {{21, {10 + radius, 20 - radius}}, {25, {10, 20}}};
  std::vector<CKvSpecObject*> texts;
  for (const auto& [anchor, center] : cases) {
    SpecNode& text = Feature(drafting_type::kText).Texts("RTFString", {rtf}).Ints("AnchorPos", {anchor});
    SpecNode& leader = Feature(drafting_type::kLeader, text).Reals("XList", {40}).Reals("YList", {center[1]});
    text.Links("GlobalTextFrame", {Plain().Ints("DescriptNo", {KvTextFrame::kCircle})});
    texts.push_back(
        text.Reals("AnnPositionX", {10}).Reals("AnnPositionY", {20}).Links("LeaderList", {leader}));
  }
  const std::string svg = Draw(texts);
  std::size_t at = 0;
  const auto next = [&](const char* name) {
    at = svg.find(name, at) + std::strlen(name);
    return std::strtod(svg.c_str() + at, nullptr);
  };
  for (const auto& [anchor, center] : cases) {
    SCOPED_TRACE(anchor);
    EXPECT_NEAR(next(" x=\""), center[0] - 10 - halfWidth, 1e-4);
    EXPECT_NEAR(next(" y=\""), 20 - center[1] - halfHeight + 1.39 * 4, 1e-4);
    EXPECT_NEAR(next("cx=\""), center[0], 1e-4);
    EXPECT_NEAR(next("cy=\""), -center[1], 1e-4);
    EXPECT_NEAR(next("r=\""), radius, 1e-4);
    EXPECT_EQ(next("points=\""), 40);
    EXPECT_NEAR(next(" "), center[0] + radius, 1e-4) << "where the leader ends";
  }
}

}  // namespace
}  // namespace norvlumo::testing
