/*
 * Decides from a feature's catalog and type index whether the tree shows it, and which attribute
 * holds what an operation replaces. A type index has meaning within its catalog, so the tree test
 * picks the catalog first and then searches the indexes of the names listed for it. The operand
 * lookup compares the index alone, so its caller has to settle the catalog beforehand, as
 * FindColorOfFeature does with kHybridShape. A feature that matches nothing gives false or null.
 */
#include "norvlumo/reader/part/features/feature_kinds.h"

namespace norvlumo::features {

bool IsTreeFeatureKind(const Feature* feature) {
  // The index is read once and shared by all cases. binary_search needs ascending indexes, and the
  // names below are in no such order, so TypesNamed has to return its result sorted.
  const auto isAmong = [type = Feature::GetTypeIndex(feature)](const auto& types) {
    return std::ranges::binary_search(types, type);
  };
  switch (CatalogOf(feature)) {
    case kHybridShape:
      // Names are looked up in the catalog given first, so a new kind belongs under the case of
      // its own catalog. Listed elsewhere, it would be compared with the indexes of other types.
      return isAmong(TypesNamed(
          kHybridShape, "GSMZeroDim", "GSMMonoDim", "GSMBiDim", "GSMPoint", "GSMLine", "GSMCircle",
          "GSMCurvePar", "GSMCurve", "GSMConnect", "GSMCorner", "GSMBoundary", "GSMDevelop", "GSMDirection",
          "GSMPlane", "GSMOffset", "GSMSweep", "GSMFill", "GSMLoft", "GSMFillet", "GSMIntersect",
          "GSMProject", "GSMAssemble", "GSMInverse", "GSMSplit", "GSMTrim", "GSMExtrapol", "GSMNear",
          "GSMScaling", "GSMSymmetry", "GSMRotate", "GSMTranslate", "GSMAffinity", "GSMExtrude", "GSMRevol",
          "GSMExtract", "GSMExtremum", "GSMConic", "GSMHelix", "GSMBlend", "GSMCombine", "GSMHealing",
          "GSMLaw", "GSMSpine", "GSMCoupling", "GSMReflectLine", "GSMWSupportSet", "GSMWSupport",
          "GSMCurveSmooth", "GSMExtremumPolar", "GSMSpiral", "GSMSphere", "GSOWrapCurve", "GSOBump",
          "GSMLineCorner", "GSMAxisToAxis", "GSOWrapSurface", "GSMMultiSel", "GSM3DWSupport",
          "GSMFilletTriTangent", "GSOVariableOffset", "GSM3DCurveOffset", "GSMTransferedZeroDim",
          "GSMTransferedMonoDim", "GSMTriDim", "GSMAxisExplicit", "GSMMultiExtract"));
    case kUserFeatures:
      return isAmong(TypesNamed(kUserFeatures, "UdfFeatureSet", "UdfFeature"));
    case kAxisSystems:
      return isAmong(TypesNamed(kAxisSystems, "AxisSystem"));
    case kLiterals:
      return isAmong(TypesNamed(kLiterals, "String", "RelationSet", "LENGTH", "ParameterSet"));
    case kMechanicalModeler:
      return isAmong(TypesNamed(kMechanicalModeler, "GeometricalElement3D", "Solid", "MechanicalTool",
                                "GSMTool", "HybridBody"));
    case kPartDesign:
      return isAmong(TypesNamed(
          kPartDesign, "Chamfer", "CircPattern", "Draft", "Fillet", "FaceFillet", "TritangentFillet",
          "EdgeFillet", "HoleSimpleType", "HoleTaperedType", "HoleCounterSunkType", "HoleCounterBoredType",
          "HoleCounterDrilledType", "Hole", "Mirror", "Pad", "Pocket", "RectPattern", "Revol", "Shaft",
          "Groove", "Shell", "Split", "Stiffener", "Sweep", "Rib", "Slot", "Thickness", "Add", "Remove",
          "Intersect", "Assemble", "Trim", "UserPattern", "SewSurface", "CloseSurface", "ThickSurface",
          "Thread", "MultiPad", "MultiPocket", "RemoveFace", "Align", "AutoFillet", "AutoDraft"));
    case kSketches:
      return isAmong(TypesNamed(kSketches, "PRTSketch"));
    case kSketchElements:
      return isAmong(TypesNamed(kSketchElements, "2DPoint", "2DLine", "2DCircle", "2DEllipse",
                                "R7ProjectedGeometrySet", "R7IntersectedGeometrySet", "SilhouetteGeomSet"));
    case kCloudEditor:
      return isAmong(TypesNamed(kCloudEditor, "CLDGeom"));
    case kTechnoFeatures:
      return isAmong(TypesNamed(kTechnoFeatures, "CATTRThread", "CATTRHole"));
    case kBores:
      return isAmong(TypesNamed(kBores, "MWFBore"));
    case kSheetMetalParts:
      return isAmong(TypesNamed(kSheetMetalParts, "CATSmCutOut", "CATSmHole", "CATSm_Stamp", "CATSmCorner",
                                "CATSm_Recognize", "CATSm_Hole3D"));
    case kSheetMetalFeatures:
      return isAmong(TypesNamed(kSheetMetalFeatures, "ShePart"));
    case kAssemblyFeatures:
      return isAmong(TypesNamed(kAssemblyFeatures, "AssyPrtSPLIT", "AssyPrtHOLE", "AssyPrtPOCKET",
                                "AssyPrtADD", "AssyPrtREMOVE"));
    case kSheetMetalDesign:
      return isAmong(TypesNamed(kSheetMetalDesign, "CATSmd_Wall", "CATSmd_Bend", "CATSmd_NewWallOnEdge",
                                "CATSmd_Stamp"));
    // A catalog without a case has nothing in the tree, the unknown and the broken one included.
    default:
      return false;
  }
}

const char* GetOperandAttributeName(const Feature* feature) {
  struct Row {
    std::int32_t index;  // in whatever catalog
    const char* attribute;
  };
  // The attributes are string literals, so the pointer handed out stays valid and the caller owns
  // nothing.
  static constexpr Row kOperands[] = {
      {kGsmJoin.index, "Elements"},      {kGsmInverse.index, "InverseElem"},
      {kGsmSplit.index, "ToCut"},        {kGsmTrim.index, "Trimmed"},
      {kGsmExtrapol.index, "Support"},   {kGsmNear.index, "MultiElement"},
      {kGsmHealing.index, "BodyToHeal"}, {kGsmCurveSmooth.index, "CurveToSmooth"},
  };
  // The projection compares index alone: a split finds "ToCut", but so would a type of another
  // catalog that has the same number.
  const Row* row = std::ranges::find(kOperands, Feature::GetTypeIndex(feature), &Row::index);
  // Null tells FindColorOfFeature that there is no operand to follow, which ends its walk.
  return row == std::end(kOperands) ? nullptr : row->attribute;
}

}  // namespace norvlumo::features
