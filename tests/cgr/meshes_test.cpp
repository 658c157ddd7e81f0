// Meshes in all three settings: what the reader gives is what the host gave.
#include <functional>
#include <limits>
#include <numeric>

#include "tests/cgr/cgr_fixture.h"
#include "tests/support/release_text.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

using Triangles = std::vector<std::array<std::uint32_t, 3>>;

// Flattens a face into corner triples in the order in which ForEachTriangle reports them, so
// comparing two results also compares the winding: {0, 1, 2} and {0, 2, 1} are not equal.
Triangles TrianglesOf(const CKvFaceTess& face) {
  Triangles triangles;
  ForEachTriangle(face, [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    triangles.push_back({a, b, c});
  });
  return triangles;
}

void ExpectVertices(const CKvBodyTess& body, const HostMesh& mesh) {
  // The sizes are asserted first, because the comparisons below read that many floats through
  // plain pointers. Vertices must match exactly, normals to within 0.02 in each component.
  ASSERT_EQ(3U * static_cast<std::size_t>(body.GetVertexCount()), mesh.vertices.size());
  ASSERT_EQ(3U * static_cast<std::size_t>(body.GetNormalCount()), mesh.normals.size());
  EXPECT_TRUE(FloatsAt(body.GetVertex(0), mesh.vertices.size()) == mesh.vertices);
  EXPECT_TRUE(std::ranges::equal(FloatsAt(body.GetNormal(0), mesh.normals.size()), mesh.normals,
                                 [](float a, float b) { return std::abs(a - b) < 0.02F; }));
}

class CgrMeshes : public ::testing::TestWithParam<Setting> {};
INSTANTIATE_TEST_SUITE_P(, CgrMeshes, ::testing::ValuesIn(kSettings));

TEST_P(CgrMeshes, ComeBackWhole) {
  // A part takes only those of its faces.
  const int firstId = GetParam() == Setting::kPart ? 0 : 0x5051,
            thirdId = GetParam() == Setting::kPart ? 0 : 9001;
  InEachRelease(GetParam(), [&](CgrHost& host, Release release) {
    HostMesh mesh(9);
    // The first four vertices span a tilted rectangle. The cross product of its first triangle is
    // (0, -0.6, 0.8); the FaceNormal given below is the opposite, which is still square to the
    // face and must be kept.
    std::ranges::copy(Floats{0, 0, 0, 1, 0, 0, 0, 0.8F, 0.6F, 1, 0.8F, 0.6F}, mesh.vertices.begin());
    KvWFaceTess& flat = mesh.AddFace({0, 1, 2, 2, 1, 3});
    // The assignment replaces the whole struct, so the index pointer is read from the old value
    // and carried over. The box given here does not fit the vertices; the test expects the one
    // that does.
    flat = {.Color = {10, 20, 30},
            .Transparency = 55,
            .BoxDimension = {1, 2, 3},
            .BoxCenter = {4, 5, 6},
            .FaceBoundingSphereData = {7, {1, 2, 3}},
            .FaceNormal = {0, 0.6F, -0.8F},
            .nTriangles = 2,
            .TriangleIndices = flat.TriangleIndices,
            .FaceID = firstId};
    mesh.AddFace({}).IsPlanar = true;
    mesh.AddFace({6, 7, 8}, {{0, 1, 2, 3}, {4, 5, 6}}, {{8, 0, 1, 2}}).FaceID = thirdId;
    mesh.AddIndexedEdge({3, 8}).edgeIdentifier = 0x5054;
    mesh.AddEdge({1, 2, 3, 4, 5, 6}).edgeIdentifier = 0x5055;
    // Two coordinates for each of 9 vertices make 18 values. The body merely points at them, so
    // texture has to live until the bodies are added.
    Floats texture(18);
    std::iota(texture.begin(), texture.end(), 0.5F);
    mesh.body.Dimension = 2;
    mesh.body.TextureCoord = texture.data();
    mesh.body.BodyBoundingSphereData = {5, {1, 2, 3}};
    mesh.body.IsMaterial = true;
    mesh.body.material = TexturedMaterial();
    ASSERT_EQ(host.AddBody(mesh.Body()), 0);
    ASSERT_EQ(host.AddBody(mesh.Body()), 0);

    host.Read();
    ASSERT_EQ(host.bodies.size(), 2U);
    for (const CKvBodyTess* body : host.bodies) {
      ExpectVertices(*body, mesh);
      ExpectTexturedMaterial(body->GetMaterial(), "oak\xFF.png");
      std::uint8_t dimension = 0;
      const float* coordinates = nullptr;
      ASSERT_TRUE(body->GetTextureCoordinates(dimension, coordinates));
      EXPECT_EQ(FloatsAt(coordinates, 9U * dimension), texture);

      ASSERT_EQ(body->GetFaceCount(), 3);
      const CKvFaceTess &first = *body->GetFace(0), &third = *body->GetFace(2);
      EXPECT_EQ(TrianglesOf(first), (Triangles{{0, 1, 2}, {2, 1, 3}}));
      EXPECT_EQ(TrianglesOf(*body->GetFace(1)), Triangles{});
      // Triangles come first, then strips, then fans. The strip 0, 1, 2, 3 gives {0, 1, 2} and {2,
      // 1, 3}, the second turned to keep the winding; the fan 8, 0, 1, 2 gives {8, 0, 1} and {8,
      // 1, 2}.
      EXPECT_EQ(TrianglesOf(third),
                (Triangles{{6, 7, 8}, {0, 1, 2}, {2, 1, 3}, {4, 5, 6}, {8, 0, 1}, {8, 1, 2}}));
      EXPECT_THAT(first.GetColor(), ElementsAre(10, 20, 30));
      EXPECT_EQ(first.GetTransparency(), 55);
      EXPECT_THAT(FloatsAt(first.GetNormal()), Pointwise(FloatNear(0.02F), {0.0F, 0.6F, -0.8F}));
      EXPECT_FALSE(third.IsPlanar());
      for (std::size_t axis = 0; axis < 3; ++axis) {
        // Along y the four vertices lie between 0 and 0.8, so center and half are both 0.4.
        const float center = first.GetBoundingVector1()[axis], half = first.GetBoundingVector2()[axis];
        const std::array ofVertices{mesh.vertices[axis], mesh.vertices[3 + axis], mesh.vertices[6 + axis],
                                    mesh.vertices[9 + axis]};
        EXPECT_FLOAT_EQ(center - half, std::ranges::min(ofVertices)) << "not what the host says";
        EXPECT_FLOAT_EQ(center + half, std::ranges::max(ofVertices));
      }
      EXPECT_EQ(first.GetBoundingValue() == 7, GetParam() != Setting::kPart);

      ASSERT_EQ(body->GetEdgeCount(), 2);
      EXPECT_THAT(PointsOf(*body->GetEdge(1)), ElementsAre(1, 2, 3, 4, 5, 6)) << "on no face";
      EXPECT_THAT(PointsOf(*body->GetEdge(0)),
                  ElementsAre(mesh.vertices[9], mesh.vertices[10], mesh.vertices[11], mesh.vertices[24],
                              mesh.vertices[25], mesh.vertices[26]));
      // Collections lose the ids from V5R14 on; multiplying by 0 then turns each expected id into
      // 0.
      const int hasIds = GetParam() != Setting::kCollections || release < kR14;
      EXPECT_THAT((std::array{first.GetId(), third.GetId(), static_cast<int>(body->GetEdge(0)->GetId())}),
                  ElementsAre(firstId * hasIds, thirdId * hasIds, 0x5054 * hasIds));
    }
  });
}

