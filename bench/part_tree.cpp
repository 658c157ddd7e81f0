// Parts of points, opened as a host does, with a walk over the names and shown states of the tree. The time
// is to grow by at most 12 for each step of ten, and to be at most 3 times that of WholeDocument on the same
// file.
#include <benchmark/benchmark.h>

#include "bench/heap_meter.h"
#include "bench/point_parts.h"
#include "norvlumo/reader.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::bench {
namespace {

int CountShownNames(const CKvNodeObject& node) {
  int count = node.GetName().has_value() && node.IsShown() == 1;
  for (int i = 0; i < node.GetChildCount(); ++i) count += CountShownNames(*node.GetChild(i));
  return count;
}

// Each round does both, so that they meet the same machine. The times include the release.
void WalkTree(benchmark::State& state) {
  const int points = static_cast<int>(state.range(0));
  const testing::ScratchDirectory directory;
  const std::string path = directory.File("points.CATPart");
  WritePointPart(path, Release(state.range(1)), points);
  EnableDefaultLoadFeatures();
  double whole = 0;
  double walking = 0;
  for (auto _ : state) {
    whole += ProcessorSecondsOf([&] { const WholeDocument document(path); });
    const double seconds = ProcessorSecondsOf([&] {
      CKvPart* part = OpenPartDocument(path.c_str(), nullptr, ::DocumentKind::kProbe);
      int nodes = 0;
      for (int i = 0; part != nullptr && i < part->GetNodeCount(); ++i)
        nodes += CountShownNames(*part->GetNode(i));
      if (nodes < points) state.SkipWithError("the tree lacks points");
      CKvObject* object = part;
      ReleaseReaderObject(&object);
    });
    state.SetIterationTime(seconds);
    walking += seconds;
  }
  state.counters["time/point"] = benchmark::Counter(walking / points, benchmark::Counter::kAvgIterations);
  state.counters["time/whole"] = walking / whole;
}
BENCHMARK(WalkTree)->Apply(ByPointsAndRelease)->UseManualTime();

}  // namespace
}  // namespace norvlumo::bench
