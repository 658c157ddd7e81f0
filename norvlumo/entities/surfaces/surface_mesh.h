// The tessellation of a surface of revolution that stands alone: a grid of 18 steps of the sweep, times the
// rows of its profile.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "norvlumo/entities/surfaces/analytic_surfaces.h"

namespace norvlumo {

// In a half plane through the axis. The normal is the surface's own, and has unit length.
struct ProfilePoint {
  double radius, height;
  double normalRadius, normalHeight;
};

struct RevolvedFace {
  SurfaceFrame frame;
  KvWLimit sweep;
  std::vector<ProfilePoint> profile;
  // The sides of the patch at the profile's start and end, and at those of the sweep.
  std::array<std::size_t, 4> sides;
};

RevolvedFace RevolvedFaceOf(const CylinderShape& cylinder);
RevolvedFace RevolvedFaceOf(const ConeShape& cone, bool startsAtApex);
RevolvedFace RevolvedFaceOf(const SphereShape& sphere);
RevolvedFace RevolvedFaceOf(const TorusShape& torus);

// Gives it to the sheet as a host would: the face by its number, the edges by the curves of the patch's
// sides.
void BuildVisualTessellation(const RevolvedFace& shape, FeatureEntity& sheet, int faceNumber,
                             std::span<const int> edgeCurves);

}  // namespace norvlumo
