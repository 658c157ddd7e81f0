// Writing products of 1,000 to 100,000 instances of ten parts, and a product that holds such a one with all
// its sub-components placed and in a scene.
//
// Limit: a step of 10 costs at most 12 times as much.
#include <benchmark/benchmark.h>

#include <string>

#include "bench/heap_meter.h"
#include "norvlumo/norvlumo.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace {

// Instance i takes part i % kParts, so instance 23 uses Part3.
constexpr int kParts = 10;
constexpr KvWV5Rx kRelease{22};
// Four rows of four: no rotation, and a shift by 1.5, 2.5 and 3.5 in the last row.
constexpr KvWTransform kPlacement{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 1.5, 2.5, 3.5, 1}};

// Makes the ten parts once, then writes products that refer to them by path. Failures on the way
// are gathered in one flag, which Judge hands to the benchmark at the end.
class Workshop {
public:
  Workshop() {
    for (int i = 0; i < kParts; ++i) {
      parts_[i] = folder_.File("Part" + std::to_string(i) + ".CATPart");
      KvWPartOpt options;
      options.filePath = parts_[i].c_str();
      options.release = kRelease;
      CKvWCATPart* part = nullptr;
      Note(session_.Module().CreateV5CATPart(&options, part));
      // Each part is closed before a product names its file.
      Note(session_.Module().CloseV5CATPart(part));
    }
  }

  std::string WriteFlat(int instances) {
    return Write("Flat.CATProduct", [&](CKvWCATProduct& product) {
      for (int i = 0; i < instances; ++i)
        Note(product.AddExistingComponent(parts_[i % kParts].c_str(), &kPlacement, 0));
    });
  }

  // Takes the path that WriteFlat returned and the same number of instances, since every one of
  // them is addressed by its number here.
  void WriteHolder(const std::string& flat, int instances) {
    Write("Holder.CATProduct", [&](CKvWCATProduct& product) {
      // Comes first, because the placements and the scene below refer to this component as number
      // 1.
      Note(product.AddExistingComponent(flat.c_str(), nullptr, 0));
      KvWScene scene;
      scene.imageSize = 1;
      scene.imageBytes = new unsigned char[1]{};
      scene.camera = new KvWCamera{.origin = {}, .sight = {1, 0, 0}, .zenith = {0, 0, 1}};
      scene.componentCount = instances;
      // Has to be as long as componentCount says, and the loop fills every element.
      scene.components = new KvWSceneComp[instances];
      for (int i = 0; i < instances; ++i) {
        // Sub-components count from 1, so i = 0 places number 1 and the last round places number
        // instances.
        Note(product.SetSubCompTransformationMatrix(1, i + 1, &kPlacement));
        scene.components[i].componentId = 1;
        scene.components[i].subComponentId = i + 1;
        scene.components[i].targetComponent = true;
      }
      Note(product.CreateScene(&scene));
    });
  }

  // To be called after the loop. It then also reports failures from the constructor and from a
  // product written before the timing.
  void Judge(benchmark::State& state) const {
    if (hasFailed_) state.SkipWithError("a call failed");
  }

private:
  // Calls fill between creating and closing the product, and leaves it out if no product came
  // back. The path is returned even after a failure, which only the flag tells.
  std::string Write(const char* name, auto fill) {
    const std::string path = folder_.File(name);
    KvWProdOpt options;
    options.filePath = path.c_str();
    options.release = kRelease;
    options.scenes = true;
    CKvWCATProduct* product = nullptr;
    Note(session_.Module().CreateV5CATProduct(&options, product));
    if (product != nullptr) fill(*product);
    Note(session_.Module().CloseV5CATProduct(product));
    return path;
  }

  // Once set, the flag stays set, so a later success cannot hide a failure. Results of 0 and above
  // count as success.
  void Note(int result) { hasFailed_ |= result < 0; }

  norvlumo::testing::ScratchDirectory folder_;
  norvlumo::testing::RunningSession session_;
  std::string parts_[kParts];
  bool hasFailed_ = false;
};

void Instances(benchmark::State& state) {
  Workshop workshop;
  for (auto _ : state) {
    norvlumo::bench::ForgetFreeMemory(state);
    workshop.WriteFlat(static_cast<int>(state.range(0)));
  }
  workshop.Judge(state);
}
BENCHMARK(Instances)->RangeMultiplier(10)->Range(1000, 100000)->Unit(benchmark::kMillisecond);

void PlacedSubComponents(benchmark::State& state) {
  Workshop workshop;
  const int instances = static_cast<int>(state.range(0));
  // Written once, outside the timing. Each round writes only the holder, which refers to this
  // file.
  const std::string flat = workshop.WriteFlat(instances);
  for (auto _ : state) {
    norvlumo::bench::ForgetFreeMemory(state);
    workshop.WriteHolder(flat, instances);
  }
  workshop.Judge(state);
}
BENCHMARK(PlacedSubComponents)->RangeMultiplier(10)->Range(1000, 100000)->Unit(benchmark::kMillisecond);

}  // namespace
