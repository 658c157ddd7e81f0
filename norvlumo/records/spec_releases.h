// How a spec stream of each release begins: the form, its version, and the build that is named as its writer.
// Readers take the release from the two digits after "V5R".
#pragma once

#include <string_view>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/spec_versions.h"

namespace norvlumo {

struct SpecRelease {
  std::string_view form;
  SpecVersion version{};
  std::string_view build;
};

inline constexpr ForEachRelease<SpecRelease> kSpecReleases{
    {kR10, {"SPEC", kSpecR10, ""}},
    {kR11, {"SPEC", kSpecR11, ""}},
    {kR12, {"SPEC", kSpecR12, ""}},
    {kR13, {"SPEC", kSpecR13, ""}},
    {kR14, {"SPEC", kSpecR14, ""}},
    {kR15, {"OSMB", kSpecR15, "V5R15SP0HF0 built on 03-25-2005.22.00"}},
    {kR16, {"OSMB", kSpecR16, "V5R16SP0HF0 built on 09-23-2005.19.30"}},
    {kR17, {"OSMX", kSpecR17, "V5R17SP0HF0 built on 07-06-2006.20.00"}},
    {kR18, {"OSMX", kSpecR18, "V5R18SP0HF0 built on 06-20-2007.21.12"}},
    {kR19, {"OSMX", kSpecR19, "V5R19SP0HF0 built on 06-11-2008.20.00"}},
    {kR20, {"OSMX", kSpecR20, "V5R20SP0HF0 built on 10-29-2009.20.00"}},
    {kR21, {"OSMX", kSpecR21, "V5R21SP0HF0 built on 04-14-2011.20.00"}},
    {kR22, {"OSMX", kSpecR22, "V5R22SP0HF0 built on 10-19-2011.20.00"}},
    {kR23, {"OSMX", kSpecR22, "V5R23SP0HF0 built on 10-18-2012.20.00"}},
    {kR24, {"OSMX", kSpecR22, "V5R24SP0HF0 built on 01-15-2014.20.00"}},
    {kR25, {"OSMX", kSpecR25, "V5R25SP0HF0 built on 01-14-2015.21.30"}},
    {kR26, {"OSMX", kSpecR26, "V5R26SP0HF0"}},
    {kR27, {"OSMX", kSpecR26, "V5R27SP0HF0"}},
    {kR28, {"OSMX", kSpecR26, "V5R28SP0HF0"}},
    {kR29, {"OSMX", kSpecR26, "V5R29SP0HF0"}},
    {kR30, {"OSMX", kSpecR26, "V5R30SP0HF0"}},
    {kR31, {"OSMX", kSpecR26, "V5R31SP0HF0"}},
    {kR32, {"OSMX", kSpecR26, "V5R32SP0HF0"}},
};

// What the streams can do, from the first release on that names its build.
inline constexpr ByRelease<std::string_view> kSpecAbilities{
    {kR10, ""},
    {kR15, "NOTHING-CNEXTINFOS"},
    {kR17, "NOTHING-CNEXTINFOS-UpdateVersion-StreamBlock-SafeEarlyBlock-StrongEarly"},
};

}  // namespace norvlumo