// A planar face in a part needs no normals, and a speck is as planar as it says.
TEST_P(CgrMeshes, IndicesWidenWithTheVertices) {
  for (const Release release : {kR10, kR13, kR14, kR32}) {
    SCOPED_TRACE(release);
    CgrHost host(GetParam(), release);
    std::vector<HostMesh> meshes;
    // The counts lie around what one byte and two bytes can number, which is where the width of an
    // index has to change.
    for (const int count : {255, 256, 65535, 65536}) {
      HostMesh& mesh = meshes.emplace_back(count);
      for (float& coordinate : mesh.vertices) coordinate *= count == 256 ? 1e-4F : 1;
      // Triangle, strip and fan each reach the last or next to last vertex. With 255 vertices the
      // triangle is 254, 0, 254, and must come back although it has no area.
      mesh.AddFace({count - 1, 0, 254}, {{1, count - 1, 2}}, {{count - 2, 3, 4}}).IsPlanar = count == 256;
      ASSERT_EQ(host.AddBody(mesh.Body()), 0);
    }
    host.Read();
    ASSERT_EQ(host.bodies.size(), meshes.size());
    for (std::size_t i = 0; i < meshes.size(); ++i) {
      if (GetParam() == Setting::kPart && meshes[i].faces[0].IsPlanar) meshes[i].normals.clear();
      ExpectVertices(*host.bodies[i], meshes[i]);
      const auto last = static_cast<std::uint32_t>(host.bodies[i]->GetVertexCount() - 1);
      EXPECT_EQ(TrianglesOf(*host.bodies[i]->GetFace(0)),
                (Triangles{{last, 0, 254}, {1, last, 2}, {last - 1, 3, 4}}));
    }
  }
}

