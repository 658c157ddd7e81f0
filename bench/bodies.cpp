// Decoding the records of real parts (NORVLUMO_SAMPLES) is to take at most 3 times the reading of their
// entity tables with the headers, and its data at most 5 times the bytes of the streams. Walking faces and
// bodies, with senses, shown states and end parameters, is to grow by at most 15 for each step of 10.
#include <benchmark/benchmark.h>

#include "bench/heap_meter.h"
#include "norvlumo/reader.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "tests/support/made_table.h"
#include "tests/support/sample_files.h"

namespace norvlumo::bench {
namespace {

std::vector<std::vector<std::uint8_t>> SampleStreams() {
  std::vector<std::vector<std::uint8_t>> streams;
  for (const std::string& path : testing::Samples(".CATPart")) {
    const WholeDocument document(path);
    if (!document.GetRecord().entities.empty()) streams.push_back(document.GetRecord().geometry);
  }
  return streams;
}

void DecodeSamples(benchmark::State& state) {
  const auto streams = SampleStreams();
  if (streams.empty()) return state.SkipWithError("NORVLUMO_SAMPLES names no folder of parts");
  double reading = 0, decoding = 0, streamBytes = 0, dataBytes = 0;
  for (auto _ : state) {
    for (std::vector<std::uint8_t> stream : streams) {
      streamBytes += static_cast<double>(stream.size());
      V5ContainerStruct record;
      reading += ProcessorSecondsOf([&] {
        LoadGeometryContainer(std::move(stream), record);
        ResolveEntityHeaders(record);
      });
      const HeapMeter heap;
      decoding += ProcessorSecondsOf([&] { DecodeAllEntityRecords(record); });
      dataBytes += static_cast<double>(heap.PeakBytes());
    }
  }
  state.counters["decoding/reading"] = decoding / reading;
  state.counters["data/stream"] = dataBytes / streamBytes;
}
BENCHMARK(DecodeSamples)->Unit(benchmark::kMillisecond);

double WalkSkin(const CKvSkin& skin) {
  double sum = 0;
  for (std::int32_t i = 0; i < skin.GetFaceCount(); ++i) {
    const auto face = skin.GetFace(i);
    sum += face->IsShown() + face->IsReversedInSkin() + skin.IsFaceReversed(face->GetId());
    const auto loop = face->GetLoop(0);
    for (const auto& segment : loop->GetSegments()) {
      sum += segment->GetOrientation() + segment->GetStartParameter() + segment->GetEndParameter();
    }
  }
  return sum;
}

// So many triangles in one skin, or each in a body of its own, of which every second is shown.
void WalkFaces(benchmark::State& state) {
  testing::MadeTable table(kR18);
  table.record.shownElements = std::make_unique<ShownElementLists>();
  const std::int32_t plane = table.AddPlane();
  std::vector<std::int32_t> faces;
  for (int i = 0; i < state.range(0); ++i) {
    faces.push_back(table.AddTriangle(plane, i));
    if (state.range(1) == 0 && i + 1 < state.range(0)) continue;
    const std::int32_t body = table.AddBody({table.AddSkin(std::exchange(faces, {}))});
    if (i % 2 == 0)
      table.record.shownElements->front().push_back(
          static_cast<std::uint32_t>(GetEntityTag(body, table.record)));
  }
  if (!table.Decode()) return state.SkipWithError("the table does not decode");
  for (auto _ : state) {
    for (const std::int32_t body : table.record.bodies) {
      const auto group = NewGroup(body, table);
      benchmark::DoNotOptimize(WalkSkin(static_cast<const CKvSkin&>(*group->GetMember(0))));
    }
  }
}
BENCHMARK(WalkFaces)
    ->ArgNames({"faces", "apart"})
    ->ArgsProduct({{1'000, 10'000, 100'000}, {0, 1}})
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace norvlumo::bench
