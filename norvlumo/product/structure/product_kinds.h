// The kinds of objects in the structure of a product.
#pragma once

#include "norvlumo/records/feature_record.h"
#include "norvlumo/records/product_types.h"

namespace norvlumo::product_kinds {

inline constexpr FeatureKind kReference{.name = {},
                                        .className = "ASMPRODUCT",
                                        .classFlags = 4,
                                        .objectClass = 4,
                                        .type = {"CATProduct1", 0, product_types::kProduct}};
inline constexpr FeatureKind kInstance{
    .name = {}, .className = "ASMPRODUCT", .classFlags = 4, .objectClass = 5, .type = kReference.type};
inline constexpr FeatureKind kBag{.name = "3DIC",
                                  .className = "PRDBAGREP",
                                  .classFlags = 4,
                                  .objectClass = 4,
                                  .type = {"3DIC", 0, product_types::kBag}};
inline constexpr FeatureKind kShape{.name = "Shape 1",
                                    .className = "PRDREP",
                                    .classFlags = 4,
                                    .objectClass = 4,
                                    .type = {"Shape 1", 0, product_types::kShape}};
inline constexpr FeatureKind kGeometry{
    .name = {}, .className = "ASMGEOMETRY", .classFlags = 4, .type = {"_Geom", 0, product_types::kGeometry}};
inline constexpr FeatureKind kBomManager{.name = {},
                                         .typeCode = "802C2A0000",
                                         .className = "BOMManager",
                                         .classFlags = 4,
                                         .objectClass = 0x14,
                                         .type = {"BOMManager", 0, product_types::kBomManager}};
inline constexpr FeatureKind kParameterSet{.name = "ParameterSet",
                                           .typeCode = "802C2A0000",
                                           .className = "ParameterSet",
                                           .objectClass = 0x11,
                                           .type = {"Parameter Set", 0, product_types::kParameterSet}};

// The marks of links to the objects of other documents.
inline constexpr std::string_view kMarkOfProduct = "00000000";
inline constexpr std::string_view kMarkOfBag = "865CC141";
inline constexpr std::string_view kMarkOfShape = "665CC141";

}  // namespace norvlumo::product_kinds
