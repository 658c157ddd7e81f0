// A product whose containers are complete but for their data: each holds a few bytes in place of records.
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "norvlumo/containers/document_containers.h"
#include "norvlumo/containers/file_header.h"
#include "norvlumo/format/release.h"
#include "norvlumo/product/product_document.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {

// Calls the single writers of the product itself instead of writing the document as a whole, so
// the file has a full directory, lists and properties without any real records. A test may change
// product and innerStream between construction and Write.
class ProductFile {
public:
  explicit ProductFile(Release release, const ContentFlags& content = {})
      : product(path, release, false, "") {
    product.content = content;
    product.identity.Keep(product.OutermostContainer(), "0123456789ABCDEF0123456789ABCDEF");
    // Write brings innerStream to exactly this size: shorter content is filled up, longer content
    // is cut. A test with its own bytes must set both.
    product.innerStreamSize = 24;
  }

  // The writers append to one output, so their order is that of the streams in the file. The
  // directory comes last, since a reader expects it to reach to the end.
  void Write() {
    AppendFileHeader(product.output, product.release);
    product.WriteFormatContainer();
    product.WriteGesTolerContainer();
    product.WriteIndexeContainer();
    product.WriteContainerTable();
    innerStream.resize(product.innerStreamSize);
    product.output.Append(innerStream);
    product.WriteProductContainerList();
    product.WriteProjectContainer();
    product.WriteProjectHeaderContainer();
    product.WriteTimeStampContainer();
    WriteOptions();
    product.WriteStorageProperty1Container();
    product.WriteDocPropertyContainer();
    product.WriteLastContainers();
    product.WriteContainerDirectory();
    EXPECT_TRUE(product.output.Close());
  }

  // The order of these members matters: path is made from directory, and product from path.
  // Destruction runs backwards, so the product goes before its directory.
  ScratchDirectory directory;
  std::string path = directory.File("Product1.CATProduct");
  CCatV5Product product;
  std::vector<std::uint8_t> innerStream;  // filled up with zeros

private:
  void WriteData(const ContainerClass& container) {
    constexpr std::uint8_t kData[] = {1, 2, 3};
    product.output.AppendStream(product.identity.Of(container).DataStreamName(), kData);
  }

  void WriteOptions() {
    using namespace product_containers;
    const bool hasAnnotations = !product.specStreams.annotations.entries.empty();
    for (const HeldContainer* held : ContainersOf(product)) {
      // Annotations with entries are written as a group after the loop; without this line they
      // would be in the file twice.
      if (held->content == &ContentFlags::annotations && hasAnnotations) continue;
      // Containers are told apart by address, not by value. The default view has a writer of its
      // own for its data but shares the frame with the others.
      if (&held->container == &kDefaultView) {
        product.WriteDefaultViewSpec();
      } else {
        WriteData(held->container);
      }
      AppendFrame(product, held->container);
      for (const ContainerClass& inner : held->inner) WriteData(inner);
    }
    if (hasAnnotations) product.WriteAnnotationGroup();
  }
};

}  // namespace norvlumo::testing
