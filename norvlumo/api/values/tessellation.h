// Ready-made tessellations of bodies and wires. Their arrays stay the host's, who keeps them until the call
// that takes the value has returned; a value only owns the texture of its material. Indices count vertices,
// from 0. In a KvWRepCollection the identifiers of edges and faces are kept below V5R14 only.
#pragma once

#include "norvlumo/api/values/geometry.h"

namespace norvlumo {
struct CgrTextureFields {
  // 0 grey, 1 grey and alpha, 2 red, green and blue, 3 these and alpha. Left at 0 it follows from the bytes
  // of a pixel.
  int leadingValue = 0;
  int xSize = 0;  // pixels
  int ySize = 0;
  int PixelLength = 0;              // bytes of pixels
  unsigned char* pixels = nullptr;  // row after row, the lowest first
  float xPixelSize = 0.0F;          // not the size on the part: V5's own have 0.278
  float yPixelSize = 0.0F;
  char* PathName = nullptr;

  void ForEachOwned(auto own) {
    own(pixels, PixelLength);
    own(PathName);
  }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWCGRTexture : norvlumo::OwningValue<norvlumo::CgrTextureFields> {};

// Colours are from 0 to 1. The first three are multiplied by their coefficients: they are black until those
// are set.
struct NORVLUMO_API KvWCGRMaterial {
  float AmbientColor[3] = {1.0F, 1.0F, 1.0F};
  float DiffuseColor[3] = {1.0F, 1.0F, 1.0F};
  float SpecularColor[3] = {1.0F, 1.0F, 1.0F};
  float BlendColor[3] = {1.0F, 1.0F, 1.0F};
  // These map no texture: V5 leaves them so. TextureCoord lays an image without alpha: u runs along its rows,
  // v from the first to the last, and both repeat after 1.
  float PlanarS[4] = {1.0F, 0.0F, 0.0F, 0.0F};
  float PlanarT[4] = {1.0F, 0.0F, 0.0F, 0.0F};
  float PlanarR[4] = {1.0F, 0.0F, 0.0F, 0.0F};
  float PlanarQ[4] = {1.0F, 0.0F, 0.0F, 0.0F};
  float SpecularExpt = 0.0F;  // from 0 to 1, the sharpest highlight
  float AmbientCoef = 0.0F;
  float DiffuseCoef = 0.0F;
  float SpecularCoef = 0.0F;
  float TransparencyCoef = 0.0F;
  float ReflectivityCoef = 0.0F;
  int furtherValues[5] = {};  // V5's own: 1, 1, 0, 1, 1; with an image that has alpha 0, 1, 3, 1, 1
  bool IsTexture = false;
  KvWCGRTexture TextureData;
};

// One edge or polyline: points by their coordinates, or by the numbers of the body's vertices.
struct NORVLUMO_API KvWEdgeTess {
  // Of curves and wires: edges of a body have none of their own. In a part white stands for none.
  unsigned char Color[3] = {255, 255, 255};
  int nPoints = 0;
  float* Coord = nullptr;  // x, y and z of each
  bool IsIndicesType = false;
  int* PointIndices = nullptr;
  int edgeIdentifier = -1;  // in a part the id of its edge curve, else the host's; below 1: none
};

// One face, as triangles, strips and fans, which run counter-clockwise seen from outside. Without a colour V5
// draws it light grey, in a part like its body.
struct NORVLUMO_API KvWFaceTess {
  unsigned char Color[3] = {210, 210, 255};  // counts as no colour; in a KvWRepCollection 255, 0, 255 does
  unsigned char Transparency = 0;            // 0 is opaque
  float BoxDimension[3] = {};                // half the extent
  float BoxCenter[3] = {};
  KvWBoundingSphere FaceBoundingSphereData;
  bool IsPlanar = true;                      // unless its triangles tell otherwise
  float FaceNormal[3] = {1.0F, 0.0F, 0.0F};  // of a planar face; made where it doesn't fit the triangles
  int nTriangles = 0;
  int* TriangleIndices = nullptr;  // three each
  int nStrips = 0;
  int* nStripIndices = nullptr;  // how many indices each strip has
  int* StripIndices = nullptr;   // strip after strip
  int nFans = 0;
  int* nFanIndices = nullptr;
  int* FanIndices = nullptr;
  // In a part the number that CKvWFace gave; without any, a mesh of all faces has them in the order of the
  // shell. None in a cloud, else the host's, from 1.
  int FaceID = -1;
};

// Vertices and faces are enough: boxes are computed, and spheres and normals where none are given that fit.
// In a part missing edges are found where the faces of the sheet or solid meet, if the mesh has as many
// faces. Each vertex has the normal of its number, so curved faces that meet in a sharp edge have vertices of
// their own.
struct NORVLUMO_API KvWBodyTess {
  int nVertices = 0;  // coordinates, three a vertex
  int nNormals = 0;   // components, three a normal
  float* Vertices = nullptr;
  float* Normals = nullptr;
  int nFaces = 0;
  int nEdges = 0;
  KvWFaceTess* FaceDetails = nullptr;
  KvWEdgeTess* EdgeData = nullptr;
  KvWBoundingSphere BodyBoundingSphereData;
  int Dimension = 0;  // texture coordinates a vertex: 1 to 3, else none
  float* TextureCoord = nullptr;
  bool IsMaterial = false;  // in a part SetMaterial hides this one, and shows no image
  KvWCGRMaterial material;
};

// Its colour and transparency are those of its points; lines have the colour of their KvWEdgeTess.
struct NORVLUMO_API KvWWireTess {
  KvWBoundingSphere* BodyBoundingSphereData = nullptr;  // computed where none is given that fits
  int nEdges = 0;
  KvWEdgeTess* EdgeData = nullptr;
  int nPoints = 0;
  KvWVector* Points = nullptr;
  unsigned char Color[3] = {0, 255, 255};
  unsigned char Transparency = 255;  // stored as the opacity: unlike that of a face, 255 is opaque
};
