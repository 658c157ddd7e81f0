// Values and lines of dimensions: made by hand, and those of real drawings, which are stored alike.
#include <numbers>

#include "norvlumo/reader/annotations/dimensions/drafted_dimension.h"
#include "tests/reader/annotations/made_set.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

using namespace KvDimensionType;
using Linear = CKvTPSLinearDimension;

// A line from (0, 5) to (10, 5) above what it measures; an angle is a quarter of a circle of radius 10.
struct LineChoices {
  // The defaults describe the plainest case, so that each test names only what it changes.
  int type = 1;
  int mode = 0;
  int lineCode = 0;
  // Without a value here the block with the offset isn't written at all, which is not the same as
  // an offset of 0.
  std::optional<double> offset = 2;
  int side = 0;
  int reference = 2, orientation = 0;
  bool isHalf = false;
  int display = 0;
  double funnel = 0;
};

// Builds the drafting objects behind a dimension from a few choices. Dimensions are read back by
// index in the order they were made, starting from 0.
class MadeDimensions : public MadeSet {
protected:
  struct Early {
    // References to the made nodes, so that a test can give them further blocks after Make.
    SpecNode& object;
    SpecNode& lines;
    SpecNode& value;
  };
  Early Make(const LineChoices& choices, int representation = 0, int furtherId = 0) {
    const Drawn drawn = Annotation("CATTPSDimension", "Made.1", {catalogs::kDrafting, "DrwDimension"});
    SpecNode& early = AddReference(*drafting_, "CATDrwDimensionEarly");
    SpecNode& lines = AddReference(*drafting_, "CATDrwDimLinesEarly");
    SpecNode& value = AddReference(*drafting_, "CATDrwDimValueEarly");
    drawn.feature.Links("DimensionEarly", {early}).Reals("AnnAngle", {0});
    Give(early, "DimInst", {{choices.type, 0}, {lines.Id(), value.Id(), furtherId}});
    const int code = choices.lineCode;
    // The line code is spread over the last two numbers: 0 gives 1 and 2, 1 gives 1 and 1, 2 gives
    // 2 and 1, 3 gives 2 and 2.
    Give(early, "DimStyle",
         {{52000, 0, 1, representation, 0, choices.isHalf, code / 2 + 1, code == 0 || code == 3 ? 2 : 1}});
    // The last real is the measured value: 10 for a length, a quarter turn in radians for an
    // angle. The four reals from the seventh on are the ends of the line, (0, 5) and (10, 5), or
    // (10, 0) and (0, 10) on the circle.
    Give(lines, "DimMath",
         {.ints = {1, 1},
          .reals = choices.type == kAngle
                       ? std::vector<double>{0, 0, 0, 0, 0, 0, 10, 0, 0, 10, 0, 0, std::numbers::pi / 2}
                       : std::vector<double>{0, 0, 10, 0, 0, 0, 0, 5, 10, 5, 0, 0, 10}});
    // Colours are packed with red in the highest byte: 0x0A141EFF is 10, 20, 30, followed by a
    // last byte that the colour leaves out.
    Give(lines, "DimLine",
         {.ints = {0, 0x0A141EFF, 0, 255, 255, 0, 0, 0, choices.side, 0, choices.mode, choices.orientation,
                   choices.reference, 3, 0, 0, 0},
          .reals = {0, 0, 0, 20, 0, 4, 30, 6}});
    Give(lines, "ExtensionLine", {{255, 0, 0, 0, 0, choices.funnel != 0, 1, 1}});
    Give(lines, "Funnel", {.ints = {0, 2}, .reals = {45, 10, choices.funnel}});
    Give(value, "DimValStyle", {{0, 2, 0, 0, 0, choices.display, 7, 8, 9, 1, 11, 12}});
    if (choices.offset) Give(value, "DimValInst", {.ints = {0, 0, 0}, .reals = {0, *choices.offset, 0}});
    return {drawn.object, lines, value};
  }
  std::unique_ptr<Linear> Dimension(int index = 0) { return Get<Linear>(KvTPSKind::kDimension, index); }

