// Real products as components, and built again from their own parts and products.
#include "norvlumo/format/hex_text.h"
#include "norvlumo/product/existing_file.h"
#include "norvlumo/reader/product/product_inside.h"
#include "tests/product/written_product.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

using RealComponents = WrittenProduct;

// Those that a product of the release can hold.
std::vector<std::string> OfRelease(Release release) {
  std::vector<std::string> paths = Samples(".CATProduct");
  // Leaves products of the same release or an older one. The comparison is with the release that
  // the holder is written for, so the two instantiations run over different sets.
  std::erase_if(paths, [&](const std::string& path) { return ReadExistingRelease(path) > release; });
  return paths;
}

// The container and the id of the object that an instance, its bag and its shape are linked to.
std::vector<std::string> LinksOf(const CKvProduct& node) {
  using namespace assembly;
  // The cast to a reference throws for a node of another class, so a wrong node ends the test and
  // does not give an empty list.
  const Object* instance = dynamic_cast<const CKvProductInside&>(node).GetRootNode()->GetInstance()->object;
  const Object* bag = Referenced(instance, "_BagRepsList");
  std::vector<std::string> links;
  for (const Object* object : {instance, bag, Referenced(bag, "_Reps")}) {
    const CKvRawData* link = Object::GetReferenceRecord(object);
    // The three are in a chain, each found through the one before it. The list ends at the first
    // without a link, so it has none to three entries, and an empty one means that the instance
    // itself has no link.
    if (link == nullptr) break;
    links.push_back(BytesToHex(ContainerOf(BytesOf(link)).value()) + ":" +
                    std::to_string(CKvRawData::GetReferencedId(link)));
  }
  return links;
}

TEST_P(RealComponents, StayAsTheyAreButForTheOneThatIsPlaced) {
  NORVLUMO_NEED_SAMPLES();
  int compared = 0;
  for (const std::string& path : OfRelease(GetParam())) {
    SCOPED_TRACE(path);
    const auto original = OpenWithEverything(path);
    // A product without components has nothing below it to compare.
    if (original == nullptr || original->GetChildCount() == 0) continue;
    Places expected = PlacesBelow(*original);

    bool isSameTree = false;
    const auto holder = OpenWithEverything(WriteProduct("Holder", [&](CKvWCATProduct& product) {
      int count = 0, *levels = nullptr, *ids = nullptr;
      char** names = nullptr;
      // Leaves only the lambda when it fails. Then isSameTree stays false and the test goes on
      // with the next product.
      ASSERT_EQ(product.GetSubCompData(Add(product, path, 5), count, names, levels, ids), 0);
      // The reader knows nothing below the components of a linked product that is missing.
      isSameTree = std::ranges::equal(std::span(levels, count), expected, {}, {}, &Places::value_type::first);
      const KvWTransform matrix = Turned(123);
      // The numbers run from 1 to count, so this moves the last one below the component. The last
      // of the expected places is changed in the same way further down.
      EXPECT_EQ(product.SetSubCompTransformationMatrix(1, count, &matrix), 0);
      // Comes after the move, because the scene is expected to show the new place as well.
      AddScene(product, 1);
      // The arrays were filled by GetSubCompData and go back to the product, after their last use
      // above.
      product.FreeSubCompData(count, &names, &levels, &ids);
    }));
    if (!isSameTree) continue;
    ++compared;
    expected.back().second = TurnedPlacement(123);
    EXPECT_TRUE(PlacesBelow(*holder->GetChild(0)) == expected) << Outline(*original) << "\n"
                                                               << Outline(*holder);
    EXPECT_TRUE(PlacesInScene(*holder) == expected);
  }
  // Without this the test would pass if each sample were skipped.
  EXPECT_GT(compared, 0);
  std::printf("%d products compared\n", compared);
}

TEST_P(RealComponents, KeepTheirLooks) {
  NORVLUMO_NEED_SAMPLES();
  int compared = 0;
  for (const std::string& path : OfRelease(GetParam())) {
    SCOPED_TRACE(path);
    const auto original = OpenWithEverything(path);
    if (original == nullptr || original->GetChildCount() == 0) continue;
    const auto holder =
        OpenWithEverything(WriteProduct("Holder", [&](CKvWCATProduct& product) { Add(product, path, 5); }));
    // The holder adds only the level above, so the outline below its one component has to be that
    // of the product opened alone.
    EXPECT_EQ(Outline(*holder->GetChild(0)), Outline(*original));
    ++compared;
  }
  EXPECT_GT(compared, 0);
}

TEST_P(RealComponents, AreBuiltAgainFromTheirParts) {
  NORVLUMO_NEED_SAMPLES();
  int twins = 0;
  for (const std::string& path : OfRelease(GetParam())) {
    SCOPED_TRACE(path);
    const auto original = OpenWithEverything(path);
    std::vector<std::unique_ptr<CKvProduct>> parts;
    for (std::int32_t i = 0, status = 0; original != nullptr && i < original->GetChildCount(); ++i) {
      auto child = original->GetChild(i);
      // The path is asked for first, because that call sets the status that is compared next.
      const bool isThere =
          child->GetDocumentPath(status) != nullptr && status == 0 && child->GetInstanceName() != nullptr;
      const bool isLinked = child->GetDocumentKind() != CKvProduct::kComponent && child->IsDocumentLoaded();
      // The twin is compared link by link, so parts whose instance has no link are left out. The
      // nodes are kept, as the twin is built from them and compared with them.
      if (isThere && isLinked && !LinksOf(*child).empty()) parts.push_back(std::move(child));
    }
    if (parts.empty()) continue;
    ++twins;
    const auto twin = OpenWithEverything(WriteProduct("Twin", [&](CKvWCATProduct& product) {
      for (const auto& part : parts) {
        KvWTransform matrix;
        // Twelve numbers in groups of three go into rows of four: number 5 goes to 5 / 3 * 4 + 5 %
        // 3 = 6. Elements 3, 7, 11 and 15 stay as the constructor has them.
        for (int i = 0; i < 12; ++i) matrix.elements[i / 3 * 4 + i % 3] = part->GetPosition()[i];
        std::int32_t status = 0;
        const int id = product.AddExistingComponent(part->GetDocumentPath(status), &matrix, 0);
        EXPECT_EQ(product.SetComponentInstanceName(id, part->GetInstanceName()), 0) << id;
      }
    }));
    // Has to stop the test on a mismatch, since the loop below uses the same index for both.
    ASSERT_EQ(twin->GetChildCount(), std::ssize(parts));
    for (std::int32_t i = 0, status = 0; i < twin->GetChildCount(); ++i) {
      const auto part = twin->GetChild(i);
      EXPECT_STREQ(part->GetInstanceName(), parts[i]->GetInstanceName());
      EXPECT_EQ(part->GetPosition(), parts[i]->GetPosition());
      EXPECT_EQ(part->GetDocumentIdentifier(), parts[i]->GetDocumentIdentifier());
      // The writer has to find the same containers and objects in each part as the product that
      // was there before.
      EXPECT_EQ(LinksOf(*part), LinksOf(*parts[i])) << part->GetInstanceName();
      EXPECT_EQ(part->GetChildCount(), parts[i]->GetChildCount());
      part->GetDocumentPath(status);
      EXPECT_EQ(status, 0);
    }
  }
  EXPECT_GT(twins, 0);
  std::printf("%d products built again\n", twins);
}

INSTANTIATE_TEST_SUITE_P(Releases, RealComponents, ::testing::Values(kR13, kR32));

}  // namespace
}  // namespace norvlumo::testing
