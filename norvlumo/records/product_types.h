// The types that the structure of a product shares with the one that a part carries.
#pragma once

#include "norvlumo/records/type_definition.h"

namespace norvlumo::product_types {

inline constexpr CatalogObject kProduct{"ASMPRODUCT", catalogs::kProductModel, 2};
inline constexpr CatalogObject kBag{"PRDBAGREP", catalogs::kProductModel, 22};
inline constexpr CatalogObject kShape{"PRDREP", catalogs::kProductModel, 23};
inline constexpr CatalogObject kBomManager{"BOMManager", catalogs::kProductModel, 24};
inline constexpr CatalogObject kParameterSet{"ParameterSet", catalogs::kLiterals, 177};
inline constexpr CatalogObject kGeometry{"ASMGEOMETRY", catalogs::kProductModel, 5};

}  // namespace norvlumo::product_types
