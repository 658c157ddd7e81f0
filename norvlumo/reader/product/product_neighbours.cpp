/*
 * Connects the nodes of an assembly to the readers of parts, parameters and tessellation. Most
 * functions take a CKvPart, reach its CKvPartInside with Of, and fetch features, cells or naming
 * from there. Whatever they find belongs to the part, so the part has to outlive the result. A
 * feature is traced to its body in two steps, from feature id to body tag and from tag to body,
 * and the search for exact bodies and the one for tessellated bodies share the first step.
 */
#include "norvlumo/reader/product/product_neighbours.h"

#include <new>

#include "norvlumo/format/texts.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/reader/annotations/tps_set.h"
#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/naming/part_naming.h"
#include "norvlumo/reader/parameters/literal_types.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/topology/kv_group.h"

namespace norvlumo::assembly {

// The node must have a loader, as it is used without a test. The blocks are borrowed from the
// loader's document, while the part number is copied into a string of its own.
ParameterOwner ParameterOwnerOf(const CKvProdAsm& node) {
  const CKvProdApp& document = *node.GetLoader();
  return {.isProduct = true,
          .release = document.GetRecord().release,
          .block = document.GetBlock(ContainerSlot::kProduct),
          .proxyBlock = document.GetBlock(ContainerSlot::kKnowledgeProxies),
          .links = document.GetDocProp(),
          .partNumber = std::string(TextOrEmpty(node.GetPartNumber()))};
}

std::unique_ptr<CKvUserParameter> MakeParameter(const Object& literal, const CKvProdAsm& node) {
  return std::make_unique<CKvUserParameter>(&literal, ParameterOwnerOf(node));
}

std::unique_ptr<CKvDesignTable> MakeDesignTable(const Object& table, const CKvProdAsm& node) {
  return std::make_unique<CKvDesignTable>(&table, ParameterOwnerOf(node));
}

// Sets parameters only together with CKV_DONE; with the other codes the caller's pointer keeps
// what it had.
CKv_ERROR CollectPartParameters(CKvPart& part, const CKvProdAsm& node,
                                std::unique_ptr<CKvObjectCollection>& parameters) {
  CKvPartInside& inside = CKvPartInside::Of(part);
  // Both paths pass through FileIdentity before they are compared, so two spellings with one
  // identity count as one file. A part from another file is turned away before its parameters are
  // read.
  const std::string file = platform::FileIdentity(inside.GetRecord().path);
  if (file != platform::FileIdentity(node.GetSource().path.stored)) return CKV_NOTHING_TO_RESOLVE;
  std::vector<std::unique_ptr<CKvObject>> members;
  for (const Object* literal : inside.Parameters()) {
    // Relation sets are left out, so a part that holds nothing else ends in CKV_NOTHING, just like
    // one without parameters.
    if (!Object::IsOfType(literal, literal_type::kRelationSet))
      members.push_back(std::make_unique<CKvUserParameter>(literal, inside.AsParameterOwner()));
  }
  if (members.empty()) return CKV_NOTHING;
  parameters = std::make_unique<CKvObjectCollectionInside>(std::move(members));
  return CKV_DONE;
}

// Null tells the caller that the file is no part. Running out of memory must not look like that,
// so it alone is thrown on, while other exceptions become null.
std::unique_ptr<CKvPart> OpenPartWithGeometry(const char* path) try {
  auto part = ReaderCall::LetThrow([&] {
    return CKvPartInside::Open(path, {}, DocumentKind::kProbe,
                               {.loadMaterials = 1, .loadCgr = 1, .loadFeatures = 1});
  });
  // The file was opened with kProbe, so its kind is known only now. A document of another kind is
  // released on return.
  const bool isPart = part && part->GetRecord().kind == DocumentKind::kPart;
  return isPart ? std::move(part) : nullptr;
} catch (const std::bad_alloc&) {
  throw;  // the part is there
} catch (...) {
  return nullptr;
}

const CKvSpecBlock* FeaturesOf(CKvPart& part) { return CKvPartInside::Of(part).Block(ContainerSlot::kPart); }
const CKvSpecBlock* ProductObjectsOf(CKvPart& part) {
  return CKvPartInside::Of(part).Block(ContainerSlot::kProduct);
}

CKvEntity* ResolveConstraintElement(CKvPart& part, std::int32_t tag, std::string_view name,
                                    std::int32_t& type) {
  // The return value of the call below is not looked at; a search that finds nothing shows by this
  // pointer staying null.
  CKvEntity* geometry = nullptr;
  part.GetElementGeometry(tag, name, geometry, type);
  return geometry;
}

std::vector<CKvEntity*> ResolveGeometryName(CKvPart& part, std::string_view name) {
  const CKvPersistentNameResolver resolver(name, CKvPartInside::Of(part).Cells(), false, false);
  std::vector<CKvEntity*> cells;
  for (std::int32_t i = 0; i < resolver.GetResultCount(); ++i) {
    const CKvPersistentNameResolver::Result result = resolver.GetResult(i);
    // A point gives a null entry instead of being skipped, so that the index in the vector stays
    // the index of the result.
    cells.push_back(result.point ? nullptr : result.entity);
  }
  return cells;
}

// Their names hold the id of the feature, in hexadecimal.
CKv_ERROR SelectPreparedCells(CKvPart& part, std::span<const WeldPreparation> preparations,
                              std::vector<CKvEntity*>& cells) {
  CKvPartInside& inside = CKvPartInside::Of(part);
  const CKvMfBrpBlock& block = inside.GetPartNaming().GetBlock();
  // One resolver serves all preparations, and count takes the return of the latest call. The cells
  // are read only after the loop, so a missing scope returns with the caller's list unchanged.
  CKvPersistentNameResolver resolver(inside.Cells());
  std::int32_t count = 0;
  for (const auto& [resultId, featureId] : preparations) {
    const std::int32_t mapped = resolver.MapFeatureId(featureId);
    // A mapped id that differs from the feature's own wins; otherwise the result owns the scope.
    // With feature 40 and result 52, a mapping to 57 gives owner 57, and a mapping to 40 itself
    // gives 52.
    const std::int32_t owner = mapped == featureId ? resultId : mapped;
    if (owner < 1) continue;
    // Takes the last scope of the owner. For an owner without scopes the index is -1.
    const CKvMfBrpScope* scope = block.GetScopeOfFeature(owner, block.CountScopesOfFeature(owner) - 1, true);
    if (scope == nullptr) return CKV_SCOPE_MISSING;
    resolver.NameScopeNodes(scope, false);
    // The search is for the feature's own id, not the owner's: feature 40 is looked for as
    // hexadecimal 28.
    count = resolver.CollectMarkedNameTags(HexText(static_cast<std::uint32_t>(featureId)));
  }
  for (std::int32_t i = 0; i < count; ++i) cells.push_back(resolver.GetCollectedCell(i));
  return CKV_DONE;
}

CKvEntity* FindResultBody(CKvPart& part, std::int32_t featureId) {
  CKvPartInside& inside = CKvPartInside::Of(part);
  return inside.Cells().FindBodyGroupByTag(inside.Features().FindBodyTagOfFeature(featureId));
}

std::unique_ptr<CKvTPSSet> MakeAnnotationSet(const CKvProdAsm& node) { return tps::NewSet(node); }

const CKvBodyTess* FindResultTessellation(CKvPart& part, std::int32_t featureId) {
  CKvCgr* cgr = nullptr;
  if (part.GetCgr(cgr) != 1) return nullptr;
  const std::int32_t tag = CKvPartInside::Of(part).Features().FindBodyTagOfFeature(featureId);
  // Tag 0 means that the feature has no body, so the loop does not start and the result is null.
  for (std::int32_t i = 0; tag != 0 && i < cgr->GetBodyCount(); ++i) {
    if (cgr->GetBody(i)->GetId() == static_cast<std::uint32_t>(tag)) return cgr->GetBody(i);
  }
  return nullptr;
}

}  // namespace norvlumo::assembly