  struct Placed {
    LineChoices choices;
    // Along and across are the text offset, counted from the middle of the line.
    double along, across, lineAngle, textAngle;
    int anchor;
  };
  void ExpectPlaced(const std::vector<Placed>& cases) {
    // All cases are made before any is read, and case i is read as dimension i. A test must
    // therefore make no other dimension before it calls this.
    for (const Placed& one : cases) Make(one.choices);
    for (int i = 0; const Placed& one : cases) {
      const auto lines = Ask(*Dimension(i), &Linear::GetLines);
      // The anchor joins the others as a double so that one comparison covers them all; the small
      // tolerance is for the sums with pi.
      const std::array<double, 5> found{lines.textOffset[0], lines.textOffset[1], lines.lineAngle,
                                        lines.textAngle, double(lines.anchor)};
      EXPECT_THAT(found,
                  ::testing::Pointwise(::testing::DoubleNear(1e-9), {one.along, one.across, one.lineAngle,
                                                                     one.textAngle, double(one.anchor)}))
          << "case " << i;
      ++i;
    }
  }
};

TEST_F(MadeDimensions, TheValueIsPlacedByModeTypeAndLineCode) {
  // Half the length of the arc: a quarter of a circle of radius 10 is 5 * pi long. It takes the
  // place of the 5 that is half of the straight line. With line code 2 the text stands at 5 + 2 =
  // 7, and a funnel of 3 moves it on to 10; with mode 1 it stands at 5 + 4 = 9. Slanted lines lie
  // 30 degrees off the horizontal, hence 330, 210 and 30.
  constexpr double kHalfArc = 2.5 * std::numbers::pi;
  UseStandard("ISO");
  ExpectPlaced({
      {{}, -2, 0, 0, 0, 6},
      {{.offset = std::nullopt}, 0, 0, 0, 0, 6},
      {{.lineCode = 2}, 7, 0, 0, 0, 9},
      {{.lineCode = 2, .funnel = 3}, 10, 0, 0, 0, 9},
      {{.type = kLength, .lineCode = 2}, -7, 0, 0, 0, 3},
      {{.type = kDiameter, .lineCode = 2}, -7, 0, 0, 0, 3},
      {{.offset = 0, .display = 3}, 0, 15, 0, 0, 2},
      {{.type = kRadius}, -3, 0, 0, 0, 9},
      {{.type = kRadius, .lineCode = 3}, -7, 0, 0, 0, 3},
      {{.type = kAngle, .isHalf = true}, 2 - kHalfArc, 0, 0, 0, 3},
      {{.mode = 1, .side = 1}, 9, 2, 0, 0, 9},
      {{.mode = 1, .side = 2}, -9, -2, 0, 0, 3},
      {{.mode = 1, .side = 1, .orientation = 1}, 9, 2, 0, 270, 3},
      {{.mode = 1, .side = 1, .reference = 0}, 9, -2, 0, 0, 9},
      {{.type = kAngle, .mode = 1, .side = 2, .reference = 0}, -4 - kHalfArc, -2, 0, 0, 9},
      {{.type = kAngle, .mode = 1, .side = 2, .orientation = 2}, -4 - kHalfArc, 2, 0, 160, 9},
      {{.mode = 2}, 2, 0, 330, 0, 9},
      {{.type = kRadius, .mode = 2}, 2, 0, 210, 0, 3},
      {{.type = kRadius, .mode = 2, .lineCode = 3}, 2, 0, 30, 0, 9},
      {{.type = kOtherRadius, .mode = 2}, 2, 0, 210, 0, 3},
      {{.type = kOtherRadius, .mode = 2, .lineCode = 3}, 2, 0, 330, 0, 9},
      {{.type = kDiameter, .mode = 2, .lineCode = 3}, 2, 0, 210, 0, 3},
      {{.type = kDistance, .mode = 2, .isHalf = true}, 2, 0, 210, 0, 3},
      {{.type = kRadius, .mode = 3, .orientation = 2}, 6, 2, 210, 200, 3},
      {{.mode = 3, .reference = 1}, 6, -2, 330, 0, 9},
  });
}

TEST_F(MadeDimensions, StandardAndViewHaveTheirSay) {
  UseStandard("ASME");
  // The ratio of 2 doubles the distances that belong to the drawing's style but neither the line
  // nor a stored offset: in mode 1 the text moves from 5 + 4 = 9 to 5 + 8 = 13 and from 2 to 4
  // across, while the first case stays at -2. The anchors 5 and 8, where ISO has 6 and 9, come
  // from the standard.
  Give(*view_, "DisplayRatioBloc", {.reals = {2}});
  ExpectPlaced({{{}, -2, 0, 0, 0, 5},
                {{.mode = 1, .side = 1}, 13, 4, 0, 0, 8},
                {{.offset = 0, .display = 3}, 0, 30, 0, 0, 2}});
}

