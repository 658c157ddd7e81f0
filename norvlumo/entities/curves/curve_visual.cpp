#include "norvlumo/entities/curves/curve_visual.h"

#include <algorithm>

#include "norvlumo/entities/curves/composite_curve.h"

namespace {

constexpr int kCompositeRepresentation = 47;

using VisualColor = std::array<std::uint8_t, 4>;
constexpr VisualColor kColorOfFeature{255, 255, 255, 255};

// Black stands for no colour.
void TakeColor(VisualColor& color, const KvWEdgeTess& tessellation) {
  const auto [red, green, blue] = tessellation.Color;
  if (red != 0 || green != 0 || blue != 0) color = {color[0], blue, green, red};
}

CgrPolyline PolylineOf(const KvWEdgeTess& tessellation) {
  CgrPolyline polyline;
  polyline.points.resize(static_cast<std::size_t>(tessellation.nPoints));
  const float* coordinates = tessellation.Coord;
  for (std::array<float, 3>& point : polyline.points) {
    std::copy_n(std::exchange(coordinates, coordinates + 3), 3, point.begin());
  }
  TakeColor(polyline.color, tessellation);
  return polyline;
}

void RemoveRecordsOfLastCreated(CCatV5Part& part) {
  auto& records = part.visualRecords;
  const auto first =
      static_cast<std::ptrdiff_t>(std::min(part.lastCreated.firstVisualRecord, records.size()));
  const auto isOwn = [&](const CgrVisualRecord& record) {
    return record.feature == static_cast<int>(part.lastCreated.feature);
  };
  records.erase(std::remove_if(records.begin() + first, records.end(), isOwn), records.end());
}

}  // namespace

void CCurve::RegisterInCgr() {
  CCatiaV5File& document = *Document();
  if (document.IsCgr()) document.RegisterEntitySecondary(document.nextCgrEntity++, shared_from_this());
}

CCatV5Part* CCurve::EmbeddingPart() const {
  return Document()->embeddedVisualization ? dynamic_cast<CCatV5Part*>(Document()) : nullptr;
}

void CCurve::Add(CgrVisualRecord record) {
  if (const CCatV5Part* part = EmbeddingPart()) {
    specId_ = part->lastCreated.feature;
    record.feature = static_cast<int>(specId_);
    const auto graphic = part->graphicRecords.find(record.feature);
    if (graphic != part->graphicRecords.end()) record.bodyFeature = graphic->second.parent;
  }
  Document()->visualRecords.push_back(std::move(record));
}

int CCurve::SetVisualData(const KvWEdgeTess* tessellation) {
  RegisterInCgr();
  if (tessellation == nullptr || tessellation->Coord == nullptr || tessellation->nPoints < 1) {
    return codes::kBadTessellation;
  }
  CgrPolyline polyline = PolylineOf(*tessellation);
  if (CCatV5Part* part = EmbeddingPart()) {
    RemoveRecordsOfLastCreated(*part);
    polyline.color = kColorOfFeature;
    polyline.elementId = part->lastCreated.geometry;
  }

  CgrVisualRecord record;
  if (polyline.points.size() == 1) {
    record = {.kind = 0, .color = polyline.color, .point = polyline.points[0], .pointId = polyline.elementId};
  } else {
    record.body.wires.emplace_back().polylines.push_back(std::move(polyline));
  }
  Add(std::move(record));
  return 0;
}

int CCurve::SetVisualDataList(int count, const KvWEdgeTess* const* tessellations) {
  RegisterInCgr();
  if (tessellations == nullptr) return codes::kBadTessellation;
  CgrVisualRecord record;
  const CCompositeCurve3D* composite = nullptr;
  if (const CCatV5Part* part = EmbeddingPart()) {
    composite =
        dynamic_cast<CCompositeCurve3D*>(part->GetEntity(static_cast<int>(part->lastCreated.geometry)));
    if (composite == nullptr || std::ssize(composite->EdgeIds()) != count) return codes::kBadTessellation;
    record.body.elementId = composite->GeometryId();
    record.representationType = kCompositeRepresentation;
  }
  for (int i = 0; i < count; ++i) {
    if (tessellations[i] == nullptr) return codes::kBadTessellation;
    if (tessellations[i]->nPoints < 2) continue;
    if (tessellations[i]->Coord == nullptr) return codes::kBadTessellation;
    CgrPolyline& polyline = record.body.polylines.emplace_back(PolylineOf(*tessellations[i]));
    if (composite != nullptr) polyline.elementId = composite->EdgeIds()[static_cast<std::size_t>(i)];
  }
  Add(std::move(record));
  Document()->hasCurveVisualData = true;
  return 0;
}
