/*
 * Covers how document paths are classified, split and checked, and what becomes of an output file
 * that cannot be written in full. The path tests are plain tables. The last test lowers a limit of
 * the whole process and must put it back.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

#include "norvlumo/session/document.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

TEST(DocumentFiles, TheExtensionTellsTheKindInAnyLetterCase) {
  using enum FileExtension;
  // Only the last extension of the last path component counts, and a name without a dot has none.
  // An overlong extension is unknown even though it starts like a known one.
  const std::pair<std::string, FileExtension> cases[] = {
      {"a.catpart", kPart},
      {"a.CATPart.CatProduct", kProduct},
      {"a.model", kModel},
      {".Cgr", kCgr},
      {"a.CATMaterial", kMaterial},
      {"", kUnknown},
      {"CATPart", kUnknown},
      {"a.CATDrawing", kUnknown},
      {"folder.CATPart/a", kUnknown},
      {"a.CATPart" + std::string(300, 't'), kUnknown},
  };
  for (const auto& [path, kind] : cases) EXPECT_EQ(GetDocumentKind(path), kind) << path;
}

TEST(DocumentFiles, PathsSplitAtEitherSlash) {
  const std::pair<const char*, const char*> cases[] = {
      {"C:\\parts/new\\a.b.CATPart", "C:|\\parts/new\\|a.b|.CATPart"},
      {"/v1.2/a", "|/v1.2/|a|"},
      {"C:a.cgr", "C:||a|.cgr"},
      {"parts/", "|parts/||"},
      {"", "|||"},
  };
  for (const auto& [path, expected] : cases) {
    const auto [drive, folder, name, extension] = DocumentFiles::SplitPath(path);
    EXPECT_EQ(drive + "|" + folder + "|" + name + "|" + extension, expected);
  }
}

TEST(DocumentFiles, OnlyANameBehindABackslashMustBeAscii) {
  for (const char* path : {"./\xC3\xA4.CATPart", "\xC3\xA4\\a.CATPart", "\xC3\xA4.CATPart", ""}) {
    EXPECT_TRUE(DocumentFiles::IsFileNameAccepted(path)) << path;
  }
  // All that follows the last backslash is the name here, so a forward slash behind it does not
  // start a new one.
  for (const char* path : {"a\\b/\xC3\xA4.CATPart", "a\\a.CATPart\x80"}) {
    EXPECT_FALSE(DocumentFiles::IsFileNameAccepted(path)) << path;
  }
}

// The disk has room for less than waits in the file's buffer.
TEST(DocumentFiles, OneThatLosesBytesWhenItIsClosedIsRemoved) {
  const ScratchDirectory folder;
  OutputFile file;
  ASSERT_TRUE(file.Open(folder.File("a.CATPart")));
  file.Append(std::vector<std::uint8_t>(100));

  // By default this signal ends the process; ignored, it lets the write fail with an error
  // instead.
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  // One byte less than the 100 that wait. The hard limit stays, so that the soft one can be raised
  // again.
  const rlimit small{99, before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &small);
  const bool closed = file.Close();
  // Restored before the checks, so that nothing written later meets the small limit.
  setrlimit(RLIMIT_FSIZE, &before);

  EXPECT_FALSE(closed);
  EXPECT_TRUE(folder.IsEmpty());
}

}  // namespace
}  // namespace norvlumo::testing
