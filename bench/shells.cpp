// Solids, created and closed. Time and memory are to grow by a factor of 15 at most for ten times the
// coloured quadrangles of one closed shell, and for ten times the boxes in one part. A shell that is refused
// at its last face may cost twice what the accepted one costs.
#include <benchmark/benchmark.h>

#include "bench/heap_meter.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/shape_host.h"

namespace norvlumo::bench {
namespace {

using testing::ShapeHost;

// `fill` tells whether all went as it should.
void Measure(benchmark::State& state, auto fill) {
  const testing::ScratchDirectory directory;
  const std::string path = directory.File("solids.CATPart");
  const HeapMeter heap;
  for (auto _ : state) {
    ForgetFreeMemory(state);
    CCatiaV5Session::InitializeV5Session();
    CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
    KvWPartOpt options;
    options.filePath = path.c_str();
    options.release = KvWV5Rx(22);
    CKvWCATPart* part = nullptr;
    if (module.CreateV5CATPart(&options, part) < 0 || !fill(ShapeHost(part)) ||
        module.CloseV5CATPart(part) < 0) {
      state.SkipWithError("the part did not come out as it should");
    }
    CCatiaV5Session::TerminateV5Session();
  }
  using benchmark::Counter;
  const auto items = static_cast<double>(state.range(0));
  state.counters["time/item"] = Counter(items, Counter::kIsIterationInvariantRate | Counter::kInvert);
  state.counters["heap/item"] = static_cast<double>(heap.PeakBytes()) / items;
}

const testing::CellHooks kColors{.onFace = [](CKvWFace& face, int position) {
  face.SetColor({position % 256, 0, 0});
}};

void OneShell(benchmark::State& state) {
  const testing::Polyhedron ring = testing::Ring(static_cast<int>(state.range(0)) / 50, 50);
  Measure(state,
          [&](const ShapeHost& host) { return host.Solid(host.Shell(host.Faces(ring, kColors))) > 0; });
}
BENCHMARK(OneShell)->ArgName("faces")->Arg(1'000)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMillisecond);

// The last face has a hole of one edge, which shows when all vertices, edges and other loops are made.
void RefusedShell(benchmark::State& state) {
  constexpr int kLoopOfOneEdge = -5072;
  const testing::Polyhedron ring = testing::Ring(static_cast<int>(state.range(0)) / 50, 50);
  Measure(state, [&](const ShapeHost& host) {
    std::vector<std::vector<int>> loops = host.Boundaries(ring);
    const int outer = host.Loop(loops.back()), hole = host.Line(host.Plane(), {0, 0}, {1, 0});
    loops.pop_back();
    host.EdgeCurve({hole});
    std::vector<int> faces = host.Faces(loops, kColors);
    faces.push_back(host.Face({outer, host.Loop({hole}, false)}));
    return host.Shell(faces) == kLoopOfOneEdge;
  });
}
BENCHMARK(RefusedShell)->ArgName("faces")->Arg(100'000)->Unit(benchmark::kMillisecond);

void Boxes(benchmark::State& state) {
  Measure(state, [&](const ShapeHost& host) {
    for (int i = 0; i < state.range(0); ++i) {
      if (host.Solid(host.Shell(host.Faces(testing::Box(20.0 * i), kColors))) < 0) return false;
    }
    return true;
  });
}
BENCHMARK(Boxes)->ArgName("boxes")->Arg(100)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace norvlumo::bench
