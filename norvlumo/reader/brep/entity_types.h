// What CKvEntity::GetType answers. Points (10 to 12), curves (100 to 170), surfaces (200 to 251) and clouds
// (400 to 420) answer the type of their record.
#pragma once

#include <cstdint>

#include "norvlumo/reader/brep/records/record_types.h"

namespace norvlumo::entity_type {

enum : std::int32_t {
  kPointGroup = 1,
  kCurveGroup = 2,
  kSurfaceGroup = 3,
  kSolidGroup = 4,
  kCompoundGroup = 5,
  kNode = 6,  // of the feature tree, as are 4000 to 4003
  kFilter = 8,
  kAxis = 9,
  kCell = 1000,  // plus the type of the curve for a segment, of the surface for a face
  kCloud = 1180,
  kCompositeCurve = 1181,
  kLoop = 1190,
  kSkin = 1300,
  kBody = 1310,
  kSolid = 1320,
  kPart = 5000,
};

constexpr bool IsGroup(std::int32_t type) { return type >= kPointGroup && type <= kCompoundGroup; }
constexpr bool IsSegment(std::int32_t type) { return type > kCell && record_type::IsCurve(type - kCell); }
constexpr bool IsFace(std::int32_t type) {
  return type > kCell && record_type::SurfaceTypeOf(type - kCell) != kNotFound;
}

}  // namespace norvlumo::entity_type