TEST_P(CgrMeshes, LongStripsAndFansKeepTheirTriangles) {
  InEachRelease(GetParam(), [](CgrHost& host, Release release) {
    HostMesh mesh(101);
    Triangles ofStrips, ofFans;
    std::vector<HostMesh::Numbers> runs;
    // Sizes of 255 and 256 straddle a one-byte length, and 3 is the shortest run that has a
    // triangle. The indices start again after 100, since the mesh has 101 vertices.
    for (const std::uint32_t size : {255U, 256U, 3U, 507U, 1000U}) {
      HostMesh::Numbers& run = runs.emplace_back();
      for (std::uint32_t i = 0; i < size; ++i) run.push_back(static_cast<int>(i % 101));
      for (std::uint32_t i = 0; i + 2 < size; ++i) {
        // i % 2 swaps the first two corners of odd triangles: 0 gives {0, 1, 2}, 1 gives {2, 1,
        // 3}. A fan keeps its first index, 0 in these runs.
        ofStrips.push_back({(i + i % 2) % 101, (i + 1 - i % 2) % 101, (i + 2) % 101});
        ofFans.push_back({0, (i + 1) % 101, (i + 2) % 101});
      }
    }
    mesh.AddFace({}, runs);
    mesh.AddFace({}, {}, runs);
    host.AddBody(mesh.Body());
    host.Read();
    const CKvBodyTess& body = *host.bodies.at(0);
    EXPECT_EQ(TrianglesOf(*body.GetFace(0)), ofStrips);
    EXPECT_EQ(TrianglesOf(*body.GetFace(1)), ofFans);
    // From V5R19 on the five strips come back as five; before that their number differs, though
    // the triangles agree.
    EXPECT_EQ(body.GetFace(0)->GetStripCount() == 5, release >= kR19);
  });
}

TEST_P(CgrMeshes, EmptyListsLoseNothingBehindThem) {
  InEachRelease(GetParam(), [](CgrHost& host, Release) {
    HostMesh mesh(4);
    mesh.normals.clear();
    // Of the five runs two are empty and one has a single index, so just one strip and one fan
    // yield a triangle.
    mesh.AddFace({}, {{}, {0, 1, 2}, {3}}, {{}, {1, 2, 3}});
    // The first body announces a texture and sets no pixels, the second has a material without a
    // texture; the faces and edges must still be found.
    mesh.body.IsMaterial = mesh.body.material.IsTexture = true;
    ASSERT_EQ(host.AddBody(mesh.Body()), 0);
    mesh.AddEdge({});
    mesh.AddIndexedEdge({});
    mesh.AddEdge({1, 2, 3});
    mesh.body.material.IsTexture = false;
    ASSERT_EQ(host.AddBody(mesh.Body()), 0);

    host.Read();
    ASSERT_EQ(host.bodies.size(), 2U);
    for (const CKvBodyTess* body : host.bodies)
      EXPECT_EQ(TrianglesOf(*body->GetFace(0)), (Triangles{{0, 1, 2}, {1, 2, 3}}));
    ASSERT_EQ(host.bodies[1]->GetEdgeCount(), 3);
    const std::array edges{PointsOf(*host.bodies[1]->GetEdge(0)), PointsOf(*host.bodies[1]->GetEdge(1)),
                           PointsOf(*host.bodies[1]->GetEdge(2))};
    // The two empty edges still count; the test asks that {1, 2, 3} be there once and leaves its
    // place open.
    EXPECT_EQ(std::ranges::count(edges, Floats{1, 2, 3}), 1);
  });
}

TEST_P(CgrMeshes, ASingleFaceKeepsItsLooks) {
  InEachRelease(GetParam(), [](CgrHost& host, Release) {
    HostMesh mesh(3);
    KvWFaceTess& face = mesh.AddFace({0, 1, 2});
    // Setting red alone leaves 210 and 255 in the other two, so the colour is no longer the
    // default one, which can stand for none.
    face.Color[0] = 10;
    face.Transparency = 55;
    host.AddBody(mesh.Body());

    host.Read();
    EXPECT_THAT(host.bodies.at(0)->GetFace(0)->GetColor(), ElementsAre(10, 210, 255));
    EXPECT_EQ(host.bodies[0]->GetFace(0)->GetTransparency(), 55);
  });
}

// In a CGR file V5 chooses their colour, in a part they have that of their kind.
TEST_P(CgrMeshes, FacesWithoutAColourSayIt) {
  InEachRelease(GetParam(), [](CgrHost& host, Release) {
    const std::array<unsigned char, 3> colors[] = {{0, 0, 0}, {210, 210, 255}, {255, 0, 255}};
    // The mark is the colour that stands for no colour: (255, 0, 255) in collections, (210, 210,
    // 255) otherwise. The two that are not the mark must come back as given, black included.
    const std::size_t mark = GetParam() == Setting::kCollections ? 2 : 1;
    HostMesh mesh(3);
    for (const auto& color : colors) std::ranges::copy(color, mesh.AddFace({0, 1, 2}).Color);
    std::ranges::copy(colors[mark], mesh.AddFace({0, 1, 2}).Color);
    mesh.faces.back().Transparency = 55;
    host.AddBody(mesh.Body());

    host.Read();
    for (int i = 0; i < 4; ++i) {
      const CKvFaceTess& face = *host.bodies.at(0)->GetFace(i);
      const std::size_t given = i < 3 ? static_cast<std::size_t>(i) : mark;
      EXPECT_EQ(face.HasColor(), given != mark || GetParam() == Setting::kPart) << i;
      if (given != mark) {
        EXPECT_THAT(face.GetColor(), ElementsAreArray(colors[given])) << i;
      } else if (GetParam() == Setting::kPart) {
        EXPECT_THAT(face.GetColor(), ElementsAre(243, 254, 177)) << i;
      } else {
        EXPECT_THAT(face.GetColor(), ElementsAre(0, 0, 0)) << i;
      }
      EXPECT_EQ(face.GetTransparency(), i == 3 ? 55 : 0);
    }
    if (GetParam() == Setting::kPart) return;
    const auto& attribute = dynamic_cast<const CKvFaceGPInside&>(*host.bodies[0]->GetFace(mark)).attribute;
    // Setting 0x10 on the left leaves that bit open, as the settings differ in it.
    EXPECT_EQ(attribute.GetAttributeWord() | 0x10, 0xF8040430) << "sheets have 20";
  });
}

