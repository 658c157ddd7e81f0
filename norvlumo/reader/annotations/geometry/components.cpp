// From a component of a user surface to what it stands for.
#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/annotations/geometry/labelled_cells.h"
#include "norvlumo/reader/annotations/geometry/user_surface.h"
#include "norvlumo/reader/product/assembly/assembly_node.h"
#include "norvlumo/reader/product/product_inside.h"
#include "norvlumo/reader/product/product_publications.h"

using namespace norvlumo::tps;

namespace {

using Component = CKvGeometricComponent;

// In a product, an element names its geometry by a connector among the drafting features.
const Object* ConnectorOf(const Object* element, const Context& context) {
  // Only a link leads to a connector, never a plain id. Without a link, or without a node as in a
  // context outside an assembly, there is nothing to look up and the callers get null.
  const Data referenced(element, "ReferencedGeom");
  return referenced.Links() == 0 || context.node == nullptr ? nullptr
                                                            : FeatureIn(context.drafting, referenced.Link(0));
}

const CKvProdAsm* NodeOfInstance(std::int32_t id, const Context& context) {
  // The id has to name a feature of the product's own container before the node is asked for it,
  // so an id that is not there ends as null without a search.
  return FeatureIn(context.product, id) == nullptr ? nullptr : context.node->FindNodeByObjectId(id);
}

const CKvProdAsm* NodeOfElement(const Object* element, const Context& context) {
  return NodeOfInstance(RawIdOf(ConnectorOf(element, context), "_ConnectorToProduct"), context);
}

// The order of the tests decides. Aggregated geometry wins over whatever ReferencedGeom names, a
// body or open body comes before the construction test, and a feature that passes none of them
// counts as plain geometry.
Component::Type TypeInPart(const Object* element, const Context& context) {
  if (Data(element, "AgregatedGeom").Ids() > 0) return Component::kGeometry;
  const Object* feature = context.Feature(Data(element, "ReferencedGeom").Id(0));
  if (feature == nullptr) return Component::kUnknown;
  if (Object::IsBody(feature) || Object::IsOfType(feature, spec_type::kOpenBody)) return Component::kBody;
  return IsConstruction(feature) ? Component::kConstruction : Component::kGeometry;
}

Component::Type TypeOfElement(const Object* element, const Context& context) {
  constexpr SpecType kConnector{norvlumo::catalogs::kDrafting, "DrwConnector"};
  using enum Component::Type;
  if (context.part != nullptr) return TypeInPart(element, context);
  const Data referenced(element, "ReferencedGeom");
  // Without a link the element can still name a feature of its own file by id. Only construction
  // geometry is recognised that way; everything else is unknown.
  if (referenced.Links() == 0)
    return IsConstruction(context.Feature(referenced.Id(0))) ? kConstruction : kUnknown;
  // A link that does not end at a drafting connector may still name an instance in the product
  // container, which makes the component a whole product.
  if (!Object::IsOfType(ConnectorOf(element, context), kConnector)) {
    return Object::IsOfType(FeatureIn(context.product, referenced.Link(0)), spec_type::kProduct) ? kProduct
                                                                                                 : kUnknown;
  }
  const std::int32_t tags = Data(element, "TTRSCGMId").Ints();
  // The class is consulted only for exactly one tag. No tag gives kUnknown and several give
  // kGeometry, whatever the class says.
  if (tags != 1) return tags == 0 ? kUnknown : kGeometry;
  // The class is the index into this table: with one tag, class 1 gives kConstruction, class 2
  // kGeometry and class 5 kBody, while 0, 3 and 4 give kUnknown. The order of the entries must
  // therefore stay.
  constexpr std::array kByClass{kUnknown, kConstruction, kGeometry, kUnknown, kUnknown, kBody};
  return ItemOr(kByClass, Data(element, "TTRSClass").Int(0), kUnknown);
}

}  // namespace

CKv_ERROR CKvGeometricComponent::GetType(std::int32_t& type) const {
  // The type is written before the status is chosen, so a caller that ignores the failure still
  // reads kUnknown.
  type = TypeOfElement(object_, *context_);
  return DoneIf(type != kUnknown);
}

CKv_ERROR CKvGeometricComponent::GetProduct(std::unique_ptr<CKvProduct>& product) const try {
  const Type type = TypeOfElement(object_, *context_);
  const CKvProdAsm* node = nullptr;
  if (type == kProduct) node = NodeOfInstance(Data(object_, "ReferencedGeom").Link(0), *context_);
  // Geometry leads to a product only with a single tag, although several tags also make it
  // kGeometry. For the other types node stays null, and GetPartInstance then clears the product
  // and answers CKV_NOTHING.
  if (type == kBody || (type == kGeometry && Data(object_, "TTRSCGMId").Ints() == 1))
    node = NodeOfElement(object_, *context_);
  return GetPartInstance(node, product);
} catch (...) {
  return CKV_NOT_BUILT;
}

