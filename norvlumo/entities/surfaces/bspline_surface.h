#pragma once

#include "norvlumo/entities/surfaces/surface.h"

class CBSplineSurface : public norvlumo::SurfaceEntity {
public:
  explicit CBSplineSurface(CCatV5Part& part) : SurfaceEntity(part, norvlumo::EntityType::kBSplineSurface) {}

  // The net has a row of points along v for each position in u. Gives the id, or the code of what is wrong.
  int Create(const norvlumo::HostKnots& u, const norvlumo::HostKnots& v, int pointCount,
             const KvWVector* points, const double* weights);
  KvWLimit SpanStart(int u, int v) const override;

private:
  std::vector<double> uKnots_, vKnots_;
};
