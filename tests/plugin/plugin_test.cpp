/*
 * Starts the host programs as processes of their own, since what matters happens after their main
 * has returned, and judges them by their exit status and the files they leave. The macros with the
 * programs' paths must be string literals, as they are joined with their neighbours at compile
 * time.
 */
#include <gmock/gmock.h>

#include <cstdlib>
#include <set>

#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;

// What the host leaves, which ends its plugin's work after main or forgets it.
std::set<std::string> FilesAfter(const std::string& choice) {
  const ScratchDirectory folder;
  // With an empty choice the host counts three arguments, its own name included, and calls End
  // after main. One more word makes four, and it doesn't.
  EXPECT_EQ(std::system((LATE_HOST " " LATE_PLUGIN " '" + folder.Path() + "' " + choice).c_str()), 0);
  std::set<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator(folder.Path()))
    names.insert(file.path().filename());
  return names;
}

TEST(Plugin, WorksWhenMainHasReturned) {
  EXPECT_THAT(FilesAfter(""), ElementsAre("annotated.CATPart", "forgotten.CATPart", "read.CATPart"));
}

TEST(Plugin, LeavesNoFileOfDocumentsThatNobodyClosed) {
  EXPECT_THAT(FilesAfter("forget"), ElementsAre("read.CATPart"));
}

TEST(Plugin, EndsItsSessionAfterTheLibrary) {
  EXPECT_EQ(std::system(CORE_HOST), 0);

  const ScratchDirectory folder;
  // The part is still open when the session ends, so the file that was there before must keep its
  // content.
  WriteWholeFile(folder.File("part.CATPart"), "earlier");
  EXPECT_EQ(std::system((CORE_HOST " '" + folder.Path() + "'").c_str()), 0);
  EXPECT_EQ(ReadWholeFile(folder.File("part.CATPart")), "earlier");
  EXPECT_FALSE(std::filesystem::exists(folder.File("product.CATProduct")));
}

}  // namespace
}  // namespace norvlumo::testing
