#pragma once

#include "norvlumo/session/entity.h"
#include "norvlumo/session/visual_record.h"

class CCatV5Part;

// Takes the polylines that a host has made of a curve. In a CGR document they are all there is of it; in a
// part that holds its tessellation they show the point or curve that was created last.
class CCurve : public CCatV5Entity {
public:
  explicit CCurve(CCatiaV5File& document) : CCatV5Entity(document, norvlumo::EntityType::kNone) {}

  // Each gives 0, or -5006 for what lacks its points. A single point is shown as a point.
  int SetVisualData(const KvWEdgeTess* tessellation);
  // In a part, one for each segment of a composite curve.
  int SetVisualDataList(int count, const KvWEdgeTess* const* tessellations);

private:
  // Null unless the document is a part that holds its tessellation.
  CCatV5Part* EmbeddingPart() const;
  void Add(CgrVisualRecord record);
};
