// The kinds of objects in the structure of a product.
#pragma once

#include "norvlumo/format/release.h"
#include "norvlumo/records/product_record.h"
#include "norvlumo/records/product_types.h"

namespace norvlumo::product_kinds {

// The root, and what neutral files are instances of.
inline constexpr ProductKind kReference{.className = "ASMPRODUCT", .definition = product_types::kProduct};
inline constexpr ProductKind kInstance{
    .className = "ASMPRODUCT", .classFlags = 9, .objectClass = 1, .definition = product_types::kProduct};
// A position is an input.
inline constexpr ProductKind kBag{
    .className = "PRDBAGREP", .classFlags = 4, .objectClass = 4, .definition = product_types::kBag};
inline constexpr ProductKind kPlacedBag{.className = "PRDBAGREP", .definition = product_types::kBag};
inline constexpr ProductKind kShape{
    .className = "PRDREP", .classFlags = 4, .objectClass = 4, .definition = product_types::kShape};
inline constexpr ProductKind kGeometry{.className = "ASMGEOMETRY", .definition = product_types::kGeometry};
inline constexpr ProductKind kBomManager{
    .className = "BOMManager", .classFlags = 4, .objectClass = 20, .definition = product_types::kBomManager};
inline constexpr ProductKind kParameterSet{.className = "ParameterSet",
                                           .classFlags = 8,
                                           .objectClass = 0x11,
                                           .definition = product_types::kParameterSet,
                                           .isOfLiteralCatalog = true};
inline constexpr ProductKind kMaterialLiteral{
    .className = "String",
    .definition = {{kR10,
                    "2E00000011038086F01C00006EF135DAEBC0000B71B70700000005000905000000000C000000000000000000"
                    "00046EA95E36"},
                   {kR23,
                    "3B00000011038086F01C00006EF135DAEBC0000B71B7140000001200021011EAD4E400000F70452BC6F70000"
                    "003C000C000000000000000000000400000000"}},
    .typeName = "Material",
    .isOfLiteralCatalog = true};

inline constexpr std::string_view kBagName = "3DIC";
inline constexpr std::string_view kShapeName = "Shape 1";

}  // namespace norvlumo::product_kinds
