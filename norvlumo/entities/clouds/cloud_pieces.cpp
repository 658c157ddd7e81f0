#include "norvlumo/entities/clouds/cloud_pieces.h"

#include <algorithm>
#include <limits>

#include "norvlumo/api/codes.h"
#include "norvlumo/session/visual_record.h"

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
  return dynamic_cast<const CloudMember*>(entity) != nullptr;
}

KvWBoundingBox norvlumo::BoxOfMembers(const CCatV5Part& part, std::span<const int> members,
                                      const KvWBoundingBox& ofHost) {
  const auto cornerAt = [&](std::size_t i) {
    const KvWBoundingBox& box = dynamic_cast<const CloudMember&>(*part.GetEntity(members[i / 2])).box;
    const auto& [x, y, z] = i % 2 == 0 ? box.min : box.max;
    return KvWVector{x, y, z};
  };
  return BoxOf(ofHost, 2 * members.size(), cornerAt);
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
  points_.assign(points, points + count);
  if (writeFloat) {
    for (KvWVector& point : points_) {
      const auto [x, y, z] = ToFloats(point);
      point = {x, y, z};
    }
  }
  return CreateRecord([&](CloudRecord record) { record.PointSet(points_, writeFloat); });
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

KvWBoundingBox CldEntities::BoxOfEntries(const KvWBoundingBox& ofHost, int pointSet,
                                         std::span<const KvWCloudPointIndex> entries) const {
  const CCloudPointSet& set = PointSet(pointSet);
  return BoxOf(ofHost, entries.size(), [&](std::size_t i) { return set.Point(entries[i].index); });
}

int CldEntities::CreatePoints(int pointSet, const KvWCloudOfPointsData* data) {
  if (const int refusal = CheckPointSet(Part(), pointSet)) return refusal;
  if (data == nullptr) return codes::kBadCloud;
  const auto entries = CheckedEntries(pointSet, data->pointIndexes, data->count);
  if (entries.empty()) return codes::kBadCloud;
  const KvWBoundingBox box = BoxOfEntries(data->box, pointSet, entries);
  return Make(EntityType::kCloud, pointSet, box,
              [&](CloudRecord record) { record.Points(pointSet, data->protection, entries, box); });
}

int CldEntities::CreateMesh(int pointSet, const KvWCloudMeshData* data) {
  if (const int refusal = CheckPointSet(Part(), pointSet)) return refusal;
  if (data == nullptr || data->pointIndexes == nullptr) return codes::kBadMesh;
  const auto corners = CheckedCorners(data->triangleIndexes, data->triangleCount, data->pointCount);
  if (corners.empty()) return codes::kBadMesh;
  const std::span<const int> indexes(data->pointIndexes, static_cast<std::size_t>(data->pointCount));
  const CCloudPointSet& set = PointSet(pointSet);
  if (!std::ranges::all_of(indexes, [&](int index) { return set.HasPoint(index); })) return codes::kBadMesh;
  const KvWBoundingBox box =
      BoxOf(data->box, indexes.size(), [&](std::size_t i) { return set.Point(indexes[i]); });
  return Make(EntityType::kCloudMesh, pointSet, box,
              [&](CloudRecord record) { record.Mesh(pointSet, indexes, corners, box); });
}

int CldEntities::CreateScan(int pointSet, const KvWCloudScanData* data) {
  if (const int refusal = CheckPointSet(Part(), pointSet)) return refusal;
  if (data == nullptr) return codes::kBadCloudMember;
  const auto entries = CheckedEntries(pointSet, data->pointIndexes, data->count);
  if (entries.empty()) return codes::kBadCloudMember;
  const KvWBoundingBox box = BoxOfEntries(data->box, pointSet, entries);
  return Make(EntityType::kCloudScan, pointSet, box,
              [&](CloudRecord record) { record.Scan(pointSet, data->protection, entries, box); });
}

int CldEntities::CreateGrid(int pointSet, const KvWCloudGridData* data) {
  if (const int refusal = CheckPointSet(Part(), pointSet)) return refusal;
  if (data == nullptr || data->nU < 1) return codes::kBadCloudMember;
  const auto entries = CheckedEntries(pointSet, data->pointIndexes, std::int64_t{data->nU} * data->nV);
  if (entries.empty()) return codes::kBadCloudMember;
  const KvWBoundingBox box = BoxOfEntries(data->box, pointSet, entries);
  return Make(EntityType::kCloudGrid, pointSet, box,
              [&](CloudRecord record) { record.Grid(pointSet, data->nU, entries, box); });
}

int CldEntities::CreateSet(EntityType memberType, int pointSet, std::span<const int> members,
                           const KvWBoundingBox& ofHost) {
  if (const int refusal = CheckPointSet(Part(), pointSet)) return refusal;
  const auto fits = [&](int id) {
    return MayJoin(Part(), id, pointSet) && Part().GetEntity(id)->Type() == memberType;
  };
  if (members.empty() || !std::ranges::all_of(members, fits)) return codes::kBadCloudMember;
  const bool ofScans = memberType == EntityType::kCloudScan;
  const KvWBoundingBox box = BoxOfMembers(Part(), members, ofHost);
  return Make(ofScans ? EntityType::kCloudSetOfScan : EntityType::kCloudSetOfGrid, pointSet, box,
              [&](CloudRecord record) {
                record.Group(ofScans ? record_type::kCloudSetOfScans : record_type::kCloudSetOfGrids,
                             pointSet, members, box);
              });
}
