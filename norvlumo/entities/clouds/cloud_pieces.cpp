#include "norvlumo/entities/clouds/cloud_pieces.h"

#include <algorithm>
#include <limits>

#include "norvlumo/api/codes.h"

using namespace norvlumo;

namespace {

constexpr Release kFirstWithPointSets = kR19;

}  // namespace

int norvlumo::CheckPointSet(const CCatV5Part& part, int pointSet) {
  if (part.release < kFirstWithPointSets) return codes::kNotInRelease;
  return dynamic_cast<const CCloudPointSet*>(part.GetEntity(pointSet)) == nullptr ? codes::kNoPointSet : 0;
}

bool norvlumo::MayJoin(const CCatV5Part& part, int member, int pointSet) {
  const CCatV5Entity* entity = part.GetEntity(member);
  if (const auto* piece = dynamic_cast<const CloudPiece*>(entity)) return piece->pointSet == pointSet;
  return entity != nullptr &&
         (entity->Type() == EntityType::kCloud || entity->Type() == EntityType::kCloudMesh);
}

std::span<const int> norvlumo::CheckedCorners(const int* corners, int triangleCount, int pointCount) {
  if (corners == nullptr || triangleCount < 1 || triangleCount > std::numeric_limits<int>::max() / 3)
    return {};
  const std::span all(corners, 3 * static_cast<std::size_t>(triangleCount));
  return std::ranges::all_of(all, [&](int corner) { return corner >= 1 && corner <= pointCount; })
             ? all
             : all.first(0);
}

int CCloudPointSet::SetPoints(int count, const KvWVector* points, bool writeFloat) {
  if (Document()->release < kFirstWithPointSets) return codes::kNotInRelease;
  if (count < 1 || points == nullptr) return codes::kNoPointSet;
  count_ = count;
  return CreateRecord([&](CloudRecord record) {
    record.PointSet({points, static_cast<std::size_t>(count)}, writeFloat);
  });
}

std::span<const KvWCloudPointIndex> CldEntities::CheckedEntries(int pointSet,
                                                                const KvWCloudPointIndex* entries,
                                                                std::int64_t count) const {
  if (entries == nullptr || count < 1 || count > std::numeric_limits<int>::max()) return {};
  const std::span all(entries, static_cast<std::size_t>(count));
  const CCloudPointSet& set = PointSet(pointSet);
  return std::ranges::all_of(all, [&](const KvWCloudPointIndex& entry) { return set.HasPoint(entry.index); })
             ? all
             : all.first(0);
}

int CldEntities::CreatePoints(int pointSet, const KvWCloudOfPointsData* data) {
  if (const int refusal = CheckPointSet(Part(), pointSet)) return refusal;
  if (data == nullptr) return codes::kBadCloud;
  const auto entries = CheckedEntries(pointSet, data->pointIndexes, data->count);
  if (entries.empty()) return codes::kBadCloud;
  return Make(EntityType::kCloud, pointSet,
              [&](CloudRecord record) { record.Points(pointSet, data->protection, entries, data->box); });
}

int CldEntities::CreateMesh(int pointSet, const KvWCloudMeshData* data) {
  if (const int refusal = CheckPointSet(Part(), pointSet)) return refusal;
  if (data == nullptr || data->pointIndexes == nullptr) return codes::kBadMesh;
  const auto corners = CheckedCorners(data->triangleIndexes, data->triangleCount, data->pointCount);
  if (corners.empty()) return codes::kBadMesh;
  const std::span<const int> indexes(data->pointIndexes, static_cast<std::size_t>(data->pointCount));
  const CCloudPointSet& set = PointSet(pointSet);
  if (!std::ranges::all_of(indexes, [&](int index) { return set.HasPoint(index); })) return codes::kBadMesh;
  return Make(EntityType::kCloudMesh, pointSet,
              [&](CloudRecord record) { record.Mesh(pointSet, indexes, corners, data->box); });
}

int CldEntities::CreateScan(int pointSet, const KvWCloudScanData* data) {
  if (const int refusal = CheckPointSet(Part(), pointSet)) return refusal;
  if (data == nullptr) return codes::kBadCloudMember;
  const auto entries = CheckedEntries(pointSet, data->pointIndexes, data->count);
  if (entries.empty()) return codes::kBadCloudMember;
  return Make(EntityType::kCloudScan, pointSet,
              [&](CloudRecord record) { record.Scan(pointSet, data->protection, entries, data->box); });
}

int CldEntities::CreateGrid(int pointSet, const KvWCloudGridData* data) {
  if (const int refusal = CheckPointSet(Part(), pointSet)) return refusal;
  if (data == nullptr || data->nU < 1) return codes::kBadCloudMember;
  const auto entries = CheckedEntries(pointSet, data->pointIndexes, std::int64_t{data->nU} * data->nV);
  if (entries.empty()) return codes::kBadCloudMember;
  return Make(EntityType::kCloudGrid, pointSet,
              [&](CloudRecord record) { record.Grid(pointSet, data->nU, entries, data->box); });
}

int CldEntities::CreateSet(EntityType memberType, int pointSet, std::span<const int> members,
                           const KvWBoundingBox& box) {
  if (const int refusal = CheckPointSet(Part(), pointSet)) return refusal;
  const auto fits = [&](int id) {
    return MayJoin(Part(), id, pointSet) && Part().GetEntity(id)->Type() == memberType;
  };
  if (members.empty() || !std::ranges::all_of(members, fits)) return codes::kBadCloudMember;
  const bool ofScans = memberType == EntityType::kCloudScan;
  return Make(ofScans ? EntityType::kCloudSetOfScan : EntityType::kCloudSetOfGrid, pointSet,
              [&](CloudRecord record) {
                record.Group(ofScans ? record_type::kCloudSetOfScans : record_type::kCloudSetOfGrids,
                             pointSet, members, box);
              });
}
