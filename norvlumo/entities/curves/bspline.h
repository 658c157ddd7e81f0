#pragma once

#include "norvlumo/entities/curves/wire_entity.h"

class CBSpline : public norvlumo::WireEntity {
public:
  explicit CBSpline(CCatV5Part& part, std::optional<int> body = {});

  // Gives the geometry id, or the code of what is wrong with the curve.
  int Create(const norvlumo::HostSpline& spline, const char* name);
  norvlumo::AnnotationAnchors Anchors() const override;

private:
  std::uint32_t CreateGeometryObjects(norvlumo::GeometryRecords& records) override;

  const norvlumo::HostSpline* spline_ = nullptr;  // the caller's, while the curve is created
  KvWVector firstPoint_;
};
