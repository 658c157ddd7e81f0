/*
 * Resolves a link from an annotation to the cells, groups or construction geometry it stands for,
 * once the caller supplies the part or product. In a part the link is a feature, looked up by id
 * and followed through its scope or its label. In a product it is an element with tags, a
 * connector, or merely a published name. Whatever is found goes into one CellSearch, which then
 * becomes the collection handed to the caller. Finding the product that holds the geometry is a
 * separate step that comes first in an assembly.
 */
#include "norvlumo/reader/annotations/geometry/linked_entity.h"

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/annotations/geometry/cell_search.h"
#include "norvlumo/reader/annotations/geometry/labelled_cells.h"
#include "norvlumo/reader/part/publications/published_target.h"
#include "norvlumo/reader/product/assembly/assembly_node.h"
#include "norvlumo/reader/product/product_inside.h"

using namespace norvlumo::tps;
using norvlumo::PublishedTarget;
namespace entity_type = norvlumo::entity_type;

namespace {

// The result of the body that a feature's support lies in.
const CKvGroup* SupportingSolid(CKvPartInside& part, const Object* feature) {
  CKvPartFeatureModel& model = part.Features();
  const Object* support = Referenced(feature, "Support");
  // Null here means that the search is not confined to one solid. That holds for a feature without
  // a support, for a support without a solid result and for one that lies in no body.
  if (support == nullptr || !model.HasSolidResult(support)) return nullptr;
  const Object* body = model.FindFeature(Object::GetBodyId(support));
  return Object::IsBody(body)
             ? part.Cells().FindSolidGroupByTag(model.FindBodyTagOfFeature(model.FindResultFeatureId(body)))
             : nullptr;
}

bool FindOfFeature(CKvPartInside& part, const Object* feature, CellSearch& search) {
  constexpr SpecType kContract{norvlumo::catalogs::kMechanicalModeler, "BRepFtrWithContract"};
  const std::int32_t id = Object::GetSignedId(feature);
  // An axis system is its own result and has no cells to search, so it is settled before any scope
  // is asked for.
  if (Object::IsOfType(feature, spec_type::kAxisSystem))
    return search.Add(part.Cells().GetFeatureResultEntity(id));
  const CKvMfBrpScope* scope = part.GetMfBrpBlock().GetScopeOfFeature(id, 0);
  if (scope == nullptr) {
    // Without a scope the feature has no result to follow, and its label is the remaining way to
    // the cells.
    const std::vector<CKvEntity*> cells = FindLabelledCells(part, feature);
    for (CKvEntity* cell : cells) search.Add(cell);
    return !cells.empty();
  }
  CKvGroup* group = part.Cells().FindBodyGroupByTag(scope->GetGuidTag());
  if (group == nullptr || group->GetMemberCount() == 0) return false;
  // A group that is a result element is added whole. Other groups serve as a list of annotated
  // cells, each of which is traced to the shown bodies.
  if (group->IsResultElement() == 1) return search.Add(group);
  const bool takesAll =
      Object::IsOfType(feature, kContract) && Referenced(feature, "ResolutionFeature") != nullptr;
  // The members themselves may stand in for lost cells only if the feature has both the contract
  // type and a ResolutionFeature.
  return search.AddMembers(*group, SupportingSolid(part, feature), takesAll);
}

void FindOfTags(CKvPartInside& part, const Object* element, CellSearch& search) {
  const Data tags(element, "TTRSCGMId");
  const Data surfaceClass(element, "TTRSClass");
  if (!surfaceClass) return;
  // For class 2 the first tag is tried as the id of a feature whose result is an axis. If it is
  // none, the same tag is read as a cell like all the others below.
  CKvEntity* axis = surfaceClass.Int(0) == 2 ? part.Cells().GetFeatureResultEntity(tags.Int(0)) : nullptr;
  if (axis != nullptr && axis->GetType() == entity_type::kAxis) return void(search.Add(axis));
  for (std::int32_t i = 0; i < tags.Ints(); ++i) {
    if (CKvFace* face = part.Cells().FindCellByFirstMap(tags.Int(i))) search.AddCell(*face, nullptr);
  }
}

// Cells, or the results of a feature or body that are shown.
void FindOfTarget(const PublishedTarget& target, CellSearch& search) {
  const bool namesCells = target.kind == PublishedTarget::Kind::kCells;
  for (CKvEntity* element : FindElements(target)) {
    // Named cells are taken as they are. The result of a feature or body has to be a shown group,
    // or a result that the part does not display would be added.
    if (element != nullptr && (namesCells || search.IsShownGroup(*element))) search.Add(element);
  }
}

// What the part itself publishes. It is the host's, which the assembly does not know.
PublishedTarget ResolvePublication(std::string_view name, CKvPartInside& part) {
  const Object* root = Block::GetProductRoot(part.Block(ContainerSlot::kProduct));
  for (const Object* entry : Object::GetReferencedObjects(root, "_PubConnectors")) {
    // The first entry of that name wins. If no name fits, the empty target below leaves the search
    // without a result.
    if (Object::FindString(entry, "_PubName") == name) return norvlumo::ResolveInPart(*entry, part);
  }
  return {};
}

}  // namespace

