// Parts of 100 to 10,000 lines, each with a material and an image of its own, and material documents of as
// many materials.
//
// Limits: a step of 10 costs at most 12 times as much. Opening a material document and asking every side of
// every material takes no longer than writing it.
#include <benchmark/benchmark.h>

#include <array>
#include <cstdio>
#include <memory>
#include <string>

#include "bench/heap_meter.h"
#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace {

// The number goes into both the name and the path, so that no two materials of a document are
// alike: 7 gives "Material 7" and "textures/7.jpg".
KvWMaterial NumberedMaterial(int number) {
  KvWMaterial material;
  material.name = norvlumo::CopyText(("Material " + std::to_string(number)).c_str());
  KvWTextureImage image;
  std::snprintf(image.imagePath, sizeof(image.imagePath), "textures/%d.jpg", number);
  material.rendering.SetTexture(&image);
  return material;
}

// Writes the files of one benchmark and reads the material document back. Read opens what
// Write(true) has left at library_, so that must run first. A failed call marks the benchmark's
// state instead of throwing.
class Foundry {
public:
  explicit Foundry(benchmark::State& state) : state_(state) {}

  void Write(bool intoLibrary) {
    CCatV5Module& module = session_.Module();
    KvWBodyProp set;
    module.InitializeCATPart(&set, KvWV5Rx(22), false);
    const int part = module.CreateV5File(folder_.File("Wires.CATPart").c_str(), false);
    // The loop below adds to this document, so it has to be there first. The part is created and
    // closed in this case too, but gets no lines.
    if (intoLibrary) Expect(module.CreateLinkedMaterialDoc(library_.c_str()) > 0);
    for (int i = 0; i < state_.range(0); ++i) {
      KvWMaterial material = NumberedMaterial(i);
      if (intoLibrary) {
        Expect(module.AddMaterialToLinkedFile(&material, false) > 0);
      } else {
        CKvWLine3D line;
        // The material is set only if the line was created. The first call may return any number
        // from 0 up, the second has to return exactly 0.
        Expect(line.CreateEntity({0, 0, 1.0 * i}, {1, 0, 0}, nullptr) >= 0 &&
               line.SetMaterial(&material) == 0);
      }
    }
    Expect(module.CloseV5File(part) >= 0);
  }

  void Read() {
    // Opened anew on each call, so that the time of reading includes that of opening.
    const CKvMaterialDocument document(library_);
    std::unique_ptr<CKvMaterialFamily> family;
    // Without the family there is nothing to ask, whereas a single material that fails below is
    // noted and the others are still asked.
    if (!Expect(document.GetFamily(0, family) == CKV_DONE)) return;
    for (std::uint32_t i = 0; i < state_.range(0); ++i) {
      std::unique_ptr<CKvMaterialFeature> material;
      if (Expect(family->GetMaterial(i, material) == CKV_DONE)) Ask(*material);
    }
  }

private:
  // Turns a getter that fills a pointer into one that returns it. The status is dropped: a side
  // that the getter does not fill comes back as null, which Ask tests.
  template <typename Side>
  static std::unique_ptr<Side> Take(const CKvMaterialFeature& material,
                                    CKv_ERROR (CKvMaterialFeature::*get)(std::unique_ptr<Side>&) const) {
    std::unique_ptr<Side> side;
    (material.*get)(side);
    return side;
  }

  void Ask(const CKvMaterialFeature& material) {
    const auto analysis = Take(material, &CKvMaterialFeature::GetAnalysisMaterial);
    const auto drawing = Take(material, &CKvMaterialFeature::GetDrawingMaterial);
    const auto rendering = Take(material, &CKvMaterialFeature::GetRenderingMaterial);
    // The three sides must be there before they are dereferenced below. A composite side must be
    // absent, as none was written.
    if (!Expect(analysis && drawing && rendering &&
                !Take(material, &CKvMaterialFeature::GetCompositeMaterial)))
      return;
    std::string label;
    std::array<double, 5> values;
    std::int32_t pattern = 0;
    CKvRmaLighting lighting;
    CKvRmaImageTexture image;
    // The list is built in full before the loop starts, so all five getters run even if the first
    // one fails, and image is filled by the time its name is tested.
    for (const CKv_ERROR status : {material.GetLabel(label), analysis->GetIsotropicProperties(values),
                                   drawing->GetPatternKind(pattern), rendering->GetLighting(lighting),
                                   rendering->GetImageTexture(image)}) {
      Expect(status == CKV_DONE);
    }
    Expect(!image.fileName.empty());
  }

  // SkipWithError does not leave the calling function, so callers that need the result to go on
  // must test what this returns.
  bool Expect(bool holds) {
    if (!holds) state_.SkipWithError("a call failed");
    return holds;
  }

  benchmark::State& state_;
  norvlumo::testing::ScratchDirectory folder_;
  norvlumo::testing::RunningSession session_;
  // Built from folder_, so it must be declared after it.
  const std::string library_ = folder_.File("Many.CATMaterial");
};

void LinesWithMaterials(benchmark::State& state) {
  Foundry foundry(state);
  for (auto _ : state) {
    norvlumo::bench::ForgetFreeMemory(state);
    foundry.Write(false);
  }
}
BENCHMARK(LinesWithMaterials)->RangeMultiplier(10)->Range(100, 10000)->Unit(benchmark::kMillisecond);

void WritingAMaterialDocument(benchmark::State& state) {
  Foundry foundry(state);
  for (auto _ : state) {
    norvlumo::bench::ForgetFreeMemory(state);
    foundry.Write(true);
  }
}
BENCHMARK(WritingAMaterialDocument)->RangeMultiplier(10)->Range(100, 10000)->Unit(benchmark::kMillisecond);

void ReadingAMaterialDocument(benchmark::State& state) {
  Foundry foundry(state);
  // Written once and before the loop, so that only reading is timed.
  foundry.Write(true);
  for (auto _ : state) {
    norvlumo::bench::ForgetFreeMemory(state);
    foundry.Read();
  }
}
BENCHMARK(ReadingAMaterialDocument)->RangeMultiplier(10)->Range(100, 10000)->Unit(benchmark::kMillisecond);

}  // namespace
