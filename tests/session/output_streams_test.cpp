/*
 * Checks that what is appended, moved in from a temporary stream and patched in place ends up in
 * one output file in the order of the calls.
 */
#include <gtest/gtest.h>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/records/errors.h"
#include "norvlumo/session/output_file.h"
#include "norvlumo/session/temporary_stream.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo {
namespace {

TEST(OutputFile, GoesOnAtItsEndBehindATemporaryStreamAndAPatch) {
  const testing::ScratchDirectory directory;
  const std::string path = directory.File("out");
  OutputFile output;
  TemporaryStream geometry;
  ASSERT_TRUE(output.Open(path));
  ASSERT_TRUE(geometry.Open(directory.Path(), "geometry"));

  geometry.Append(HexToBytes("AABB"));
  output.Append(HexToBytes("7C040000"));
  geometry.MoveTo(output);
  // The file holds 6 bytes by now; bytes 2 and 3 turn 7C040000 into 7C040600.
  output.Patch(2, HexToBytes("0600"));
  // Offsets 5 and 6 would reach one byte past the end.
  EXPECT_THROW(output.Patch(5, HexToBytes("0102")), WriteError);
  EXPECT_THROW(geometry.Append(HexToBytes("CC")), WriteError);
  output.Append(HexToBytes("EE"));

  ASSERT_TRUE(output.Close());
  EXPECT_EQ(BytesToHex(testing::ReadWholeFile(path)), "7C040600AABBEE");
}

}  // namespace
}  // namespace norvlumo
