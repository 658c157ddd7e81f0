// The types of features that the rules of the feature model test, and the few words that these rules are
// written in. All of them take null.
#pragma once

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <span>

#include "norvlumo/reader/core/spec/spec_object.h"
#include "norvlumo/reader/parameters/literal_types.h"

namespace norvlumo::features {

using Feature = CKvSpecObject;
using FeatureList = std::span<CKvSpecObject* const>;
using namespace spec_type;

enum Catalog : std::int32_t {
  kShapeDesign = 0,  // wireframe and surfaces
  kAxisSystems = 3,
  kKnowledge = 5,
  kMechanical = 8,
  kPartDesign = 9,
  kSketches = 11,
  kSketchElements = 12,
  kMeasures = 13,
  kClouds = 14,
  kSheetMetal = 24,
  kWalls = 25,
  kWallTools = 26,
  kSheetMetalDesign = 32,
  kStyleCurves = 34,
  kFreeStyle = 36,
  kUnknown = SpecType::kUnknownCatalog,
  kBroken = SpecType::kBrokenCatalog,
};

inline constexpr SpecType kGsmMonoDim{0, 4};
inline constexpr SpecType kGsmBiDim{0, 5};
inline constexpr SpecType kGsmLine{0, 17};
inline constexpr SpecType kGsmDirection{0, 38};
inline constexpr SpecType kGsmLoft{0, 59};
inline constexpr SpecType kGsmFillet{0, 62};
inline constexpr SpecType kGsmIntersect{0, 64};
inline constexpr SpecType kGsmSplit{0, 68};
inline constexpr SpecType kGsmScaling{0, 73};
inline constexpr SpecType kGsmSymmetry{0, 74};  // then the rotation
inline constexpr SpecType kGsmTranslate{0, 76};
inline constexpr SpecType kGsmMultiSel{0, 147};
inline constexpr SpecType kGsmAxisExplicit{0, 187};
inline constexpr SpecType kGsmPointsRepetition{0, 213};
inline constexpr SpecType kUdfFeature{1, 4};
inline constexpr SpecType kPlane{2, 4};
inline constexpr SpecType kRelationSet{5, 43};
inline constexpr SpecType kCircPattern{9, 12};
inline constexpr SpecType kHole{9, 29};
inline constexpr SpecType kMirror{9, 30};
inline constexpr SpecType kRectPattern{9, 34};
inline constexpr SpecType kAssemble{9, 50};
inline constexpr SpecType kBooleanTrim{9, 51};
inline constexpr SpecType kUserPattern{9, 55};
inline constexpr SpecType kSewSurface{9, 56};
inline constexpr SpecType kGenerativeTool{9, 60};
inline constexpr SpecType kRemoveFace{9, 75};
inline constexpr SpecType kLayoutSketch{12, 7};
inline constexpr SpecType kSketchDatum{12, 34};
inline constexpr SpecType kShePart{25, 2};

inline std::int32_t IdOf(const Feature* feature) { return Feature::GetSignedId(feature); }
inline std::int32_t CatalogOf(const Feature* feature) { return Feature::GetCatalogIndex(feature); }
inline const Feature* FatherOf(const Feature* feature) { return Feature::GetFather(feature); }
inline bool IsActive(const Feature* feature) { return Feature::IsActive(feature) != 0; }
inline bool Has(const Feature* feature, const char* attribute) {
  return Feature::FindAttribute(feature, attribute) != nullptr;
}
inline const Feature* First(const Feature* feature, const char* attribute) {
  return Feature::GetReferencedObject(feature, attribute, 0);
}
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
  const SpecType own{CatalogOf(feature), Feature::GetTypeIndex(feature)};
  return feature != nullptr && std::ranges::find(types, own) != types.end();
}
inline bool IsAnyOf(const Feature* feature, std::int32_t catalog,
                    std::initializer_list<std::int32_t> indexes) {
  return CatalogOf(feature) == catalog && std::ranges::count(indexes, Feature::GetTypeIndex(feature)) > 0;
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
  return Is(body, kHybridBody) || (CatalogOf(body) == kMechanical && IsMarkedOrdered(body));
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
  return CatalogOf(feature) == kWalls || CatalogOf(feature) == kWallTools;
}
inline bool IsParameterSet(const Feature* feature) {
  return IsAnyOf(feature, {literal_type::kParameterSet, literal_type::kList});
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
