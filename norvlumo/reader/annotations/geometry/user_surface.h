// What an annotation applies to. A user surface groups what is toleranced together: other user surfaces, and
// components, each of which leads to faces, edges or points, or to construction geometry.
#pragma once

#include "norvlumo/reader/annotations/geometry/linked_entity.h"
#include "norvlumo/reader/annotations/tps_shape.h"

class NORVLUMO_API CKvGeometricComponent : public CKvTPSObject {
public:
  enum Type : std::int32_t { kUnknown = -1, kProduct = 0, kBody = 1, kGeometry = 2, kConstruction = 3 };
  using CKvTPSObject::CKvTPSObject;

  virtual CKv_ERROR GetType(std::int32_t& type) const;
  // In a product: the instance of the part.
  virtual CKv_ERROR GetProduct(std::unique_ptr<CKvProduct>& product) const;
  // Of a body: its feature.
  virtual CKv_ERROR GetGeometryId(std::int32_t& id) const;
  // CKV_CONSTRUCTION_GEOMETRY says to ask the next.
  virtual CKv_ERROR GetLinkedEntity(std::unique_ptr<CKvLinkedEntity>& entity) const;
  CKv_ERROR GetLinkedConstructionGeometry(std::unique_ptr<CKvLinkedConstructionGeometry>& geometry) const;
};

// A component that a connector or a publication of the product names.
class NORVLUMO_API CKvConnection final : public CKvGeometricComponent {
public:
  using CKvGeometricComponent::CKvGeometricComponent;

  CKv_ERROR GetType(std::int32_t& type) const override;
  CKv_ERROR GetProduct(std::unique_ptr<CKvProduct>& product) const override;
  CKv_ERROR GetGeometryId(std::int32_t& id) const override;
  CKv_ERROR GetLinkedEntity(std::unique_ptr<CKvLinkedEntity>& entity) const override;
};

class NORVLUMO_API CKvUserSurface final : public CKvTPSObject {
public:
  using Parameters = std::array<Parameter, 3>;
  CKvUserSurface(const CKvSpecObject* object, norvlumo::tps::SharedContext context);

  // -1 with CKV_NOTHING for one without components of any kind.
  CKv_ERROR GetSubSurfaceCount(std::int32_t& count) const;
  CKv_ERROR GetSubSurface(std::int32_t index, Surface& surface) const;
  // Connections come first.
  CKv_ERROR GetComponentCount(std::int32_t& count) const;
  CKv_ERROR GetComponent(std::int32_t index, std::unique_ptr<CKvGeometricComponent>& component) const;
  // Null for the nature 0; the others are 1 and 2.
  CKv_ERROR GetRepresentedSurface(Surface& surface, std::int32_t& nature) const;
  // Of one whose respec status is 2.
  CKv_ERROR GetRepresentingSurface(Surface& surface) const;
  // Its reference elements: a point, a point and a direction, a point and a normal. Zeros for what it lacks.
  CKv_ERROR GetMRGE(std::array<double, 3>& point, std::array<double, 6>& line,
                    std::array<double, 6>& plane) const;

  // 3 a circle, 7 a plane, 8 a cylinder, 12 a thread, 20 a straight line; 1 others.
  CKv_ERROR GetCanonicalSurfaceCode(std::int32_t& code) const;
  // By how it can move in itself: 0 a sphere, 1 a cylinder or line, 2 a plane, 4 a circle or what turns about
  // an axis, 6 any other.
  CKv_ERROR GetTTRSClass(std::int32_t& code) const;
  // As they are stored.
  CKv_ERROR GetNature(std::array<std::int32_t, 2>& codes) const { return GetPair("Nature", codes); }
  CKv_ERROR GetAdmissibilityType(std::array<std::int32_t, 2>& codes) const {
    return GetPair("AdmisType", codes);
  }

  // Of a surface that was specified anew: 1 by parameters of its own, 2 by another surface; 0 for others.
  CKv_ERROR GetRespecStatus(std::int32_t& status) const;
  CKv_ERROR GetRespecParameter(std::int32_t& sizeCode, Parameter& parameter) const;
  CKv_ERROR GetClass0Parameters(Parameters& first) const { return GetClassParameters(0, first, nullptr); }
  CKv_ERROR GetClass1Parameters(Parameters& first, Parameters& second) const {
    return GetClassParameters(1, first, &second);
  }
  CKv_ERROR GetClass2Parameters(Parameters& first, Parameters& second) const {
    return GetClassParameters(2, first, &second);
  }

private:
  CKv_ERROR GetPair(const char* blockName, std::array<std::int32_t, 2>& codes) const;
  CKv_ERROR GetClassParameters(std::int32_t wanted, Parameters& first, Parameters* second) const;

  std::vector<const CKvSpecObject*> surfaces_;
  std::vector<const CKvSpecObject*> components_;
};
