// Solids of real parts are written again with nothing but the triangles of their faces. The library finds the
// edges and vertices that the real picture has.
#include "examples/copy_part/bodies.h"
#include "norvlumo/reader/cgr/model/tessellation.h"
#include "tests/support/cgr_mesh.h"
#include "tests/support/host_mesh.h"
#include "tests/support/release_text.h"
#include "tests/support/running_session.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

// Sums up the edges of a picture in a few numbers, so that two pictures can be compared without
// matching their edges one by one.
struct Outline {
  int edges = 0, vertices = 0;
  std::array<int, 3> kinds = {};  // borders, sharp edges, smooth ones
  double length = 0;

  explicit Outline(const CKvBodyTess& body) : edges(body.GetEdgeCount()), vertices(body.GetPointCount()) {
    for (int i = 0; i < edges; ++i) {
      const CKvEdgeTess& edge = *body.GetEdge(i);
      // The cast is to a reference, so an edge of another class throws std::bad_cast.
      const std::uint8_t kind = dynamic_cast<const CKvEdgeGPInside&>(edge).kind;
      // A kind above 2 still counts as an edge, but in none of the three kinds.
      if (kind < kinds.size()) ++kinds[kind];
      for (int j = 1; j < edge.GetPointCount(); ++j) {
        const auto from = edge.GetPoint(j - 1), to = edge.GetPoint(j);
        const float *a = from->GetCoordinates(), *b = to->GetCoordinates();
        length += std::hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]);
      }
    }
  }
  // The kinds are left out here, as the test counts them separately. The tolerance is relative to
  // the other picture: a length of 500 there allows a difference of 0.05.
  bool IsLike(const Outline& other) const {
    return edges == other.edges && vertices == other.vertices &&
           std::abs(length - other.length) <= 1e-4 * other.length;
  }
};

// Body and solid belong together if the body's id is the solid's tag. A body without faces is
// passed over and the search goes on. The result points into the document's picture, so the
// document must stay open while it is used.
const CKvBodyTess* PictureOf(const CKvGroup& solid, WholeDocument& document) {
  CKvCgr* cgr = document.GetCgr();
  for (int i = 0; cgr != nullptr && cgr->GetBody(i) != nullptr; ++i) {
    const CKvBodyTess* body = cgr->GetBody(i);
    if (body->GetId() == static_cast<std::uint32_t>(solid.GetTag()) && body->GetFaceCount() > 0) return body;
  }
  return nullptr;
}

// The triangles of each face; empty if the picture has others than the solid.
HostMesh FacesOf(const CKvBodyTess& body, const BodyFaces& solid) {
  std::vector<std::int32_t> tags;
  for (const auto& volume : solid.Volumes()) {
    for (const Shell& shell : volume) {
      for (const Face& face : shell) tags.push_back(face.entity->GetTag());
    }
  }
  HostMesh mesh;
  // Follows the order of the solid's faces, not that of the picture, so the mesh lists its faces
  // as the solid does.
  for (const std::int32_t tag : tags) {
    for (int i = 0; const CKvFaceTess* face = body.GetFace(i); ++i) {
      // Corners are indices into the vertices of the whole body, which are copied below in one
      // piece. A face with vertices of its own does not fit that; it is left out, and the count
      // below then comes out short.
      if (face->GetId() != tag || face->HasLocalVertices()) continue;
      HostMesh::Numbers triangles;
      ForEachTriangle(*face, [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        for (const std::uint32_t corner : {a, b, c}) triangles.push_back(static_cast<int>(corner));
      });
      KvWFaceTess& copy = mesh.AddFace(std::move(triangles));
      copy.IsPlanar = face->IsPlanar();
      if (face->IsPlanar()) std::copy_n(face->GetNormal(), 3, copy.FaceNormal);
    }
  }
  // The first test finds solid faces without triangles, the second picture faces that the solid
  // lacks. The empty mesh tells the test to pass over this solid.
  if (mesh.faces.size() != tags.size() || body.GetFaceCount() != static_cast<int>(tags.size())) return {};
  mesh.vertices.assign(body.GetVertex(0), body.GetVertex(0) + 3 * body.GetVertexCount());
  if (body.GetNormalCount() > 0)
    mesh.normals.assign(body.GetNormal(0), body.GetNormal(0) + 3 * body.GetNormalCount());
  return mesh;
}

TEST(RebuiltPictures, HaveTheEdgesAndVerticesOfTheRealOnes) {
  NORVLUMO_NEED_SAMPLES();
  const ScratchDirectory scratch;
  int turn = 0, same = 0, other = 0, otherKinds = 0;
  for (const std::string& path : Samples(".CATPart")) {
    WholeDocument document(path);
    for (const std::int32_t index : document.GetRecord().bodies) {
      const auto group = NewGroup(index, document);
      if (!group || group->GetType() != entity_type::kSolidGroup) continue;
      const CKvBodyTess* real = PictureOf(*group, document);
      if (real == nullptr) continue;
      const BodyFaces solid(*group);
      HostMesh mesh = FacesOf(*real, solid);
      if (mesh.faces.empty()) continue;

      const std::string copy = scratch.File("Copy.CATPart");
      // Goes round the releases from one solid to the next, beginning at index 1. Solids passed
      // over above do not use up a turn.
      const Release release = kWrittenReleases[++turn % kReleaseCount];
      {
        // The session lives in a block of its own, so it has ended before the copy is read back.
        // Within it the part is set up, created and given visualization before the solid is
        // written.
        const RunningSession session;
        KvWBodyProp partBody;
        session.Module().InitializeCATPart(&partBody, KvWV5Rx(IndexOf(release)), false);
        const int part = session.Module().CreateV5File(copy.c_str(), false);
        session.Module().EnableVisualization();
        EXPECT_GE(CopySolid(solid, nullptr)->SetVisualData(mesh.Body()), 0) << path;
        EXPECT_EQ(session.Module().CloseV5File(part), 1) << path;
      }
      WholeDocument written(copy);
      const CKvBodyTess* ours = nullptr;
      for (const std::int32_t body : written.GetRecord().bodies) {
        const auto shown = NewGroup(body, written);
        // Takes the first solid in the copy that has a picture. The pointer outlives the group
        // because it leads into the document.
        if (shown != nullptr && ours == nullptr) ours = PictureOf(*shown, written);
      }
      // Ends the whole test, while the expectations above only record a failure and go on.
      ASSERT_NE(ours, nullptr) << path;
      const Outline there(*real), here(*ours);
      const bool isSame = here.IsLike(there);
      ++(isSame ? same : other);
      // Kinds are compared only if both pictures come from release 14 or later. The count is
      // independent of isSame, so one solid can be in both same and otherKinds.
      if (std::min(document.GetCgr()->GetRelease(), written.GetCgr()->GetRelease()) >= 14 &&
          there.kinds != here.kinds)
        ++otherKinds;
      if (!isSame) {
        std::printf("%s, solid %d, %d faces: %d of %d edges, %d of %d vertices, length %g of %g\n",
                    path.c_str(), group->GetTag(), real->GetFaceCount(), here.edges, there.edges,
                    here.vertices, there.vertices, here.length, there.length);
      }
    }
  }
  std::printf("%d the same, %d others; %d with smooth edges for sharp ones\n", same, other, otherKinds);
  // Demands a share rather than perfection: one solid that differs needs at least 51 that agree.
  // With no solid at all 0 > 0 fails, so the test cannot pass on nothing.
  EXPECT_GT(same, 50 * other);
  EXPECT_GT(same, 20 * otherKinds);
}

}  // namespace
}  // namespace norvlumo::testing
