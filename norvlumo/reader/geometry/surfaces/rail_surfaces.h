// Surfaces between two rails, which are quintic Hermite curves of u over the same breakpoints. Coefficients
// of a span are six values, of ascending powers of the local parameter.
#pragma once

#include <vector>

#include "norvlumo/reader/brep/records/rail_surface_records.h"
#include "norvlumo/reader/geometry/surfaces/kv_surface.h"
#include "norvlumo/reader/geometry/with_record.h"

class NORVLUMO_API CKvRailSurface : public CKvSurface {
public:
  CKvRailSurface(std::int32_t id, EntityContext* context, const CKvEntity* owner);

  // The spans that LocateSpanU finds, although GetSpanCountU is 1.
  std::int32_t GetRailSpanCount() const;
  std::int32_t LocateRailSpan(double u, double& local) const { return LocateSpanU(u, local); }
  double RailSpanToGlobal(double local, std::int32_t span) const { return SpanToGlobalU(local, span); }
  // The breakpoints, each as often as its multiplicity tells; none for one above 29. The count is -1
  // without a record.
  std::vector<double> GetKnots() const;
  std::int64_t GetKnotCount() const;

  norvlumo::ParameterRange GetUBounds() const override;
  norvlumo::ParameterRange GetVBounds() const override;
  norvlumo::SpanTable SpansU() const override;

protected:
  // Of the quantities from `first` on.
  bool GetSpanCoefficients(std::int32_t span, std::size_t first,
                           std::initializer_list<double*> outputs) const;

private:
  const norvlumo::RailSurface* rails_;
};

// Arcs from the rail C1 at v = 0 to the rail C2, about the centre C3. Where the angle between them
// vanishes, the section is the point of C1.
class NORVLUMO_API CKvFilletCR : public norvlumo::WithRecord<CKvRailSurface, norvlumo::FilletCRRecordStruct,
                                                             norvlumo::record_type::kFilletCR> {
  using Data = norvlumo::FilletCRRecordStruct;

public:
  enum class Section : std::int32_t { kUnknown = -1, kRound, kRailsMeet, kNoStoredAngle, kNoRailAngle };

  using WithRecord::WithRecord;

  bool GetC1SpanCoefficients(std::int32_t span, double* x, double* y, double* z) const {
    return GetSpanCoefficients(span, Data::kFirstRail, {x, y, z});
  }
  bool GetC2SpanCoefficients(std::int32_t span, double* x, double* y, double* z) const {
    return GetSpanCoefficients(span, Data::kSecondRail, {x, y, z});
  }
  bool GetC3SpanCoefficients(std::int32_t span, double* x, double* y, double* z) const {
    return GetSpanCoefficients(span, Data::kCenter, {x, y, z});
  }
  bool GetAngleSpanCoefficients(std::int32_t span, double* angle) const {
    return GetSpanCoefficients(span, Data::kAngle, {angle});
  }
  // The v of the rail C2 in documents up to V5R28.
  double GetVScale() const { return data_ ? data_->vLength : 0; }
  bool GetModeFlag() const { return data_ && data_->mode == 1; }

  // Angles count as none below a hundredth of the tolerance.
  Section ClassifySection(double u, double tolerance) const;
  // With an elliptic section where the rails do not lie on the arc that the record describes. The
  // derivatives in u hold the plane and the ellipse of the section fixed.
  EvalStatus EvalSectionConic(double u, double v, double* point, double* su = nullptr, double* sv = nullptr,
                              double* suu = nullptr, double* suv = nullptr, double* svv = nullptr) const;

  // Wider than the bounds by 1 at each end.
  bool GetURange(double& minimum, double& maximum) const override;
  EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant side, norvlumo::EvalMode mode,
                      PointDerivatives& out) const override;
};

// Straight lines from the rail CA to the rail CB.
class NORVLUMO_API CKvRuleSurface
    : public norvlumo::WithRecord<CKvRailSurface, norvlumo::RuleSurfaceRecordStruct,
                                  norvlumo::record_type::kRuleSurface> {
public:
  using WithRecord::WithRecord;

  bool GetCASpanCoefficients(std::int32_t span, double* x, double* y, double* z) const {
    return GetSpanCoefficients(span, norvlumo::RailSurface::kFirstRail, {x, y, z});
  }
  bool GetCBSpanCoefficients(std::int32_t span, double* x, double* y, double* z) const {
    return GetSpanCoefficients(span, norvlumo::RailSurface::kSecondRail, {x, y, z});
  }
  // The v of the two rails.
  double GetRulingStart() const { return data_ ? data_->ruling.start : 0; }
  double GetRulingEnd() const { return data_ ? data_->ruling.end : 0; }

  bool GetURange(double& minimum, double& maximum) const override;
  EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant side, norvlumo::EvalMode mode,
                      PointDerivatives& out) const override;
};
