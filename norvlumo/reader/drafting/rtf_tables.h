// The engineering symbols and the skipped groups of annotation texts.
#pragma once

#include <cstdint>
#include <string_view>

namespace norvlumo {

struct RtfSymbol {
  std::string_view name;
  std::uint8_t code;  // position in the symbol font
  std::string_view utf8;
};

inline constexpr RtfSymbol kRtfSymbols[] = {
    {"POSITION", 1, "\xE2\x8C\x96"},
    {"PLUSMINUS", 2, "\xC2\xB1"},
    {"DEGREE", 3, "\xC2\xB0"},
    {"MICRO", 4, "\xC2\xB5"},
    {"ANGULAR", 5, "\xE2\x88\xA0"},
    {"CIRCULAR", 6, "\xE2\x97\xAF"},
    {"CONCENTRIC", 7, "\xE2\x8C\xBE"},
    {"CYLINDRIC", 8, "\xE2\x8C\xAD"},
    {"PARALLEL", 9, "\xE2\x88\xA5"},
    {"SYMMETRY", 10, "\xE2\x8C\xAF"},
    {"TOTALRUNOUT", 11, "\xE2\x8C\xB0"},
    {"STRAIGHT", 12, "\xE2\x94\x80"},
    {"FLATNESS", 13, "\xEF\x80\x80"},
    {"LINEPROFILE", 14, "\xE2\x8C\x92"},
    {"SURFPROFILE", 15, "\xE2\x8C\x93"},
    {"CIRCULARRUNOUT", 16, "\xE2\x86\x97"},
    {"COUNTERSUNK", 17, "\xE2\x8C\xB5"},
    {"COUNTERBORE", 18, "\xE2\x8C\xB4"},
    {"DEPTH", 19, "\xE2\x86\xA7"},
    {"CENTERLINE", 20, "\xE2\x84\x84"},
    {"OHM", 21, "\xE2\x84\xA6"},
    {"SLOPE", 22, "\xE2\x8C\xB3"},
    {"CONICALTAPER", 23, "\xE2\x8C\xB2"},
    {"UPTRIANGLE", 24, "\xE2\x96\xB3"},
    {"SQUARE", 25, "\xE2\x96\xA1"},
    {"THREADPREFIX", 26, "\x4D"},
    {"ARROW", 66, "\xEF\x81\x96"},
    {"DIAMETER", 68, "\xE2\x8C\x80"},
    {"ENVELOPE", 69, "\xE2\x92\xBA"},
    {"FREESTATE", 70, "\xE2\x92\xBB"},
    {"ST", 75, "\xEF\x81\x95"},
    {"LEASTMATERIAL", 76, "\xE2\x93\x81"},
    {"MAXMATERIAL", 77, "\xE2\x93\x82"},
    {"PROJTOLZONE", 80, "\xE2\x93\x85"},
    {"PERPENDICULAR", 81, "\xE2\x8A\xA5"},
    {"NOACTUALSIZE", 83, "\xE2\x93\x88"},
    {"TANGENTPLANE", 84, "\xE2\x93\x89"},
    {"Unequally", 85, "\xE2\x93\x8A"},
    {"GREATEROREQUAL", 242, "\xE2\x89\xA5"},
    {"LOWEROREQUAL", 243, "\xE2\x89\xA4"},
};

// Words that hide the rest of their group.
inline constexpr std::string_view kRtfDestinations[] = {
    "author",  "buptim",   "colortbl", "comment", "creatim", "doccomm",  "footer",  "footerf", "footerl",
    "footerr", "footnote", "ftncn",    "ftnsep",  "ftnsepc", "header",   "headerf", "headerl", "headerr",
    "info",    "keywords", "operator", "pict",    "printim", "private1", "revtim",  "rxe",     "stylesheet",
    "subject", "tc",       "title",    "txe",     "xe",      "red",      "green",   "blue"};

}  // namespace norvlumo
