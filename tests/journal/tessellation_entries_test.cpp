/*
 * Checks the journal text of tessellated bodies, edges, wires, spheres and materials. Each test
 * fills structures by hand, passes them with a result number and the document to a static function
 * of CLogFile, and compares what reached the journal with text spelled out here. The result number
 * comes back as the entry's EID. A null object gives an entry without details, or in the case of a
 * body no entry. The material test also reads a second file, where the texture's bytes go.
 */
#include "norvlumo/journal/log_file.h"
#include "tests/journal/journal_test.h"

namespace norvlumo::testing {
namespace {

constexpr char kNoSphere[] = "<Radius>-1.000000</Radius><X>0.000000</X><Y>0.000000</Y><Z>0.000000</Z>";

// The material of default values, up to its texture.
constexpr char kMaterial[] =
    "<AmbientCoef>0.000000</AmbientCoef><SpecularExpt>0.000000</SpecularExpt>"
    "<SpecularCoef>0.000000</SpecularCoef><DiffuseCoef>0.500000</DiffuseCoef>"
    "<TransparencyCoef>0.000000</TransparencyCoef><ReflectivityCoef>0.000000</ReflectivityCoef>"
    "<IsTexture>Yes</IsTexture><AmbientColor>1.000000,1.000000,1.000000</AmbientColor>"
    "<DiffuseColor>1.000000,1.000000,1.000000</DiffuseColor>"
    "<SpecularColor>1.000000,1.000000,1.000000</SpecularColor>"
    "<BlendColor>1.000000,1.000000,1.000000</BlendColor>"
    "<PlanarS>1.000000,0.000000,0.000000,0.000000</PlanarS>"
    "<PlanarT>1.000000,0.000000,0.000000,0.000000</PlanarT>"
    "<PlanarR>1.000000,0.000000,0.000000,0.000000</PlanarR>"
    "<PlanarQ>1.000000,0.000000,0.000000,0.000000</PlanarQ>";

// Every call allocates its own pixel array and path text, so a test may overwrite the pixels of
// its copy. PixelLength alone says how many bytes are output: 3 here, which gives 000AFF, although
// the sizes are 2 by 1.
KvWCGRMaterial TexturedMaterial() {
  KvWCGRMaterial material;
  material.DiffuseCoef = 0.5F;
  material.IsTexture = true;
  material.TextureData.xSize = 2;
  material.TextureData.ySize = 1;
  material.TextureData.PixelLength = 3;
  material.TextureData.pixels = new unsigned char[3]{0, 10, 255};
  material.TextureData.PathName = CopyText("wood.png");
  return material;
}

// Ends inside the TextureData element. A body's material goes on with the pixels in hex, a
// separate material goes straight to PathName, so each expected text closes the element itself.
constexpr char kTextureSizes[] =
    "<TextureData><X-Size>2</X-Size><Y-Size>1</Y-Size><X-PixelSize>0.000000</X-PixelSize>"
    "<Y-PixelSize>0.000000</Y-PixelSize><PixelLength>3</PixelLength>";

// The tests point the structures straight at these arrays. They are members of the fixture, so
// nothing may free them through a structure.
class TessellationEntries : public JournalTest {
protected:
  float vertices[9] = {0, 0, 0, 1, 0, 0, 0, 1.5F, 0};
  float normals[3] = {0, 0, 1};
  int indices[7] = {0, 1, 2, 3, 4, 5, 6};
  // Lengths of two strips: 3 + 4 uses up all seven indices. A single fan takes only the first
  // length and prints 0,1,2.
  int lengths[2] = {3, 4};
};

// The counts have different units. nVertices and nNormals count floats, so 9 means three points;
// nTriangles counts triangles of three indices each; nStrips counts entries of the length array,
// whose sum gives the number of indices.
TEST_F(TessellationEntries, TellBodies) {
  KvWFaceTess faces[2];
  faces[0].nTriangles = 1;
  faces[0].TriangleIndices = indices;
  faces[0].nStrips = 2;
  faces[0].nStripIndices = lengths;
  faces[0].StripIndices = indices;
  faces[1].IsPlanar = false;
  faces[1].Transparency = 200;
  faces[1].FaceID = 12;
  // Two strips are announced without their arrays. The count is still printed, but both index
  // elements are left out.
  faces[1].nStrips = 2;
  faces[1].nFans = 1;
  faces[1].nFanIndices = lengths;
  faces[1].FanIndices = indices;
  KvWEdgeTess edges[2];
  edges[0].nPoints = 1;
  edges[0].Coord = normals;
  edges[1].nPoints = 2;
  edges[1].IsIndicesType = true;
  edges[1].PointIndices = indices;
  KvWBodyTess body;
  body.nVertices = 9;
  body.Vertices = vertices;
  body.nNormals = 3;
  body.Normals = normals;
  body.nFaces = 2;
  body.FaceDetails = faces;
  body.nEdges = 2;
  body.EdgeData = edges;
  // Nine floats make three vertices, so with one dimension three values are printed from
  // TextureCoord.
  body.Dimension = 1;
  body.TextureCoord = normals;
  body.IsMaterial = true;
  body.material = TexturedMaterial();

  const std::string sphere = kNoSphere;
  EXPECT_EQ(CLogFile::BodyVisualData(&body, 0, document), 0);
  ExpectEntry(
      "KvWBodyTess", 0,
      "<BodyTessData><nVertices>9</nVertices><Vertices>0.000000,0.000000,0.000000,1.000000,0.000000,"
      "0.000000,0.000000,1.500000,0.000000</Vertices><nNormals>3</nNormals>"
      "<Normals>0.000000,0.000000,1.000000</Normals><nFaces>2</nFaces>"
      "<FaceDetails><IsPlanar>Yes</IsPlanar><BoxDimension>0.000000,0.000000,0.000000</BoxDimension>"
      "<BoxCenter>0.000000,0.000000,0.000000</BoxCenter><FaceBoundingSphereData>" +
          sphere +
          "</FaceBoundingSphereData><FaceNormal>1.000000,0.000000,0.000000</FaceNormal>"
          "<Transparency>0</Transparency><Color>210,210,255</Color><FaceID>-1</FaceID>"
          "<nTriangles>1</nTriangles><TriangleIndices>0,1,2</TriangleIndices>"
          "<nStrips>2</nStrips><nStripIndices>3,4</nStripIndices>"
          "<StripIndices>0,1,2,3,4,5,6</StripIndices><nFans>0</nFans></FaceDetails>"
          "<FaceDetails><IsPlanar>No</IsPlanar><BoxDimension>0.000000,0.000000,0.000000</BoxDimension>"
          "<BoxCenter>0.000000,0.000000,0.000000</BoxCenter><FaceBoundingSphereData>" +
          sphere +
          "</FaceBoundingSphereData><Transparency>200</Transparency><Color>210,210,255</Color>"
          "<FaceID>12</FaceID><nTriangles>0</nTriangles><nStrips>2</nStrips><nFans>1</nFans>"
          "<nFanIndices>3</nFanIndices><FanIndices>0,1,2</FanIndices></FaceDetails><nEdges>2</nEdges>"
          "<EdgeData><nPoints>1</nPoints><IsIndicesType>false</IsIndicesType>"
          "<Coord>0.000000,0.000000,1.000000</Coord></EdgeData>"
          "<EdgeData><nPoints>2</nPoints><IsIndicesType>true</IsIndicesType>"
          "<PointIndices>0,1</PointIndices></EdgeData><BodyBoundingSphereData>" +
          sphere +
          "</BodyBoundingSphereData><Dimension>1</Dimension>"
          "<TextureCoord>0.000000,0.000000,1.000000</TextureCoord><IsMaterial>Yes</IsMaterial>"
          "<BodyMaterialData>" +
          kMaterial + kTextureSizes +
          "<Pixels>000AFF</Pixels><PathName>wood.png</PathName></TextureData></BodyMaterialData>"
          "</BodyTessData>");

  // The function appends to the string it is given and also returns the text. EXPECT_EQ holds its
  // arguments by reference, so the comparison sees the string after the call has changed it.
  std::string text = "before";
  EXPECT_EQ(CLogFile::BodyMaterialData(&body, text), text);
  EXPECT_TRUE(text.starts_with("before<BodyMaterialData><AmbientCoef>"));
}

// A body needs a vertex array and a face count other than zero; otherwise the call returns -1. A
// null body returns 0 instead. The one look at NewText shows that none of the three calls wrote
// anything.
TEST_F(TessellationEntries, LeaveOutBodiesWithoutVerticesOrFaces) {
  KvWBodyTess body;
  EXPECT_EQ(CLogFile::BodyVisualData(nullptr, 0, document), 0);
  body.nVertices = 9;
  body.nFaces = 1;
  EXPECT_EQ(CLogFile::BodyVisualData(&body, 0, document), -1);
  body.Vertices = vertices;
  body.nFaces = 0;
  EXPECT_EQ(CLogFile::BodyVisualData(&body, 0, document), -1);
  EXPECT_EQ(NewText(), "");

  // This count passes the check for faces, so printing must look at the array before it starts to
  // loop. The entry is still written, and the call returns 0.
  body.nFaces = 2'000'000'000;  // without an array of faces
  body.nNormals = 3;
  body.Dimension = 4;
  EXPECT_EQ(CLogFile::BodyVisualData(&body, -7001, document), 0);
  EXPECT_TRUE(
      NewText().ends_with("<Dimension>4</Dimension><IsMaterial>No</IsMaterial></BodyTessData> \n"
                          "</Entity1>"));
}

TEST_F(TessellationEntries, TellEdgesAndWires) {
  KvWEdgeTess edge;
  edge.nPoints = 1;
  edge.Coord = normals;
  // The null in the middle is skipped, yet the heading repeats the count as passed: 3 announced,
  // two printed.
  const KvWEdgeTess* edges[] = {&edge, nullptr, &edge};
  const std::string text =
      "<EdgeTessData><nPoints>1</nPoints><Coord>0.000000,0.000000,1.000000</Coord><Color>255,255,255</Color>"
      "</EdgeTessData>";
  CLogFile::CGRVisualData(3, edges, 0, document);
  ExpectEntry("KvWEdgeTess", 0, "<Number of EdgeTess:>3</Number of EdgeTess:>" + text + text);
  // Without an array the count is printed all the same, and no edge follows.
  CLogFile::CGRVisualData(2, nullptr, -1, document);
  ExpectEntry("KvWEdgeTess", -1, "<Number of EdgeTess:>2</Number of EdgeTess:>");
  CLogFile::CGRVisualData(&edge, 0, document);
  ExpectEntry("KvWEdgeTess", 0, text);
  CLogFile::CGRVisualData(nullptr, -1, document);
  ExpectEntry("KvWEdgeTess", -1, "");

  KvWVector point{1, 2, 3};
  KvWBoundingSphere sphere;
  KvWWireTess wire;
  // EdgeData of a wire holds the number of edges and then the fields of the edge, including a
  // Color that the edges of a body do not print.
  wire.BodyBoundingSphereData = &sphere;
  wire.nEdges = 1;
  wire.EdgeData = &edge;
  wire.nPoints = 1;
  wire.Points = &point;
  CLogFile::WireRepDetails(&wire, 4, document);
  ExpectEntry("KvWWireTess", 4,
              std::string("<WireRepData><BodyBoundingSphereData>") + kNoSphere +
                  "</BodyBoundingSphereData><Color>0,255,255</Color><Transparency>255</Transparency>"
                  "<EdgeData><nEdges>1</nEdges><nPoints>1</nPoints><Coord>0.000000,0.000000,1.000000</Coord>"
                  "<Color>255,255,255</Color></EdgeData><PointData><nPoints>1</nPoints>"
                  "<Points>1.000000,2.000000,3.000000</Points></PointData></WireRepData>");
  CLogFile::WireRepDetails(nullptr, -1, document);
  ExpectEntry("KvWWireTess", -1, "");
}

TEST_F(TessellationEntries, TellRepresentations) {
  CLogFile::BoundingSphere(nullptr, -5004, document);
  ExpectEntry("KvWBoundingSphere", -5004, "");
  const KvWBoundingSphere sphere;
  CLogFile::BoundingSphere(&sphere, 0, document);
  ExpectEntry("KvWBoundingSphere", 0,
              std::string("<BoundingSphereData>") + kNoSphere + "</BoundingSphereData>");
  CLogFile::CGRVisualizationEnabled(true, 0, document);
  ExpectEntry("EnableVisualization", 0, "<IsVisualEnabled>Yes</IsVisualEnabled>");
  CLogFile::RepCollectionDetails(nullptr, -6014, document);
  ExpectEntry("KvWRepCollection", -6014, "");
  // The entry only says that a collection is there, so any address except null will do. The object
  // behind it is a sphere, and reading a collection's fields through this pointer would be
  // undefined behaviour.
  CLogFile::RepCollectionDetails(reinterpret_cast<const KvWRepCollection*>(&sphere), 4, document);
  ExpectEntry("KvWRepCollection", 4, "<BagRepDetails>Available</BagRepDetails>");
  CLogFile::AddedRepInstance(3, 5, document);
  ExpectEntry("AddRepInstance", 5, "<RepID>3</RepID>");
}

// The pixels stand beside the journal, and their entry before that of the material.
TEST_F(TessellationEntries, KeepThePixelsOfMaterialsInAFile) {
  KvWCGRMaterial material = TexturedMaterial();
  const std::string path = folder.File("log.CATCGRMatl");
  const std::string text = std::string("<CGRMaterialData>") + kMaterial + kTextureSizes;
  CLogFile::CGRMaterialData(&material, 6, document);
  // The bytes are in the file, so the material's text has no Pixels element. The file has its own
  // entry with EID -1, and the material's entry takes the next number.
  EXPECT_EQ(NewText(), "<Entity1 Type = \"WRITEPIXELS\">\n<EID>-1</EID>\n<FilePath>" + path +
                           "</FilePath> \n</Entity1><Entity2 Type = \"KvWCGRMaterial\">\n<EID>6</EID>\n" +
                           text +
                           "<PathName>wood.png</PathName></TextureData></CGRMaterialData> \n</Entity2>");
  // The explicit length is needed because the first byte is zero: built from the bare literal, the
  // string would be empty.
  EXPECT_EQ(ReadWholeFile(path), std::string("\0\x0A\xFF", 3));

  material.TextureData.pixels[0] = 'A';
  // One byte now replaces three. Appending to the file, or overwriting it without cutting it,
  // would leave other bytes beside the A.
  material.TextureData.PixelLength = 1;
  CLogFile::CGRMaterialData(&material, 6, document);
  EXPECT_EQ(ReadWholeFile(path), "A") << "only the last texture is kept";
  // Without a material there is no pixel entry. The two calls before it used entities 1 to 4, so
  // this is the fifth.
  CLogFile::CGRMaterialData(nullptr, -6014, document);
  EXPECT_TRUE(NewText().ends_with("<Entity5 Type = \"KvWCGRMaterial\">\n<EID>-6014</EID>\n \n</Entity5>"));
}

}  // namespace
}  // namespace norvlumo::testing
