// A part whose containers are complete but for their data: each holds a few bytes in place of records.
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "norvlumo/containers/assembly.h"
#include "norvlumo/containers/container_frame.h"
#include "norvlumo/containers/fixed_data.h"
#include "norvlumo/containers/part_containers.h"
#include "norvlumo/containers/standard_container.h"
#include "norvlumo/containers/stream_numbers.h"
#include "norvlumo/part/part_document.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {

class PartFile {
public:
  explicit PartFile(int release, const ContentFlags& content = {}) : part(path, "") {
    part.releaseIndex = release;
    part.content = content;
    part.documentIdentifier = ContainerIdentifier("F04075B50000052C4163D93100000001");
    part.productContainer = ContainerIdentifier("F04075B50000052C4163D93200000008");
    part.specContainer = ContainerIdentifier("F04075B50000052C4163D9330000028B");
    part.cgrContainer = ContainerIdentifier("F04075B50000052C4163D93E000003B0");
  }

  // Writes all streams in their order, and the directory.
  void Write() {
    part.output.Append(std::vector<std::uint8_t>(64));
    part.output.Patch(0, std::span(reinterpret_cast<const std::uint8_t*>("V5_CFV2"), 8));
    part.WriteFormatContainer();
    part.WriteGesTolerContainer();
    part.WriteIndexeContainer();
    part.WriteContainerTable();
    part.WriteProjectContainer();
    part.WriteProjectHeaderContainer();
    part.WriteTimeStampContainer();

    const bool late = part.releaseIndex >= 10;
    using namespace part_containers;
    WriteGroup({.container = kProduct,
                .number = 11,
                .identifierInOnePiece = part.releaseIndex >= 7,
                .propertySets = property_sets::kPartProduct.Bytes(part.releaseIndex),
                .identifier = part.productContainer.hex});
    WriteData(part.specContainer.hex);
    WriteContainer<CPartSPEC>(part);
    WriteGroup({.container = kGeometry, .number = 19, .identifierInOnePiece = late});
    WriteGroup({.container = kGraphicAttributes, .number = 22, .identifierInOnePiece = late});
    WriteContainer<CSeeBody>(part, std::vector<std::uint8_t>(24));
    WriteContainer<CBRepMode>(part, std::vector<std::uint8_t>(40));
    WriteContainer<CStdCont>(part, part.layers, part.filters);
    WriteGroup({.container = kVisualisation,
                .number = 35,
                .identifierInOnePiece = late,
                .identifier = part.cgrContainer.hex});
    WriteOptions(late);

    part.WriteStorageProperty1Container();
    part.WriteDocPropertyContainer();
    part.WritePropertySetsContainer();
    part.WriteStorageProperty2Container();
    part.WritePreviewBlock();
    part.WriteCatia1Container();
    part.WriteGuidFileContainer();
    const std::uint32_t directoryOffset = part.output.Size();
    part.WriteContainerDirectory();
    part.output.Patch(8, ByteBuffer(ByteOrder::kBig).U32(directoryOffset).Bytes());
    EXPECT_TRUE(part.output.Close());
  }

  ScratchDirectory directory;
  std::string path = directory.File("Part1.CATPart");
  CCatV5Part part;

private:
  void WriteData(std::string_view identifier) {
    constexpr std::uint8_t kData[] = {1, 2, 3};
    part.output.AppendStream(DataStreamName(identifier), kData);
  }
  void WriteGroup(const ContainerFrame& frame) {
    WriteData(frame.identifier);
    AppendStreams(part.output, frame.Streams());
  }

  void WriteOptions(bool late) {
    using namespace part_containers;
    if (part.content.selectionSets) WriteData(kSelectionSets.identifier);
    if (part.content.materials) {
      WriteGroup({.container = kMaterials,
                  .number = PartStreamNumbers(part.content).materials,
                  .identifierInOnePiece = late,
                  .propertySets = property_sets::kMaterials.Bytes(part.releaseIndex)});
    }
    if (part.content.partNamedViews) {
      WriteData(kNamedViews.identifier);
      WriteContainer<CCameraCont>(part);
    }
    if (part.content.defaultCamera) {
      WriteData(kDefaultView.identifier);
      WriteContainer<CCameraStUpCont>(part);
    }
    if (part.content.annotations) {
      WriteData(kDrafting.identifier);
      WriteContainer<CDrwSPEC>(part);
      for (const int i : {0, 2, 3, 4}) WriteData(kInDrafting[i].identifier);
      part.WriteAnnotationStorage();
    }
  }
};

}  // namespace norvlumo::testing
