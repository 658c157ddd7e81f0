// Points, lines, arcs and ellipses of a drawing view: from a record of the geometry, or without one from the
// "DataBloc" of a sketch element. Angles are radians, counter-clockwise. An item without usable data answers
// CKV_VALUE_MISSING and writes nothing; a box that is refused, CKV_NOTHING.
#pragma once

#include <optional>

#include "norvlumo/reader/core/container/entity_record.h"
#include "norvlumo/reader/drawing/drw_entity.h"

class NORVLUMO_API CKvDrw2DPoint final : public CKvDrwGeomEntity {
public:
  CKvDrw2DPoint(const Source& source, const EntityRecord* record);

  CKv_ERROR GetPoint(DrwPoint& point) const;
  // Refused for a coordinate of 1,000,000 or more.
  CKv_ERROR GetBoundingBox(DrwBox& box) const;

private:
  std::optional<DrwPoint> point_;
};

// origin + t direction
class NORVLUMO_API CKvDrw2DLine final : public CKvDrw2DCurve {
public:
  CKvDrw2DLine(const Source& source, const EntityRecord* record);

  CKv_ERROR GetOrigin(DrwPoint& origin) const;
  CKv_ERROR GetDirection(DrwPoint& direction) const;
  // The start may be the greater.
  CKv_ERROR GetStartParameter(double& t) const override;
  CKv_ERROR GetEndParameter(double& t) const override;
  // Refused for a line that starts 1,000,000 or more from its origin: those without ends run from -1,000,000
  // to 1,000,000.
  CKv_ERROR GetBoundingBox(DrwBox& box) const;

private:
  struct Shape {
    DrwPoint origin, direction;
    double start, end;
  };
  CKv_ERROR EvaluateJet(double t, int order, Jet& jet) const override;

  std::optional<Shape> shape_;
};

// center + a cos t u + b sin t v, where u is turned against the x axis, and v lies to its left. The end of a
// sketched arc comes after its start, a full turn for a whole circle or ellipse.
class NORVLUMO_API CKvDrw2DConic : public CKvDrw2DCurve {
public:
  CKv_ERROR GetCenter(DrwPoint& center) const;
  // These are the parameters. CKV_WRONG_VALUE for a record of radius 0, which has none.
  CKv_ERROR GetStartAngle(double& angle) const;
  CKv_ERROR GetEndAngle(double& angle) const;
  CKv_ERROR GetStartParameter(double& t) const final { return GetStartAngle(t); }
  CKv_ERROR GetEndParameter(double& t) const final { return GetEndAngle(t); }
  // Between an angle and the length that records store for it. 0 where there is none.
  double ParameterFromAngle(double angle) const;
  double AngleFromParameter(double parameter) const;
  CKv_ERROR GetBoundingBox(DrwBox& box) const;

protected:
  struct Shape {
    DrwPoint center;
    double a, b, rotation;
    double start, end;
    double lengthOfRadian;
  };
  using CKvDrw2DCurve::CKvDrw2DCurve;

  std::optional<Shape> shape_;

private:
  CKv_ERROR EvaluateJet(double t, int order, Jet& jet) const final;
};

// Its angles count from the x axis.
class NORVLUMO_API CKvDrw2DArc final : public CKvDrw2DConic {
public:
  CKvDrw2DArc(const Source& source, const EntityRecord* record);

  CKv_ERROR GetRadius(double& radius) const;
};

class NORVLUMO_API CKvDrw2DEllipse final : public CKvDrw2DConic {
public:
  CKvDrw2DEllipse(const Source& source, const EntityRecord* record);

  CKv_ERROR GetSemiAxisX(double& a) const;
  CKv_ERROR GetSemiAxisY(double& b) const;
  CKv_ERROR GetRotationAngle(double& angle) const;
};
