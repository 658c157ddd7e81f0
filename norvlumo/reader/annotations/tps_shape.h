// What all 3D annotations have in common. Queries answer a status, and preset their outputs. What they hand
// out may outlive the set and the annotation that gave it, but not the document. A text that
// the document lacks is empty. Indexes count from 0 unless a query says otherwise. No query throws: for want
// of memory it fails, as a rule with CKV_NOT_BUILT. An output is emptied first, so it must not be the owner
// of the object that is asked.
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

class CKvParameter;
class CKvSpecObject;
class CKvTPSAnnotApplicationMode;
class CKvTPSShape;
class CKvUserSurface;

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
  using Shape = std::unique_ptr<CKvTPSShape>;
  using Parameter = std::unique_ptr<CKvParameter>;
  using Surface = std::unique_ptr<CKvUserSurface>;
  using Collection = std::unique_ptr<CKvObjectCollection>;

  CKvTPSObject(const CKvSpecObject* object, norvlumo::tps::SharedContext context)
      : object_(object), context_(std::move(context)) {}

protected:
  const CKvSpecObject* object_;
  norvlumo::tps::SharedContext context_;
};

// A question that means nothing to a kind answers CKV_NOTHING_TO_RESOLVE.
class NORVLUMO_API CKvTPSShape : public CKvTPSObject {
public:
  using CKvTPSObject::CKvTPSObject;

  // One of KvTPSKind; it tells the class.
  CKv_ERROR GetType(std::int32_t& kind) const;
  // As the tree shows it: "Text.3".
  virtual CKv_ERROR GetName(std::string& name) const;
  // Of its object in the document.
  virtual CKv_ERROR GetId(std::int32_t& id) const;
  // CKV_DONE with null for one that lies on geometry; another annotation comes with CKV_OBJECT_MISSING.
  virtual CKv_ERROR GetAssociatedPosition(Shape& shape) const;
  virtual CKv_ERROR GetAssociatedOrientation(Shape& shape) const;
  // Whether its leaders follow the standard.
  virtual CKv_ERROR GetLeaderStd(bool& flag) const;
  // Null unless it is a default annotation.
  virtual CKv_ERROR GetApplicationMode(std::unique_ptr<CKvTPSAnnotApplicationMode>& mode) const;
  // The annotations that this one is principal for.
  virtual CKv_ERROR GetPrincipalTPS(Collection& annotations) const;
  // From V5R30 on.
  virtual CKv_ERROR IsManufacturingConsumable(bool& flag) const;
};
