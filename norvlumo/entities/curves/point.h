#pragma once

#include "norvlumo/entities/feature_entity.h"

class CPoint3D : public norvlumo::FeatureEntity {
public:
  explicit CPoint3D(CCatV5Part& part, std::optional<int> body = {});

  // Gives the geometry id; -1 when the part has no such body.
  int Create(const KvWVector& point, const char* name);

  norvlumo::AnnotationAnchors Anchors() const override { return {.point = {{point_, {}}}}; }

private:
  std::uint32_t CreateGeometryObjects(norvlumo::GeometryRecords& records) override;
  std::vector<norvlumo::AttributeCell> TakeCells() override;
  bool BuildVisualData(CgrVisualRecord& record) const override;

  KvWVector point_;
};
