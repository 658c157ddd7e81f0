// The settings of drafting standards, as documents with 3D annotations keep them. A block of bytes has its
// settings at fixed places. The writer fills it from these tables, and the reader finds its places here.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <string_view>

namespace norvlumo::drafting_settings {

// Tells how a row's value lies in the block: how many bytes it takes, and whether it comes from
// the numbers or the texts of Values. kDigits, kText and kSymbols take texts, the others numbers.
// The sizes show in the distances between neighbouring rows, so a wrong type also shifts the
// values that stand side by side.
enum Type : std::uint8_t {
  // The tables write a blank as the character ' ', which reaches Values as the number 32.
  kByte,
  // The length of the text is the number of bytes: the ten digits at 3768 end before 3778, where
  // the row of six blanks goes on up to 3784. The texts of one row should be equally long, or the
  // standards would cover different bytes.
  kDigits,  // bytes, a digit each
  // Two bytes: the two values from 2380 on end where the texts at 2384 begin.
  kShort,
  kInteger,
  // Four bytes: six values from 160 on end at 184. The tables hold doubles, so a value such as
  // 0.33333334 is written with no more digits than a real of this size can keep.
  kReal,
  // Four bytes like kReal, but converted on the way: the 45 of "FunnelAngle" stands in the block
  // as about 0.785398. Whoever reads the block gets radians and has to convert before comparing
  // with the tables.
  kAngle,  // a real in radians; the tables have degrees
  // Eight bytes: the one at 40 ends where the real at 48 begins.
  kLongReal,
  // An angle in eight bytes, in radians as well: those at 2272, 2280 and 2288 follow each other
  // without a gap.
  kLongAngle,
  // Eight bytes, whatever the length of the text: three from 2384 on end at 2408. "SPHERE R" fills
  // its place completely, so a longer word would not fit.
  kText,     // of 8 characters
  // The tables have the symbols in the order of reading, and the block has them reversed:
  // "\xE2\xEB" goes in with EB before E2. A reader has to turn them round again.
  kSymbols,  // 8 characters of the symbol font, the last one first
};

// Several values side by side, and the same again at a distance.
struct Places {
  // Not explicit, so that a row for a single value can begin with the bare place, as {32, kShort,
  // 1} does. The distance matters only when there is more than one group, and can be left out
  // otherwise.
  constexpr Places(int place, int sideBySide = 1, int groupCount = 1, int groupDistance = 0)
      : first(place), count(sideBySide), groups(groupCount), distance(groupDistance) {}

  // first and distance are in bytes, from the start of the block and from the start of one group
  // to that of the next; count is in values, whose size follows from the type. Value v of group g
  // thus stands at first + g * distance + v * size. {120, 2, 2, 16} with kReal means 120 and 124,
  // then 136 and 140. The last byte must lie below kStandardLength: the seven bytes from 6249 on
  // reach exactly up to it.
  int first, count, groups, distance;
};

// The document's own standard is a variant of ISO.
enum Standard : std::uint8_t { kIso, kAnsi, kDin, kJis, kAsme, kOwn, kStandards };

// One value for all standards, or one for each. Without the last two, ASME is as ANSI, the own one as ISO.
struct Values {
  using Text = std::string_view;

  // Not explicit, so that a row can give a bare number such as 1 where all standards agree.
  // Integers and characters are converted to double on the way.
  constexpr Values(double all) : Values(all, all, all, all) {}
  // The fifth number repeats the second and the sixth the first: {1, 4, 1, 1} becomes 1, 4, 1, 1,
  // 4, 1. Changing the value for ANSI or ISO in such a row therefore changes that for ASME or the
  // own standard too.
  constexpr Values(double iso, double ansi, double din, double jis)
      : Values(iso, ansi, din, jis, ansi, iso) {}
  // Needed as soon as ASME differs from ANSI or the own standard from ISO, as at 60, where ANSI
  // has 0.4064 and ASME 0.2032. There is no form with five numbers, so both have to be given. The
  // order is that of Standard, because the arrays are indexed by it.
  constexpr Values(double iso, double ansi, double din, double jis, double asme, double own)
      : numbers{iso, ansi, din, jis, asme, own} {}

