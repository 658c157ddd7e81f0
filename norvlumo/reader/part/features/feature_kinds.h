// The few words that the rules of the feature model are written in. All of them take null.
#pragma once

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <span>

#include "norvlumo/format/spec_versions.h"
#include "norvlumo/reader/core/spec/feature_types.h"
#include "norvlumo/reader/core/spec/spec_lookups.h"
#include "norvlumo/reader/core/spec/spec_object.h"
#include "norvlumo/reader/parameters/literal_types.h"

namespace norvlumo::features {

using namespace spec_lookups;

using Feature = CKvSpecObject;
using FeatureList = std::span<CKvSpecObject* const>;
using namespace spec_type;

inline constexpr std::int32_t kUnknown = SpecType::kUnknownCatalog, kBroken = SpecType::kBrokenCatalog;
// From this spec version on an inactive feature can pass a result on.
inline constexpr SpecVersion kInactiveResultsVersion = kSpecR14;

inline std::int32_t IdOf(const Feature* feature) { return Feature::GetSignedId(feature); }
inline std::int32_t CatalogOf(const Feature* feature) { return Feature::GetCatalogIndex(feature); }
inline const Feature* FatherOf(const Feature* feature) { return Feature::GetFather(feature); }
inline bool IsActive(const Feature* feature) { return Feature::IsActive(feature) != 0; }
inline FeatureList All(const Feature* feature, const char* attribute) {
  return Feature::GetReferencedObjects(feature, attribute);
}
// The list can be empty.
inline bool HasList(const Feature* feature, const char* attribute) {
  return CKvSpecVal::GetValueKind(Feature::FindValue(feature, attribute)) == SpecValueKind::kObject;
}
inline FeatureList MembersOf(const Feature* feature) { return All(feature, "_FtrList"); }
inline std::int32_t LastPositionIn(const Feature* body) {
  return static_cast<std::int32_t>(MembersOf(body).size()) - 1;
}

inline bool Is(const Feature* feature, const SpecType& type) { return Feature::IsOfType(feature, type); }
inline bool IsAnyOf(const Feature* feature, std::initializer_list<SpecType> types) {
  return Feature::IsOfAnyType(feature, types);
}
inline bool IsBetween(const Feature* feature, const SpecType& first, const SpecType& last) {
  const std::int32_t index = Feature::GetTypeIndex(feature);
  return CatalogOf(feature) == first.catalog && index >= first.index && index <= last.index;
}

// A body holds solids, a geometrical set everything else.
inline bool IsBody(const Feature* feature) { return Feature::IsBody(feature); }
inline bool IsSet(const Feature* feature) { return Is(feature, kOpenBody); }
inline bool IsBodyOrSet(const Feature* feature) { return IsBody(feature) || IsSet(feature); }
inline bool IsMarkedOrdered(const Feature* set) { return Feature::FindInt(set, "_Type") == 1; }
// Its features follow each other, and use each other up.
inline bool IsOrdered(const Feature* body) {
  return Is(body, kHybridBody) || (CatalogOf(body) == kMechanicalModeler && IsMarkedOrdered(body));
}
inline bool IsAnySketch(const Feature* feature) { return IsAnyOf(feature, {kSketch, kLayoutSketch}); }
inline bool IsTransformation(const Feature* feature) {
  return IsBetween(feature, kGsmScaling, kGsmTranslate);
}
inline bool IsPattern(const Feature* feature) {
  return IsAnyOf(feature, {kCircPattern, kRectPattern, kUserPattern});
}
inline bool IsSolidFeature(const Feature* feature) {
  return CatalogOf(feature) == kPartDesign || Is(feature, kSolid);
}
inline bool HasManyOutputs(const Feature* feature) {
  return IsAnyOf(feature, {kGsmMultiSel, kGsmPointsRepetition});
}
inline bool IsWallFeature(const Feature* feature) {
  return CatalogOf(feature) == kSheetMetalFeatures || CatalogOf(feature) == kSheetMetalModeler;
}
inline bool IsParameterSet(const Feature* feature) {
  return IsAnyOf(feature, {literal_type::kParameterSet, literal_type::kList});
}

// Of one that was imported, say. A body can hold several.
inline bool IsSolidWithoutHistory(const Feature* feature) {
  return Is(feature, kSolid) && IsBody(FatherOf(feature));
}

// The feature that a solid is the result of; a solid that stands in a body for itself, and any other feature.
inline const Feature* MakerOf(const Feature* feature) {
  const Feature* father = FatherOf(feature);
  return Is(feature, kSolid) && father != nullptr && !IsBody(father) ? father : feature;
}
// The same, but the tool of an operation counts as that operation.
inline const Feature* OperationOf(const Feature* feature) {
  const Feature* maker = MakerOf(feature);
  return Is(FatherOf(maker), kGenerativeTool) ? FatherOf(FatherOf(maker)) : maker;
}

// The kinds that the feature tree shows.
bool IsTreeFeatureKind(const Feature* feature);
// The attribute that lists what a wireframe or surface operation replaces; null for other features.
const char* GetOperandAttributeName(const Feature* feature);

}  // namespace norvlumo::features
