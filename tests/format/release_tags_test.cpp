#include "norvlumo/format/release_tags.h"

#include <gtest/gtest.h>

#include <iterator>

namespace norvlumo {
namespace {

// Readers take the last tag of the table that a text holds.
TEST(ReleaseTags, EveryVersionTextNamesItsRelease) {
  ASSERT_EQ(std::size(kReleaseTags), std::size_t(kFirstReleaseNumber + kReleaseCount - 1));
  for (const Release release : kWrittenReleases) {
    int number = 0;
    for (std::size_t i = 0; i < std::size(kReleaseTags); ++i) {
      if (kVersionTexts[release].find(kReleaseTags[i]) != std::string_view::npos) number = int(i) + 1;
    }
    EXPECT_EQ(number, kFirstReleaseNumber + IndexOf(release)) << kVersionTexts[release];
  }
}

}  // namespace
}  // namespace norvlumo
