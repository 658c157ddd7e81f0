// The types of features that the rules of parts test, beside those of spec_types.h.
#pragma once

#include "norvlumo/reader/core/spec/spec_types.h"

namespace spec_type {

using namespace norvlumo::catalogs;

inline constexpr SpecType kGsmMonoDim{kHybridShape, "GSMMonoDim"};
inline constexpr SpecType kGsmBiDim{kHybridShape, "GSMBiDim"};
inline constexpr SpecType kGsmInternal{kHybridShape, "GSMInternal"};
inline constexpr SpecType kGsmPoint{kHybridShape, "GSMPoint"};
inline constexpr SpecType kGsmPointCoord{kHybridShape, "GSMPointCoord"};
inline constexpr SpecType kGsmLine{kHybridShape, "GSMLine"};
inline constexpr SpecType kGsmLineNormal{kHybridShape, "GSMLineNormal"};
inline constexpr SpecType kGsmCircle{kHybridShape, "GSMCircle"};
inline constexpr SpecType kGsmDirection{kHybridShape, "GSMDirection"};
inline constexpr SpecType kGsmPositionTransfo{kHybridShape, "GSMPositionTransfo"};
inline constexpr SpecType kGsmPlaneOffset{kHybridShape, "GSMPlaneOffset"};
inline constexpr SpecType kGsmPlaneOffsetPt{kHybridShape, "GSMPlaneOffsetPt"};
inline constexpr SpecType kGsmOffset{kHybridShape, "GSMOffset"};
inline constexpr SpecType kGsmSweep{kHybridShape, "GSMSweep"};
inline constexpr SpecType kGsmFill{kHybridShape, "GSMFill"};
inline constexpr SpecType kGsmLoft{kHybridShape, "GSMLoft"};
inline constexpr SpecType kGsmLoftSection{kHybridShape, "GSMLoftSection"};
inline constexpr SpecType kGsmLoftGuide{kHybridShape, "GSMLoftGuide"};
inline constexpr SpecType kGsmFillet{kHybridShape, "GSMFillet"};
inline constexpr SpecType kGsmIntersect{kHybridShape, "GSMIntersect"};
inline constexpr SpecType kGsmProject{kHybridShape, "GSMProject"};
inline constexpr SpecType kGsmJoin{kHybridShape, "GSMAssemble"};
inline constexpr SpecType kGsmInverse{kHybridShape, "GSMInverse"};
inline constexpr SpecType kGsmSplit{kHybridShape, "GSMSplit"};
inline constexpr SpecType kGsmTrim{kHybridShape, "GSMTrim"};
inline constexpr SpecType kGsmExtrapol{kHybridShape, "GSMExtrapol"};
inline constexpr SpecType kGsmNear{kHybridShape, "GSMNear"};
inline constexpr SpecType kGsmScaling{kHybridShape, "GSMScaling"};
inline constexpr SpecType kGsmSymmetry{kHybridShape, "GSMSymmetry"};
inline constexpr SpecType kGsmRotate{kHybridShape, "GSMRotate"};
inline constexpr SpecType kGsmTranslate{kHybridShape, "GSMTranslate"};
inline constexpr SpecType kGsmAffinity{kHybridShape, "GSMAffinity"};
inline constexpr SpecType kGsmExtrude{kHybridShape, "GSMExtrude"};
inline constexpr SpecType kGsmRevol{kHybridShape, "GSMRevol"};
inline constexpr SpecType kGsmExtract{kHybridShape, "GSMExtract"};
inline constexpr SpecType kGsmBlend{kHybridShape, "GSMBlend"};
inline constexpr SpecType kGsmHealing{kHybridShape, "GSMHealing"};
inline constexpr SpecType kGsmLawDistProj{kHybridShape, "GSMLawDistProj"};
inline constexpr SpecType kGsmCurveSmooth{kHybridShape, "GSMCurveSmooth"};
inline constexpr SpecType kGsmSphere{kHybridShape, "GSMSphere"};
inline constexpr SpecType kGsmAxisToAxis{kHybridShape, "GSMAxisToAxis"};
inline constexpr SpecType kGsmMultiSel{kHybridShape, "GSMMultiSel"};
inline constexpr SpecType kGsmAxisLine{kHybridShape, "GSMAxisLine"};
inline constexpr SpecType kGsmCylinder{kHybridShape, "GSMCylinder"};
inline constexpr SpecType kGsmGridTranslate{kHybridShape, "GSMGridTranslate"};
inline constexpr SpecType kGsmTriDim{kHybridShape, "GSMTriDim"};
inline constexpr SpecType kGsmViewSectionIntersect{kHybridShape, "GSM2DViewSectionIntersect"};
inline constexpr SpecType kGsmViewSectionAxisToAxis{kHybridShape, "GSM2DViewSectionAxisToAxis"};
inline constexpr SpecType kGsmAxisExplicit{kHybridShape, "GSMAxisExplicit"};
inline constexpr SpecType kGsmMultiExtract{kHybridShape, "GSMMultiExtract"};
inline constexpr SpecType kGsmPointsRepetition{kHybridShape, "GSMPointsRepetition"};

inline constexpr SpecType kUdfFeature{kUserFeatures, "UdfFeature"};
inline constexpr SpecType kPlane{kWireframe, "Plane"};
inline constexpr SpecType kRelationFormula{kLiterals, "RelationExpFct"};
inline constexpr SpecType kRelationSymmetric{kLiterals, "RelationSymetric"};
inline constexpr SpecType kGeometricalElement{kMechanicalModeler, "GeometricalElement3D"};
inline constexpr SpecType kChamfer{kPartDesign, "Chamfer"};
inline constexpr SpecType kCircPattern{kPartDesign, "CircPattern"};
inline constexpr SpecType kDraft{kPartDesign, "Draft"};
inline constexpr SpecType kEdgeFillet{kPartDesign, "EdgeFillet"};
inline constexpr SpecType kHole{kPartDesign, "Hole"};
inline constexpr SpecType kMirror{kPartDesign, "Mirror"};
inline constexpr SpecType kPadFeature{kPartDesign, "Pad"};
inline constexpr SpecType kPocketFeature{kPartDesign, "Pocket"};
inline constexpr SpecType kRectPattern{kPartDesign, "RectPattern"};
inline constexpr SpecType kShaftFeature{kPartDesign, "Shaft"};
inline constexpr SpecType kShell{kPartDesign, "Shell"};
inline constexpr SpecType kSplit{kPartDesign, "Split"};
inline constexpr SpecType kThickness{kPartDesign, "Thickness"};
inline constexpr SpecType kAdd{kPartDesign, "Add"};
inline constexpr SpecType kRemove{kPartDesign, "Remove"};
inline constexpr SpecType kIntersect{kPartDesign, "Intersect"};
inline constexpr SpecType kAssemble{kPartDesign, "Assemble"};
inline constexpr SpecType kBooleanTrim{kPartDesign, "Trim"};
inline constexpr SpecType kUserPattern{kPartDesign, "UserPattern"};
inline constexpr SpecType kCloseSurface{kPartDesign, "CloseSurface"};
inline constexpr SpecType kGenerativeTool{kPartDesign, "GenerativeTool"};
inline constexpr SpecType kThread{kPartDesign, "Thread"};
inline constexpr SpecType kShePart{kSheetMetalFeatures, "ShePart"};

inline constexpr SpecType kLayoutSketch{kSketchElements, "Sketch"};
inline constexpr SpecType kSketchDatum{kSketchElements, "2DDatum"};
inline constexpr SpecType kSolveManager{kSketchElements, "SolveManager"};
inline constexpr SpecType kSketchSupport{kSketchElements, "SketchSupport"};
inline constexpr SpecType kSketchPoint{kSketchElements, "2DPoint"};
inline constexpr SpecType kSketchLine{kSketchElements, "2DLine"};
inline constexpr SpecType kSketchCircle{kSketchElements, "2DCircle"};
inline constexpr SpecType kSketchEllipse{kSketchElements, "2DEllipse"};
inline constexpr SpecType kSketchSpline{kSketchElements, "2DSplineCurve"};
inline constexpr SpecType kSplinePoint{kSketchElements, "2DCstPoint"};
inline constexpr SpecType kSplineTangent{kSketchElements, "2DCstPoint_Tangent"};
inline constexpr SpecType kSketchNurbs{kSketchElements, "2DUnspec"};
inline constexpr SpecType kSketchPolyline{kSketchElements, "2DPolyline"};
inline constexpr SpecType kSketchConnect{kSketchElements, "Connect"};
inline constexpr SpecType kSketchConic{kSketchElements, "Conic"};

}  // namespace spec_type
