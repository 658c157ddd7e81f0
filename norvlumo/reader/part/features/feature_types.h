// The catalogs and types of features that the rules of the feature model test, beside those of spec_types.h.
// All known types, with the names that documents have for them, are in format/type_table.cpp.
#pragma once

#include <cstdint>

#include "norvlumo/format/spec_releases.h"
#include "norvlumo/reader/core/spec/spec_types.h"

namespace norvlumo::features {

enum Catalog : std::int32_t {
  kShapeDesign = 0,  // wireframe and surfaces
  kUserFeatures = 1,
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
  kAssemblyFeatures = 28,
  kSheetMetalDesign = 32,
  kStyleCurves = 34,
  kFreeStyle = 36,
  kUnknown = SpecType::kUnknownCatalog,
  kBroken = SpecType::kBrokenCatalog,
};

inline constexpr SpecType kGsmMonoDim{kShapeDesign, 4};
inline constexpr SpecType kGsmBiDim{kShapeDesign, 5};
inline constexpr SpecType kGsmInternal{kShapeDesign, 9};
inline constexpr SpecType kGsmPoint{kShapeDesign, 10};
inline constexpr SpecType kGsmPointCoord{kShapeDesign, 11};
inline constexpr SpecType kGsmLine{kShapeDesign, 17};
inline constexpr SpecType kGsmLineNormal{kShapeDesign, 22};
inline constexpr SpecType kGsmCircle{kShapeDesign, 24};
inline constexpr SpecType kGsmDirection{kShapeDesign, 38};
inline constexpr SpecType kGsmPositionTransfo{kShapeDesign, 39};
inline constexpr SpecType kGsmPlaneOffset{kShapeDesign, 48};
inline constexpr SpecType kGsmPlaneOffsetPt{kShapeDesign, 49};
inline constexpr SpecType kGsmOffset{kShapeDesign, 52};
inline constexpr SpecType kGsmSweep{kShapeDesign, 53};
inline constexpr SpecType kGsmFill{kShapeDesign, 57};
inline constexpr SpecType kGsmLoft{kShapeDesign, 59};
inline constexpr SpecType kGsmLoftSection{kShapeDesign, 60};
inline constexpr SpecType kGsmLoftGuide{kShapeDesign, 61};
inline constexpr SpecType kGsmFillet{kShapeDesign, 62};
inline constexpr SpecType kGsmIntersect{kShapeDesign, 64};
inline constexpr SpecType kGsmProject{kShapeDesign, 65};
inline constexpr SpecType kGsmJoin{kShapeDesign, 66};
inline constexpr SpecType kGsmInverse{kShapeDesign, 67};
inline constexpr SpecType kGsmSplit{kShapeDesign, 68};
inline constexpr SpecType kGsmTrim{kShapeDesign, 69};
inline constexpr SpecType kGsmExtrapol{kShapeDesign, 70};
inline constexpr SpecType kGsmNear{kShapeDesign, 71};
inline constexpr SpecType kGsmScaling{kShapeDesign, 73};
inline constexpr SpecType kGsmSymmetry{kShapeDesign, 74};
inline constexpr SpecType kGsmRotate{kShapeDesign, 75};
inline constexpr SpecType kGsmTranslate{kShapeDesign, 76};
inline constexpr SpecType kGsmAffinity{kShapeDesign, 77};
inline constexpr SpecType kGsmExtrude{kShapeDesign, 78};
inline constexpr SpecType kGsmRevol{kShapeDesign, 79};
inline constexpr SpecType kGsmExtract{kShapeDesign, 80};
inline constexpr SpecType kGsmBlend{kShapeDesign, 93};
inline constexpr SpecType kGsmHealing{kShapeDesign, 96};
inline constexpr SpecType kGsmLawDistProj{kShapeDesign, 106};
inline constexpr SpecType kGsmCurveSmooth{kShapeDesign, 113};
inline constexpr SpecType kGsmSphere{kShapeDesign, 123};
inline constexpr SpecType kGsmAxisToAxis{kShapeDesign, 132};
inline constexpr SpecType kGsmMultiSel{kShapeDesign, 147};
inline constexpr SpecType kGsmCylinder{kShapeDesign, 161};
inline constexpr SpecType kGsmGridTranslate{kShapeDesign, 163};
inline constexpr SpecType kGsmTriDim{kShapeDesign, 172};
inline constexpr SpecType kGsmViewSectionIntersect{kShapeDesign, 184};
inline constexpr SpecType kGsmViewSectionAxisToAxis{kShapeDesign, 186};
inline constexpr SpecType kGsmAxisExplicit{kShapeDesign, 187};
inline constexpr SpecType kGsmMultiExtract{kShapeDesign, 192};
inline constexpr SpecType kGsmPointsRepetition{kShapeDesign, 213};

inline constexpr SpecType kUdfFeature{kUserFeatures, 4};
inline constexpr SpecType kPlane{2, 4};
inline constexpr SpecType kRelationFormula{kKnowledge, 38};
inline constexpr SpecType kRelationSymmetric{kKnowledge, 42};
inline constexpr SpecType kRelationSet{kKnowledge, 43};
inline constexpr SpecType kGeometricalElement{kMechanical, 7};
inline constexpr SpecType kCircPattern{kPartDesign, 12};
inline constexpr SpecType kHole{kPartDesign, 29};
inline constexpr SpecType kMirror{kPartDesign, 30};
inline constexpr SpecType kPadFeature{kPartDesign, 32};
inline constexpr SpecType kPocketFeature{kPartDesign, 33};
inline constexpr SpecType kRectPattern{kPartDesign, 34};
inline constexpr SpecType kShaftFeature{kPartDesign, 36};
inline constexpr SpecType kAssemble{kPartDesign, 50};
inline constexpr SpecType kBooleanTrim{kPartDesign, 51};
inline constexpr SpecType kUserPattern{kPartDesign, 55};
inline constexpr SpecType kSewSurface{kPartDesign, 56};
inline constexpr SpecType kGenerativeTool{kPartDesign, 60};
inline constexpr SpecType kRemoveFace{kPartDesign, 75};
inline constexpr SpecType kLayoutSketch{kSketchElements, 7};
inline constexpr SpecType kSketchDatum{kSketchElements, 34};
inline constexpr SpecType kSheetMetalCutOut{kSheetMetal, 8};
inline constexpr SpecType kSheetMetalPattern{kSheetMetal, 61};
inline constexpr SpecType kSheetMetalRecognition{kSheetMetal, 272};
inline constexpr SpecType kShePart{kWalls, 2};
inline constexpr SpecType kSheetMetalWall{kSheetMetalDesign, 3};
inline constexpr SpecType kSheetMetalBend{kSheetMetalDesign, 4};

// From this spec version on an inactive feature can pass a result on.
inline constexpr SpecVersion kInactiveResultsVersion = kSpecR14;

}  // namespace norvlumo::features