  // Takes the literal itself as an array. With a string_view as parameter, a bare "12" in a row
  // would need two conversions of class type in a row, which the language does not make
  // implicitly. The text ends at the first zero character; Size is there only to match literals of
  // any length.
  template <std::size_t Size>
  constexpr Values(const char (&all)[Size]) : Values(all, all, all, all) {}
  // Fills up as with numbers: {"SPHERE R", "SR", "KUGEL R", "SR"} gives ASME "SR" and the own
  // standard "SPHERE R".
  constexpr Values(Text iso, Text ansi, Text din, Text jis) : Values(iso, ansi, din, jis, ansi, iso) {}
  // For texts that break that rule, as at 3792, where ISO has "33" and the own standard "23".
  constexpr Values(Text iso, Text ansi, Text din, Text jis, Text asme, Text own)
      : texts{iso, ansi, din, jis, asme, own} {}

  // Indexed by Standard. Each constructor fills one of the two arrays and leaves the other at its
  // defaults, so the type of the setting has to decide which one is read; nothing in Values itself
  // tells. A double holds the bytes and shorts of the tables exactly.
  std::array<double, kStandards> numbers{};
  // Views of the literals in the table, which copy nothing and stay valid for the whole run.
  std::array<Text, kStandards> texts{};
};

// A later setting replaces an earlier one at the same place. What a table does not list is 0.
struct Setting {
  // As later rows win, the table must be applied from top to bottom and cannot be sorted by place.
  // One row sets 187 bytes from 4775 on to 1, and a later one sets the first six of them to 0 for
  // DIN.
  Places places;
  // Has to suit the values: a text given to a numeric type compiles, but leaves its numbers at 0.
  Type type;
  // One value per standard, which goes to all places of the row: {{3816, 2, 2, 40}, kReal, 1} puts
  // 1 at 3816, 3820, 3856 and 3860. Values that differ side by side need a row each.
  Values values;
  // The key by which PlaceOf finds the row. A row without a name can be written to a block but not
  // looked up, and a renamed one no longer compiles where the old name is asked for.
  std::string_view name = {};  // in the editor of standards, where it is known
};

// A standard begins with its name and that of its parent.
inline constexpr std::size_t kStandardLength = 6256;

// A row a line: places, type, values, name.
// clang-format off
inline constexpr Setting kStandardSettings[] = {
    // Lines: widths and types.
    {32, kShort, 1},
    {34, kDigits, "12"},
    {40, kLongReal, 1},
    {48, kReal, {0.21, 0.2032, 0.21, 0.21}},
    {52, kDigits, {"121211", "121221", "121211", "121211"}},
    {60, kReal, {0.2, 0.4064, 0.25, 0.2, 0.2032, 0.2}},
    {66, kShort, 1},
    {72, kReal, {0.2, 0.8128, 0.35, 0.4, 0.2032, 0.2}},
    {76, kShort, 1},
    {80, kReal, {0.1, 0.4064, 0.25, 0.1, 0.1016, 0.1}},
    {84, kShort, 1},
    {88, kReal, {0.1, 0.4064, 0.25, 0.2, 0.1016, 0.1}},
    {92, kShort, 1},
    {96, kReal, {0.1, 0.4064, 0.25, 0.1, 0.1016, 0.1}},
    {100, kShort, 1},
    {104, kReal, {0.2, 0.8128, 0.35, 0.4, 0.2032, 0.2}},
    {{108, 2}, kShort, 1},
    {112, kReal, {0.2, 0.8128, 0.35, 0.4, 0.2032, 0.2}},
    // Scores of the main and the dual value.
    {{120, 2, 2, 16}, kReal, {1, 1.524, 1, 0.2}, "SCORVertSpace"},
    {{128, 1, 2, 16}, kReal, {1, 1.524, 0, 2}, "SCORLeftTail"},
    {{132, 1, 2, 16}, kReal, {1, 1.524, 0, 2}, "SCORRightTail"},
    {152, kDigits, {"33", "33", "22", "33"}},
    // The symbols at the ends of lines: four arrows, a slash, four circles, two triangles, a plus, a cross.
    // Each has six values of a kind.
    {{160, 6, 4, 104}, kReal, {3, 3.2146, 2.5, 2, 3.2146, 2}, "SYMBArrowSide"},
    {{184, 6, 4, 104}, kAngle, {30, 18, 15, 30}, "SYMBArrowAngle"},
    {{208, 6, 13, 104}, kReal, {0.2, 0.8128, 0.25, 0.2, 0.2032, 0.2}},
    {{244, 6, 13, 104}, kShort, 1},
    {{256, 6, 13, 104}, kByte, 2},
    {{576, 6}, kReal, {3, 3.556, 3, 4.5}, "SYMBSlashLength"},
    {{600, 6}, kAngle, {45, 45, 45, 45, 45, 0}},
    {{680, 6}, kReal, {2, 2.54, 1.25, 1, 2.54, 3}},
    {{784, 6}, kReal, {2, 2.54, 0.75, 1, 2.54, 3}},
    {{888, 6}, kReal, {3, 2.54, 1.25, 2}},
    {{992, 6}, kReal, {3, 4.064, 1.25, 2}},
    {{1096, 6, 2, 104}, kReal, {3, 3.556, 2.5, 4.5}, "SYMBTriangleSide"},
    {{1304, 6}, kReal, {3, 4.445, 3, 6.3}, "SYMBPlusHeight"},
    {{1408, 6}, kReal, {3, 8.980256, 3, 4.5}, "SYMBCrossSide"},
    // What stands in front of the main and of the dual value, for 11 kinds of dimensions: R for radii, a sign
    // for diameters, and a word with one of them for spheres.
    {{1512, 1, 22, 24}, kReal, {1, 0.9071429, 1, 0.9}},
    {{1516, 1, 22, 24}, kReal, {1, 2.54, 1.5, 1}},
    {{1524, 1, 22, 24}, kShort, {10, 9, 10, 10}},
    {{1526, 1, 22, 24}, kShort, 1},
    {{1528, 1, 22, 24}, kText, ""},
    {{1528, 1, 2, 264}, kSymbols, "\x82"},
    {{1598, 1, 2, 24}, kShort, 2},
    {{1600, 1, 2, 264}, kText, "R"},
    {{1624, 1, 2, 264}, kSymbols, "\xEB"},
    {1646, kShort, {1, 1, 1, 2}},
    {{1648, 1, 2, 264}, kText, {"", "", "", "C"}},
    {{1668, 1, 2, 264}, kShort, 9},
    {{1670, 1, 5, 24}, kShort, 2},
    {{1672, 1, 2, 264}, kSymbols, "\xA5"},
    {{1696, 1, 2, 264}, kText, {"SPHERE R", "SR", "KUGEL R", "SR"}},
    {{1720, 1, 2, 264}, kSymbols,
     {"\xE2\xD7\xC8\xC5\xD9\xC5\x40\xEB", "\xE2\xEB", "\xD2\xE4\xC7\xC5\xD3\x40\xEB", "\xE2\xEB"}},
    {{1744, 1, 2, 264}, kSymbols, "\xEB"},
    {{1764, 1, 2, 264}, kShort, 9},
    {{1768, 1, 2, 264}, kSymbols, {"\xA4", "\xA4", "\xA7", "\xA4"}},
    // The texts around the main and the dual value.
    {{2040, 1, 2, 96}, kReal, {1, 5.08, 1.5, 1}, "ASTBeforeXDist"},
    {{2044, 1, 2, 96}, kReal, 0, "ASTBeforeYDist"},
    {{2048, 1, 2, 96}, kByte, 1},
    {{2049, 1, 2, 96}, kByte, 8, "ASTBeforePosReference"},
    {{2056, 1, 2, 96}, kReal, {1, 5.08, 1.5, 1}, "ASTAfterXDist"},
    {{2060, 1, 2, 96}, kReal, 0, "ASTAfterYDist"},
    {{2064, 1, 2, 96}, kByte, 1},
    {{2065, 1, 2, 96}, kByte, 2, "ASTAfterPosReference"},
    {{2072, 1, 2, 96}, kReal, {0, 0, 1.5, 0, 0, 1}, "ASTInsertXDist"},
    {{2076, 1, 2, 96}, kReal, 0, "ASTInsertYDist"},
    {{2080, 1, 2, 96}, kByte, 1},
    {{2081, 1, 2, 96}, kByte, 2, "ASTInsertPosReference"},
    {{2088, 1, 2, 96}, kReal, 0, "ASTUpperXDist"},
    {{2092, 1, 2, 96}, kReal, {5, 5.08, 1.5, 1}, "ASTUpperYDist"},
    {{2096, 1, 2, 96}, kByte, 1},
    {{2097, 1, 2, 96}, kByte, 6, "ASTUpperPosReference"},
    {{2104, 1, 2, 96}, kReal, 0, "ASTLowerXDist"},
    {{2108, 1, 2, 96}, kReal, {5, 5.08, 1.5, 1}, "ASTLowerYDist"},
    {{2112, 1, 2, 96}, kByte, 1},
    {{2113, 1, 2, 96}, kByte, 4, "ASTLowerPosReference"},
    {{2120, 1, 2, 96}, kReal, {0, 0, 0, 0, 0, 1}},
    {{2124, 1, 2, 96}, kReal, {2, 2.032, 2, 2}},
    {{2128, 1, 2, 96}, kByte, 1},
    {{2129, 1, 2, 96}, kByte, 4},
    // Dimensions and their lines.
    {2232, kDigits, {"3222", "1222", "3212", "1222"}},
    {2240, kDigits,
     {"33535144313322222211", "33535341313122222211", "33535141313322222213", "33535141313322222213"}},
    {2272, kLongAngle, 45},
    {2280, kLongAngle, 60},
    {2288, kLongAngle, {60, 0, 0, 0}},
    {2312, kByte, 2},
    {{2313, 7}, kByte, ' '},
    {2320, kLongReal, {5, 12.7, 10, 5}},
    {2328, kReal, {1, 1.5875, 0, 0}},
    {2332, kReal, {2, 3.175, 2, 2}},
    {2336, kReal, {2, 2.032, 1, 2}},
    {2340, kReal, {0, 0, 0, 2}},
    {{2344, 2}, kReal, {2, 2.032, 1, 2}},
    {2352, kShort, 1},
    {2360, kReal, {0.5, 2.032, 0.5, 3}},
    {2364, kReal, {5, 10.16, 3, 5}, "DIMLFlippedOverrun"},
    {2368, kReal, {0, 0, 0, 3, 0, 0.5}},
    // 28 records of one form.
    {{2376, 1, 28, 40}, kReal, 1},
    {{2380, 2, 28, 40}, kShort, 1},
    {{2384, 3, 28, 40}, kText, ""},
    {2408, kShort, 12},
    {{2410, 1, 9, 40}, kByte, ' '},
    {{2448, 1, 8, 40}, kShort, {1, 4, 1, 1}},
    {{2768, 1, 8, 40}, kShort, {1, 4, 7, 7}},
    {{2770, 1, 8, 40}, kByte, {2, 2, 1, 1}},
    {{2771, 1, 11, 40}, kByte, ' '},
    {{3088, 1, 3, 40}, kShort, {9, 8, 8, 7}},
    {{3090, 1, 3, 40}, kByte, 2},
    {{3208, 1, 8, 40}, kShort, {1, 4, 0, 0}},
    {{3210, 1, 8, 40}, kByte, ' '},
    // Values, dimension lines, systems of dimensions, texts.
    {3496, kReal, {2, 0, 0.7, 0.5}, "DIMTYPos"},
    {3500, kShort, {3, 2, 3, 3}},
    {3504, kDigits, {"11111111112", "11111111112", "11111111112", "11111112112"}},
    {3520, kReal, {5, 12.7, 5, 5}},
    {3524, kReal, {5, 6.35, 5, 1}},
    {3528, kReal, {5, 12.7, 5, 5}},
    {3532, kReal, {5, 6.35, 5, 1}},
    {{3536, 2}, kReal, {5, 12.7, 5, 1}},
    {3544, kReal, {5, 7.62, 5, 5}},
    {3548, kReal, {5, 7.62, 5, 0}},
    {3552, kReal, {2, 6.35, 0.7, 2}},
    {3556, kReal, {2, 3.175, 0.7, 2, 3.175, 5}},
    {3568, kDigits, "2222"},
    {{3576, 6}, kReal, {15, 7.62, 5, 15}, "DIMLConstantLength"},
    {3600, kReal, {15, 12.7, 10, 15}},
    {3604, kReal, {10, 12.7, 5, 5}},
    {3608, kReal, {2, 3.175, 2, 2, 3.175, 10}},
    {3616, kDigits,
     {"1111211322222222222222222222", "1111211321212121212121212121",
      "1111211322222222222222222222", "1111212322222222222222222222"}},
    {3648, kDigits, {"2121", "2122", "1111", "2121", "2122", "2222"}},
    {3660, kReal, {2, 0, 10, 2, 0, 0}},
    {{3664, 4}, kReal, {10, 12.7, 10, 10}},
    {{3680, 5}, kReal, {15, 12.7, 15, 15}},
    {{3704, 5}, kReal, {15, 12.7, 15, 15}},
    {3728, kDigits, "2022"},
    {{3732, 2}, kReal, {15, 15.24, 15, 15}},
    {3740, kReal, {10, 12.7, 5, 5}},
    {3744, kReal, {1, 1.5875, 0, 0}},
    {3752, kReal, {0, 0, 0, 2}},
    {3768, kDigits, {"1212123422", "1111113424", "1212122422", "1211112422"}},
    {{3778, 6}, kByte, ' '},
    {3784, kReal, {2, 0, 0.7, 0.5, 0, 5}, "CUMLTxtDecalY"},
    {3788, kReal, {2, 0, 0.7, 0.5}},
    {3792, kDigits, {"33", "22", "33", "33", "22", "23"}},
    {3800, kReal, {1, 1.016, 0, 2}, "FAKUnderlineTail"},
    {3804, kReal, {1, 1.016, 1, 0.2}, "FAKVerticalOffset"},
    {3808, kByte, {2, 1, 1, 4, 1, 4}, "FAKIdentifyMode"},
    {{3816, 2, 2, 40}, kReal, 1},
    {{3824, 1, 2, 40}, kReal, {3.5, 3.175, 3.5, 3.15}},
    {{3828, 1, 2, 40}, kReal, 1},
    {{3832, 2, 2, 40}, kShort, 1},
    {{3836, 1, 2, 40}, kShort, {10, 10, 0, 10}},
    {{3838, 1, 2, 40}, kShort, 1},
    {{3840, 1, 2, 40}, kText, ""},
    {{3848, 1, 2, 40}, kByte, {2, 1, 1, 1}},
    {3896, kReal, {2, 3.556, 2, 2}, "DUAAboveSpace"},
    {{3900, 3}, kReal, 1},
    {3912, kReal, {0, 0, 0, 0.5}},
    {3916, kDigits, {"2122", "2112", "3112", "3112"}},
    {3920, kShort, 1},
    {3928, kReal, 1},
    {3932, kReal, {3.5, 5.08, 3.5, 3.15, 5.08, 1}},
    {3936, kText, ""},
    {3944, kShort, {1, 14, 1, 18}},
    {3946, kShort, 1},
    {3948, kByte, 2},
    {3952, kReal, 1},
    {3956, kReal, {3.5, 5.08, 3.5, 3.15, 5.08, 1}},
    {3960, kText, ""},
    {3968, kShort, {0, 15, 0, 0}},
    {3970, kShort, 1},
    {3972, kByte, 2},
    {3976, kReal, {5, 2.54, 0, 5}},
    {3980, kReal, {3, 5.08, 5, 3}, "HLFIntOverrun"},
    {3984, kByte, {3, 1, 3, 3}, "HLFIntOverrunMode"},
    {3992, kReal, {5, 2.54, 0, 5}},
    {3996, kReal, {3, 5.08, 5, 3}},
    {4000, kByte, {2, 1, 2, 1}},
    {4008, kLongReal, {7, 10.16, 7, 7}},
    {4016, kReal, {5, 12.7, 5, 5}, "FunnelWidth"},
    {4020, kAngle, 45, "FunnelAngle"},
    {4024, kReal, {10, 12.7, 10, 5}, "FunnelHeight"},
    {4028, kAngle, {60, 60, 90, 60}},
    {4032, kReal, {0.33333334, 0.8, 0.33333334, 0.33333334}},
    {4036, kDigits, {"12", "11", "12", "22"}},
    {4040, kReal, {3, 3.048, 5, 5}, "STDDimLengthArcSymbol"},
    {4044, kReal, 1.5},
    {4048, kReal, {3, 6.096, 5, 5}, "STDDimMinLengthArcSymbol"},
    {4052, kReal, 0.5},
    {4056, kReal, {10, 8.89, 15, 15}, "STDDimMaxLengthArcSymbol"},
    {4060, kReal, 1},
    {4064, kReal, {1, 1.27, 1, 1}},
    {4068, kReal, 0.3},
    {4072, kReal, {1, 1.27, 1, 0.4}},
    {4076, kReal, 0.3},
    {4080, kDigits, {"1131111", "1331111", "2331111", "2331111", "1331111", "2131111"}},
    {4088, kLongAngle, 60},
    {4096, kReal, 1},
    {{4100, 1, 2, 32}, kReal, {1.75, 3.175, 1.75, 3.15}, "CHFSepHeight"},
    {{4104, 2, 2, 32}, kReal, {0.85714287, 1, 0.85714287, 1}},
    {{4112, 1, 2, 32}, kText, ""},
    {{4120, 1, 2, 32}, kShort, 1},
    {{4122, 1, 2, 32}, kShort, 9},
    {4124, kDigits, {"311", "311", "311", "111"}},
    {4128, kReal, 1},
    {4156, kDigits, {"311022222222", "311033333333", "311033333333", "111011111111"}},
    {{4168, 2}, kReal, 1},
    {4176, kDigits, "131"},
    {4184, kReal, 1},
    {4188, kShort, 1},
    {4190, kDigits, "11"},
    {4192, kReal, 1},
    {4196, kShort, 1},
    {4198, kDigits, "11"},
    {4200, kLongReal, 1},
    {{4208, 3}, kReal, 1},
    {4220, kReal, {2, 2.032, 3, 1}},
    {4224, kShort, 1},
    {4228, kShort, 1},
    {4230, kDigits, {"212122", "211122", "222122", "132122"}},
    {4248, kLongReal, {5, 2.032, 3, 5}},
    {4272, kDigits, {"3125122", "3113111", "3113122", "3113422"}},
    {4280, kLongAngle, {45, 0, 0, 45}},
    {4288, kReal, {2, 0, 1, 0.5}, "TXTLeaderVertSpace"},
    {4292, kReal, {3, 2.54, 0.5, 0.5}, "TXTLeaderGap"},
    {{4296, 5}, kReal, 1},
    {4316, kReal, {5, 7.62, 5, 2}, "TXTLeaderLeftTail"},
    {4320, kReal, {0, 0, 1, 2}, "TXTLeaderRightTail"},
    {{4324, 10}, kShort, 1},
    {4344, kShort, {7, 8, 6, 7}},
    {4346, kShort, {1, 4, 1, 1}},
    {4348, kShort, {10, 0, 10, 10}},
    {{4350, 2}, kShort, {1, 4, 1, 1}},
    {4354, kDigits, {"61", "51", "61", "61"}},
    {{4356, 5}, kByte, ' '},
    {{4368, 15}, kText, ""},
    {{4488, 2}, kReal, 0.5},
    {4496, kDigits, {"12", "22", "12", "12"}},
    {4500, kReal, {1.5, 1.6073, 1.25, 1}},
    {4504, kDigits, "22"},
    {4508, kAngle, 270},
    {4512, kAngle, 90},
    {4516, kReal, {1.5, 1.6073, 1.25, 1}},
    {4520, kDigits, "2022"},
    {4524, kReal, {3, 3.2146, 2.5, 2}, "SYMBReverseLimit"},
    {4608, kByte, {11, 11, 6, 11}},
    // Twice 769 marks of unknown meaning: those of ISO, then what other standards change.
    {4710, kDigits, "10101001110111011011011011011"},
    {{4740, 29}, kByte, 1},
    {{4775, 187}, kByte, 1},
    {{4963, 32}, kByte, 1},
    {4997, kDigits, "11111"},
    {{5002, 1, 8, 8}, kDigits, "10100000"},
    {{5066, 1, 8, 9}, kDigits, "110100000"},
    {{5138, 1, 4, 9}, kDigits, "101000001"},
    {{5174, 1, 8, 8}, kDigits, "01000001"},
    {5238, kDigits, "11111111111100111111111111111110111101001111110001111100110101111111111111"},
    {5319, kDigits, "111111111010100101010000000001110001111010111111111111101111111000001"},
    {{5388, 1, 5, 6}, kDigits, "010000"},
    {5422, kDigits, "101100101111"},
    {{5473, 7}, kByte, ' '},
    {5518, kDigits, "11"},
    {{5560, 1, 22, 6}, kDigits, "100000"},
    {{5741, 28}, kByte, 1},
    {5773, kDigits, "111"},
    {{5842, 1, 8, 9}, kDigits, "100000000"},
    {6022, kDigits, "101100000000000000000000110000001111110001100000000000001000000001"},
    {6103, kDigits, "1"},
    {6133, kDigits, "100011111100111100000001"},
    {{6249, 7}, kByte, ' '},
    {4712, kByte, {1, 0, 1, 1}},
    {4714, kByte, {1, 0, 1, 1}},
    {4716, kByte, {0, 0, 1, 0}},
    {4742, kDigits, {"11", "00", "00", "11", "11", "11"}},
    {{4775, 6}, kByte, {1, 1, 0, 1}},
    {4996, kByte, {0, 0, 0, 0, 1, 0}},
    {4999, kByte, {1, 0, 0, 1, 1, 1}},
    {5237, kDigits, {"11", "00", "11", "11", "10", "11"}},
    {5244, kByte, {1, 0, 1, 1, 1, 1}},
    {5246, kByte, {1, 0, 0, 1, 1, 1}},
    {5266, kDigits, {"11101", "00100", "00000", "11111", "00101", "11101"}},
    {5283, kByte, {1, 0, 0, 1, 1, 1}},
    {5288, kByte, {1, 0, 1, 1}},
    {5312, kByte, {0, 0, 0, 0, 1, 0}},
    {5315, kByte, {0, 0, 0, 0, 1, 0}},
    {5319, kByte, {1, 0, 0, 1, 1, 1}},
    {5321, kByte, {1, 0, 0, 1, 1, 1}},
    {5352, kByte, {0, 0, 0, 0, 1, 0}},
    {5355, kByte, {1, 0, 1, 1}},
    {5374, kByte, {0, 0, 0, 0, 1, 0}},
    {5419, kByte, {0, 0, 0, 0, 1, 0}},
    {5518, kDigits, {"11", "00", "00", "11", "11", "11"}},
    {5775, kByte, {1, 0, 0, 1, 1, 1}},
    {6013, kByte, {0, 0, 0, 0, 1, 0}},
    {6020, kByte, {0, 0, 0, 0, 1, 0}},
    {6022, kByte, {1, 0, 0, 1, 1, 1}},
    {6046, kDigits, {"11", "00", "00", "11", "11", "11"}},
    {6059, kByte, {1, 0, 0, 1, 1, 1}},
    {6063, kDigits, {"11", "00", "00", "11", "11", "11"}},
};
// clang-format on

// The place of a setting, or of that for the dual value.
enum ValueKind { kMainValue, kDualValue };
// Runs only while compiling, so the name has to be a constant and a lookup costs nothing at run
// time. The result is the byte of the first value; type and count are not given, and the caller
// has to know them. "SCORLeftTail" is at 128 for the main value and at 128 + 1 * 16 = 144 for the
// dual one. Places below 6256 fit into 16 bits.
consteval std::uint16_t PlaceOf(std::string_view name, ValueKind value = kMainValue) {
  for (const auto& [places, type, values, settingName] : kStandardSettings) {
    // The kind of value is used as the number of the group, so a row with a single group, such as
    // "DIMTYPos", has no place for kDualValue and is passed over. In rows whose groups are
    // something else, as the four arrows of "SYMBArrowSide", kDualValue means the second group, at
    // 264.
    if (settingName == name && value < places.groups)
      return static_cast<std::uint16_t>(places.first + value * places.distance);
  }
  // Reaching a throw is not allowed in a constant evaluation, so a misspelled name, or a dual
  // value that the row does not have, becomes an error of the build and never an exception at run
  // time.
  throw std::logic_error("no such setting");
}

}  // namespace norvlumo::drafting_settings
