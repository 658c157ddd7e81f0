// Geometry that tolerances refer to and no cell carries: the axis of a cylinder, a median plane, a thread.
#pragma once

#include "norvlumo/reader/annotations/tps_shape.h"

class NORVLUMO_API CKvTPSConstructionGeometry : public CKvTPSShape {
public:
  using Parameter = std::unique_ptr<CKvUserParameter>;
  using Surface = std::unique_ptr<CKvUserSurface>;
  using CKvTPSShape::CKvTPSShape;

  CKv_ERROR GetVisibility(bool& isShown) const;
  CKv_ERROR GetGeomType(std::int32_t& code) const;
  CKv_ERROR GetRepresentedTTRS(Surface& surface) const { return Read("RepresentedTTRS", surface); }

protected:
  CKv_ERROR Read(const char* name, Parameter& parameter) const;
  CKv_ERROR Read(const char* name, Surface& surface) const;
  // Every failure is CKV_NOTHING.
  template <typename Value>
  CKv_ERROR ReadPlainly(const char* name, Value& value) const {
    return Read(name, value) == CKV_DONE ? CKV_DONE : CKV_NOTHING;
  }
  static CKv_ERROR FirstFailure(std::initializer_list<CKv_ERROR> statuses);
};

class NORVLUMO_API CKvTPSCGPoint final : public CKvTPSConstructionGeometry {
public:
  using CKvTPSConstructionGeometry::CKvTPSConstructionGeometry;
  CKv_ERROR GetPosition(std::array<double, 3>& position) const;
};

class NORVLUMO_API CKvTPSCGLine final : public CKvTPSConstructionGeometry {
public:
  using CKvTPSConstructionGeometry::CKvTPSConstructionGeometry;
  CKv_ERROR GetStartAndEnd(Parameter& start, Parameter& end) const {
    return FirstFailure({Read("End", end), Read("Start", start)});
  }
};

class NORVLUMO_API CKvTPSCGCircle final : public CKvTPSConstructionGeometry {
public:
  using CKvTPSConstructionGeometry::CKvTPSConstructionGeometry;
  CKv_ERROR GetAssociatedPlane(Shape& plane) const;
};

class NORVLUMO_API CKvTPSCGCylinder final : public CKvTPSConstructionGeometry {
public:
  using CKvTPSConstructionGeometry::CKvTPSConstructionGeometry;
  CKv_ERROR GetStartAndEnd(Parameter& start, Parameter& end) const {
    return FirstFailure({Read("End", end), Read("Start", start)});
  }
  CKv_ERROR GetReferencedTTRS(Surface& surface) const { return Read("ReferencedTTRS", surface); }
};

class NORVLUMO_API CKvTPSCGPlane final : public CKvTPSConstructionGeometry {
public:
  using CKvTPSConstructionGeometry::CKvTPSConstructionGeometry;
  CKv_ERROR GetAngle(Parameter& angle) const { return ReadPlainly("Angle", angle); }
  CKv_ERROR GetRotation(Parameter& rotation) const { return Read("Rotation", rotation); }
  CKv_ERROR GetLimits(Parameter& up, Parameter& down, Parameter& left, Parameter& right) const {
    return FirstFailure({Read("Right", right), Read("Left", left), Read("Down", down), Read("Up", up)});
  }
  CKv_ERROR GetPlaneType(std::int32_t& code) const;
  CKv_ERROR GetOffsetDefinition(Surface& reference, Parameter& offset, std::int32_t& direction) const;
  CKv_ERROR GetReferences(Surface& first, Surface& second) const {
    return FirstFailure({Read("SecondReference", second), Read("FirstReference", first)});
  }
  CKv_ERROR GetDiameter(Parameter& diameter) const { return Read("Diameter", diameter); }
  CKv_ERROR GetDiameters(Parameter& diameter, Parameter& up, Parameter& down) const {
    return FirstFailure({Read("DownDiameter", down), Read("UpDiameter", up), GetDiameter(diameter)});
  }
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

private:
  CKv_ERROR GetComponent(std::int32_t geomType, Shape& component) const;
};

class NORVLUMO_API CKvTPSCGExtendedCylinder final : public CKvTPSConstructionGeometry {
public:
  using CKvTPSConstructionGeometry::CKvTPSConstructionGeometry;
  CKv_ERROR GetReferencePlaneTTRS(Surface& surface) const {
    return ReadPlainly("ReferencePlaneTTRS", surface);
  }
  CKv_ERROR GetRepresentedSurface(Surface& surface) const { return ReadPlainly("RepresentedTTRS", surface); }
  CKv_ERROR GetOffset(Parameter& offset) const { return ReadPlainly("Offset", offset); }
  CKv_ERROR GetLength(Parameter& length) const { return ReadPlainly("Length", length); }
  // Of the cylinder alone, and from its reference plane.
  CKv_ERROR GetBasicDimensions(Shape& own, Shape& relative) const;
};

namespace norvlumo::tps {
// Of the thread behind a construction thread or cylinder; the pitch is -1 without one.
void GetThreadPitch(const CKvSpecObject* object, const SharedContext& context, double& pitch,
                    bool& isStandard);
}  // namespace norvlumo::tps
