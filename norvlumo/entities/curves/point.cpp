#include "norvlumo/entities/curves/point.h"

#include "norvlumo/part/geometry/brep_records.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/records/geometry_values.h"

namespace {

constexpr norvlumo::FeatureEntityKind kPoint{
    .type = norvlumo::EntityType::kPoint,
    .handleClass = "CKvWPoint3D",
    .feature = {.name = "GSMPoint",
                .className = "GSMPoint",
                .classFlags = norvlumo::kNumbered,
                .objectClass = 0x11,
                .type = {norvlumo::catalogs::kHybridShape, "GSMPoint"}},
    .nameStem = "Point.",
    .count = &norvlumo::PartCounters::points,
    .colorName = "VPPoint"};

}  // namespace

CPoint3D::CPoint3D(CCatV5Part& part, std::optional<int> body) : FeatureEntity(part, body, kPoint) {}

int CPoint3D::Create(const KvWVector& point, const char* name) {
  if (!norvlumo::IsInReach(point)) return -1;
  point_ = point;
  return CreateInPart(name);
}

std::uint32_t CPoint3D::CreateGeometryObjects(norvlumo::GeometryRecords& records) {
  const std::uint32_t coordinates = Part().counters.TakeRecordIds(6);
  const std::uint32_t body = coordinates + 1;  // the next id stays free
  const std::uint32_t vertices = coordinates + 3;
  const std::uint32_t pointsOfVertex = coordinates + 4;
  const std::uint32_t vertex = coordinates + 5;

  records
      .Begin(norvlumo::record_type::kPoint, coordinates, {},
             norvlumo::kFreeGeometryFlags[records.GetRelease()])
      .F64(point_.x)
      .F64(point_.y)
      .F64(point_.z);
  AppendBody(records, body, {&vertices, 1});
  norvlumo::AppendShort(records.Begin(norvlumo::record_type::kVertexSet, vertices, {vertex}),
                        records.GetRelease(), 3);
  AppendPointsOfVertex(records, pointsOfVertex, {&coordinates, 1});
  AppendVertex(records, vertex, pointsOfVertex);
  return body;
}

std::vector<norvlumo::AttributeCell> CPoint3D::TakeCells() { return {{geometryId_ + 4}}; }

bool CPoint3D::BuildVisualData(CgrVisualRecord& record) const {
  record.kind = CgrVisualRecord::kPoints;
  record.point = norvlumo::ToFloats(point_);
  record.pointId = geometryId_;
  return true;
}
