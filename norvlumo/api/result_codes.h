// What operations of the writer answer when they refuse or fail, in the order of the numbers.
//
//   if (module->SetCurrentBody(2) == norvlumo::codes::kNoSuchBody) ...
//
// -1 is a refusal without a code of its own: an argument is null or names nothing, or the value is set
// already.
#pragma once

namespace norvlumo::codes {

// Documents and their files
// Neither .CATPart nor .CATProduct nor .cgr; of a material document, one of these.
inline constexpr int kUnknownExtension = -5000;
inline constexpr int kFileNotWritable = -5001;
inline constexpr int kBadPath = -5002;  // missing, or with other than ASCII after a backslash
inline constexpr int kNoSuchDocument = -5003;

// How things look
inline constexpr int kSphereRefused = -5004;      // a negative radius, or a document without tessellation
inline constexpr int kBadTessellation = -5006;    // a count without its array, an index without its vertex
inline constexpr int kSomeLayersUnknown = -5007;  // the filter is made of the others
inline constexpr int kBadColor = -5008;
inline constexpr int kColorSetBefore = -5009;
inline constexpr int kBadVisibility = -5010;
inline constexpr int kVisibilitySetBefore = -5011;

// B-splines
inline constexpr int kBadDegree = -5012;
inline constexpr int kBadKnotCount = -5013;
inline constexpr int kNoControlPoints = -5014;

// Layers, filters, file properties
inline constexpr int kLayerSetBefore = -5015;
inline constexpr int kFilterNameTaken = -5016;
inline constexpr int kBadFilter = -5017;              // without a name, or with no layer that the part has
inline constexpr int kFilePropertiesRefused = -5018;  // set already, or a property lacks name or number
inline constexpr int kNoLayerNumber = -5019;          // outside 0 to 999; the other layers are made

// Curves and surfaces
inline constexpr int kKnotsDoNotFit = -5020;  // a curve's knots and points
inline constexpr int kNoNet = -5021;          // a surface's knots and points
inline constexpr int kArcTooSmall = -5022;    // in space or on a surface; also: an axis of zeros
inline constexpr int kBadSplinePoints = -5023;
inline constexpr int kBadCylinder = -5024;
inline constexpr int kBadCone = -5025;
inline constexpr int kBadSphere = -5026;
inline constexpr int kBadTorus = -5027;
inline constexpr int kBadControlData = -5028;  // the knots and points of a NURBS on a surface do not fit
inline constexpr int kTooFewSegments = -5029;
inline constexpr int kBadStartAngle = -5030;
inline constexpr int kBadEndAngle = -5031;
inline constexpr int kBadRadii = -5032;
inline constexpr int kEllipseArcTooShort = -5033;  // also: without one of its axes

// Topology: an id names something else
inline constexpr int kNotAShell = -5040;  // also: an open one for a volume
inline constexpr int kNotALump = -5041;
inline constexpr int kNotAnEdgeCurve = -5042;
inline constexpr int kNotAVertex = -5043;  // also: a shell whose faces do not close
inline constexpr int kNotAPcurve = -5044;  // also, in a loop: a neighbouring face's, one of several edges
inline constexpr int kNotASurface = -5045;
inline constexpr int kNotALoop = -5046;
inline constexpr int kNotAnEdge = -5047;
inline constexpr int kNotAVolume = -5048;
inline constexpr int kNotAFace = -5049;
inline constexpr int kNotAPointOnEdgeCurve = -5050;

// Topology: a list is too short or too long
inline constexpr int kNoPcurves = -5070;
inline constexpr int kNoLoops = -5071;
inline constexpr int kTooFewEdges = -5072;
inline constexpr int kTooManyPcurves = -5073;
inline constexpr int kNoFaces = -5074;
inline constexpr int kTooFewPoints = -5075;
inline constexpr int kNoShells = -5076;
inline constexpr int kNoLumps = -5077;

// Annotations, and looks of faces and edges
inline constexpr int kNoText = -5078;  // this and the next that begin with No: also for null
inline constexpr int kBadTextColor = -5080;
inline constexpr int kNoFaceMadeLast = -5081;  // looks follow the creation at once
inline constexpr int kNoEdgeCurveMadeLast = -5082;
inline constexpr int kNoFlagNote = -5086;
inline constexpr int kBadLeaders = -5087;
inline constexpr int kNoNote = -5088;
inline constexpr int kNoDatumTarget = -5089;
inline constexpr int kNoTolerance = -5090;
inline constexpr int kNoToleranceType = -5091;
inline constexpr int kNoToleranceRow = -5093;
inline constexpr int kNoRoughness = -5095;
inline constexpr int kNoLabel = -5098;
inline constexpr int kLabelTaken = -5099;
inline constexpr int kNoSuchDatum = -5100;

// Components of products
inline constexpr int kTakesNoComponents = -5101;
inline constexpr int kNoComponentFile = -5102;
// Its extension is not known, it is of a later release than the product, or it is the product's own; a
// document that is neither part nor product takes no material document.
inline constexpr int kUnknownFile = -5103, kTakesNoMaterialDocument = kUnknownFile;
inline constexpr int kBadParentComponent = -5104;
inline constexpr int kNoSubComponent = -5105;
inline constexpr int kInstanceNameRefused = -5106;  // no such component, or it has a name
inline constexpr int kNoInstanceName = -5107;
inline constexpr int kUnreadableFile = -5108;

// Axes
inline constexpr int kNotOrthogonal = -5201;
inline constexpr int kNoAxisDirection = -5211;

// Tessellated documents
inline constexpr int kBadViewPlane = -5302;
inline constexpr int kBadCgrAnnotation = -5303;
inline constexpr int kNoSuchViewPlane = -5304;
inline constexpr int kNotWithCollections = -5305;  // in a CGR that is built from representation collections
inline constexpr int kEdgesWithoutCoordinates = -5306;  // below V5R14 indices are not enough

// Journal and preview
inline constexpr int kEntitiesCameFirst = -5403;
inline constexpr int kJournalOnBefore = -5404;
inline constexpr int kJournalNotWritable = -5405;
inline constexpr int kJournalRefused = -5406;
inline constexpr int kNoPreview = -5501;
inline constexpr int kPreviewSetBefore = -5502;

// An operation failed, most often for lack of memory or disk space
inline constexpr int kCloseFailed = -5600;
inline constexpr int kCreationFailed = -5601;
inline constexpr int kComponentFailed = -5602;
inline constexpr int kFailed = -5603;
inline constexpr int kMainStepFailed = -5604;  // while the main containers were written
inline constexpr int kLaterStepFailed = -5605;

// Bodies
inline constexpr int kNoSuchBody = -6001;
inline constexpr int kNoHybridBodies = -6002;  // before V5R14
inline constexpr int kPartRefused = -6003;     // announced twice, or with properties that its release lacks
inline constexpr int kBadBodyProperties = -6004;
inline constexpr int kNoLayerInHybridBody = -6005;
inline constexpr int kMisplacedBody = -6006;  // its parent takes none of its kind
inline constexpr int kNoSuchParent = -6007;

// The order in which documents are announced and created
inline constexpr int kProductAnnouncedBefore = -6008;
inline constexpr int kAnnouncedOtherThanPart = -6009;
inline constexpr int kProductRefused = -6010;  // another kind is announced, or there is no such release
inline constexpr int kNoPartNow = -6011;
inline constexpr int kNoProductNow = -6012;
inline constexpr int kNoCgrNow = -6013;
// Also: a document that is not built from representation collections.
inline constexpr int kCgrAnnouncedBefore = -6014, kNoRepresentationMode = kCgrAnnouncedBefore;
inline constexpr int kAnnouncedOtherThanCgr = -6015;

// Clouds
inline constexpr int kBadCloud = -6016;
inline constexpr int kBadMesh = -6017;
inline constexpr int kNoPointSet = -6018;
inline constexpr int kNoCloudMembers = -6019;
inline constexpr int kBadCloudMember = -6020;  // also a scan or a grid

inline constexpr int kOrderedSetMisplaced = -6051;  // by its parent, or before V5R14

// Materials
inline constexpr int kMaterialSetBefore = -6100;
inline constexpr int kAnalysisRefused = -6101;  // by the release
inline constexpr int kComponentMaterialSetBefore = -6102;
inline constexpr int kIncompleteShaderParameter = -6103;
inline constexpr int kShaderDropped = -6104;  // the rest of the material is applied
inline constexpr int kMaterialDocumentLinkedBefore = -6105;
inline constexpr int kBadMaterialLink = -6106;
inline constexpr int kNotAFullMaterial = -6107;
inline constexpr int kNotFirstMaterial = -6108;  // only the first can be linked to the first body

// Cameras, documents of another kind, sections
inline constexpr int kNegativeFocus = -6201;
inline constexpr int kSkewCamera = -6202;
inline constexpr int kNotAPart = -6203;
inline constexpr int kNotAProduct = -6204;
inline constexpr int kNoSectionPlane = -6211;
inline constexpr int kNoSuchComponent = -6212;
inline constexpr int kBadSectionHeight = -6213;
inline constexpr int kBadSectionWidth = -6214;
inline constexpr int kSkewSection = -6215;
inline constexpr int kBadGridHeight = -6216;
inline constexpr int kBadGridWidth = -6217;
inline constexpr int kNoInterferences = -6218;
inline constexpr int kIncompleteSegments = -6219;

inline constexpr int kNotInRelease = -6220;  // no such release, or one that has no such content
inline constexpr int kNoExistingIdentifier = -6240;
inline constexpr int kNotConvertible = -6250;  // to UTF-8
inline constexpr int kNotUtf8 = -6251;

// Scenes
inline constexpr int kNoScene = -6260;
inline constexpr int kNoSceneCamera = -6261;
// Without components; below V5R13 with several, or with a sub-component that moves.
inline constexpr int kBadScene = -6262;
inline constexpr int kNoSceneImage = -6263;
inline constexpr int kNoSuchSubComponent = -6264;
inline constexpr int kNoSceneTarget = -6265;
inline constexpr int kScenesNotAnnounced = -6266;

inline constexpr int kBodyWithoutFaces = -7001;  // of a tessellation

// How things look, once more
inline constexpr int kBadTransparency = -8000;
inline constexpr int kTransparencySetBefore = -8001;
inline constexpr int kBadLineType = -8002;       // or set before
inline constexpr int kBadLineThickness = -8003;  // or set before

// Selection sets, captures, publications
inline constexpr int kBadSetName = -8101;
inline constexpr int kSelectionRefused = -8102;  // no such set, or it has the element
inline constexpr int kNoSuchNamedView = -8111;
inline constexpr int kNoSuchCapture = -8112;
inline constexpr int kCapturesHaveNoBodies = -8113;  // before V5R16
inline constexpr int kBadPublicationName = -8201;
inline constexpr int kBadBodyNumber = -8202;
inline constexpr int kPublishedBefore = -8203;

// In session mode: the new document's file cannot be opened, its temporary files cannot. A document interface
// gives the second for both.
inline constexpr int kFileNotOpened = -10000;
inline constexpr int kSetUpFailed = -10001;

// More cells than releases below V5R20 count; a component has no such object for an attribute.
inline constexpr int kTooManyCells = -11000, kNoSuchObject = kTooManyCells;
inline constexpr int kBadInstanceAttribute = -11001;

// Handles of document interfaces
inline constexpr int kUnknownKind = -12000;
inline constexpr int kUnsuitableBody = -12001;  // of the part, for a handle of that kind
inline constexpr int kTakesNoLinkedMaterial = -12002;
inline constexpr int kCreatedBefore = -12003;

// Parameters
inline constexpr int kBadParameter = -13000;  // also a second set of them
inline constexpr int kParameterNameTaken = -13001;
inline constexpr int kTakesNoParameters = -13002;

inline constexpr int kWrongDocumentKind = -14000;  // or no document

}  // namespace norvlumo::codes
