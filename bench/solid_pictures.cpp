// SetVisualData finds the edges and vertices that a solid has in its picture.
//
// Limits: ten times the faces take at most 15 times as long, whether the host gives all edges without their
// ids or none. So do ten times the edges of one face, in a solid and in a sheet.
#include <benchmark/benchmark.h>

#include "bench/heap_meter.h"
#include "tests/support/host_mesh.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/shape_host.h"

namespace norvlumo::bench {
namespace {

using testing::Polyhedron;

// The underlying type is that of the benchmark's arguments, so the enumerators can stand in an
// ArgsProduct list and Measure can cast them back from state.range.
enum HostEdges : std::int64_t { kNoEdges, kWithoutIds };

// Its ends are its last faces.
Polyhedron Prism(int sides) {
  Polyhedron prism;
  std::vector<int> bottom, top;
  for (int i = 0; i < sides; ++i) {
    // The radius grows with the count, so the sides keep their width: 4 * sides * sin(pi / sides)
    // is about 12.57 for 1,000 sides as for 10,000.
    const double turn = 6.283185307179586 * i / sides, radius = 2.0 * sides;
    const int next = (i + 1) % sides;
    for (const double height : {0.0, 10.0})
      prism.points.push_back({radius * std::cos(turn), radius * std::sin(turn), height});
    prism.faces.push_back({2 * i, 2 * next, 2 * next + 1, 2 * i + 1});
    // The bottom runs backwards, so that it too turns counterclockwise when seen from outside.
    // With four sides it is 6, 4, 2, 0 and the top is 1, 3, 5, 7.
    bottom.push_back(2 * (sides - 1 - i));
    top.push_back(2 * i + 1);
  }
  prism.faces.insert(prism.faces.end(), {bottom, top});
  return prism;
}

testing::HostMesh PictureOf(const Polyhedron& shape, HostEdges hostEdges) {
  testing::HostMesh mesh;
  for (const KvWVector& point : shape.points) {
    for (const double coordinate : {point.x, point.y, point.z})
      mesh.vertices.push_back(static_cast<float>(coordinate));
  }
  mesh.normals = mesh.vertices;
  for (const std::vector<int>& corners : shape.faces) {
    mesh.AddFace({}, {}, {corners});
    for (std::size_t i = 0; i < corners.size() && hostEdges == kWithoutIds; ++i) {
      const int from = corners[i], to = corners[(i + 1) % corners.size()];
      // Two faces that turn alike run their common edge in opposite directions, so one of them has
      // from < to and the edge is added once. A single face has no neighbour that would add the
      // closing edge 7 to 1 of a loop 1, 3, 5, 7, so it adds them all itself.
      if (from < to || shape.faces.size() == 1) mesh.AddIndexedEdge({from, to});
    }
  }
  return mesh;
}

// A single face is a sheet.
void Measure(benchmark::State& state, const Polyhedron& shape) {
  const bool isSheet = shape.faces.size() == 1;
  const testing::ScratchDirectory folder;
  const std::string path = folder.File("a.CATPart");
  testing::HostMesh mesh = PictureOf(shape, HostEdges(state.range(1)));
  for (auto _ : state) {
    // The clock stands while the body is built, and again from the end of SetVisualData until the
    // inner scope has closed, so that the destructors of session and bodies are not timed.
    state.PauseTiming();
    {
      const testing::RunningSession session;
      KvWBodyProp body;
      session.Module().InitializeCATPart(&body, KvWV5Rx(22), true);
      session.Module().CreateV5File(path.c_str(), false);
      const testing::ShapeHost host;
      const int shell = host.Shell(host.Faces(shape), !isSheet);
      const int lump = isSheet ? 0 : host.Lump({shell});
      CKvWSheetBody sheet;
      CKvWSolidBody solid;
      const int id = isSheet ? sheet.CreateEntity(1, &shell, nullptr, nullptr)
                             : solid.CreateEntity(1, &lump, nullptr, nullptr, false);
      state.ResumeTiming();
      ForgetFreeMemory(state);
      const int shown = isSheet ? sheet.SetVisualData(mesh.Body()) : solid.SetVisualData(mesh.Body());
      state.PauseTiming();
      if (id < 0 || shown != 0) state.SkipWithError("the body has no picture");
    }
    state.ResumeTiming();
  }
}

void ManyFaces(benchmark::State& state) {
  Measure(state, testing::Ring(static_cast<int>(state.range(0)) / 50, 50));
}
BENCHMARK(ManyFaces)
    ->ArgNames({"faces", "edges"})
    ->ArgsProduct({{1'000, 10'000, 40'000}, {kNoEdges, kWithoutIds}})
    ->Unit(benchmark::kMillisecond);

void LongLoops(benchmark::State& state) {
  Polyhedron shape = Prism(static_cast<int>(state.range(0)));
  // The braces copy the top before the assignment drops the old faces. The points of the bottom
  // stay in the picture, though no face uses them.
  if (state.range(2) != 0) shape.faces = {shape.faces.back()};
  Measure(state, shape);
}
// Measure reads the edges from the second argument, so they must keep that place.
BENCHMARK(LongLoops)
    ->ArgNames({"sides", "edges", "sheet"})
    ->ArgsProduct({{1'000, 10'000}, {kNoEdges, kWithoutIds}, {0, 1}})
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace norvlumo::bench
