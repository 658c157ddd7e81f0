/*
 * Checks that texts are counted and converted strictly: malformed input gives no value, nor does a
 * character beyond the basic plane.
 */
#include "norvlumo/format/utf8.h"

#include <gtest/gtest.h>

namespace norvlumo {
namespace {

TEST(Utf8, CountsWellFormedTextsOnly) {
  EXPECT_EQ(CountUtf8Characters(""), 0u);
  // Characters of one, two and three bytes.
  EXPECT_EQ(CountUtf8Characters("a\xC3\xA9\xE2\x82\xAC"), 3u);
  // Cut-off, stray, overlong and surrogate sequences are refused, and so is a well-formed one of
  // four bytes.
  for (const char* text : {"\xC3", "\xE2\x82", "\x80", "\xC1\xBF", "\xE0\x80\x80", "\xED\xA0\x80",
                           "\xF0\x9F\x98\x80", "a\xC3(", "\xFF"}) {
    EXPECT_FALSE(CountUtf8Characters(text)) << text;
  }
}

TEST(Utf8, ConvertsTheBasicPlaneOnly) {
  EXPECT_EQ(Utf16ToStrictUtf8(u"a\u00E9\u20AC"), "a\xC3\xA9\xE2\x82\xAC");
  EXPECT_FALSE(Utf16ToStrictUtf8(u"\U0001F600"));
  EXPECT_FALSE(Utf16ToStrictUtf8(std::u16string(1, char16_t{0xFFFF})));
}

}  // namespace
}  // namespace norvlumo
