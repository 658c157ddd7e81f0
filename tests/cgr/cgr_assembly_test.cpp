/*
 * Calls single steps of the CGR writer on a scratch document; a writing step returns its number of
 * bytes, and the file must hold just those.
 */
#include <gtest/gtest.h>

#include <string>

#include "norvlumo/records/errors.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/small_document.h"

namespace norvlumo::testing {
namespace {

TEST(CgrAssembly, WritesWhatTheDocumentHoldsAndRefusesContainers) {
  const ScratchDirectory folder;
  SmallDocument document(folder.File("a.cgr"));
  document.cgrReleaseIndex = 1;
  EXPECT_EQ(document.WriteCgrHeaderContainer(), -1) << "the first releases have none";
  document.cgrReleaseIndex = 2;
  EXPECT_THROW(document.WriteCgrHeaderContainer(), UnsupportedError);

  document.cgrRepresentationText = "4142";
  EXPECT_EQ(document.WriteCgrZeroByte(), 1);
  EXPECT_EQ(document.WriteCgrRepresentationText(), 2);
  ASSERT_TRUE(document.output.Close());
  // The hex text 4142 became the bytes A and B. The length 3 is given because a plain literal
  // would end at the leading zero.
  EXPECT_EQ(ReadWholeFile(document.path), std::string("\0AB", 3));
}

}  // namespace
}  // namespace norvlumo::testing
