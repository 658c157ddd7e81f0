#include "tests/containers/product_file.h"

#include "tests/containers/written_file.h"

namespace norvlumo::testing {
namespace {

ContentFlags ProductContent(unsigned bits) {
  ContentFlags content;
  content.productNamedViews = bits & 1;
  content.materials = bits & 2;
  content.sections = bits & 4;
  content.scenes = bits & 8;
  content.defaultCamera = bits & 16;
  content.annotations = bits & 32;
  return content;
}

TEST(ProductFile, NumbersAgreeWithTheDirectory) {
  for (unsigned bits = 0; bits < 64; ++bits) {
    for (const int release : {2, 3}) {
      SCOPED_TRACE(bits);
      ProductFile product(release, ProductContent(bits));
      if (bits % 5 == 0) product.product.preview = {0xFF, 0xD8};
      product.Write();
      ExpectToAgree(WrittenFile(product.path));
    }
  }
}

TEST(ProductFile, ContainersHaveTheirSizes) {
  struct Row {
    int release;
    const char* container;
    std::size_t size;  // behind the data
  };
  const Row rows[] = {
      {2, "22586154_278_46e675af_143d", 571}, {2, "0_1118_46e91c35_a53", 569},
      {2, "22586154_93c_472035be_4e1", 576},  {2, "7274ec3a_504_4a4072ae_346", 589},
      {2, "7274ec3a_46c_4a40767a_353", 455},  {2, "7274ec3a_46c_4a40767a_35b", 581},
      {3, "7274ec3a_3f8_4a4def3a_402", 524},  {9, "6a678a5b_1e8c_5a1000fa_c51", 514},
      {9, "6a678a5b_1e8c_5a1000fa_c5a", 922}, {9, "6a678a5b_1e8c_5a1000fa_c6a", 390},
  };
  for (const Row& row : rows) {
    ProductFile product(row.release, ProductContent(0x2F));
    product.Write();
    const std::vector<StreamSegment>& streams = product.product.output.Streams();
    std::size_t size = 0;
    bool inside = false;
    for (const StreamSegment& stream : streams) {
      if (inside) size += stream.size;
      if (stream.name == std::string("Cont_") + row.container) inside = true;
      if (stream.name == row.container) break;
    }
    EXPECT_EQ(size, row.size) << row.container;
  }
}

}  // namespace
}  // namespace norvlumo::testing
