// Opening the largest real drawing (of NORVLUMO_SAMPLES) and asking everything of every item is to take at
// most 3 times as long as loading it whole. Evaluating a B-spline of 10,000 poles is to take at most 3 times
// as long as one of 10. Converting a spline is to grow by a factor of 12 at most for ten times the points.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "bench/heap_meter.h"
#include "norvlumo/reader.h"
#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/drawing/geometry/spline_record.h"
#include "tests/reader/core/spec/spec_graph.h"
#include "tests/support/sample_files.h"
#include "tests/survey/questions.h"

namespace norvlumo::bench {
namespace {

// Of a release that is read; empty without samples.
std::string LargestDrawing() {
  std::pair<std::uintmax_t, std::string> largest;
  for (const std::string& path : testing::Samples(".CATDrawing")) {
    if (ProbeDocument(path).result >= 0)
      largest = std::max(largest, {std::filesystem::file_size(path), path});
  }
  return largest.second;
}

void LoadDrawingWhole(benchmark::State& state) {
  const std::string path = LargestDrawing();
  if (path.empty()) return state.SkipWithError("no samples");
  for (auto _ : state) benchmark::DoNotOptimize(WholeDocument(path).IsWhole());
}

void AskDrawingEverything(benchmark::State& state) {
  const std::string path = LargestDrawing();
  if (path.empty()) return state.SkipWithError("no samples");
  for (auto _ : state) {
    testing::Report report;
    testing::AskDrawing(path, report);
    if (std::move(report).Finish()["sheets"].IsNull()) return state.SkipWithError("no sheets");
  }
}

// Through the points of a wave, with a tangent at every tenth.
const CKvSpecObject* MakeSpline(testing::SpecGraph& graph, std::int64_t points) {
  testing::SpecNode& spline = graph.Loose(spec_type::kSketchSpline);
  for (std::int64_t i = 0; i < points; ++i) {
    const auto x = static_cast<double>(i);
    testing::SpecNode& point = graph.Add(spline, spec_type::kSplinePoint).Reals("DataBloc", {x, std::sin(x)});
    if (i % 10 == 9) graph.Add(point, spec_type::kSplineTangent).Reals("DataBloc", {x, 0, 1, 0});
  }
  graph.Finish();
  return spline;
}

void EvaluateBSpline(benchmark::State& state) {
  constexpr int kEvaluations = 100'000;
  testing::SpecGraph graph;
  const CKvDrw2DBSplineCurve curve(
      {}, drawing::ConvertSplineToBSpline(MakeSpline(graph, state.range(0)), graph.record));
  double end = 0;
  if (curve.GetEndParameter(end) != CKV_DONE) return state.SkipWithError("no curve");
  for (auto _ : state) {
    DrwPoint point, first;
    // Scattered over the curve.
    for (int i = 0; i < kEvaluations; ++i)
      curve.Evaluate(end * (i * 7919 % kEvaluations) / kEvaluations, &point, &first);
    benchmark::DoNotOptimize(point);
  }
}

void ConvertSpline(benchmark::State& state) {
  testing::SpecGraph graph;
  const CKvSpecObject* spline = MakeSpline(graph, state.range(0));
  for (auto _ : state) {
    ForgetFreeMemory(state);
    V5ContainerStruct table;
    if (drawing::ConvertSplineToBSpline(spline, table) == nullptr) return state.SkipWithError("no curve");
  }
}

BENCHMARK(LoadDrawingWhole)->Unit(benchmark::kMillisecond);
BENCHMARK(AskDrawingEverything)->Unit(benchmark::kMillisecond);
BENCHMARK(EvaluateBSpline)->Arg(10)->Arg(10'000)->Unit(benchmark::kMillisecond);
BENCHMARK(ConvertSpline)->Arg(1'000)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace norvlumo::bench
