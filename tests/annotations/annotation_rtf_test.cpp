/*
 * Builds RTF from texts and properties and compares it character by character, then sends symbols
 * through the reader's parsers to see that they come back. The properties belong to the fixture,
 * which is made anew for each test, so a test can change the style without touching the others.
 * Expected strings are a head with fonts and colours, followed by groups of text.
 */
#include <gtest/gtest.h>

#include <limits>
#include <vector>

#include "norvlumo/format/engineering_symbols.h"
#include "norvlumo/reader/drafting/rtf_text.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

// The outermost brace stays open here, which is why each body that is appended ends with one
// closing brace more than its groups need.
constexpr const char* kHead = R"({{\fonttbl{\f1 Monospac821 BT;}}{\colortbl\red1\green20\blue255;})";

class AnnotationRtf : public ::testing::Test {
protected:
  // These three numbers come back as red1, green20 and blue255 in the head.
  AnnotationRtf() { properties_.textColor = {1, 20, 255}; }

  // The cast only fits the type of the field. Literals pass through here, and writing to one would
  // be undefined.
  KvWText Text(const char* text, bool isSymbol = false) { return {isSymbol, const_cast<char*>(text)}; }
  std::string Build(std::vector<KvWText> texts) {
    return CCatiaV5File::BuildAnnotationTextRtf(properties_, static_cast<int>(texts.size()), texts.data());
  }

  KvWTextProperties properties_;
};

// A line break closes its group with \par, while the step to the next text closes it without. So
// "A\n" gives two groups, the second one empty.
TEST_F(AnnotationRtf, EveryLineIsAGroupAndTheLastOneEndsNoParagraph) {
  const std::string head = kHead;
  EXPECT_EQ(Build({Text("AB")}), head + R"({\ql\fs200\f1\cf1 AB}})");
  EXPECT_EQ(Build({Text("A\nB")}), head + R"({\ql\fs200\f1\cf1 A\par}{\ql\fs200\f1\cf1 B}})");
  EXPECT_EQ(Build({Text("A"), Text("B")}), head + R"({\ql\fs200\f1\cf1 A}{\ql\fs200\f1\cf1 B}})");
  EXPECT_EQ(Build({Text("A\n")}), head + R"({\ql\fs200\f1\cf1 A\par}{\ql\fs200\f1\cf1 }})");
  EXPECT_EQ(Build({Text("")}), head + R"({\ql\fs200\f1\cf1 }})");
  // A backslash is doubled and each brace gets a backslash, or they would be read as RTF.
  EXPECT_EQ(Build({Text(R"(a\{b})")}), head + R"({\ql\fs200\f1\cf1 a\\\{b\}}})");
  EXPECT_EQ(Build({Text(nullptr)}), head + R"({\ql\fs200\f1\cf1 }})");
  EXPECT_EQ(Build({}), head + R"({\ql\fs200\f1\cf1 }})");
}

TEST_F(AnnotationRtf, CountsWithoutTexts) {
  const std::string none = Build({});
  EXPECT_EQ(CCatiaV5File::BuildAnnotationTextRtf(properties_, 3, nullptr), none);
  const KvWText text = Text("A");
  // The count decides: with -1 the A is left out although its pointer is valid.
  EXPECT_EQ(CCatiaV5File::BuildAnnotationTextRtf(properties_, -1, &text), none);
}

// A symbol is wrapped in a field and brings further fonts into the table: two in an annotation,
// one in a roughness. A roughness without symbols keeps the plain head.
TEST_F(AnnotationRtf, SymbolsAreFieldsWithFontsOfTheirOwn) {
  EXPECT_EQ(Build({Text("x\\", true)}),
            R"({{\fonttbl{\f1 Monospac821 BT;}{\f2 SYM2;}{\f3 SYM1;}}{\colortbl\red1\green20\blue255;})"
            R"({\field{\*\dsindex-3}{\fldrslt {\ql\fs200\f1\cf1 x\\}}}})");
  EXPECT_EQ(CCatiaV5File::BuildRoughnessRtf(properties_, {Text("x", true)}),
            R"({{\fonttbl{\f1 Monospac821 BT;}{\f2SYM2;}}{\colortbl\red1\green20\blue255;})"
            R"({\field{\*\dsindex-2}{\fldrslt {\ql\fs200\f1\cf1 x}}}})");
  EXPECT_EQ(CCatiaV5File::BuildRoughnessRtf(properties_, {Text("M")}),
            std::string(kHead) + R"({\ql\fs200\f1\cf1 M}})");
}

