// Point clouds and meshes of a part. A stand-alone one brings its own points. From V5R19 on there is a second
// way: a point set, then clouds, meshes, scans and grids that pick points from it, then a body that gathers
// those. In a part with visualisation a stand-alone cloud of points shows by itself, all others by
// SetVisualData alone.
//
// Each creation gives an id, or -6016 for the bad data of a cloud, -6017 of a mesh, -6018 for what is no
// point set, -6019 for a body without members, -6020 for a bad scan, grid or member, -6220 below V5R19.
#pragma once

#include "norvlumo/api/entities/entity.h"

namespace norvlumo {

class NORVLUMO_API CloudHandle : public CKvWGeom {
public:
  using CKvWEntity::AddToSelectionSet;
  using CKvWEntity::SetColor;
  using CKvWEntity::SetLayer;
  using CKvWEntity::SetPublication;
  using CKvWEntity::SetVisibility;
};

// Those that can have faces.
class NORVLUMO_API ShadedCloudHandle : public CloudHandle {
public:
  int SetColor(const KvWColor& color);
  using CKvWEntity::SetTransparency;
};

}  // namespace norvlumo

class NORVLUMO_API CKvWCloudOfPoint : public norvlumo::CloudHandle {
public:
  int CreateEntity(KvWCloudBody* cloud, const char* name);
};

class NORVLUMO_API CKvWCloudMesh : public norvlumo::ShadedCloudHandle {
public:
  int CreateEntity(KvWCloudPolygon* mesh, const char* name);
  int SetVisualData(KvWBodyTess* tessellation);
};

class NORVLUMO_API CKvWCloudPointSet : public CKvWGeom {
public:
  // With writeFloat the coordinates are stored in single precision.
  int CreateEntity(int count, const KvWVector* points, bool writeFloat);
};

// One handle makes any number of these. They belong to the document.
class NORVLUMO_API CKvWCloudGeomEntity : public CKvWGeom {
public:
  // In session mode it serves the document that is the work document now.
  CKvWCloudGeomEntity();

  int CreateCloudOfPoints(int pointSet, KvWCloudOfPointsData* points);
  int CreateCloudMesh(int pointSet, KvWCloudMeshData* mesh);
  int CreateCloudScan(int pointSet, KvWCloudScanData* scan);
  int CreateCloudGrid(int pointSet, KvWCloudGridData* grid);
  // The members are of the same point set.
  int CreateCloudSetOfScan(int pointSet, int count, const int* scans, KvWBoundingBox box);
  int CreateCloudSetOfGrid(int pointSet, int count, const int* grids, KvWBoundingBox box);
};

class NORVLUMO_API CKvWCloudGeomBody : public norvlumo::ShadedCloudHandle {
public:
  // A null name is "NORVCloudGeometry", an empty one none.
  int CreateEntity(int pointSet, int count, const int* members, KvWBoundingBox box, const char* name);
  int SetVisualData(KvWBodyTess* tessellation);
};
