// What the features of a part's main stream share, beyond their record.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/records/feature_record.h"

class CCatV5Part;

namespace norvlumo {

inline constexpr CatalogObject kPlaneType{catalogs::kHybridShape, "GSMPlane"};

// Object numbers that are the same in every part.
inline constexpr int kPartRoot = 2;
inline constexpr int kPlanes[] = {3, 5, 7};
inline constexpr int kMainBody = 9;

// The display name of a feature: its host's name, with a number when another feature has it already, or the
// default of a feature without a name.
std::string TakeDisplayName(CCatV5Part& part, const char* name, std::string_view defaultName);

inline constexpr AttributeHead kMaterialLiteral{1, kReference};
// Of the feature of a cell: where "CATMFBRP" has its body.
inline constexpr std::string_view kCellScope = "CurrentResolveScopeInfo";

// Of a feature with a material: an attribute for the literal that names it, and a note that the material
// container extends the feature.
void AddMaterialLiteralLink(SpecObjectRecord& object);

// Gives a body its "_FtrList", which it declares as never set.
void SetMembers(SpecEntry& body, std::vector<int> members);

}  // namespace norvlumo
