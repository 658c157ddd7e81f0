// The handles of clouds. Their creation leaves no trace in the session log.
#include "norvlumo/api/entities/clouds.h"

#include "norvlumo/entities/clouds/cloud_features.h"
#include "norvlumo/entities/clouds/cloud_pieces.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/handles/handle_frame.h"
#include "norvlumo/session/display_ranges.h"

namespace {

// A handle keeps its entity when arguments are missing, and loses it when the entity refuses what it got. A
// release without point sets leaves no journal entry.
template <typename Entity>
int CreateCloudEntity(CKvWEntity& handle, const char* name, const auto& create, const auto& journal,
                      bool keepsFailedEntity = true) {
  return norvlumo::CreateEntity<Entity>(
      handle, name, {.isTraced = false, .keepsFailedEntity = keepsFailedEntity}, [] {}, create,
      [&](const char*, int result, CCatiaV5File& document) {
        if (result != codes::kNotInRelease) journal(result, document);
      });
}

// Only a piece that was made has a journal entry.
template <typename Journal, typename... Arguments>
int CreateCloudPiece(CKvWEntity& handle, const auto& create, Journal journal, const Arguments&... arguments) {
  return norvlumo::OnEntity(norvlumo::HandleAccess::Entity(handle), [&](CCatV5Entity& maker) {
    const int result = create(static_cast<CldEntities&>(maker));
    if (result >= 0 && maker.Document()->IsJournalOn()) journal(arguments..., result, *maker.Document());
    return result;
  });
}

}  // namespace

// A bad colour is told even without an entity.
int norvlumo::ShadedCloudHandle::SetColor(const KvWColor& color) {
  return IsColor(color) ? CKvWEntity::SetColor(color) : codes::kBadColor;
}

int CKvWCloudOfPoint::CreateEntity(KvWCloudBody* cloud, const char* name) {
  return CreateCloudEntity<CCloudOfPoints>(
      *this, name, [&](CCloudOfPoints& entity, const char* stored) { return entity.Create(cloud, stored); },
      [&](int result, CCatiaV5File& document) { CLogFile::CloudOfPoints(cloud, name, result, document); });
}

int CKvWCloudMesh::CreateEntity(KvWCloudPolygon* mesh, const char* name) {
  return CreateCloudEntity<CCloudMesh>(
      *this, name, [&](CCloudMesh& entity, const char* stored) { return entity.Create(mesh, stored); },
      [&](int result, CCatiaV5File& document) { CLogFile::CloudMesh(mesh, name, result, document); },
      !CCloudMesh::HasData(mesh));
}

int CKvWCloudPointSet::CreateEntity(int count, const KvWVector* points, bool writeFloat) {
  return CreateCloudEntity<CCloudPointSet>(
      *this, nullptr,
      [&](CCloudPointSet& entity, const char*) { return entity.SetPoints(count, points, writeFloat); },
      [&](int result, CCatiaV5File& document) {
        CLogFile::CloudPointSet(count, points, writeFloat, result, document);
      });
}

int CKvWCloudGeomBody::CreateEntity(int pointSet, int count, const int* members, KvWBoundingBox box,
                                    const char* name) {
  return CreateCloudEntity<CCloudGeomBody>(
      *this, name == nullptr ? "NORVCloudGeometry" : name,
      [&](CCloudGeomBody& entity, const char* stored) {
        return entity.Create(pointSet, norvlumo::HostItems(members, count), box, stored);
      },
      [&](int result, CCatiaV5File& document) {
        if (result >= 0) CLogFile::CloudBody(pointSet, count, members, box, name, result, document);
      });
}

// Without a part the handle stays empty and refuses; also without memory, and then the close fails.
CKvWCloudGeomEntity::CKvWCloudGeomEntity() {
  if (!norvlumo::IsSessionMode()) return;
  norvlumo::OnDocumentOf(nullptr, [&](CCatiaV5File& document) {
    if (auto* part = dynamic_cast<CCatV5Part*>(&document)) {
      norvlumo::HandleAccess::Entity(*this) = std::make_shared<CldEntities>(*part);
    }
    return 0;
  });
}

int CKvWCloudGeomEntity::CreateCloudOfPoints(int pointSet, KvWCloudOfPointsData* points) {
  return CreateCloudPiece(
      *this, [&](CldEntities& maker) { return maker.CreatePoints(pointSet, points); },
      CLogFile::CloudEntPoints, pointSet, points);
}

int CKvWCloudGeomEntity::CreateCloudMesh(int pointSet, KvWCloudMeshData* mesh) {
  return CreateCloudPiece(
      *this, [&](CldEntities& maker) { return maker.CreateMesh(pointSet, mesh); }, CLogFile::CloudEntMesh,
      pointSet, mesh);
}

int CKvWCloudGeomEntity::CreateCloudScan(int pointSet, KvWCloudScanData* scan) {
  return CreateCloudPiece(
      *this, [&](CldEntities& maker) { return maker.CreateScan(pointSet, scan); }, CLogFile::CloudEntScan,
      pointSet, scan);
}

int CKvWCloudGeomEntity::CreateCloudGrid(int pointSet, KvWCloudGridData* grid) {
  return CreateCloudPiece(
      *this, [&](CldEntities& maker) { return maker.CreateGrid(pointSet, grid); }, CLogFile::CloudEntGrid,
      pointSet, grid);
}

int CKvWCloudGeomEntity::CreateCloudSetOfScan(int pointSet, int count, const int* scans, KvWBoundingBox box) {
  const auto create = [&](CldEntities& maker) {
    return maker.CreateSet(norvlumo::EntityType::kCloudScan, pointSet, norvlumo::HostItems(scans, count),
                           box);
  };
  return CreateCloudPiece(*this, create, CLogFile::CloudEntSetOfScans, pointSet, count, scans, box);
}

int CKvWCloudGeomEntity::CreateCloudSetOfGrid(int pointSet, int count, const int* grids, KvWBoundingBox box) {
  const auto create = [&](CldEntities& maker) {
    return maker.CreateSet(norvlumo::EntityType::kCloudGrid, pointSet, norvlumo::HostItems(grids, count),
                           box);
  };
  return CreateCloudPiece(*this, create, CLogFile::CloudEntSetOfGrids, pointSet, count, grids, box);
}
