// What all 3D annotations have in common. Queries answer a status, and preset their outputs. What they hand
// out is the caller's: it may outlive the set and the annotation that gave it, but not the document. A text
// that the document lacks is empty. Indexes count from 0 unless a query says otherwise.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/object_collection.h"
#include "norvlumo/reader/core/base/reader_errors.h"

class CKvSpecObject;
class CKvTPSAnnotApplicationMode;
class CKvUserParameter;
class CKvUserSurface;

// Statuses that only annotations give.
inline constexpr CKv_ERROR CKV_OUT_OF_RANGE{3};
inline constexpr CKv_ERROR CKV_NOT_BUILT{7};
inline constexpr CKv_ERROR CKV_HAS_SYMBOLS{17};
inline constexpr CKv_ERROR CKV_CONSTRUCTION_GEOMETRY{25};

namespace KvTPSKind {
enum : std::int32_t {
  kNone = -1,
  kSet,
  kView,
  kText,
  kFlagNote,
  kDatum,
  kDatumTarget,
  kReferenceFrame,
  kTolerance,
  kRoughness,
  kDimension,
  kCoordDimension,
  kLeader,
  kWeld,
  kCapture,
  kExtendedCylinder,
  kPlane,
  kPoint,
  kLine,
  kCircle,
  kCylinder,
  kThread,
  k3DLeader,
  kNote,
  kCount,
};
}  // namespace KvTPSKind

NORVLUMO_API std::int32_t GetAnnotationKind(const CKvSpecObject* object);

// First direction, second direction, origin; in millimetres of the model.
using KvTPSPlane = std::array<double, 9>;

namespace norvlumo::tps {
class Context;
using SharedContext = std::shared_ptr<const Context>;
}  // namespace norvlumo::tps

// One object of a document, as an annotation or one of its companions presents it.
class NORVLUMO_API CKvTPSObject : public CKvObject {
public:
  CKvTPSObject(const CKvSpecObject* object, norvlumo::tps::SharedContext context)
      : object_(object), context_(std::move(context)) {}

protected:
  const CKvSpecObject* object_;
  norvlumo::tps::SharedContext context_;
};

// A question that means nothing to a kind answers CKV_NOTHING_TO_RESOLVE.
class NORVLUMO_API CKvTPSShape : public CKvTPSObject {
public:
  using Shape = std::unique_ptr<CKvTPSShape>;
  using CKvTPSObject::CKvTPSObject;

  // One of KvTPSKind; it tells the class.
  CKv_ERROR GetType(std::int32_t& kind) const { return kind = GetAnnotationKind(object_), CKV_DONE; }
  // As the tree shows it: "Text.3".
  virtual CKv_ERROR GetName(std::string& name) const;
  virtual CKv_ERROR GetId(std::int32_t& id) const;
  // CKV_DONE with null for one that lies on geometry; another annotation comes with CKV_OBJECT_MISSING.
  virtual CKv_ERROR GetAssociatedPosition(Shape& shape) const {
    return shape.reset(), CKV_NOTHING_TO_RESOLVE;
  }
  virtual CKv_ERROR GetAssociatedOrientation(Shape& shape) const {
    return shape.reset(), CKV_NOTHING_TO_RESOLVE;
  }
  virtual CKv_ERROR GetLeaderStd(bool&) const { return CKV_NOTHING_TO_RESOLVE; }
  virtual CKv_ERROR GetApplicationMode(std::unique_ptr<CKvTPSAnnotApplicationMode>&) const {
    return CKV_NOTHING_TO_RESOLVE;
  }
  virtual CKv_ERROR GetPrincipalTPS(std::unique_ptr<CKvObjectCollection>& annotations) const {
    return annotations.reset(), CKV_NOTHING_TO_RESOLVE;
  }
  virtual CKv_ERROR IsManufacturingConsumable(bool& flag) const {
    return flag = true, CKV_NOTHING_TO_RESOLVE;
  }
};
