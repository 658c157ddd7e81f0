/*
 * Tests the drafting readers in two ways. DraftingTest builds small graphs of features by hand,
 * calls graph.Finish() and compares what the readers give with known values. The tests on real
 * samples have no such values, so they compare two readings of the same feature, or a count with
 * the list behind it. They also count what they met, so that samples lacking an expected kind of
 * feature make the test fail instead of passing unnoticed.
 */
#include <gtest/gtest.h>

#include "norvlumo/reader/drafting/datum_texts.h"
#include "norvlumo/reader/drafting/dimension_objects.h"
#include "norvlumo/reader/drafting/drafting_leader.h"
#include "norvlumo/reader/drafting/drafting_text.h"
#include "norvlumo/reader/drafting/rtf_text.h"
#include "norvlumo/reader/drafting/tolerance_boxes.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/reader/core/spec/spec_graph.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::drafting {
namespace {

using testing::SpecNode;

// Every test has a graph of its own. Nodes are made and filled first, and Finish comes before the
// first read.
struct DraftingTest : ::testing::Test {
  SpecNode& Feature(const SpecType& type = {catalogs::kDrafting, "DrwText"},
                    CKvSpecObject* father = nullptr) {
    return graph.Loose(type, father);
  }
  // The text is one link away: TextString leads to a literal, which holds it in an attribute
  // without a name.
  SpecNode& Subtext(const char* text) {
    return Feature().Links("TextString", {graph.Literal(4).Texts(nullptr, {text})});
  }
  testing::SpecGraph graph;
};

TEST_F(DraftingTest, AnchorsComeFromTheAttributesOfTheType) {
  SpecNode& text = Feature().Ints("HorzAnchor", {2}).Ints("AnchorPos", {23});
  SpecNode& beyond = Feature().Ints("HorzAnchor", {3});
  SpecNode& datum = Feature({catalogs::kDrafting, "DftDatumFeature"}).Ints("AnchorPos", {23});
  SpecNode& unnamed = Feature({catalogs::kDrafting, "DftDatumFeature"}).Ints("AnchorPos", {31});
  graph.Finish();
  const auto anchorOf = [](const Object* feature) {
    return std::pair(ReadAnchoredPosition(feature).anchor, ReadAnchoredPosition(feature).anchorKind);
  };
  // HorzAnchor decides for a text: 2 gives anchor 9, whatever AnchorPos says. The 3 of the next
  // feature is beyond the range and falls back to 1.
  EXPECT_EQ(anchorOf(text), std::pair(9, -1));
  EXPECT_EQ(anchorOf(beyond), std::pair(1, -1));
  // A datum feature goes by AnchorPos instead: 23 splits into anchor 3 and kind 2, while 31 names
  // no anchor and falls back to 1 and 0.
  EXPECT_EQ(anchorOf(datum), std::pair(3, 2));
  EXPECT_EQ(anchorOf(unnamed), std::pair(1, 0));
}

TEST_F(DraftingTest, TheFormsOfFramesReadWhatIsTheirs) {
  SpecNode& text = Feature()
                       .Ints("AnchorPos", {-5})
                       .Ints("TextGlobalParameter", {68 << 24 | 3})
                       .Links("GlobalTextFrame", {Feature().Ints("Fill", {1}).Reals("Margin1", {2})})
                       .Record("VPMesh",
                               "0404"
                               "0C0000"
                               "00"
                               "01010101"
                               "030A141E37");
  SpecNode& unset = Feature().Ints("TextGlobalParameter", {255});
  // An attribute without a value. The plain form passes over it, but a note reports
  // CKV_VALUE_MISSING.
  unset.Attribute("LineSpacing");
  graph.Finish();
  TextFrameStruct frame;
  ASSERT_EQ(ReadTextFrame(text, frame), CKV_DONE);
  EXPECT_EQ(std::tuple(frame.anchor, frame.anchorTens, frame.justification, frame.displayMode, frame.isShown),
            std::tuple(-5, 0, 3, 1, true));
  EXPECT_EQ(std::tuple(frame.fill, frame.fillColor, frame.fillTransparency, frame.margins[1]),
            std::tuple(1, KvRgb{10, 20, 30}, 200, 2.0));
  // The same frame is read into again and again, so each expected value that differs from the one
  // before, such as a fill that goes from 1 to -1, must have been written by the latest call.
  ReadTextFrame(text, frame, TextForm::kNote);
  EXPECT_EQ(frame.anchorTens, -1);
  ReadTextFrame(text, frame, TextForm::kCapture);
  EXPECT_EQ(std::tuple(frame.fill, frame.displayMode, frame.subscriptSize), std::tuple(-1, 1, 0.604));
  ReadTextFrame(text, frame, TextForm::kWeld);
  EXPECT_EQ(std::tuple(frame.fill, frame.displayMode, frame.subscriptSize), std::tuple(-1, 0, 0.0));
  // The anchor comes from the digits of the argument, 36 giving 6 and 3, and not from the node's
  // AnchorPos of -5.
  ReadSymbolFrame(text, 36, frame);
  EXPECT_EQ(std::tuple(frame.anchor, frame.anchorTens, frame.frameType), std::tuple(6, 3, 81));

  EXPECT_EQ(ReadTextFrame(unset, frame), CKV_DONE);
  EXPECT_FALSE(frame.isShown);
  EXPECT_EQ(ReadTextFrame(unset, frame, TextForm::kNote), CKV_VALUE_MISSING);
  EXPECT_EQ(ReadTextFrame(nullptr, frame), CKV_OBJECT_MISSING);
}

TEST_F(DraftingTest, TextsGiveTheirSlantToTheirRunsAndNotesTellWhatTheyLack) {
  SpecNode& text = Feature()
                       .Texts("RTFString", {R"({{\colortbl\red1\green2\blue3;}{\ql\fs2000 abc}})"})
                       .Reals("CharSlant", {15})
                       .Ints("TextGlobalParameter", {1 << 16});
  SpecNode& empty = Feature().Texts("RTFString", {});
  SpecNode& withoutAngle = Feature();
  withoutAngle.Attribute("AnnAngle");
  graph.Finish();
  TextDataStruct data;
  TextStyleStruct style;
  ASSERT_EQ(ReadTextData(text, {}, data, style), CKV_DONE);
  std::vector<TPSTextRun> runs;
  data.formatted->GetRuns(runs);
  ASSERT_EQ(runs.size(), 1u);
  // The RTF says nothing of a slant, so the 15 can only have reached the run from CharSlant, by
  // way of the style.
  EXPECT_EQ(runs[0].style, style);
  EXPECT_EQ(std::tuple(data.text, style.slant, style.globalFlag), std::tuple("abc", 15.0, 1));
  // No string at all is fine for a plain text, which then has no formatted text; the same node
  // read as a note is a wrong value.
  EXPECT_EQ(ReadTextData(empty, {}, data, style), CKV_DONE);
  EXPECT_FALSE(data.formatted);
  EXPECT_EQ(ReadTextData(empty, {}, data, style, TextForm::kNote), CKV_WRONG_VALUE);
  EXPECT_EQ(ReadTextData(withoutAngle, {}, data, style), CKV_VALUE_MISSING);
}

TEST_F(DraftingTest, AStoredStyleHasItsColourInTheHighBytes) {
  SpecNode& datum =
      Feature().Links("TextStyle", {Feature().Ints("Color", {0x11223344})}).Ints("GlobalTextScoring", {2});
  graph.Finish();
  TextStyleStruct style;
  ASSERT_EQ(ReadTextStyle(datum, kR11, true, style), CKV_DONE);
  // Of 0x11223344 the three high bytes make the colour: 0x11 is 17, 0x22 is 34 and 0x33 is 51. The
  // low byte 0x44 is no part of it.
  EXPECT_EQ(std::tuple(style.color, style.strikeThrough, style.height, style.scale),
            std::tuple(KvRgb{17, 34, 51}, 1, -1.0, 100.0));
  // The node still holds GlobalTextScoring 2, but read for the older release it gives no
  // strike-through.
  ReadTextStyle(datum, kR10, false, style);
  EXPECT_EQ(std::pair(style.strikeThrough, style.scale), std::pair(0, 0.0));
}

TEST_F(DraftingTest, ALeaderTakesItsOffsetsFromItsFather) {
  SpecNode& owner =
      Feature(drafting_type::kOldDatumTarget).Ints("LeaderDeltaPos", {2, 2}).Reals("LeaderDelta", {0.5, 0.7});
  SpecNode& feature =
      Feature({catalogs::kDrafting, "DrwLeader"}, owner)
          .Ints("AnchorPoint", {2})
          .Ints("SymbolType", {31})
          .Ints("SymbolTypeTail", {18})
          .Reals("XList", {1, 2, 3})
          .Reals("YList", {4, 5, 6})
          .Links("LeaderList", {Feature().Ints("AnchorPoint", {2}), Feature().Ints("AnchorPoint", {9})});
  graph.Finish();
  const Leader leader(feature);
  LeaderStartStruct start;
  double delta = 0;
  std::int32_t symbol = 0, tail = 0;
  leader.GetStartPoint(start);
  leader.GetAnchorDelta(-2, delta);
  leader.GetSymbolType(symbol);
  leader.GetTailSymbolType(tail);
  // Both offsets stand only on the father: 0.5 is the first entry of its LeaderDelta and 0.7 the
  // second. The symbols 31 and 18 come out as -1 and 1.
  EXPECT_EQ(std::tuple(start.anchorDelta, delta, symbol, tail), std::tuple(0.5, 0.7, -1, 1));
  Leader::Pair point{};
  // Points are counted from the second entry of the lists, as the first is the start. So point 1
  // is the third pair, (3, 6), and point 2 is already out of range.
  EXPECT_EQ(leader.GetPoint(point, 1), CKV_DONE);
  EXPECT_EQ(point, (Leader::Pair{3, 6}));
  EXPECT_EQ(leader.GetPoint(point, 2), CKV_OUT_OF_RANGE);
  const Object* child = nullptr;
  leader.GetChild(child, point, 0);
  // The first child's AnchorPoint of 2 leads to the second pair, (2, 5).
  EXPECT_EQ(point, (Leader::Pair{2, 5}));
  // An AnchorPoint of 9 is past the three pairs; the child is still found, and its point is (0,
  // 0).
  EXPECT_EQ(leader.GetChild(child, point, 1), CKV_DONE);
  EXPECT_EQ(point, (Leader::Pair{0, 0}));
}

TEST_F(DraftingTest, BoxesRunOnFromRowToRow) {
  SpecNode& frame =
      Feature().Ints("BoxNumber", {3, 2, INT32_MAX, 1}).Texts("StringList", {"a", "b", "c", "d", "e"});
  graph.Finish();
  const ToleranceBoxes boxes(frame);
  const char* rtf = nullptr;
  // Row 1 starts after the 3 boxes of row 0, so its box 1 is string 3 + 1 = 4, counted from 0: the
  // "e".
  EXPECT_EQ(boxes.FindBoxText(1, 1, rtf), CKV_DONE);
  EXPECT_STREQ(rtf, "e");
  // String 3 exists, but it belongs to row 1: a box must lie within its own row.
  EXPECT_EQ(boxes.FindBoxText(0, 3, rtf), CKV_OUT_OF_RANGE);
  // Row 3 starts after 3 + 2 + INT32_MAX boxes, more than 32 bits with a sign can hold. The box is
  // there by the count of its row but has no string, so the call succeeds with a null text.
  EXPECT_EQ(boxes.FindBoxText(3, 0, rtf), CKV_DONE);
  EXPECT_EQ(rtf, nullptr);
}

TEST_F(DraftingTest, TargetsHaveTheirTextsInEitherForm) {
  SpecNode& old = Feature(drafting_type::kOldDatumTarget)
                      .Links("SubtextList", {Subtext("4"), Subtext("A1")})
                      .Ints("HasDiameter", {1});
  SpecNode& lines =
      Feature(drafting_type::kDatumTarget).Texts("RTFString", {R"({{\symb <SQUARE>}8\par B\par 2})"});
  SpecNode& oneLine = Feature(drafting_type::kDatumTarget).Texts("RTFString", {"{B2}"});
  graph.Finish();
  std::string text;
  std::int32_t symbol = 0;
  ReadUpperText(old, text, symbol);
  EXPECT_EQ(std::pair(text, symbol), std::pair(std::string("4"), 1));
  // Everything before the last \par is the upper text. The square is reported as symbol 2 and
  // leaves the text itself.
  ReadUpperText(lines, text, symbol);
  EXPECT_EQ(std::pair(text, symbol), std::pair(std::string("8\nB"), 2));
  EXPECT_EQ(ReadUpperText(oneLine, text, symbol), CKV_OBJECT_MISSING);

  // For the model the lower text is all that follows the first line, "B" and "2"; for the drawing
  // it is the last line alone. A single line is a missing object to the model, but an empty text
  // to the drawing.
  const std::tuple<const Object*, DatumPlace, CKv_ERROR, const char*> cases[] = {
      {old, DatumPlace::kModel, CKV_DONE, "A1"},
      {old, DatumPlace::kDrawing, CKV_DONE, "A1"},
      {lines, DatumPlace::kModel, CKV_DONE, "B\n2"},
      {lines, DatumPlace::kDrawing, CKV_DONE, "2"},
      {oneLine, DatumPlace::kModel, CKV_OBJECT_MISSING, ""},
      {oneLine, DatumPlace::kDrawing, CKV_DONE, ""}};
  for (const auto& [feature, place, status, lower] : cases) {
    EXPECT_EQ(ReadLowerText(feature, place, text), status);
    // The string is used for all cases, so the empty results also show that the former text is
    // cleared, even when the call fails.
    EXPECT_EQ(text, lower);
  }
}

template <typename Visit>
void VisitRealFeatures(Visit visit) {
  for (const char* extension : {".CATDrawing", ".CATPart", ".CATProduct"}) {
    for (const std::string& path : testing::Samples(extension)) {
      SCOPED_TRACE(path);
      // The document lives for one turn of the loop, so a visitor must not keep the feature or the
      // block.
      const WholeDocument document(path);
      const Block* block = document.FindBlock("CATDrwCont");
      for (int i = 0; i < Block::GetFeatureCount(block); ++i) visit(Block::GetFeature(block, i), block);
    }
  }
}

// The formatted text with a place in the symbol font for each symbol.
void ExpectFormsAgree(const char* rtf) {
  const KvSimpleText simple = ParseRTF(rtf);
  // Texts that are empty or hold nothing but line ends are not compared.
  if (simple.text.find_first_not_of('\n') == std::string::npos) return;
  const FormattedText formatted = ParseFormattedText(rtf);
  std::string others = formatted.text, simpleOthers;
  // From the last symbol to the first, so that erasing one doesn't move those still to come. The
  // last position is part of the symbol, hence the + 1.
  for (auto symbol = formatted.symbols.rbegin(); symbol != formatted.symbols.rend(); ++symbol)
    others.erase(static_cast<std::size_t>(symbol->first),
                 static_cast<std::size_t>(symbol->last - symbol->first + 1));
  for (std::size_t i = 0; i < simple.text.size(); ++i) {
    // The flags run parallel to the bytes of the text: '0' marks ordinary text, and each '1' is
    // counted as one symbol below.
    if (simple.symbolFlags[i] == '0') simpleOthers += simple.text[i];
  }
  EXPECT_EQ(others, simpleOthers) << rtf;
  EXPECT_EQ(std::ssize(formatted.symbols), std::ranges::count(simple.symbolFlags, '1')) << rtf;
  EXPECT_EQ(ParseFormattedText(rtf, {}, TextEncoding::kSymbolFont).text, simple.text) << rtf;
}

TEST(RealDraftingTest, FeaturesAgreeWithThemselves) {
  NORVLUMO_NEED_SAMPLES();
  std::map<std::string, int> seen;
  VisitRealFeatures([&](const Object* feature, const Block* block) {
    for (int i = 0; i < Object::GetAttributeCount(feature); ++i) {
      const char* name = CKvSpecAttribute::GetName(Object::GetAttribute(feature, i));
      for (int j = 0; j < CountIn(feature, name, SpecValueKind::kString); ++j) {
        // Of all strings of a feature, those that open with two braces are taken for formatted
        // text.
        if (!TextOrEmpty(TextAt(feature, name, j)).starts_with("{{")) continue;
        ExpectFormsAgree(TextAt(feature, name, j));
        ++seen["strings"];
      }
    }
    for (const Object* leader : Object::GetReferencedObjects(feature, "LeaderList")) {
      std::int32_t count = 0;
      Leader(leader).GetPointCount(count);
      // The start is in the list but not in the count, so three entries in YList mean two points.
      EXPECT_EQ(count + 1, CountIn(leader, "YList", SpecValueKind::kDouble));
      ++seen["leaders"];
    }
    const ToleranceBoxes boxes(feature);
    int total = 0;
    for (int row = 0; row < boxes.RowCount(); ++row) total += boxes.BoxCount(row);
    // Features without boxes add up to 0 and are passed over. The others may not claim more boxes
    // than they have strings.
    if (total > 0) {
      EXPECT_LE(total, CountIn(feature, "StringList", SpecValueKind::kString));
      ++seen["tolerances"];
    }
    if (Object::IsOfType(feature, drafting_type::kOldDatum) ||
        Object::IsOfType(feature, drafting_type::kDatum)) {
      std::string label;
      EXPECT_EQ(ReadDatumLabel(feature, DatumPlace::kDrawing, label), CKV_DONE);
      EXPECT_FALSE(label.empty());
      ++seen["datums"];
    }
    if (Referenced(feature, "DimensionEarly") != nullptr) {
      const DimensionObjects objects = FindDimensionObjects(feature, block);
      EXPECT_TRUE(objects.lines && objects.value && objects.type >= 0);
      ++seen["dimensions"];
    }
  });
  // Each kind must have turned up at least once, or its checks above never ran.
  for (const char* what : {"strings", "leaders", "tolerances", "datums", "dimensions"}) {
    EXPECT_GT(seen[what], 0) << what;
    RecordProperty(what, seen[what]);
  }
}

TEST(RealDraftingTest, StandardsGiveTheirSettings) {
  NORVLUMO_NEED_SAMPLES();
  std::map<std::string, int> seen;
  for (const std::string& path : testing::Samples(".CATPart")) {
    // Searching the raw bytes first spares opening the parts that have no such set.
    if (testing::ReadWholeFile(path).find("CATTPSSet") == std::string::npos) continue;
    WholeDocument document(path);
    const Standard standard(document.FindBlock("CATDrwCont"), document.GetStdBlock().get());
    EXPECT_FALSE(standard.Name().empty()) << path;
    // A standard may lack this setting, so each part adds 0 or 1 and only the sum over all parts
    // has to be above 0.
    seen["reals"] += standard.RealSetting("Annotation.Roughness.ExtensionLine.Overrun").has_value();
    seen["choices"] += !standard.ChoiceSetting("Annotation.Roughness.ExtensionLine.LengthSymbol").empty();
    std::unique_ptr<CKvTPSFormattedText> formatted;
    std::string text;
    standard.Format(R"({{\colortbl}{\ql 8 by{\symb <DIAMETER>}}})", formatted);
    formatted->GetText(text);
    // The three bytes are U+2300, the diameter sign, in UTF-8.
    EXPECT_EQ(text, "8 by\xE2\x8C\x80") << path;
    seen["withSymbols"] += standard.Version() >= 90;
  }
  for (const auto& [what, count] : seen) RecordProperty(what, count);
  EXPECT_GT(seen["reals"], 0);
  EXPECT_GT(seen["choices"], 0);
}

}  // namespace
}  // namespace norvlumo::drafting
