// Circles, ellipses and their arcs.
#pragma once

#include "norvlumo/entities/curves/wire_entity.h"

namespace norvlumo {

class ConicEntity : public WireEntity {
public:
  using WireEntity::WireEntity;

  // Gives the geometry id, or the code of what is wrong with the curve.
  int Create(const ConicCurve& curve, const char* name);
  AnnotationAnchors Anchors() const override;

protected:
  ConicCurve curve_;

private:
  std::uint32_t CreateGeometryObjects(GeometryRecords& records) override;
  bool BuildVisualData(CgrVisualRecord& record) const override;
};

}  // namespace norvlumo

class CCircle3D : public norvlumo::ConicEntity {
public:
  explicit CCircle3D(CCatV5Part& part, std::optional<int> body = {});

  // Gives the geometry id of the line; -5211 for a type or reference direction that tells none.
  int SetAxisLine(const KvWAxisLine& axis, const char* name);
};

class CEllipse3D : public norvlumo::ConicEntity {
public:
  explicit CEllipse3D(CCatV5Part& part, std::optional<int> body = {});
};
