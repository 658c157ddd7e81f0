// Lines and conics on surfaces. Their accessors answer in the natural parameters of the surface, with two
// values to a point or vector.
#pragma once

#include <optional>

#include "norvlumo/reader/brep/records/pcurve_records.h"
#include "norvlumo/reader/geometry/curves/conic.h"
#include "norvlumo/reader/geometry/curves/kv_edge.h"

// origin + t direction
class NORVLUMO_API CKvEdgeLine
    : public norvlumo::WithRecord<CKvEdge, norvlumo::EdgeLineData, norvlumo::record_type::kEdgeLine> {
public:
  using WithRecord::WithRecord;

  bool GetOrigin(double* origin) const { return CopyField(&norvlumo::EdgeLineData::origin, origin); }
  bool GetDirection(double* direction) const;

  norvlumo::ParameterRange GetBounds() const override;
  bool ProjectPoint(const double* point, double& t, double tolerance) const override;

private:
  bool EvaluateNatural(double t, CurveSide, norvlumo::EvalMode, UVDerivatives& out) const override;
  std::optional<UVBox> NaturalBox(const Range& piece) const override { return BoxOfExtremes(piece); }
};

// What arcs and ellipses on surfaces share: center + cos t first + sin t second.
class NORVLUMO_API CKvEllipticEdge : public CKvEdge {
public:
  using CKvEdge::CKvEdge;

  // False without a record or a surface, in whose spans the record states the centre.
  bool GetCenter(double* center) const;

  EvalStatus Evaluate(double t, CurveSide side, norvlumo::EvalMode mode, PointDerivatives& out) const final;

protected:
  void SetShape(const norvlumo::EdgeCenter& center, double firstRadius, double secondRadius, double angle);

private:
  using Shape = norvlumo::numerics::Ellipse<norvlumo::numerics::Vec2>;

  bool EvaluateNatural(double t, CurveSide, norvlumo::EvalMode, UVDerivatives& out) const override;
  std::optional<UVBox> NaturalBox(const Range& piece) const override;

  std::optional<Shape> shape_;
  // On a plane, where most of them lie, it is an ellipse in space too.
  std::optional<norvlumo::numerics::Ellipse<norvlumo::numerics::Vec3>> inSpace_;
};

// center + radius (cos t, sin t)
class NORVLUMO_API CKvEdgeArc
    : public norvlumo::Conic<CKvEllipticEdge, norvlumo::EdgeArcData, norvlumo::record_type::kEdgeArc> {
public:
  CKvEdgeArc(std::int32_t id, EntityContext* context, const CKvEntity* owner);

  double GetRadius() const { return Field(&norvlumo::EdgeArcData::radius); }
};

// center + (firstRadius cos t, secondRadius sin t), turned by the rotation angle
class NORVLUMO_API CKvEdgeEllipse : public norvlumo::Conic<CKvEllipticEdge, norvlumo::EdgeEllipseData,
                                                           norvlumo::record_type::kEdgeEllipse> {
public:
  CKvEdgeEllipse(std::int32_t id, EntityContext* context, const CKvEntity* owner);

  double GetFirstRadius() const { return Field(&norvlumo::EdgeEllipseData::majorRadius); }
  double GetSecondRadius() const { return Field(&norvlumo::EdgeEllipseData::minorRadius); }
  double GetRotationAngle() const { return Field(&norvlumo::EdgeEllipseData::axisAngle); }
};

// origin + t t / (2 focalParameter) firstAxis + t secondAxis
class NORVLUMO_API CKvEdgeParabola
    : public norvlumo::Conic<CKvEdge, norvlumo::EdgeParabolaData, norvlumo::record_type::kEdgeParabola> {
  using Data = norvlumo::EdgeParabolaData;

public:
  using Conic::Conic;

  bool GetOrigin(double* origin) const { return CopyField(&Data::vertex, origin); }
  bool GetFirstAxis(double* axis) const { return CopyField(&Data::axis, axis); }
  bool GetSecondAxis(double* axis) const { return CopyField(&Data::secondDirection, axis); }
  double GetFocalParameter() const { return Field(&Data::focal); }

  bool NeedsParameterConversion() const override { return true; }
  norvlumo::ParameterDerivatives FromNaturalDerivatives(
      const norvlumo::ParameterDerivatives& natural) const override;

private:
  bool EvaluateNatural(double t, CurveSide, norvlumo::EvalMode, UVDerivatives& out) const override;
  std::optional<UVBox> NaturalBox(const Range& piece) const override;
};

// center + firstRadius cosh t firstAxis + secondRadius sinh t secondAxis
class NORVLUMO_API CKvEdgeHyperbola
    : public norvlumo::Conic<CKvEdge, norvlumo::EdgeHyperbolaData, norvlumo::record_type::kEdgeHyperbola> {
  using Data = norvlumo::EdgeHyperbolaData;

public:
  using Conic::Conic;

  bool GetCenter(double* center) const { return CopyField(&Data::center, center); }
  bool GetFirstAxis(double* axis) const { return CopyField(&Data::firstAxis, axis); }
  bool GetSecondAxis(double* axis) const { return CopyField(&Data::secondAxis, axis); }
  double GetFirstRadius() const { return Field(&Data::semiAxisA); }
  double GetSecondRadius() const { return Field(&Data::semiAxisB); }

  bool NeedsParameterConversion() const override { return true; }
  norvlumo::ParameterDerivatives FromNaturalDerivatives(
      const norvlumo::ParameterDerivatives& natural) const override;

private:
  bool EvaluateNatural(double t, CurveSide, norvlumo::EvalMode, UVDerivatives& out) const override;
  std::optional<UVBox> NaturalBox(const Range& piece) const override;
};
