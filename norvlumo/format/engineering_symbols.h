// The engineering symbols in the texts of drawings and 3D annotations: diameter, flatness, maximum material.
// V5's symbol font has them at places where other fonts have letters and control characters.
#pragma once

#include <cstdint>
#include <string_view>

namespace norvlumo {

// Each row ties together four forms of one symbol. The last two hold the same character twice, as
// a UTF-16 unit and as UTF-8 bytes, and have to be changed together: 8960 is U+2300, which is E2
// 8C 80 in UTF-8.
struct EngineeringSymbol {
  // Upper and lower case are mixed, as in "DIAMETER" and "SpotFace", so an exact search needs the
  // spelling used here.
  std::string_view name;
  // Codes above 0 are unique, but 0 stands in many rows: a search by code has to leave it out, or
  // it would stop at "SpotFace".
  std::uint8_t code;  // its place in the symbol font; 0 if it has none
  // Values from 61440 to 61718 lie in Unicode's private use area, so they show as intended only in
  // a font that has these symbols there.
  char16_t unicode;
  std::string_view utf8;
};

// A code means its symbol only where the symbol font is in force: elsewhere 68 is the letter D,
// and 10, the symmetry sign, is a line feed. The character 61526 stands in two rows, so a search
// for it from the top finds "ARROW" with code 66 before "BETWEEN", which has no code.
inline constexpr EngineeringSymbol kEngineeringSymbols[] = {
    {"DIAMETER", 68, 8960, "\xE2\x8C\x80"},
    {"ENVELOPE", 69, 9402, "\xE2\x92\xBA"},
    {"FREESTATE", 70, 9403, "\xE2\x92\xBB"},
    {"LEASTMATERIAL", 76, 9409, "\xE2\x93\x81"},
    {"MAXMATERIAL", 77, 9410, "\xE2\x93\x82"},
    {"PROJTOLZONE", 80, 9413, "\xE2\x93\x85"},
    {"NOACTUALSIZE", 83, 9416, "\xE2\x93\x88"},
    {"TANGENTPLANE", 84, 9417, "\xE2\x93\x89"},
    {"Unequally", 85, 9418, "\xE2\x93\x8A"},
    {"ST", 75, 61525, "\xEF\x81\x95"},
    {"ARROW", 66, 61526, "\xEF\x81\x96"},
    {"LOWEROREQUAL", 243, 8804, "\xE2\x89\xA4"},
    {"GREATEROREQUAL", 242, 8805, "\xE2\x89\xA5"},
    {"PERPENDICULAR", 81, 8869, "\xE2\x8A\xA5"},
    {"POSITION", 1, 8982, "\xE2\x8C\x96"},
    {"PLUSMINUS", 2, 177, "\xC2\xB1"},
    {"DEGREE", 3, 176, "\xC2\xB0"},
    {"MICRO", 4, 181, "\xC2\xB5"},
    {"ANGULAR", 5, 8736, "\xE2\x88\xA0"},
    {"CIRCULAR", 6, 9711, "\xE2\x97\xAF"},
    {"CONCENTRIC", 7, 9022, "\xE2\x8C\xBE"},
    {"CYLINDRIC", 8, 9005, "\xE2\x8C\xAD"},
    {"PARALLEL", 9, 8741, "\xE2\x88\xA5"},
    {"SYMMETRY", 10, 9007, "\xE2\x8C\xAF"},
    {"TOTALRUNOUT", 11, 9008, "\xE2\x8C\xB0"},
    {"STRAIGHT", 12, 9472, "\xE2\x94\x80"},
    {"FLATNESS", 13, 61440, "\xEF\x80\x80"},
    {"LINEPROFILE", 14, 8978, "\xE2\x8C\x92"},
    {"SURFPROFILE", 15, 8979, "\xE2\x8C\x93"},
    {"CIRCULARRUNOUT", 16, 8599, "\xE2\x86\x97"},
    {"COUNTERSUNK", 17, 9013, "\xE2\x8C\xB5"},
    {"COUNTERBORE", 18, 9012, "\xE2\x8C\xB4"},
    {"DEPTH", 19, 8615, "\xE2\x86\xA7"},
    {"CENTERLINE", 20, 8452, "\xE2\x84\x84"},
    {"OHM", 21, 8486, "\xE2\x84\xA6"},
    {"SLOPE", 22, 9011, "\xE2\x8C\xB3"},
    {"CONICALTAPER", 23, 9010, "\xE2\x8C\xB2"},
    {"UPTRIANGLE", 24, 9651, "\xE2\x96\xB3"},
    {"SQUARE", 25, 9633, "\xE2\x96\xA1"},
    {"THREADPREFIX", 26, 77, "\x4D"},
    {"SpotFace", 0, 61696, "\xEF\x84\x80"},
    {"CF", 0, 61697, "\xEF\x84\x81"},
    {"Independency", 0, 9406, "\xE2\x92\xBE"},
    {"RIGHTTRIANGLE", 0, 9655, "\xE2\x96\xB7"},
    {"LEFTTRIANGLE", 0, 9665, "\xE2\x97\x81"},
    {"Reciprocity", 0, 9415, "\xE2\x93\x87"},
    {"ModifierA", 0, 9398, "\xE2\x92\xB6"},
    {"LP", 0, 61698, "\xEF\x84\x82"},
    {"LS", 0, 61699, "\xEF\x84\x83"},
    {"GG", 0, 61700, "\xEF\x84\x84"},
    {"GX", 0, 61701, "\xEF\x84\x85"},
    {"GN", 0, 61702, "\xEF\x84\x86"},
    {"CC", 0, 61703, "\xEF\x84\x87"},
    {"CA", 0, 61704, "\xEF\x84\x88"},
    {"CV", 0, 61705, "\xEF\x84\x89"},
    {"SX", 0, 61706, "\xEF\x84\x8A"},
    {"SN", 0, 61707, "\xEF\x84\x8B"},
    {"SA", 0, 61708, "\xEF\x84\x8C"},
    {"SM", 0, 61709, "\xEF\x84\x8D"},
    {"SD", 0, 61710, "\xEF\x84\x8E"},
    {"SR", 0, 61711, "\xEF\x84\x8F"},
    {"BETWEEN", 0, 61526, "\xEF\x81\x96"},
    {"FROMTO", 0, 61717, "\xEF\x84\x95"},
    {"ORIENTATIONCONSTRAINTONLY", 0, 61718, "\xEF\x84\x96"},
};

}  // namespace norvlumo
