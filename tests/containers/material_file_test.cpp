/*
 * Writes a whole material document container by container and checks that the streams of the
 * finished file agree. The order of the calls is the order in the file: the table comes right
 * before the spec stream that ends its data, and the directory comes last, when the other streams
 * are known.
 */
#include <gtest/gtest.h>

#include "norvlumo/materials/material_document.h"
#include "tests/containers/written_file.h"

namespace norvlumo::testing {
namespace {

TEST(MaterialFile, HasStreamsThatAgree) {
  ScratchDirectory directory;
  CCatV5Material document(directory.File("Steel.CATMaterial"), kR19, false);
  // The table states this size before the stream itself is written, so both must use the same
  // number.
  document.innerStreamSize = 80;
  ASSERT_EQ(document.setUpStatus, 0);
  document.output.Append(std::vector<std::uint8_t>(64));
  document.WriteFormatContainer();
  document.WriteGesTolerContainer();
  document.WriteIndexeContainer();
  document.WriteContainerTable();
  document.output.Append(std::vector<std::uint8_t>(document.innerStreamSize));
  // Counts the bytes just appended as part of the table's stream instead of a new one.
  document.output.ExtendStream();
  document.WriteProjectContainer();
  document.WriteProjectHeaderContainer();
  document.WriteTimeStampContainer();
  document.WriteStorageProperty1Container();
  document.WriteDocPropertyContainer();
  document.WriteLastContainers();
  document.WriteContainerDirectory();
  ASSERT_TRUE(document.output.Close());

  const WrittenFile file(document.path);
  ExpectToAgree(file);
  EXPECT_EQ(file.streams.size(), 14U);
}

}  // namespace
}  // namespace norvlumo::testing
