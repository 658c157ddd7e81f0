/*
 * Builds trees of collections, meshes and wires with the writing interface and checks what the
 * reader finds in the file. The usual path is to add to host.root, call host.Read() and then look
 * at host.bodies, which lists bodies in the order the tree shows them. Two tests write a second
 * file, b.cgr, through the host's module and read it with WholeDocument. Representations are
 * linked by ids: AddRep returns one and AddRepInstance takes one. Refused calls are told by
 * negative results, and the later reading shows that they changed nothing.
 */
#include <deque>

#include "tests/cgr/cgr_fixture.h"

namespace norvlumo::testing {
namespace {

// Told from others by its vertices.
HostMesh MeshWith(int vertices) {
  // The face names vertices 0 to 2, so at least three are needed.
  HostMesh mesh(vertices);
  mesh.AddFace({0, 1, 2});
  return mesh;
}

// Keeps the order of host.bodies, so with meshes of different sizes the list tells which mesh is
// shown where and how often.
std::vector<int> VertexCountsOf(const CgrHost& host) {
  std::vector<int> counts;
  for (const CKvBodyTess* body : host.bodies) counts.push_back(body->GetVertexCount());
  return counts;
}

TEST(Representations, CollectionsHandDownTheirLooks) {
  InEachRelease(Setting::kCollections, [](CgrHost& host, Release) {
    KvWRepCollection plain, placed;
    // The axes lie in elements 0-2, 4-6 and 8-10 and the origin in 12-14. The reader gives the
    // transpose, with the origin at 3, 7 and 11, hence the reordered numbers expected below.
    KvWTransform matrix{{0, 1, 0, 0, -1, 0, 0, 0, 0, 0, 1, 0, 10, 20, 30, 1}};
    KvWBoundingSphere sphere{5, {1, 2, 3}};
    KvWCGRMaterial material = TexturedMaterial();
    // Braced elements are evaluated from left to right, so the calls run as written. The
    // collections still get 3 and 2, since ids follow their declaration, plain before placed; the
    // two bodies come next with 4 and 5.
    EXPECT_THAT((std::array{host.root->AddRep(&placed), host.root->AddRep(&plain),
                            placed.AddRep(MeshWith(4).Body()), plain.AddRep(MeshWith(5).Body())}),
                ElementsAre(3, 2, 4, 5));
    // The refused calls come after accepted ones on purpose: the colour with 256 must leave {1, 2,
    // 3} in place, and the transparency of -1 must leave the 100 of the root.
    EXPECT_THAT((std::array{placed.SetTransformationMatrix(&matrix), placed.SetBoundingSphere(&sphere),
                            placed.SetMaterial(&material), placed.SetColor({1, 2, 3}),
                            placed.SetColor({256, 0, 0}), host.root->SetTransparency(100),
                            host.root->SetTransparency(-1), plain.SetMaterial(nullptr),
                            plain.SetBoundingSphere(nullptr), plain.SetTransformationMatrix(nullptr)}),
                ElementsAre(0, 0, 0, 0, -1, 0, -1, -1, -1, -1));

    KvWTransform flat = matrix;
    // The least positive float is about 1.4e-45, so 1e-50 becomes 0 there and the third axis has
    // no length left. The refusal keeps the earlier matrix, which is the one read below.
    flat.elements[10] = 1e-50;  // 0 where it is stored
    EXPECT_EQ(placed.SetTransformationMatrix(&flat), -1);
    placed.SetTransparency(245);  // that of the root goes before it

    const CKvCgr& cgr = host.Read();
    ASSERT_THAT(VertexCountsOf(host), ElementsAre(4, 5));
    CgrPlacement read;
    host.bodies[0]->GetMatrix(read);
    EXPECT_THAT(read, ElementsAre(0, -1, 0, 10, 1, 0, 0, 20, 0, 0, 1, 30, 0, 0, 0, 1));
    EXPECT_THAT(host.bodies[0]->GetColor(), ElementsAre(1, 2, 3));
    ExpectTexturedMaterial(host.bodies[0]->GetMaterial(), "oak_.png");
    EXPECT_FALSE(host.bodies[1]->HasColor());
    EXPECT_EQ(host.bodies[1]->GetMaterial(), nullptr);
    std::uint32_t transparency = 0;
    EXPECT_TRUE(host.bodies[1]->GetTransparency(transparency)) << "of a root without a sphere";
    EXPECT_EQ(transparency, 100U);
    const CKvBoundingSphere* around = nullptr;
    dynamic_cast<const CKvRep3D&>(ChildOf(*cgr.GetRootRep(), 3)).GetBoundingSphere(around);
    EXPECT_EQ(around->GetFirstValue(), 5);
    // The centre {1, 2, 3} goes through the matrix of the collection: x = -2 + 10 = 8, y = 1 + 20
    // = 21, z = 3 + 30 = 33. The radius stays 5, as the matrix only turns and moves.
    EXPECT_THAT(FloatsAt(around->GetCenter()), ElementsAre(8, 21, 33)) << "as the root sees it";
  });
}

TEST(Representations, MatricesOfOtherConventions) {
  CgrHost host(Setting::kCollections, kR32);
  // The corner of 0 is taken as 1 and the stray 1e-4 in the fourth column is dropped, as the last
  // row read shows. An origin in that column, like the 50 of the next matrix, is refused instead.
  KvWTransform withoutCorner{{1, 0, 0, 1e-4, 0, 1, 0, 0, 0, 0, 1, 0, 10, 20, 30, 0}};
  KvWTransform originAsColumn{{1, 0, 0, 50, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
  host.root->AddRep(MeshWith(4).Body());
  EXPECT_EQ(host.root->SetTransformationMatrix(&withoutCorner), 0);
  EXPECT_EQ(host.root->SetTransformationMatrix(&originAsColumn), -1);
  host.Read();
  CgrPlacement read;
  host.bodies[0]->GetMatrix(read);
  EXPECT_THAT(read, ElementsAre(1, 0, 0, 10, 0, 1, 0, 20, 0, 0, 1, 30, 0, 0, 0, 1));
}

TEST(Representations, WithoutARootAllShowThatNoOtherHolds) {
  InEachRelease(Setting::kCollections, [](CgrHost& host, Release) {
    KvWCgrOpt options;
    options.filePath = CopyText(host.folder.File("b.cgr").c_str());
    options.representationMode = true;
    CKvWCATCgr* cgr = nullptr;
    ASSERT_EQ(host.Module().CreateV5Cgr(&options, cgr), 0);
    KvWRepCollection first(cgr), second(cgr), shared(cgr), forAnnotations(cgr);
    KvWTransform matrix{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 10, 20, 30, 1}};
    second.SetTransformationMatrix(&matrix);
    shared.AddRep(MeshWith(4).Body());
    // The inner call puts shared under first and returns its id, with which second shows the same
    // collection again. No collection is made the root, so first and second both appear at the
    // top.
    second.AddRepInstance(first.AddRep(&shared));
    ASSERT_EQ(host.Module().CloseV5CATCgr(cgr), 1);

    const WholeDocument document(options.filePath);
    ASSERT_EQ(document.GetFailure(), "");
    std::vector<float> heights;
    for (int i = 0; const CKvBodyTess* body = document.GetCgr()->GetBody(i); ++i) {
      CgrPlacement place;
      body->GetMatrix(place);
      // Entry 11 is the z of the origin: 0 by way of first, 30 by way of second. Were shared also
      // shown by itself, there would be a third entry.
      if (body->GetVertexCount() == 4) heights.push_back(place[11]);
    }
    EXPECT_THAT(heights, ElementsAre(0, 30));
  });
}

TEST(Representations, WiresHavePointsAndPolylines) {
  InEachRelease(Setting::kCollections, [](CgrHost& host, Release) {
    HostMesh lines;
    // Only the red channel is set; the other two read back as 255.
    lines.AddEdge({0, 0, 0, 1, 1, 1, 2, 0, 0}).Color[0] = 9;
    lines.AddEdge({5, 5, 5});
    KvWVector points[] = {{1, 2, 3}, {4, 5, 6}};
    KvWWireTess both{
        .nEdges = 2, .EdgeData = lines.edges.data(), .nPoints = 2, .Points = points, .Color = {1, 2, 3}};
    // A wire with neither edges nor points is accepted, but a count of points without the points
    // is not.
    KvWWireTess onlyPoints{.nPoints = 1, .Points = points}, nothing, lacking{.nPoints = 1};
    for (KvWWireTess* wire : {&both, &nothing, &onlyPoints}) EXPECT_GT(host.root->AddRep(wire), 0);
    EXPECT_EQ(host.root->AddRep(&lacking), -5006);
    // The wire points into lines.edges, so this change reaches it without setting EdgeData again.
    // An edge without points makes the whole wire fail.
    lines.edges[1].nPoints = 0;
    EXPECT_EQ(host.root->AddRep(&both), -5006);

    host.Read();
    // Three wires were accepted, yet the bodies don't match them one to one: both gives a body of
    // points and then one of edges, nothing gives none, and onlyPoints gives the last.
    ASSERT_EQ(host.bodies.size(), 3U);
    EXPECT_THAT(FloatsAt(host.bodies[0]->GetPoint(1)->GetCoordinates()), ElementsAre(4, 5, 6));
    EXPECT_THAT(host.bodies[0]->GetPoint(1)->GetColor(), ElementsAre(1, 2, 3));
    ASSERT_EQ(host.bodies[1]->GetEdgeCount(), 2);
    EXPECT_THAT(PointsOf(*host.bodies[1]->GetEdge(0)), ElementsAre(0, 0, 0, 1, 1, 1, 2, 0, 0));
    EXPECT_THAT(host.bodies[1]->GetEdge(0)->GetColor(), ElementsAre(9, 255, 255));
    EXPECT_EQ(host.bodies[1]->GetEdge(1)->GetId(), 162U);
    EXPECT_EQ(host.bodies[2]->GetPointCount(), 1);
  });
}

TEST(Representations, WhatInstancesShowIsWrittenOnceWhereItIsMetFirst) {
  InEachRelease(Setting::kCollections, [](CgrHost& host, Release) {
    KvWRepCollection& root = *host.root;
    KvWRepCollection outside, early, twice;
    KvWCGRMaterial material;  // takes one of the ids
    root.SetMaterial(&material);
    const int ofOutside = outside.AddRep(MeshWith(4).Body());
    twice.AddRep(MeshWith(6).Body());
    root.AddRep(&early);
    const int late = root.AddRep(MeshWith(5).Body());
    const int shared = root.AddRep(&twice);
    root.AddRep(&twice);
    // An id may be used again in the same collection, and before the collection it names has been
    // reached in the tree. The body of outside is shown only in this way, as outside itself is
    // never added.
    for (const int id : {late, ofOutside, ofOutside, shared}) EXPECT_EQ(early.AddRepInstance(id), id);
    // None of these ids names a representation. late + 1 is just past the last one given out,
    // because twice had its id before late.
    for (const int id : {0, -1, 1000, late + 1}) EXPECT_EQ(root.AddRepInstance(id), -1) << id;

    const CKvRep& tree = *host.Read().GetRootRep();
    // early comes first and shows 5, 4, 4 and 6; the root's own children then add 5, 6 and 6. The
    // data is therefore written inside early, and the later children of the root become instances
    // that share it, down to the same vertex.
    ASSERT_THAT(VertexCountsOf(host), ElementsAre(5, 4, 4, 6, 5, 6, 6));
    EXPECT_EQ(host.bodies[0]->GetVertex(0), host.bodies[4]->GetVertex(0));
    for (const int child : {4, 5, 6}) EXPECT_EQ(ChildOf(tree, child).GetType(), CKvRep::kInstance);
  });
}

TEST(Representations, NoCycleAndNoDepthBeyondTheReaders) {
  for (const bool fromTheTop : {true, false}) {
    CgrHost host(Setting::kCollections, kR32);
    std::deque<KvWRepCollection> chain(255);
    for (std::size_t step = 1; step < chain.size(); ++step) {
      // Links the chain from its top or from its bottom, where step 1 joins 253 to 254. Depth and
      // cycles must be judged alike although the collections above or below are not yet known.
      const std::size_t i = fromTheTop ? step : chain.size() - step;
      ASSERT_GT(chain[i - 1].AddRep(&chain[i]), 0);
    }
    EXPECT_EQ(chain[9].AddRep(&chain[9]), -1);
    EXPECT_EQ(chain[253].AddRep(&chain[252]), -1);
    const int first = host.root->AddRep(&chain[0]);
    // An instance closes a cycle just as a child does, since first is the id of chain[0], which
    // holds chain[1].
    EXPECT_EQ(chain[1].AddRepInstance(first), -1);
    KvWRepCollection deeper;
    KvWWireTess wire;
    // With the root above it, the last of the 255 links is the 256th collection in depth. It takes
    // no further collection and no wire, but a mesh still fits.
    EXPECT_EQ(chain.back().AddRep(&deeper), -1);
    EXPECT_EQ(chain.back().AddRep(&wire), -1);
    EXPECT_GT(chain[253].AddRep(&deeper), 0) << "refusals have left no mark";
    EXPECT_GT(chain.back().AddRep(MeshWith(4).Body()), 0);
    host.Read();
    EXPECT_THAT(VertexCountsOf(host), ElementsAre(4));
  }
}

TEST(Representations, BelongToOneDocumentInRepresentationMode) {
  CgrHost host(Setting::kCollections, kR32);
  KvWCgrOpt options;
  options.filePath = CopyText(host.folder.File("b.cgr").c_str());
  options.journal = true;
  for (const bool representationMode : {true, false}) {
    options.representationMode = representationMode;
    CKvWCATCgr* cgr = nullptr;
    ASSERT_EQ(host.Module().CreateV5Cgr(&options, cgr), 0);
    KvWRepCollection* other = nullptr;
    ASSERT_EQ(cgr->CreateKvWRepCollection(other), 0);
    EXPECT_EQ(host.root->AddRep(other), -1);
    // Outside representation mode a collection can be created but not filled. In that mode other
    // has the id 1, so its first body gets 2.
    EXPECT_EQ(other->AddRep(MeshWith(4).Body()), representationMode ? 2 : -6014);
    EXPECT_EQ(other->SetTransparency(4), representationMode ? 0 : -6014);
    EXPECT_EQ(cgr->EnableVisualization(), 0);
    EXPECT_EQ(cgr->SetBoundingSphere({1, {}}), representationMode ? -5305 : 0);
    ASSERT_EQ(host.Module().CloseV5CATCgr(cgr), 1);

    EXPECT_THAT(ReadWholeFile(host.folder.File("b.xml")), HasSubstr("KvWBodyTess"));
    // The bool counts as 1 or 0: one body in representation mode, none otherwise.
    EXPECT_EQ(WholeDocument(options.filePath).GetCgr()->GetBodyCount(), representationMode);
    EXPECT_EQ(other->SetAsRootRep(), -6014);
    EXPECT_EQ(host.root->AddRep(other), -1);
    // The collection outlives its closed document, answers with errors from then on, and is the
    // caller's to delete.
    delete other;
  }
  EXPECT_EQ(CKvWSolidBody().SetVisualData(MeshWith(4).Body()), -5305);
}

}  // namespace
}  // namespace norvlumo::testing
