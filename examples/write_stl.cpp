// Writes what a part, a CGR file or a product shows as an STL file, in millimetres. Components without a mesh
// are named: those whose file is missing, and parts that were saved without a tessellation.
//
//   write_stl FILE > mesh.stl
#include <array>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>
#include <vector>

#include "norvlumo/reader.h"
#include "output.h"
#include "printable.h"

namespace {

using Point = std::array<double, 3>;
using Mesh = std::vector<Point>;  // three for each triangle

Mesh CornersOf(CKvCgr& cgr) {
  Mesh corners;
  for (std::int32_t i = 0; i < cgr.GetBodyCount(); ++i) {
    const CKvBodyTess& body = *cgr.GetBody(i);
    CgrPlacement matrix;
    body.GetMatrix(matrix);
    const auto placement = CKvMatrix4::FromFloats(matrix.data());
    for (std::int32_t j = 0; j < body.GetFaceCount(); ++j) {
      const CKvFaceTess& face = *body.GetFace(j);
      ForEachTriangle(face, [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        for (const std::uint32_t index : {a, b, c}) {
          const float* vertex = VertexOf(body, face, index);
          placement.TransformPoint(corners.emplace_back(Point{vertex[0], vertex[1], vertex[2]}).data());
        }
      });
    }
  }
  return corners;
}

class StlWriter {
public:
  bool IsEmpty() const { return isEmpty_; }

  // The picture of a part or a CGR file, which leaves out what is hidden.
  void WriteFile(const std::string& path, const CKvMatrix4& placement) {
    const Mesh& mesh = MeshOf(path);
    isEmpty_ = isEmpty_ && mesh.empty();
    for (std::size_t corner = 0; corner < mesh.size(); ++corner) {
      Point point = mesh[corner];
      placement.TransformPoint(point.data());
      // Whoever reads the file finds the normal from the points.
      if (corner % 3 == 0) std::puts("facet normal 0 0 0\nouter loop");
      std::printf("vertex %.9g %.9g %.9g\n", point[0], point[1], point[2]);
      if (corner % 3 == 2) std::puts("endloop\nendfacet");
    }
  }

  // A node of an assembly with all below it; there are at most 100 levels.
  void WriteNode(const CKvProduct& node, const CKvMatrix4& parent) {
    if (!node.IsShown() || !node.IsActive()) return;
    const KvPlacement position = node.GetPosition();
    const CKvMatrix4 placement = CKvMatrix4::Product(
        parent, CKvMatrix4::FromColumns(&position[0], &position[3], &position[6], &position[9]));
    std::int32_t kind = 0, access = 0, linkStatus = 0;
    if (const char* shape = node.GetActiveRepresentation(kind, access)) {
      WriteFile(shape, placement);
    } else if (const char* path = node.GetDocumentPath(linkStatus); linkStatus != 0) {
      if (meshes_.try_emplace(path).second)
        std::fprintf(stderr, "%s: %s\n", Printable(path).c_str(),
                     FailureOf(path, "another document").c_str());
      return;  // with all below it
    }
    for (std::int32_t i = 0; i < node.GetChildCount(); ++i) WriteNode(*node.GetChild(i), placement);
  }

private:
  // A part that occurs several times is read once.
  const Mesh& MeshOf(const std::string& path) {
    const auto [entry, isNew] = meshes_.try_emplace(path);
    if (!isNew) return entry->second;
    CKvPart* part = OpenPartDocument(path.c_str(), nullptr, DocumentKind::kProbe);
    CKvCgr* cgr = nullptr;
    if (part != nullptr && part->GetCgr(cgr) == 1) entry->second = CornersOf(*cgr);
    CKvObject* object = part;
    ReleaseReaderObject(&object);
    if (entry->second.empty())
      std::fprintf(stderr, "%s: %s\n", Printable(path).c_str(), FailureOf(path, "no mesh").c_str());
    return entry->second;
  }

  std::map<std::string, Mesh> meshes_;
  bool isEmpty_ = true;
};

}  // namespace

int main(int argc, char** argv) {
  if (argc != 2) {
    std::fprintf(stderr, "usage: write_stl FILE > mesh.stl\n");
    return 2;
  }
  SetDefaultLoadCgr(1);
  DisableDefaultLoadGeometry();  // the triangles are there without it, in half the time
  StlWriter stl;
  std::puts("solid norvlumo");
  const std::unique_ptr<CKvProduct> product = OpenProductFile(argv[1]);
  if (product && product->IsLoaded()) {
    stl.WriteNode(*product, CKvMatrix4());
    if (stl.IsEmpty()) std::fprintf(stderr, "%s: it shows no mesh\n", Printable(argv[1]).c_str());
  } else {
    stl.WriteFile(argv[1], CKvMatrix4());
  }
  std::puts("endsolid norvlumo");
  return Finish(stl.IsEmpty() ? EXIT_FAILURE : EXIT_SUCCESS);
}