TEST_F(MadeDimensions, RecordsHoldWhatTheBlocksSay) {
  const Early early = Make({.type = 30});
  // The first text is the font name and not one of the value's texts, so the main value ends up
  // with none. The colour unpacks to 1, 2, 3, and the scale of 0.8 is reported as 80.
  Give(early.value, "DimValCompMain",
       {.ints = {0x010203FF, 0, 2, 7, 3}, .reals = {3.5, 1, 0, 0.8}, .texts = {"a"}});
  Give(early.value, "DimValCompDual", {.ints = {255, 0, 2, 14, 1}, .texts = {"", "", "c"}});
  Give(early.value, "DimTolMain", {.ints = {0, 0, 0, 2}, .reals = {0.1, -0.2}, .texts = {"H7"}});
  Give(early.value, "DimTolDual", {{0, 0, 0, 0}});
  const auto dimension = Dimension();
  EXPECT_EQ(Ask(*dimension, &Linear::GetDimensionType), kLength);
  const auto value = Ask(*dimension, &Linear::GetMainValue), dual = Ask(*dimension, &Linear::GetDualValue);
  // The 10 is the measured value from DimMath; this block only adds how it is shown. Bold and
  // italic, 11 and 12 below, are the last two numbers of DimValStyle.
  EXPECT_EQ(std::tuple(value.value, value.unit, value.shownParts, value.step, value.texts.size()),
            std::tuple(10.0, KvNumberFormat::kDegreesWithComma, 1, 3.5, 0U));
  EXPECT_EQ(value.letters, (TextStyleStruct{.bold = 11,
                                            .italic = 12,
                                            .fontName = "a",
                                            .height = 1,
                                            .color = KvRgb{1, 2, 3},
                                            .scale = 80,
                                            .spacing = 20,
                                            .strikeThrough = 1}));
  EXPECT_EQ(std::tuple(dual.shownParts, dual.letters.color, dual.texts.size()), std::tuple(2, KvRgb{}, 9U));
  const auto tolerance = Ask(*dimension, &Linear::GetMainTolerance);
  EXPECT_EQ(std::tuple(tolerance.index, tolerance.values[1], tolerance.texts[0]), std::tuple(1, -0.2, "H7"));
  // The dual block exists but holds only zeros, which reads as no tolerance.
  EXPECT_FALSE(Ask(*dimension, &Linear::GetDualTolerance).isPresent);
  const auto lines = Ask(*dimension, &Linear::GetLines);
  EXPECT_EQ(std::tuple(lines.firstSymbol.side, lines.secondSymbol.side, lines.firstSymbol.color),
            std::tuple(1, 2, KvRgb{10, 20, 30}));
  EXPECT_EQ(Ask(*dimension, &Linear::GetValueFrame), 1);
}

TEST_F(MadeDimensions, AChamferShowsTwoOfItsFourValues) {
  // The four lengths hang on a feature of their own, which the dimension reaches through the third
  // id of DimInst.
  const int values = Drafted({catalogs::kDrafting, "ConstraintDRW"})
                         .Links("values", {Length(1), Length(2), Length(3), Length(4)})
                         .Id();
  for (int representation = 1; representation <= 4; ++representation)
    Make({.type = kChamfer}, representation, values);
  // The representation picks the values: 1 shows the first alone, so the second number stays 0; 2
  // shows the first and third, 3 the first and fourth, 4 the second and third. The first pair is
  // spelled out because it sets the type for the braces after it.
  for (int i = 0; const auto& expected : {std::pair(1.0, 0.0), {1, 3}, {1, 4}, {2, 3}}) {
    const auto dimension = Dimension(i++);
    EXPECT_EQ(std::pair(Ask(*dimension, &Linear::GetMainValue).value,
                        Ask(*dimension, &Linear::GetChamferMainValue).value),
              expected);
  }
}

TEST_F(MadeDimensions, SizesAndPatternsAreToldByTheirSurfaces) {
  SpecNode& first = Ttrs(1);
  Give(first, "TTRSClass", {{0}});
  Give(first, "Nature", {{1, 0}});
  const int pattern = Ttrs(0, {first.Id(), Ttrs(1).Id()}).Id();
  // All three dimensions share one pattern of two surfaces, so only the numbers in DimensionBloc
  // can make their answers differ: 1 and 2 give a size, 2 and 0 a multiple, and 3 and 0 neither.
  for (const auto& kinds : {std::vector{1, 2}, {2, 0}, {3, 0}}) {
    SpecNode& dimension = Make({}).object;
    Give(dimension, "DimensionBloc", {kinds});
    Give(dimension, "TTRSBloc", {.ids = {pattern}});
  }
  EXPECT_TRUE(Ask(*Dimension(0), &Linear::GetSizeFlag));
  EXPECT_FALSE(Ask(*Dimension(1), &Linear::GetSizeFlag));
  EXPECT_TRUE(Ask(*Dimension(1), &Linear::GetMultipleFlag));
  // The query answers CKV_NOTHING, and the flag is the false that Ask started with.
  EXPECT_FALSE(Ask(*Dimension(2), &Linear::GetMultipleFlag, CKV_NOTHING));
}

