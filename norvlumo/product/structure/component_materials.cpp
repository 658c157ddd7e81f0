// The materials of the components and of the product itself. Only the latter has a literal in the structure.
#include "norvlumo/materials/material_records.h"
#include "norvlumo/product/structure/product_spec.h"

using namespace norvlumo;

bool CProductSPEC::SettleMaterials() {
  bool isAnyLeft = false;
  for (Component& component : product_.components) {
    if (component.material && NameOfMaterial(product_, *component.material) == nullptr)
      component.material.reset();
    isAnyLeft |= component.material != nullptr;
  }
  return isAnyLeft;
}

int CProductSPEC::WriteMaterials() {
  MaterialLinks links = MaterialLinks::OfProduct(product_, product_.streams.MaterialCatalogs());
  MaterialRecords records(product_, links);
  for (int id = 0; product_.HasComponent(id); ++id) {
    const KvWMaterialGeneric* material = product_.components[id].material.get();
    if (material == nullptr) continue;
    const bool isLink = dynamic_cast<const KvWMaterialAsLink*>(material) != nullptr;
    records.Write(*material, isLink ? links.File(LinkedMaterialLocator(product_)) : 0,
                  {product_.documentIdentifier, product_.GetInstanceNumber(id)});
  }
  product_.streams.materialLinks = product_.materialLinks.Count();

  const KvWMaterialGeneric* own = product_.components.front().material.get();
  return own == nullptr ? 0 : WriteMaterialLiteral(NameOfMaterial(product_, *own));
}

int CProductSPEC::WriteMaterialLiteral(std::string_view name) {
  Record literal = BeginLiteral(KvW_STRING, "Material", 0, 0);
  literal.entry.object.typeCode = "8036D0D739";
  SetMaterialLiteral(literal, name, release_);
  Append(literal, {.father = kRootObject});
  return literal.number;
}
