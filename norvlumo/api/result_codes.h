// The results of failed operations that more than one place gives. A code of one place alone stands there.
#pragma once

namespace norvlumo::codes {

// A call
inline constexpr int kFailed = -5603;        // an exception, most often for lack of memory
inline constexpr int kNotInRelease = -6220;  // no such release, or one that has no such content
inline constexpr int kWrongDocumentKind = -14000;
inline constexpr int kNotAPart = -6203;
inline constexpr int kNotAProduct = -6204;

// Files
inline constexpr int kFileNotWritable = -5001;
inline constexpr int kBadPath = -5002;
inline constexpr int kJournalNotWritable = -5405;
inline constexpr int kJournalRefused = -5406;
inline constexpr int kCreationFailed = -5601;
inline constexpr int kMainStepFailed = -5604;  // while the main containers were written
inline constexpr int kLaterStepFailed = -5605;
inline constexpr int kNoExistingIdentifier = -6240;

// Initialisation and bodies
inline constexpr int kNoSuchBody = -6001;
inline constexpr int kPartRefused = -6003;
inline constexpr int kBadBodyProperties = -6004;
inline constexpr int kProductRefused = -6010;
inline constexpr int kOrderedSetMisplaced = -6051;

// Appearance
inline constexpr int kSphereRefused = -5004;
inline constexpr int kBadTessellation = -5006;
inline constexpr int kBadColor = -5008;
inline constexpr int kBadVisibility = -5010;
inline constexpr int kBadFilter = -5017;
inline constexpr int kBadViewPlane = -5302;
inline constexpr int kBadCgrAnnotation = -5303;
inline constexpr int kNoSuchViewPlane = -5304;
inline constexpr int kNotWithCollections = -5305;  // in a CGR that is built from representation collections
inline constexpr int kBadTransparency = -8000;
inline constexpr int kBadLineType = -8002;
inline constexpr int kBadLineThickness = -8003;

// Topology: an id names something else; a list is too short
inline constexpr int kNotAShell = -5040;
inline constexpr int kNotAnEdgeCurve = -5042;
inline constexpr int kNotAVertex = -5043;  // also: a shell whose faces do not close
inline constexpr int kNotAPcurve = -5044;
inline constexpr int kNotASurface = -5045;
inline constexpr int kNotALoop = -5046;
inline constexpr int kNotAFace = -5049;
inline constexpr int kNotAPointOnEdgeCurve = -5050;
inline constexpr int kNoLoops = -5071;
inline constexpr int kNoFaces = -5074;
inline constexpr int kNoShells = -5076;
inline constexpr int kTooManyCells = -11000;    // below V5R20
inline constexpr int kUnsuitableBody = -12001;  // of the part, for a handle of that kind

// Materials
inline constexpr int kMaterialSetBefore = -6100;
inline constexpr int kAnalysisRefused = -6101;
inline constexpr int kComponentMaterialSetBefore = -6102;
inline constexpr int kShaderDropped = -6104;  // the rest of the material is applied
inline constexpr int kMaterialDocumentLinkedBefore = -6105;
inline constexpr int kBadMaterialLink = -6106;
inline constexpr int kNotFirstMaterial = -6108;  // only the first can be linked to the first body

// Names and parameters
inline constexpr int kNoSuchDatum = -5100;
inline constexpr int kSelectionRefused = -8102;
inline constexpr int kNoSuchCapture = -8112;
inline constexpr int kBadPublicationName = -8201;
inline constexpr int kBadBodyNumber = -8202;
inline constexpr int kPublishedBefore = -8203;
inline constexpr int kBadParameter = -13000;
inline constexpr int kParameterNameTaken = -13001;
inline constexpr int kTakesNoParameters = -13002;

// Products
inline constexpr int kBadParentComponent = -5104;
inline constexpr int kComponentFailed = -5602;
inline constexpr int kNoSuchComponent = -6212;
inline constexpr int kBadScene = -6262;
inline constexpr int kBadInstanceAttribute = -11001;

}  // namespace norvlumo::codes

namespace codes = norvlumo::codes;
