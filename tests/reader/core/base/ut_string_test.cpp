/*
 * Fixes the behaviour of the string class where it differs from std::string: null pointers are
 * mostly ignored, accesses outside the text print a message and change nothing, and a zero byte
 * written into the text shortens it. Reads from streams are cut at a fixed length.
 */
#include "norvlumo/reader/core/base/ut_string.h"

#include <gtest/gtest.h>

#include <clocale>
#include <sstream>

namespace {

constexpr const char* kNull = nullptr;

TEST(UtString, NullIsEmptyOrIgnored) {
  CUtString text("abc");
  text = kNull;
  text += kNull;
  EXPECT_EQ(text, "abc");
  EXPECT_TRUE(CUtString(kNull).IsEmpty());
  EXPECT_EQ(CUtString() + kNull + "x", "x");
  // Null is not equal to the empty text but sorts below it.
  EXPECT_NE(CUtString(), kNull);
  EXPECT_GT(CUtString(), kNull);
  EXPECT_EQ(text.Find(kNull), -1);
}

TEST(UtString, FormatsTextsOfAnyLength) {
  EXPECT_EQ(CUtString("No. %d", -42), "No. -42");
  EXPECT_EQ(CUtString("%500.1f", 1.0).GetLength(), 500u);
  EXPECT_EQ(CUtString('x', -1), "");
  EXPECT_EQ(CUtString(u"wide"), "wide");
}

// The text may end after the first half of a pair.
TEST(UtString, TakesPairsOfSurrogatesAsOneCharacter) {
  // Copied, since a later setlocale call may overwrite the text it returned.
  const std::string before = std::setlocale(LC_CTYPE, nullptr);
  ASSERT_NE(std::setlocale(LC_CTYPE, "C.UTF-8"), nullptr);
  const char16_t halves[] = {u'a', 0xDC00, u'b', 0xD83D, 0};
  // The conversion depends on LC_CTYPE, so both texts must be made before the old locale is
  // restored.
  const CUtString pairs(u"\u20AC\U0001F600\U0010FFFFx"), lone(halves);
  std::setlocale(LC_CTYPE, before.c_str());
  EXPECT_EQ(pairs, "\u20AC\U0001F600\U0010FFFFx");
  // The stray second half becomes a question mark, and the unfinished pair at the end is dropped.
  EXPECT_EQ(lone, "a?b");
}

TEST(UtString, ReportsAccessesOutsideTheText) {
  CUtString text("abc");
  testing::internal::CaptureStdout();
  // The reference returned here must not be the terminator, or the write would leave the text
  // without its end.
  text[3] = 'x';
  EXPECT_EQ(text(7), '\0');
  EXPECT_EQ(std::as_const(text)[3], '\0');
  EXPECT_EQ(text(3, 1), "");
  EXPECT_EQ(testing::internal::GetCapturedStdout(),
            "Out of range in CUtString::operator[]\nOut of range in CUtString::operator()\n"
            "Out of range in CUtString::operator[] const\n"
            "Out of range in CUtString::operater()(size_t, size_t)\n");
  EXPECT_EQ(text, "abc");
}

TEST(UtString, AZeroByteEndsTheText) {
  CUtString text("abc");
  text[1] = '\0';
  EXPECT_EQ(text.GetLength(), 1u);
  text += "x";
  EXPECT_EQ(text, "ax");
}

TEST(UtString, Compares) {
  const CUtString text("abc");
  EXPECT_EQ(text.Compare("ABC"), 1);
  // A second argument of 0 ignores case; in Find it is the third.
  EXPECT_EQ(text.Compare("ABC", 0), 0);
  EXPECT_LT(text, "abcd");
  EXPECT_LT("\x7F", CUtString("\x80"));
  EXPECT_EQ(text.Find("bc", 3), -1);
  EXPECT_EQ(text.Find("BC", 0, 0), 1);
  EXPECT_EQ(text.Find(""), 0);
  EXPECT_EQ(text.ReverseFind('c'), 2);
}

TEST(UtString, TakesParts) {
  const CUtString text("abc");
  EXPECT_EQ(text.Left(5), "abc");
  EXPECT_EQ(text.Right(2), "bc");
  EXPECT_EQ(text.Mid(1, 10), "bc");
  EXPECT_EQ(text.Mid(1, -1), "");
  EXPECT_EQ(text.Mid(3), "");
  // Skips the first token and the separators right after it, but leaves later ones alone. A text
  // without a separator is used up entirely.
  EXPECT_EQ(CUtString("abc def  ghi").SkipToken(" "), "def  ghi");
  EXPECT_EQ(CUtString("  abc").SkipToken(" "), "abc");
  EXPECT_EQ(text.SkipToken(" "), "");
}

TEST(UtString, Edits) {
  const auto edited = [](const char* text, auto edit) {
    CUtString string(text);
    edit(string);
    return string;
  };
  // A count beyond the end is cut to the rest of the text, and a start beyond it appends.
  EXPECT_EQ(edited("abcdef", [](CUtString& s) { s.Replace(1, 99, "X"); }), "aX");
  EXPECT_EQ(edited("abcdef", [](CUtString& s) { s.Replace(10, 2, "X"); }), "abcdefX");
  EXPECT_EQ(edited("abcdef", [](CUtString& s) { s.Remove(1, 1); }), "acdef");
  EXPECT_EQ(edited("abcdef", [](CUtString& s) { s.Truncate(1); }), "a");
  // The inserted text is the string itself, so it must survive the move of its own characters.
  EXPECT_EQ(edited("abc", [](CUtString& s) { s.Insert(0, s); }), "abcabc");
  // Only the end is trimmed.
  EXPECT_EQ(edited("\t a ", [](CUtString& s) { s.Trim(); }), "\t a");
  EXPECT_EQ(edited("   ", [](CUtString& s) { s.Trim(); }), "");
  EXPECT_EQ(edited("abc", [](CUtString& s) { s.Reverse(); }), "cba");
}

TEST(UtString, ReplacingAllEnds) {
  struct Case {
    const char *text, *old, *replacement, *result;
  };
  for (const Case& c :
       {Case{"abb", "ab", "a", "a"}, Case{"aab", "ab", "ba", "baa"}, Case{"a.b.", ".", "..", "a..b.."},
        Case{"abc", "", "x", "abc"}, Case{"abc", nullptr, "x", "abc"}, Case{"abc", "b", nullptr, "ac"}}) {
    CUtString text(c.text);
    text.ReplaceAll(c.old, c.replacement);
    EXPECT_EQ(text, c.result);
  }
  CUtString feeding("aab");
  // Here each round makes new matches: aab, abbaa, bbaabaa, which contains aab again. The call
  // must still end, with a short text.
  feeding.ReplaceAll("ab", "bbaa");
  EXPECT_LT(feeding.GetLength(), 20u);
}

TEST(UtString, ConvertsToNumbers) {
  int number = 5;
  double real = 0;
  EXPECT_FALSE(CUtString("").ToInt(number));
  EXPECT_EQ(number, 5);
  EXPECT_FALSE(CUtString("12 ").ToInt(number));
  // The trailing space makes the call fail, yet the digits before it are stored.
  EXPECT_EQ(number, 12);
  EXPECT_TRUE(CUtString(" 1.5").ToDouble(real));
  EXPECT_EQ(real, 1.5);
}

TEST(UtString, ReadsWordsAndLinesOfBoundedLength) {
  std::istringstream stream(std::string(2500, 'x') + " next\nline");
  CUtString word;
  stream >> word;
  // One extraction takes at most 1999 characters and leaves the remaining 501 to the next.
  EXPECT_EQ(word.GetLength(), 1999u);
  stream >> word;
  EXPECT_EQ(word.GetLength(), 501u);
  word.ReadLine(stream);
  EXPECT_EQ(word, " next");
  word.ReadLine(stream, 'n');
  EXPECT_EQ(word, "li");
  std::istringstream longLine(std::string(2500, 'x'));
  EXPECT_FALSE(word.ReadLine(longLine));
  EXPECT_EQ(word.GetLength(), 1998u);
}

}  // namespace