TEST_F(MadeDimensions, OfCoordinatesAndWithoutLines) {
  const SpecType kUntold{catalogs::kDrafting, -1};
  Annotation("CATTPSCoordDim", "Made.1", kUntold)
      .feature.Links("SubtextList", {Drafted().Links("TextString", {Text("X=1")})})
      .Ints("AnchorPos", {24});
  // This one gets none of the objects that Make adds, so value and lines answer CKV_NOTHING and
  // the line mode CKV_OBJECT_MISSING.
  Annotation("CATTPSBasicDim");
  const auto coordinates = Get<CKvTPSCoordDimension>(KvTPSKind::kCoordDimension);
  // There are three places for texts however many are stored; those without a subtext are empty.
  EXPECT_THAT(Ask(*coordinates, &CKvTPSCoordDimension::GetTexts), ElementsAre("X=1", "", ""));
  std::int32_t anchor = 0;
  CKvTPSAnnotation::Position position;
  EXPECT_EQ(coordinates->GetPosition(anchor, position), CKV_DONE);
  EXPECT_EQ(anchor, 4);
  EXPECT_EQ(Ask(*coordinates, &CKvTPSDimension::GetDimensionKind), 3);
  Ask(*coordinates, &CKvTPSDimension::GetSemantic, CKV_NOTHING_TO_RESOLVE);
  Ask(*Dimension(), &CKvTPSDimension::GetSemantic, CKV_NOTHING);
  Ask(*Dimension(), &Linear::GetMainValue, CKV_NOTHING);
  Ask(*Dimension(), &Linear::GetLines, CKV_NOTHING);
  Ask(*Dimension(), &Linear::GetLineMode, CKV_OBJECT_MISSING);
}

TEST(RealDimensions, OfDrawingsHaveValuesThatFitTheirLines) {
  NORVLUMO_NEED_SAMPLES();
  std::map<std::string, int> seen;
  for (const std::string& path : Samples(".CATDrawing")) {
    SCOPED_TRACE(path);
    const WholeDocument document(path);
    const CKvSpecBlock* block = document.FindBlock("CATDrwCont");
    for (int i = 0; i < CKvSpecBlock::GetFeatureCount(block); ++i) {
      const tps::DraftedDimension dimension(CKvSpecBlock::GetFeature(block, i), block);
      // The container also holds features that aren't dimensions, and these are passed over.
      if (dimension.Objects().dimension == nullptr) continue;
      TPSDimensionValue value;
      TPSDimensionLines lines;
      ASSERT_EQ(dimension.ReadValue(tps::DraftedDimension::kMain, value), CKV_DONE);
      ASSERT_EQ(dimension.ReadLines({}, lines), CKV_DONE);
      // Catches wild numbers as well as NaN, for which the comparison is false.
      EXPECT_LT(std::hypot(lines.textOffset[0], lines.textOffset[1], lines.lineAngle + lines.textAngle), 1e6);
      EXPECT_THAT(lines.anchor, ::testing::AnyOf(2, 3, 6, 8, 9));
      const double length =
          std::hypot(lines.secondEnd[0] - lines.firstEnd[0], lines.secondEnd[1] - lines.firstEnd[1]);
      const double radius =
          std::hypot(lines.centre[0] - lines.firstEnd[0], lines.centre[1] - lines.firstEnd[1]);
      // An angle is stored in radians, and its line ends are joined by a chord, not by the arc.
      // With radius 10 and a quarter turn the chord is 2 * 10 * sin(pi / 4), about 14.14, the
      // distance from (10, 0) to (0, 10).
      const double expected =
          dimension.Type() == kAngle ? 2 * radius * std::sin(value.value / 2) : value.value;
      // A mismatch is only counted here, as the verdict falls on the totals. With no dimension at
      // all the last check fails too, since 0 is not greater than 0.
      ++seen[std::abs(length - expected) < 1e-3 ? "fitting" : "others"];
      ++seen["mode" + std::to_string(lines.placementMode)];
    }
  }
  for (const auto& [what, count] : seen) RecordProperty(what, count);
  // A line need not be as long as its value, but nearly all are.
  EXPECT_GT(seen["fitting"], 20 * seen["others"]);
}

}  // namespace
}  // namespace norvlumo::testing
