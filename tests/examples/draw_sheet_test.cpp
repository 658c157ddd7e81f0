// No host can write a drawing, so these are made in memory, and the example is compiled into the test.
#include <sstream>

#include "tests/reader/drawing/made_drawing.h"

#define main MainOfDrawSheet
#include "examples/draw_sheet.cpp"
#undef main

namespace norvlumo::testing {
namespace {

using namespace drawing;

// What SVG says of a text.
struct Written {
  double x, y, right, below, size;
  char anchor[10], text[40];
};

class DrawnSheet : public MadeDrawing {
protected:
  struct Measure {
    std::int32_t code = KvDimensionType::kDistance;
    DrwPoint start{}, end{};
    double value = 0, shift = 0;
    std::int32_t unit = KvNumberFormat::kMillimetres;
  };
  // About the origin. Its characters are 4 high, and so 3.5 wide.
  SpecNode& Dimension(const Measure& measure) {
    const auto& [code, start, end, measured, shift, unit] = measure;
    SpecNode &lines = Early("CATDrwDimLinesEarly"), &value = Early("CATDrwDimValueEarly");
    AddBlock(lines, "DimMath", {}, {0, 0, 0, 0, 0, 0, start[0], start[1], end[0], end[1], 0, 0, measured});
    AddBlock(value, "DimValInst", {0, 0, 0}, {0, shift, 2});
    AddBlock(value, "DimValStyle", {0, 0, 0, 0, 0, 2, 0, 0, 0, 0, 0, 0});
    AddBlock(value, "DimValCompMain", {0, 0, 1, unit, 1}, {0.001, 4, 0, 1});
    return DimensionOf(lines, value, code);
  }

