#include <numeric>
#include <set>

#include "norvlumo/reader/product/product_inside.h"
#include "tests/reader/product/product_fixture.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

// By itself a product may miss parts that others of the assembly find.
void CompareWithItsOwnTree(const CKvProductInside& product, const std::string& path) {
  std::string inside = TreeOf(product, false), alone = TreeOf(*Open(path), false);
  EXPECT_LE(std::erase(inside, '?'), std::erase(alone, '?')) << path;
  EXPECT_EQ(inside, alone) << path;
}

void CheckNode(const CKvProdAsm& node, std::set<std::string>& opened) {
  const CKvProductInside product(node);
  const std::string path = node.GetSource().path.stored;
  // All objects of a node have its name, so each has found its own partner.
  for (const CKvProdAsm::Layer& layer : node.GetLayers()) {
    if (layer.scope != &node) {
      EXPECT_EQ(layer.attributes->object->GetInstanceNumber(),
                node.GetInstance()->object->GetInstanceNumber())
          << path;
    }
  }
  if (node.GetSource().product == nullptr) return;
  EXPECT_EQ(node.GetChildren().size(), node.GetSource().product->components.size()) << path;
  // A component and its instances are saved together, so that all below it pair.
  if (node.GetKind() == CKvProduct::kComponent && !node.GetInstance()->components.empty()) {
    for (const CKvProdAsm* child : node.GetChildren()) {
      EXPECT_EQ(std::ranges::count(child->GetLayers(), node.GetParent(), &CKvProdAsm::Layer::scope), 1)
          << path;
    }
  }
  if (node.IsOwner() && node.GetParent() != nullptr && opened.insert(path).second)
    CompareWithItsOwnTree(product, path);
}

TEST(ProductSamples, HaveTheTreesThatTheirProductsList) {
  NORVLUMO_NEED_SAMPLES();
  for (const std::string& path : Samples(".CATProduct")) {
    SCOPED_TRACE(path);
    const CKvProductInside product(path.c_str(), DocumentKind::kProbe, {});
    if (!product.IsLoaded()) continue;
    std::set<std::string> opened;
    CheckNode(*product.GetRootNode(), opened);
    product.GetRootNode()->VisitDescendants([&](const CKvProdAsm& node) { CheckNode(node, opened); });
    EXPECT_EQ(TreeOf(product), TreeOf(*OpenProductFile(std::filesystem::relative(path).string().c_str())));
  }
}

TEST(ProductSamples, HaveOneConstraintForEachConnectionAndOfTheTypeOfItsName) {
  NORVLUMO_NEED_SAMPLES();
  const std::map<std::string, std::int32_t> types{{"Offset", 9},          {"Fix", 8},
                                                  {"Coincidence", 0},     {"Angle", 5},
                                                  {"Surface contact", 1}, {"Line contact", 2},
                                                  {"Point contact", 3},   {"Annular contact", 4},
                                                  {"Parallelism", 6},     {"Perpendicularity", 7}};
  for (const std::string& path : Samples(".CATProduct")) {
    const CKvProductInside product(path.c_str(), DocumentKind::kProbe, {{.loadConstraints = 1}});
    std::vector<std::unique_ptr<CKvConstraintObject>> members;
    const auto manager = product.GetConstraintManager();
    for (std::int32_t i = 0; manager && i < manager->GetCount(); ++i)
      members.push_back(manager->GetConstraint(i));
    std::size_t count = 0;
    for (std::size_t next = 0; next < members.size(); ++next) {
      if (const auto* set = dynamic_cast<const CKvConstraintSet*>(members[next].get())) {
        for (std::int32_t i = 0; i < set->GetCount(); ++i) members.push_back(set->GetConstraint(i));
      } else if (const auto* constraint = dynamic_cast<const CKvConstraint*>(members[next].get())) {
        ++count;
        const std::string name = constraint->GetName().value_or("");
        if (const auto type = types.find(name.substr(0, name.find('.'))); type != types.end()) {
          EXPECT_EQ(constraint->GetType(), type->second) << path << ' ' << name;
        }
        if (constraint->GetType() != CKvConstraint::kFixTogether) continue;
        std::vector<std::int32_t> fixed;
        EXPECT_EQ(constraint->GetFixedElement(fixed), CKV_DONE) << path << ' ' << name;
        EXPECT_GE(fixed.size(), 2u) << path << ' ' << name;
      }
    }
    for (const auto* discipline :
         assembly::Listed(product.GetRootNode()->GetProductObject(), "_RepresentedBy")) {
      if (!CKvSpecObject::IsOfType(discipline, spec_type::kAsmGeometry)) continue;
      for (const auto* connection : assembly::Listed(discipline, "_hasConnections")) {
        if (assembly::RawLinkOf(connection, "_ShapeConnector") != nullptr) --count;
      }
    }
    EXPECT_EQ(count, 0u) << path;
  }
}

TEST(ProductSamples, TellWhereEachLineOfACutEnds) {
  NORVLUMO_NEED_SAMPLES();
  int cuts = 0;
  for (const std::string& path : Samples(".CATProduct")) {
    const CKvProductInside product(path.c_str(), DocumentKind::kProbe, {});
    const auto sections = product.GetSectionPlaneFactory();
    for (std::int32_t i = 0; sections && i < sections->GetCount(); ++i) {
      const auto section = sections->GetSectionPlane(i);
      std::int32_t count = 0, mode = 0;
      EXPECT_EQ(section->GetCutMode(mode), CKV_DONE) << path;
      section->GetResultCount(count);
      for (std::int32_t cut = 0; cut < count; ++cut, ++cuts) {
        std::vector<double> coordinates;
        std::vector<std::int32_t> sizes;
        section->GetResultCoordinates(cut, coordinates);
        EXPECT_EQ(section->GetResultLineSizes(cut, sizes), CKV_DONE) << path;
        EXPECT_EQ(3 * std::reduce(sizes.begin(), sizes.end()), std::ssize(coordinates)) << path;
        EXPECT_EQ(std::ranges::count(sizes, 1), 0) << path;
      }
    }
  }
  EXPECT_GT(cuts, 20);
}

}  // namespace
}  // namespace norvlumo::testing
