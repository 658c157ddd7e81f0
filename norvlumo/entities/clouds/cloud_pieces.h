// Point sets, and what picks points from them. Each is one geometry record without a feature, written at
// once.
#pragma once

#include <span>
#include <vector>

#include "norvlumo/entities/clouds/cloud_box.h"
#include "norvlumo/entities/clouds/cloud_records.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/session/entity.h"

namespace norvlumo {

class CloudPiece : public CCatV5Entity, public CloudMember {
public:
  CloudPiece(CCatV5Part& part, EntityType type, int ofPointSet = 0, const KvWBoundingBox& ofPoints = {})
      : CCatV5Entity(part, type), CloudMember{ofPoints}, pointSet(ofPointSet) {}

  const int pointSet;  // the id of the one that it picks from

  // Lets the function write the record, and gives its id.
  template <typename Write>
  int CreateRecord(const Write& write) {
    auto& part = static_cast<CCatV5Part&>(*Document());
    geometry_ = std::make_unique<GeometryRecords>(part.release);
    geometryId_ = part.counters.TakeRecordIds(1);
    write(CloudRecord(*geometry_, geometryId_));
    part.RegisterEntity(static_cast<int>(geometryId_), shared_from_this());
    WriteGeometry();
    ++part.counters.recordCount;
    return static_cast<int>(geometryId_);
  }
};

// 0, or the code that tells why nothing can be made on a point set of that id.
int CheckPointSet(const CCatV5Part& part, int pointSet);
// False for what was made on another point set.
bool MayJoin(const CCatV5Part& part, int member, int pointSet);
// The host's, or the one around all members.
KvWBoundingBox BoxOfMembers(const CCatV5Part& part, std::span<const int> members,
                            const KvWBoundingBox& ofHost);
// Empty unless all are points of the mesh.
std::span<const int> CheckedCorners(const int* corners, int triangleCount, int pointCount);

}  // namespace norvlumo

class CCloudPointSet : public norvlumo::CloudPiece {
public:
  explicit CCloudPointSet(CCatV5Part& part) : CloudPiece(part, norvlumo::EntityType::kCloudPointSet) {}
  int SetPoints(int count, const KvWVector* points, bool writeFloat);
  bool HasPoint(int index) const { return index >= 0 && index < std::ssize(points_); }
  const KvWVector& Point(int index) const { return points_[static_cast<std::size_t>(index)]; }

private:
  std::vector<KvWVector> points_;  // as they are stored
};

// Makes the pieces on point sets. It is never written itself.
class CldEntities : public CCatV5Entity {
public:
  explicit CldEntities(CCatV5Part& part) : CCatV5Entity(part, norvlumo::EntityType::kCloudEntities) {}

  int CreatePoints(int pointSet, const KvWCloudOfPointsData* data);
  int CreateMesh(int pointSet, const KvWCloudMeshData* data);
  int CreateScan(int pointSet, const KvWCloudScanData* data);
  int CreateGrid(int pointSet, const KvWCloudGridData* data);
  // Of scans or of grids.
  int CreateSet(norvlumo::EntityType memberType, int pointSet, std::span<const int> members,
                const KvWBoundingBox& box);

private:
  CCatV5Part& Part() const { return static_cast<CCatV5Part&>(*Document()); }
  const CCloudPointSet& PointSet(int id) const {
    return static_cast<const CCloudPointSet&>(*Part().GetEntity(id));
  }
  // Empty unless all are points of the set.
  std::span<const KvWCloudPointIndex> CheckedEntries(int pointSet, const KvWCloudPointIndex* entries,
                                                     std::int64_t count) const;
  // The host's, or the one around these points.
  KvWBoundingBox BoxOfEntries(const KvWBoundingBox& ofHost, int pointSet,
                              std::span<const KvWCloudPointIndex> entries) const;
  template <typename Write>
  int Make(norvlumo::EntityType type, int pointSet, const KvWBoundingBox& box, const Write& write) {
    return std::make_shared<norvlumo::CloudPiece>(Part(), type, pointSet, box)->CreateRecord(write);
  }
};
