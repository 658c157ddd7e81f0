// What a graphic record tells. After a byte for its kind stands one of these flags, then a field for each
// flag that is set, from the lowest up.
#pragma once

#include <cstdint>

namespace norvlumo {

enum GraphicFlag : std::uint8_t {
  kWithColor = 0x01,    // red, green and blue; every other field is one byte
  kWithOpacity = 0x02,  // 255 less the transparency
  kWithSymbol = 0x04,   // of points
  kWithLineType = 0x08,
  kWithLineThickness = 0x10,
  kWithFlagsInForce = 0x20,  // the record of an instance, "VPAsm", may hold more than what is in force
};

// In "VPGlobal" the three lowest flags say what it tells of an object. The others are what it tells, but for
// the low byte of the layer, which follows.
enum VisibilityFlag : std::uint8_t {
  kWithShowState = 0x01,
  kWithPickState = 0x02,
  kWithLayer = 0x04,
  kHiddenFlags = 0x08 | kWithShowState,
  kPickableFlags = 0x20 | kWithPickState,
};

}  // namespace norvlumo
