#include "norvlumo/format/release_tags.h"

#include <gtest/gtest.h>

#include <iterator>

namespace norvlumo {
namespace {

// Readers take the last tag of the table that a text holds.
TEST(ReleaseTags, EveryVersionTextNamesItsRelease) {
  for (const Release release : kWrittenReleases) {
    int later = -1;
    for (int i = 0; i < std::ssize(kReleaseTags); ++i) {
      if (kVersionTexts[release].find(kReleaseTags[i]) != std::string_view::npos)
        later = int(std::ssize(kReleaseTags)) - 1 - i;
    }
    EXPECT_EQ(later, Number(kLastWritten) - Number(release)) << kVersionTexts[release];
  }
}

}  // namespace
}  // namespace norvlumo
