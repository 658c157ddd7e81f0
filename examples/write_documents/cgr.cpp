// CGR files: one that is a tree of representations, and one of entities.
#include "host.h"

namespace {

// Writes one pyramid into two kinds of CGR file. WriteTreeCgr opens a cgr object, nests two
// collections under a root, and closes the object itself; WriteEntityCgr announces a document in
// the session and leaves a lambda with the contents to WriteWorkDocument. Both take their
// triangles from Pyramid, whose pointers lead into its own arrays, so it has to stay in place
// while it is in use.
constexpr int kFirstReleaseWithViewPlanes = 14;

// A base and a mantle, with the edge between them. The library reads the arrays during a call only.
struct Pyramid {
  float vertices[15] = {0, 0, 0, 10, 0, 0, 10, 10, 0, 0, 10, 0, 5, 5, 10};
  // The order of the corners makes both triangles face down, as FaceNormal says.
  int base[6] = {0, 2, 1, 0, 3, 2};
  int mantleSize = 6;
  // Around the tip, corner 4, the rim runs 0, 1, 2, 3 and back to 0: six indices for four
  // triangles.
  int mantle[6] = {4, 0, 1, 2, 3, 0};
  float rim[15] = {0, 0, 0, 10, 0, 0, 10, 10, 0, 0, 10, 0, 0, 0, 0};
  KvWFaceTess faces[2] = {{.FaceBoundingSphereData = {8, {5, 5, 0}},
                           .FaceNormal = {0, 0, -1},
                           .nTriangles = 2,
                           .TriangleIndices = base},
                          {.Color = {230, 180, 60},
                           .FaceBoundingSphereData = {9, {5, 5, 5}},
                           .IsPlanar = false,
                           .nFans = 1,
                           .nFanIndices = &mantleSize,
                           .FanIndices = mantle}};
  KvWEdgeTess edge{.nPoints = 5, .Coord = rim};
  // Here 15 is the number of floats, three for each of five corners; the 5 of the edge is a number
  // of points.
  KvWBodyTess body{.nVertices = 15,
                   .Vertices = vertices,
                   .nFaces = 2,
                   .nEdges = 1,
                   .FaceDetails = faces,
                   .EdgeData = &edge,
                   .BodyBoundingSphereData = {9, {5, 5, 5}},
                   .material = {}};
};

void Annotate(KvWRepCollection& collection) {
  KvWCGRViewPlane plane;
  plane.frame.topRight[0] = plane.frame.topRight[1] = 40;
  auto* text = new KvWCGR2DGeometricText;
  text->text = norvlumo::CopyText("Sandstone");
  KvWCGRAnnotation note;
  note.annotationType = 1;
  note.viewPlaneId = Check(collection.CreateCGRViewPlane(&plane), "making the view plane");
  note.primitiveCount = 1;
  note.primitives = new KvWCGRGraphicPrimitive* [1] { text };
  Check(collection.SetAnnotation(0, &note), "annotating");
}

}  // namespace

void WriteTreeCgr(const std::string& path, int release) {
  KvWCgrOpt options;
  options.filePath = norvlumo::CopyText(path.c_str());
  options.release = V5R(release);
  options.representationMode = true;
  CKvWCATCgr* cgr = nullptr;
  Check(Module().CreateV5Cgr(&options, cgr), "creating " + path);

  Pyramid pyramid;
  KvWRepCollection root(cgr), inFront(cgr), beside(cgr);
  // The last four numbers hold the shift, 20 along x, which leaves a gap of 10 between the
  // pyramids.
  KvWTransform shifted{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 20, 0, 0, 1}};
  // inFront takes the body and returns its id, and beside makes an instance from that id. Matrix
  // and colour are set on beside, so the pyramid in inFront keeps its place and its own colours.
  Check(beside.AddRepInstance(Check(inFront.AddRep(&pyramid.body), "adding the body")), "showing it again");
  Check(beside.SetTransformationMatrix(&shifted), "placing it");
  Check(beside.SetColor({200, 40, 40}), "colouring it");
  for (KvWRepCollection* pyramids : {&inFront, &beside}) Check(root.AddRep(pyramids), "adding a collection");
  Check(root.SetAsRootRep(), "choosing the root");
  // Index 14 is release 24; earlier files get the tree without the note.
  if (release >= kFirstReleaseWithViewPlanes) Annotate(root);
  Check(Module().CloseV5CATCgr(cgr), "closing " + path);
  Report(path, "a pyramid and a red instance of it");
}

void WriteEntityCgr(const std::string& path, int release) {
  Check(Module().InitializeCATCGR(V5R(release), false), "announcing " + path);
  WriteWorkDocument(path, "a pyramid with a mast", [] {
    // The arrays are locals of the lambda and outlive both calls that read them.
    Pyramid pyramid;
    float mast[] = {5, 5, 10, 5, 5, 15};
    KvWEdgeTess line{.nPoints = 2, .Coord = mast};
    Check(CKvWSolidBody().SetVisualData(&pyramid.body), "adding the solid");
    Check(CKvWCurve().SetVisualData(&line), "adding the curve");
  });
}
