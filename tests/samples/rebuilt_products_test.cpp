// Real products are assembled again from their parts, and come back with the same parts in the same places.
#include <gmock/gmock.h>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "tests/support/running_session.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

// What must survive the round trip. A missing color means that the node has none of its own to
// give, which differs from any color that is set.
struct PlacedPart {
  std::filesystem::path path;
  std::optional<KvIdentifier> identifier;
  KvPlacement position;
  std::optional<std::array<int, 3>> color;
  bool isShown;
};

// Those whose files are there, from all levels.
void CollectParts(const CKvProduct& node, std::vector<PlacedPart>& parts) {
  std::int32_t linkStatus = 0;
  const char* path = node.GetDocumentPath(linkStatus);
  // The link status has to be checked first, since canonical throws for a file that does not
  // exist. Canonical paths also make the same file compare equal however a product refers to it.
  if (node.GetDocumentKind() == CKvProduct::kPartDocument && linkStatus == 0) {
    parts.push_back({std::filesystem::canonical(path),
                     node.GetDocumentIdentifier(),
                     node.GetPosition(),
                     {},
                     node.IsShown()});
    if (KvRgb color; node.GetColor(color)) parts.back().color = {color.red, color.green, color.blue};
  }
  // Runs for nodes of each kind, also for those not collected. A part comes before its children,
  // and one used in several places is listed once for each.
  for (std::int32_t i = 0; i < node.GetChildCount(); ++i) CollectParts(*node.GetChild(i), parts);
}

std::vector<PlacedPart> PartsOf(const std::string& product) {
  std::vector<PlacedPart> parts;
  // The tree is walked within the statement that opens it, and each entry keeps a path of its own
  // instead of the reader's pointer.
  CollectParts(*OpenProductFile(product.c_str()), parts);
  return parts;
}

// Builds one flat product, whatever the levels of the original were. A failed ASSERT returns from
// this function only, and the caller goes on. The session ends on return, before the copy is read.
void Assemble(const std::vector<PlacedPart>& parts, const std::string& path) {
  const RunningSession session;
  KvWProdOpt options;
  options.filePath = path.c_str();
  options.release = KvWV5Rx(22);
  CKvWCATProduct* product = nullptr;
  ASSERT_GE(session.Module().CreateV5CATProduct(&options, product), 0);
  for (const PlacedPart& part : parts) {
    const KvPlacement& p = part.position;
    // Twelve numbers become a 4 x 4 matrix: each axis is followed by 0 and the origin by 1. An
    // origin of 10, 20, 30 fills the last four places with 10, 20, 30, 1.
    const KvWTransform placement{
        {p[0], p[1], p[2], 0, p[3], p[4], p[5], 0, p[6], p[7], p[8], 0, p[9], p[10], p[11], 1}};
    const int id = product->AddExistingComponent(part.path.string().c_str(), &placement, 0);
    EXPECT_GT(id, 0) << part.path;
    if (part.color) product->SetComponentColor(id, {(*part.color)[0], (*part.color)[1], (*part.color)[2]});
    // Only hidden parts are set; the others rely on being shown by default, which the test checks.
    if (!part.isShown) product->SetComponentVisibility(id, KvW_HIDE);
  }
  ASSERT_GE(session.Module().CloseV5CATProduct(product), 0);
}

TEST(RebuiltProducts, HaveTheSameParts) {
  NORVLUMO_NEED_SAMPLES();
  const ScratchDirectory scratch;
  std::size_t productCount = 0, partCount = 0;
  for (const std::string& path : Samples(".CATProduct")) {
    SCOPED_TRACE(path);
    const std::vector<PlacedPart> parts = PartsOf(path);
    // Products without a single part at hand are not counted, so the last expectation fails if
    // nothing was compared.
    if (parts.empty()) continue;
    Assemble(parts, scratch.File("Copy.CATProduct"));
    const std::vector<PlacedPart> copies = PartsOf(scratch.File("Copy.CATProduct"));
    // Guards the loop below, which pairs parts by index and so also demands that the copy keeps
    // their order.
    ASSERT_EQ(copies.size(), parts.size());
    for (std::size_t i = 0; i < parts.size(); ++i) {
      EXPECT_EQ(copies[i].path, parts[i].path);
      EXPECT_TRUE(copies[i].identifier == parts[i].identifier) << parts[i].path;
      EXPECT_THAT(copies[i].position, ::testing::Pointwise(::testing::DoubleNear(1e-9), parts[i].position));
      EXPECT_EQ(copies[i].color, parts[i].color);
      EXPECT_EQ(copies[i].isShown, parts[i].isShown);
    }
    ++productCount;
    partCount += parts.size();
  }
  std::printf("%zu products with %zu parts\n", productCount, partCount);
  EXPECT_GT(productCount, 0u);
}

}  // namespace
}  // namespace norvlumo::testing
