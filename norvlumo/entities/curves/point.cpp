#include "norvlumo/entities/curves/point.h"

#include "norvlumo/part/geometry/brep_records.h"

using norvlumo::ByRelease;
using norvlumo::GeometryRecordType;

namespace {

constexpr norvlumo::FeatureType kPointType{
    "GSMPoint",
    norvlumo::kShapeCatalog,
    {{0,
      "2E0000001103809BE8250000584B36FA40D80008119E070000000500090A000000000C000000000000000000000400000000"},
     {13,
      "3B0000001103809BE8250000584B36FA40D80008119E1400000012000210809BE8250000584B36FA40D9000122E8000C0000"
      "000000000000000004D940FA36"}}};

constexpr norvlumo::FeatureEntityKind kPoint{.type = norvlumo::EntityType::kPoint,
                                             .handleClass = "CKvWPoint3D",
                                             .feature = {.name = "GSMPoint",
                                                         .typeCode = "808B2A0000",
                                                         .className = "GSMPoint",
                                                         .classFlags = 8,
                                                         .objectClass = 0x11,
                                                         .type = kPointType},
                                             .typeId = 1,
                                             .nameStem = "Point.",
                                             .count = &norvlumo::PartCounters::points,
                                             .colorName = "VPPoint"};

constexpr GeometryRecordType kCoordinates{10, 2, true};
constexpr GeometryRecordType kVertices{524, 100, true};

constexpr ByRelease<std::string_view> kBodyEnd{{0, "01000000000001"},
                                               {7, "0100000000FFFF"},
                                               {10, "10010000000003"},
                                               {11, "0100000000FFFF"},
                                               {12, "10010000000003"}};
constexpr ByRelease<std::string_view> kVerticesEnd{{0, "0300"}, {10, "03"}, {11, "FFFF"}, {12, "03"}};

}  // namespace

CPoint3D::CPoint3D(CCatV5Part& part, std::optional<int> body) : FeatureEntity(part, body, kPoint) {}

int CPoint3D::Create(const KvWVector& point, const char* name) {
  point_ = point;
  return CreateInPart(name);
}

std::uint32_t CPoint3D::CreateGeometryObjects(norvlumo::GeometryRecords& records) {
  const std::uint32_t coordinates = Part().counters.TakeRecordIds(6);
  const std::uint32_t body = coordinates + 1;  // the next id stays free
  const std::uint32_t vertices = coordinates + 3;
  const std::uint32_t vertexPoint = coordinates + 4;
  const std::uint32_t vertex = coordinates + 5;

  records.Begin(kCoordinates, coordinates, {}, norvlumo::kBodyFlags)
      .F64(point_.x)
      .F64(point_.y)
      .F64(point_.z);
  records.Begin(norvlumo::kBodyRecord, body, {vertices}, norvlumo::kBodyFlags)
      .Hex(kBodyEnd[records.Release()]);
  records.Begin(kVertices, vertices, {vertex}).Hex(kVerticesEnd[records.Release()]);
  AppendVertexPoint(records, vertexPoint, {&coordinates, 1});
  AppendVertex(records, vertex, vertexPoint);
  return body;
}

std::vector<norvlumo::AttributeCell> CPoint3D::TakeCells() { return {{geometryId_ + 4}}; }

bool CPoint3D::BuildVisualData(CgrVisualRecord& record) const {
  record.kind = CgrVisualRecord::kPoints;
  record.point = norvlumo::ToFloats(point_);
  record.pointId = geometryId_;
  return true;
}