// What the reader gives can be written again: symbols by their places in V5's font, some of which are those
// of control characters.
TEST_F(AnnotationRtf, SymbolsByPlaceOrCharacter) {
  for (const EngineeringSymbol& symbol : kEngineeringSymbols) {
    // Without a code the symbol has no place to write.
    if (symbol.code == 0) continue;
    const std::string place(1, static_cast<char>(symbol.code)), character(symbol.utf8);
    // The plain letter and the two symbols give one flag per character, hence 011. ParseRTF
    // returns places in the font, ParseFormattedText the characters themselves.
    const std::string rtf = Build({Text("a"), Text(place.c_str(), true), Text(place.c_str(), true)});
    const KvSimpleText read = ParseRTF(rtf);
    EXPECT_EQ(read.text, "a" + place + place) << symbol.name;
    EXPECT_EQ(read.symbolFlags, "011") << symbol.name;
    EXPECT_EQ(ParseFormattedText(rtf).text, "a" + character + character) << symbol.name;
    // The letter of threads is also the place of another symbol.
    if (symbol.name != "THREADPREFIX") {
      // The builder also takes the character itself and writes its place.
      EXPECT_EQ(ParseRTF(Build({Text(character.c_str(), true)})).text, place) << symbol.name;
    }
  }
}

TEST_F(AnnotationRtf, StyleWords) {
  properties_.bold = properties_.italic = properties_.underline = true;
  // The size is written in thousandths: 3.5 becomes \fs3500.
  properties_.fontSize = 3.5;
  EXPECT_EQ(Build({Text("A")}), std::string(kHead) + R"({\ql\fs3500\f1\cf1\b\i\ul A}})");
  EXPECT_EQ(CCatiaV5File::BuildDatumTargetRtf(properties_, {Text("A"), Text(nullptr)},
                                              KvWDrwDatumTargetSymbolType{0}),
            std::string(kHead) + R"({\ql\fs3500\f1\cf1\b\i A\par}})");
}

// A thousand times either size is beyond an int, so the largest one, 2147483647, is written.
TEST_F(AnnotationRtf, SizesOfAnyKind) {
  for (const double size : {1e12, std::numeric_limits<double>::infinity()}) {
    properties_.fontSize = size;
    EXPECT_EQ(Build({Text("A")}), std::string(kHead) + R"({\ql\fs2147483647\f1\cf1 A}})");
  }
}

// Symbol 1 or 2 puts a group of its own in front; 0 and -1 add none. The upper text always gets a
// group that ends with \par, even when it is null, but the dimension gets one only if it is given.
// Row two therefore has three groups.
TEST_F(AnnotationRtf, DatumTargets) {
  struct {
    int symbol;
    const char* upperText;
    const char* dimension;
    const char* body;
  } cases[] = {
      {0, nullptr, nullptr, R"({\ql\fs200\f1\cf1 \par}})"},
      {1, "up\\", "{10}",
       R"({\ql\fs200\f1\cf1 \symb <DIAMETER>}{\ql\fs200\f1\cf1 up\\\par}{\ql\fs200\f1\cf1 \{10\}}})"},
      {2, "", nullptr, R"({\ql\fs200\f1\cf1 \symb <SQUARE>}{\ql\fs200\f1\cf1 \par}})"},
      {-1, "A", nullptr, R"({\ql\fs200\f1\cf1 A\par}})"},
  };
  for (const auto& target : cases) {
    EXPECT_EQ(CCatiaV5File::BuildDatumTargetRtf(properties_, {Text(target.upperText), Text(target.dimension)},
                                                KvWDrwDatumTargetSymbolType{target.symbol}),
              std::string(kHead) + target.body);
  }
}

}  // namespace
}  // namespace norvlumo
