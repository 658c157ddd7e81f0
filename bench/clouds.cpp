// Meshes of 10,000 to 1,000,000 triangles, written and read.
//
// Limits: time and memory grow by at most 15 a step. A fan around one point costs at most three times a grid.
#include <benchmark/benchmark.h>

#include <cmath>

#include "bench/heap_meter.h"
#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace {

// Builds grids and fans of triangles, writes them to a part and reads them back triangle by
// triangle. WriteMesh makes its mesh once and times Write alone, in each round to the same path.
// ReadMesh calls Write once before its loop, then times opening the part, fetching the triangles
// and releasing the part. Both report the peak of the heap over all rounds.
KvWCloudPolygon MakeMesh(int triangles, bool isFan) {
  constexpr int kWidth = 100;
  KvWCloudPolygon mesh;
  mesh.points = new KvWCloudPoints;
  // Indexes count from 1, so the highest one equals the points needed at least. For 10,000
  // triangles the last corner of a fan is 9,999 + 3 = 10,002, and that of a grid 5,000 + 101 =
  // 5,101, of 5,102 points.
  mesh.points->count = isFan ? triangles + 2 : triangles / 2 + kWidth + 2;
  // The coordinates stay zero; the two shapes differ in their corners and in the count of points.
  mesh.points->coordinates = new float[3 * mesh.points->count]{};
  mesh.triangleCount = triangles;
  mesh.triangleIndexes = new int[3 * triangles];
  for (int i = 0; i < triangles; ++i) {
    const int first = i / 2 + 1;
    // Triangles 0 and 1 of a grid are 1, 2, 101 and 2, 102, 101, the halves of one cell. Those of
    // a fan are 1, 2, 3 and 1, 3, 4.
    const auto corners = isFan        ? std::array{1, i + 2, i + 3}
                         : i % 2 == 0 ? std::array{first, first + 1, first + kWidth}
                                      : std::array{first + 1, first + kWidth + 1, first + kWidth};
    std::ranges::copy(corners, mesh.triangleIndexes + 3 * i);
  }
  return mesh;
}

bool Write(CCatV5Module& module, const std::string& path, KvWCloudPolygon& mesh) {
  KvWBodyProp body;
  module.InitializeCATPart(&body, KvWV5Rx(22), false);
  const int id = module.CreateV5File(path.c_str(), false);
  return CKvWCloudMesh().CreateEntity(&mesh, "Mesh") > 0 && module.CloseV5File(id) >= 0;
}

void WriteMesh(benchmark::State& state) {
  norvlumo::testing::ScratchDirectory folder;
  norvlumo::testing::RunningSession session;
  KvWCloudPolygon mesh = MakeMesh(static_cast<int>(state.range(0)), state.range(1) != 0);
  const norvlumo::bench::HeapMeter heap;
  for (auto _ : state) {
    norvlumo::bench::ForgetFreeMemory(state);
    if (!Write(session.Module(), folder.File("Mesh.CATPart"), mesh)) state.SkipWithError("not written");
  }
  state.counters["heap"] = static_cast<double>(heap.PeakBytes());
}
BENCHMARK(WriteMesh)
    ->ArgNames({"triangles", "fan"})
    ->ArgsProduct({{10000, 100000, 1000000}, {0, 1}})
    ->Unit(benchmark::kMillisecond);

void ReadMesh(benchmark::State& state) {
  norvlumo::testing::ScratchDirectory folder;
  norvlumo::testing::RunningSession session;
  const std::string path = folder.File("Mesh.CATPart");
  KvWCloudPolygon given = MakeMesh(static_cast<int>(state.range(0)), false);
  Write(session.Module(), path, given);
  const norvlumo::bench::HeapMeter heap;
  for (auto _ : state) {
    norvlumo::bench::ForgetFreeMemory(state);
    CKvPart* part = OpenPartDocument(path.c_str(), nullptr, ::DocumentKind::kProbe);
    if (part == nullptr) return state.SkipWithError("not read");
    {
      // The braces end the life of the body and its member before the part they came from is
      // released.
      const auto body = part->GetCloudBody(0);
      const auto member = body->GetMember(0);
      const auto& mesh = static_cast<const CKvCloudMesh&>(*member);
      for (std::int32_t i = 0; i < state.range(0); ++i) benchmark::DoNotOptimize(mesh.GetTriangle(i));
    }
    // The release takes the address of a pointer to the base class, which the address of a CKvPart
    // pointer does not convert to.
    CKvObject* object = part;
    ReleaseReaderObject(&object);
  }
  state.counters["heap"] = static_cast<double>(heap.PeakBytes());
}
BENCHMARK(ReadMesh)->RangeMultiplier(10)->Range(10000, 1000000)->Unit(benchmark::kMillisecond);

}  // namespace
