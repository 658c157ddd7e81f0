// The real documents that NORVLUMO_SAMPLES names. Opening all of them with every load option is to take at
// most 5 times a plain read with a check sum. For the parts with a STEP twin, opening the part and fetching
// all vertices of its solid is to take at most a tenth of what Open CASCADE needs to read the twin.
#include <benchmark/benchmark.h>
#include <zlib.h>

#include <filesystem>

#include "bench/heap_meter.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/reader.h"
#include "tests/support/sample_files.h"
#include "tests/support/step_twins.h"

#ifdef NORVLUMO_HAS_PEER_READER
#include <STEPControl_Reader.hxx>
#endif

namespace norvlumo::bench {
namespace {

using testing::SampleFolder;

void OpenAll(benchmark::State& state) {
  if (SampleFolder().empty()) return state.SkipWithError("NORVLUMO_SAMPLES names no folder");
  std::vector<std::string> paths;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(SampleFolder())) {
    if (entry.is_regular_file() && ProbeDocument(entry.path().string()).result >= 0)
      paths.push_back(entry.path().string());
  }
  double reading = 0, opening = 0, bytes = 0;
  for (auto _ : state) {
    for (const std::string& path : paths) {
      reading += ProcessorSecondsOf([&] {
        const std::vector<std::uint8_t> content = platform::ReadFile(path).value();
        benchmark::DoNotOptimize(crc32_z(0, content.data(), content.size()));
        bytes += static_cast<double>(content.size());
      });
      opening += ProcessorSecondsOf([&] {
        if (!WholeDocument(path).IsWhole()) state.SkipWithError("a document is not whole");
      });
    }
  }
  state.counters["documents"] = static_cast<double>(paths.size());
  state.counters["MB/s"] = bytes / opening / 1e6;
  state.counters["time/reading"] = opening / reading;
}
BENCHMARK(OpenAll)->Iterations(3)->Unit(benchmark::kMillisecond);

#ifdef NORVLUMO_HAS_PEER_READER

class VertexFetcher {
public:
  // How many came, each once for each edge use that starts or ends there.
  static int Fetch(const testing::StepTwin& twin) {
    CKvObject* opened = OpenPartDocument(twin.part.c_str(), nullptr, DocumentKind::kPart);
    VertexFetcher fetcher;
    for (const CKvGroup* group : static_cast<CKvPart*>(opened)->GetBodyGroups()) {
      if (group != nullptr && group->GetTag() == twin.solidTag) fetcher.Add(*group);
    }
    ReleaseReaderObject(&opened);
    return fetcher.count_;
  }

private:
  void Add(const CKvGroup& group) {
    for (const auto& solid : group.GetMembers()) {
      for (const auto& volume : dynamic_cast<const CKvSolid&>(*solid).GetBodies()) {
        for (const auto& skin : volume->GetSkins()) Add(*skin);
      }
    }
  }

  void Add(const CKvSkin& skin) {
    Coordinates point;
    for (const auto& face : skin.GetFaces()) {
      for (const auto& loop : face->GetLoops()) {
        for (const auto& segment : loop->GetSegments())
          count_ += segment->GetStartPoint(point) + segment->GetEndPoint(point);
      }
    }
  }

  int count_ = 0;
};

void FetchVertices(benchmark::State& state) {
  const std::vector<testing::StepTwin> twins = testing::StepTwins(SampleFolder());
  if (twins.empty()) return state.SkipWithError("NORVLUMO_SAMPLES names no folder with twins");
  double ours = 0, theirs = 0;
  for (auto _ : state) {
    for (const testing::StepTwin& twin : twins) {
      ours += ProcessorSecondsOf([&] {
        if (VertexFetcher::Fetch(twin) == 0) state.SkipWithError("a solid has no vertices");
      });
      theirs += ProcessorSecondsOf([&] {
        STEPControl_Reader reader;
        if (reader.ReadFile(twin.step.c_str()) != IFSelect_RetDone || reader.TransferRoots() == 0) {
          state.SkipWithError("a twin is not read");
        }
      });
    }
  }
  state.counters["twins"] = static_cast<double>(twins.size());
  state.counters["time/peer"] = ours / theirs;
}
BENCHMARK(FetchVertices)->Iterations(2)->Unit(benchmark::kMillisecond);

#endif

}  // namespace
}  // namespace norvlumo::bench
