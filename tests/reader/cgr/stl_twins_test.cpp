// Parts against the STL files that were exported from them with the very mesh that they store. Not every
// STL with a part's name is one: some lack vertices of its solid, or lie elsewhere. And a part that also
// holds the exported mesh shows it as a second body.
#include <gtest/gtest.h>

#include <fstream>

#include "norvlumo/reader/cgr/kv_cgr.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/support/cgr_mesh.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

// Three for each triangle.
using Corners = std::vector<std::array<double, 3>>;

struct StlTwin {
  const char* part;
  const char* stl;  // in the text form
  double unit = 1;  // of the STL, in millimetres
};

Corners CornersOfStl(const std::string& path, double unit) {
  std::ifstream file(path);
  Corners corners;
  for (std::string word; file >> word;) {
    if (word != "vertex") continue;
    for (double& coordinate : corners.emplace_back()) {
      file >> coordinate;
      coordinate *= unit;
    }
  }
  return corners;
}

Corners CornersOfCgr(CKvCgr& cgr) {
  Corners corners;
  for (std::int32_t i = 0; const CKvBodyTess* body = cgr.GetBody(i); ++i) {
    for (std::int32_t j = 0; const CKvFaceTess* face = body->GetFace(j); ++j) {
      ForEachTriangle(*face, [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        for (const std::uint32_t index : {a, b, c}) {
          const float* vertex = VertexOf(*body, *face, index);
          corners.push_back({vertex[0], vertex[1], vertex[2]});
        }
      });
    }
  }
  return corners;
}

// With its sign, which tells the sense of the triangles.
double EnclosedVolume(const Corners& corners) {
  double sum = 0;
  for (std::size_t first = 0; first + 2 < corners.size(); first += 3) {
    const auto &p = corners[first], &q = corners[first + 1], &r = corners[first + 2];
    for (std::size_t i = 0, j = 1, k = 2; i < 3; j = k, k = i++) sum += p[i] * (q[j] * r[k] - q[k] * r[j]);
  }
  return sum / 6;
}

TEST(CgrSamples, HaveTheTrianglesBoxAndVolumeOfTheirStlTwins) {
  NORVLUMO_NEED_SAMPLES();
  constexpr double kInch = 25.4;
  constexpr StlTwin kTwins[] = {
      {"19/earlier/cad/screen.CATPart", "19/earlier/cad/screen.stl"},
      {"22/aupetit/asc/pince.CATPart", "22/aupetit/asc/pince.stl"},
      {"23/Catia/Saegeblatt_Endplatte.CATPart", "23/Catia/Saegeblatt_Endplatte.stl"},
      {"27/CAD/controller.CATPart", "27/CAD/TEST/controller.stl"},
      {"27/CAD/trigger.CATPart", "27/CAD/TRIGGER.stl"},
      {"28/divers !/Essaye vis ecrou/Project_1___SupportSavonfixe/part_4.CATPart",
       "28/divers !/Essaye vis ecrou/Project_1___SupportSavonfixe/part_4.stl"},
      {"55/QAchseHalterug.CATPart", "55/QAchseHalterug.stl"},
      {"58/CAD/Blackout/Complicated Fin Can/cutting guide.CATPart",
       "58/CAD/Blackout/Complicated Fin Can/cutting guide.stl", kInch},
      {"58/Fin jig/holder.CATPart", "58/Fin jig/holder.stl", kInch},
      {"65/test-prints/pressure-advance-test.CATPart", "65/test-prints/pressure-advance-test.stl"},
      {"67/door-servo-wire-mount.CATPart", "67/stl/door-servo-wire-mount.stl"},
      {"67/idler-mount.CATPart", "67/stl/idler-mount.stl"},
      {"67/top-mount.CATPart", "67/earlier/stl/top-mount.stl"},
  };
  for (const auto& [part, stl, unit] : kTwins) {
    SCOPED_TRACE(part);
    WholeDocument document(SampleFolder() + "/" + part);
    ASSERT_NE(document.GetCgr(), nullptr);
    const Corners read = CornersOfCgr(*document.GetCgr());
    const Corners twin = CornersOfStl(SampleFolder() + "/" + stl, unit);
    ASSERT_FALSE(twin.empty());
    ASSERT_EQ(read.size(), twin.size());
    EXPECT_NEAR(EnclosedVolume(read), EnclosedVolume(twin), 1e-5 * EnclosedVolume(twin));
    for (std::size_t axis = 0; axis < 3; ++axis) {
      const auto along = [&](const auto& corner) { return corner[axis]; };
      const auto ours = std::ranges::minmax(read, {}, along), theirs = std::ranges::minmax(twin, {}, along);
      EXPECT_NEAR(along(ours.min), along(theirs.min), 1e-3);
      EXPECT_NEAR(along(ours.max), along(theirs.max), 1e-3);
    }
  }
}

}  // namespace
}  // namespace norvlumo::testing
