// Ready-made tessellations of bodies and wires. Their arrays stay the host's, who keeps them until the call
// that takes the value has returned; a value only owns the texture of its material. Indices count
// vertices, from 0.
#pragma once

#include "norvlumo/api/values/geometry.h"

namespace norvlumo {
struct CgrTextureFields {
  int leadingValue = 0;
  int xSize = 0;  // pixels
  int ySize = 0;
  int PixelLength = 0;  // bytes of pixels
  unsigned char* pixels = nullptr;
  float xPixelSize = 0.0F;
  float yPixelSize = 0.0F;
  char* PathName = nullptr;

  void ForEachOwned(auto own) {
    own(pixels, PixelLength);
    own(PathName);
  }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWCGRTexture : norvlumo::OwningValue<norvlumo::CgrTextureFields> {};

struct NORVLUMO_API KvWCGRMaterial {
  float AmbientColor[3] = {1.0F, 1.0F, 1.0F};
  float DiffuseColor[3] = {1.0F, 1.0F, 1.0F};
  float SpecularColor[3] = {1.0F, 1.0F, 1.0F};
  float BlendColor[3] = {1.0F, 1.0F, 1.0F};
  // Coefficients of the planes that texture coordinates come from.
  float PlanarS[4] = {1.0F, 0.0F, 0.0F, 0.0F};
  float PlanarT[4] = {1.0F, 0.0F, 0.0F, 0.0F};
  float PlanarR[4] = {1.0F, 0.0F, 0.0F, 0.0F};
  float PlanarQ[4] = {1.0F, 0.0F, 0.0F, 0.0F};
  float SpecularExpt = 0.0F;
  float AmbientCoef = 0.0F;
  float DiffuseCoef = 0.0F;
  float SpecularCoef = 0.0F;
  float TransparencyCoef = 0.0F;
  float ReflectivityCoef = 0.0F;
  int furtherValues[5] = {};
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
  int edgeIdentifier = -1;  // the host's; below 1: none
};

// One face, as triangles, strips and fans. Without a colour V5 draws it light grey, in a part like its body.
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
  int* nStripIndices = nullptr;  // the length of each strip
  int* StripIndices = nullptr;   // strip after strip
  int nFans = 0;
  int* nFanIndices = nullptr;
  int* FanIndices = nullptr;
  int FaceID = -1;  // in a part the number that CKvWFace gave, and none in a cloud; else the host's, from 1
};

// Vertices and faces are enough: boxes are computed, and spheres and normals where none are given. In a part
// missing edges are found where the faces of the sheet or solid meet, if the mesh has as many faces. Each
// vertex has the normal of its number, so curved faces that meet in a sharp edge have vertices of their own.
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
  bool IsMaterial = false;
  KvWCGRMaterial material;
};

struct NORVLUMO_API KvWWireTess {
  KvWBoundingSphere* BodyBoundingSphereData = nullptr;
  int nEdges = 0;
  KvWEdgeTess* EdgeData = nullptr;
  int nPoints = 0;
  KvWVector* Points = nullptr;
  unsigned char Color[3] = {0, 255, 255};
  unsigned char Transparency = 255;  // stored as the opacity: unlike that of a face, 255 is opaque
};
