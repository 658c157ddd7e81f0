// A body in which every face has its own colouring feature, by the number of its nodes. Reading and linking
// the naming stream, identifier and colour of all faces, and resolving a name for each face are each to grow
// by at most 12 from one size to the next. So is resolving the name of a face whose pieces share all edges.
#include <benchmark/benchmark.h>

#include "bench/heap_meter.h"
#include "tests/reader/naming/made_part.h"

namespace norvlumo::bench {
namespace {

// A row of faces, each with two nodes: its own and that of the line that it was drawn from. Every label names
// the face before as a limit.
struct ColouredRow {
  explicit ColouredRow(std::int64_t nodes) {
    testing::SpecNode& sketch = part.Feature(spec_type::kSketch);
    std::int32_t edge = part.Edge();
    CKvSpecObject* before = nullptr;
    for (std::int64_t number = 0; number < nodes / 2; ++number) {
      const std::string digits = std::to_string(number);
      const std::int32_t previous = std::exchange(edge, part.Edge());
      part.Names(part.Cell(part.pad, "0", {part.Cell(sketch, digits)}),
                 faces.emplace_back(part.Face({previous, edge})));
      CKvSpecObject* support = part.Location("2(E,0(E," + digits + "))", {part.pad, sketch});
      const char* strategy = before == nullptr ? "None" : "AtLeastOneNoSharedIncluded";
      part.pad.Lists(
          part.Labelled(support, strategy, {std::exchange(before, support)}).Record("VPMesh", "0001FF0000"));
      names.push_back(part.Header() + "B11.S." + testing::Counted("2(E,4,0(E,5," + digits + "))"));
    }
    part.Finish();
  }

  testing::MadePart part;
  std::vector<std::int32_t> faces;
  std::vector<std::string> names;
};

void ReadAndLink(benchmark::State& state) {
  const ColouredRow row(state.range(0));
  const std::vector<std::uint8_t> bytes = row.part.stream.Bytes();
  for (auto _ : state) {
    ForgetFreeMemory(state);
    CKvMfBrpBlock block([&] { return row.part.graph.GetPartBlock(); });
    block.SetRelease(row.part.stream.release);
    block.Read(bytes, false);
    block.LinkFeatures(row.part.GetRecord());
  }
}

// Each round begins without what the one before has kept.
void IdentifyAndColour(benchmark::State& state) {
  ColouredRow row(state.range(0));
  for (auto _ : state) {
    row.part.Forget();
    ForgetFreeMemory(state);
    PartNaming& naming = row.part.GetPartNaming();
    for (const std::int32_t face : row.faces) {
      const AskedCell cell = row.part.Asked(face);
      if (!naming.BuildPersistentID(*cell.node) ||
          naming.BuildCompressedPersistentID(*cell.node).Decode() != 1 ||
          naming.GetHistoryColors().GetCellColor(cell).source != KvColorSource::kColouringFeature) {
        return state.SkipWithError("a face lacks an identifier or its colour");
      }
    }
  }
}

void Resolve(benchmark::State& state) {
  ColouredRow row(state.range(0));
  for (auto _ : state) {
    row.part.Forget();
    ForgetFreeMemory(state);
    for (std::size_t i = 0; i < row.faces.size(); ++i) {
      if (CKvPersistentNameResolver(row.names[i], row.part, true, true).GetResultTag(0) != row.faces[i]) {
        return state.SkipWithError("a name misses its face");
      }
    }
  }
}

// The pieces of one face, which all meet each other and two more faces in the same edges.
void ResolvePieces(benchmark::State& state) {
  constexpr std::int32_t kPieces = 250;
  testing::MadePart part;
  testing::MadePart::Tags edges;
  while (std::ssize(edges) < state.range(0) / 100) edges.push_back(part.Edge());
  for (std::int32_t face = 0; face < kPieces + 2; ++face)
    part.Names(part.Cell(part.pad, std::to_string(std::max(face - kPieces, -1) + 2)), part.Face(edges));
  part.Finish();
  const auto nameOf = [](const char* digit) { return testing::Counted("2(E,4," + std::string(digit) + ')'); };
  const std::string name = part.Header() + "B11.S." + nameOf("1") + "1." + nameOf("2") + nameOf("3");
  for (auto _ : state) {
    part.Forget();
    if (CKvPersistentNameResolver(name, part, true, true).GetResultCount() != kPieces)
      return state.SkipWithError("a name misses a piece");
  }
}

void BySize(benchmark::internal::Benchmark* benchmark) {
  benchmark->ArgName("nodes")->Arg(1'000)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMillisecond);
}
BENCHMARK(ReadAndLink)->Apply(BySize);
BENCHMARK(IdentifyAndColour)->Apply(BySize);
BENCHMARK(Resolve)->Apply(BySize);
BENCHMARK(ResolvePieces)->Apply(BySize);

}  // namespace
}  // namespace norvlumo::bench
