// Tessellations, written from creation to close.
//
// Limits: a body of 1,000,000 triangles takes no longer than its export as binary STL, in both modes and both
// layouts; without normals at most twice as long. 10,000 faces in a body, bodies in a collection, entities in
// a part and annotations take at most 12 times as long as 1,000.
#include <benchmark/benchmark.h>

#include <cstring>
#include <filesystem>

#include "bench/heap_meter.h"
#include "norvlumo/format/release.h"
#include "norvlumo/norvlumo.h"
#include "norvlumo/platform/files.h"
#include "tests/support/host_mesh.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace {

using norvlumo::testing::HostMesh;

// Twice as many triangles as vertices.
HostMesh MakeMesh(int vertices, int faces) {
  // Each face starts two triangles at each of its vertices / faces vertices, and the start runs on
  // from face to face. With 12 vertices and 3 faces, a face has 4 starts and 8 triangles, and the
  // mesh 24.
  HostMesh mesh(vertices);
  for (int face = 0, first = 0; face < faces; ++face) {
    std::vector<int> corners;
    for (int i = 0; i < vertices / faces; ++i, ++first) {
      // The two halves of a grid cell in rows of 700, sharing the edge from 1 to 700. The
      // remainder keeps the corners within small meshes and at the end of large ones: of 12
      // vertices, start 0 gives 0, 1, 4 and 1, 5, 4.
      for (const int step : {0, 1, 700, 1, 701, 700}) corners.push_back((first + step) % vertices);
    }
    mesh.AddFace(std::move(corners));
  }
  return mesh;
}

