#include "norvlumo/entities/line.h"

#include <cmath>

using norvlumo::EdgeLimits;
using norvlumo::LineCurve;
using norvlumo::ToFloats;

namespace {

constexpr norvlumo::FeatureType kLineType{
    "GSMLine",
    norvlumo::kShapeCatalog,
    {{0,
      "2E0000001103809BE8250000584B36FA40D80008119E0700000005000911000000000C000000000000000000000400000000"},
     {13,
      "3B0000001103809BE8250000584B36FA40D80008119E1400000012000210809BE8250000584B36FA40D900013DA8000C0000"
      "0000000000000000044DB3C640"}}};

constexpr norvlumo::FeatureEntityKind kLine{.type = norvlumo::EntityType::kLine,
                                            .handleClass = "CKvWLine3D",
                                            .feature = {.name = "GSMLine",
                                                        .typeCode = "808B2A0000",
                                                        .className = "GSMLine",
                                                        .classFlags = 8,
                                                        .objectClass = 0xE1,
                                                        .type = kLineType},
                                            .typeId = 2,
                                            .nameStem = "Line.",
                                            .count = &norvlumo::PartCounters::lines,
                                            .firstAnalysisRelease = 3,
                                            .firstLinkRelease = 0,
                                            .badReference = -1};

// How far lines without end reach.
constexpr norvlumo::ByRelease<double> kExtent{{0, 1e6}, {4, 1e7}};
// In tessellations they reach so far in every release.
constexpr double kVisibleExtent = 1e7;

constexpr std::uint8_t kInfiniteEdge = 0x83;

// hypot rounds more often and misses whole lengths; it is kept for squares that no double holds.
double LengthOf(const KvWVector& way) {
  const double square = way.x * way.x + way.y * way.y + way.z * way.z;
  return std::isnormal(square) ? std::sqrt(square) : std::hypot(way.x, way.y, way.z);
}

KvWVector PointAt(const LineCurve& line, double parameter) {
  const auto& [origin, direction, start, end] = line;
  return {origin.x + parameter * direction.x, origin.y + parameter * direction.y,
          origin.z + parameter * direction.z};
}

}  // namespace

CLine3D::CLine3D(CCatV5Part& part, std::optional<int> body) : FeatureEntity(part, body, kLine) {}

int CLine3D::Create(const KvWVector& start, const KvWVector& end, const char* name) {
  const KvWVector way{end.x - start.x, end.y - start.y, end.z - start.z};
  const double length = LengthOf(way);
  if (length == 0.0) return -1;
  curve_ = {start, {way.x / length, way.y / length, way.z / length}, 0.0, length};
  return CreateInPart(name);
}

int CLine3D::CreateInfinite(const KvWVector& point, const KvWVector& direction, KvW_InfiniteLineType type,
                            const char* name) {
  if (direction.x == 0.0 && direction.y == 0.0 && direction.z == 0.0) return -1;
  const double extent = kExtent[Part().releaseIndex];
  infinite_ = type;
  curve_ = {point, direction, type == KvW_INFINITELINE_BOTHDIRECTION ? -extent : 0.0, extent};
  return CreateInPart(name);
}

std::uint32_t CLine3D::CreateGeometryObjects(norvlumo::GeometryRecords& records) {
  CCatV5Part& part = Part();
  const std::uint32_t body = AppendLineWire(part.counters, records, curve_, EdgeLimits::kStartOfCurve,
                                            infinite_ ? kInfiniteEdge : 0x03);
  if (part.embeddedVisualization) part.curveEdges.emplace(body, norvlumo::LineWireEdge(body));
  return body;
}

std::vector<norvlumo::AttributeCell> CLine3D::Cells() const { return norvlumo::LineWireCells(geometryId_); }

bool CLine3D::BuildVisualData(CgrVisualRecord& record) const {
  CgrPolyline polyline{.elementId = geometryId_, .isInfiniteLine = infinite_.has_value()};
  if (!infinite_) {
    polyline.points = {ToFloats(curve_.origin), ToFloats(PointAt(curve_, curve_.end))};
  } else {
    const auto visible = [&](double part) { return ToFloats(PointAt(curve_, part * kVisibleExtent)); };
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
