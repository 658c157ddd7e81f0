// The types of drafting features that drawings and 3D annotations test.
#pragma once

#include "norvlumo/reader/core/spec/spec_types.h"

namespace drafting_type {

using namespace norvlumo::catalogs;

inline constexpr SpecType kDrawing{kDrafting, "DrwDrawing"};
inline constexpr SpecType kDressUp{kDrafting, "DrwDressUp"};
inline constexpr SpecType kView{kDrafting, "View"};
inline constexpr SpecType kDetail{kDrafting, "Detail"};
inline constexpr SpecType kDimension{kDrafting, "DrwDimension"};
inline constexpr SpecType kLeader{kDrafting, "DrwLeader"};
inline constexpr SpecType kOldDatumTarget{kDrafting, "DrwDatumTarget"};
inline constexpr SpecType kOldDatum{kDrafting, "DrwDatumFeature"};
inline constexpr SpecType kText{kDrafting, "DrwText"};
inline constexpr SpecType kTolerance{kDrafting, "DftGDT"};
inline constexpr SpecType kBalloon{kDrafting, "DftBalloon"};
inline constexpr SpecType kDatumTarget{kDrafting, "DftDatumTarget"};
inline constexpr SpecType kDatum{kDrafting, "DftDatumFeature"};
inline constexpr SpecType kDimensionSystem{kDrafting, "DrwDimSystem"};

}  // namespace drafting_type
