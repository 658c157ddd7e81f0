// The internal names that the paths of design tables show under a display name, each followed by a blank. A
// name's index is its place in its category. The categories stand in the order in which they are searched.
#pragma once

#include <cstdint>
#include <string_view>

namespace norvlumo::design_table_names {

// Holds the fixed lists of internal names that a path of a design table is matched against, split
// into numbered categories. A lookup walks kCategories from its first entry to its last and stops
// at the first category that has the whole name; that category's number and the name's place in
// its list form a DesignTableName, from which the display text in a language is then chosen. The
// array's order decides which category wins a shared name, while the number identifies the winner,
// and the two don't run in step. The tables are compile-time constants, so no setup has to come
// before their use.
enum CategoryNumber : std::int32_t {
  // The three names here show how a place is fixed: Plane2DL comes directly after Sketch, and
  // Profile2DL directly after Plane2DL. A name added at the end leaves the places before it alone,
  // but one put in front of Plane2DL would move both it and Profile2DL on by one, and a display
  // text chosen by index would then belong to the wrong name. The same holds for the lists of the
  // other categories.
  kSketch = 1,
  // The underscore at the head of names such as _PartNumber and _Revision is part of the name and
  // has to be there in the text looked up. PartNumber without it stands in none of the lists, so
  // LookupDesignTableName has nothing to give for it and TranslateDesignTableName hands back
  // PartNumber as it came.
  kProduct = 2,
  // This category is searched third, ahead of the larger lists that share its short parameter
  // names, so it takes them all. NewActivity, for example, also stands under numbers 5, 8 and 11,
  // and Angle under 6, 8, 9 and 11, yet a lookup by name gives 3 for both. Adding a name here
  // therefore reaches beyond this list: BendRadius is now found under 8, and an entry for it here
  // would turn that result into 3.
  kPartDesign = 3,
  // Up to this category, number and place in kCategories agree when places are counted from one:
  // 1, 2, 3, 4. The next entry of the array is kKnowledge with number 14, so the agreement ends
  // here. The names keep their mixed spelling, as in AssyPrtHOLE beside AssyParmHoleDepth, and are
  // separate from part design names such as Hole, because a name counts only as a whole.
  kAssembly = 4,
  // Number 5 belongs to the sixth entry of kCategories, since kKnowledge is searched before it.
  // The list has 22 names, with NewActivity in the fifteenth place. A lookup by name finds
  // NewActivity under kPartDesign first and doesn't come as far as this one, but its entry still
  // counts: without it Origin would move from the sixteenth place to the fifteenth, and each name
  // after Origin would move up with it.
  kAxisSystem = 5,
  // Angle, Diameter, Length, Length1, Length2, Pitch and Radius are also part design names, and a
  // lookup by name gives them number 3 rather than 6. In turn this list comes before the plant and
  // second sheet-metal lists, so Height and Width come out as 6 and not 9, and Activity as 6 and
  // not 11. The list also has names of a single letter, for which a comparison of whole names
  // matters most, as such a letter occurs inside a great many others.
  kSurface = 6,
  // Several names here differ by a few letters only, for example CATCoEOPGrpFeatName and
  // CATCoEOPGroupFeatName, or CATCoZonesGrpFeatName and CATCoTransZonesGrpFeatName. Each is an
  // entry with a place of its own, so they can't be merged or respelled to match without shifting
  // the names behind them. The stacking and ply names have their own category, number 13, which is
  // searched last.
  kComposites = 7,
  // This list is searched before kPlant and kSecondSheetMetal and so wins the names it shares with
  // them. BendRadius stands in all three and comes out as 8; BendAngle, KFactor, FlatBendAngle and
  // Clearance are shared with number 11 and also come out as 8. It loses Length, Angle, Radius and
  // NewActivity to kPartDesign. Moving this entry behind either of the other two in kCategories
  // would change those results, although no number or name had changed.
  kSheetMetal = 8,
  // Many of the general names here are taken by categories searched earlier. Thickness, Diameter
  // and BottomType come out as 3, Height, Width and Angle2 as 6, and BendRadius and Type as 8.
  // Names such as NominalSize and PipeLength, which no earlier list has, do come out as 9. To
  // reach the plant text for a shared name, a caller has to give GetDesignTableDisplayName a
  // DesignTableName with this category and the name's place, because the name alone leads
  // elsewhere.
  kPlant = 9,
  // Upper and lower case must be kept apart when names are compared: this list has both
  // Elec_CATALOG and Elec_Catalog, in different places, and a comparison that ignored case would
  // give the place of the first for both. Underscores count in the same way, since Elec_BendRadius
  // and Elec_Bend_Radius are two entries. BendRadius_OK isn't BendRadius either, and is found here
  // although BendRadius itself is found under 8.
  kElectrical = 10,
  // Names shared with earlier lists don't come out as 11. RadialNumber, AngularNumber, Nb1, Step1
  // and Pattern are found under kPartDesign, Activity under kSurface, and ShePart, BendRadius and
  // KFactor under kSheetMetal. Names that only this list has, such as WallOnEdge or CornerRelief,
  // do give 11. The shared names still hold their places: taking out RadialNumber would move all
  // the names after it up by one, among them those that are found only here.
  kSecondSheetMetal = 11,
  // Each name here begins with Spd, a prefix that no other category uses, so the place of this
  // entry in the search doesn't change what its names give. Some names are the beginning of
  // others, as SpdCut is of SpdCutout and SpdThickness of SpdThickness2, and only the blank after
  // the shorter one tells them apart. The spellings are keys to be matched letter by letter,
  // SpdJoinClampHeightClearanc included, so a changed spelling would no longer match a path that
  // has the old one.
  kSolidPart = 12,
  // This entry is the last one searched, although its number isn't the highest, so a name that
  // isn't here either has no category at all. Bare words such as Engineering and Manufacturing
  // stand beside the longer EngineeringMirrored and ManufacturingMirrored. StackingMirrored comes
  // before Stacking, so a comparison that stopped at the end of the text looked for, without
  // asking for the blank, would meet the longer names first.
  kStacking = 13,
  // The highest number, but the fifth entry in the search, between kAssembly and kAxisSystem. Code
  // that has a number must therefore look for the entry whose number matches and not use number
  // minus one as a subscript: for 5 that would give subscript 4, which is this entry and not
  // kAxisSystem. Its two names, DesignTable and RelationSet, stand in no other list, so its early
  // place in the search takes nothing away from the categories after it.
  kKnowledge = 14,
};

// One entry of the search table, joining a category's number to its list. It is a plain aggregate,
// so the braces in kCategories fill the number first and the names second, and swapping the
// members would break each entry there. As it holds just an integer and a view, the whole table
// can be constexpr, and its names are neither copied nor allocated.
struct Category {
  // Has the same type as DesignTableName::category, so it can be passed on as it is. The
  // enumerators convert to it without a cast, because CategoryNumber is unscoped and has
  // std::int32_t as its underlying type, which also keeps the braces in kCategories free of a
  // narrowing conversion. Numbers have to stay unique among the entries, or a category number
  // would no longer lead to a single list.
  std::int32_t number;
  // Views a string literal, which lives as long as the program. The compiler joins the quoted
  // pieces of an entry with nothing between them, so the blank before each closing quote is
  // needed: without it the last name of one piece and the first of the next would become one name,
  // and later places would drop by one. A match needs a boundary on both sides. Looking for Type
  // followed by a blank would otherwise hit the end of BottomType in part design and give 3, where
  // the whole name Type gives 8. Text that is empty or contains a blank is no name.
  std::string_view names;
};
// clang-format off
inline constexpr Category kCategories[] = {
  // Sketch elements
  {kSketch,
    "Sketch Plane2DL Profile2DL "},
  // Product structure objects and product properties
  {kProduct,
    "ASMPRODUCT PRDREP PRDCTXINPUT PRDCTXREPO ProductDefinition PartDefinition _ComponentActivationState "
    "_PartNumber _Revision _Definition _Nomenclature _Source _DescriptionRef _InstanceName "
    "_DescriptionInst "},
  // Part design features and their parameters
  {kPartDesign,
    "Limit FirstLimit SecondLimit Length ThicknessParm ChamferRibbon Chamfer Length1 Length2 CircPattern "
    "RadialNumber AngularNumber RadialStep AngularStep RadialPosition AngularPosition Draft FilletRadius "
    "MinRadius MaxRadius VariableEdgeFillet EdgeRibbon FaceFillet EdgeFillet Radius ChordalLength "
    "ConicRatio Hole SimpleHole TaperedHole CounterSunkHole CounterBoredHole CounterDrilledHole Simple "
    "Tapered Countersunk Counterbored Counterdrilled Diameter Depth Threaded CounterBoreDiameter "
    "CounterBoreDepth CounterDrillDiameter CounterDrillDepth CounterDrillAngle CounterSinkDepth "
    "CounterSinkAngle CounterSinkDiameter TaperedAngle BottomType Flat V_Bottom Trimmed HoleType Angle "
    "Pas ThreadingDepth DiameterThread BottomAngle Right_Threaded Left_Threaded Blind Up_To_Last "
    "Up_To_Next Up_To_Plane Up_To_Surface LimitType TapSide Mirror Pad Pocket MultiPad MultiPocket "
    "ExtrusionDomain RectPattern Nb1 Nb2 Step1 Step2 Nu Nv AngleXY i j Shaft Groove StartAngle EndAngle "
    "Scaling Shell IntOffset ExtOffset Split Stiffener Rib Slot Thickness Add Remove Intersect Assemble "
    "Trim TritangentFillet CloseSurface ThickSurface SewSurface RemoveFace Align Thread UserPattern "
    "Pattern Fillet ConstantEdgeFillet DefaultInsideThickness DefaultOutsideThickness DefaultThickness "
    "MaxDeviation DraftParam DraftSubDomain ExtractGeometry NewActivity FirstLength SecondLength "
    "BotOffset TopOffset Pitch SurfaceOffset BlendVertex SetBackValue LocationElement ThreadSide "
    "Thickness1 Thickness2 ThinMode NeutralFiber AttrNeutralFiber AttrNoNeutralFiber MergeEnd AttMergeEnd "
    "AttNoMergeEnd AttThick AttNoThick StiffenerMode FromSide FromTop Solid SolidCombine Thickness_Value "
    "AutoFillet AutoDraft RoundRadius AutoFilletRadius CurvatureRadius ThickThin1 ThickThin2 Metric_Thin "
    "Metric_Thick No_Std OffsetFromSurface ThreadDescription StandardType InternalDiameter RotationSide "
    "HoleLimit "},
  // Assembly features and their parameters
  {kAssembly,
    "AssyPrtSPLIT AssyPrtHOLE AssyPrtPOCKET AssyPrtADD AssyPrtREMOVE AssyParmHoleDiameter "
    "AssyParmHoleDepth AssyParmPocketEndDepth AssyParmPocketStartDepth "},
  // Knowledge objects (design table, relation set)
  {kKnowledge,
    "DesignTable RelationSet "},
  // Axis systems, their origin and axes, reference planes
  {kAxisSystem,
    "AxisSystem AbsoluteAxisSystem OriginX OriginY OriginZ XAxisX XAxisY XAxisZ YAxisX YAxisY YAxisZ "
    "ZAxisX ZAxisY ZAxisZ NewActivity Origin XAxis YAxis ZAxis XYPlane YZPlane ZXPlane "},
  // Wireframe and surface features and their parameters
  {kSurface,
    "GSMZeroDim GSMMonoDim GSMBiDim GSMTriDim GSM2DViewSectionAssemble GSM2DViewSectionAxisToAxis "
    "GSM2DViewSectionIntersect GSM2DViewSection GSM2DViewSectionGroup GSM2DViewSectionGroupCutEltsSet "
    "GSM2DViewThickness GSM3DWSupport GSMAffinity GSMAssemble GSMAxisOnFly GSMBlend GSMBoundary GSMCircle "
    "GSMCircleBitangentPt GSMCircleBitangentRad GSMCircleCtrPt GSMCircleCtrRad GSMCircleTritangent "
    "GSMCircle2PointsRad GSMCircle3Points GSMCircleCenterAxis GSMCircleCenterTangent GSMCombine "
    "GSMCompassDirection GSMConic GSMConnect GSMCorner GSMCurve GSMCurvePar GSMCurveSmooth GSMCylinder "
    "GSMDevelop GSMDirection GSMSurfaceAxis GSMEndpoint GSMExtract GSMExtrapol GSMExtremum "
    "GSMExtremumPolar GSMExtrude GSMFill GSMFillet GSMFilletBiTangent GSMGridFace GSMGridSet "
    "GSMGridSubset GSMHealing GSMHelix GSMIntersect GSMInverse GSMLaw GSMLawDistProj GSMLine GSMLineAngle "
    "GSMLineNormal GSMLineBisecting GSMLineBiTangent GSMLineCorner GSMLinePtDir GSMLinePtPt "
    "GSMLineTangency GSMAxisLine GSMLoft GSMLoftSolid GSMLoftShape GSMLoftVolume GSMMask GSMMaskSet "
    "GSMMidpoint GSMMultiplePoint GSMMultiSel GSMNear GSMOffset GSMPlane GSMPlaneAngle GSMPlaneEquation "
    "GSMPlaneMean GSMPlaneNormal GSMPlaneOffset GSMPlaneOffsetPt GSMPlaneTangent GSMPlane1Curve "
    "GSMPlane1Line1Pt GSMPlane2Lines GSMPlane3Points GSMPoint GSMCuttingPoint GSMGridPoint GSMGridPlane "
    "GSMPointCenter GSMPointBetween GSMPointCoord GSMPointOnCurve GSMPointOnPlane GSMPointOnSurface "
    "GSMPointTangent GSMPositionTransfo GSMProject GSMReflectLine GSMRevol GSMRollingOffset GSMRotate "
    "GSMScaling GSMSection GSMSectionPrefix GSMSectionContainer GSMSilhouette GSMSphere GSMSpine "
    "GSMSpiral GSMSplit GSMSweep GSMSweepCircle GSMSweepConic GSMSweepSegment GSMSweepUnspec "
    "GSMSweepSketch GSMSweepVarSketch GSMSketchStacked GSMGoToProfileDef GSMSymmetry GSMAxisToAxis "
    "GSMTranslate GSMUnfold GSMTransferedZeroDim GSMFoldedZeroDim GSMUnfoldedZeroDim GSMTransferedMonoDim "
    "GSMFoldedMonoDim GSMUnfoldedMonoDim GSMGridTranslate GSMTrim GSMVolumeExtrude GSMVolumeRevol "
    "GSMVolumeSweep GSMWSupportSet GSMWSupport GSMGridSetWSupport GSMXaxis GSMYaxis GSMZaxis "
    "GSM3DCurveOffset GSMMultiExtract GSOBump GSOJunction GSOSeatDiabolo GSOShapeMorphing "
    "GSOVariableOffset GSOWrapCurve GSOWrapSurface 2DViewDfltCornerRad 2DViewThicknessVal A Activity "
    "Activity2 Angle AnglePos Angle1 Angle2 Angle3 Angle4 AngularTolerance AngularThreshold B C "
    "CurvatureDev CurvatureThreshold D DeformationDistance DevUserG0 DevUserG1 Diameter DistanceThreshold "
    "DraftAngle End EndingRadius EndLimStartTension EndLimEndTension GSMSmoothDeviation "
    "GSMSmoothAngleThreshold H Height Length Length1 Length2 Lim1 Lim2 MaximumDeviation MergeDist Offset "
    "Offset1 Offset2 Precision Pitch Pitch2 Pnt1X Pnt1Y Pnt1Z Pnt2X Pnt2Y Pnt2Z Radius RadiusEnd Ratio "
    "RatioX RatioY RatioZ RatioX2 RatioY2 RatioZ2 RatioX3 RatioY3 RatioZ3 RcVal RefAngle Revolutions "
    "SharpnessAngle Start StartingRadius StartLimStartTension StartLimEndTension TangencyAngle "
    "TangencyThreshold Tension Tension1 Tension2 TgtNorme TrickyFaces V Width X XPos Y YPos Z "
    "CornerRadius CornerTension CenterTension Deviation SmoothAngle ConicParam ChordLength "},
  // Composites features
  {kComposites,
    "CATCoFeatureSuperTypeName CATCoBaseContourFeatName CATCoStdContourFeatName CATCoElementGeomFeatName "
    "CATCoLaminateFeatName CATCoDartFeatName CATCoGroupFeatName CATCoZonesGrpFeatName "
    "CATCoTransZonesGrpFeatName CATCoITPGrpFeatName CATCoEngPliesGrpFeatName CATCoManPliesGrpFeatName "
    "CATCoZoneFeatName CATCoTransZoneFeatName CATCoITPFeatName FirstContour CATCoParametersFeatName "
    "CATCoCompositesPDFeatName CATCoSkinSwappingFeatName CATCoMaterialExcessFeatName CATCoEOPGrpFeatName "
    "CATCoEngGeomGrpFeatName CATCoManGeomGrpFeatName CATCoEOPGroupFeatName CompLimitContourFeatName "
    "CompConnGenFeatName CATCoETBSGroupFeatName CATCoETBSFeatName ETBSGroupName "
    "CATCoZonesGrpEOPContourFeatName CATCoZonesGrpEOPGroupFeatName CATCoZonesGrpEOPFeatName "
    "CATCoSymmetryName CATCoFlattenRosetteName "},
  // Sheet-metal features and parameters, first family (walls, walls on edge, bends, stamps)
  {kSheetMetal,
    "ShePart ShmWall ShmWallOnEdge WOEAngle WithBend WOEClearance Limit1 Limit2 SmdExtrude "
    "ExtrudeStartLength ExtrudeEndLength SmdRolledWall SmdFlatBend FlatBendAngle FlatBendRadius ShmBend "
    "ShmCylindricalBend ShmConicalBend BendExtremity BendSurf BendAngle BendRadius Bend_Extremities "
    "Bend_KFactor Bend_KFactorRadius BendSurf_OpenAngle CylindricalBendSurf_Radius "
    "ConicalBendSurf_FirstRadius ConicalBendSurf_SecondRadius ConicalBendSurf_Angle "
    "BendExtremity_RadialLength BendExtremity_AxialLength LeftExtremity RightExtremity "
    "ReliefRadialLengthFormula ReliefRadialLengthFormulaComment ReliefAxialLengthFormula "
    "ReliefAxialLengthFormulaComment BendExtremityTypeFormula BendExtremityTypeFormulaComment "
    "CylindricalBendSurfFormula CylindricalBendSurfFormulaComment DefaultValue SmdMultiCornerRelief "
    "CATSmMultiCornerReliefParamRadius CATSmMultiCornerReliefParamLength ProfileType UserProfileType "
    "CircularType SquareType CircleRadius SquareLength DINNormaFormula KFactor NewActivity "
    "ShmNewWallOnEdgeWithBend ShmNewWallOnEdgeWithoutBend ShmNewWallOnEdgeTangent SmdNewWallOnEdge Type "
    "AutomaticWOE SketchBasedWOE ClearanceType NoClearance MonoDirectionClearance BiDirectionClearance "
    "WallOnEdge_ClearanceType NewWallOnEdge_ClearanceType NewWallOnEdge_ClearanceType_Enum "
    "NewWallOnEdge_ClearanceType_NoClearance NewWallOnEdge_ClearanceType_MonoDir "
    "NewWallOnEdge_ClearanceType_BiDir NewWallOnEdge_WOEType_Enum NewWallOnEdge_WOEType_Automatic "
    "NewWallOnEdge_WOEType_SketchBased NewWallOnEdge_Type WallOnEdge_Type WallOnEdge_LengthCotation "
    "NewWallOnEdge_LengthCotation NewWallOnEdge_WOEHeightCotationType_Enum "
    "NewWallOnEdge_WOEHeightCotationType_OML NewWallOnEdge_WOEHeightCotationType_IML "
    "NewWallOnEdge_WOEHeightCotationType_SML NewWallOnEdge_WOEHeightCotationType_EML "
    "WallOnEdge_SupportExtrapolType NewWallOnEdge_SupportExtrapolType NewWallOnEdge_WOEExtrapolation_Enum "
    "NewWallOnEdge_WOEExtrapolation_WallSupport NewWallOnEdge_WOEExtrapolation_WallCreated Length Angle "
    "Limit_Left Limit_Right Height_Offset Clearance Radius Gap_Value Radius1 IntersectRadius "
    "CATSHMOrderProcess_Alias CATSmdUnfoldStamp_Alias "},
  // Attributes of piping, tubing, duct, equipment and other plant-design objects
  {kPlant,
    "AlternatePartCode BendRadius BranchingRuleName Capacity CommodityType CurrentValvePosition CutAngle "
    "DesignPressure DesignTemperature DimensionCode DuctInsulationSpecification DuctSpecification "
    "EndStyle EndStyle1 EndStyle2 EndStyle3 EndStyle4 EquipmentName FabricationSiteDesignation FlowRate "
    "HeatExchanged HeatTracing InstrumentFuncIdentifier InstrumentLocation InsulationSpecification "
    "InsulationThickness LineCategory MaterialCategory MaterialCode NominalSize NominalSize2 NominalSize3 "
    "NominalSize4 NormalValvePosition NumberOfMiterCuts OKToCut OperatingPressure OperatingTemperature "
    "OutsideDiameter OutsideDiameter2 OutsideDiameter3 OutsideDiameter4 PipeLength PipeSpecification "
    "ProcessVariable Rating Rating2 Rating3 Rating4 ReinforcingPadType RunSizeMaximum RunSizeMinimum "
    "Schedule Schedule2 Schedule3 Schedule4 Service SignalMedium SpecificGravity Standard SymbolName "
    "Thickness TubeLength TubeSpecification TurnAngle WallThickness WallThickness2 WallThickness3 "
    "WallThickness4 WeightDry WeightDryPerUnitLength WeightWet WeightWetPerUnitLength WeldGap WeldType "
    "ZoneType Angle Angle2 AspectRatio Diameter Diameter2 Diameter3 Diameter4 DuctLength "
    "EquivalentDiameter Frequency Height Height2 Height3 Height4 HeightRatio InsulationMaterial "
    "MaterialThickness MaximumNumberOfFlanges Pressure PressureClassRating Shape Shape2 Shape3 "
    "SwitchPosition SystemDescription SystemType Temperature TurnRadius Velocity WaveguideLength "
    "WaveguideSpecification WeldOffset Width Width2 Width3 Width4 WidthRatio HeightOffset WidthOffset "
    "ConcentricOffset Side TangentAngle InSet CenterOffset OrientationAngle Thickness2 BoltThrough "
    "ResourceType Manufacturer Radius RotationDirection Speed AngleIncrement VolumetricAccuracy "
    "LinearAccuracyX LinearAccuracyY LinearAccuracyZ DOF SpeedX SpeedY SpeedZ AccelerationX AccelerationY "
    "AccelerationZ StrokeLengthX StrokeLengthY StrokeLengthZ CMMStyle AngleAMin AngleAMax AngleAIncrement "
    "AngleBMin AngleBMax AngleBIncrement Accuracy MaxStylusLength ProbeTechnology DeflectionAngle "
    "StylusShape EffectiveLength OverallLength StemDiameter Length NumberOfStations AngleMin AngleMax "
    "CableCutInLength RoundCornerRadius ConduitSpecification ConduitLength InsideDiameter InsideDiameter2 "
    "InsideDiameter3 InsideDiameter4 BottomType Weight WeightPerUnitLength RacewaySpecification "
    "RacewayLength InsideWidth InsideWidth2 InsideWidth3 InsideWidth4 InsideHeight InsideHeight2 "
    "InsideHeight3 InsideHeight4 OutsideWidth OutsideWidth2 OutsideWidth3 OutsideWidth4 OutsideHeight "
    "OutsideHeight2 OutsideHeight3 OutsideHeight4 FloorWallThickness RailWallThickness "
    "FloorSectionSpacing Series HangerSpecification LegLength1 LegAngle1 LegPartNumber1 LegLength2 "
    "LegAngle2 LegPartNumber2 PercentageFill NumberOfTiers TierSpacing1 TierSpacing2 TierSpacing3 "
    "TierSpacing4 TierSpacing5 TierWidth TierHeight CableClearance TierPartNumber NumberOfLegs LegWidth "
    "GrowthFactor KeyStationNumber CableVolumeHeight RackSize ClampWidth ClampLength ClampThickness "
    "ClampAngle BoltHole AllowableSupportedWeight OrderSize SymbolNumberFixture HangerKeyStationType "
    "HangerCableCategory HangerCablewayCategory ShapeOfPenetration NumberOfRows NumberOfFramesPerRow "
    "FrameInsideHeightRow1 FrameInsideHeightRow2 FrameInsideWidth MaxCableDiameterAllowed OpeningArea "
    "Zone ForwardFrame ShipSide OffsetForwardFrame OffsetCenterLine ClosureType ClearOpening1 "
    "ClearOpening2 NumberOfDogs CoamingHeight SwingType HingePlacement WindowStyle RungSpacing DeckHeight "
    "BulkheadIntegrity FunctionNumber RelativePosition Usage Insulated InsulationDescription "
    "NumberPaintCoats PaintCode1 PaintThickness1 PaintCode2 PaintThickness2 PaintCode3 PaintThickness3 "
    "PaintCode4 PaintThickness4 PaintCode5 PaintThickness5 PaintCode6 PaintThickness6 DeckCovering "
    "DeckCoveringPartNumber DeckCoveringClass DeckCoveringGrade Position FrameNumber Deck Continuity "
    "SegregationCode RoutingPriority ExternalDiameter CableLength ValidatedRoute SeparationDistance "
    "ExtraLength WireColor PotentialName Type End1ExtraLength End2ExtraLength Power Voltage RPM "
    "ValidatedRouteLength MaxLength Tightness MaxDesignLength ListOfCables ClassName "
    "ConnectedEquipmentName OnOffSheetDocLinkName OnOffSheetDocLinkShortName OnOffSheetPublicationName "
    "OnOffSheetLinkedObject Associated3DObject Associated3DXCoord Associated3DYCoord Associated3DZCoord "
    "Associated3DXYZLocation Associated3DCntrsLocation FromToTable ParentPipingLineName "
    "ParentPipingSpoolName ParentICLoopName ParentHVACLineName ParentHVACSpoolName ParentTubingLineName "
    "ParentTubingWeldedAssemblyName ParentWaveguideLineName ParentZoneNames ParentPipingLineObject "
    "ParentICLoopObject ParentHVACLineObject ParentTubingLineObject ParentWaveguideLineObject PartCode "
    "PartName PartType PhysicalPartNumber XCoord YCoord ZCoord XBackgroundCoord YBackgroundCoord "
    "XYLocation XYZLocation XYBackgroundLoc RouteBackgroundLength CompartmentNames "
    "ParametricReferenceName HexBoltCount HexBoltLength HexBoltDiameter StudBoltCount StudBoltLength "
    "StudBoltDiameter AssociatedLooseParts BasePartInstanceName BasePartNumber HasGapWithConnectedPart "
    "ColorR ColorG ColorB LineType LineThickness ConnectorNames ConnectorTypes ConnectorInternalTypes "
    "ConnectorXCoordList ConnectorYCoordList ConnectorZCoordList ConnectorAttributes "
    "ConnectorInternalNameAttributes ConnectorFlowDirections ConnectedObjectNames "
    "ConnectedObjectPartNumbers ConnectedConnectorNames IsImage LinkedMasterDocumentName "
    "LinkedMasterDocumentShortName LinkedMasterPublicationName IsImageUpToDate AssociatedMasterObject "
    "ImageAndMasterCnxsHaveNoConflict NodeNumber NodeX NodeY NodeZ UpDirectionX UpDirectionY UpDirectionZ "
    "SegmentLength CumulativeLength NodeBendRadius NodeBendAngle NodeRotationAngle NodeSlopeAngle "
    "NodeX_LocalAxis NodeY_LocalAxis NodeZ_LocalAxis CompartmentMembers CompartmentID SurfaceArea "
    "TotalSurfaceArea TotalPaintThickness UserType Volume AssociatedMoldedForm AssociatedWrappingSurface "
    "AssociatedObjectType PlacementBoundaryOffset OrientationBoundaryOffset SillHeight TotalLength "
    "KeystationList NumberOfWires AssociatedCableID FromEquipment ToEquipment FromPinID ToPinID "
    "CablePartNumber PhysicalEquipmentName PhysicalStandard PhysicalMaterialCode PhysicalMaterialCategory "
    "PhysicalPartName PhysicalPartCode PhysicalEndStyle PhysicalSchedule PhysicalOutsideDiameter "
    "PhysicalWeightDry PhysicalWeightWet PhysicalRating PhysicalWallThickness PhysicalShape "
    "PhysicalMaterialThickness PhysicalHeight PhysicalWidth PhysicalFrequency TotalInsulationThickness "
    "GraphicRepresentationName ActiveStatus InsulationType Quantity Material Grade TopElevation "
    "BottomElevation NominalBendRadius ReferencePressure ReferenceTemperature PartPlacedCommandUsed "
    "CatalogPartName ParentAssemblyID ParentAssemblyPartNumber AssemblyType VendorName FluidDensity "
    "MaterialDensity IsFlexible WaterDensity MainPartNumber cgXd cgYd cgZd cgXw cgYw cgZw TotalDryWeight "
    "TotalWetWeight TotalOperatingWeight "},
  // Electrical objects and their attributes
  {kElectrical,
    "Electrical ElecDiscipline ElecSignal ElecGroupSignal ElecGroundSignal ElecShieldingSignal "
    "ElecVideoSignal ElecPowerSignal ElecCommandSignal ElecSignalRoute ElecSignalExtremity "
    "ElecSignalRouteExtremity ElecOffSheet ElecWire ElecWireLight ElecWireExtremity "
    "ElecWireExtremityLight ElecWireGroup ElecSystem ElecFnctCon ElecFnctEqt ElecFnctCntPt ElecBayArea "
    "ElecConShell ElecConPart ElecEqtPart ElecSicCon ElecMicCon ElecStud ElecIntSplice ElecExtSplice "
    "ElecTermBlock ElecTermStrip ElecContact ElecFillerPlug ElecBackShell ElecCavity ElecTermination "
    "ElecTerminationCst ElecCavityCnctPt ElecConnectorCnctPt ElecBundleCnctPt ElecBackShellCnctPt "
    "ElecShellCnctPt ElecSupport ElecBundle ElecBundleLink ElecGeoBundle ElecBundleSegmentC "
    "ElecBundleSegment ElecMultipleBundleSegment ElecMultiBranchable ElecBranchableC ElecBranchable "
    "ElecTape ElecCorrugateTube ElecProtection ElecBundleSurface ElecBundleSegmentExtremity ElecBppAttr "
    "ElecBsfExtremity ElecCurve ElecRouteBody EhiBundleSegmentBody EhiBundleSegmentLoft "
    "EhiBundleSegmentRib ElecSchCable ElecSchCableExtremityCtr ElecSchWire ElecSchWireExtremityCtr "
    "ElecSchEquipment ElecSchSocket ElecSchJunctionBox ElecSchSwitch ElecSchPlug ElecSchTerminalBoard "
    "ElecSchConnector ElecSchPinCtr ElecSchWidePinCtr ElecSchBusBar ElecSchDevice ElecSchFuse "
    "ElecSchMatingCtr ElecSchAssemblyCtr ElecSchGenEquipment ElecSchGenJunctionBox "
    "ElecSchGenContinuityDevice AC3PPower AC3PGenerator AC3PUPS AC3PLoad AC3PCapacitor AC3PZigZag "
    "AC3PTransformer AC3PReactor AC1PEquipment AC1PPower AC1PGenerator AC1PCapacitor AC1PTransformer "
    "AC1PReactor DCLoad DCMotor DCBattery DCRectifier AC3PBusbar AC1PBusbar AC3PSwitch AC1PSwitch "
    "DCSwitch AC1PFuse DCFuse AC3PBreaker AC1PBreaker AC3PEquipment AC3PSynchronousMotor "
    "AC3PBranchCapacitor AC3PMotor AC3PWTransformer AC3PPhaseShiftingTransformer AC3PDuplexReactor "
    "AC3PAutoTransformer AC1PMotor AC1PBranchCapacitor DCEquipment DCBusbar AC3PFuse DCBreaker "
    "DCGenerator ElecLogicalContact ElecLogicalTermination ElecWireCnx ElecSignalRouteCnx ElecFromToCnx "
    "ElecOffSheetCnx ElecFnctCnx ElecBundleCnx ElecCnx ElecRelationCnx ElecLogTerm ElecMountingEquipment "
    "Elec_BendRadius Elec_CATALOG Elec_Color Elec_Cutting_Length Elec_Diameter Elec_External_Reference "
    "Elec_Extra_Length Elec_Ground_Unicity Elec_Id_Number Elec_Is_Disconnect Elec_Is_Routable "
    "Elec_Is_Multi_Sheet Elec_Length Elec_Nominal_Part_Num Elec_Nominal_Voltage Elec_Number "
    "Elec_Recom_Wire_Type Elec_Ref_Des Elec_Routing_Priority Elec_Section Elec_Signal_Section "
    "Elec_Sep_Code Elec_Shielding_Term Elec_Signal_IO Elec_Signal_Unicity Elec_Sub_Type Elec_Joint_Type "
    "Elec_User_Desc Elec_User_Name Elec_V4PARTNUM Elec_V4LIBRARY Elec_V4FAMILY Elec_Ws_Ref "
    "Elec_X_Position Elec_Y_Position Elec_Z_Position Elec_Line_Weight Elec_Segreg Elec_Bend_Radius "
    "Elec_Creation_Mode Elec_Di_SlackOUT Elec_Di_Slack Elec_LengthOUT Elec_Slack Elec_Name Elec_Zone "
    "Elec_ListPhysical Elec_Signal Elec_FullConnected Elec_External_Diameter Elec_Continuity Elec_Offset "
    "Elec_Route_Validation Elec_Separation_Distance 3DExtr Elec_IsRouted Elec_IsNetworkConnex "
    "Elec_Bend_Radius_OK Elec_Inner_Diameter Elec_Line_Type Elec_Thickness Elec_Bend_Radius_Delta "
    "Elec_Covering_Length Elec_Number_Layer Elec_Tape_Thickness Elec_Tape_Width Elec_Taping_Angle "
    "Elec_Total_Tape_Length Elec_Tape_Length Elec_Total_Thickness Elec_Bend_Radius_Protection_OK "
    "Elec_FromDevice Elec_ToDevice Elec_FromConnectionPoint Elec_ToConnectionPoint Elec_Signal_Id "
    "Elec_Ref_PartNumber IsSingleInBundleSegment IncludedWires CoveredBundleSegments "
    "Elec_WireGroup_Length Elec_Wire_Length_Coeff Elec_WireGroup_Type Elec_Parent Elec_Min_Bend_Radius "
    "NumberOfConnectedBundles NumberOfConnectedDevices Elec_FromContactPartNumber "
    "Elec_ToContactPartNumber Elec_Computed_BendRadius Elec_Implements Elec_Fmbd_Modify Elec_True_Length "
    "Elec_LT_LengthOUT Elec_Length_Tolerance_Apply Elec_Tolerance_Value Elec_ProtectionLevel "
    "IsGeoAndElecConnectionSame Elec_Text RoutedThrough Elec_Preferred_Length Elec_Flexibility "
    "Elec_Annotation Elec_ConstructionMode Elec_BranchableSlack Elec_LocalSlack SpecificationId "
    "SpecifiedConnectedId SpecifiedConnectedPartNumber ConnectedObjects BendRadius_OK IsElectricalCurve "
    "IsNotCollapsed IsResultOK Elec_AlgoType Elec_BendRadiusRatio Elec_BendRadiusRatioMode "
    "ElecInternalProtection EleRefInternalProtection EleRefInternalTapeProtection "
    "EleRefInternalFixedProtection EleRefInternalCorrugatedProtection EleRefInternalAdaptiveProtection "
    "ElecAdaptiveProtection ElecFixedProtection ElecTapeProtection ElecCorrugatedProtection "
    "ElecProtectionSet Elec_FromConnectionPointName Elec_ToConnectionPointName DiameterComputedFromWires "
    "ElecMultipleSegments Elec_Barrel_Diameter Elec_Mass Elec_Equivalent_Thickness "
    "SpecificationPartNumber Elec_Shielding_Signal Elec_Catalog "},
  // Sheet-metal features and parameters, second family (walls, flanges, reliefs)
  {kSecondSheetMetal,
    "ShePart Wall WallOnEdge Bend ConicBend EvolutiveExtrude Recognize BendCreator BendingWizard "
    "BendExtremityType BendAngle Stamp PointStamp ExtrudedHole CurveStamp SurfaceStamp Bridge Louver "
    "StiffeningRib UserStamp NumFlange Hem TearDrop UsrFlange Flange ShePocket SheChamfer SheEdgeFillet "
    "SheRectPatt SheCircPatt SheUserPatt CornerRelief ManualCornerRelief CircularCornerRelief "
    "RectangularCornerRelief TriangularCornerRelief RadialNumber AngularNumber RadialStep AngularStep "
    "RadialPosition AngularPosition Nb1 Nb2 Step1 Step2 Nu Nv AngleXY i j ExtrudeLength1 ExtrudeLength2 "
    "Activity Thickness BendRadius CornerReliefRadiusFormula KFactor DINNormaFormula ReliefRadialLength "
    "ReliefAxialLength BendRadiusFormula CornerReliefRuleBase CornerReliefRuleSet CornerReliefRule "
    "CurveMapping FoldCurve UnfoldCurve FlatBend ChamferAlias MiniNoRelief MiniSquareRelief "
    "MiniRoundRelief LimitedLinear LimitedCurved Maxi LimitedFace MiniNoRelief_MiniNoRelief "
    "MiniNoRelief_MiniSquareRelief MiniNoRelief_MiniRoundRelief MiniNoRelief_LimitedLinear "
    "MiniNoRelief_LimitedCurved MiniNoRelief_Maxi MiniNoRelief_LimitedFace "
    "MiniSquareRelief_MiniSquareRelief MiniSquareRelief_MiniRoundRelief MiniSquareRelief_LimitedLinear "
    "MiniSquareRelief_LimitedCurved MiniSquareRelief_Maxi MiniSquareRelief_LimitedFace "
    "MiniRoundRelief_MiniRoundRelief MiniRoundRelief_LimitedLinear MiniRoundRelief_LimitedCurved "
    "MiniRoundRelief_Maxi MiniRoundRelief_LimitedFace LimitedLinear_LimitedLinear "
    "LimitedLinear_LimitedCurved LimitedLinear_Maxi LimitedLinear_LimitedFace LimitedCurved_LimitedCurved "
    "LimitedCurved_Maxi LimitedCurved_LimitedFace Maxi_Maxi Maxi_LimitedFace LimitedFace_LimitedFace "
    "ConicBendRadius ConicBendRadius2 ConicBendAngle ConicBendExtremity FlatBendAngle FlatBendRadius "
    "StampRadiusConnect Angle Radius Clearance BuildWithBend Pattern FPToFDMapping FDToFPMapping "
    "NewActivity ShfSplit "},
  // Solid-part features (boss, cut-out, grill, reinforcement, thick surface) and their parameters
  {kSolidPart,
    "SpdBodyRef SpdBoss SpdCut SpdCutout SpdDraftProperties SpdDivide SpdEdgeFillet SpdEdgeFilletR19 "
    "SpdExtract SpdExtractBehavior SpdExtractionProperties SpdExtrude SpdFlange SpdGrill SpdImport "
    "SpdJoin SpdLip SpdMirror SpdOffset SpdPattern SpdPocket SpdPPF SpdReinforcement SpdRest SpdRevolve "
    "SpdRib SpdShell SpdSnapLock SpdThicken SpdXForm SpdThicknessMod SpdXfs SpdDivideNLS SpdExtrudeNLS "
    "SpdPPFNLS SpdCFSBoolean SpdCFSGenericBoolean SpdCFSGenericBooleanCoreCutter "
    "SpdCFSGenericBooleanSVCCutter SpdCFSGenericBooleanENVCutter SpdCFSGenericBooleanFNVCutter "
    "SpdCFSGenericBooleanStdRemove SpdCFSGenericBooleanStdAdd SpdJoinData SpdScrew SpdCustomScrew "
    "SpdBodyRefSV SpdBodyRefPV SpdBodyRefOSV SpdBodyRefNVStar SpdBodyRefFPV SpdBodyRefFNV "
    "SpdBodyRefRemove SpdBodyRefIntersect SpdDivideUpper SpdDivideLower SpdDivideBody SpdExtractCoreBody "
    "SpdExtractCavityBody SpdExtractProtectedBody SpdExtractGrillBody SpdExtractBody SpdExtractCoreFPV "
    "SpdExtractCoreFNV SpdExtractCavityFPV SpdExtractCavityFNV SpdExtractGrillFPV SpdExtractGrillFNV "
    "SpdExtractProtectedFPV SpdExtractProtectedFNV SpdExtractBehaviorSV SpdExtractBehaviorPV "
    "SpdExtractBehaviorDCC SpdExtractBehaviorNVS SpdExtractBehaviorFPV SpdExtractBehaviorFNV "
    "SpdExtrudeDistSV SpdExtrudeDistPV SpdExtrudeDistOSV SpdExtrudeDistNVStar SpdExtrudeDistFPV "
    "SpdExtrudeDistFNV SpdExtrudeDistRemove SpdExtrudeDistIntersect SpdExtrudePathSV SpdExtrudePathPV "
    "SpdExtrudePathOSV SpdExtrudePathNVStar SpdExtrudePathFPV SpdExtrudePathFNV SpdExtrudePathRemove "
    "SpdExtrudePathIntersect SpdJoinHead SpdJoinThread SpdLipUpper SpdLipLower SpdPatternRectangular "
    "SpdPatternCircular SpdPatternUserDefined SpdPPFPush SpdPPFPull SpdPPFFitting SpdRevolveSV "
    "SpdRevolvePV SpdRevolveOSV SpdRevolveNVStar SpdRevolveFPV SpdRevolveFNV SpdRevolveRemove "
    "SpdRevolveIntersect SpdCantileverHookClip SpdCantileverLoopClip SpdCantileverHookTrap "
    "SpdCantileverLoopCatch SpdThickSurfaceSV SpdThickSurfacePV SpdThickSurfaceOSV SpdThickSurfaceNVStar "
    "SpdThickSurfaceFPV SpdThickSurfaceFNV SpdThickSurfaceRemove SpdThickSurfaceIntersect SpdXFormRotate "
    "SpdXFormTranslate SpdXFormScaling SpdXFormSymmetry SpdXFormAxis SpdXFormAffinity "
    "SpdToDistanceLimitLength SpdFromDistanceLimitLength SpdDirToSelectionOffset "
    "SpdDirFromSelectionOffset SpdMirrorExtent SpdDirectionSymmetrical SpdFilletLateralRadius "
    "SpdFilletBottomRadius SpdFilletTopRadius SpdDraft1stAngleLimit SpdDraft2ndAngleLimit "
    "SpdDraftSplitEdgeFilletRad SpdThickness SpdThickness2 SpdSplitThickness SpdWallThickness "
    "SpdWallBodyThickness Spd2ndWallThickness SpdAngle SpdAntiAngle SpdAngleMirrored "
    "SpdShellBodyThickness SpdHeight SpdWidth SpdRibsHeight SpdRibsWidth SpdRibsTopOffset SpdSpikesHeight "
    "SpdSpikesWidth SpdSpikesTopOffset SpdSpikesBottomOffset SpdIslandThickness SpdReinforcementHeight "
    "SpdReinforcementWidth SpdFilletCutRadius SpdCutterOffset SpdOffsetValue SpdRibPostTaperAngle "
    "SpdRibPostDiameter SpdLipUpperClearance SpdLipLowerClearance SpdLipHeight SpdLipThickness "
    "SpdLipAngle SpdLipInnerAngle SpdLipEndExtension SpdPatternFirstDirInstanceCount "
    "SpdPatternFirstDirSpacingLength SpdPatternFirstDirTotalLength SpdPatternFirstDirSpacingAngle "
    "SpdPatternFirstDirTotalAngle SpdPatternSecondDirInstanceCount SpdPatternSecondDirSpacingLength "
    "SpdPatternSecondDirTotalLength SpdPatternKeyIndexInFirstDir SpdPatternKeyIndexInSecondDir "
    "SpdPatternKeyRotationAngle SpdClearanceThickness SpdClearanceDraftAngle SpdSLPositionOffset "
    "SpdSLCatchToleranceWidth SpdSLCatchToleranceEngage SpdSLToleranceWidth SpdSLToleranceEngage "
    "SpdSLToleranceLength SpdSLToleranceOffset SpdSLToleranceDepth SpdSLUnderCutDepth SpdSLLength "
    "SpdSLLoopLength SpdSLCatchLength SpdSLWidth SpdSLBeamThickAtWall SpdSLLoopBeamThickAtWall "
    "SpdSLBeamAtTop SpdSLBeamThickAtRetention SpdSLBeamWidthAtWall SpdSLThickAtTop SpdSLLoopThickAtTop "
    "SpdSLBeamWidthAtRetention SpdSLOffset SpdSLHeight SpdSLThickAtBottom SpdSLThickAtSide1 "
    "SpdSLThickAtSide2 SpdSLRetentionLength SpdSLHookTipLength SpdSLRetentionAngle SpdSLInsertionAngle "
    "SpdSLLoopRetentionAngle SpdSLLoopInsertionAngle SpdSLLoopWidth SpdXFormDistance SpdXFormX SpdXFormY "
    "SpdXFormZ SpdXFormRotationAngle SpdXFormScaleScale SpdXFormYScale SpdXFormZScale "
    "SpdScrewHeadDiameter SpdScrewShankDiameter SpdScrewThreadDiameter SpdScrewHeadHeight "
    "SpdScrewShankHeight SpdScrewThreadHeight SpdJoinHeadClearance SpdJoinHeadInnerDraft "
    "SpdJoinHeadOuterDraft SpdJoinThreadClearance SpdJoinThreadInnerDraft SpdJoinThreadOuterDraft "
    "SpdThreadWallThickness SpdJoinThreadDepth SpdJoinClampGuideHeight SpdJoinClampInnerDraft "
    "SpdJoinClampSideClearance SpdJoinClampHeightClearanc SpdJoinShankSideClearance "
    "SpdJoinShankInnerDraft SpdJoinShankHeightClearanc SpdJoinGussetExistOn SpdJoinGussetInitialAngle "
    "SpdJoinGussetNumberOf SpdJoinGussetHeadOffset SpdJoinGussetThreadOffset SpdJoinGussetShoulderWidth "
    "SpdJoinGussetThickness SpdJoinGussetDraftAngle SpdJoinGussetFlareAngle SpdJoinGussetFilletRadius "
    "SpdJoinGussetBlendRadius SpdFlangeWidth SpdFlangeThickness SpdFlangeTopRadius SpdFlangeBottomRadius "
    "SpdFlangeSideRadius SpdFlangeDraftAngle SpdFaceCoreOffset SpdFaceBodyOffset SpdFilletRadius "
    "SpdRoundRadius SpdThicknessValue SpdMaxDeviation "},
  // Composites stacking, ply and sequence features
  {kStacking,
    "CATCoStackingGroupSuperTypeName CATCoStackingFeatName CATCoPliesGroupFeatName CATCoSequenceFeatName "
    "CATCoCutPieceGroupFeatName CATCoTapeGroupFeatName CATCoBasePlySuperTypeName CATCoPlyFeatName "
    "CATCoCoreFeatName CATCoTapeFeatName CATCoCutPieceFeatName CATCoFlattenBodyFeatName "
    "CATCoFlattenFeatureFeatName CATCoFlattenContourFeatName CATCoCurveSmoothFeatName "
    "CATCoPlyUpdateFeatName CATCoAttributeFeatName CATCoGeometryFeatName Engineering Manufacturing "
    "EngineeringMirrored ManufacturingMirrored StackingMirrored Stacking CATCoNoSpliceZonesName "
    "CATCoButtSpliceZonesName CATCoUnfoldedFeatureFeatName CATCoUnfoldedContourFeatName "},
};
// clang-format on

}  // namespace norvlumo::design_table_names
