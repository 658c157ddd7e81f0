// Surfaces of revolution. Angles are radians; the sweep runs about the z axis from the x axis on. Each Create
// gives the id of the surface or, when it stands alone, of its sheet; or the code of what is wrong.
#pragma once

#include "norvlumo/entities/surfaces/surface.h"

namespace norvlumo {

struct SurfaceFrame {
  KvWVector origin, x, y, z;
};

struct CylinderShape {
  KvWPlane plane;
  double radius;
  KvWLimit sweep, lengths;
};

struct ConeShape {
  SurfaceFrame frame;
  double slantAngle;  // between its side and its axis
  double radius;      // at length 0
  KvWLimit sweep, lengths;
};

struct SphereShape {
  SurfaceFrame frame;
  double radius;
  KvWLimit sweep, latitudes;
};

struct TorusShape {
  SurfaceFrame frame;
  double radius, tubeRadius;
  KvWLimit sweep, tubeAngles;
  bool isCore;  // of a tube that crosses the axis: the part beyond it
};

}  // namespace norvlumo

class CCylindricalSurface : public norvlumo::SurfaceEntity {
public:
  explicit CCylindricalSurface(CCatV5Part& part, std::optional<int> body = {})
      : SurfaceEntity(part, norvlumo::EntityType::kCylindricalSurface, body) {}
  const char* HandleClass() const override { return "CKvWCylindricalSurface"; }
  int Create(norvlumo::CylinderShape cylinder, bool standsAlone, const char* name);
};

class CConicalSurface : public norvlumo::SurfaceEntity {
public:
  explicit CConicalSurface(CCatV5Part& part, std::optional<int> body = {})
      : SurfaceEntity(part, norvlumo::EntityType::kConicalSurface, body) {}
  const char* HandleClass() const override { return "CKvWConicalSurface"; }
  int Create(norvlumo::ConeShape cone, bool standsAlone, const char* name);
};

class CSphericalSurface : public norvlumo::SurfaceEntity {
public:
  explicit CSphericalSurface(CCatV5Part& part, std::optional<int> body = {})
      : SurfaceEntity(part, norvlumo::EntityType::kSphericalSurface, body) {}
  const char* HandleClass() const override { return "CKvWSphericalSurface"; }
  int Create(const norvlumo::SphereShape& sphere, bool standsAlone, const char* name);
};

class CToroidalSurface : public norvlumo::SurfaceEntity {
public:
  explicit CToroidalSurface(CCatV5Part& part, std::optional<int> body = {})
      : SurfaceEntity(part, norvlumo::EntityType::kToroidalSurface, body) {}
  const char* HandleClass() const override { return "CKvWToroidalSurface"; }
  int Create(const norvlumo::TorusShape& torus, bool standsAlone, const char* name);
};