CKv_ERROR CKvGeometricComponent::GetGeometryId(std::int32_t& id) const {
  id = -1;
  if (TypeOfElement(object_, *context_) != kBody) return CKV_NOTHING;
  // In a part the element holds the id of the body itself. In a product the id is stored at the
  // connector and belongs to the part that NodeOfElement finds.
  const std::int32_t found = context_->part != nullptr
                                 ? Data(object_, "ReferencedGeom").Id(0)
                                 : RawIdOf(ConnectorOf(object_, *context_), "_ConnectorToGeometry");
  // Zero means that no id is stored. It is not handed out: the caller sees -1 and a status other
  // than done.
  if (found != 0) id = found;
  return DoneIf(found != 0);
}

CKv_ERROR CKvGeometricComponent::GetLinkedEntity(std::unique_ptr<CKvLinkedEntity>& entity) const try {
  entity.reset();
  if (context_->part == nullptr) {
    // In a product the entity keeps the element itself along with the node, and the cells are
    // searched only when CKvLinkedEntity::GetEntities is given the part. Unlike in GetProduct,
    // several tags are accepted here.
    const CKvProdAsm* node =
        TypeOfElement(object_, *context_) == kGeometry ? NodeOfElement(object_, *context_) : nullptr;
    if (node != nullptr) entity = std::make_unique<CKvLinkedEntity>(object_, context_, node);
    return DoneIf(node != nullptr);
  }
  const Object* feature = context_->Feature(GeometryIdOf(object_));
  if (feature == nullptr) return CKV_NOTHING;
  // A feature is good for an entity if it has a body tag or, failing that, a label that still
  // finds cells. The separate status for construction geometry tells the caller to ask
  // GetLinkedConstructionGeometry instead.
  if (!context_->BodyTagOf(GeometryIdOf(object_)) && FindLabelledCells(*context_->part, feature).empty())
    return IsConstruction(feature) ? CKV_CONSTRUCTION_GEOMETRY : CKV_NOTHING;
  entity = std::make_unique<CKvLinkedEntity>(feature, context_, nullptr);
  return CKV_DONE;
} catch (...) {
  return CKV_NOT_BUILT;
}

CKv_ERROR CKvGeometricComponent::GetLinkedConstructionGeometry(
    std::unique_ptr<CKvLinkedConstructionGeometry>& geometry) const try {
  geometry.reset();
  if (context_->part == nullptr && TypeOfElement(object_, *context_) != kConstruction) return CKV_NOTHING;
  // With a connector the feature lies in another file, so only its id and the node are kept and
  // the object is null. CKvLinkedConstructionGeometry relies on that null to look the id up in the
  // part it is given. Without a connector the feature is at hand and is kept itself.
  if (const Object* connector = ConnectorOf(object_, *context_)) {
    const CKvProdAsm* node = NodeOfElement(object_, *context_);
    const std::int32_t id = RawIdOf(connector, "_ConnectorToGeometry");
    if (node != nullptr && id != 0)
      geometry = std::make_unique<CKvLinkedConstructionGeometry>(nullptr, context_, node, id);
  } else if (const std::int32_t id = GeometryIdOf(object_);
             IsConstruction(context_->Feature(id)) && !context_->BodyTagOf(id)) {
    geometry = std::make_unique<CKvLinkedConstructionGeometry>(context_->Feature(id), context_, nullptr, id);
  }
  return DoneIf(geometry != nullptr);
} catch (...) {
  return CKV_NOT_BUILT;
}

CKv_ERROR CKvConnection::GetType(std::int32_t& type) const {
  type = kGeometry;
  return CKV_DONE;
}

// A connection answers neither for an id nor for a product; what it holds is reached through
// GetLinkedEntity alone.
CKv_ERROR CKvConnection::GetGeometryId(std::int32_t& id) const {
  id = -1;
  return CKV_OBJECT_MISSING;
}

CKv_ERROR CKvConnection::GetProduct(std::unique_ptr<CKvProduct>& product) const {
  product.reset();
  return CKV_OBJECT_MISSING;
}

CKv_ERROR CKvConnection::GetLinkedEntity(std::unique_ptr<CKvLinkedEntity>& entity) const try {
  entity.reset();
  const Object* family = Referenced(object_, "_ToConnectorsFamily");
  const auto place = norvlumo::assembly::FindHeldPlace(family, *context_->node);
  const CKvProdAsm* component = place.Component();
  if (place.connector != nullptr) {
    // The connector that names the place is preferred, and the one found at the place serves when
    // there is none.
    const Object* named = FindNamingConnector(place);
    entity =
        std::make_unique<CKvLinkedEntity>(named != nullptr ? named : place.connector, context_, component);
  } else if (IsPartInstance(component)) {
    // Without a connector only the published name is left. The null object makes GetEntities look
    // this name up among the publications of the part, which is why the component has to be a part
    // whose file is present.
    entity = std::make_unique<CKvLinkedEntity>(nullptr, context_, component, place.name);
  }
  return DoneIf(entity != nullptr);
} catch (...) {
  return CKV_NOT_BUILT;
}
