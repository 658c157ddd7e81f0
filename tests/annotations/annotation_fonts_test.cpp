/*
 * Looks up fonts by display name and compares file, code and number with a table, whose last rows
 * all expect the same font for names that have no exact match.
 */
#include "norvlumo/annotations/annotation_fonts.h"

#include <gtest/gtest.h>

namespace norvlumo {
namespace {

// Case and brackets count: Century Gothic is found with two closing brackets, but with one it
// gives number 176, as does arial with a small a.
TEST(AnnotationFonts, FoundByTheirExactName) {
  struct {
    const char* displayName;
    const char* fileName;
    const char* code;
    int number;
  } cases[] = {
      {"Arial (TrueType)", "arial.ttf", "A9NDZQ3M", 34},
      {"Wingdings 3 (TrueType)", "WINGDNG3.TTF", "A9NDZQ3M", 143},
      {"GOTH", "GOTH.font", "KZZQXX1J", 0},
      {"Century Gothic (TrueType))", "GOTHIC.TTF", "6DIPDQV4", 133},
      {"Century Gothic (TrueType)", "Monos.pfb", "1AA197QQ", 176},
      {"arial (TrueType)", "Monos.pfb", "1AA197QQ", 176},
      {"", "Monos.pfb", "1AA197QQ", 176},
  };
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.displayName);
    const AnnotationFont& font = FindAnnotationFont(expected.displayName);
    EXPECT_EQ(font.fileName, expected.fileName);
    EXPECT_EQ(font.code, expected.code);
    EXPECT_EQ(font.number, expected.number);
  }
}

}  // namespace
}  // namespace norvlumo
