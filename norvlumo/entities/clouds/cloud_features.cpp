#include "norvlumo/entities/clouds/cloud_features.h"

#include <algorithm>
#include <numeric>

#include "norvlumo/entities/clouds/cloud_pieces.h"
#include "norvlumo/session/host_text.h"

using namespace norvlumo;

namespace {

constexpr FeatureKind kCloudFeature{.name = "CLDGeom",
                                    .className = "CLDGeom",
                                    .classFlags = kNumbered,
                                    .objectClass = 1,
                                    .type = {catalogs::kCloudEditor, "CLDGeom"}};

constexpr FeatureEntityKind CloudKind(EntityType type, const char* handleClass, const char* journalClass) {
  return {.type = type,
          .handleClass = handleClass,
          .feature = kCloudFeature,
          .colorName = "VPMesh",
          .cloudJournalClass = journalClass,
          .takesCurveData = false};
}
// The session log has always called it a mesh.
constexpr FeatureEntityKind kCloudBodyKind =
    CloudKind(EntityType::kCloud, "CKvWCloudMesh", "CKvWCLOUDGEOMBODY");
constexpr FeatureEntityKind kCloudOfPointsKind =
    CloudKind(EntityType::kCloud, "CKvWCloudOfPoint", "CKvWCLOUDOFPOINTS");
constexpr FeatureEntityKind kCloudMeshKind =
    CloudKind(EntityType::kCloudMesh, "CKvWCloudMesh", "CKvWCLOUDMESH");

bool HasCoordinates(const KvWCloudPoints* points) {
  return points != nullptr && points->count >= 1 && points->coordinates != nullptr;
}

// Writes body and point set; the member takes the third id. Gives their box.
KvWBoundingBox BeginStandAlone(GeometryRecords& records, std::uint32_t body, const KvWCloudPoints& points) {
  const std::span coordinates(points.coordinates, 3 * static_cast<std::size_t>(points.count));
  KvWBoundingBox ofHost;
  std::ranges::copy(points.min, ofHost.min);
  std::ranges::copy(points.max, ofHost.max);
  const auto pointAt = [&](std::size_t i) {
    return KvWVector{coordinates[3 * i], coordinates[3 * i + 1], coordinates[3 * i + 2]};
  };
  const KvWBoundingBox box = BoxOf(ofHost, coordinates.size() / 3, pointAt);
  const int member = static_cast<int>(body + 2);
  CloudRecord(records, body).Group(record_type::kCloudBody, body + 1, {&member, 1}, box);
  CloudRecord(records, body + 1).PointSet(coordinates);
  return box;
}

}  // namespace

int CloudFeature::CreateCloud(const char* name, std::uint32_t recordCount, const Write& write) {
  recordCount_ = recordCount;
  write_ = &write;
  const int id = CreateInPart(name);
  if (id >= 0) ++Part().cloudPosition;
  return id;
}

std::uint32_t CloudFeature::CreateGeometryObjects(GeometryRecords& records) {
  const std::uint32_t body = Part().counters.TakeRecordIds(recordCount_);
  (*std::exchange(write_, nullptr))(records, body);
  return body;
}

// A cloud without a name gets no default one.
int CloudFeature::CreateFeatureRecord(const char* name) {
  CCatV5Part& part = Part();
  part.LinkFeatureCatalog(catalogs::kCloudEditor);
  FeatureRecord feature(part, kind_->feature);

  const bool isMesh = Type() == EntityType::kCloudMesh;
  if (part.release >= kR12 && (isMesh || part.release <= kR16)) {
    feature.entry.object.AddAttribute("IconName", {8, kString}, "FE").valueName = "I_CloudImport";
    feature.Attributes({kAlgorithm});
  }
  feature.Attributes({{"FromExternalSpecification", {970, kSource | kComponent | kUnset}}});
  if (HasText(name)) feature.Alias(kind_->alias, TakeDisplayName(part, name, {}));
  for (const FeatureValue& value : {kShownOnNoLayer, kArtToShape})
    feature.entry.AddValue(value.name, value.text[part.release]);

  feature.SetOwner(Holder());
  JoinBody(feature.Append());
  return feature.number;
}

CCloudGeomBody::CCloudGeomBody(CCatV5Part& part, std::optional<int> body)
    : CloudFeature(part, body, kCloudBodyKind) {}

int CCloudGeomBody::Create(int pointSet, std::span<const int> members, const KvWBoundingBox& ofHost,
                           const char* name) {
  if (const int refusal = CheckPointSet(Part(), pointSet)) return refusal;
  if (members.empty()) return codes::kNoCloudMembers;
  if (!std::ranges::all_of(members, [&](int id) { return MayJoin(Part(), id, pointSet); }))
    return codes::kBadCloudMember;
  box = BoxOfMembers(Part(), members, ofHost);
  return CreateCloud(name, 1, [&](GeometryRecords& records, std::uint32_t body) {
    CloudRecord(records, body).Group(record_type::kCloudBody, pointSet, members, box);
  });
}

CCloudOfPoints::CCloudOfPoints(CCatV5Part& part, std::optional<int> body)
    : CloudFeature(part, body, kCloudOfPointsKind) {}

int CCloudOfPoints::Create(const KvWCloudBody* cloud, const char* name) {
  if (cloud == nullptr || !HasCoordinates(cloud->points) || cloud->activations == nullptr)
    return codes::kBadCloud;
  std::vector<KvWCloudPointIndex> entries(static_cast<std::size_t>(cloud->points->count));
  for (int i = 0; i < cloud->points->count; ++i) entries[i] = {i, cloud->activations[i]};
  cloud_ = cloud;
  return CreateCloud(name, 3, [&](GeometryRecords& records, std::uint32_t body) {
    box = BeginStandAlone(records, body, *cloud->points);
    CloudRecord(records, body + 2).Points(body + 1, cloud->protection, entries, box);
  });
}

bool CCloudOfPoints::BuildVisualData(CgrVisualRecord& record) const {
  for (std::ptrdiff_t i = 0; i < cloud_->points->count; ++i) {
    if (cloud_->activations[i] == 1)
      std::copy_n(cloud_->points->coordinates + 3 * i, 3, record.cloudPoints.emplace_back().begin());
  }
  record.kind = CgrVisualRecord::kPoints;
  record.color = kVisualWhite;
  record.pointId = geometryId_;
  record.isOfCloud = true;
  return !record.cloudPoints.empty();
}

CCloudMesh::CCloudMesh(CCatV5Part& part, std::optional<int> body)
    : CloudFeature(part, body, kCloudMeshKind) {}

bool CCloudMesh::HasData(const KvWCloudPolygon* mesh) {
  return mesh != nullptr && HasCoordinates(mesh->points) && mesh->triangleIndexes != nullptr &&
         mesh->triangleCount >= 1;
}

int CCloudMesh::Create(const KvWCloudPolygon* mesh, const char* name) {
  if (!HasData(mesh)) return codes::kBadMesh;
  const auto corners = CheckedCorners(mesh->triangleIndexes, mesh->triangleCount, mesh->points->count);
  if (corners.empty()) return codes::kBadMesh;
  std::vector<int> indexes(static_cast<std::size_t>(mesh->points->count));
  std::iota(indexes.begin(), indexes.end(), 0);
  return CreateCloud(name, 3, [&](GeometryRecords& records, std::uint32_t body) {
    box = BeginStandAlone(records, body, *mesh->points);
    CloudRecord(records, body + 2).Mesh(body + 1, indexes, corners, box);
  });
}