// ---- What a host leaves out ----

// One that gives only vertices and faces: all of these call themselves planar.
class BareMesh {
public:
  int AddVertex(float x, float y, float z) {
    mesh.vertices.insert(mesh.vertices.end(), {x, y, z});
    return static_cast<int>(mesh.vertices.size() / 3) - 1;
  }
  KvWFaceTess& AddFace(const std::vector<HostMesh::Numbers>& strips) {
    KvWFaceTess& face = mesh.AddFace({}, strips);
    face.IsPlanar = true;
    return face;
  }
  // A quarter of a cylinder around z, of radius 2.
  KvWFaceTess& AddRoundFace() {
    HostMesh::Numbers strip;
    // Eight steps of pi / 16 make the quarter turn. With two heights at each of the 9 places the
    // strip has 18 vertices and 16 triangles.
    for (int i = 0; i <= 8; ++i) {
      const float turn = 0.19634954F * static_cast<float>(i);
      for (const float height : {1.0F, 0.0F})
        strip.push_back(AddVertex(2 * std::cos(turn), 2 * std::sin(turn), height));
    }
    return AddFace({strip});
  }

  HostMesh mesh;
};

TEST_P(CgrMeshes, NormalsComeFromTheTriangles) {
  InEachRelease(GetParam(), [](CgrHost& host, Release) {
    BareMesh box;
    for (const float x : {0.0F, 1.0F}) {
      for (const float y : {0.0F, 1.0F}) {
        // z runs fastest, so a corner has the index 4x + 2y + z; 6 is (1, 1, 0).
        for (const float z : {0.0F, 1.0F}) box.AddVertex(x, y, z);
      }
    }
    // The strips turn outward: 0, 1, 2 has the sides (0, 0, 1) and (0, 1, 0), whose cross product
    // is (-1, 0, 0), the first normal expected below.
    for (const HostMesh::Numbers& side : std::initializer_list<HostMesh::Numbers>{
             {0, 1, 2, 3}, {4, 6, 5, 7}, {0, 4, 1, 5}, {2, 3, 6, 7}, {0, 2, 4, 6}, {1, 5, 3, 7}})
      box.AddFace({side});
    box.AddRoundFace();
    host.AddBody(box.mesh.Body());

    host.Read();
    const CKvBodyTess& body = *host.bodies.at(0);
    const Floats sides[] = {{-1, 0, 0}, {1, 0, 0}, {0, -1, 0}, {0, 1, 0}, {0, 0, -1}, {0, 0, 1}};
    for (int i = 0; i < 6; ++i) {
      ASSERT_TRUE(body.GetFace(i)->IsPlanar()) << i;
      EXPECT_THAT(FloatsAt(body.GetFace(i)->GetNormal()), Pointwise(FloatNear(1e-3F), sides[i])) << i;
    }
    EXPECT_FALSE(body.GetFace(6)->IsPlanar());
    ASSERT_EQ(body.GetNormalCount(), body.GetVertexCount());
    // The first 8 vertices are box corners, which several faces share. On the cylinder of radius 2
    // the normal is (x / 2, y / 2, 0).
    for (int i = 8; i < body.GetVertexCount(); ++i) {
      const float *at = body.GetVertex(i), *normal = body.GetNormal(i);
      EXPECT_THAT(FloatsAt(normal), Pointwise(FloatNear(0.1F), {at[0] / 2, at[1] / 2, 0.0F})) << i;
    }
  });
}

TEST_P(CgrMeshes, AFaceWithTwoSidesHasTheNormalOfOne) {
  CgrHost host(GetParam(), kR32);
  BareMesh mesh;
  const int first = mesh.AddVertex(0, 0, 0);
  mesh.AddVertex(3, 0, 0);
  mesh.AddVertex(0, 3, 0);
  mesh.AddVertex(3, 3, 1);
  // Both triangles are there twice, once from each side, so a plain sum of their normals would be
  // zero. The last vertex is lifted to z = 1, which makes the face uneven.
  mesh.AddFace({{first, first + 1, first + 2},
                {first, first + 2, first + 1},
                {first + 2, first + 1, first + 3},
                {first + 2, first + 3, first + 1}});
  host.AddBody(mesh.mesh.Body());
  host.Read();
  const CKvBodyTess& body = *host.bodies.at(0);
  EXPECT_FALSE(body.GetFace(0)->IsPlanar());
  ASSERT_EQ(body.GetNormalCount(), 4);
  // The second triangle's normal is (-3, -3, 9) before scaling, and 9 / sqrt(99) is about 0.904,
  // just above the limit. Either side may win, hence the absolute value.
  for (int i = 0; i < 4; ++i) EXPECT_GT(std::abs(body.GetNormal(i)[2]), 0.9) << i;
}

