#include "norvlumo/entities/surfaces/plane.h"

#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

constexpr FeatureAttribute kDatumPlaneAttributes[] = {{"Type", {1, kSource | kInteger}, "9FFE"},
                                                      kTypeObject,
                                                      {"Position", {0, kList | kSource | kReal | kUnset}},
                                                      kVisuGraph,
                                                      kActivity,
                                                      kNewActivity,
                                                      kAlgorithm};
constexpr FeatureEntityKind kDatumPlane{.type = EntityType::kNamedPlane,
                                        .handleClass = "CKvWPlanarSurface",
                                        .feature = {.name = "GSMPlane",
                                                    .className = "GSMPlane",
                                                    .classFlags = kNumbered,
                                                    .objectClass = 17,
                                                    .type = kPlaneType},
                                        .nameStem = "Plane.",
                                        .count = &PartCounters::datumPlanes,
                                        .nameCount = &PartCounters::unnamedPlanes,
                                        .attributes = kDatumPlaneAttributes,
                                        .takesCurveData = false,
                                        .showsLayer = false};

SurfaceShape PlaneShape(const KvWPlane& plane) {
  return [plane](const KvWLimit& at) {
    return Sum(plane.origin, Sum(Scaled(plane.uVector, at.first), Scaled(plane.vVector, at.second)));
  };
}

// A square sheet of 33 records, which are written at once.
class DatumPlane : public FeatureEntity {
public:
  DatumPlane(CCatV5Part& part, std::optional<int> body) : FeatureEntity(part, body, kDatumPlane) {}

  int Create(const KvWPlane& plane, const char* name) {
    plane_ = plane;
    return CreateInPart(name);
  }

private:
  std::uint32_t CreateGeometryObjects(GeometryRecords& records) override {
    const std::uint32_t surface = Part().counters.TakeRecordIds(34) + 1;
    sheet_ = {.body = surface + 32,
              .shell = surface + 31,
              .face = surface + 30,
              .loop = surface + 29,
              .surface = surface};
    AppendPlane(records.Begin(record_type::kPlane, surface, {}), records.GetRelease(), plane_);
    for (std::uint32_t i = 0; i < 4; ++i) {
      sheet_.sides[i] = {.line = surface + 1 + i,
                         .edgeCurve = surface + 5 + 3 * i,
                         .edge = surface + 25 + i,
                         .vertex = surface + 18 + 2 * i,
                         .pointsOfVertex = surface + 17 + 2 * i};
    }
    AppendSquareSheet(records, sheet_);
    return sheet_.body;
  }

  std::vector<AttributeCell> TakeCells() override {
    std::vector<AttributeCell> cells{{sheet_.face}};
    for (std::uint32_t i = 0; i < 4; ++i) cells.push_back({sheet_.sides[i].edge, i + 2});
    return cells;
  }

  bool BuildVisualData(CgrVisualRecord& record) const override {
    const auto& [origin, u, v] = plane_;
    record.axisSystem = {.frame = {origin.x, origin.y, origin.z, u.x, u.y, u.z, v.x, v.y, v.z},
                         .geometryId = sheet_.surface,
                         .isPlane = true};
    return true;
  }

  KvWPlane plane_;
  SquareSheet sheet_ = {};
};

}  // namespace
}  // namespace norvlumo

int CPlanarSurface::Create(const KvWPlane& plane, bool isDatum, const char* name) {
  if (isDatum && !CanStandAlone()) return codes::kUnsuitableBody;
  const auto& [origin, u, v] = plane;
  if (!norvlumo::HaveLengths(u, v) || !norvlumo::AreInReach(origin, u, v)) return -1;
  if (!isDatum) {
    const double extent = norvlumo::kModelExtent[Part().release];
    limits_ = {{{-extent, extent}, {-extent, extent}}};
    axis_ = {origin, norvlumo::Cross(u, v)};
    faceAxes_ = norvlumo::AxesOfSurface(origin, u, v);
    exact_ = {norvlumo::ExactShape::kPlane, {}};
    norvlumo::ByteBuffer values;
    norvlumo::AppendPlane(values, Part().release, plane);
    return QueueBare(norvlumo::record_type::kPlane, std::move(values), norvlumo::PlaneShape(plane));
  }
  const auto datum = std::make_shared<norvlumo::DatumPlane>(Part(), body_);
  feature_ = datum;
  return datum->Create(plane, name);
}
