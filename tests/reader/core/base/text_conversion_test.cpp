/*
 * Converts between UTF-8, UTF-16, UTF-32 and code pages, and fixes which malformed input passes,
 * is replaced or is refused. Lone surrogates pass on the way to UTF-8 but are refused when read
 * from it.
 */
#include "norvlumo/reader/core/base/text_conversion.h"

#include <gtest/gtest.h>

namespace {

constexpr char kFace[] = "\xF0\x9F\x98\x80";

TEST(TextConversion, PairsAndLoneSurrogatesPass) {
  EXPECT_EQ(WideToUtf8(u"A\u00E9\U0001F600"), std::string("A\xC3\xA9") + kFace);
  EXPECT_EQ(WideToUtf8(std::u16string{char16_t{0xD83D}, u'A'}),
            "\xED\xA0\xBD"
            "A");
  EXPECT_EQ(Utf8ToWide(kFace), u"\U0001F600");
  EXPECT_EQ(Utf8ToUtf32(kFace), U"\U0001F600");
}

TEST(TextConversion, ReplacesWhatWideTextDoesNotHold) {
  EXPECT_EQ(Utf32ToWide(std::u32string{0xD800, 0x110000, 'A'}),
            u"\uFFFD\uFFFD"
            u"A");
  EXPECT_EQ(Utf32ToUtf8(std::u32string{0xD800}), "\xED\xA0\x80");
  EXPECT_FALSE(Utf32ToUtf8(std::u32string{0x110000}));
}

TEST(TextConversion, RefusesIllegalUtf8) {
  // Overlong forms, a surrogate, values above U+10FFFF, a sequence cut short and a continuation
  // byte without a lead.
  for (const char* text : {"\xC0\x80", "A\xC0\x80", "\xE0\x9F\xBF", "\xED\xA0\x80", "\xF0\x8F\xBF\xBF",
                           "\xF4\x90\x80\x80", "\xF5\x80\x80\x80", "\xF0\x9F\x98", "\x80"}) {
    EXPECT_FALSE(Utf8ToWide(text)) << text;
  }
  EXPECT_EQ(Utf8ToWide(""), u"");
  // Only the first character is judged, so the illegal bytes after the A do not matter.
  EXPECT_TRUE(IsLegalUtf8Start("A\xC0\x80"));
  EXPECT_TRUE(IsLegalUtf8Start(""));
  EXPECT_FALSE(IsLegalUtf8Start("\xC0\x80"));
  EXPECT_FALSE(IsLegalUtf8Start(nullptr));
}

TEST(TextConversion, KnowsTheLegacyCodePages) {
  EXPECT_EQ(CodePageToUtf8("\x80", 1252), "\xE2\x82\xAC");
  EXPECT_FALSE(CodePageToUtf8("a", 65001));
  EXPECT_FALSE(CodePageToUtf8("a", 437));
}

}  // namespace