TEST_P(CgrMeshes, NormalsOfTheHostStayWhereTheyFit) {
  struct Case {
    Floats given, stored;
    float size = 1;
  };
  // The triangle's own normal is (0, 0, 1). A given one along it, in either direction, stays and
  // is scaled to length 1. A tilted one, such as (0, 0.6, 0.8), gives way to the triangle's own.
  // With a size of 0.001 even one lying in the plane is kept.
  const Case cases[] = {{{0, 0, 1}, {0, 0, 1}},   {{0, 0, -1}, {0, 0, -1}},
                        {{0, 0, -2}, {0, 0, -1}}, {{0, 0.6F, 0.8F}, {0, 0, 1}},
                        {{1, 0, 0}, {0, 0, 1}},   {{0, 1, 0}, {0, 1, 0}, 0.001F}};  // too small to tell
  CgrHost host(GetParam(), kR32);
  BareMesh mesh;
  for (const auto& [given, stored, size] : cases) {
    const int first = mesh.AddVertex(0, 0, 0);
    mesh.AddVertex(size, 0, 0);
    mesh.AddVertex(0, size, 0);
    std::ranges::copy(given, mesh.AddFace({{first, first + 1, first + 2}}).FaceNormal);
  }
  mesh.AddRoundFace();
  // One normal for each vertex is given, so the round face keeps (0, 0, 1), although its triangles
  // would yield normals without a z part.
  for (std::size_t i = 0; i < mesh.mesh.vertices.size() / 3; ++i)
    mesh.mesh.normals.insert(mesh.mesh.normals.end(), {0, 0, 1});
  host.AddBody(mesh.mesh.Body());
  host.Read();
  const CKvBodyTess& body = *host.bodies.at(0);
  for (std::size_t i = 0; i < std::size(cases); ++i) {
    EXPECT_THAT(FloatsAt(body.GetFace(static_cast<int>(i))->GetNormal()),
                Pointwise(FloatNear(1e-3F), cases[i].stored))
        << i;
  }
  EXPECT_FALSE(body.GetFace(std::size(cases))->IsPlanar());
  EXPECT_THAT(FloatsAt(body.GetNormal(body.GetVertexCount() - 1)), ElementsAre(0, 0, 1));
}

TEST_P(CgrMeshes, MoreNormalsThanVerticesAreMadeAnew) {
  CgrHost host(GetParam(), kR32);
  BareMesh mesh;
  mesh.AddRoundFace();
  // One normal too many, so the given ones are dropped and others computed. The first vertex is
  // (2, 0, 1), which makes (1, 0, 0).
  mesh.mesh.normals.assign(mesh.mesh.vertices.size() + 3, 1);
  host.AddBody(mesh.mesh.Body());
  host.Read();
  const CKvBodyTess& body = *host.bodies.at(0);
  ASSERT_EQ(body.GetNormalCount(), body.GetVertexCount());
  EXPECT_THAT(FloatsAt(body.GetNormal(0)), Pointwise(FloatNear(0.1F), {1.0F, 0.0F, 0.0F}));
}

