// The tessellation of real documents against all that they say twice.
#include <gtest/gtest.h>

#include "norvlumo/reader/cgr/cgr_blocks.h"
#include "norvlumo/reader/cgr/kv_cgr.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/support/cgr_mesh.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

struct Tally {
  double all = 0;
  double good = 0;

  void Add(bool isGood) { ++all, good += isGood; }
};

void JudgeFace(const CKvBodyTess& body, const CKvFaceTess& face, Tally& boxes, Tally& senses) {
  MeshSummary mesh;
  mesh.Add(body, face);
  if (const float* center = face.GetBoundingVector1(), *half = face.GetBoundingVector2();
      center && mesh.triangles) {
    bool fills = true;
    for (std::size_t i = 0; i < 6; ++i) {
      const double side = center[i % 3] + (i < 3 ? -half[i % 3] : half[i % 3]);
      fills &= std::abs(mesh.box[i] - side) < 0.01 + 1e-5 * std::abs(side);
    }
    boxes.Add(fills);
  }
  ForEachTriangle(face, [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    const float* normal = face.HasNormal() ? face.GetNormal() : body.GetNormal(static_cast<std::int32_t>(a));
    if (normal == nullptr) return;
    const float *p = VertexOf(body, face, a), *q = VertexOf(body, face, b), *r = VertexOf(body, face, c);
    double sense = 0;
    for (int i = 0, j = 1, k = 2; i < 3; j = k, k = i++) {
      sense += normal[i] * (double{q[j] - p[j]} * (r[k] - p[k]) - double{q[k] - p[k]} * (r[j] - p[j]));
    }
    senses.Add(sense >= 0);
  });
}

void ExpectWithinHeaderBox(const CKvCgr& cgr, const MeshSummary& mesh) {
  auto blocks = CgrBlocks::ParseBlockDirectory(cgr.GetData());
  blocks->ParseContainerTree();
  const auto header = blocks->ReadStreamData(blocks->FindBlock("Header", kMainDataStream), "Header");
  ASSERT_GE(header.size(), 27u + 24);
  for (std::size_t i = 0; i < 6; ++i) {
    const double side = LoadNumber<float>(&header[27 + 4 * i], ByteOrder::kLittle);
    EXPECT_LE(i < 3 ? side - mesh.box[i] : mesh.box[i] - side, 0.01 + 1e-5 * std::abs(side));
  }
}

TEST(CgrSamples, AddUp) {
  NORVLUMO_NEED_SAMPLES();
  Tally boxes, senses, colors;
  int read = 0;
  for (const char* extension : {".CATPart", ".cgr"}) {
    for (const std::string& path : Samples(extension)) {
      SCOPED_TRACE(path);
      WholeDocument document(path);
      CKvCgr* cgr = document.GetCgr();
      if (cgr == nullptr) continue;
      ++read;
      EXPECT_EQ(cgr->GetFailure(), "");
      const CgrConsistency& numbers = cgr->GetConsistency();
      EXPECT_LE(numbers.unreadBytes, cgr->GetRelease() < 12 ? 0u : 4u);
      EXPECT_EQ(numbers.wrongIndexTotals + numbers.wrongFloatCounts, 0u);
      EXPECT_EQ(numbers.wrongIdentifierSizes, 0u);
      MeshSummary mesh;
      for (std::int32_t i = 0; const CKvBodyTess* body = cgr->GetBody(i); ++i) {
        mesh.Add(*body);
        for (std::int32_t j = 0; const CKvFaceTess* face = body->GetFace(j); ++j) {
          JudgeFace(*body, *face, boxes, senses);
          colors.Add(face->HasColor() == (std::string_view(extension) == ".CATPart"));
        }
      }
      if (cgr->GetRelease() >= 14 && mesh.triangles != 0) ExpectWithinHeaderBox(*cgr, mesh);
    }
  }
  std::printf("%d CGRs; %.0f of %.0f faces fill their box; %.0f of %.0f triangles face their normal\n", read,
              boxes.good, boxes.all, senses.good, senses.all);
  EXPECT_GT(boxes.good, 0.999 * boxes.all);
  EXPECT_GT(senses.good, 0.999 * senses.all);
  EXPECT_EQ(colors.good, colors.all) << "faces of parts have colours, those of CGR files have none";
}

}  // namespace
}  // namespace norvlumo::testing
