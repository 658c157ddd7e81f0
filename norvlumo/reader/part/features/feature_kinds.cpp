#include "norvlumo/reader/part/features/feature_kinds.h"

#include <map>
#include <vector>

namespace norvlumo::features {

bool IsTreeFeatureKind(const Feature* feature) {
  // The type indexes of each catalog, ascending.
  static const std::map<std::int32_t, std::vector<std::int32_t>> kTreeKinds{
      {kHybridShape, {3,   4,   5,   10,  17,  24,  32,  33,  34,  35,  36,  37,  38,  40,  52,  53,  57,
                      59,  62,  64,  65,  66,  67,  68,  69,  70,  71,  73,  74,  75,  76,  77,  78,  79,
                      80,  87,  91,  92,  93,  95,  96,  97,  99,  103, 105, 108, 109, 113, 114, 119, 123,
                      124, 126, 128, 132, 146, 147, 150, 154, 160, 162, 168, 169, 172, 187, 192}},
      {kUserFeatures, {3, 4}},
      {kAxisSystems, {2}},
      {kLiterals, {5, 43, 56, 177}},
      {kMechanicalModeler, {7, 10, 62, 77, 106}},
      {kPartDesign, {11, 12, 14, 19, 20, 21, 22, 23, 24, 25, 26, 27, 29, 30, 32, 33, 34, 35, 36, 37, 39, 40,
                     41, 42, 43, 44, 45, 47, 48, 49, 50, 51, 55, 56, 57, 58, 63, 69, 70, 75, 77, 79, 82}},
      {kSketches, {2}},
      {kSketchElements, {12, 13, 14, 15, 39, 40, 41}},
      {kCloudEditor, {2}},
      {kTechnoFeatures, {2, 3}},
      {kBores, {2}},
      {kSheetMetalParts, {8, 9, 12, 94, 272, 579}},
      {kSheetMetalFeatures, {2}},
      {kAssemblyFeatures, {2, 3, 4, 5, 6}},
      {kSheetMetalDesign, {3, 4, 1913, 2016}},
  };
  const auto row = kTreeKinds.find(CatalogOf(feature));
  return row != kTreeKinds.end() && std::ranges::binary_search(row->second, Feature::GetTypeIndex(feature));
}

const char* GetOperandAttributeName(const Feature* feature) {
  struct Row {
    std::int32_t index;  // in whatever catalog
    const char* attribute;
  };
  static constexpr Row kOperands[] = {
      {kGsmJoin.index, "Elements"},      {kGsmInverse.index, "InverseElem"},
      {kGsmSplit.index, "ToCut"},        {kGsmTrim.index, "Trimmed"},
      {kGsmExtrapol.index, "Support"},   {kGsmNear.index, "MultiElement"},
      {kGsmHealing.index, "BodyToHeal"}, {kGsmCurveSmooth.index, "CurveToSmooth"},
  };
  const Row* row = std::ranges::find(kOperands, Feature::GetTypeIndex(feature), &Row::index);
  return row == std::end(kOperands) ? nullptr : row->attribute;
}

}  // namespace norvlumo::features
