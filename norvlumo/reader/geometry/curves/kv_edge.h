// A curve that lies in the parameters (u, v) of a surface, as the boundaries of faces do. Its record is in
// the natural parameters of the surface; all that is answered here is in those that the surface evaluates.
#pragma once

#include <memory>
#include <optional>

#include "norvlumo/reader/geometry/curves/kv_curve.h"
#include "norvlumo/reader/geometry/surfaces/kv_surface.h"

class NORVLUMO_API CKvEdge : public CKvCurve {
public:
  CKvEdge(std::int32_t id, EntityContext* context, const CKvEntity* owner);

  bool IsOnSurface() const override { return true; }
  // It is the curve's. Null without one; every evaluation then fails.
  const CKvSurface* GetSupportSurface() const { return support_.get(); }
  // Another one.
  std::unique_ptr<CKvSurface> CreateSupportSurface() const;
  bool SupportNeedsParameterConversion() const { return support_ && support_->NeedsParameterConversion(); }

  // As their namesakes in space, with two values to a vector.
  EvalStatus EvalDerivatives2D(double t, std::int32_t order, double* out, CurveSide side = CurveSide::kAny,
                               EvalKey key = EvalKey::kNone) const;
  EvalStatus Eval2D(double t, double* point, double* first = nullptr, double* second = nullptr,
                    CurveSide side = CurveSide::kAny, EvalKey key = EvalKey::kNone) const;
  // Where there is no room for an estimate, the output is the exact derivative.
  EvalStatus EvalNumericDerivatives2D(double t, const double* range, double* first, double* second) const;
  // Of the piece between two parameters, given in either order. A failure writes nothing.
  bool GetUVBox(double t0, double t1, double& uMin, double& uMax, double& vMin, double& vMax) const;

  EvalStatus Evaluate(double t, CurveSide side, norvlumo::EvalMode mode,
                      PointDerivatives& out) const override;

protected:
  using Range = norvlumo::numerics::Range;
  using UVDerivatives = norvlumo::numerics::Derivatives<norvlumo::numerics::Vec2>;
  struct UVBox {
    Range u, v;
  };

  // Both in natural parameters. `out` comes as zeros.
  virtual bool EvaluateNatural(double t, CurveSide side, norvlumo::EvalMode mode,
                               UVDerivatives& out) const = 0;
  virtual std::optional<UVBox> NaturalBox(const Range& piece) const = 0;

  // The box of the ends of a piece, and of those parameters inside it at which u or v turns back.
  std::optional<UVBox> BoxOfExtremes(const Range& piece, std::initializer_list<double> turns = {}) const;

private:
  bool Evaluate2D(double t, CurveSide side, norvlumo::EvalMode mode, UVDerivatives& out) const;
  void ConvertByChainRule(UVDerivatives& uv) const;
  norvlumo::numerics::Vec2 FromNatural(const norvlumo::numerics::Vec2& natural, bool isIncrement) const;

  std::unique_ptr<CKvSurface> support_;
  // The support's conversion, where it is linear.
  bool isLinear_ = false;
  norvlumo::numerics::Vec2 scale_{};
  norvlumo::numerics::Vec2 shift_{};
};
