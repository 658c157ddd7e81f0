// Parts of points, created and closed. Time and memory are to grow in proportion, by a factor of 12 at most
// for ten times the points; one of 100,000 points may take 40 microseconds and 6 KB.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "bench/heap_meter.h"
#include "bench/point_parts.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::bench {
namespace {

void WritePart(benchmark::State& state) {
  const int points = static_cast<int>(state.range(0));
  const testing::ScratchDirectory directory;
  const std::string path = directory.File("points.CATPart");
  const HeapMeter heap;
  for (auto _ : state) {
    ForgetFreeMemory(state);
    WritePointPart(path, Release(state.range(1)), points);
  }

  using benchmark::Counter;
  state.counters["time/point"] = Counter(points, Counter::kIsIterationInvariantRate | Counter::kInvert);
  state.counters["heap/point"] = static_cast<double>(heap.PeakBytes()) / points;
  state.counters["file/point"] = static_cast<double>(std::filesystem::file_size(path)) / points;
}
BENCHMARK(WritePart)->Apply(ByPointsAndRelease);

}  // namespace
}  // namespace norvlumo::bench
