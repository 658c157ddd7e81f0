/*
 * Writes a product with each combination of six optional contents in two releases and has
 * ExpectToAgree check the numbers, lengths and containers in the file.
 */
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
      // Every fifth value, 13 of the 64, so the picture meets different contents without doubling
      // the runs.
      if (bits % 5 == 0) product.product.preview = {0xFF, 0xD8};
      product.Write();
      ExpectToAgree(WrittenFile(product.path));
    }
  }
}

}  // namespace
}  // namespace norvlumo::testing
