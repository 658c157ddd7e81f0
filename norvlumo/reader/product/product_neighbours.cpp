#include "norvlumo/reader/product/product_neighbours.h"

#include "norvlumo/reader/part/kv_part.h"

namespace norvlumo::assembly {

// What the library has no reader for answers as for absent data.

CKvParameter* MakeParameter(const Object&, const CKvProdAsm&) { return nullptr; }
CKvDesignTable* MakeDesignTable(const Object&, const CKvProdAsm&) { return nullptr; }
CKvPublicationManager* MakePublicationManager(const CKvProdAsm&) { return nullptr; }
CKvTPSSet* MakeAnnotationSet(const CKvProdAsm&) { return nullptr; }
CKv_ERROR CollectPartParameters(CKvPart&, const CKvProdAsm&, std::unique_ptr<CKvObjectCollection>&) {
  return CKV_NOTHING;
}

std::unique_ptr<CKvPart> OpenPartWithGeometry(const char*) { return nullptr; }
const CKvSpecBlock* FeaturesOf(CKvPart&) { return nullptr; }
CKvEntity* ResolveConstraintElement(CKvPart&, std::int32_t, std::string_view, std::int32_t&) { return nullptr; }
std::vector<CKvEntity*> ResolveGeometryName(CKvPart&, std::string_view) { return {}; }
CKv_ERROR SelectPreparedCells(CKvPart&, std::span<const WeldPreparation>, std::vector<CKvEntity*>&) {
  return CKV_SCOPE_MISSING;
}
CKvEntity* FindResultBody(CKvPart&, std::int32_t) { return nullptr; }
CKvBodyTess* FindResultTessellation(CKvPart&, std::int32_t) { return nullptr; }

}  // namespace norvlumo::assembly
