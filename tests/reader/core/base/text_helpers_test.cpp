/*
 * Covers the plain text helpers and the file functions that take UTF-8 paths. The file tests work
 * in scratch directories with names beyond ASCII, and check the return codes for missing files,
 * null and paths that are not legal UTF-8.
 */
#include "norvlumo/reader/core/base/text_helpers.h"

#include <gtest/gtest.h>

#include <fcntl.h>

#include "norvlumo/platform/host_memory.h"
#include "norvlumo/reader/core/base/missing_values.h"
#include "norvlumo/reader/core/base/utf8_files.h"
#include "tests/support/scratch_directory.h"

namespace {

using norvlumo::testing::ScratchDirectory;
using norvlumo::testing::WriteWholeFile;

TEST(TextHelpers, ComparesByUnsignedBytes) {
  // 0xC3 is 195 and sorts after 'a', which is 97; as a signed char it would be negative and sort
  // before it.
  EXPECT_EQ(StrCmpNullSafe("\xC3", "a"), 1);
  EXPECT_EQ(StrCmpNullSafe("a", "ab"), -1);
  EXPECT_EQ(StrCmpNullSafe("a", nullptr), norvlumo::kNotFound);
  EXPECT_FALSE(EqualTexts(nullptr, nullptr));
}

TEST(TextHelpers, CopiesOnlyWhatFits) {
  char target[3] = {'x', 'x', 'x'};
  EXPECT_EQ(BoundedCopy(target, 3, "ab", 2, 3), -1);
  EXPECT_EQ(target[0], 'x');
  // Four characters do not fit into three bytes: the target is emptied, and the result is 0 all
  // the same, so 0 does not prove a copy.
  EXPECT_EQ(BoundedCopy(target, 3, "abcd", 4, 4), 0);
  EXPECT_EQ(target[0], '\0');
  EXPECT_EQ(CopyBytesChecked(target, 3, "abc", 3), 0);
  EXPECT_EQ(target[2], 'c');
  // These are the values of ERANGE and EINVAL on Linux.
  EXPECT_EQ(CopyBytesChecked(target, 2, "abc", 3), 34);
  EXPECT_EQ(CopyBytesChecked(nullptr, 3, "abc", 3), 22);
}

TEST(TextHelpers, FoldsTheLatin1RangeOnly) {
  // The two-byte forms become the single bytes E9 and B0, while the three bytes of the euro sign
  // stay as they are.
  EXPECT_EQ(FoldUtf8ToLatin1("\xC3\xA9\xC2\xB0\xE2\x82\xAC"), "\xE9\xB0\xE2\x82\xAC");
  EXPECT_EQ(FoldUtf8ToLatin1("\xC3"), "@");
}

TEST(TextHelpers, ConvertsTheBasicPlaneOnly) {
  EXPECT_EQ(Utf16ToUtf8Length(u"a\u00E9\u20AC"), 6);
  EXPECT_EQ(Utf16ToUtf8Length(u"a\xFFFE"), -1);
  EXPECT_EQ(Utf8Validate("abc"), 3);
  EXPECT_EQ(Utf8Validate("\xF0\x9F\x98\x80"), -1);
  EXPECT_EQ(Utf8Validate(nullptr), -1);
  EXPECT_FALSE(IsValidUtf8Text(""));
  EXPECT_EQ(Utf8ToUtf16("\xE2\x82\xAC"), u"\u20AC");
  EXPECT_FALSE(Utf8ToUtf16("\xF0\x9F\x98\x80"));
  // Each unit keeps its low byte, so U+0142 turns into 0x42, which is 'B', and the zero unit ends
  // the text.
  EXPECT_EQ(Utf16ToNarrowTruncated(std::u16string_view(u"a\u0142\0b", 4)), "aB");
}

TEST(TextHelpers, FindsAndRemovesFiles) {
  ScratchDirectory scratch;
  const std::string path = scratch.File("Gehäuse");
  EXPECT_EQ(CheckFileAccess(path.c_str(), 0), -1);
  WriteWholeFile(path, "x");
  for (const int mode : {0, 2, 4, 6}) EXPECT_EQ(CheckFileAccess(path.c_str(), mode), 0);
  EXPECT_EQ(CheckFileAccess(path.c_str(), 1), -1);
  EXPECT_EQ(CheckFileAccess(nullptr, 0), -1);
  EXPECT_TRUE(OpenFileShared(path.c_str(), "rb"));
  EXPECT_FALSE(OpenFileShared(path.c_str(), nullptr));
  EXPECT_EQ(RemoveDocumentFile(path.c_str()), 0);
  EXPECT_EQ(RemoveDocumentFile(path.c_str()), -1);
}

TEST(Utf8Files, WorksInFoldersBeyondAscii) {
  ScratchDirectory scratch;
  const std::string folder = scratch.File("Bücher");
  EXPECT_EQ(MakeDirUtf8(folder.c_str()), 0);
  EXPECT_EQ(MakeDirUtf8(folder.c_str()), -1);
  EXPECT_EQ(ChangeDirUtf8(folder.c_str()), 0);
  // Without a buffer the function allocates one, which the caller must release as host memory.
  char* current = GetCurrentDirUtf8(nullptr, 0);
  ASSERT_NE(current, nullptr);
  EXPECT_TRUE(std::string_view(current).ends_with("Bücher"));
  norvlumo::platform::ReleaseHostMemory(current);
  char tooShort[4];
  EXPECT_EQ(GetCurrentDirUtf8(tooShort, sizeof(tooShort)), nullptr);

  std::ifstream stream;
  EXPECT_FALSE(OpenStreamUtf8("band", std::ios::in, stream));
  // A failed open must leave the stream's state good, so callers have to look at the result.
  EXPECT_TRUE(stream);
  WriteWholeFile("band", "x");
  EXPECT_TRUE(OpenStreamUtf8("band", std::ios::in, stream));
  EXPECT_TRUE(OpenFileSharedUtf8("band", "rb"));
  EXPECT_EQ(OpenHandleUtf8("none", O_RDONLY, 0), -1);
  EXPECT_EQ(ChangeDirUtf8(".."), 0);
  // The folder still holds the file written above, and only an empty one can be removed.
  EXPECT_EQ(RemoveDirUtf8(folder.c_str()), -1);
}

TEST(Utf8Files, RefusesOtherTexts) {
  ScratchDirectory scratch;
  const std::string path = scratch.File("\xFF");
  WriteWholeFile(path, "x");
  EXPECT_EQ(AccessUtf8(path.c_str(), 0), -1);
  EXPECT_FALSE(OpenFileSharedUtf8(path.c_str(), "rb"));
  EXPECT_EQ(AccessUtf8(nullptr, 0), -1);
  EXPECT_EQ(RemoveFileUtf8(path.c_str()), -1);
  // This function takes the bytes of the path as they are, unlike the ones above, and so finds the
  // file.
  EXPECT_EQ(RemoveDocumentFile(path.c_str()), 0);
}

}  // namespace
