// The materials of the components and of the product itself. Only the latter has a literal in the structure.
#include "norvlumo/materials/material_records.h"
#include "norvlumo/product/structure/product_kinds.h"
#include "norvlumo/product/structure/product_spec.h"

using namespace norvlumo;

// Drops component materials for which no name is found, then writes the remaining ones and, for
// the product itself, a literal. SettleMaterials has to run before the others, as
// WriteMaterialLiteral passes the name on without checking it for null.
bool CProductSPEC::SettleMaterials() {
  bool isAnyLeft = false;
  for (Component& component : product_.components) {
    if (component.material && NameOfMaterial(product_, *component.material) == nullptr)
      component.material.reset();
    isAnyLeft |= component.material != nullptr;
  }
  return isAnyLeft;
}

void CProductSPEC::WriteMaterials() {
  MaterialRecords records(product_);
  // Ids run from 0, the product itself, and the first unknown one ends the loop.
  for (int id = 0; product_.HasComponent(id); ++id) {
    const KvWMaterialGeneric* material = product_.components[id].material.get();
    if (material == nullptr) continue;
    records.Write(*material,
                  {product_.identity.Of(product_containers::kProduct).hex, product_.GetInstanceNumber(id)});
  }
}

int CProductSPEC::WriteMaterialLiteral() {
  const KvWMaterialGeneric* own = product_.components.front().material.get();
  // SetRootLiteralLinks takes 0 to mean that there is no literal.
  if (own == nullptr) return 0;
  Record literal(structure_, product_kinds::kMaterialLiteral, "Material",
                 structure_.NumberOf({kRootProduct, "MaterialLiteral"}));
  SetMaterialLiteral(literal.entry.object, NameOfMaterial(product_, *own), release_);
  return literal.Append({.father = kRootProduct});
}
