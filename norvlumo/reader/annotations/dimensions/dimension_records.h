// How a 3D dimension is drawn. Lengths are millimetres in the plane of its view, and angles degrees unless
// they are said to be stored. Numbers whose meaning is not known go by their place in the stored record.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "norvlumo/reader/core/base/missing_values.h"
#include "norvlumo/reader/core/spec/spec_property.h"

struct TPSDimensionValue {
  std::int32_t orientation = 0;
  std::int32_t digitCount = 1;
  double firstReal = -1;
  double x = 0, y = 0;
  double value = 0;                // what is measured; an angle in radians
  std::vector<std::string> texts;  // nine; none where there is only the main text
  std::int32_t formatCode = 1;
  std::int32_t styleInteger11 = 0;
  bool styleFlag1 = false;
  std::int32_t styleInteger12 = 0;
  std::string mainText;
  double secondReal = 0;
  KvRgb color;
  double lastRealPercent = 100, thirdRealPercent = 20;
  bool styleFlag2 = false, styleFlag3 = false;
  std::int32_t styleInteger7 = 0, styleInteger8 = 0, styleInteger9 = 0;
};

struct TPSDimensionTolerance {
  bool isPresent = false;
  std::array<double, 2> values{};
  std::array<std::string, 2> texts;
  std::int32_t type = 0;
  std::int32_t index = -1;  // for CKvTPSSet::GetToleranceInfo
};

struct TPSValueDisplay {
  std::int32_t displayCodeA = 0;  // 3 for a cumulated dimension
  std::int32_t displayCodeB = 0;
  std::int32_t lineCode = -1;  // 0 to 3
  bool isOldStyle = false;
  double angle = 0;  // as stored
  std::array<double, 2> offsets{};
  std::int32_t textMode = -1;  // 1: these texts stand in place of the value
  std::array<std::string, 2> texts;
};

struct TPSExtensionLines {
  struct Line {
    std::int32_t visible = 1;  // as the author chose
    std::int32_t shown = 1;    // 0 where the type of dimension has no such line
    std::int32_t present = 1;
    std::array<double, 2> lengths{2, 2};
    std::array<double, 2> origin{-1, -1};
  };
  KvRgb color{255, 255, 255};
  double thickness = 1;
  double extraLength = 0;
  Line first, second;
  bool hasFunnel = false;
  double funnelWidth = 10, funnelAngle = 45, funnelHeight = 5;
  bool isFunnelInside = false;
  std::int32_t funnelSide = 2;  // 0 and 1 one of the ends, 2 both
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

  Point firstEnd = kNoPoint, secondEnd = kNoPoint;
  Point centre = kNoPoint;  // of an angle
  std::int32_t angleSector = -1;
  KvRgb thirdColor{-1, -1, -1};
  std::int32_t orientationReference = -1, orientationCode = -1;
  std::int32_t cumulationCode = -1;
  double real2 = -1, real6 = 0, real3 = 0;

  // Where the value stands: along the line from its middle, and across it.
  Point textOffset{};
  double lineAngle = 0, textAngle = 0;
  std::int32_t anchor = 6;         // of the value's frame, 1 to 9
  std::int32_t placementMode = 0;  // 0 at the line, 1 at a distance along it, 2 and 3 at a leader

  std::int32_t integer9 = 0;
  std::int32_t firstSymbol = -1;
  KvRgb firstColor{-1, -1, -1};
  double real0 = 0;
  std::int32_t integer0 = 0;
  std::int32_t secondSymbol = -1;
  KvRgb secondColor{-1, -1, -1};
  double real1 = 0;
  std::int32_t integer2 = 0;
};