TEST(CgrMesh, ASphereThatCannotHoldItIsReplaced) {
  constexpr float kDiagonal = 1.4142135F, kNan = std::numeric_limits<float>::quiet_NaN(),
                  kFar = std::numeric_limits<float>::infinity();
  // The square reaches 1 along x and y and sqrt(2) at its corners. A radius of 0.995 is close
  // enough to 1 to stay, 0.9 is not. Around (8, 0, 0) the far side is 9 away along x, so 9 stays;
  // around (2, 0, 0) it is 3 away, so 1 is replaced. A NaN in radius or center and an infinite
  // radius are replaced too.
  const std::pair<KvWBoundingSphere, float> cases[] = {
      {{}, kDiagonal},         {{0, {}}, kDiagonal},           {{0.9F, {}}, kDiagonal},
      {{0.995F, {}}, 0.995F},  {{9, {8, 0, 0}}, 9.0F},         {{1, {2, 0, 0}}, kDiagonal},
      {{kNan, {}}, kDiagonal}, {{9, {0, kNan, 0}}, kDiagonal}, {{kFar, {}}, kDiagonal}};
  for (const Setting setting : {Setting::kCollections, Setting::kEntities}) {
    CgrHost host(setting, kR32);
    for (const auto& [given, stored] : cases) {
      HostMesh square;
      square.vertices = {-1, -1, 0, 1, -1, 0, -1, 1, 0, 1, 1, 0};
      square.AddFace({0, 1, 2, 2, 1, 3}).FaceBoundingSphereData = given;
      square.body.BodyBoundingSphereData = given;
      host.AddBody(square.Body());
    }
    HostMesh withEdge;
    withEdge.vertices = {-1, -1, 0, 1, -1, 0, 1, 1, 0};
    withEdge.AddFace({0, 1, 2});
    // The edge widens the box to 1, 3 and 4 on either side of the origin, so the radius must be
    // sqrt(1 + 9 + 16) = sqrt(26).
    withEdge.AddEdge({0, -3, 4, 0, 3, -4});
    host.AddBody(withEdge.Body());
    host.Read();
    for (std::size_t i = 0; i < std::size(cases); ++i) {
      EXPECT_EQ(host.bodies.at(i)->GetFace(0)->GetBoundingValue(), cases[i].second) << i;
      EXPECT_EQ(host.bodies[i]->GetBoundingSphere()->GetFirstValue(), cases[i].second) << i;
    }
    EXPECT_FLOAT_EQ(host.bodies.back()->GetBoundingSphere()->GetFirstValue(), std::sqrt(26.0F));
  }
  // given is a copy here because the wire takes a pointer that is not const.
  for (auto [given, stored] : cases) {
    CgrHost host(Setting::kCollections, kR32);
    HostMesh diagonal;
    diagonal.AddEdge({-1, -1, 0, 1, 1, 0});
    KvWVector ends[] = {{-1, 1, 0}, {1, -1, 0}};
    KvWWireTess lines{.BodyBoundingSphereData = &given, .nEdges = 1, .EdgeData = diagonal.edges.data()};
    KvWWireTess points{.BodyBoundingSphereData = &given, .nPoints = 2, .Points = ends};
    // This one has a sphere but no lines or points; it is accepted, and ReadAsItIs leaves it out
    // of bodies.
    KvWWireTess nothing{.BodyBoundingSphereData = &given};
    for (KvWWireTess* wire : {&lines, &points, &nothing}) EXPECT_GT(host.root->AddRep(wire), 0);
    EXPECT_EQ(host.ReadAsItIs().GetBoundingSphere()->GetFirstValue(), stored) << given.radius;
    for (const CKvBodyTess* body : host.bodies)
      EXPECT_EQ(body->GetBoundingSphere()->GetFirstValue(), stored) << given.radius;

    // A sheet that has edges alone is another one.
    CgrHost sheet(Setting::kEntities, kR32);
    diagonal.AddEdge({-1, 1, 0, 1, -1, 0});
    diagonal.body.BodyBoundingSphereData = given;
    sheet.AddBody(diagonal.Body());
    EXPECT_EQ(sheet.ReadAsItIs().GetBoundingSphere()->GetFirstValue(), stored) << given.radius;
  }
}

TEST(CgrMesh, TheBytesOfAPixelTellTheFormatOfATexture) {
  constexpr int kMost = std::numeric_limits<int>::max();
  struct Case {
    int xSize, ySize, byteCount, given, stored;
  };
  // 3 by 2 is 6 pixels: 12 bytes are 2 each and give format 1, 18 give 2, 24 give 3. 30 bytes (5
  // each) and 19 (no whole number each) tell nothing. A format from the host stays, as 2 does with
  // 24 bytes. The last three are sizes whose product is zero, too large for an int, or positive
  // from two negative factors.
  const Case cases[] = {{3, 2, 6, 0, 0},         {3, 2, 12, 0, 1},  {3, 2, 18, 0, 2}, {3, 2, 24, 0, 3},
                        {3, 2, 30, 0, 0},        {3, 2, 19, 0, 0},  {3, 2, 24, 2, 2}, {0, 2, 18, 0, 0},
                        {kMost, kMost, 6, 0, 0}, {-3, -2, 18, 0, 0}};
  CgrHost host(Setting::kCollections, kR32);
  for (const auto& [xSize, ySize, byteCount, given, stored] : cases) {
    HostMesh mesh(3);
    mesh.AddFace({0, 1, 2});
    mesh.body.IsMaterial = mesh.body.material.IsTexture = true;
    KvWCGRTexture& texture = mesh.body.material.TextureData;
    texture.leadingValue = given;
    texture.xSize = xSize;
    texture.ySize = ySize;
    texture.PixelLength = byteCount;
    texture.pixels = new unsigned char[static_cast<std::size_t>(byteCount)]{};
    host.AddBody(mesh.Body());
  }
  host.Read();
  for (std::size_t i = 0; i < std::size(cases); ++i) {
    const CKvTexturePixelImage* image = nullptr;
    host.bodies.at(i)->GetMaterial()->GetTexture(image);
    EXPECT_EQ(image->GetFormat(), cases[i].stored) << i;
  }
}

