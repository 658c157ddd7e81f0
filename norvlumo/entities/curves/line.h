#pragma once

#include "norvlumo/entities/curves/wire_entity.h"

// A finite line, or one without end in one or both directions.
class CLine3D : public norvlumo::WireEntity {
public:
  explicit CLine3D(CCatV5Part& part, std::optional<int> body = {});

  // Each gives the geometry id, or -1: for a line without a direction, or when the part has no such body.
  int Create(const KvWVector& start, const KvWVector& end, const char* name);
  int CreateInfinite(const KvWVector& point, const KvWVector& direction, KvW_InfiniteLineType type,
                     const char* name);

  const norvlumo::LineCurve& GetCurveData() const { return curve_; }
  norvlumo::AnnotationAnchors Anchors() const override;

private:
  std::uint32_t CreateGeometryObjects(norvlumo::GeometryRecords& records) override;
  bool BuildVisualData(CgrVisualRecord& record) const override;

  norvlumo::LineCurve curve_;
  std::optional<KvW_InfiniteLineType> infinite_;
};
