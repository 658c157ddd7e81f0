/*
 * Checks the callback that prints a traversal as an indented tree, and its separate stack of
 * levels. Start calls print and then deepen the indentation, End calls go back up before they
 * print, so both lines of a pair stand in the same column.
 */
#include "norvlumo/reader/core/base/ut_callback.h"

#include <gtest/gtest.h>

namespace {

constexpr char kTree[] =
    "Start<file>\n+-Start Preprocess\n| +-Start Part<P>\n| | +-Start Entity<E1>\n| | | |-Entity<F>\n"
    "| | +-End Entity<E1>\n| +-End Part<P>\n+-End Preprocess\nEnd<file>\n";

void Traverse(CUtCallback& callback) {
  callback.Start("file");
  callback.StartPreprocess();
  callback.StartPart("P");
  callback.StartEntity("E1");
  callback.VisitEntity("F");
  callback.EndEntity("E1");
  callback.EndPart("P");
  callback.EndPreprocess();
  callback.End("file");
}

TEST(UtCallback, PrintsTheTraversedTree) {
  for (const auto output : {CUtCallback::Output::kStream, CUtCallback::Output::kFormatted}) {
    CUtCallback callback(output);
    testing::internal::CaptureStdout();
    Traverse(callback);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), kTree);
  }
}

TEST(UtCallback, DepthMovesWithoutOutputAndBelowZero) {
  CUtCallback callback(CUtCallback::Output::kStream);
  testing::internal::CaptureStdout();
  // The depth falls to -1 here, which is why c, two starts later, still has no bar before it.
  // Reset then does the same for d.
  callback.EndPart("a");
  callback.StartPart("b");
  callback.StartPart("c");
  callback.Reset();
  callback.StartPart("d");
  EXPECT_EQ(testing::internal::GetCapturedStdout(),
            "+-End Part<a>\n+-Start Part<b>\n+-Start Part<c>\n+-Start Part<d>\n");
}

TEST(UtCallback, KeepsFiftyLevels) {
  CUtCallback callback(CUtCallback::Output::kNone);
  callback.PopLevel();
  EXPECT_EQ(callback.CountVisit(), 0);
  for (int level = 0; level < 50; ++level) EXPECT_EQ(callback.PushLevel(level), level);
  // PushLevel returns the number of levels held before the call. The 51st is not kept, so one pop
  // leaves 49.
  EXPECT_EQ(callback.PushLevel(50), 50);
  EXPECT_EQ(callback.CountVisit(), 50);
  callback.PopLevel();
  EXPECT_EQ(callback.PushLevel(7), 49);
}

}  // namespace
