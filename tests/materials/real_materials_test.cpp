// The survey of the samples sees to it that each real material has a label, a look and all values of its
// analysis. These tests mind what the values are.
#include <set>

#include "tests/materials/material_fixture.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

// Opens nothing but the container of materials.
TEST(RealMaterials, HaveTheSameDensityInOldAndNewReleases) {
  NORVLUMO_NEED_SAMPLES();
  const std::map<std::string, double> kDensities{{"Steel", 7860}, {"Aluminium", 2710}};
  std::set<int> releases;
  for (const char* extension : {".CATPart", ".CATProduct"}) {
    for (const std::string& path : Samples(extension)) {
      const CKvMaterialDocument document(path);
      for (std::int32_t id = 1; id < 200; ++id) {
        CKvMaterialFeature* found = nullptr;
        if (document.GetMaterial(id, found) != CKV_DONE) continue;
        const std::unique_ptr<CKvMaterialFeature> material(found);
        const auto known = kDensities.find(LabelOf(*material));
        if (known == kDensities.end()) continue;
        EXPECT_THAT(AnalysisValues(*material), ::testing::Contains(known->second)) << path;
        releases.insert(ProbeDocument(path).release);
      }
    }
  }
  ASSERT_FALSE(releases.empty());
  EXPECT_LT(*releases.begin(), 23);
  EXPECT_GE(*releases.rbegin(), 23) << "where types have other numbers";
}

}  // namespace
}  // namespace norvlumo::testing
