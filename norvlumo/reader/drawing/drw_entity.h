// What the geometry and the annotations of a drawing view have in common. They do not change, and live no
// longer than their document. No question throws: short memory gives CKV_NOT_BUILT.
#pragma once

#include <cstdint>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/core/spec/spec_object.h"
#include "norvlumo/reader/drawing/view_transform.h"

struct DrwGraphicAttributes {
  KvRgb color;  // 0 to 255 each
  // These two are numbers in the lists of the drafting standard. V5 draws type 1 solid, the others with
  // dashes and gaps of these millimetres: 2 has 1, 1; 3 has 4, 1.5; 4 has 7, 1, 1, 1; 5 has 7, 1, 1, 1, 1, 1;
  // 6 has 0.5, 0.5; 7 has 2, 1, 10, 1. The thicknesses 1 to 8 are 0.13, 0.35, 0.7, 1, 1.4, 2, 2.3 and 2.6 mm,
  // those above 0.13 mm.
  std::int32_t lineType = 1;
  std::int32_t thickness = 1;
  std::int32_t reserved = 1;

  friend bool operator==(const DrwGraphicAttributes&, const DrwGraphicAttributes&) = default;
};

class NORVLUMO_API CKvDrwEntity : public CKvObject {
public:
  enum Category : std::int32_t { kGeometry = 0, kAnnotation = 1 };

  virtual CKv_ERROR GetId(std::int32_t& id) const;
  CKv_ERROR GetCategory(Category& category) const { return category = category_, CKV_DONE; }
  virtual CKv_ERROR IsShown(bool& isShown) const;
  // A solid, thin, black line where nothing is stored, and where what is stored cannot be read.
  virtual CKv_ERROR GetGraphicAttributes(DrwGraphicAttributes& attributes) const;
  // Null for a polyline of a generated representation.
  const CKvSpecObject* GetSpecObject() const { return object_; }

protected:
  CKvDrwEntity(const CKvSpecObject* object, Category category) : object_(object), category_(category) {}

  const CKvSpecObject* object_;

private:
  Category category_;
};

// Coordinates are those of the view, in millimetres of the model; the view's matrix places them on the paper.
class NORVLUMO_API CKvDrwGeomEntity : public CKvDrwEntity {
public:
  enum Type : std::int32_t {
    kPoint = 0,
    kLine = 2,
    kArc = 3,
    kEllipse = 6,
    kSplineCurve = 7,
    kBSplineCurve = 8,
    kPolynomialCurve = 11,
    kPolyLine = 12,
  };
  // What an item is made of. The transform is applied to all that the item answers.
  struct Source {
    const CKvSpecObject* object = nullptr;
    bool isSketched = false;
    DrwViewTransform transform = {};
  };

  // False for generated geometry, and for sketched splines too.
  CKv_ERROR IsSketchGeometry(bool& isSketched) const { return isSketched = isSketched_, CKV_DONE; }
  CKv_ERROR GetGeometryType(Type& type) const { return type = type_, CKV_DONE; }
  CKv_ERROR HasManagedFlags(bool& hasFlags) const;

protected:
  CKvDrwGeomEntity(const Source& source, Type type)
      : CKvDrwEntity(source.object, kGeometry), type_(type), isSketched_(source.isSketched) {}

private:
  Type type_;
  bool isSketched_;
};

// The items that have a parameter: lines, arcs, ellipses, polynomial curves and B-splines.
class NORVLUMO_API CKvDrw2DCurve : public CKvDrwGeomEntity {
public:
  virtual CKv_ERROR GetStartParameter(double& t) const = 0;
  virtual CKv_ERROR GetEndParameter(double& t) const = 0;
  // The point and its derivatives; each may be null. CKV_WRONG_VALUE where they are not finite.
  CKv_ERROR Evaluate(double t, DrwPoint* point, DrwPoint* first = nullptr, DrwPoint* second = nullptr) const;

protected:
  using CKvDrwGeomEntity::CKvDrwGeomEntity;
  using Jet = std::array<DrwPoint, 3>;
  // At least the orders up to the one given.
  virtual CKv_ERROR EvaluateJet(double t, int order, Jet& jet) const = 0;
};
