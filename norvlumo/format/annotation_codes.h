// The numbers by which documents name the symbols of annotations, in drawings and in 3D alike, with V5's own
// words for them.
#pragma once

#include <cstdint>

// What the frame of a geometric tolerance begins with. The first four are of form, and refer to no datum.
namespace KvToleranceType {
enum : std::int32_t {
  kStraightness = 1,
  kFlatness,
  kCircularity,
  kCylindricity,
  kLineProfile,
  kSurfaceProfile,
  kAngularity,
  kPerpendicularity,
  kParallelism,
  kPosition,
  kConcentricity,
  kSymmetry,
  kCircularRunout,
  kTotalRunout,
};
}  // namespace KvToleranceType

// The frame around a text. In a circle the text stands in the middle, and its place is an anchor of the
// square about the circle: in real documents the upper left corner. The radius is half the diagonal of the
// text's box.
namespace KvTextFrame {
enum : std::int32_t {
  kNone,
  kRectangle,
  kSquare,
  kCircle,
  kScoredCircle,
  kDiamond,
  kTriangle,
  kRightFlag,
  kLeftFlag,
  kBothFlags,
  kOblong,
  kEllipse,
  kRightOblong,
  kLeftOblong,
  kSticking,
  kSet,
  kFixedSupport,
  kNota,
  kSymPart,
  kSymSet,
  kScoredRectangle,
  kParallelogram,   // from V5R14 on
  kFixedSize = 50,  // is added to those whose size does not follow the text
};
}  // namespace KvTextFrame

// The symbol of a surface's finish.
namespace KvRoughnessType {
enum : std::int32_t { kBasic = 1, kMachiningRequired, kMachiningProhibited };
}
// Whether it has a line for specifications, and the circle that means all surfaces around.
namespace KvRoughnessContact {
enum : std::int32_t { kWithLine = 1, kWithoutLine, kAllSurfacesWithLine, kAllSurfacesWithoutLine };
}
// The direction of the machining's traces, by its letter.
namespace KvSurfaceLay {
enum : std::int32_t {
  kNone = 1,
  kMultidirectional,  // M
  kCircular,          // C
  kRadial,            // R
  kParticulate,       // P
  kCrossed,           // X
  kParallel,          // =
  kPerpendicular,
};
}  // namespace KvSurfaceLay

// A welding symbol. Later releases know more.
namespace KvWeldingSymbol {
enum : std::int32_t {
  kNone,
  kSquare,
  kV,
  kHalfV,
  kY,
  kHalfY,
  kU,
  kHalfU,
  kFillet,
  kCFlange,
  kEFlange,
  kVFlare,
  kHalfVFlare,
  kSpot,
  kBack,
  kHalfVO,
  kVO,
  kPlug,
  kMR,
  kM,
  kRecharge,
  kSpotJis,
};
}  // namespace KvWeldingSymbol
// The shape of the weld's surface.
namespace KvWeldingSurface {
enum : std::int32_t { kNone, kFlat, kConvex, kConcave, kFlush, kSmooth };
}
// How that is finished.
namespace KvWeldingFinish {
enum : std::int32_t {
  kNone,
  kUnspecified,
  kChipping,
  kGrinding,
  kHammering,
  kMachining,
  kRolling,
  kUnspecifiedU,
};
}

// The tip of a leader, and the ends of a dimension line.
namespace KvLineEnd {
enum : std::int32_t {
  kAutomatic = -1,  // under ISO an open arrow with sides of 2 mm, under ANSI a filled one with 3.2 mm
  kNone,
  kSimpleArrow,
  kClosedArrow,
  kFilledArrow,
  kSymmetricArrow,
  kCircle,
  kFilledCircle,
  kSymmetricCircle,
  kCrossedCircle,
  kSlash,
  kTriangle,
  kFilledTriangle,
  kWhiteSquare,
  kBlackSquare,
  kPlus,
  kCross,
  kDoubleArrow,
  kWaveArrow,
  kDoubleFilledArrow,
};
}  // namespace KvLineEnd

// What a dimension measures. Radii and diameters of one kind differ in how they are drawn; what the numbers
// left out mean is not known.
namespace KvDimensionType {
enum : std::int32_t {
  kDistance = 0,  // between two elements
  kLength = 2,    // of one
  kAngle = 4,
  kRadius = 5,
  kOtherRadius = 8,
  kDiameter = 9,  // on a circle
  kDiameterBetweenLines = 11,
  kDiameterOfCylinder = 12,
  kChamfer = 14,
};
}  // namespace KvDimensionType

// How the value of a dimension is written. Those of one unit differ in signs, blanks and the decimal comma.
// kAnsiMillimetres, kInches and kAnsiDegrees keep the zeros at the end, as many decimals as the step of the
// format has: "1000.00", "38.10".
namespace KvNumberFormat {
enum : std::int32_t {
  kMillimetres = 1,
  kMillimetresWithComma,
  kInches,
  kFeetAndInches,
  kAnsiMillimetres,
  kDegrees,
  kDegreesWithComma,
  kAnsiDegrees,
  kRadians,
  kLengthInMillimetres,
  kLengthInInches,
  kDecimalDegrees,
  kDegreesMinutesSeconds,
  kFeetInches,
  kMicrons,
  kPlainMillimetres,
  kCentimetres,
  kMetres,
  kKilometres,
  kPlainInches,
  kPlainFeetAndInches,
  kGrades,
};
}  // namespace KvNumberFormat
