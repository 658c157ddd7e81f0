// Surfaces that tell how a face was made, while another one, their support, has its geometry. They answer
// as the support does; without one, numbers are 0 and evaluations fail.
#pragma once

#include <memory>

#include "norvlumo/reader/geometry/surfaces/kv_surface.h"

class NORVLUMO_API CKvDummySurface : public CKvSurface {
public:
  CKvDummySurface(std::int32_t id, EntityContext* context, const CKvEntity* owner);

  // It has the owner of this surface. Null without one.
  std::unique_ptr<CKvSurface> GetSupportSurface() const;
  // Visits this surface, and within it the support. 0 without a visitor or a support.
  std::int32_t Traverse() override;

  norvlumo::ParameterRange GetUBounds() const override;
  norvlumo::ParameterRange GetVBounds() const override;
  bool GetURange(double& minimum, double& maximum) const override;
  bool GetVRange(double& minimum, double& maximum) const override;
  bool IsClosedU() const override { return support_ && support_->IsClosedU(); }
  bool IsClosedV() const override { return support_ && support_->IsClosedV(); }
  double ToNaturalU(double u, bool isIncrement = false) const override;
  double ToNaturalV(double v, bool isIncrement = false) const override;
  double FromNaturalU(double u, bool isIncrement = false) const override;
  double FromNaturalV(double v, bool isIncrement = false) const override;
  bool NeedsParameterConversion() const override { return support_ && support_->NeedsParameterConversion(); }
  std::int32_t GetSpanCountU() const override { return support_ ? support_->GetSpanCountU() : 0; }
  std::int32_t GetSpanCountV() const override { return support_ ? support_->GetSpanCountV() : 0; }

  EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant side, norvlumo::EvalMode mode,
                      PointDerivatives& out) const override;
  norvlumo::SpanTable SpansU() const override;
  norvlumo::SpanTable SpansV() const override;
  bool HasLinearConversion() const override { return !support_ || support_->HasLinearConversion(); }
  norvlumo::ParameterDerivatives FromNaturalUDerivatives(
      const norvlumo::ParameterDerivatives& natural) const override;

protected:
  const std::unique_ptr<CKvSurface> support_;
};

// One that moves the points of its support. It has bounds of its own, counts one span, and is visited alone.
class NORVLUMO_API CKvImageSurface : public CKvDummySurface {
public:
  using CKvDummySurface::CKvDummySurface;

  std::int32_t Traverse() override;
  std::int32_t GetSpanCountU() const override { return 1; }
  std::int32_t GetSpanCountV() const override { return 1; }
};

class NORVLUMO_API CKvSweep : public CKvDummySurface {
public:
  using CKvDummySurface::CKvDummySurface;
  std::int32_t GetType() const override;
};

// Its support is the surface after the offset.
class NORVLUMO_API CKvOffsetSurface : public CKvDummySurface {
public:
  using CKvDummySurface::CKvDummySurface;
  std::int32_t GetType() const override;
};

// Where it has breakpoints, its support is a CKvRailSurface, whose GetKnots tells them.
class NORVLUMO_API CKvFillet : public CKvDummySurface {
public:
  using CKvDummySurface::CKvDummySurface;
  std::int32_t GetType() const override;

  // The radius; -1e38 where it varies.
  double GetConstantValue() const;
};

class NORVLUMO_API CKvDraftSurface : public CKvDummySurface {
public:
  using CKvDummySurface::CKvDummySurface;
  std::int32_t GetType() const override;
};

class NORVLUMO_API CKvChamferSurface : public CKvDummySurface {
public:
  using CKvDummySurface::CKvDummySurface;
  std::int32_t GetType() const override;
};

class NORVLUMO_API CKvSpecSurface : public CKvDummySurface {
public:
  using CKvDummySurface::CKvDummySurface;
  std::int32_t GetType() const override;
};
