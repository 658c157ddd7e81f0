// Images of a support under a map of space. A transform is twelve values: the images of the three axes,
// then that of the origin.
#pragma once

#include "norvlumo/reader/brep/records/derived_surface_records.h"
#include "norvlumo/reader/geometry/surfaces/carried_surfaces.h"
#include "norvlumo/reader/geometry/with_record.h"

class NORVLUMO_API CKvLinTrfSurface
    : public norvlumo::WithRecord<CKvImageSurface, norvlumo::LinTrfRecordStruct,
                                  norvlumo::record_type::kLinTrfSurface> {
public:
  using WithRecord::WithRecord;

  bool GetTransform(double* transform) const;

  norvlumo::ParameterRange GetUBounds() const override;
  norvlumo::ParameterRange GetVBounds() const override;
  EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant side, norvlumo::EvalMode mode,
                      PointDerivatives& out) const override;
};

// A bend: the first transform, then (x, y, z) to (x cos k y, x sin k y, z), then the second transform.
class NORVLUMO_API CKvNonLinTrfSurface
    : public norvlumo::WithRecord<CKvImageSurface, norvlumo::NonLinTrfRecordStruct,
                                  norvlumo::record_type::kNonLinTrfSurface> {
public:
  using WithRecord::WithRecord;

  // The k above.
  bool GetWrapFactor(double& factor) const;
  bool GetFirstTransform(double* transform) const;
  bool GetSecondTransform(double* transform) const;

  norvlumo::ParameterRange GetUBounds() const override;
  norvlumo::ParameterRange GetVBounds() const override;
  EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant side, norvlumo::EvalMode mode,
                      PointDerivatives& out) const override;
};
