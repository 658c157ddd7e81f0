// Opening a CGR of a million triangles and fetching every vertex and index is to take no longer than reading
// them from a binary STL into an array, and at most 4 times the file in memory. Ten times the faces or bodies
// take at most 12 times as long.
#include <benchmark/benchmark.h>

#include <cstring>

#include "bench/heap_meter.h"
#include "norvlumo/platform/files.h"
#include "tests/support/cgr_builder.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::bench {
namespace {

using namespace norvlumo::testing;

void FetchAll(Bytes file) {
  OpenedCgr cgr(std::move(file));
  for (std::int32_t i = 0; const CKvBodyTess* body = cgr->GetBody(i); ++i) {
    for (std::int32_t j = 0; const float* vertex = body->GetVertex(j); ++j)
      benchmark::DoNotOptimize(*vertex + 0);
    for (std::int32_t j = 0; const CKvFaceTess* face = body->GetFace(j); ++j) {
      for (std::int32_t k = 0, count = 3 * face->GetTriangleCount(); k < count; ++k)
        benchmark::DoNotOptimize(face->GetTriangleIndex(k));
    }
  }
}

// Of the records of 50 bytes, through a small buffer.
void ReadStl(const std::string& path, std::size_t triangles) {
  const platform::FileHandle file = platform::OpenFile(path, "rb");
  std::vector<float> corners(9 * triangles);
  std::vector<char> block(50 * 10'000);
  for (std::size_t done = 0; const std::size_t count = std::fread(block.data(), 50, 10'000, file.get());
       done += count) {
    for (std::size_t i = 0; i < count; ++i) std::memcpy(&corners[9 * (done + i)], &block[50 * i + 12], 36);
  }
  benchmark::DoNotOptimize(corners.data());
}

void MillionTriangles(benchmark::State& state) {
  constexpr std::uint32_t kTriangles = 1'000'000;
  const ScratchDirectory directory;
  const Bytes file = CgrFile(SceneBytes().Collection(1).Body(kTriangles / 2, kTriangles));
  WriteWholeFile(directory.File("cgr"), std::string(file.begin(), file.end()));
  WriteWholeFile(directory.File("stl"), std::string(50 * kTriangles, '\1'));
  double stl = 0, cgr = 0;
  for (auto _ : state) {
    ForgetFreeMemory(state);
    stl += ProcessorSecondsOf([&] { ReadStl(directory.File("stl"), kTriangles); });
    ForgetFreeMemory(state);
    const HeapMeter heap;
    cgr += ProcessorSecondsOf([&] { FetchAll(*platform::ReadFile(directory.File("cgr"))); });
    state.counters["heap/file"] = static_cast<double>(heap.PeakBytes()) / static_cast<double>(file.size());
  }
  state.counters["time/STL"] = cgr / stl;
}
BENCHMARK(MillionTriangles)->Unit(benchmark::kMillisecond);

void ManyParts(benchmark::State& state) {
  const auto bodies = static_cast<std::uint32_t>(state.range(0));
  SceneBytes scene;
  scene.Collection(bodies);
  for (std::uint32_t i = 0; i < bodies; ++i) scene.Body(3, 1, static_cast<std::uint32_t>(state.range(1)));
  const Bytes file = CgrFile(scene);
  for (auto _ : state) {
    ForgetFreeMemory(state);
    FetchAll(file);
  }
}
BENCHMARK(ManyParts)
    ->ArgNames({"bodies", "faces"})
    ->Args({10'000, 1})
    ->Args({100'000, 1})
    ->Args({1, 10'000})
    ->Args({1, 100'000})
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace norvlumo::bench
