#include "norvlumo/reader/product/product_neighbours.h"

#include "norvlumo/reader/part/part_inside.h"

namespace norvlumo::assembly {
namespace {

ParameterOwner ParameterOwnerOf(const CKvProdAsm& node) {
  const CKvProdApp& document = *node.GetLoader();
  return {.isProduct = true,
          .release = document.GetV5Release(),
          .block = document.GetBlock(ContainerSlot::kProduct),
          .proxyBlock = document.GetBlock(ContainerSlot::kKnowledgeProxies),
          .links = document.GetDocProp(),
          .partNumber = node.GetPartNumber() == nullptr ? "" : node.GetPartNumber()};
}

}  // namespace

std::unique_ptr<CKvUserParameter> MakeParameter(const Object& literal, const CKvProdAsm& node) {
  return std::make_unique<CKvUserParameter>(&literal, ParameterOwnerOf(node));
}

std::unique_ptr<CKvDesignTable> MakeDesignTable(const Object& table, const CKvProdAsm& node) {
  return std::make_unique<CKvDesignTable>(&table, ParameterOwnerOf(node));
}

// What the library has no reader for answers as for absent data.

CKvTPSSet* MakeAnnotationSet(const CKvProdAsm&) { return nullptr; }
CKv_ERROR CollectPartParameters(CKvPart&, const CKvProdAsm&, std::unique_ptr<CKvObjectCollection>&) {
  return CKV_NOTHING;
}

std::unique_ptr<CKvPart> OpenPartWithGeometry(const char*) { return nullptr; }
const CKvSpecBlock* FeaturesOf(CKvPart&) { return nullptr; }
CKvEntity* ResolveConstraintElement(CKvPart&, std::int32_t, std::string_view, std::int32_t&) {
  return nullptr;
}
std::vector<CKvEntity*> ResolveGeometryName(CKvPart&, std::string_view) { return {}; }
CKv_ERROR SelectPreparedCells(CKvPart&, std::span<const WeldPreparation>, std::vector<CKvEntity*>&) {
  return CKV_SCOPE_MISSING;
}
CKvEntity* FindResultBody(CKvPart&, std::int32_t) { return nullptr; }

const CKvBodyTess* FindResultTessellation(CKvPart& part, std::int32_t featureId) {
  CKvCgr* cgr = nullptr;
  if (part.GetCgr(cgr) != 1) return nullptr;
  const std::int32_t tag = CKvPartInside::Of(part).Features().FindBodyTagOfFeature(featureId);
  for (std::int32_t i = 0; tag != 0 && i < cgr->GetBodyCount(); ++i) {
    if (cgr->GetBody(i)->GetId() == static_cast<std::uint32_t>(tag)) return cgr->GetBody(i);
  }
  return nullptr;
}

}  // namespace norvlumo::assembly
