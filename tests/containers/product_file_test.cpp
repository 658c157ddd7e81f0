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
    for (const Release release : {kR12, kR13}) {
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
    Release release;
    const char* container;
    std::size_t size;  // behind the data
  };
  const Row rows[] = {
      {kR12, "22586154_278_46e675af_143d", 571}, {kR12, "0_1118_46e91c35_a53", 569},
      {kR12, "22586154_93c_472035be_4e1", 576},  {kR12, "7274ec3a_504_4a4072ae_346", 589},
      {kR12, "7274ec3a_46c_4a40767a_353", 455},  {kR12, "7274ec3a_46c_4a40767a_35b", 581},
      {kR13, "7274ec3a_3f8_4a4def3a_402", 524},  {kR19, "6a678a5b_1e8c_5a1000fa_c51", 514},
      {kR19, "6a678a5b_1e8c_5a1000fa_c5a", 922}, {kR19, "6a678a5b_1e8c_5a1000fa_c6a", 390},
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
