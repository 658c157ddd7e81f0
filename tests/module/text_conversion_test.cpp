/*
 * Checks the conversion of UTF-16 text to UTF-8, the release of its result and the validation of
 * UTF-8 through the module of a running session. Both directions share one limit: characters of up
 * to three bytes pass, longer ones are refused.
 */
#include <gtest/gtest.h>

#include "tests/support/running_session.h"

namespace norvlumo::testing {
namespace {

class TextConversionTest : public ::testing::Test {
protected:
  // The session is declared first because module_ is initialised from it.
  RunningSession session_;
  CCatV5Module& module_ = session_.Module();
};

TEST_F(TextConversionTest, GivesTextsThatTheLibraryReleases) {
  // One byte for the letter, two for 0xE9 and three for 0x20AC make the length 6; the terminator
  // is not counted.
  const unsigned short text[] = {'a', 0xE9, 0x20AC, 0};
  unsigned char* utf8 = nullptr;
  EXPECT_EQ(module_.ConvertUnicodeToUTF8String(text, utf8), 6);
  ASSERT_STREQ(reinterpret_cast<char*>(utf8), "a\xC3\xA9\xE2\x82\xAC");
  EXPECT_EQ(module_.KvWMemoryFree(reinterpret_cast<void**>(&utf8)), 0);
  EXPECT_EQ(utf8, nullptr);
  // The release has set the pointer to null, so a second one finds nothing to do and still
  // succeeds.
  EXPECT_EQ(module_.KvWMemoryFree(reinterpret_cast<void**>(&utf8)), 0);
  EXPECT_EQ(module_.KvWMemoryFree(nullptr), 0);

  // Starts at the terminator. An empty text gives length 0 but still a string, which has to be
  // released.
  EXPECT_EQ(module_.ConvertUnicodeToUTF8String(text + 3, utf8), 0);
  EXPECT_STREQ(reinterpret_cast<char*>(utf8), "");
  module_.KvWMemoryFree(reinterpret_cast<void**>(&utf8));
}

TEST_F(TextConversionTest, RefusesWhatDocumentsCannotHold) {
  // Gives the result a non-null start, so that the check for null proves that a refusal resets it.
  unsigned char stale = 0;
  const unsigned short emoji[] = {'a', 0xD83D, 0xDE00, 0};
  const unsigned short byteOrderMark[] = {0xFFFE, 0};
  for (const unsigned short* text : {emoji, byteOrderMark, static_cast<const unsigned short*>(nullptr)}) {
    unsigned char* utf8 = &stale;
    EXPECT_EQ(module_.ConvertUnicodeToUTF8String(text, utf8), -6250);
    EXPECT_EQ(utf8, nullptr);
  }
}

TEST_F(TextConversionTest, TellsValidTexts) {
  const auto validate = [&](const char* text) {
    return module_.ValidateUTF8String(reinterpret_cast<const unsigned char*>(text));
  };
  for (const char* valid : {"", "part", "\xC2\xA9", "\xE2\x82\xAC", "\xEF\xBF\xBF"}) {
    EXPECT_EQ(validate(valid), 0) << valid;
  }
  // Over-long, surrogate, four bytes, cut short, no lead byte.
  for (const char* invalid :
       {"\xE0\x80\x80", "\xC1\xBF", "\xED\xA0\x80", "\xF0\x9F\x98\x80", "a\xC3", "\x80"}) {
    EXPECT_EQ(validate(invalid), -6251) << invalid;
  }
  EXPECT_EQ(validate(nullptr), -6251);
}

}  // namespace
}  // namespace norvlumo::testing
