// The types that the structure of a product shares with the one that a part carries.
#pragma once

#include "norvlumo/records/type_definition.h"

namespace norvlumo::product_types {

inline constexpr CatalogObject kProduct{catalogs::kProductModel, "ASMPRODUCT"};
inline constexpr CatalogObject kBag{catalogs::kProductModel, "PRDBAGREP"};
inline constexpr CatalogObject kShape{catalogs::kProductModel, "PRDREP"};
inline constexpr CatalogObject kBomManager{catalogs::kProductModel, "BOMManager"};
inline constexpr CatalogObject kParameterSet{catalogs::kLiterals, "ParameterSet"};
inline constexpr CatalogObject kGeometry{catalogs::kProductModel, "ASMGEOMETRY"};

}  // namespace norvlumo::product_types
