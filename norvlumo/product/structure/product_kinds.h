// The kinds of objects in the structure of a product.
#pragma once

#include "norvlumo/format/release.h"
#include "norvlumo/records/product_record.h"
#include "norvlumo/records/product_types.h"

namespace norvlumo::product_kinds {

// The root, and what neutral files are instances of.
inline constexpr ProductKind kReference{.className = "ASMPRODUCT", .type = product_types::kProduct};
inline constexpr ProductKind kInstance{.className = "ASMPRODUCT",
                                       .classFlags = kNumbered | 1,
                                       .objectClass = 1,
                                       .type = product_types::kProduct};
// A position is an input.
inline constexpr ProductKind kBag{
    .className = "PRDBAGREP", .classFlags = kUnused, .objectClass = 4, .type = product_types::kBag};
inline constexpr ProductKind kPlacedBag{.className = "PRDBAGREP", .type = product_types::kBag};
inline constexpr ProductKind kShape{
    .className = "PRDREP", .classFlags = kUnused, .objectClass = 4, .type = product_types::kShape};
inline constexpr ProductKind kGeometry{.className = "ASMGEOMETRY", .type = product_types::kGeometry};
inline constexpr ProductKind kBomManager{
    .className = "BOMManager", .classFlags = kUnused, .objectClass = 20, .type = product_types::kBomManager};
inline constexpr ProductKind kParameterSet{.className = "ParameterSet",
                                           .classFlags = kNumbered,
                                           .objectClass = 0x11,
                                           .type = product_types::kParameterSet};
inline constexpr ProductKind kMaterialLiteral{.className = "String", .type = {catalogs::kLiterals, "String"}};

inline constexpr std::string_view kBagName = "3DIC";
inline constexpr std::string_view kShapeName = "Shape 1";

}  // namespace norvlumo::product_kinds
