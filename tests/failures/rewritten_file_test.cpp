#include "norvlumo/platform/rewritten_file.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <utility>

#include "tests/failures/failing_disk.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

class Rewriting : public ::testing::Test {
protected:
  Rewriting() { WriteWholeFile(path_, "earlier"); }

  ScratchDirectory folder_;
  std::string path_ = folder_.File("a");
  platform::RewrittenFile file_;
};

TEST_F(Rewriting, KeepsTheLinkToAFileAndItsPermissions) {
  constexpr auto kPrivate = std::filesystem::perms::owner_read | std::filesystem::perms::owner_write;
  std::filesystem::permissions(path_, kPrivate);
  std::filesystem::create_symlink("a", folder_.File("link"));
  ASSERT_TRUE(file_.Open(folder_.File("link")));
  std::fputs("new", file_.Content());
  EXPECT_EQ(ReadWholeFile(path_), "earlier");
  ASSERT_TRUE(file_.Commit());
  EXPECT_EQ(ReadWholeFile(path_), "new");
  EXPECT_EQ(std::filesystem::status(path_).permissions(), kPrivate);
  EXPECT_TRUE(std::filesystem::is_symlink(folder_.File("link")));
}

TEST_F(Rewriting, WritesOverAFileThatMayNotBeReplaced) {
  for (const auto& [callsLeft, call] : {std::pair{0, "open"}, {3, "rename"}}) {
    ASSERT_TRUE(file_.Open(path_));
    disk = {.callsLeft = callsLeft, .error = EACCES};
    std::fputs(call, file_.Content());
    EXPECT_TRUE(file_.Commit());
    EXPECT_EQ(std::exchange(disk, {}).failedCall, call);
    EXPECT_EQ(ReadWholeFile(path_), call);
  }
  std::filesystem::remove(path_);
  EXPECT_TRUE(folder_.IsEmpty());
}

}  // namespace
}  // namespace norvlumo::testing