TEST(CgrMesh, WithoutVerticesOrWithWildNormals) {
  InEachRelease(Setting::kCollections, [](CgrHost& host, Release) {
    HostMesh bare, wild(3);
    bare.AddFace({});
    host.AddBody(bare.Body());
    bare.AddEdge({1, 2, 3});
    host.AddBody(bare.Body());
    // They are to come back with length 1. The square of 1e30 is beyond the range of a float, and
    // the NaN counts as zero beside the other components.
    wild.normals = {0, 7, 0, 0, -1e30F, 0, 0, std::numeric_limits<float>::quiet_NaN(), -1};
    wild.AddFace({0, 1, 2});
    host.AddBody(wild.Body());
    host.Read();
    ASSERT_EQ(host.bodies.size(), 3U);
    EXPECT_THAT(PointsOf(*host.bodies[1]->GetEdge(0)), ElementsAre(1, 2, 3));
    EXPECT_THAT(FloatsAt(host.bodies[2]->GetNormal(0), 9),
                Pointwise(FloatNear(0.02F), Floats{0, 1, 0, 0, -1, 0, 0, 0, -1}));
  });
}

// As scanners give them where they see nothing. No two are one point.
TEST(CgrMesh, VerticesWithoutAPlaceTakeNoTime) {
  constexpr int kCount = 250000;
  constexpr float kNan = std::numeric_limits<float>::quiet_NaN();
  HostMesh mesh;
  // NaN is not equal even to itself, so a search for equal points finds none among these 750000
  // vertices. There is no time limit here: effort that grows with the square of the count would
  // show as a test that hardly ends.
  mesh.vertices.assign(9 * kCount, kNan);
  for (int i = 0; i < 3 * kCount; i += 3) {
    mesh.AddFace({i, i + 1, i + 2});
    mesh.AddIndexedEdge({i, i + 1});
  }
  CgrHost host(Setting::kCollections, kR32);
  EXPECT_EQ(host.AddBody(mesh.Body()), 0);
  host.ReadAsItIs();
  EXPECT_EQ(host.bodies.at(0)->GetEdgeCount(), kCount);
}

TEST_P(CgrMeshes, UnsoundArraysAreRefusedAndChangeNothing) {
  using Body = KvWBodyTess;
  constexpr int kMost = std::numeric_limits<int>::max();
  // Their order counts: the log is started before the fourth, so a new fault whose counts exceed
  // its arrays belongs in front, and the 3 below has to grow with it.
  const std::function<void(Body&)> faults[] = {
      [](Body& body) { body.nVertices = 3 * (1 << 24) + 3; },
      [](Body& body) { body.FaceDetails->nTriangles = kMost; },
      [](Body& body) { body.FaceDetails->nStripIndices[0] = body.FaceDetails->nStripIndices[1] = kMost; },
      [](Body& body) { body.Vertices = nullptr; },
      [](Body& body) { body.nVertices = -3; },
      [](Body& body) { body.Normals = nullptr; },
      [](Body& body) { body.nNormals = -1; },
      [](Body& body) { body.FaceDetails = nullptr; },
      [](Body& body) { body.EdgeData = nullptr; },
      [](Body& body) { body.nEdges = -1; },
      [](Body& body) { body.Dimension = 1; },
      [](Body& body) {
        body.IsMaterial = body.material.IsTexture = true, body.material.TextureData.PixelLength = 1;
      },
      [](Body& body) { body.FaceDetails->TriangleIndices = nullptr; },
      [](Body& body) { body.FaceDetails->nTriangles = -1; },
      [](Body& body) { body.FaceDetails->TriangleIndices[2] = 4; },
      [](Body& body) { body.FaceDetails->nStripIndices = nullptr; },
      [](Body& body) { body.FaceDetails->nStripIndices[0] = -1; },
      [](Body& body) { body.FaceDetails->StripIndices[5] = -1; },
      [](Body& body) { body.FaceDetails->FanIndices = nullptr; },
      [](Body& body) { body.EdgeData[0].Coord = nullptr; },
      [](Body& body) { body.EdgeData[0].nPoints = -1; },
      [](Body& body) { body.EdgeData[1].PointIndices[1] = 4; },
      [](Body& body) { body.EdgeData[1].PointIndices = nullptr; },
  };
  CgrHost host(GetParam(), kR32);
  for (const auto& fault : faults) {
    // The journal lists what a host says it has; the first cases have less.
    if (&fault == faults + 3) host.Module().CreateV5LogFile(host.folder.File("a.xml").c_str());
    // A new mesh for each fault. Body() is called before the fault is applied, and mesh.body is
    // then passed on as it stands, without another call.
    HostMesh mesh(4);
    mesh.AddFace({0, 1, 2}, {{0, 1, 2}, {1, 2, 3}}, {{0, 1, 2}});
    mesh.AddEdge({1, 2, 3});
    mesh.AddIndexedEdge({0, 1});
    fault(*mesh.Body());
    EXPECT_EQ(host.AddBody(&mesh.body), -5006) << &fault - faults;
  }
  EXPECT_EQ(host.AddBody(nullptr), -5006);
  // Vertices without faces or edges are refused as well, with a different code in collections.
  EXPECT_EQ(host.AddBody(HostMesh(3).Body()), GetParam() == Setting::kCollections ? -7001 : -5006);
  // Read adds a good body and finds it, so the document is still usable after the refusals;
  // nothing else may be left.
  host.Read();
  EXPECT_TRUE(host.bodies.empty());
}

