// The types of the catalog of literals that parameters and design tables tell apart.
#pragma once

#include "norvlumo/reader/core/spec/spec_types.h"

namespace norvlumo::literal_type {

inline constexpr SpecType kReal{catalogs::kLiterals, "Real"};
inline constexpr SpecType kInteger{catalogs::kLiterals, "Integer"};
inline constexpr SpecType kString{catalogs::kLiterals, "String"};
inline constexpr SpecType kRelationSet{catalogs::kLiterals, "RelationSet"};
inline constexpr SpecType kBoolean{catalogs::kLiterals, "Boolean"};
inline constexpr SpecType kLength{catalogs::kLiterals, "LENGTH"};
inline constexpr SpecType kAngle{catalogs::kLiterals, "ANGLE"};
inline constexpr SpecType kParameterSet{catalogs::kLiterals, "ParameterSet"};
inline constexpr SpecType kList{catalogs::kLiterals, "ListType"};

}  // namespace norvlumo::literal_type
