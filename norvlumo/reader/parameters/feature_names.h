// The data of CKvFeatureNameTable.
#pragma once

#include <cstdint>
#include <string_view>

namespace norvlumo::feature_names {

// The internal names that have a display name, each followed by a blank. Those of catalog 5 include all
// magnitudes, which are not repeated here.
struct Catalog {
  // The number of the catalog, as FindDisplayName takes it beside the internal name. It is not the
  // position in kCatalogs, because the numbers have gaps: catalog 5 is the fourth row, at position
  // 3. The number is needed to tell names apart, since the same internal name stands in several
  // catalogs, for instance "Point" in 2, 8 and 12, and "Length" in 8 and 9. Each number occurs
  // once at present, and the rows ascend by it: 0, 2, 3, 5, 8 and so on up to 36.
  std::int32_t index;
  // One run of text, which a reader has to cut at the blanks. The language joins neighbouring
  // literals with nothing between them, so the blank at the end of each line keeps two names
  // apart: without the one after "GSMBoundary GSMCircle" the text would run on as
  // "GSMCircleGSMCircleBitangentPt". The blank after the last name lets a search for a name with
  // its blank find that one too. Such a search must also look at what stands in front, since
  // "Limit " in catalog 9 also ends "FirstLimit ", and without the blank "GSMPlane" also begins
  // "GSMPlaneAngle".
  std::string_view names;
};
// clang-format off
inline constexpr Catalog kCatalogs[] = {
  {0,
    "GSMZeroDim GSMMonoDim GSMBiDim GSMTriDim GSM2DViewSectionAssemble GSM2DViewSectionAxisToAxis "
    "GSM2DViewSectionIntersect GSM2DViewSection GSM2DViewSectionGroup GSM2DViewSectionGroupCutEltsSet "
    "GSM2DViewThickness GSM3DWSupport GSMAffinity GSMAssemble GSMAxisOnFly GSMBlend GSMBoundary GSMCircle "
    "GSMCircleBitangentPt GSMCircleBitangentRad GSMCircleCtrPt GSMCircleCtrRad GSMCircleTritangent "
    "GSMCircle2PointsRad GSMCircle3Points GSMCircleCenterAxis GSMCircleCenterTangent GSMCombine "
    "GSMCompassDirection GSMCompassDirectionV5 GSMConic GSMConnect GSMCorner GSMCurve GSMCurvePar "
    "GSMCurveSmooth GSMCylinder GSMDevelop GSMDirection GSMSurfaceAxis GSMEndpoint GSMExtract GSMExtrapol "
    "GSMExtremum GSMExtremumPolar GSMExtrude GSMContour GSMFill GSMFillet GSMFilletBiTangent GSMGridFace "
    "GSMGridSet GSMGridSubset GSMHealing GSMHelix GSMIntersect GSMInverse GSMLaw GSMLawDistProj GSMLine "
    "GSMLineAngle GSMLineNormal GSMLineBisecting GSMLineBiTangent GSMLineCorner GSMLinePtDir GSMLinePtPt "
    "GSMLineTangency GSMAxisLine GSMLoft GSMLoftSolid GSMLoftShape GSMLoftVolume GSMMask GSMMaskSet "
    "GSMMidpoint GSMMultiplePoint GSMMultiSel GSMNear GSMFar GSMOffset GSMPlane GSMPlaneAngle "
    "GSMPlaneEquation GSMPlaneMean GSMPlaneNormal GSMPlaneOffset GSMPlaneOffsetPt GSMPlaneTangent "
    "GSMPlane1Curve GSMPlane1Line1Pt GSMPlane2Lines GSMPlane3Points GSMPlaneBetween GSMPoint "
    "GSMCuttingPoint GSMGridPoint GSMGridPlane GSMPointCenter GSMPointBetween GSMPointCoord "
    "GSMPointOnCurve GSMPointOnPlane GSMPointOnSurface GSMPointTangent GSMPositionTransfo GSMProject "
    "GSMReflectLine GSMRevol GSMRollingOffset GSMRotate GSMScaling GSMSection GSMSectionPrefix "
    "GSMSectionContainer GSMSilhouette GSMSphere GSMSpine GSMSpiral GSMSplit GSMSurfaceSimplification "
    "GSMSweep GSMSweepCircle GSMSweepConic GSMSweepSegment GSMSweepUnspec GSMSweepSketch "
    "GSMSweepVarSketch GSMSketchStacked GSMGoToProfileDef GSMSymmetry GSMAxisToAxis GSMTranslate "
    "GSMUnfold GSMTransferedZeroDim GSMFoldedZeroDim GSMUnfoldedZeroDim GSMTransferedMonoDim "
    "GSMFoldedMonoDim GSMUnfoldedMonoDim GSMGridTranslate GSMTrim GSMVolumeExtrude GSMVolumeRevol "
    "GSMVolumeSweep GSMWSupportSet GSMWSupport GSMGridSetWSupport GSMXaxis GSMYaxis GSMZaxis "
    "GSM3DCurveOffset GSMMultiExtract GSMCurveEquations GSMTweakFace GSMTweakFace_Transform "
    "GSMTweakFace_Offset GSMTweakFace_Deform GSOBump GSOJunction GSOSeatDiabolo GSOShapeMorphing "
    "GSOVariableOffset GSOWrapCurve GSOWrapSurface GSOBlendCorner GSMMidSurface GSMPointsRepetition "
    "GSMDisconnect GSMMultiRemoveTopology GSMAxisRepetition "},
  {2,
    "Point Line Plane Exported2DGeometry "},
  {3,
    "AxisSystem "},
  {5,
    "Boolean Check Configuration DesignTable EquivalentDimensions Value Formula Information Integer "
    "Optimizations ProductTable Real String TargetValue false true Date ABS_VISC AMPER CPOISE "
    "CheckSeverity CkeLaw CkeObjectRef ConstraintSatisfaction DISSOLID DTLotusSheet DTSheet DTTextSheet "
    "DistanceToS DoE GoalInfBound GoalSupBound HEAT_CAP HERTZ KIN_VISC KweMacrosSet LINFORCE ListType "
    "ListSize M2__S MOL_WGHT NUMBER OptFreeParameter OptGoal OptInfRange OptOptimization "
    "OptOptimizationSet OptProblem OptStep OptSupRange OptimizationConstraint PRCNTGE ParameterSet "
    "Program RATIO RelationExpCtr RelationExpEqu RelationExpFct RelationExpPg RelationSet SCALAR SLOPE "
    "SP_H_CAP SRATIO SUR_TENS SUSSOLID SetOfEquation THRMCOND dteDocTemplate kweAction kweReaction "
    "kweVBScript warning MASSIEUFUNCTION PLANCKFUNCTION CONDUCTIVITY MOLECULARCONCENTRATION "
    "ELECTRICDIPOLEMOMENTOFMOLECULE ELECTROLYTICCONDUCTIVITY ACTIVITY LETHARGY NEUTRONYIELDPERFISSION "
    "NEUTRONYIELDPERABSORPTION STRESS_OVER_SQUARE_TEMPERATURE VOLUMEDENSITYOFCURRENT "
    "CONCENTRATED_ION_CONCENTRATION_FLUX DISTRIBUTED_ION_CONCENTRATION_SURFACE_FLUX "
    "DISTRIBUTED_ION_CONCENTRATION_BODY_FLUX TEMPERATURE_GRADIENT "},
  {8,
    "Solid Surface Plane Curve Line Circle Point Skin Constraint PartBody WetArea Volume Mass Density "
    "Angle Distance Length Radius Activity Open_body BRepFtrWithContract MechanicalPart "
    "GeometricalElement3D _3DDatum FeatureAXIS FeatureEXTREMITY FeatureFSUR FeatureRSUR FeatureFEDGE "
    "FeatureREDGE FeatureBORDERREDGE FeatureWIREREDGE FeatureFVERTEX FeatureBORDERFVERTEX "
    "FeatureWIREFVERTEX FeatureBoundingPlane FeaturePLANARSUBELEMENT FeaturePOINTONEDGE "
    "FeatureIntersectionEdge Delegate ConstraintASM ConstraintPRT ConstraintDYS MfConstraint "
    "MfFixConstraint MfLengthConstraint MfAngleConstraint MfMode MfActivity MfLength MfAngle CstAttr_Mode "
    "CstAttr_Mode_Constrained CstAttr_Mode_Measured MechanicalTool HybridBody GeometricalSet "
    "LinearGeometricalSet OrderedGeometricalSet xyplane yzplane zxplane MechanicalPartProperties "
    "MeasuredBy mode display_parameter_mode BrepFtrVERTEX BrepFtrEDGE BrepFtrFACE BrepFtrVOLUME "
    "FeatureDOMAIN FeatureVOLUME "},
  {9,
    "ConicRatio Limit FirstLimit SecondLimit Length ChamferRibbon Chamfer Length1 Length2 CircPattern "
    "AngularNumber Draft MinRadius MaxRadius VariableEdgeFillet EdgeRibbon FaceFillet EdgeFillet Radius "
    "ChordalLength Height Offset Hole Simple Tapered Countersunk Counterbored Counterdrilled Diameter "
    "Depth Threaded Flat Trimmed Angle Blind Mirror Pad Pocket RectPattern i j Shaft Groove StartAngle "
    "EndAngle Scaling Shell Split Stiffener Rib Slot Thickness Add Remove Intersect Assemble Trim "
    "TritangentFillet CloseSurface ThickSurface SewSurface Deviation RemoveFace Thread UserPattern "
    "Pattern Fillet ConstantEdgeFillet DraftSubDomain Pitch LocationElement Thickness1 Thickness2 "
    "ThinMode NeutralFiber MergeEnd StiffenerMode Solid Thickness_Value AutoFillet AutoDraft ThickThin1 "
    "ThickThin2 HoleLimit FirstAngle SecondAngle LimitedFace Defeaturing CornerSetback SetBack Partition "
    "ThicknessParm RadialNumber RadialStep AngularStep RadialPosition AngularPosition FilletRadius "
    "SimpleHole TaperedHole CounterSunkHole CounterBoredHole CounterDrilledHole CounterBoreDiameter "
    "CounterBoreDepth CounterDrillDiameter CounterDrillDepth CounterDrillAngle CounterSunkDiameter "
    "CounterSinkDepth CounterSinkAngle CounterSinkDiameter TaperedAngle BottomType V_Bottom HoleType Pas "
    "ThreadingDepth DiameterThread BottomAngle Right_Threaded Left_Threaded Up_To_Last Up_To_Next "
    "Up_To_Plane Up_To_Surface LimitType TapSide MultiPad MultiPocket ExtrusionDomain Nb1 Nb2 Step1 Step2 "
    "Nu Nv AngleXY IntOffset ExtOffset Align DefaultInsideThickness DefaultOutsideThickness "
    "DefaultThickness MaxDeviation DraftParam ExtractGeometry NewActivity FirstLength SecondLength "
    "BotOffset TopOffset SurfaceOffset BlendVertex SetBackValue ThreadSide AttrNeutralFiber "
    "AttrNoNeutralFiber AttMergeEnd AttNoMergeEnd AttThick AttNoThick FromSide FromTop SolidCombine "
    "RoundRadius AutoFilletRadius CurvatureRadius Metric_Thin Metric_Thick No_Std NewDiameter NewLength "
    "NewBottomAngle NewThreadDepth NewDiameterThread NewPas NewThreadDescription NewDepth NewAngle "
    "OffsetFromSurface ThreadDescription StandardType InternalDiameter RotationSide StaggerStep "
    "StaggerAngle MinValue MaxValue CornerVertex Clear_All Get_Current_Solid "},
  {10,
    "ASMPRODUCT PRDREP PRDCTXINPUT PRDCTXREPO "},
  {11,
    "Sketch Plane2DL Profile2DL Axis2DL "},
  {12,
    "Sketch Axis HDirection VDirection Geometry Point Line Circle Ellipse Parabola Hyperbola Curve "
    "Contour Origin UserObject Spline Polyline Offset Connect Conic Clothoid Arc Output Section "
    "FixTogether Activity Profile OffsetCurve ConcatenatedCurve Inverted Nurbs OutputAxis OutputPlane "
    "Text SketchSupport CstPoint CstPointTangent ProjectedGeomSet IntersectedGeomSet ImportedGeometry "
    "Unspec3DGeom PointOnCurve Datum SilhouetteGeomSet OffsetGeomSet OutputManager CheckG0 CheckG1 "
    "CheckG2 CheckManifold ProfileOffset Orient HAlign 2DTextHAlign1 2DTextHAlign2 2DTextHAlign3 VAlign "
    "2DTextVAlign1 2DTextVAlign2 2DTextVAlign3 2DTextVAlign4 2DTextVAlign5 2DTextVAlign6 2DTextVAlign7 "
    "TextString FontFamily FontSubFamily FontSize CharSpacing CharRatio HMirror "},
  {14,
    "CLDGeom PointOnCloud CldDistAnalysis CldColorMap CldCurve CATCldZLevelMap CldTessellate CldBoolean "
    "CldCurvature CldMeshIntersect CATCldMeshMorphing CldDiscrCurve CldMultiSection CldExcavation "
    "CldSplit CldMeshExtend CldBreakLines "},
  {16,
    "CATTechnoResultOutput CATTechnoResultOutput2 "},
  {17,
    "CATTRHole CATTRThread CATTRUserFeature CkeHoleAnchorType CkeHoleAngle CkeHoleAngleDownTol "
    "CkeHoleAngleUpTol CkeHoleBottomLimitAngle CkeHoleBottomLimitAngleDownTol "
    "CkeHoleBottomLimitAngleUpTol CkeHoleBottomLimitLength CkeHoleBottomLimitLengthDownTol "
    "CkeHoleBottomLimitLengthUpTol CkeHoleBottomLimitType CkeHoleCounterDepth CkeHoleCounterDepthDownTol "
    "CkeHoleCounterDepthUpTol CkeHoleCounterDiameter CkeHoleCounterDiameterDownTol "
    "CkeHoleCounterDiameterUpTol CkeHoleDiameter CkeHoleDiameterDownTol CkeHoleDiameterUpTol CkeHoleType "
    "CkeIsThreaded CkeHoleGeometricDescription CkeHoleCounterSunkDiameter CkeThreadDiameter "
    "CkeThreadDiameterDownTol CkeThreadDiameterUpTol CkeNominalDiameter CkeDepth CkeDepthDownTol "
    "CkeDepthUpTol CkePitch CkePitchDownTol CkePitchUpTol CkeThreadType "
    "CkeDisplayInDraftingWithDescription CkeKeyOfThread CkeSupportDiameter CkeSupportDiameterDownTol "
    "CkeSupportDiameterUpTol CkeThreadDescription "},
  {28,
    "AssyPrtSPLIT AssyPrtHOLE AssyPrtPOCKET AssyPrtADD AssyPrtREMOVE AssyParmHoleDiameter "
    "AssyParmHoleDepth AssyParmPocketEndDepth AssyParmPocketStartDepth "
    "AssyFeatLinks.AssyFeatInputLinkType "},
  {36,
    "CATStLoftFeatureName CATStFrfSweepFeatureName CATStUntrimFeatureName CATStCrvUntrimFeatureName "
    "CATStFSLoftFeatureName CATSt3DCurveFeatureName CATStCrvFilletFeatureName CATStFillFeatureName "
    "CATStIsoparamCurveFeatureName CATStIsoparamSwitchDirectionName CATStIsoparamPropagateName "
    "CATStSurfaceMatchFeatureName CATStOptimizerFeatureName StContinuityFeature "
    "StContinuityBehaviorFeature StMovingFrameFeature StMappingLawFeature StWeightFunctionFeature "
    "CATStFreeContinuity CATStPointContinuity CATStCrossTangentContinuity "
    "CATStProportionalTangentContinuity CATStCurvatureContinuity CATStIntersectionFeatureName "
    "CATStApproximationFeatureName CATStIntersectGsmFeatureName CATStTopoTypeFeatureName "
    "CATStTopoFilletFeatureName CATStPatchFeatureName CATStTranslation CATStOnContour "
    "CATStOnContourOnSurface CATStFixedDirection CATStBreakSurfaceFeatureName "},
};
// clang-format on

// The display names that are known and differ from their internal name.
struct Known {
  // Counts in the same numbers as Catalog::index, and together with the name identifies a row. The
  // rows ascend by this number, but within a catalog they do not ascend by name: "GSMZeroDim"
  // stands before "GSMMonoDim", and "GSMTriDim" before "GSMAssemble". A binary search for the pair
  // of both would therefore miss rows; a reader has to go through them one by one or put them into
  // a sorted container first. Not each catalog has rows here: 11, with "Sketch" and "Plane2DL",
  // has none.
  std::int32_t catalog;
  // The internal name, spelled as in Catalog::names but without the blank behind it. Views compare
  // character by character, so case counts: "LENGTH" here is a magnitude of catalog 5, while
  // "Length" is a name of catalogs 8 and 9. Magnitudes such as "LENGTH" and "ENTROPY" have rows
  // here although the text of catalog 5 does not list them, which a check of one table against the
  // other must allow for. The display name cannot be had by cutting off a prefix:
  // "GSMCompassDirection" is shown as "RobotDirection", and it is "GSMCompassDirectionV5" that
  // becomes "CompassDirection".
  std::string_view name;
  // The text to show, which differs from the internal name in each row. It does not lead back to
  // one internal name: "MechanicalTool" and "HybridBody" in catalog 8 both give "Body", and the
  // two rows of catalog 16 both give "Technological Results". It can also equal the internal name
  // of something else in the same catalog, as "Pitch" for "Pas" in catalog 9, which lists a
  // "Pitch" of its own. So keep the internal name as the key and use this one for display. The
  // blank at the end of "Pressure x force over frequency " belongs to the text, and a comparison
  // without it fails.
  std::string_view displayName;
  // Empty where the release makes no difference, so an empty view means that displayName holds
  // throughout, not that there is no text to show. Three rows set it, all in catalog 5:
  // "HEATCAPACITY", for one, is "Heat Capacity" before release 30 and "Specific Heat Capacity"
  // from then on, while "LENGTH" is "Length" in both. The default lets the other rows stop after
  // three values. That works because this field is the last: a further text field put in front of
  // it would take over the fourth value of those three rows, and the compiler would not object.
  std::string_view fromRelease30 = {};
};
// A constant array of views on string literals, so it needs no set-up at run time and its texts
// last as long as the program. Being inline, it is one object however many sources include this
// header. It covers just a part of the names in kCatalogs: a name without a row has either a
// display name equal to the internal one or one that is not known, and the table does not tell
// which. Each pair of catalog and name occurs once; a second row for a pair would leave it to the
// reader's order which text wins. Keep new rows with those of their catalog.
inline constexpr Known kKnown[] = {
    {0, "GSMZeroDim", "Point"},
    {0, "GSMMonoDim", "Curve"},
    {0, "GSMBiDim", "Surface"},
    {0, "GSMTriDim", "Volume"},
    {0, "GSMAssemble", "Join"},
    {0, "GSMCurve", "Spline"},
    {0, "GSMLineCorner", "Polyline"},
    {0, "GSMRevol", "Revolute"},
    {0, "GSMLoft", "Multi-sections element"},
    {0, "GSMSectionPrefix", "Sub-"},
    {0, "GSMCompassDirection", "RobotDirection"},
    {0, "GSMCompassDirectionV5", "CompassDirection"},
    {0, "GSMPointCenter", "Point centre"},
    {0, "GSMMultiRemoveTopology", "Erase"},
    {2, "Exported2DGeometry", "Exported2DGeom"},
    {3, "AxisSystem", "Axis System"},
    {5, "LENGTH", "Length"},
    {5, "ParameterSet", "Parameters"},
    {5, "ListType", "List"},
    {5, "RelationExpFct", "Formula"},
    {5, "DISPLACEMENTXFORCE_OVER_FREQUENCY", "Displacement x force over frequency "},
    {5, "PRESSUREXFORCE_OVER_FREQUENCY", "Pressure x force over frequency "},
    {5, "ENTROPY", "Entropy", "Specific Entropy"},
    {5, "HEATCAPACITY", "Heat Capacity", "Specific Heat Capacity"},
    {5, "SPECIFIC_HEAT_PER_UNIT_VOLUME", "Specific heat per unit volume", "Heat capacity per unit volume"},
    {8, "MechanicalPart", "Part"},
    {8, "MechanicalTool", "Body"},
    {8, "HybridBody", "Body"},
    {8, "LinearGeometricalSet", "Ordered Geometrical Set"},
    {8, "xyplane", "xy plane"},
    {8, "Delegate", "Sub-Element"},
    {9, "Pas", "Pitch"},
    {9, "Align", "ReplaceFace"},
    {9, "CounterSunkDiameter", "Counterdrilled sunk diameter"},
    {10, "ASMPRODUCT", "Product"},
    {10, "PRDREP", "Shape"},
    {10, "PRDCTXINPUT", "Contextual Reference"},
    {10, "PRDCTXREPO", "Contextual Set"},
    {12, "SketchSupport", "AbsoluteAxis"},
    {12, "2DTextHAlign1", "Left"},
    {14, "CLDGeom", "Cloud of Points"},
    {16, "CATTechnoResultOutput", "Technological Results"},
    {16, "CATTechnoResultOutput2", "Technological Results"},
    {17, "CkeHoleDiameterUpTol", "Diameter Up Tol"},
    {28, "AssyParmPocketEndDepth", "FistLimitDepth"},
    {28, "AssyParmPocketStartDepth", "SecondLimitDepth"},
    {36, "CATSt3DCurveFeatureName", "3D Curve"},
    {36, "CATStProportionalTangentContinuity", "Proportionnal tangent continuity"},
};

}  // namespace norvlumo::feature_names
