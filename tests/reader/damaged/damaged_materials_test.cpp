// Damage to the container of materials, in a material document and in real parts.
#include <gtest/gtest.h>

#include <cstring>
#include <ctime>
#include <filesystem>

#include "norvlumo/reader/core/container/container_streams.h"
#include "tests/materials/material_fixture.h"
#include "tests/reader/damaged/damage.h"
#include "tests/reader/damaged/whole_reading.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

// Both tests hand a sound file to DamageContainerOf, one made by the library and one from the
// samples, and judge the number of failures it returns.
class DamagedMaterials : public MaterialHost {
protected:
  // Within the container, so that all else stays sound. Gives the number of trials that found a failure.
  int DamageContainerOf(const std::string& sound, std::uint32_t trials) {
    const WholeDocument document(sound);
    const V5ContainerStruct& record = document.GetRecord();
    const auto container = std::ranges::find(record.containers, "CATMaterialCont", &ContainerEntry::name);
    const Bytes data = ReadContainerData(*container, record).value();
    const Bytes file = ToBytes(ReadWholeFile(sound));
    // A real stream can lie in several pieces; its attributes come early.
    const auto start = std::ranges::search(file, std::span(data).first(256)).begin() - file.begin();
    // The first 256 bytes find the place in the file, and the length runs on for as long as file
    // and container agree. If the first 600 bytes of a container of 1000 lie together, about 600
    // are open to damage.
    const auto length = std::ranges::mismatch(data, std::span(file).subspan(start)).in1 - data.begin();
    // The sound file has to read without a failure, or the failures counted below would prove
    // nothing about the damage.
    EXPECT_EQ(ReadEverything(sound).failure, "");

    const std::string path = folder_.File("Damaged");
    int failures = 0;
    for (std::uint32_t seed = 0; seed < trials; ++seed) {
      // Each trial starts from the sound bytes, so damage doesn't add up and the seed alone
      // repeats a trial.
      Bytes damaged = file;
      Damage(seed).Overwrite(std::span(damaged).subspan(start, length));
      WriteWholeFile(path, TextOf(damaged));
      const std::clock_t begin = std::clock();
      failures += !ReadEverything(path).failure.empty();
      EXPECT_LT(std::clock() - begin, 5 * CLOCKS_PER_SEC) << seed;
    }
    return failures;
  }
};
INSTANTIATE_TEST_SUITE_P(Release, DamagedMaterials, ::testing::Values(kR19));

TEST_P(DamagedMaterials, AMaterialDocument) {
  BeginPart();
  Module().CreateLinkedMaterialDoc(library_.c_str());
  // The shader points to bump, and bump connects to node, which nests one shader in another. All
  // three are locals and have to live through the calls in the loop.
  KvWShader node, shader;
  KvWRMAParameter bump;
  bump.index = 97;
  bump.valueType = kVoidValue;
  bump.SetConnectingParameter(KvWShaderType(15), &node);
  shader.parameterCount = 1;
  shader.parameters = &bump;
  KvWTextureImage image;
  std::strcpy(image.imagePath, "wood.jpg");
  const KvWTextureVein vein;
  for (const KvWTexture* texture : std::initializer_list<const KvWTexture*>{&image, &vein}) {
    KvWMaterial material;
    material.rendering.SetTexture(texture);
    material.rendering.SetShader(KvWShaderType(2), &shader);
    ASSERT_GT(Module().AddMaterialToLinkedFile(&material, false), 0);
  }
  // The library file is closed first, since DamageContainerOf reads it from the disk.
  Close();
  const int failures = DamageContainerOf(library_, 200);
  EXPECT_GT(failures, 0);
  EXPECT_LT(failures, 200) << "some reach the questions";
}

TEST_P(DamagedMaterials, TheSmallestRealPartWithAMaterial) {
  NORVLUMO_NEED_SAMPLES();
  std::vector<std::string> paths = Samples(".CATPart");
  // Sorted by size, so the search below, which loads whole files, starts with the smallest and
  // stops at the first hit.
  std::ranges::stable_sort(paths, {},
                           [](const std::string& path) { return std::filesystem::file_size(path); });
  const auto part = std::ranges::find_if(paths, [](const std::string& path) {
    return ReadWholeFile(path).find("SAMDensity") != std::string::npos;
  });
  ASSERT_NE(part, paths.end());
  EXPECT_GT(DamageContainerOf(*part, 40), 0);
}

}  // namespace
}  // namespace norvlumo::testing
