// Real products as components, and built again from their own parts.
#include <map>

#include "tests/product/written_product.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

using RealComponents = WrittenProduct;

// Each before its children, with its level.
void ListPlaces(const CKvProduct& product, int level, std::vector<std::pair<int, KvPlacement>>& places) {
  for (std::int32_t i = 0; i < product.GetChildCount(); ++i) {
    const auto child = product.GetChild(i);
    places.emplace_back(level, child->GetPosition());
    ListPlaces(*child, level + 1, places);
  }
}

TEST_P(RealComponents, StayAsTheyAreButForTheOneThatIsPlaced) {
  NORVLUMO_NEED_SAMPLES();
  int compared = 0;
  for (const std::string& path : Samples(".CATProduct")) {
    SCOPED_TRACE(path);
    const auto original = OpenWithEverything(path);
    if (original == nullptr || original->GetChildCount() == 0) continue;
    std::vector<std::pair<int, KvPlacement>> expected, found;
    ListPlaces(*original, 1, expected);

    bool isSameTree = false;
    const auto holder = OpenWithEverything(WriteProduct("Holder", [&](CKvWCATProduct& product) {
      int count = 0, *levels = nullptr, *ids = nullptr;
      char** names = nullptr;
      ASSERT_EQ(product.GetSubCompData(Add(product, path, 5), count, names, levels, ids), 0);
      // A linked product may have changed since this one was saved.
      isSameTree =
          std::ranges::equal(std::span(levels, count), expected, {}, {}, &std::pair<int, KvPlacement>::first);
      const KvWTransform matrix = Turned(123);
      EXPECT_EQ(product.SetSubCompTransformationMatrix(1, count, &matrix), 0);
      product.FreeSubCompData(count, &names, &levels, &ids);
    }));
    if (!isSameTree) continue;
    ++compared;
    ListPlaces(*holder->GetChild(0), 1, found);
    expected.back().second = TurnedPlacement(123);
    EXPECT_TRUE(found == expected) << Outline(*original) << "\n" << Outline(*holder);
  }
  EXPECT_GT(compared, 0);
  std::printf("%d products compared\n", compared);
}

TEST_P(RealComponents, AreBuiltAgainFromTheirParts) {
  NORVLUMO_NEED_SAMPLES();
  int twins = 0;
  for (const std::string& path : Samples(".CATProduct")) {
    SCOPED_TRACE(path);
    const auto original = OpenWithEverything(path);
    std::vector<std::unique_ptr<CKvProduct>> parts;
    for (std::int32_t i = 0, status = 0; original != nullptr && i < original->GetChildCount(); ++i) {
      auto child = original->GetChild(i);
      const bool isThere =
          child->GetDocumentPath(status) != nullptr && status == 0 && child->GetInstanceName() != nullptr;
      if (isThere && child->GetDocumentKind() == CKvProduct::kPartDocument) parts.push_back(std::move(child));
    }
    if (parts.empty()) continue;
    ++twins;
    const auto twin = OpenWithEverything(WriteProduct("Twin", [&](CKvWCATProduct& product) {
      for (const auto& part : parts) {
        KvWTransform matrix;
        for (int i = 0; i < 12; ++i) matrix.elements[i / 3 * 4 + i % 3] = part->GetPosition()[i];
        std::int32_t status = 0;
        const int id = product.AddExistingComponent(part->GetDocumentPath(status), &matrix, 0);
        EXPECT_EQ(product.SetComponentInstanceName(id, part->GetInstanceName()), 0) << id;
      }
    }));
    ASSERT_EQ(twin->GetChildCount(), std::ssize(parts));
    for (std::int32_t i = 0, status = 0; i < twin->GetChildCount(); ++i) {
      const auto part = twin->GetChild(i);
      EXPECT_STREQ(part->GetInstanceName(), parts[i]->GetInstanceName());
      EXPECT_EQ(part->GetPosition(), parts[i]->GetPosition());
      EXPECT_EQ(part->GetDocumentIdentifier(), parts[i]->GetDocumentIdentifier());
      part->GetDocumentPath(status);
      EXPECT_EQ(status, 0);
    }
  }
  EXPECT_GT(twins, 0);
  std::printf("%d products built again\n", twins);
}

INSTANTIATE_TEST_SUITE_P(Releases, RealComponents, ::testing::Values(22));

}  // namespace
}  // namespace norvlumo::testing
