#include "norvlumo/entities/curves/curve_visual.h"

#include <algorithm>

#include "norvlumo/cgr/tessellation_values.h"
#include "norvlumo/entities/curves/composite_curve.h"

namespace {

// In a part white stands for no colour.
CgrPolyline ColoredPolylineOf(const KvWEdgeTess& tessellation) {
  CgrPolyline polyline = norvlumo::PolylineOf(tessellation);
  norvlumo::Paint(polyline.color, norvlumo::ColorOf(tessellation.Color));
  polyline.hasColor = polyline.color != norvlumo::kVisualWhite;
  return polyline;
}

// Gives what the curve is exactly, which another picture of it doesn't change.
norvlumo::ExactShape RemoveRecordsOfLastCreated(CCatV5Part& part) {
  auto& records = part.visualRecords;
  const auto first =
      static_cast<std::ptrdiff_t>(std::min(part.lastCreated.firstVisualRecord, records.size()));
  const auto isOwn = [&](const CgrVisualRecord& record) {
    return record.feature == static_cast<int>(part.lastCreated.feature);
  };
  norvlumo::ExactShape shape;
  if (const auto own = std::find_if(records.begin() + first, records.end(), isOwn); own != records.end()) {
    const auto& wires = own->body.wires;
    const auto& polylines = wires.empty() ? own->body.polylines : wires.front().polylines;
    if (!polylines.empty()) shape = polylines.front().shape;
  }
  records.erase(std::remove_if(records.begin() + first, records.end(), isOwn), records.end());
  return shape;
}

}  // namespace

CCatV5Part* CCurve::EmbeddingPart() const {
  return Document()->embeddedVisualization ? dynamic_cast<CCatV5Part*>(Document()) : nullptr;
}

void CCurve::Add(CgrVisualRecord record) {
  if (const CCatV5Part* part = EmbeddingPart()) {
    specId_ = part->lastCreated.feature;
    record.feature = static_cast<int>(specId_);
  }
  Document()->visualRecords.push_back(std::move(record));
}

int CCurve::SetVisualData(const KvWEdgeTess* tessellation) {
  if (tessellation == nullptr || tessellation->Coord == nullptr || tessellation->nPoints < 1) {
    return codes::kBadTessellation;
  }
  CgrPolyline polyline = ColoredPolylineOf(*tessellation);
  if (CCatV5Part* part = EmbeddingPart()) {
    polyline.shape = RemoveRecordsOfLastCreated(*part);
    polyline.elementId = part->lastCreated.geometry;
  }

  CgrVisualRecord record;
  if (polyline.points.size() == 1) {
    record = {.kind = CgrVisualRecord::kPoints,
              .color = polyline.color,
              .hasColor = polyline.hasColor,
              .point = polyline.points[0],
              .pointId = polyline.elementId};
  } else {
    record.body.wires.emplace_back().polylines.push_back(std::move(polyline));
  }
  Add(std::move(record));
  return 0;
}

int CCurve::SetVisualDataList(int count, const KvWEdgeTess* const* tessellations) {
  if (tessellations == nullptr || count < 0) return codes::kBadTessellation;
  CgrVisualRecord record;
  const CCompositeCurve3D* composite = nullptr;
  if (const CCatV5Part* part = EmbeddingPart()) {
    composite =
        dynamic_cast<CCompositeCurve3D*>(part->GetEntity(static_cast<int>(part->lastCreated.geometry)));
    if (composite == nullptr || std::ssize(composite->EdgeIds()) != count) return codes::kBadTessellation;
    record.body.elementId = composite->GeometryId();
    record.representationType = CgrVisualRecord::kCompositeCurve;
  }
  for (int i = 0; i < count; ++i) {
    if (tessellations[i] == nullptr || tessellations[i]->nPoints < 0) return codes::kBadTessellation;
    if (tessellations[i]->nPoints < 2) continue;
    if (tessellations[i]->Coord == nullptr) return codes::kBadTessellation;
    CgrPolyline& polyline = record.body.polylines.emplace_back(ColoredPolylineOf(*tessellations[i]));
    if (composite != nullptr) polyline.elementId = composite->EdgeIds()[static_cast<std::size_t>(i)];
  }
  Add(std::move(record));
  return 0;
}
