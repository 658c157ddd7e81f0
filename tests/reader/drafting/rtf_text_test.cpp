#include "norvlumo/reader/drafting/rtf_text.h"

#include <gtest/gtest.h>

#include <utility>

namespace norvlumo {
namespace {

// Each character, then its flag.
std::string PairsOf(const KvSimpleText& text) {
  std::string pairs;
  for (std::size_t i = 0; i < text.text.size(); ++i) pairs.append({text.text[i], text.symbolFlags.at(i)});
  return pairs;
}

TEST(RtfText, GivesCharactersAndSymbolsAsPairs) {
  const std::pair<const char*, const char*> cases[] = {
      {"M6", "M060"},
      {R"({{\fonttbl{\f1SYM1;}}\dsindex-1\ql M})", "\0321"},
      {R"({{\fonttbl{\f1 SSS1;}}\dsindex-1\ql M})", "M0"},
      {R"({{\symb <DIAMETER>}{\symb <NONE>}8})", "D180"},
      {"{\xE2\x8C\x80\xB0\xC3\xB0}", "D1\0031\3030\2600"},
      {R"({a\par\'e9\{})", "a0\n0\3510{0"},
      {R"({{\*\unknown x}{\info y}z})", "z0"},
      {"{a}}b", "a0"},
      {"{{a", "a0"},
      {R"({a\'zzb})", "a0"},
      {R"({a\symb <DIAM)", "a0"},
      {R"({\bin99999999999 })", "}0"},
  };
  for (const auto& [rtf, pairs] : cases) EXPECT_EQ(PairsOf(ParseRTF(rtf)), pairs) << rtf;
}

TEST(RtfText, ResolvesTheStyleFromItsTables) {
  const TextStyleStruct style =
      ParseRTF(R"({{\fonttbl{\f1 A;}{\f10 B;}}{\colortbl\red1\green2\blue3;\red4\green5\blue6;})"
               R"(\qc{\b\i x}{\f2\cf2\b0\fs3500\charscalex800\expnd-200 y}})")
          .style;
  EXPECT_EQ(style.fontName, "B");
  EXPECT_EQ(style.color, (KvRgb{4, 5, 6}));
  EXPECT_EQ(style.justification, 2);
  EXPECT_EQ(style.bold, 0);
  EXPECT_EQ(style.italic, 1);
  EXPECT_EQ(style.height, 3.5);
  EXPECT_EQ(style.scale, 80);
  EXPECT_EQ(style.spacing, 0.2);
}

TEST(RtfText, GivesRunsSymbolsAndFramesWithAndWithoutColours) {
  for (const std::string colors : {R"(\red1\green2\blue3;)", ""}) {
    const FormattedText text =
        ParseFormattedText(R"({{\fonttbl{\f1 A;}}{\colortbl)" + colors +
                           R"(}{\ql\fs1000 abc}{\qr\fs2000 def}{\chbrdr\brdrst\dsbcir{\symb <DIAMETER>}}})");
    EXPECT_EQ(text.text, "abcdef\xE2\x8C\x80");
    ASSERT_EQ(text.runs.size(), 2u);
    EXPECT_EQ(text.runs[0].last, 2);
    EXPECT_EQ(text.runs[0].style.height, 1);
    EXPECT_EQ(text.runs[1].first, 3);
    EXPECT_EQ(text.runs[1].style.height, 2);
    ASSERT_EQ(text.symbols.size(), 1u);
    EXPECT_EQ(text.symbols[0].name, "DIAMETER");
    ASSERT_EQ(text.frames.size(), 1u);
    EXPECT_EQ(text.frames[0].first, 6);
    EXPECT_EQ(text.frames[0].last, 8);
    EXPECT_EQ(text.frames[0].kind, 3);
  }
}

TEST(RtfText, ASymbolHidesNoStyleThatEnds) {
  const FormattedText text = ParseFormattedText(
      R"({{\fonttbl{\f1 A;}}{\colortbl\red1\green2\blue3;}{\ql\f1\b a}{\ql\f1 \symb <DEPTH>}{\ql\f1 b}})");
  ASSERT_EQ(text.runs.size(), 2u);
  EXPECT_EQ(text.runs[0].last, 0);
  EXPECT_EQ(text.runs[1].style.bold, 0);
}

TEST(RtfText, ASymbolCountsAsTextOfItsGroup) {
  const std::string header = R"({{\fonttbl{\f1 A;}}{\colortbl\red1\green2\blue3;})";
  const FormattedText ended =
      ParseFormattedText(header + R"({\ql\f1\b \symb <DEPTH>}{\ql\f1\b \par}{\ql\f1 b}})");
  ASSERT_EQ(ended.runs.size(), 2u);
  EXPECT_EQ(ended.runs[0].last, 3);
  EXPECT_EQ(ended.runs[1].style.bold, 0);
  const FormattedText continued = ParseFormattedText(header + R"({\ql\f1 a}{\ql\f1 b\symb <DEPTH>}})");
  EXPECT_EQ(continued.runs.size(), 1u);
}

TEST(RtfText, LineBreaksAtTheEndMakeNoEmptyRuns) {
  const FormattedText text = ParseFormattedText(
      R"({{\fonttbl{\f1 A;}}{\colortbl\red1\green2\blue3;}{\ql\fs1000\f1 abc\par d\par}})");
  EXPECT_EQ(text.text, "abc\nd\n");
  ASSERT_EQ(text.runs.size(), 1u);
  EXPECT_EQ(text.runs[0].last, 5);
  EXPECT_EQ(text.runs[0].style.height, 1);
}

TEST(RtfText, ATextThatBreaksOffKeepsItsLastRun) {
  const FormattedText text = ParseFormattedText(R"({\ql\fs1000 abc}{\qr\fs2000 de)");
  ASSERT_EQ(text.runs.size(), 2u);
  EXPECT_EQ(text.runs[1].last, 4);
  EXPECT_EQ(text.runs[1].style.height, 2);
}

TEST(RtfText, EscapedCharactersEndNoRun) {
  const FormattedText text =
      ParseFormattedText(R"({{\fonttbl{\f1 A;}}{\colortbl\red1\green2\blue3;}{\ql\fs1000\f1 a\\b\{c\}}})");
  EXPECT_EQ(text.text, R"(a\b{c})");
  ASSERT_EQ(text.runs.size(), 1u);
  EXPECT_EQ(text.runs[0].last, 5);
  EXPECT_EQ(text.runs[0].style.height, 1);
}

}  // namespace
}  // namespace norvlumo
