// Point clouds: stand-alone clouds and meshes with coordinates of their own, and the grids, meshes, clouds
// and scans that pick their points from a shared set. A box of zeros is replaced by the true one.
#pragma once

#include "norvlumo/api/values/geometry.h"

namespace norvlumo {
struct CloudPointFields {
  int count = 0;
  float* coordinates = nullptr;  // x, y and z of each point
  double min[3] = {};            // the box around them
  double max[3] = {};

  void ForEachOwned(auto own) { own(coordinates, count, 3); }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWCloudPoints : norvlumo::OwningValue<norvlumo::CloudPointFields> {};

// A point of the shared set, from 0.
struct KvWCloudPointIndex {
  int index = 0;
  int activation = 0;  // 1 if it shows, 0 for a hole of a grid, which names any point, too
};

namespace norvlumo {
struct CloudBodyFields {
  KvWCloudPoints* points = nullptr;
  unsigned char* activations = nullptr;  // one a point, 1 if it shows: a cloud needs them
  bool protection = true;

  void ForEachOwned(auto own) {
    own(activations, points != nullptr ? points->count : 0);
    own(points);
  }
};

struct CloudPolygonFields {
  KvWCloudPoints* points = nullptr;
  int triangleCount = 0;
  int* triangleIndexes = nullptr;  // three points each, from 1

  void ForEachOwned(auto own) {
    own(points);
    own(triangleIndexes, triangleCount, 3);
  }
};

struct CloudGridFields {
  int nU = 0;
  int nV = 0;
  KvWCloudPointIndex* pointIndexes = nullptr;  // nU times nV
  KvWBoundingBox box;

  void ForEachOwned(auto own) { own(pointIndexes, nU, nV); }
};

struct CloudMeshFields {
  int pointCount = 0;
  int* pointIndexes = nullptr;  // into the shared set, from 0
  int triangleCount = 0;
  int* triangleIndexes = nullptr;  // three points of the mesh each, from 1
  KvWBoundingBox box;

  void ForEachOwned(auto own) {
    own(pointIndexes, pointCount);
    own(triangleIndexes, triangleCount, 3);
  }
};

struct CloudSelectionFields {
  bool protection = false;
  int count = 0;
  KvWCloudPointIndex* pointIndexes = nullptr;
  KvWBoundingBox box;

  void ForEachOwned(auto own) { own(pointIndexes, count); }
};
}  // namespace norvlumo

struct NORVLUMO_API KvWCloudBody : norvlumo::OwningValue<norvlumo::CloudBodyFields> {};
struct NORVLUMO_API KvWCloudPolygon : norvlumo::OwningValue<norvlumo::CloudPolygonFields> {};
struct NORVLUMO_API KvWCloudGridData : norvlumo::OwningValue<norvlumo::CloudGridFields> {};
struct NORVLUMO_API KvWCloudMeshData : norvlumo::OwningValue<norvlumo::CloudMeshFields> {};
struct NORVLUMO_API KvWCloudOfPointsData : norvlumo::OwningValue<norvlumo::CloudSelectionFields> {};
struct NORVLUMO_API KvWCloudScanData : norvlumo::OwningValue<norvlumo::CloudSelectionFields> {};
