/*
 * Wraps a small hand-built scene as a CGR file, damages it for 2000 seeds in one of four ways, and
 * adds every body that the reader still gives to a mesh summary while a meter watches the heap.
 */
#include <gtest/gtest.h>

#include "tests/reader/damaged/damage.h"
#include "tests/reader/damaged/heap_meter.h"
#include "tests/support/cgr_builder.h"
#include "tests/support/cgr_mesh.h"

namespace norvlumo::testing {
namespace {

TEST(DamagedCgr, GivesOnlyIndicesOfVerticesAndTakesLittleMemory) {
  SceneBytes whole;
  whole.Collection(3).Id(1).Collection(1, 255).Body(5, 4, 2).Id(1).Body();
  for (std::uint32_t seed = 0; seed < 2000; ++seed) {
    Damage damage(seed);
    Bytes scene(whole.Bytes().begin(), whole.Bytes().end());
    if (seed % 4 == 0) scene.resize(1 + damage.Pick(scene.size()));
    if (seed % 4 == 1) damage.Splice(scene);
    if (seed % 4 == 2) damage.Overwrite(scene);
    SceneBytes damaged;
    damaged.Raw(scene);
    Bytes file = CgrFile(damaged);
    // Here the finished file is hit, wrapping included; the other three ways spoil only the scene
    // before CgrFile wraps it.
    if (seed % 4 == 3) damage.Overwrite(file);
    const HeapMeter heap;
    OpenedCgr cgr(std::move(file));
    for (std::int32_t i = 0; const CKvBodyTess* body = cgr->GetBody(i); ++i) MeshSummary().Add(*body);
    ASSERT_LT(heap.Peak(), 200'000u) << seed;
  }
}

}  // namespace
}  // namespace norvlumo::testing
