// How V5 lays out a dimension of a drawing. This prints nothing, so that any host can take it over. Points
// and lengths are millimetres on the paper, whose y runs upwards.
#pragma once

#include <norvlumo/reader.h>

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

struct DimensionText {
  std::string before;        // "2x"
  std::string value;         // with "R" or "Ø" and the sign of its unit: "Ø10"
  std::string tolerance;     // " ±0.1", " H7"
  double toleranceSize = 1;  // of its letters, to those of the value
  std::string behind;
};

// What a dimension shows. Where V5 writes the two limits of a tolerance, it has the deviations.
DimensionText TextOf(const CKvDrwDimensionValue& value);

// What decides where a value stands on its dimension line.
struct ValueOnLine {
  std::int32_t type;  // of KvDimensionType
  double moved;       // the first of GetInstValues
  double viewScale;
  double lineLength;
  double extent;  // of the value along the line, without the texts before and behind it
};

// The distance of the value's middle from the line's first end, towards the second. It may lie beyond either.
double PlaceOf(const ValueOnLine& value);

// All that there is to draw, but for the symbols at the ends of the dimension line, frames, second values,
// and texts above and below.
struct DimensionLayout {
  // The extension lines, and the dimension line. A text that stands in it interrupts it.
  std::vector<std::vector<DrwPoint>> lines;

  DrwPoint place;  // on the dimension line, at the middle of the value
  double degrees;  // by which the texts are turned about the place, counter-clockwise
  // From the place, in the texts' own directions.
  struct Text {
    std::string characters;
    double height;  // of its capitals
    double middleToTheRight;
  };
  std::vector<Text> texts;  // from left to right
  double baselineBelow;
};

// Nothing for a dimension whose data is missing.
std::optional<DimensionLayout> LayOut(const CKvDrwDimension& dimension, const DrwViewTransform& toPaper);
