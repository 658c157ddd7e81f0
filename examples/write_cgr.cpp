// An example host: writes tessellations. For every release a CGR file that is a tree of representations and
// one of entities; and a part that holds a tessellation of itself.
#include <norvlumo/norvlumo.h>

#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>

namespace {

// Writes two CGR files for each release index from 0 to 22, and then one part, into the folder
// named on the command line. WriteTree works on a cgr object of its own and builds nested
// collections around one body, while WriteEntities and WritePart announce a document, create it
// and let entities go into the open one. Pyramid supplies the same triangles to both kinds of CGR
// file. A negative result becomes an exception in Check, which ends the run of files; main prints
// it and still ends the session.
constexpr int kFirstReleaseWithAnnotations = 4;

int Check(int result, const std::string& what) {
  if (result < 0) throw std::runtime_error(what + " gives " + std::to_string(result));
  return result;
}

CCatV5Module& Module() { return *CCatiaV5Session::GetSessionObject(); }

// A base and a mantle, with the edge between them. The library reads the arrays during a call only.
struct Pyramid {
  // Three floats make a corner: 0 to 3 are the square at z = 0, and 4 is the tip at (5, 5, 10).
  float vertices[15] = {0, 0, 0, 10, 0, 0, 10, 10, 0, 0, 10, 0, 5, 5, 10};
  // Both triangles run clockwise seen from above, so that they face down like the FaceNormal of
  // the base.
  int base[6] = {0, 2, 1, 0, 3, 2};
  int mantleSize = 6;
  // A fan around corner 4: six indices give the four triangles 4-0-1, 4-1-2, 4-2-3 and 4-3-0.
  // Corner 0 comes twice to close the mantle, and mantleSize has to follow the length of this
  // array.
  int mantle[6] = {4, 0, 1, 2, 3, 0};
  // The first corner is repeated as the fifth point, which closes the square.
  float rim[15] = {0, 0, 0, 10, 0, 0, 10, 10, 0, 0, 10, 0, 0, 0, 0};
  // The radii are rounded up: a base corner lies 7.07 from (5, 5, 0) and 8.66 from (5, 5, 5),
  // within 8 and 9.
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
  // nVertices counts floats, 15 for five corners, whereas nPoints of the edge counts points. The
  // pointers lead into this same object, so a copy of a Pyramid would still refer to the arrays of
  // its source.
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
  // The note refers to its view plane by id, so the plane has to be made first.
  note.viewPlaneId = Check(collection.CreateCGRViewPlane(&plane), "making the view plane");
  note.primitiveCount = 1;
  note.primitives = new KvWCGRGraphicPrimitive* [1] { text };
  Check(collection.SetAnnotation(0, &note), "annotating");
}

// Behind a document interface.
void WriteTree(const std::string& path, int release) {
  KvWCgrOpt options;
  options.filePath = norvlumo::CopyText(path.c_str());
  options.release = KvWV5Rx(release);
  options.representationMode = true;
  CKvWCATCgr* cgr = nullptr;
  Check(Module().CreateV5Cgr(&options, cgr), "creating " + path);

  Pyramid pyramid;
  // The collections need the cgr that CreateV5Cgr has just set; before that call the pointer is
  // null.
  KvWRepCollection root(cgr), beside(cgr);
  // Three axes come first and the shift last: 20 along x puts the second pyramid, 10 wide, at x
  // from 20 to 30.
  KvWTransform shifted{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 20, 0, 0, 1}};
  // The inner call runs first and gives the id of the body in root; beside then shows that body
  // again without a second set of triangles.
  Check(beside.AddRepInstance(Check(root.AddRep(&pyramid.body), "adding the body")), "showing it again");
  Check(beside.SetTransformationMatrix(&shifted), "placing it");
  Check(beside.SetColor({200, 40, 40}), "colouring it");
  Check(root.AddRep(&beside), "adding the collection");
  Check(root.SetAsRootRep(), "choosing the root");
  if (release >= kFirstReleaseWithAnnotations) Annotate(root);
  Check(Module().CloseV5CATCgr(cgr), "closing " + path);
  std::printf("%s: a pyramid and a red instance of it\n", path.c_str());
}

// In session mode.
void WriteEntities(const std::string& path, int release) {
  Check(Module().InitializeCATCGR(KvWV5Rx(release), false), "announcing " + path);
  const int id = Check(Module().CreateV5File(path.c_str(), false), "creating " + path);
  Pyramid pyramid;
  float mast[] = {5, 5, 10, 5, 5, 15};
  KvWEdgeTess line{.nPoints = 2, .Coord = mast};
  Check(CKvWSolidBody().SetVisualData(&pyramid.body), "adding the solid");
  Check(CKvWCurve().SetVisualData(&line), "adding the curve");
  Check(Module().CloseV5File(id), "closing " + path);
  std::printf("%s: a pyramid with a mast\n", path.c_str());
}

// Curves and surfaces of revolution need no tessellation from their host.
void WritePart(const std::string& path) {
  KvWBodyProp body;
  body.bodyType = 0;
  Check(Module().InitializeCATPart(&body, KvWV5Rx(22), true), "announcing " + path);
  const int id = Check(Module().CreateV5File(path.c_str(), false), "creating " + path);
  CKvWSphericalSurface dome;
  Check(dome.CreateEntity({}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}, 10, 0, 3, 0, 1.5, true, "Dome"),
        "making the dome");
  Check(dome.SetColor({60, 160, 120}), "colouring it");
  // The mast starts at (0, 0, 10), the pole of the sphere of radius 10 around the origin.
  Check(CKvWLine3D().CreateEntity({0, 0, 10}, {0, 0, 15}, "Mast"), "making the mast");
  Check(Module().CloseV5File(id), "closing " + path);
  std::printf("%s: a dome with a mast, and their tessellation\n", path.c_str());
}

}  // namespace

int main(int argumentCount, char** arguments) {
  if (argumentCount != 2) {
    std::fprintf(stderr, "usage: write_cgr FOLDER\n");
    return EXIT_FAILURE;
  }
  int status = EXIT_SUCCESS;
  CCatiaV5Session::InitializeV5Session();
  try {
    const std::string folder = arguments[1];
    for (int release = 0; release <= 22; ++release) {
      // Index 0 gives names with R10, and index 22 names with R32.
      const std::string name = folder + "/R" + std::to_string(10 + release) + "_";
      WriteTree(name + "Tree.cgr", release);
      WriteEntities(name + "Entities.cgr", release);
    }
    WritePart(folder + "/Tessellated.CATPart");
  } catch (const std::exception& failure) {
    std::fprintf(stderr, "write_cgr: %s\n", failure.what());
    status = EXIT_FAILURE;
  }
  // Reached after success and after a caught failure alike, so the session ends in both cases.
  CCatiaV5Session::TerminateV5Session();
  return status;
}
