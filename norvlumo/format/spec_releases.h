// How a spec stream of each release begins: the form, its version, and the build that is named as its writer.
// Readers take the release from the two digits behind "V5R".
#pragma once

#include <cstdint>
#include <string_view>

#include "norvlumo/format/by_release.h"

namespace norvlumo {

struct SpecRelease {
  std::string_view form;
  std::uint8_t version = 0;
  std::string_view build;
};

inline constexpr ByRelease<SpecRelease> kSpecReleases{
    {0, {"SPEC", 0x92, ""}},
    {1, {"SPEC", 0x93, ""}},
    {2, {"SPEC", 0x94, ""}},
    {3, {"SPEC", 0x95, ""}},
    {4, {"SPEC", 0x96, ""}},
    {5, {"OSMB", 0x99, "V5R15SP0HF0 built on 03-25-2005.22.00"}},
    {6, {"OSMB", 0x9A, "V5R16SP0HF0 built on 09-23-2005.19.30"}},
    {7, {"OSMX", 0x9D, "V5R17SP0HF0 built on 07-06-2006.20.00"}},
    {8, {"OSMX", 0x9F, "V5R18SP0HF0 built on 06-20-2007.21.12"}},
    {9, {"OSMX", 0xA0, "V5R19SP0HF0 built on 06-11-2008.20.00"}},
    {10, {"OSMX", 0xA1, "V5R20SP0HF0 built on 10-29-2009.20.00"}},
    {11, {"OSMX", 0xA4, "V5R21SP0HF0 built on 04-14-2011.20.00"}},
    {12, {"OSMX", 0xA5, "V5R22SP0HF0 built on 10-19-2011.20.00"}},
    {13, {"OSMX", 0xA5, "V5R23SP0HF0 built on 10-18-2012.20.00"}},
    {14, {"OSMX", 0xA5, "V5R24SP0HF0 built on 01-15-2014.20.00"}},
    {15, {"OSMX", 0xA6, "V5R25SP0HF0 built on 01-14-2015.21.30"}},
    {16, {"OSMX", 0xA7, "V5R26SP0HF0"}},
    {17, {"OSMX", 0xA7, "V5R27SP0HF0"}},
    {18, {"OSMX", 0xA7, "V5R28SP0HF0"}},
    {19, {"OSMX", 0xA7, "V5R29SP0HF0"}},
    {20, {"OSMX", 0xA7, "V5R30SP0HF0"}},
    {21, {"OSMX", 0xA7, "V5R31SP0HF0"}},
    {22, {"OSMX", 0xA7, "V5R32SP0HF0"}},
};

// What the streams can do, from the first release on that names its build.
inline constexpr ByRelease<std::string_view> kSpecAbilities{
    {0, ""},
    {5, "NOTHING-CNEXTINFOS"},
    {7, "NOTHING-CNEXTINFOS-UpdateVersion-StreamBlock-SafeEarlyBlock-StrongEarly"},
};

}  // namespace norvlumo
