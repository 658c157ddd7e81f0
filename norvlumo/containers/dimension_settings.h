// What a new dimension begins with. No names are known for these settings.
#pragma once

#include "norvlumo/format/drafting_settings.h"

namespace norvlumo::drafting_settings {

inline constexpr std::size_t kDimensionSettingsLength = 2384;

// Half a degree and ten degrees, as they are stored.
inline constexpr double kHalfDegree = 0.008726646192371845, kTenDegrees = 0.1745329201221466;

// A row a line: places, type, value.
// clang-format off
inline constexpr Setting kDimensionSettings[] = {
    {0, kText, "ISO"},
    {8, kText, ""},
    {{16, 2}, kText, "   1   *"},
    {32, kInteger, 1},
    {36, kDigits, "1111"},
    {40, kLongReal, 1},
    {{48, 1, 2, 40}, kText, "FAKE DIM"},
    {{56, 1, 2, 40}, kLongReal, kTenDegrees},
    {{64, 3, 2, 40}, kInteger, 1},
    {80, kLongReal, 1},
    // Tolerances, in millimetres and in degrees.
    {120, kText, "g6"},
    {128, kLongReal, -0.1},
    {136, kText, "H7"},
    {144, kLongReal, 0.1},
    {152, kText, "Min"},
    {160, kLongReal, -kHalfDegree},
    {168, kText, "Max"},
    {176, kLongReal, kHalfDegree},
    {{184, 3}, kInteger, 1},
    {196, kInteger, 4},
    {200, kLongReal, 1},
    // The formats of numbers: precision, number in the list, scale.
    {{208, 1, 6, 24}, kLongReal, 0.1},
    {{216, 1, 6, 24}, kInteger, 1},
    {240, kInteger, 6},
    {288, kInteger, 3},
    {312, kInteger, 9},
    {{220, 2, 6, 24}, kShort, 1},
    {{224, 1, 6, 24}, kLongReal, 1},
    {352, kShort, 50},
    {354, kShort, 1},
    {356, kDigits, "3311111111111111111333313933"},
    {{384, 4}, kByte, 36},
    {{388, 8}, kByte, 2},
    {{396, 2}, kShort, 1},
    {{400, 2}, kLongReal, 0.1},
    {{1204, 8}, kByte, 1},
    {{1212, 4}, kByte, 8},
    {1232, kByte, 1},
    {{1234, 43}, kByte, 1},
    {{1276, 21}, kInteger, 1},
    // Tolerances for seven kinds of dimensions; the third are angles.
    {{1360, 1, 7, 16}, kText, "g6"},
    {{1368, 1, 7, 16}, kText, "H7"},
    {1392, kText, "Min"},
    {1400, kText, "Max"},
    {{1472, 1, 7, 16}, kLongReal, -0.1},
    {{1480, 1, 7, 16}, kLongReal, 0.1},
    {1504, kLongReal, -kHalfDegree},
    {1512, kLongReal, kHalfDegree},
    {{1584, 1, 2, 24}, kInteger, 6},
    {{1588, 1, 2, 24}, kInteger, 5},
    {{1592, 1, 2, 24}, kInteger, 6},
    {{1596, 2, 2, 24}, kInteger, 5},
    {{1604, 1, 2, 24}, kInteger, 4},
    {1632, kText, "ALL"},
    {{1640, 3}, kText, ""},
    {1664, kLongReal, 0.1},
    {1672, kReal, 1.4},
    {1676, kReal, 3.5},
    {1680, kText, "   1   *"},
    {{1688, 3}, kByte, ' '},
    {1691, kByte, '*'},
    {1692, kInteger, 1},
    {1696, kShort, 3},
    {1698, kShort, -1},
    {1700, kDigits, "211611211112"},
    {{1712, 26}, kByte, ' '},
    {1738, kDigits, "11"},
    {{1740, 2}, kShort, 8},
    // The texts around the main and the dual value.
    {{1760, 1, 2, 192}, kText, "Before"},
    {{1792, 1, 2, 192}, kText, "After"},
    {{1824, 1, 2, 192}, kText, "Insert"},
    {{1856, 1, 2, 192}, kText, "Upper"},
    {{1888, 1, 2, 192}, kText, "Lower"},
    {{1920, 1, 2, 192}, kText, "TEXT"},
    {{1768, 1, 12, 32}, kText, ""},
    {{1776, 1, 12, 32}, kLongReal, 1},
    {{1784, 2, 12, 32}, kInteger, 1},
    {2144, kText, "   1   *"},
    {{2152, 6}, kText, ""},
    {{2200, 1, 3, 32}, kLongReal, 0.1},
    {{2208, 1, 3, 32}, kLongReal, 1},
    {{2216, 2, 3, 32}, kInteger, 1},
    {{2224, 2, 3, 32}, kByte, 1},
    {2296, kLongReal, 1},
    {2304, kDigits, "111111110011130033133135111331313313311111"},
    {2348, kReal, 1},
    {2352, kReal, 0.25},
    {2356, kDigits, "111"},
    {2368, kLongReal, 0.2},
};

// Up to V5R13 numbers follow, which lead from one setting to another.
inline constexpr std::size_t kDimensionLinksLength = 832;
inline constexpr std::uint16_t kDimensionLinks[] = {
       3, 3709, 3106, 3406, 2704, 3412,   12, 3009, 3414,    5, 1304, 2004, 4104, 1307, 3404,
       0, 3709, 3106, 3406, 2704, 2212,   12, 3009, 2214,    5, 1304, 2004, 4104, 1307, 1414,
       0, 3709, 3106, 3406, 2704, 3412,   12, 3009, 3414,    5, 1304, 2004, 4104, 1307, 3404,
       0, 3709, 3106, 3406, 2704, 2612,   12, 3009, 2614,    5, 1304, 2004, 4104, 1307, 1812,
    3312, 3709, 3106, 3406, 2704, 2212,   12, 3009, 2214,    5, 1304, 2004, 4104, 1307, 1812,
       0, 3709, 3106, 3406, 2704, 2712,   12, 3009, 2714,    5, 1304, 2004, 4104, 1307, 3404,
       0, 2409, 1705, 2005, 2112,   12, 1709, 2114,    5,  605, 2705,    7, 4104, 1307, 3404,
       0, 1414, 2614, 2214, 3012, 3014, 2612, 2212, 1412, 1814, 1812, 1414, 1412, 1814, 1812,
    3014, 1414, 2614, 2214, 3012, 3014, 2612, 2212, 1412, 1814, 1812, 1414, 1814, 1412, 2214,
    2212, 1414, 1814, 1412, 2214, 2212, 1414, 1814, 1412, 2214, 2212, 1414, 1814, 1412, 2214,
    2212, 1414, 1814, 1412, 2214, 2212, 1414, 1412, 1814, 3012, 3014, 1414, 1814, 1412,    0,
       0, 1414, 1814, 1412,    0,    0, 1414, 1814, 1412,    0,    0, 1414, 1714, 2014, 1412,
    3014, 1414, 1412, 2214, 3012, 3014,  708,  908, 1108, 1308, 1508,    8,   14,  714,   11,
     811, 3414, 3814, 3011, 2114, 1711, 2311, 1808, 3811,    0,    0, 2608, 2908, 3208, 3508,
    3808, 4108,    0,    0,    0,    0,    0,    0,    0,    0,    0,    0, 3309,    0, 3309,
       0, 3309,    0, 3309,    0, 3309,    0, 3309,    0, 2009,
};
// clang-format on

}  // namespace norvlumo::drafting_settings
