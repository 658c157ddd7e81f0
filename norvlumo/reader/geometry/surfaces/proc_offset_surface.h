// The support, moved by a distance along its unit normal. Where the support has no normal, as at a pole, the
// offset takes the one that is met nearby.
#pragma once

#include "norvlumo/reader/brep/records/derived_surface_records.h"
#include "norvlumo/reader/geometry/surfaces/carried_surfaces.h"
#include "norvlumo/reader/geometry/with_record.h"

class NORVLUMO_API CKvProcOffsetSurface
    : public norvlumo::WithRecord<CKvImageSurface, norvlumo::ProcOffsetSurfaceData,
                                  norvlumo::record_type::kProcOffsetSurface> {
public:
  using WithRecord::WithRecord;

  // Positive on the side of Su x Sv.
  double GetOffsetDistance() const { return Field(&norvlumo::ProcOffsetSurfaceData::distance); }

  norvlumo::ParameterRange GetUBounds() const override;
  norvlumo::ParameterRange GetVBounds() const override;
  EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant side, norvlumo::EvalMode mode,
                      PointDerivatives& out) const override;
};
