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
      // The ids of the materials are not known beforehand, so 1 to 199 are tried and those without
      // a material passed over.
      for (std::int32_t id = 1; id < 200; ++id) {
        std::unique_ptr<CKvMaterialFeature> material;
        if (document.GetMaterial(id, material) != CKV_DONE) continue;
        const auto known = kDensities.find(LabelOf(*material));
        if (known == kDensities.end()) continue;
        // The density must match exactly, but its place among the values is not asked for. A known
        // material without an analysis fails here, since its list is empty.
        EXPECT_THAT(AnalysisValues(*material), ::testing::Contains(known->second)) << path;
        releases.insert(ProbeDocument(path).release);
      }
    }
  }
  // With an empty set, begin() and rbegin() must not be read. The set is sorted, so the two checks
  // below take the oldest and the newest release: samples from both sides of 23 must have been
  // seen, or nothing was compared across it.
  ASSERT_FALSE(releases.empty());
  EXPECT_LT(*releases.begin(), 23);
  EXPECT_GE(*releases.rbegin(), 23) << "where types have other numbers";
}

struct ReadMaterial {
  std::string label;
  std::vector<double> analysis;
  CKvRmaLighting light;
};

std::vector<ReadMaterial> MaterialsOf(const std::string& path) {
  std::vector<ReadMaterial> materials;
  const CKvMaterialDocument document(path);
  for (std::int32_t id = 1; id < 200; ++id) {
    std::unique_ptr<CKvMaterialFeature> material;
    if (document.GetMaterial(id, material) != CKV_DONE) continue;
    const auto rendering = Take(*material, &CKvMaterialFeature::GetRenderingMaterial);
    // The entry is added first and its light filled in place; the reference holds only until the
    // vector changes. The entry is taken away again if no lighting can be read, so every material
    // in the result has one.
    ReadMaterial& read =
        materials.emplace_back(ReadMaterial{LabelOf(*material), AnalysisValues(*material), {}});
    if (rendering == nullptr || rendering->GetLighting(read.light) != CKV_DONE) materials.pop_back();
  }
  return materials;
}

// A line for each, which has it.
void WriteAgain(const std::vector<ReadMaterial>& materials, Release release, const std::string& path) {
  const auto color = [](const KvMaterialColor& stored) { return KvWColor{stored[0], stored[1], stored[2]}; };
  const RunningSession session;
  KvWBodyProp set;
  session.Module().InitializeCATPart(&set, KvWV5Rx(IndexOf(release)), false);
  const int part = session.Module().CreateV5File(path.c_str(), false);
  for (const auto& [label, values, light] : materials) {
    KvWMaterial material = NamedMaterial(label);
    // By position, in the order of the writer's fields. Two numbers that change places would still
    // compile and show only when the copies are compared.
    material.rendering.lighting = {
        light.luminosity,          color(light.ambientColor), light.contrast,
        color(light.diffuseColor), light.shininess,           color(light.specularColor),
        light.specularExponent,    light.transparency,        color(light.transparencyColor),
        light.refraction,          light.reflectivity};
    // Any other number of values leaves the defaults in place, which is why the test compares the
    // analysis only where the original has five.
    auto analysis = std::make_unique<KvWIsotropicMaterial>();
    if (values.size() == 5) {
      analysis->youngModulus = values[0];
      analysis->poissonRatio = values[1];
      analysis->density = values[2];
      analysis->shearModulus = values[3];
      analysis->thermalExpansion = values[4];
    }
    material.analysis = analysis.release();
    CKvWLine3D line;
    ASSERT_GE(line.CreateEntity({}, {1, 0, 0}, nullptr), 0);
    ASSERT_EQ(line.SetMaterial(&material), 0);
  }
  ASSERT_GE(session.Module().CloseV5File(part), 0);
}

TEST(RealMaterials, AreTheSameWhenTheyAreWrittenAgain) {
  NORVLUMO_NEED_SAMPLES();
  const ScratchDirectory scratch;
  int count = 0;
  for (const char* extension : {".CATPart", ".CATProduct", ".CATMaterial"}) {
    for (const std::string& path : Samples(extension)) {
      const std::vector<ReadMaterial> originals = MaterialsOf(path);
      if (originals.empty()) continue;
      // The count goes up before it picks a release, so the first file with materials takes the
      // one at index 1 and later files go through the rest in turn. Each sample is written for one
      // release, not for all of them.
      const Release release = kWrittenReleases[static_cast<std::size_t>(++count) % kReleaseCount];
      SCOPED_TRACE(path + ", V5R" + std::to_string(Number(release)));
      // Materials of products and libraries are copied into a part as well. The same file is
      // written anew for each sample, so it must be read before the next one comes.
      WriteAgain(originals, release, scratch.File("Copy.CATPart"));
      const std::vector<ReadMaterial> copies = MaterialsOf(scratch.File("Copy.CATPart"));
      // The loop goes through both lists by one index, so it must not start if their lengths
      // differ. Both are in rising order of ids; a copy meets its original only if ids rise in the
      // order of writing.
      ASSERT_EQ(copies.size(), originals.size());
      for (std::size_t i = 0; i < copies.size(); ++i) {
        const CKvRmaLighting &copy = copies[i].light, &original = originals[i].light;
        EXPECT_EQ(copies[i].label, originals[i].label);
        if (originals[i].analysis.size() == 5) {
          EXPECT_EQ(copies[i].analysis, originals[i].analysis);
        }
        // The outer parentheses keep the commas within the braces from splitting the macro's
        // arguments.
        EXPECT_EQ(
            (std::array{copy.ambientColor, copy.diffuseColor, copy.specularColor, copy.transparencyColor}),
            (std::array{original.ambientColor, original.diffuseColor, original.specularColor,
                        original.transparencyColor}));
        EXPECT_EQ(
            (std::array{copy.luminosity, copy.contrast, copy.shininess, copy.specularExponent,
                        copy.transparency, copy.refraction, copy.reflectivity}),
            (std::array{original.luminosity, original.contrast, original.shininess, original.specularExponent,
                        original.transparency, original.refraction, original.reflectivity}));
      }
    }
  }
  EXPECT_GT(count, 0);
}

// Of every attribute in the container of materials: the type of its object, its name, and its own type.
std::set<std::string> AttributeForms(const std::string& path) {
  std::set<std::string> forms;
  const WholeDocument document(path);
  for (const CKvSpecObject* object : ObjectsOf(document.FindBlock("CATMaterialCont"))) {
    for (std::int32_t i = 0; i < CKvSpecObject::GetAttributeCount(object); ++i) {
      const CKvSpecAttribute* attribute = CKvSpecObject::GetAttribute(object, i);
      // An object of type T with an attribute A of type 3 gives "T A 3", or "T A list of 3" for a
      // list. The set tells that a form occurs, not how often or with what value.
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
  // Without this an empty set would let the last loop pass with nothing checked.
  ASSERT_FALSE(written.empty());

  std::set<std::string> real;
  const int release = ProbeDocument(part_).release;
  for (const std::string& path : Samples(".CATPart")) {
    // The release is asked first, which spares reading the other files whole. If no part has both
    // the release and SAMDensity, real stays empty and each written form fails.
    if (ProbeDocument(path).release == release && ReadWholeFile(path).find("SAMDensity") != std::string::npos)
      real.merge(AttributeForms(path));
  }
  for (const std::string& form : written) EXPECT_TRUE(real.contains(form)) << form;
}

}  // namespace
}  // namespace norvlumo::testing
