// The kinds of objects in the structure of a product.
#pragma once

#include "norvlumo/format/release.h"
#include "norvlumo/records/product_record.h"
#include "norvlumo/records/product_types.h"

namespace norvlumo::product_kinds {

inline constexpr ProductKind kCatalogManager{.className = "CATCatalogManager",
                                             .classKind = 1,
                                             .classFlags = 4,
                                             .typeCode = "82",
                                             .firstStamp = "80CDE2AA41",
                                             .secondStamp = "80CAE2AA41",
                                             .objectId = "FE",
                                             .identifier = "BA8D9A49000005B041AAE2CA00000005",
                                             .objectClass = 20};
inline constexpr ProductKind kRoot{.className = "ASMPRODUCT",
                                   .classFlags = 4,
                                   .typeCode = "D841",
                                   .firstStamp = "80CEE2AA41",
                                   .secondStamp = "80CDE2AA41",
                                   .objectId = "8042D010B4",
                                   .objectClass = 4,
                                   .definition = product_types::kProduct};
inline constexpr ProductKind kReference{
    .className = "ASMPRODUCT", .classFlags = 4, .objectClass = 4, .definition = product_types::kProduct};
inline constexpr ProductKind kInstance{
    .className = "ASMPRODUCT", .classFlags = 4, .objectClass = 5, .definition = product_types::kProduct};
inline constexpr ProductKind kBag{
    .className = "PRDBAGREP", .classFlags = 4, .objectClass = 4, .definition = product_types::kBag};
inline constexpr ProductKind kShape{
    .className = "PRDREP", .classFlags = 4, .objectClass = 4, .definition = product_types::kShape};
inline constexpr ProductKind kGeometry{
    .className = "ASMGEOMETRY", .classFlags = 4, .definition = product_types::kGeometry};
inline constexpr ProductKind kFirstBomManager{.className = "BOMManager",
                                              .classFlags = 4,
                                              .typeCode = "802C2A0000",
                                              .firstStamp = "803DD96341",
                                              .secondStamp = "803DD96341",
                                              .objectId = "8099288B0E",
                                              .objectClass = 20,
                                              .definition = product_types::kBomManager};
inline constexpr ProductKind kLaterBomManager = [] {
  ProductKind kind = kFirstBomManager;
  kind.objectId = "FE";
  kind.identifier = "2258615400000D344DE3649F00000698";
  return kind;
}();
inline constexpr ProductKind kParameterSet{.className = "ParameterSet",
                                           .typeCode = "802C2A0000",
                                           .firstStamp = "803DD96341",
                                           .secondStamp = "803DD96341",
                                           .objectId = "803453D37D",
                                           .objectClass = 0x11,
                                           .definition = product_types::kParameterSet,
                                           .isOfLiteralCatalog = true};
inline constexpr ProductKind kMaterialLiteral{
    .className = "String",
    .typeCode = "8036D0D739",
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

// The marks of links to the objects of other documents.
inline constexpr std::string_view kMarkOfProduct = "00000000";
inline constexpr std::string_view kMarkOfBag = "865CC141";
inline constexpr std::string_view kMarkOfShape = "665CC141";

}  // namespace norvlumo::product_kinds
