// Parts of points, opened and parsed whole. Reading is to take no longer than writing did, to grow in
// proportion to the points, and to hold at most ten times the size of the file.
#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>

#include "bench/heap_meter.h"
#include "bench/point_parts.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::bench {
namespace {

double SecondsOf(auto work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Each round writes the part and reads it, so that both meet the same machine. The time shown is that of
// reading, with the release of the document.
void ReadPart(benchmark::State& state) {
  const int points = static_cast<int>(state.range(0));
  const testing::ScratchDirectory directory;
  const std::string path = directory.File("points.CATPart");
  double writing = 0;
  double reading = 0;
  std::size_t peakBytes = 0;
  std::size_t allocations = 0;
  for (auto _ : state) {
    writing += SecondsOf([&] { WritePointPart(path, Release(state.range(1)), points); });
    ForgetFreeMemory(state);
    const HeapMeter heap;
    const double seconds = SecondsOf([&] {
      const WholeDocument document(path);
      // A point is two features.
      if (!document.IsWhole() || CKvSpecBlock::GetFeatureCount(document.GetPartBlock()) < 2 * points) {
        state.SkipWithError("the part is not read whole");
      }
    });
    state.SetIterationTime(seconds);
    reading += seconds;
    peakBytes = heap.PeakBytes();
    allocations = heap.Allocations();
  }

  using benchmark::Counter;
  state.counters["time/point"] = Counter(reading / points, Counter::kAvgIterations);
  state.counters["time/writing"] = reading / writing;
  state.counters["heap/file"] =
      static_cast<double>(peakBytes) / static_cast<double>(std::filesystem::file_size(path));
  state.counters["allocations/point"] = static_cast<double>(allocations) / points;
}
BENCHMARK(ReadPart)->Apply(ByPointsAndRelease)->UseManualTime();

}  // namespace
}  // namespace norvlumo::bench
