#pragma once

#include "norvlumo/entities/surfaces/surface.h"

// origin + u * uVector + v * vVector, with the vectors as the host gave them.
class CPlanarSurface : public norvlumo::SurfaceEntity {
public:
  explicit CPlanarSurface(CCatV5Part& part, std::optional<int> body = {})
      : SurfaceEntity(part, norvlumo::EntityType::kPlanarSurface, body) {}
  const char* HandleClass() const override { return "CKvWPlanarSurface"; }

  // Gives the id of the plane; for a datum plane, which carries no faces of its host's, that of its body.
  int Create(const KvWPlane& plane, bool isDatum = false, const char* name = nullptr);
};