bool norvlumo::tps::IsPartInstance(const CKvProdAsm* node) {
  return node != nullptr && node->GetKind() == CKvProduct::kPartDocument && !node->GetSource().isFileMissing;
}

CKv_ERROR norvlumo::tps::GetPartInstance(const CKvProdAsm* node, std::unique_ptr<CKvProduct>& product) {
  const bool isPart = IsPartInstance(node);
  // The product is cleared for a node that is no part instance, so no earlier product survives the
  // call. A part for which no product could be made gives CKV_NOT_BUILT instead of CKV_NOTHING.
  product = isPart ? New<CKvProductInside>(*node) : nullptr;
  return isPart ? DoneIf(product != nullptr, CKV_NOT_BUILT) : CKV_NOTHING;
}

CKv_ERROR CKvLinkedEntity::GetProduct(std::unique_ptr<CKvProduct>& product) const {
  // This runs before the context is looked at, so that product is set or cleared in either case.
  const CKv_ERROR status = GetPartInstance(node_, product);
  return context_->part != nullptr ? CKV_NOTHING_TO_RESOLVE : status;
}

CKv_ERROR CKvLinkedEntity::GetEntities(CKvPart* part, Collection& entities) const try {
  entities.reset();
  if (part == nullptr) return CKV_NOTHING;
  CKvPartInside& inside = CKvPartInside::Of(*part);
  auto search = std::make_unique<CellSearch>(inside);
  if (context_->part != nullptr) {
    // That of a capture's entry was read from another copy of the part.
    const Object* feature = FeatureIn(inside.Block(ContainerSlot::kPart), Object::GetSignedId(object_));
    if (feature == nullptr || !FindOfFeature(inside, feature, *search)) return CKV_NOTHING;
  } else {
    if (IsA(object_, "CATMmrRGE")) {
      FindOfTags(inside, object_, *search);
    } else {
      // A null object means that CKvConnection found only a name, which is resolved in the given
      // part.
      FindOfTarget(object_ != nullptr ? norvlumo::ResolveConnector(object_, inside)
                                      : ResolvePublication(publication_, inside),
                   *search);
    }
    // The finders for a product report nothing themselves, so the count has to show whether there
    // is a result. The part branch has its answer from FindOfFeature.
    if (std::int32_t count = 0; !search->GetCount(count)) return CKV_NOTHING;
  }
  entities = std::move(search);
  return CKV_DONE;
} catch (...) {
  return CKV_NOT_BUILT;
}

CKv_ERROR CKvLinkedConstructionGeometry::GetProduct(std::unique_ptr<CKvProduct>& product) const {
  if (context_->part != nullptr) {
    product.reset();
    return CKV_NOTHING_TO_RESOLVE;
  }
  // A null object places the geometry in the part at node_. Otherwise the object belongs to the
  // product of the context, and that product is handed out.
  if (object_ == nullptr) return GetPartInstance(node_, product);
  product = New<CKvProductInside>(*context_->node);
  return DoneIf(product != nullptr, CKV_NOT_BUILT);
}

CKv_ERROR CKvLinkedConstructionGeometry::GetConstructionGeometryInProduct(CKvProduct* product,
                                                                          Shape& geometry) const {
  geometry.reset();
  if (context_->part != nullptr) return CKV_NOTHING_TO_RESOLVE;
  const CKvProdAsm* root =
      product == nullptr ? nullptr : static_cast<CKvProductInside*>(product)->GetRootNode();
  if (root == nullptr) return CKV_NOTHING;
  // The shape is built in a context moved to the root of the given product, not in the one the
  // link was made with.
  return Guarded([&] { return context_->At(*root)->Build(object_, geometry); });
}

CKv_ERROR CKvLinkedConstructionGeometry::GetConstructionGeometry(CKvPart* part, Shape& geometry) const try {
  geometry.reset();
  if (part == nullptr) return CKV_NOTHING;
  // With an object the link's own context is used and the part only has to be given. With a bare
  // id the feature is sought in that part. An object from a product ends as CKV_NOTHING, because
  // its context has no part; GetConstructionGeometryInProduct answers for it.
  const SharedContext context = object_ != nullptr ? context_ : Context::Of(CKvPartInside::Of(*part));
  const Object* feature = context->Feature(id_);
  return context->part != nullptr && IsConstruction(feature) ? context->Build(feature, geometry)
                                                             : CKV_NOTHING;
} catch (...) {
  return CKV_NOT_BUILT;
}
