// The constraints between the components of a product, and the sets that group them. Lengths are millimetres,
// angles degrees. A question that does not apply to a constraint's type gives CKV_NOTHING_TO_RESOLVE.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/product/product_values.h"

class CKvEntity;

// A piece of geometry in a part of the assembly.
class NORVLUMO_API CKvConstraintElement : public CKvObject {
public:
  static constexpr std::int32_t kUnknownGeometry = 13;

  // The part's file; null where the component is no part or its file is missing.
  virtual const char* GetComponentPath() const = 0;
  // The product object id of its node, -1 where that is no part.
  virtual std::int32_t GetComponentNodeId() const = 0;
  // The part knows it by a tag or else, for -1, by a coded name.
  virtual std::int32_t GetCellTag() const = 0;
  virtual const std::string& GetGeometryName() const = 0;
  // Opens the part, once for the whole assembly. The entity is the part's, in the part's coordinates.
  // CKV_FILE_MISSING without a path. The type is a CKvPart::GeometryKind. Of a face or an axis the entity is
  // the surface, and GetParent the face. A line is mostly a CKvEdgeLine, whose origin and direction are in u
  // and v of its surface: Eval gives its points in space.
  virtual CKv_ERROR GetGeometry(CKvEntity*& entity, std::int32_t& type) const = 0;
};

class NORVLUMO_API CKvConstraintObject : public CKvObject {
public:
  enum ObjectType : std::int32_t { kSet = 1, kConstraint = 2 };

  // Tells which of the two classes below it is.
  virtual std::int32_t GetObjectType() const = 0;
  virtual std::int32_t GetId() const = 0;
  virtual std::optional<std::string> GetName() const = 0;
};

class NORVLUMO_API CKvConstraint : public CKvConstraintObject {
public:
  enum Type : std::int32_t {
    kCoincidence = 0,
    kSurfaceContact = 1,
    kLineContact = 2,
    kPointContact = 3,
    kAnnularContact = 4,
    kAngle = 5,
    kParallelism = 6,
    kPerpendicularity = 7,
    kFix = 8,
    kOffset = 9,
    kFixTogether = 10,
    kUnknownType = 1001,
  };

  virtual std::int32_t GetType() const = 0;
  virtual bool IsVisible() const = 0;
  virtual CKv_ERROR IsActive(bool& isActive) const = 0;
  // Of two planes: 1 or 0 where their fronts face the same way, 2 where they face opposite ways, 3 where that
  // is left open; -1 without one. The front of a face is the side that CKvFace::IsReversedInSkin tells, that
  // of a reference plane the one its surface's normal points to.
  virtual CKv_ERROR GetOrientation(std::int32_t& orientation) const = 0;
  // The sector of an angle, 1 to 4, else -1. In sector 1 the angle is that between the fronts, in 2 and 3 it
  // is 180 degrees less that.
  virtual CKv_ERROR GetSide(std::int32_t& side) const = 0;
  // The value of an angle or an offset. An offset counts from its plane, of two planes the first, to the
  // front and may be negative. Of a fix x, y, z and the rotations about the x, then the y, then the z axis of
  // the parent; old documents store zeros, and the node's GetPosition tells where it stands.
  virtual CKv_ERROR GetPosition(std::vector<double>& values) const = 0;
  // Of its symbol.
  virtual CKv_ERROR GetGraphicProperties(KvRgb& color, std::int32_t& lineType,
                                         std::int32_t& lineThickness) const = 0;

  // Of components that are fixed together, their number. Those of the groups within count, too, each once.
  virtual std::int32_t GetElementCount() const = 0;
  // Beyond the count, the element is one that finds nothing. GetFixedElement tells what is fixed together.
  virtual CKv_ERROR GetElement(std::int32_t index, std::unique_ptr<CKvConstraintElement>& element) const = 0;
  // The product object ids of the nodes that are fixed. CKV_NOTHING comes with -1 for those that are not
  // found.
  virtual CKv_ERROR GetFixedElement(std::vector<std::int32_t>& ids) const = 0;
};

// Its constraints come before its sets. No set is within itself.
class NORVLUMO_API CKvConstraintSet : public CKvConstraintObject {
public:
  virtual std::int32_t GetCount() const = 0;
  // Null outside 0 to count - 1, and for a constraint that the document lacks.
  virtual std::unique_ptr<CKvConstraintObject> GetConstraint(std::int32_t index) const = 0;
};

// The same for those that are in no set.
class NORVLUMO_API CKvConstraintManager : public CKvObject {
public:
  virtual std::int32_t GetCount() const = 0;
  virtual std::unique_ptr<CKvConstraintObject> GetConstraint(std::int32_t index) const = 0;
};
