/*
 * Converts between the bytes of Windows code pages and UTF-16 in both directions and compares with
 * known pairs. The result can be absent: an empty text gives an empty text, but an unsupported
 * page, or input that can't be converted whole, gives no result.
 */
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
  // One character of two bytes, then two of one byte each: three UTF-16 units become four bytes.
  EXPECT_EQ(Utf16ToCodePage(u"\u65E5\\\uFF76", 932), "\x93\xFA\\\xB6");
  EXPECT_EQ(Utf16ToCodePage(u"", 1250), "");
  EXPECT_FALSE(Utf16ToCodePage(u"a", 65001));
  EXPECT_FALSE(Utf16ToCodePage(u"\u0416", 1252)) << "a letter that the page lacks";
}

// A mark may follow it, and makes another letter of it.
TEST(CodePages, TheLastLetterOfHebrewAndVietnameseStays) {
  // Each row must hold in both directions. In the last one the byte F2 is a dot below, which joins
  // the letter before it: three bytes, two letters.
  struct {
    int page;
    const char* bytes;
    std::u16string_view text;
  } cases[] = {
      {1255, "\xF9\xEC\xE9", u"\u05E9\u05DC\u05D9"},
      {1255, "\xE9\xC4", u"\uFB1D"},
      {1255, "\xF9\xCC\xD1", u"\uFB2C"},
      {1258, "L\xEA", u"L\u00EA"},
      {1258, "L\xEA\xF2", u"L\u1EC7"},
  };
  for (const auto& [page, bytes, text] : cases) {
    EXPECT_EQ(CodePageToUtf16(bytes, page), text) << bytes;
    EXPECT_EQ(Utf16ToCodePage(text, page), bytes) << bytes;
  }
}

}  // namespace
}  // namespace norvlumo::platform
