// The types of the catalog of literals that parameters and design tables tell apart.
#pragma once

#include "norvlumo/reader/core/spec/spec_types.h"

namespace norvlumo::literal_type {

inline constexpr SpecType kReal{5, 3};
inline constexpr SpecType kInteger{5, 4};
inline constexpr SpecType kString{5, 5};
inline constexpr SpecType kBoolean{5, 44};
inline constexpr SpecType kLength{5, 56};
inline constexpr SpecType kAngle{5, 60};
inline constexpr SpecType kParameterSet{5, 177};
inline constexpr SpecType kList{5, 232};

}  // namespace norvlumo::literal_type
