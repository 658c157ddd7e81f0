/*
 * Opens, measures, removes and probes files, with a scratch folder for each test. Failures show as
 * an empty handle or as false. Files close when their handles leave scope, and the inner blocks
 * use this before the tests look at what is on disk.
 */
#include "norvlumo/platform/files.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "tests/support/scratch_directory.h"

namespace norvlumo::platform {
namespace {

using testing::ReadWholeFile;
using testing::ScratchDirectory;
using testing::WriteWholeFile;

TEST(Files, OpensNamesBeyondAscii) {
  ScratchDirectory scratch;
  const std::string path = scratch.File("Gehäuse 日本.CATPart");
  {
    const FileHandle file = OpenFile(path, "wb");
    ASSERT_TRUE(file);
    std::fputs("x", file.get());
  }
  EXPECT_EQ(FileSize(path), 1u);
  EXPECT_TRUE(RemoveFile(path));
  EXPECT_FALSE(RemoveFile(path));
}

TEST(Files, NeverOpensAFolderNorReadsADevice) {
  ScratchDirectory scratch;
  EXPECT_FALSE(OpenFile(scratch.Path(), "rb"));
  EXPECT_FALSE(OpenFile("", "rb"));
  // The same device is refused for reading and opened for writing, so the mode decides, not the
  // path alone.
  EXPECT_FALSE(OpenFile("/dev/null", "rb"));
  EXPECT_TRUE(OpenFile("/dev/null", "wb"));
}

TEST(Files, OpenOnesAreTheLibrarysAlone) {
  ScratchDirectory scratch;
  close(STDIN_FILENO);  // as a daemon does: the next file would get its number
  TemporaryFile temporary(scratch.Path(), "part");
  // The order matters: wb creates the file that rb+ and rb need to find.
  for (const char* mode : {"wb", "rb+", "ab", "rb"}) {
    const FileHandle file = OpenFile(scratch.File("a"), mode);
    ASSERT_TRUE(file) << mode;
    for (const int number : {fileno(file.get()), fileno(temporary.File())}) {
      EXPECT_GT(number, STDERR_FILENO) << "what the host prints would land there";
      EXPECT_EQ(fcntl(number, F_GETFD), FD_CLOEXEC) << "programs that the host starts would get it, too";
    }
  }
}

TEST(Files, TestingForWritingChangesNothing) {
  ScratchDirectory scratch;
  const std::string existing = scratch.File("existing");
  WriteWholeFile(existing, "content");
  EXPECT_TRUE(CanWriteFile(existing));
  EXPECT_EQ(ReadWholeFile(existing), "content");
  EXPECT_TRUE(CanWriteFile(scratch.File("new")));
  EXPECT_FALSE(FileExists(scratch.File("new")));
  EXPECT_FALSE(CanWriteFile(scratch.File("no folder/new")));
}

TEST(Files, TemporaryFilesAreDistinctAndLeaveNothing) {
  ScratchDirectory scratch;
  {
    TemporaryFile first(scratch.Path(), "part");
    TemporaryFile second(scratch.Path(), "part");
    ASSERT_TRUE(first.IsOpen());
    ASSERT_TRUE(second.IsOpen());
    EXPECT_NE(first.Path(), second.Path());
    // The target gives up its own file here and takes over the other one, whose former owner must
    // no longer remove it. If either rule broke, the file would be missing in the next check, or a
    // leftover would keep the folder from being empty.
    first = std::move(second);
    EXPECT_TRUE(FileExists(first.Path()));
  }
  EXPECT_TRUE(scratch.IsEmpty());
  EXPECT_FALSE(TemporaryFile(scratch.File("none"), "part").IsOpen());
}

}  // namespace
}  // namespace norvlumo::platform