// ---- Real documents ----

struct Measures {
  // Sums that must not change when a mesh is written again. The volume is signed and needs no
  // closed surface to serve for comparison.
  std::size_t triangles = 0;
  double area = 0, volume = 0;

  void Add(const CKvBodyTess& body) {
    for (int index = 0; const CKvFaceTess* face = body.GetFace(index); ++index) {
      ForEachTriangle(*face, [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        const float *p = VertexOf(body, *face, a), *q = VertexOf(body, *face, b),
                    *r = VertexOf(body, *face, c);
        double square = 0;
        // i, j, k step through (0, 1, 2), (1, 2, 0), (2, 0, 1), one component of the cross product
        // of two sides at a time. Half its length is the area, and its dot product with p, divided
        // by 6, the share of the volume.
        for (int i = 0, j = 1, k = 2; i < 3; j = k, k = i++) {
          const double cross = double{q[j] - p[j]} * (r[k] - p[k]) - double{q[k] - p[k]} * (r[j] - p[j]);
          square += cross * cross;
          volume += p[i] * cross / 6;
        }
        area += std::sqrt(square) / 2;
        ++triangles;
      });
    }
  }
};

std::vector<HostMesh::Numbers> RunsOf(const CKvFaceTess& face, bool fans) {
  std::vector<HostMesh::Numbers> runs(
      static_cast<std::size_t>(fans ? face.GetFanCount() : face.GetStripCount()));
  // The indices of the runs lie in one list, so next goes on from run to run: with sizes 3 and 4
  // the second run reads 3 to 6. run moves on once in each round, in whichever branch is taken.
  for (int run = 0, next = 0; HostMesh::Numbers & indices : runs) {
    for (auto left = fans ? face.GetFanSize(run++) : face.GetStripSize(run++); left > 0; --left, ++next)
      indices.push_back(static_cast<int>(fans ? face.GetFanIndex(next) : face.GetStripIndex(next)));
  }
  return runs;
}

// Copies vertices, normals, faces and edges; colours, ids and material are left behind. Edges
// become lists of points even if they were indexed.
HostMesh MeshOf(const CKvBodyTess& body) {
  HostMesh mesh;
  mesh.vertices = FloatsAt(body.GetVertex(0), 3U * static_cast<std::size_t>(body.GetVertexCount()));
  mesh.normals = FloatsAt(body.GetNormal(0), 3U * static_cast<std::size_t>(body.GetNormalCount()));
  for (int i = 0; const CKvFaceTess* face = body.GetFace(i); ++i) {
    HostMesh::Numbers triangles;
    for (int j = 0; j < 3 * face->GetTriangleCount(); ++j)
      triangles.push_back(static_cast<int>(face->GetTriangleIndex(j)));
    mesh.AddFace(triangles, RunsOf(*face, false), RunsOf(*face, true)).IsPlanar = face->IsPlanar();
  }
  for (int i = 0; const CKvEdgeTess* edge = body.GetEdge(i); ++i) mesh.AddEdge(PointsOf(*edge));
  return mesh;
}

TEST(CgrMesh, ThoseOfRealDocumentsAreWrittenAgain) {
  NORVLUMO_NEED_SAMPLES();
  std::size_t documents = 0, triangles = 0;
  for (const char* extension : {".CATPart", ".cgr"}) {
    for (const std::string& path : Samples(extension)) {
      WholeDocument real(path);
      if (real.GetCgr() == nullptr) continue;
      SCOPED_TRACE(path);
      // 3 settings and 11 releases have no common factor, so 33 documents in a row meet each pair
      // once. documents grows after the choice, and files without a tessellation do not count.
      CgrHost host(kSettings[documents % std::size(kSettings)],
                   kCgrReleases[documents % std::size(kCgrReleases)]);
      ++documents;
      Measures before, after;
      for (int i = 0; const CKvBodyTess* body = real.GetCgr()->GetBody(i); ++i) {
        // MeshOf takes just the vertices of the body, so faces with vertices of their own cannot
        // be copied by it.
        if (body->GetFaceCount() == 0 || (body->GetFaceCount() > 1 && body->GetFace(1)->HasLocalVertices()))
          continue;
        before.Add(*body);
        EXPECT_EQ(host.AddBody(MeshOf(*body).Body()), 0);
      }
      host.Read();
      for (const CKvBodyTess* body : host.bodies) after.Add(*body);
      // The doubles are compared without tolerance: the same triangles in the same order give the
      // same rounding.
      EXPECT_EQ(std::tie(after.triangles, after.area, after.volume),
                std::tie(before.triangles, before.area, before.volume));
      triangles += after.triangles;
    }
  }
  std::printf("%zu documents, %zu triangles\n", documents, triangles);
  // With no triangle at all the comparisons above would have shown nothing.
  EXPECT_GT(triangles, 0U);
}

}  // namespace
}  // namespace norvlumo::testing