HostMesh& LargeMesh() {
  // Built on first use and then shared, so that ExportStl and LargeBody write the very same
  // triangles and neither times the making of them.
  static HostMesh mesh = MakeMesh(500'000, 1);
  return mesh;
}

// Each time into a new file.
void Measure(benchmark::State& state, const char* name, const auto& write) {
  const norvlumo::testing::ScratchDirectory folder;
  const norvlumo::testing::RunningSession session;
  const std::string path = folder.File(name);
  const norvlumo::bench::HeapMeter heap;
  for (auto _ : state) {
    norvlumo::bench::ForgetFreeMemory(state);
    if (!write(session.Module(), path)) state.SkipWithError("not written");
    // Asking for the size and removing the file stay off the clock. The removal is what gives the
    // next round a new file at the same path.
    state.PauseTiming();
    state.counters["bytes"] = static_cast<double>(std::filesystem::file_size(path));
    std::filesystem::remove(path);
    state.ResumeTiming();
  }
  state.counters["heap"] = static_cast<double>(heap.PeakBytes());
}

void MeasureCgr(benchmark::State& state, std::int64_t release, bool withCollections, const auto& fill) {
  Measure(state, "a.cgr", [&](CCatV5Module& module, const std::string& path) {
    // The module is set up before the file is created, and the file is open before the root
    // collection is made and filled. A negative result of the filling ends the round as not
    // written, without the closing call.
    module.InitializeCATCGR(KvWV5Rx(IndexOf(norvlumo::Release(release))), withCollections);
    const int id = module.CreateV5File(path.c_str(), false);
    KvWRepCollection root;
    root.SetAsRootRep();
    return fill(root) >= 0 && module.CloseV5File(id) >= 0;
  });
}

void ExportStl(benchmark::State& state) {
  const HostMesh& mesh = LargeMesh();
  Measure(state, "a.stl", [&](CCatV5Module&, const std::string& path) {
    constexpr std::size_t kHeader = 80, kFacet = 50;
    const auto file = norvlumo::platform::OpenFile(path, "wb");
    const KvWFaceTess& face = mesh.faces[0];
    std::vector<char> buffer(1 << 20);
    // The count of triangles follows the 80 bytes of the header, which stay zero from the making
    // of the buffer.
    std::memcpy(&buffer[kHeader], &face.nTriangles, 4);
    std::size_t used = kHeader + 4;
    for (const int* corner = face.TriangleIndices; corner != face.TriangleIndices + 3 * face.nTriangles;
         corner += 3) {
      // Laid out as a facet of the file has it: the normal in row 0, then three corners, 48 bytes
      // in all. Two zero bytes complete the 50.
      float facet[4][3];
      for (int i = 0; i < 3; ++i) std::memcpy(facet[i + 1], &mesh.vertices[3U * corner[i]], sizeof facet[0]);
      auto& [normal, a, b, c] = facet;
      // Cross product of b - a and c - a. The step turns the axes in a cycle, so that i, j, k run
      // through 0, 1, 2, then 1, 2, 0, then 2, 0, 1.
      for (int i = 0, j = 1, k = 2; i < 3; j = k, k = i++)
        normal[i] = (b[j] - a[j]) * (c[k] - a[k]) - (b[k] - a[k]) * (c[j] - a[j]);
      const float length = std::sqrt(normal[0] * normal[0] + normal[1] * normal[1] + normal[2] * normal[2]);
      for (float& component : normal) component /= length;
      // Empties the buffer when the next facet would not fit, and starts again at its front. The
      // first block holds 20,969 facets behind the 84 bytes of header and count, later full ones
      // 20,971.
      if (used + kFacet > buffer.size()) std::fwrite(buffer.data(), 1, std::exchange(used, 0), file.get());
      std::memcpy(&buffer[used], facet, sizeof facet);
      std::memset(&buffer[used + sizeof facet], 0, 2);
      used += kFacet;
    }
    // Writes what is left since the last full block.
    return std::fwrite(buffer.data(), 1, used, file.get()) == used;
  });
}
BENCHMARK(ExportStl)->Unit(benchmark::kMillisecond);

void WriteLargeBody(benchmark::State& state, KvWBodyTess* body) {
  const bool withCollections = state.range(1) != 0;
  MeasureCgr(state, state.range(0), withCollections, [&](KvWRepCollection& root) {
    // With collections the body hangs below the root collection. Without them it becomes the
    // visual data of a solid body, and nothing is added to the root.
    return withCollections ? root.AddRep(body) : CKvWSolidBody().SetVisualData(body);
  });
}

void LargeBody(benchmark::State& state) { WriteLargeBody(state, LargeMesh().Body()); }
BENCHMARK(LargeBody)
    ->ArgNames({"release", "collections"})
    ->ArgsProduct({{10, 32}, {0, 1}})
    ->Unit(benchmark::kMillisecond);

// With vertices and triangles alone, as an STL file has them.
void LargeBodyWithoutNormals(benchmark::State& state) {
  // A mesh of its own, since clearing the normals of the shared one would change what LargeBody
  // writes.
  HostMesh mesh = MakeMesh(500'000, 1);
  mesh.normals.clear();
  mesh.faces[0].IsPlanar = true;
  WriteLargeBody(state, mesh.Body());
}
BENCHMARK(LargeBodyWithoutNormals)
    ->ArgNames({"release", "collections"})
    ->ArgsProduct({{10, 32}, {0, 1}})
    ->Unit(benchmark::kMillisecond);

void Growing(benchmark::internal::Benchmark* benchmark) {
  benchmark->ArgNames({"count", "release"})
      ->ArgsProduct({{1000, 10000}, {10, 32}})
      ->Unit(benchmark::kMillisecond);
}

void FacesInABody(benchmark::State& state) {
  // Five vertices for each face make ten triangles for each, so a face costs the same at both
  // counts and only their number grows.
  HostMesh mesh = MakeMesh(5 * static_cast<int>(state.range(0)), static_cast<int>(state.range(0)));
  MeasureCgr(state, state.range(1), true, [&](KvWRepCollection& root) { return root.AddRep(mesh.Body()); });
}
BENCHMARK(FacesInABody)->Apply(Growing);

void BodiesInACollection(benchmark::State& state) {
  HostMesh mesh = MakeMesh(12, 3);
  MeasureCgr(state, state.range(1), true, [&](KvWRepCollection& root) {
    int result = 0;
    // The same small body is added again and again, so the mesh is made only once. The first
    // negative result ends the loop and reaches MeasureCgr.
    for (auto left = state.range(0); left > 0 && result >= 0; --left) result = root.AddRep(mesh.Body());
    return result;
  });
}
BENCHMARK(BodiesInACollection)->Apply(Growing);

// Each on a view plane of its own.
void Annotations(benchmark::State& state) {
  MeasureCgr(state, 22, true, [&](KvWRepCollection& root) {
    KvWCGRViewPlane plane;
    KvWCGRAnnotation annotation;
    annotation.annotationType = 1;
    int result = 0;
    for (auto left = state.range(0); left > 0 && result >= 0; --left) {
      // The plane and the annotation are reused with the same contents; only the id of the plane
      // just created changes, so it has to be set before the annotation is handed over.
      annotation.viewPlaneId = root.CreateCGRViewPlane(&plane);
      result = root.SetAnnotation(0, &annotation);
    }
    return result;
  });
}
BENCHMARK(Annotations)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);

// Every second one is hidden.
void EntitiesInAPart(benchmark::State& state) {
  Measure(state, "a.CATPart", [&](CCatV5Module& module, const std::string& path) {
    KvWBodyProp body;
    body.bodyType = 0;
    module.InitializeCATPart(&body, KvWV5Rx(22), true);
    const int id = module.CreateV5File(path.c_str(), false);
    for (int i = 0; i < state.range(0); ++i) {
      CKvWLine3D line;
      // The second point moves with i, so that no two lines are alike.
      if (line.CreateEntity({}, {1, 1.0 * i, 0}, nullptr) < 0) return false;
      line.SetVisibility(i % 2 == 0 ? KvW_SHOW : KvW_HIDE);
    }
    return module.CloseV5File(id) >= 0;
  });
}
BENCHMARK(EntitiesInAPart)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);

}  // namespace
