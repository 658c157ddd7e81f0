// How a 3D dimension is drawn. Lengths are millimetres in the plane of its view, and angles degrees unless
// they are said to be stored. Numbers whose meaning is not known go by their place in the stored record.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "norvlumo/format/annotation_codes.h"
#include "norvlumo/reader/core/base/missing_values.h"
#include "norvlumo/reader/drafting/text_records.h"

// V5 shows the value in its unit, rounded to the step, amid its texts.
struct TPSDimensionValue {
  double value = 0;                                  // in millimetres; an angle in radians
  std::int32_t unit = KvNumberFormat::kMillimetres;  // one of KvNumberFormat
  // Of feet and inches, or degrees, minutes and seconds; 1 is the largest alone.
  std::int32_t shownParts = 0;
  double step = -1;  // such as 0.01; -1 where none is stored
  std::int32_t formatInteger2 = 1;
  TextStyleStruct letters;  // font, height, width and spacing, among others
  // Nine, or none where all are empty but the font, which is the first. texts[1] stands before all ("2x"),
  // texts[5] before the number ("R", or "<DIAMETER>" for the symbol).
  std::vector<std::string> texts;
  std::int32_t frame = 0;        // one of KvTextFrame
  std::int32_t framedPart = 0;   // 0 the number, 1 with its tolerance, 2 with the texts, too
  std::int32_t framedValue = 0;  // 0 the main one, 1 the dual one, 2 each of them, 3 both in one frame
  double x = 0, y = 0;
};

struct TPSDimensionTolerance {
  bool isPresent = false;
  std::array<double, 2> values{};  // the lower one, then the upper
  std::array<std::string, 2> texts;
  std::int32_t type = 0;    // one more than the index
  std::int32_t index = -1;  // for CKvTPSSet::GetToleranceInfo, which tells how it is written
};

struct TPSValueDisplay {
  // Its text is turned against 0 the screen, 1 the view, 2 the dimension line; 3 is for a cumulated
  // dimension.
  std::int32_t reference = 0;
  std::int32_t orientation = 0;  // 0 along that, 1 across it, 2 at the angle
  std::int32_t lineCode = -1;    // 0 and 1: it stands within the dimension line, 2 and 3: beyond its end
  bool isOldStyle = false;
  double angle = 0;                 // as stored
  std::array<double, 2> offsets{};  // the second is the height of the value's baseline above its line
  std::int32_t textMode = -1;       // 1: these texts stand in place of the value
  std::array<std::string, 2> texts;
};

struct TPSExtensionLines {
  struct Line {
    std::int32_t visible = 1;             // as the author chose
    std::int32_t shown = 1;               // 0 where the type of dimension has no such line
    std::int32_t present = 1;             // 2 where none is needed
    std::array<double, 2> lengths{2, 2};  // that beyond the dimension line, and the gap at the geometry
    std::array<double, 2> origin{-1, -1};
  };
  KvRgb color{255, 255, 255};
  double thickness = 1;
  double extraLength = 0;
  Line first, second;
  bool hasFunnel = false;
  double funnelWidth = 10, funnelAngle = 45, funnelHeight = 5;
  bool isFunnelInside = false;
  std::int32_t funnelSide = 2;  // 0 the left or lower one, 1 the right or upper one, 2 both
};

struct TPSShortLine {
  std::int32_t firstCode = -1, secondCode = -1;
  double firstReal = 0, thirdReal = 0, secondReal = 0;
  std::int32_t thirdCode = -1;
  double fourthReal = 0, fifthReal = 0;
};

struct TPSDimensionLines {
  using Point = std::array<double, 2>;
  static constexpr Point kNoPoint{norvlumo::kMissingReal, norvlumo::kMissingReal};
  struct Symbol {
    std::int32_t type = 0;   // one of KvLineEnd
    std::int32_t side = -1;  // 0 where there is room, 1 within the line, 2 outside
    KvRgb color{-1, -1, -1};
    double thickness = 0;
  };

  Point firstEnd = kNoPoint, secondEnd = kNoPoint;
  Symbol firstSymbol, secondSymbol;  // at these ends
  Point centre = kNoPoint;           // of an angle
  std::int32_t angleSector = -1;
  std::int32_t cumulationCode = -1;
  KvRgb color{-1, -1, -1};
  double thickness = -1;
  std::int32_t integer9 = 0;

  // Puts the value onto the line, along it from its middle and across it; TPSValueDisplay::offsets lifts it.
  Point textOffset{};
  double lineAngle = 0, textAngle = 0;
  std::int32_t anchor = 6;         // of the value's frame, 1 to 9
  std::int32_t placementMode = 0;  // 0 at the line, 1 at its second part, 2 and 3 at a leader of one or two
  // How the second part is turned, as in TPSValueDisplay.
  std::int32_t orientationReference = -1, orientationCode = -1;
  double secondPartAngle = 0, leaderAngle = 0;  // as stored
};
