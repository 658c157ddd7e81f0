// The types of the catalog of literals that parameters and design tables tell apart.
#pragma once

#include "norvlumo/reader/core/spec/spec_types.h"

namespace norvlumo::literal_type {

inline constexpr SpecType kReal{catalogs::kLiterals, 3};
inline constexpr SpecType kInteger{catalogs::kLiterals, 4};
inline constexpr SpecType kString{catalogs::kLiterals, 5};
inline constexpr SpecType kRelationSet{catalogs::kLiterals, 43};
inline constexpr SpecType kBoolean{catalogs::kLiterals, 44};
inline constexpr SpecType kLength{catalogs::kLiterals, 56};
inline constexpr SpecType kAngle{catalogs::kLiterals, 60};
inline constexpr SpecType kParameterSet{catalogs::kLiterals, 177};
inline constexpr SpecType kList{catalogs::kLiterals, 232};

}  // namespace norvlumo::literal_type
