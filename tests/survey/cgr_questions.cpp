/*
 * Puts questions to the tessellated content of a document and reports the size of its mesh. AskCgr
 * does nothing without such content; otherwise it goes through the bodies, then the curved pipes,
 * then the annotation set. Most answers are dropped, and what reaches the report is the body
 * count, the triangle count, the box and a problem for a missing edge point.
 */
#include <norvlumo/reader.h>

#include "tests/support/cgr_mesh.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

void AskCgrMaterial(const CKvMaterialInheritance* material) {
  const CKvTexturePixelImage* image = nullptr;
  if (material == nullptr || !material->GetTexture(image)) return;
  std::uint32_t x = 0, y = 0;
  std::array<std::uint32_t, 4> pixel;
  image->GetSize(x, y);
  // The last pixel, so the size must be read first. A width of 0 wraps around and arrives as -1.
  image->GetPixel(static_cast<std::int32_t>(x - 1), static_cast<std::int32_t>(y - 1), pixel);
}

void AskCgrBody(const CKvBodyTess& body, Report& report) {
  std::string name;
  std::int32_t feature = 0;
  std::vector<std::int32_t> layers;
  body.GetName(name);
  body.GetFeatureId(feature);
  body.GetLayers(layers);
  AskCgrMaterial(body.GetMaterial());
  for (std::int32_t i = 0; const CKvEdgeTess* edge = body.GetEdge(i); ++i) {
    for (std::int32_t j = 0; j < edge->GetPointCount(); ++j) {
      // The first missing point ends the questions for this body, its remaining edges and point
      // colors included.
      if (!edge->GetPoint(j)) return report.Problem("an edge of the mesh lacks a point");
    }
  }
  for (std::int32_t i = 0; const CKvPointTess* point = body.GetPoint(i); ++i) point->GetColor();
}

void AskCgrPipes(CKvCgr& cgr) {
  const CKv3DCurvedPipeRep* pipe = nullptr;
  const CKv3DCurvedPipeGeomPrim* section = nullptr;
  CKv3DCurvedPipeGeomPrim::Mesh mesh;
  for (std::int32_t i = 0; cgr.GetCurvedPipeRep(pipe, i); ++i) {
    for (std::uint32_t j = 0; pipe->GetGeomPrim(section, j); ++j) section->Tessellate(mesh);
  }
}

void AskCgrAnnotations(CKvCgr& cgr) {
  const CKvCGRAnnotationSet* set = nullptr;
  if (!cgr.GetAnnotationSet(set)) return;
  const CKvCGRGraphicPrimitive* primitive = nullptr;
  const CgrPlacement *first = nullptr, *second = nullptr;
  for (const CKvCGRAnnotation& annotation : set->annotations) {
    annotation.GetMatrix(first);
    // The last primitive; an annotation with none is asked for index -1.
    annotation.GetPrimitive(annotation.GetPrimitiveCount() - 1, primitive);
  }
  for (const CKvCGRViewPlane& plane : set->viewPlanes) {
    plane.GetMatrices(first, second);
    plane.GetViewFrame(primitive);
    plane.GetArrow(primitive, 2);
  }
}

}  // namespace

void AskCgr(DocumentContents& document, Report& report) {
  CKvCgr* cgr = document.GetCgr();
  if (cgr == nullptr) return;
  MeshSummary mesh;
  for (std::int32_t i = 0; i < cgr->GetBodyCount(); ++i) {
    AskCgrBody(*cgr->GetBody(i), report);
    mesh.Add(*cgr->GetBody(i));
  }
  AskCgrPipes(*cgr);
  AskCgrAnnotations(*cgr);
  std::array<std::uint32_t, 3> rgb{};
  cgr->GetCellColor(1, rgb, CKvCgr::kEdge);

  Json::Object keys{{"bodies", cgr->GetBodyCount()}, {"triangles", mesh.triangles}};
  // Without triangles the box is left out of the report.
  if (mesh.triangles != 0) keys.emplace_back("box", Json::Array(mesh.box.begin(), mesh.box.end()));
  report.Set("mesh", std::move(keys));
}

}  // namespace norvlumo::testing
