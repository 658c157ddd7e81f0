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
}

}  // namespace
}  // namespace norvlumo::platform
