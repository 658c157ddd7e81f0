// A product whose containers are complete but for their data: each holds a few bytes in place of records.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

#include "norvlumo/containers/assembly.h"
#include "norvlumo/containers/container_directory.h"
#include "norvlumo/containers/container_frame.h"
#include "norvlumo/containers/file_header.h"
#include "norvlumo/containers/name_list.h"
#include "norvlumo/containers/part_containers.h"
#include "norvlumo/containers/product_containers.h"
#include "norvlumo/containers/properties/property_containers.h"
#include "norvlumo/containers/standard_container.h"
#include "norvlumo/format/release.h"
#include "norvlumo/product/product_document.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {

class ProductFile {
public:
  explicit ProductFile(Release release, const ContentFlags& content = {})
      : product(path, release, false, "") {
    product.content = content;
    product.identity.Keep(product.OutermostContainer(), "0123456789ABCDEF0123456789ABCDEF");
    product.innerStreamSize = 24;
  }

  void Write() {
    AppendFileHeader(product.output);
    product.WriteFormatContainer();
    product.WriteGesTolerContainer();
    product.WriteIndexeContainer();
    product.WriteContainerTable();
    product.output.Append(ByteBuffer().U32(product.innerStreamSize / 8 + 1).Bytes());
    innerStream.resize(product.innerStreamSize);
    product.output.Append(innerStream);
    product.WriteProductContainerList();
    product.WriteProjectContainer();
    product.WriteProjectHeaderContainer();
    product.WriteTimeStampContainer();
    WriteOptions();
    product.WriteStorageProperty1Container();
    product.WriteDocPropertyContainer();
    product.WritePropertySetsContainer();
    product.WriteStorageProperty2Container();
    product.WritePreviewBlock();
    product.WriteCatia1Container();
    product.WriteGuidFileContainer();
    WriteDirectory();
    EXPECT_TRUE(product.output.Close());
  }

  ScratchDirectory directory;
  std::string path = directory.File("Product1.CATProduct");
  CCatV5Product product;
  std::vector<std::uint8_t> innerStream;  // filled up with zeros

private:
  void WriteData(const ContainerClass& container) {
    constexpr std::uint8_t kData[] = {1, 2, 3};
    product.output.AppendStream(product.identity.Of(container).DataStreamName(), kData);
  }
  template <typename Frame>
  void WriteGroup(const ContainerClass& container) {
    WriteData(container);
    WriteContainer<Frame>(product);
  }

  void WriteOptions() {
    using namespace product_containers;
    const ContentFlags& content = product.content;
    if (content.productNamedViews) WriteGroup<CProductCameraCont>(kNamedViews);
    if (content.materials) {
      WriteData(kMaterials);
      AppendStreams(product.output, ContainerFrame{.container = kMaterials,
                                                   .identifier = product.identity.Of(kMaterials),
                                                   .number = content.productNamedViews ? 15U : 11U,
                                                   .release = product.release,
                                                   .propertySets = property_sets::kMaterials.Bytes(kR10)}
                                        .Streams());
    }
    if (content.sections) WriteGroup<CProductSectionCont>(kSections);
    if (content.scenes || content.defaultCamera) {
      product.WriteDefaultViewSpec();
      WriteContainer<CProductCamStUp>(product);
    }
    if (content.scenes && product.release >= kR13) WriteGroup<CProductNewScene>(kNewScenes);
    if (content.scenes && product.release < kR13) {
      WriteGroup<CProductWorkScene>(kScenes);
      WriteGroup<CProductWorkSceneProd>(kSceneComponents);
    }
    if (!product.specStreams.annotations.entries.empty()) {
      product.WriteAnnotationGroup();
    } else if (content.annotations) {
      WriteGroup<CTTRSCont>(kTolerancing);
      WriteGroup<CDrwSPEC>(kDrafting);
      for (const ContainerClass& container : kInDrafting) WriteData(container);
      WriteContainer<CStdCont>(product, std::vector<Layer>(), std::vector<LayerFilter>());
    }
  }

  // The list of a container's streams stands in front of its data here, and behind all of them in the file.
  void WriteDirectory() {
    std::vector<DirectoryRow> rows{{DirectoryRow::kList, 2, {kStamp}, CGUID_File::Name(product)},
                                   {DirectoryRow::kList, 3, {kStamp}, "CATIA1"}};
    const std::size_t fixedRows = rows.size();
    for (const StreamSegment& stream : product.output.Streams()) {
      if (stream.name == rows[0].name || stream.name == rows[1].name) continue;
      const auto data = std::find_if(rows.begin() + fixedRows, rows.end(), [&](const DirectoryRow& row) {
        return row.name == "Cont_" + stream.name;
      });
      const auto kind = data == rows.end() ? DirectoryRow::kData : DirectoryRow::kList;
      rows.insert(data, {kind, 3, {kStamp}, stream.name});
    }
    const std::uint32_t directoryOffset = product.output.Size();
    AppendDirectory(product.output, rows, {4642});
    product.output.Patch(8, ByteBuffer(ByteOrder::kBig).U32(directoryOffset).Bytes());
  }

  static constexpr std::string_view kStamp = "767457E001C4D5F0";
};

}  // namespace norvlumo::testing
