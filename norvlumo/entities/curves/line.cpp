#include "norvlumo/entities/curves/line.h"

#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/session/vectors.h"

using norvlumo::LineCurve;
using norvlumo::ToFloats;
using namespace norvlumo::releases;

namespace {

constexpr norvlumo::FeatureEntityKind kLine{
    .type = norvlumo::EntityType::kLine,
    .handleClass = "CKvWLine3D",
    .feature = {.name = "GSMLine",
                .className = "GSMLine",
                .classFlags = norvlumo::kNumbered,
                .objectClass = 0xE1,
                .type = {norvlumo::catalogs::kHybridShape, "GSMLine"}},
    .nameStem = "Line.",
    .count = &norvlumo::PartCounters::lines,
    .firstAnalysisRelease = kR13,
    .firstLinkRelease = kR10,
    .badReference = -1};

// How far lines without end reach in tessellations, whatever the release.
constexpr double kVisibleExtent = 1e7;

}  // namespace

CLine3D::CLine3D(CCatV5Part& part, std::optional<int> body) : WireEntity(part, body, kLine) {}

int CLine3D::Create(const KvWVector& start, const KvWVector& end, const char* name) {
  const std::optional<LineCurve> line = LineCurve::Between(start, end);
  if (!line) return -1;
  curve_ = *line;
  return CreateInPart(name);
}

int CLine3D::CreateInfinite(const KvWVector& point, const KvWVector& direction, KvW_InfiniteLineType type,
                            const char* name) {
  if (norvlumo::IsZero(direction) || !norvlumo::AreInReach(point, direction)) return -1;
  const double extent = norvlumo::kModelExtent[Part().release];
  infinite_ = type;
  curve_ = {point, norvlumo::DirectionOf(direction), type == KvW_INFINITELINE_BOTHDIRECTION ? -extent : 0.0,
            extent};
  return CreateInPart(name);
}

norvlumo::AnnotationAnchors CLine3D::Anchors() const {
  const double atAxes = infinite_ ? 0 : norvlumo::kAxesOfCurve * curve_.end;
  return norvlumo::AnchorsOfLine({curve_.origin, curve_.direction}, curve_.PointAt(atAxes));
}

std::uint32_t CLine3D::CreateGeometryObjects(norvlumo::GeometryRecords& records) {
  norvlumo::Wire wire = LineWire(Part().counters, curve_);
  if (infinite_) wire.edges.front().flags = norvlumo::kUnboundedFlags;
  return AddWire(records, wire);
}

bool CLine3D::BuildVisualData(CgrVisualRecord& record) const {
  CgrPolyline polyline{.elementId = geometryId_, .isInfiniteLine = infinite_.has_value()};
  if (!infinite_) {
    polyline.points = {ToFloats(curve_.origin), ToFloats(curve_.PointAt(curve_.end))};
  } else {
    const auto visible = [&](double part) { return ToFloats(curve_.PointAt(part * kVisibleExtent)); };
    const bool isWhole = *infinite_ == KvW_INFINITELINE_BOTHDIRECTION;
    polyline.points = {visible(0), visible(1)};
    if (isWhole) polyline.points.insert(polyline.points.begin(), visible(-1));
    const std::array<float, 3> center = visible(isWhole ? 0 : 0.5);
    record.body.boundingSphere = {.radius = static_cast<float>(isWhole ? kVisibleExtent : kVisibleExtent / 2),
                                  .center = {center[0], center[1], center[2]}};
  }
  record.body.wires.emplace_back().polylines.push_back(std::move(polyline));
  return true;
}
