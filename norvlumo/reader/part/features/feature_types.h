// The catalogs and types of features that the rules of the feature model test, beside those of spec_types.h.
// All known types, with the names that documents have for them, are in format/type_table.cpp.
#pragma once

#include <cstdint>

#include "norvlumo/format/spec_versions.h"
#include "norvlumo/reader/core/spec/spec_types.h"

namespace norvlumo::features {

using namespace catalogs;
// Not catalogs of a document's own types but marks for features that have none that is usable. The
// tree skips broken members, while an unknown one is still linked if it has a body.
inline constexpr std::int32_t kUnknown = SpecType::kUnknownCatalog, kBroken = SpecType::kBrokenCatalog;

// A type is a catalog with a number in it, and the number alone says nothing: 4 is this type among
// the hybrid shapes, kUdfFeature among the user features and kPlane in the wireframe catalog. A
// wrong catalog gives a valid but different type.
inline constexpr SpecType kGsmMonoDim{kHybridShape, 4};
// The tree treats this type, kGsmMonoDim and kGsmLine as curves or surfaces even where a solid
// result is reported.
inline constexpr SpecType kGsmBiDim{kHybridShape, 5};
inline constexpr SpecType kGsmInternal{kHybridShape, 9};
inline constexpr SpecType kGsmPoint{kHybridShape, 10};
inline constexpr SpecType kGsmPointCoord{kHybridShape, 11};
inline constexpr SpecType kGsmLine{kHybridShape, 17};
inline constexpr SpecType kGsmLineNormal{kHybridShape, 22};
inline constexpr SpecType kGsmCircle{kHybridShape, 24};
// Left out of the remaining features of the tree, and also not accepted as a holder: a feature
// below a direction does not wait for it but goes to the nearest placed feature above, if it meets
// the other conditions.
inline constexpr SpecType kGsmDirection{kHybridShape, 38};
inline constexpr SpecType kGsmPositionTransfo{kHybridShape, 39};
inline constexpr SpecType kGsmPlaneOffset{kHybridShape, 48};
inline constexpr SpecType kGsmPlaneOffsetPt{kHybridShape, 49};
inline constexpr SpecType kGsmOffset{kHybridShape, 52};
inline constexpr SpecType kGsmSweep{kHybridShape, 53};
inline constexpr SpecType kGsmFill{kHybridShape, 57};
inline constexpr SpecType kGsmLoft{kHybridShape, 59};
inline constexpr SpecType kGsmLoftSection{kHybridShape, 60};
inline constexpr SpecType kGsmLoftGuide{kHybridShape, 61};
inline constexpr SpecType kGsmFillet{kHybridShape, 62};
inline constexpr SpecType kGsmIntersect{kHybridShape, 64};
inline constexpr SpecType kGsmProject{kHybridShape, 65};
inline constexpr SpecType kGsmJoin{kHybridShape, 66};
inline constexpr SpecType kGsmInverse{kHybridShape, 67};
inline constexpr SpecType kGsmSplit{kHybridShape, 68};
inline constexpr SpecType kGsmTrim{kHybridShape, 69};
inline constexpr SpecType kGsmExtrapol{kHybridShape, 70};
inline constexpr SpecType kGsmNear{kHybridShape, 71};
inline constexpr SpecType kGsmScaling{kHybridShape, 73};
inline constexpr SpecType kGsmSymmetry{kHybridShape, 74};
inline constexpr SpecType kGsmRotate{kHybridShape, 75};
inline constexpr SpecType kGsmTranslate{kHybridShape, 76};
inline constexpr SpecType kGsmAffinity{kHybridShape, 77};
inline constexpr SpecType kGsmExtrude{kHybridShape, 78};
inline constexpr SpecType kGsmRevol{kHybridShape, 79};
inline constexpr SpecType kGsmExtract{kHybridShape, 80};
inline constexpr SpecType kGsmBlend{kHybridShape, 93};
inline constexpr SpecType kGsmHealing{kHybridShape, 96};
inline constexpr SpecType kGsmLawDistProj{kHybridShape, 106};
inline constexpr SpecType kGsmCurveSmooth{kHybridShape, 113};
inline constexpr SpecType kGsmSphere{kHybridShape, 123};
inline constexpr SpecType kGsmAxisToAxis{kHybridShape, 132};
// In a plain set the tree does not look for the result feature of this type.
inline constexpr SpecType kGsmMultiSel{kHybridShape, 147};
inline constexpr SpecType kGsmCylinder{kHybridShape, 161};
inline constexpr SpecType kGsmGridTranslate{kHybridShape, 163};
inline constexpr SpecType kGsmTriDim{kHybridShape, 172};
inline constexpr SpecType kGsmViewSectionIntersect{kHybridShape, 184};
inline constexpr SpecType kGsmViewSectionAxisToAxis{kHybridShape, 186};
inline constexpr SpecType kGsmAxisExplicit{kHybridShape, 187};
inline constexpr SpecType kGsmMultiExtract{kHybridShape, 192};
inline constexpr SpecType kGsmPointsRepetition{kHybridShape, 213};

// Whether the sets and sketches in such a feature are looked at depends on the spec version of the
// document.
inline constexpr SpecType kUdfFeature{kUserFeatures, 4};
// Counts the same as kGsmPlane among the top-level features, so a test for planes there has to
// name both.
inline constexpr SpecType kPlane{kWireframe, 4};
inline constexpr SpecType kRelationFormula{kLiterals, 38};
inline constexpr SpecType kRelationSymmetric{kLiterals, 42};
inline constexpr SpecType kGeometricalElement{kMechanicalModeler, 7};
inline constexpr SpecType kCircPattern{kPartDesign, 12};
// The sketch of a hole can be private to it, which the tree decides by the sketch's "Version" and
// "HoleType".
inline constexpr SpecType kHole{kPartDesign, 29};
inline constexpr SpecType kMirror{kPartDesign, 30};
inline constexpr SpecType kPadFeature{kPartDesign, 32};
inline constexpr SpecType kPocketFeature{kPartDesign, 33};
inline constexpr SpecType kRectPattern{kPartDesign, 34};
inline constexpr SpecType kShaftFeature{kPartDesign, 36};
inline constexpr SpecType kAssemble{kPartDesign, 50};
// Set apart from the other boolean operations: in an ordered set it is listed by itself, unless it
// has a "ResultIN", while the others are listed by their result.
inline constexpr SpecType kBooleanTrim{kPartDesign, 51};
inline constexpr SpecType kUserPattern{kPartDesign, 55};
inline constexpr SpecType kSewSurface{kPartDesign, 56};
inline constexpr SpecType kGenerativeTool{kPartDesign, 60};
inline constexpr SpecType kRemoveFace{kPartDesign, 75};
inline constexpr SpecType kLayoutSketch{kSketchElements, 7};
inline constexpr SpecType kSketchDatum{kSketchElements, 34};
inline constexpr SpecType kShePart{kSheetMetalFeatures, 2};

// From this spec version on an inactive feature can pass a result on.
inline constexpr SpecVersion kInactiveResultsVersion = kSpecR14;

}  // namespace norvlumo::features
