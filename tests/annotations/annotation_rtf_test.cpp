#include <gtest/gtest.h>

#include <limits>
#include <vector>

#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

constexpr const char* kHead = R"({{\fonttbl{\f1 Monospac821 BT;}}{\colortbl\red1\green20\blue255;})";

class AnnotationRtf : public ::testing::Test {
protected:
  AnnotationRtf() { properties_.textColor = {1, 20, 255}; }

  KvWText Text(const char* text, bool isSymbol = false) { return {isSymbol, const_cast<char*>(text)}; }
  std::string Build(std::vector<KvWText> texts) {
    return CCatiaV5File::BuildAnnotationTextRtf(properties_, static_cast<int>(texts.size()), texts.data());
  }

  KvWTextProperties properties_;
};

TEST_F(AnnotationRtf, EveryLineIsAGroupAndTheLastOneEndsNoParagraph) {
  const std::string head = kHead;
  EXPECT_EQ(Build({Text("AB")}), head + R"({\ql\fs200\f1\cf1 AB}})");
  EXPECT_EQ(Build({Text("A\nB")}), head + R"({\ql\fs200\f1\cf1 A\par}{\ql\fs200\f1\cf1 B}})");
  EXPECT_EQ(Build({Text("A"), Text("B")}), head + R"({\ql\fs200\f1\cf1 A}{\ql\fs200\f1\cf1 B}})");
  EXPECT_EQ(Build({Text("A\n")}), head + R"({\ql\fs200\f1\cf1 A\par}{\ql\fs200\f1\cf1 }})");
  EXPECT_EQ(Build({Text("")}), head + R"({\ql\fs200\f1\cf1 }})");
  EXPECT_EQ(Build({Text(R"(a\{b})")}), head + R"({\ql\fs200\f1\cf1 a\\\{b\}}})");
  EXPECT_EQ(Build({Text(nullptr)}), head + "}");
  EXPECT_EQ(Build({}), head + "}");
}

TEST_F(AnnotationRtf, CountsWithoutTexts) {
  EXPECT_EQ(CCatiaV5File::BuildAnnotationTextRtf(properties_, 3, nullptr), std::string(kHead) + "}");
  const KvWText text = Text("A");
  EXPECT_EQ(CCatiaV5File::BuildAnnotationTextRtf(properties_, -1, &text), std::string(kHead) + "}");
}

TEST_F(AnnotationRtf, SymbolsAreFieldsWithFontsOfTheirOwn) {
  EXPECT_EQ(Build({Text("S\n\\", true)}),
            R"({{\fonttbl{\f1 Monospac821 BT;}{\f2 SYM2;}{\f3 SYM1;}}{\colortbl\red1\green20\blue255;})"
            R"({\field{\*\dsindex-3}{\fldrslt {\ql\fs200\f1\cf1 S}}}{\ql\fs200\f1\cf1 \par})"
            R"({\field{\*\dsindex-3}{\fldrslt {\ql\fs200\f1\cf1 \\}}}})");
  EXPECT_EQ(CCatiaV5File::BuildRoughnessRtf(properties_, {Text("S", true)}),
            R"({{\fonttbl{\f1 Monospac821 BT;}{\f2SYM2;}}{\colortbl\red1\green20\blue255;})"
            R"({\field{\*\dsindex-2}{\fldrslt {\ql\fs200\f1\cf1 S}}}})");
  EXPECT_EQ(CCatiaV5File::BuildRoughnessRtf(properties_, {Text("M")}),
            std::string(kHead) + R"({\ql\fs200\f1\cf1 M}})");
}

TEST_F(AnnotationRtf, StyleWords) {
  properties_.bold = properties_.italic = properties_.underline = true;
  properties_.fontSize = 3.5;
  EXPECT_EQ(Build({Text("A")}), std::string(kHead) + R"({\ql\fs3500\f1\cf1\b\i\ul A}})");
  EXPECT_EQ(CCatiaV5File::BuildDatumTargetRtf(properties_, {Text("A"), Text(nullptr)},
                                              KvWDrwDatumTargetSymbolType{0}),
            std::string(kHead) + R"({\ql\fs3500\f1\cf1\b\i A\par}})");
}

TEST_F(AnnotationRtf, SizesOfAnyKind) {
  for (const double size : {1e12, std::numeric_limits<double>::infinity()}) {
    properties_.fontSize = size;
    EXPECT_EQ(Build({Text("A")}), std::string(kHead) + R"({\ql\fs2147483647\f1\cf1 A}})");
  }
}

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
