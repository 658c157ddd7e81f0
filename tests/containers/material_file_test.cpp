#include <gtest/gtest.h>

#include "norvlumo/materials/material_document.h"
#include "tests/containers/written_file.h"

namespace norvlumo::testing {
namespace {

TEST(MaterialFile, HasThirteenStreamsThatAgree) {
  ScratchDirectory directory;
  CCatV5Material document(directory.File("Steel.CATMaterial"), kR19, false);
  document.identity.Keep(document.OutermostContainer(), "0123456789ABCDEF0123456789ABCDEF");
  document.innerStreamSize = 80;
  ASSERT_EQ(document.setUpStatus, 0);
  document.output.Append(std::vector<std::uint8_t>(64));
  document.WriteFormatContainer();
  document.WriteGesTolerContainer();
  document.WriteIndexeContainer();
  document.WriteContainerTable();
  document.output.Append(std::vector<std::uint8_t>(document.innerStreamSize));
  document.output.ExtendStream();
  document.WriteProjectContainer();
  document.WriteProjectHeaderContainer();
  document.WriteTimeStampContainer();
  document.WriteStorageProperty1Container();
  document.WriteDocPropertyContainer();
  document.WritePropertySetsContainer();
  document.WriteStorageProperty2Container();
  EXPECT_EQ(document.WritePreviewBlock(), -1);
  document.WriteCatia1Container();
  document.WriteGuidFileContainer();
  const std::uint32_t directoryOffset = document.output.Size();
  document.WriteContainerDirectory();
  document.output.Patch(8, ByteBuffer(ByteOrder::kBig).U32(directoryOffset).Bytes());
  ASSERT_TRUE(document.output.Close());

  const WrittenFile file(document.path);
  ExpectToAgree(file);
  EXPECT_EQ(file.directoryLength, 2946U);
  const std::size_t sizes[] = {94, 388, 24, 1540, 88, 280 + 80, 44, 12, 7, 330};
  for (std::size_t i = 0; i < std::size(sizes); ++i) {
    EXPECT_EQ(file.streams.at(i).bytes.size(), sizes[i]) << file.streams[i].name;
  }
  EXPECT_EQ(file.streams.size(), 13U);
  EXPECT_EQ(file.Stream("\003CATPropertySets").size(), 354U);
  EXPECT_EQ(file.distance, 794U + 2946U);
}

}  // namespace
}  // namespace norvlumo::testing
