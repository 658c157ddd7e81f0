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

// In "VPGlobal" the flags tell the state of an object, and nothing but its layer follows. The two highest
// ones are the high bits of that.
enum VisibilityFlag : std::uint8_t {
  kNotPickableFlag = 0x02,
  kWithLayer = 0x04,
  kHiddenFlags = 0x09,
};

}  // namespace norvlumo
