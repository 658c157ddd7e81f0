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

// Of every attribute in the container of materials: the type of its object, its name, and its own type.
std::set<std::string> AttributeForms(const std::string& path) {
  std::set<std::string> forms;
  const WholeDocument document(path);
  for (const CKvSpecObject* object : ObjectsOf(document.FindBlock("CATMaterialCont"))) {
    for (std::int32_t i = 0; i < CKvSpecObject::GetAttributeCount(object); ++i) {
      const CKvSpecAttribute* attribute = CKvSpecObject::GetAttribute(object, i);
      forms.insert(std::string(CKvSpecObject::GetTypeName(object)) + " " +
                   CKvSpecAttribute::GetName(attribute) + (attribute->IsList() ? " list of " : " ") +
                   std::to_string(attribute->GetTypeCode()));
    }
  }
  return forms;
}

class WrittenAndRealMaterials : public MaterialHost {};
INSTANTIATE_TEST_SUITE_P(Release, WrittenAndRealMaterials, ::testing::Values(kR20));

TEST_P(WrittenAndRealMaterials, RealPartsOfTheSameReleaseHaveEveryAttribute) {
  NORVLUMO_NEED_SAMPLES();
  const KvWMaterial material;
  BeginPart(kPartBody, &material);
  Close();
  const std::set<std::string> written = AttributeForms(part_);
  ASSERT_FALSE(written.empty());

  std::set<std::string> real;
  const int release = ProbeDocument(part_).release;
  for (const std::string& path : Samples(".CATPart")) {
    if (ProbeDocument(path).release == release && ReadWholeFile(path).find("SAMDensity") != std::string::npos)
      real.merge(AttributeForms(path));
  }
  for (const std::string& form : written) EXPECT_TRUE(real.contains(form)) << form;
}

}  // namespace
}  // namespace norvlumo::testing
