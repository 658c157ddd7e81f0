// The last step from an annotation to its geometry. In a product, GetProduct tells which part to open and to
// hand in; in a part it answers CKV_NOTHING_TO_RESOLVE.
#pragma once

#include <string_view>

#include "norvlumo/reader/annotations/tps_shape.h"

class CKvPart;
class CKvProdAsm;
class CKvProduct;

class NORVLUMO_API CKvLinkedEntity final : public CKvTPSObject {
public:
  // The object is a feature of a part; in a product an element of a user surface, a connector, or null with
  // the name of a publication.
  CKvLinkedEntity(const CKvSpecObject* object, norvlumo::tps::SharedContext context, const CKvProdAsm* node,
                  std::string publication = {})
      : CKvTPSObject(object, std::move(context)), node_(node), publication_(std::move(publication)) {}

  CKv_ERROR GetProduct(std::unique_ptr<CKvProduct>& product) const;
  // Of CKvEntity: faces, segments, points, a group or an axis system, to be asked while the part is open.
  CKv_ERROR GetEntities(CKvPart* part, std::unique_ptr<CKvObjectCollection>& entities) const;

private:
  const CKvProdAsm* node_;
  std::string publication_;
};

class NORVLUMO_API CKvLinkedConstructionGeometry final : public CKvTPSObject {
public:
  // Without the object, it is the feature with the id in the part of the node.
  CKvLinkedConstructionGeometry(const CKvSpecObject* object, norvlumo::tps::SharedContext context,
                                const CKvProdAsm* node, std::int32_t id)
      : CKvTPSObject(object, std::move(context)), node_(node), id_(id) {}

  CKv_ERROR GetProduct(std::unique_ptr<CKvProduct>& product) const;
  // The first where GetProduct gives a product, else the second. A CKvTPSConstructionGeometry.
  CKv_ERROR GetConstructionGeometryInProduct(CKvProduct* product, Shape& geometry) const;
  CKv_ERROR GetConstructionGeometry(CKvPart* part, Shape& geometry) const;

private:
  const CKvProdAsm* node_;
  std::int32_t id_;
};

namespace norvlumo::tps {
// A part whose file is there.
bool IsPartInstance(const CKvProdAsm* node);
// CKV_NOTHING for any other.
CKv_ERROR GetPartInstance(const CKvProdAsm* node, std::unique_ptr<CKvProduct>& product);
}  // namespace norvlumo::tps
