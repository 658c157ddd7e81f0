#include "norvlumo/platform/code_pages.h"

#include <gtest/gtest.h>

namespace norvlumo::platform {
namespace {

TEST(CodePages, ConvertsKnownPagesOnly) {
  EXPECT_EQ(CodePageToUtf16("\xE9\x80", 1252), u"\u00E9\u20AC");
  EXPECT_EQ(CodePageToUtf16("\x93\xFA", 932), u"\u65E5");
  EXPECT_EQ(CodePageToUtf16("", 1250), u"");
  EXPECT_FALSE(CodePageToUtf16("a", 65001));
  EXPECT_FALSE(CodePageToUtf16("\x81", 932)) << "a lead byte alone";
  EXPECT_EQ(Utf16ToCodePage(u"\u00E9\u20AC", 1252), "\xE9\x80");
  EXPECT_EQ(Utf16ToCodePage(u"\u65E5\\\uFF76", 932), "\x93\xFA\\\xB6");
  EXPECT_EQ(Utf16ToCodePage(u"", 1250), "");
  EXPECT_FALSE(Utf16ToCodePage(u"a", 65001));
  EXPECT_FALSE(Utf16ToCodePage(u"\u0416", 1252)) << "a letter that the page lacks";
}

}  // namespace
}  // namespace norvlumo::platform