  std::vector<Written> Draw(const char* list, const std::vector<CKvSpecObject*>& annotations,
                            double scale = 1) {
    SpecNode& view = Plain().Links("DrwDressUp", {Plain().Links(list, annotations)});
    SpecNode& makeUp = Plain().Links("Scale", {Real(scale)});
    SpecNode& sheet = Plain().Links("ViewMU", {makeUp});
    CKvDrwDocument& document = Open();
    ::testing::internal::CaptureStdout();
    ViewPicture(document, CKvDrwView(*view.operator->(), *sheet.operator->(), makeUp, document), Paper(0, 0));
    std::istringstream svg(::testing::internal::GetCapturedStdout());

    std::vector<Written> texts;
    for (std::string line; std::getline(svg, line);) {
      Written one{};
      if (std::sscanf(line.c_str(),
                      "<text transform=\"translate(%lf %lf) rotate(%*f)\" x=\"%lf\" y=\"%lf\" "
                      "font-family=\"monospace\" font-size=\"%lf\" text-anchor=\"%9[a-z]\" "
                      "xml:space=\"preserve\">%39[^<]",
                      &one.x, &one.y, &one.right, &one.below, &one.size, one.anchor, one.text) == 7)
        texts.push_back(one);
    }
    return texts;
  }
};

TEST_F(DrawnSheet, ShowsAValueInItsUnit) {
  using namespace KvNumberFormat;
  struct Case {
    std::int32_t unit;
    double value;
    const char* text;
  };
  const Case cases[] = {
      {kMillimetres, 1500, "1500"},
      {kMillimetresWithComma, 1500, "1500"},
      {kInches, 38.1, "1.5"},
      {kFeetAndInches, 457.2, "1.5'"},
      {kAnsiMillimetres, 1500, "1500"},
      {kDegrees, kPi / 8, "22.5°"},
      {kDegreesWithComma, kPi / 8, "22.5°"},
      {kAnsiDegrees, kPi / 8, "22.5°"},
      {kRadians, 1.5, "1.5"},
      {kLengthInMillimetres, 1500, "1500"},
      {kLengthInInches, 38.1, "1.5\""},
      {kDecimalDegrees, kPi / 8, "22.5°"},
      {kDegreesMinutesSeconds, kPi / 8, "22.5°"},
      {kFeetInches, 457.2, "1.5'"},
      {kMicrons, 1.5, "1500"},
      {kPlainMillimetres, 1500, "1500"},
      {kCentimetres, 1500, "150"},
      {kMetres, 1500, "1.5"},
      {kKilometres, 1500, "0.002"},
      {kPlainInches, 38.1, "1.5"},
      {kPlainFeetAndInches, 457.2, "1.5'"},
      {kGrades, kPi / 8, "25"},
      {kGrades + 1, 1500, "1500?"},
      {0, 1500, "1500?"},
  };
  std::vector<CKvSpecObject*> dimensions;
  for (const Case& one : cases) dimensions.push_back(Dimension({.value = one.value, .unit = one.unit}));
  const std::vector<Written> texts = Draw("DimensionList", dimensions);
  ASSERT_EQ(texts.size(), std::size(cases));
  for (std::size_t i = 0; i < texts.size(); ++i) EXPECT_STREQ(texts[i].text, cases[i].text) << cases[i].unit;
}

TEST_F(DrawnSheet, HasValuesWhereTheirDimensionsPutThem) {
  using namespace KvDimensionType;
  // On the paper, all is half as large.
  struct Case {
    Measure measure;
    DrwPoint place;
  };
  const double shift = 20 * kPi / 12;  // of 15 degrees
  const auto at = [](double degrees) {
    return DrwPoint{10 * std::cos(degrees * kPi / 180), 10 * std::sin(degrees * kPi / 180)};
  };
  const Case cases[] = {
      {{kDistance, {0, 0}, {20, 0}, 20, 4}, {7, 0}},
      {{kLength, {0, 0}, {20, 0}, 20, 4}, {3, 0}},
      // "20" is 7 wide.
      {{kRadius, {0, 0}, {20, 0}, 20, 0}, {5, 0}},
      {{kRadius, {0, 0}, {20, 0}, 20, 5}, {18.5, 0}},
      {{kRadius, {0, 0}, {0, -20}, 20, -12}, {0, -18.5}},
      {{kOtherRadius, {0, 0}, {20, 0}, 20, -2}, {11.5, 0}},
      {{kAngle, {20, 0}, {0, 20}, kPi / 2, 0}, at(45)},
      {{kAngle, {20, 0}, {0, 20}, kPi / 2, shift}, at(60)},
      {{kAngle, {20, 0}, {0, 20}, kPi / 2, -shift}, at(30)},
      {{kAngle, {0, 20}, {20, 0}, kPi / 2, shift}, at(30)},
      {{kAngle, {0, 20}, {20, 0}, kPi / 2, -shift}, at(60)},
      {{kAngle, {20, 0}, {0, 20}, 1.5 * kPi, -shift}, at(240)},
  };
  std::vector<CKvSpecObject*> dimensions;
  for (const Case& one : cases) dimensions.push_back(Dimension(one.measure));
  const std::vector<Written> texts = Draw("DimensionList", dimensions, 0.5);
  ASSERT_EQ(texts.size(), std::size(cases));
  for (std::size_t i = 0; i < texts.size(); ++i) {
    EXPECT_NEAR(texts[i].x, cases[i].place[0], 1e-4) << i;
    EXPECT_NEAR(-texts[i].y, cases[i].place[1], 1e-4) << i;
  }
}

TEST_F(DrawnSheet, GivesEachLineOfATextTheLooksOfItsFirstRun) {
  const char* rtf = R"({{\fonttbl{\f1 SSS4;}}{\colortbl\red0\green0\blue0;})"
                    R"({\qr\fs9000\f1\cf1 }{\qc\fs4000\f1\cf1 middle}{\ql\fs2000\f1\cf1  small\par})"
                    R"({\qr\fs3000\f1\cf1 \par}{\qr\fs3000\f1\cf1 right\par}{\ql\fs2000\f1\cf1 left}})";
  SpecNode &hanging = Feature(kText).Texts("RTFString", {rtf}),
           &standing = Feature(kText).Texts("RTFString", {rtf}).Ints("AnchorPos", {23});
  const std::vector<Written> lines = Draw("DrwTextList", {hanging, standing});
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

}  // namespace
}  // namespace norvlumo::testing
