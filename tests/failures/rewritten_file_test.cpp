/*
 * Checks that a commit replaces a file's content as a whole or leaves the earlier content, in a
 * real scratch folder with a disk that can be told to fail a call. Each test opens the target,
 * appends the new content and commits, then looks at what the path holds. The global disk is
 * shared, so tests that arm it put a fresh one in its place with std::exchange, which also hands
 * over the name of the failed call.
 */
#include "norvlumo/platform/rewritten_file.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <string_view>
#include <utility>
#include <vector>

#include "tests/failures/failing_disk.h"
#include "tests/failures/shortages.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

class Rewriting : public ::testing::Test {
protected:
  Rewriting() { WriteWholeFile(path_, "earlier"); }

  bool Append(std::string_view text) {
    return file_.Append(std::vector<std::uint8_t>(text.begin(), text.end()));
  }

  ScratchDirectory folder_;
  std::string path_ = folder_.File("a");
  platform::RewrittenFile file_;
};

TEST_F(Rewriting, KeepsTheLinkToAFileAndItsOwnerGroupAndPermissions) {
  constexpr auto kPrivate = std::filesystem::perms::owner_read | std::filesystem::perms::owner_write;
  std::filesystem::permissions(path_, kPrivate);
  const bool isGivenAway = chown(path_.c_str(), 1234, 5678) == 0;  // only an administrator may
  // The target is relative, so it resolves to the file beside the link.
  std::filesystem::create_symlink("a", folder_.File("link"));
  ASSERT_TRUE(file_.Open(folder_.File("link"), folder_.Path()));
  ASSERT_TRUE(Append("new"));
  // Appending alone must not touch the target.
  EXPECT_EQ(ReadWholeFile(path_), "earlier");
  ASSERT_TRUE(file_.Commit());
  EXPECT_EQ(ReadWholeFile(path_), "new");
  EXPECT_EQ(std::filesystem::status(path_).permissions(), kPrivate);
  struct stat status {};
  ASSERT_EQ(stat(path_.c_str(), &status), 0);
  EXPECT_EQ(status.st_uid, isGivenAway ? 1234 : getuid());
  EXPECT_EQ(status.st_gid, isGivenAway ? 5678 : getgid());
  EXPECT_TRUE(std::filesystem::is_symlink(folder_.File("link")));
}

// The call alone can end a service that may not give files away.
TEST_F(Rewriting, LeavesARightOwnerAlone) {
  disk.filesGivenAway = 0;
  ASSERT_TRUE(file_.Open(path_, folder_.Path()));
  EXPECT_TRUE(Append("new") && file_.Commit());
  EXPECT_EQ(disk.filesGivenAway, 0);
}

TEST_F(Rewriting, KeepsTheOldContentUntilTheDiskHasTheNew) {
  constexpr std::pair<int, bool> kErrors[] = {{EIO, true}, {ENOSPC, true}, {EDQUOT, true}, {EINVAL, false}};
  // EIO, ENOSPC and EDQUOT make Commit fail and keep the old content; EINVAL from the sync still
  // lets the new content take its place.
  for (const auto& [error, isLost] : kErrors) {
    WriteWholeFile(path_, "earlier");
    ASSERT_TRUE(file_.Open(path_, folder_.Path()));
    ASSERT_TRUE(Append("new"));
    disk = {.callsLeft = 1, .error = error};  // after the write
    EXPECT_EQ(file_.Commit(), !isLost);
    EXPECT_EQ(std::exchange(disk, {}).failedCall, "sync");
    EXPECT_EQ(ReadWholeFile(path_), isLost ? "earlier" : "new");
  }
  // With the target gone, an empty folder proves that no working file was left behind.
  std::filesystem::remove(path_);
  EXPECT_TRUE(folder_.IsEmpty());
}

class RewritingInAFixedFolder : public Rewriting, public ::testing::WithParamInterface<std::string_view> {
protected:
  // The folder refuses to take another file, or to let one replace the old.
  void Write(const std::string& content) {
    // Opened before the disk is armed, so that the count starts afterwards: with 0 the next call
    // fails, the open, and with 5 the sixth, the rename.
    ASSERT_TRUE(file_.Open(path_, temporary_.Path()));
    disk = {.callsLeft = GetParam() == "open" ? 0 : 5, .error = EACCES};
    ASSERT_TRUE(Append(content));
  }

  ScratchDirectory temporary_;
};

TEST_P(RewritingInAFixedFolder, WritesOverTheFile) {
  // The long content comes first: the five bytes after it show that the file is also cut to its
  // new length.
  for (const std::string& content : {std::string(100'000, 'x'), std::string("short")}) {
    Write(content);
    EXPECT_TRUE(file_.Commit());
    EXPECT_EQ(std::exchange(disk, {}).failedCall, GetParam());
    EXPECT_EQ(ReadWholeFile(path_), content);
  }
  std::filesystem::remove(path_);
  EXPECT_TRUE(folder_.IsEmpty());
  EXPECT_TRUE(temporary_.IsEmpty());
}

TEST_P(RewritingInAFixedFolder, KeepsTheOldContentWhereThereIsNoRoomForTheNew) {
  Write(std::string(100'000, 'x'));
  {
    // Room for 70,000 of the 100,000 bytes, until the end of this block.
    const FileSizeLimit limit(70'000);
    EXPECT_FALSE(file_.Commit());
  }
  EXPECT_EQ(std::exchange(disk, {}).failedCall, GetParam());
  EXPECT_EQ(ReadWholeFile(path_), "earlier");
  EXPECT_TRUE(temporary_.IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(, RewritingInAFixedFolder, ::testing::Values("open", "rename"),
                         [](const auto& test) { return std::string(test.param); });

}  // namespace
}  // namespace norvlumo::testing
