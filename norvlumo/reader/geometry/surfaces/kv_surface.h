// A surface of a part. Evaluations, bounds and spans use the parameters (u, v); the document's points and
// edge curves refer to the natural ones. A bound that cannot be had is -1e38. Outputs that are pointers may
// be null. The normal of a surface is Su x Sv.
#pragma once

#include <cstdint>
#include <optional>

#include "norvlumo/numerics/derivatives.h"
#include "norvlumo/reader/brep/kv_entity.h"
#include "norvlumo/reader/brep/records/record_values.h"
#include "norvlumo/reader/geometry/evaluation.h"
#include "norvlumo/reader/geometry/span_table.h"

struct UvBox;

class NORVLUMO_API CKvSurface : public CKvEntity {
public:
  using PointDerivatives = norvlumo::numerics::Derivatives<norvlumo::numerics::Vec3>;
  enum class TransformKind : std::int32_t { kIdentity, kShift, kOneScale, kTwoScales, kNotLinear };

  using CKvEntity::CKvEntity;

  // Writes the derivatives taken i <= orderU times in u and j <= orderV times in v, with i running fastest.
  // The triangle, for equal orders n, leaves out those with i + j > n. A failure other than of the orders
  // writes zeros. B-splines stop at both ends of their knots, fillets and ruled surfaces at the far one.
  EvalStatus EvalDerivatives(double u, double v, std::int32_t orderU, std::int32_t orderV, double* out,
                             bool triangular = false, Quadrant side = Quadrant::kAny,
                             EvalKey key = EvalKey::kNone) const;
  // Continues the end pieces, except of B-splines above degree 1. With kThirdDerivative, `suuvv` has room
  // for the orders (2, 2), (3, 0), (0, 3), (3, 1), (1, 3), (3, 2), (2, 3), (3, 3). A failure writes nothing.
  EvalStatus Eval(double u, double v, double* point, double* su = nullptr, double* sv = nullptr,
                  double* suu = nullptr, double* suv = nullptr, double* svv = nullptr, double* suuv = nullptr,
                  double* suvv = nullptr, double* suuvv = nullptr, Quadrant side = Quadrant::kAny,
                  EvalKey key = EvalKey::kNone) const;
  std::optional<Coordinates> PointAt(double u, double v) const;
  // Derivatives by differences of points inside a box (u min, u max, v min, v max; null for the ranges).
  // Without room for an estimate, the first five are the exact ones, and the others stay as they are.
  EvalStatus EvalRobust(double u, double v, const double* box, double* su, double* sv, double* suu = nullptr,
                        double* suv = nullptr, double* svv = nullptr, double* suuv = nullptr,
                        double* suvv = nullptr, double* suuvv = nullptr) const;

  // A face may reach beyond the bounds of its surface.
  double GetUMin() const { return GetUBounds().start; }
  double GetUMax() const { return GetUBounds().end; }
  double GetVMin() const { return GetVBounds().start; }
  double GetVMax() const { return GetVBounds().end; }
  virtual norvlumo::ParameterRange GetUBounds() const = 0;
  virtual norvlumo::ParameterRange GetVBounds() const = 0;
  // Where the surface is defined, ascending. False, with -1e7 and 1e7, where that is everywhere.
  virtual bool GetURange(double& minimum, double& maximum) const;
  virtual bool GetVRange(double& minimum, double& maximum) const;
  virtual bool IsClosedU() const { return false; }
  virtual bool IsClosedV() const { return false; }
  // That of the face that owns the surface.
  bool GetOwnerUVBox(UvBox& box) const;

  // An increment is a difference of parameters or a derivative: it is scaled, but not shifted.
  virtual double ToNaturalU(double u, bool /*isIncrement*/ = false) const { return u; }
  virtual double ToNaturalV(double v, bool /*isIncrement*/ = false) const { return v; }
  virtual double FromNaturalU(double u, bool /*isIncrement*/ = false) const { return u; }
  virtual double FromNaturalV(double v, bool /*isIncrement*/ = false) const { return v; }
  // False does not promise the identity: cylinders, spheres and tori answer it whatever their scales.
  virtual bool NeedsParameterConversion() const { return false; }
  // parameter = scale * natural + offset, fitted to the bounds. Empty bounds give kNotLinear.
  TransformKind GetParameterTransform(double& uScale, double& uOffset, double& vScale, double& vOffset) const;

  // As for curves. Only B-spline surfaces, and those that they carry, count more than one span.
  virtual std::int32_t GetSpanCountU() const { return 1; }
  virtual std::int32_t GetSpanCountV() const { return 1; }
  std::int32_t LocateSpanU(double u, double& local) const;
  std::int32_t LocateSpanV(double v, double& local) const;
  double SpanToGlobalU(double local, std::int32_t span) const;
  double SpanToGlobalV(double local, std::int32_t span) const;
  std::int32_t SpanToKnotIndexU(std::int32_t span) const;
  std::int32_t SpanToKnotIndexV(std::int32_t span) const;

  // For the library. The one evaluator of a class fills the orders of `out`, which comes as zeros.
  virtual EvalStatus Evaluate(const norvlumo::numerics::Vec2& at, Quadrant side, norvlumo::EvalMode mode,
                              PointDerivatives& out) const = 0;
  virtual norvlumo::SpanTable SpansU() const { return norvlumo::SpanTable(); }
  virtual norvlumo::SpanTable SpansV() const { return norvlumo::SpanTable(); }
  // Only that of u can be other than linear: it may be that of a profile.
  virtual bool HasLinearConversion() const { return true; }
  virtual norvlumo::ParameterDerivatives FromNaturalUDerivatives(
      const norvlumo::ParameterDerivatives& natural) const;

protected:
  // For the ranges: writes the bounds in ascending order, each moved outwards by the margin.
  static bool WriteRange(const norvlumo::ParameterRange& bounds, double margin, double& minimum,
                         double& maximum);
};

namespace norvlumo {

inline std::optional<numerics::Vec3> SurfacePoint(const CKvSurface& surface, double u, double v) {
  const auto point = surface.PointAt(u, v);
  return point ? std::optional(numerics::ToVec3(*point)) : std::nullopt;
}

}  // namespace norvlumo
