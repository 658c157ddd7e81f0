// Geometry that tolerances refer to and no cell carries: the axis of a cylinder, a median plane, a thread.
// A question for several values hands out those that there are, also where it fails for one. Codes are handed
// out as they are stored: GetName has the word for what it is, such as "Cylinder Axis".
#pragma once

#include "norvlumo/reader/annotations/tps_shape.h"

class NORVLUMO_API CKvTPSConstructionGeometry : public CKvTPSShape {
public:
  using CKvTPSShape::CKvTPSShape;

  CKv_ERROR GetVisibility(bool& isShown) const;
  CKv_ERROR GetGeomType(std::int32_t& code) const;
  CKv_ERROR GetRepresentedTTRS(Surface& surface) const;
};

class NORVLUMO_API CKvTPSCGPoint final : public CKvTPSConstructionGeometry {
public:
  using CKvTPSConstructionGeometry::CKvTPSConstructionGeometry;
  CKv_ERROR GetPosition(std::array<double, 3>& position) const;
};

class NORVLUMO_API CKvTPSCGLine final : public CKvTPSConstructionGeometry {
public:
  using CKvTPSConstructionGeometry::CKvTPSConstructionGeometry;
  CKv_ERROR GetStartAndEnd(Parameter& start, Parameter& end) const;
};

class NORVLUMO_API CKvTPSCGCircle final : public CKvTPSConstructionGeometry {
public:
  using CKvTPSConstructionGeometry::CKvTPSConstructionGeometry;
  CKv_ERROR GetAssociatedPlane(Shape& plane) const;
};

class NORVLUMO_API CKvTPSCGCylinder final : public CKvTPSConstructionGeometry {
public:
  using CKvTPSConstructionGeometry::CKvTPSConstructionGeometry;
  CKv_ERROR GetStartAndEnd(Parameter& start, Parameter& end) const;
  CKv_ERROR GetReferencedTTRS(Surface& surface) const;
  // Of the thread behind it; -1 without one, and where it is not wanted. In a product this opens a part.
  CKv_ERROR GetThreadPitch(double& pitch, bool& isStandard, bool isPitchWanted) const;
};

class NORVLUMO_API CKvTPSCGPlane final : public CKvTPSConstructionGeometry {
public:
  using CKvTPSConstructionGeometry::CKvTPSConstructionGeometry;
  CKv_ERROR GetAngle(Parameter& angle) const;
  CKv_ERROR GetRotation(Parameter& rotation) const;
  CKv_ERROR GetLimits(Parameter& up, Parameter& down, Parameter& left, Parameter& right) const;
  CKv_ERROR GetPlaneType(std::int32_t& code) const;
  CKv_ERROR GetOffsetDefinition(Surface& reference, Parameter& offset, std::int32_t& direction) const;
  CKv_ERROR GetReferences(Surface& first, Surface& second) const;
  CKv_ERROR GetDiameter(Parameter& diameter) const;
  CKv_ERROR GetDiameters(Parameter& diameter, Parameter& up, Parameter& down) const;
};

class NORVLUMO_API CKvTPSCGThread final : public CKvTPSConstructionGeometry {
public:
  // In millimetres.
  struct Geometry {
    std::array<double, 3> origin{};
    std::array<double, 6> frame{};  // two directions across the axis
    double diameter = 0;
    double depth = 0;
  };
  using CKvTPSConstructionGeometry::CKvTPSConstructionGeometry;

  CKv_ERROR GetFirstComponent(Shape& component) const { return GetComponent(18, component); }
  CKv_ERROR GetSecondComponent(Shape& component) const { return GetComponent(19, component); }
  CKv_ERROR GetThirdComponent(Shape& component) const { return GetComponent(25, component); }
  // In a product this opens the part that has the thread.
  CKv_ERROR GetThreadGeometry(Geometry& geometry) const;
  // Of the thread behind it; -1 without one, and where it is not wanted. In a product this opens a part.
  CKv_ERROR GetThreadPitch(double& pitch, bool& isStandard, bool isPitchWanted) const;

private:
  CKv_ERROR GetComponent(std::int32_t geomType, Shape& component) const;
};

class NORVLUMO_API CKvTPSCGExtendedCylinder final : public CKvTPSConstructionGeometry {
public:
  using CKvTPSConstructionGeometry::CKvTPSConstructionGeometry;
  CKv_ERROR GetReferencePlaneTTRS(Surface& surface) const;
  CKv_ERROR GetRepresentedSurface(Surface& surface) const;
  CKv_ERROR GetOffset(Parameter& offset) const;
  CKv_ERROR GetLength(Parameter& length) const;
  // Of the cylinder alone, and from its reference plane.
  CKv_ERROR GetBasicDimensions(Shape& own, Shape& relative) const;
};
