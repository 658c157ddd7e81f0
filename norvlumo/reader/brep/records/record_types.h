// Which types of records are links, curves and surfaces.
#pragma once

#include <algorithm>
#include <cstdint>

#include "norvlumo/format/geometry_types.h"
#include "norvlumo/reader/core/base/missing_values.h"

namespace norvlumo::record_type {

constexpr bool IsCurveLink(std::int32_t type) { return type >= kCurveLink && type <= kMergedCurve; }

// A curve in the parameters of a surface.
constexpr bool IsPcurve(std::int32_t type) {
  return (type >= kEdgeLine && type <= kEdgeEquCurve) || type == kEdgePolynomialCurve ||
         type == kEdgeBSplineCurve;
}

constexpr bool IsCurve(std::int32_t type) {
  constexpr std::int32_t kInSpace[] = {kLine,  kArc,       kEllipse,         kSpiral,
                                       kHelix, kProcCurve, kPolynomialCurve, kBSplineCurve};
  static_assert(std::ranges::is_sorted(kInSpace));
  return IsPcurve(type) || std::ranges::binary_search(kInSpace, type);
}

// The type of the surface that a record stands for; kNotFound for a record of something else.
constexpr std::int32_t SurfaceTypeOf(std::int32_t type) {
  constexpr std::int32_t kSurfaces[] = {
      kPlane,          kCylinder,         kCone,          kSphere,        kTorus,
      kExtrude,        kRevolve,          kSweep,         kOffsetSurface, kProcOffsetSurface,
      kFilletCR,       kBSplineSurface,   kFillet,        kDraftSurface,  kRuleSurface,
      kChamferSurface, kNonLinTrfSurface, kLinTrfSurface, kSpecSurface};
  static_assert(std::ranges::is_sorted(kSurfaces));
  if (type == kOtherSweep) return kSweep;
  if (type == kOtherSpecSurface) return kSpecSurface;
  return std::ranges::binary_search(kSurfaces, type) ? type : kNotFound;
}

}  // namespace norvlumo::record_type
