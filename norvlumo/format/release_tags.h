// The texts by which the geometry container tells the release that wrote it. The writer takes them by release
// index, the reader finds the tag inside.
#pragma once

#include <string_view>

#include "norvlumo/format/by_release.h"

namespace norvlumo {

// Every release that ever wrote the format, in order. A stream's release number is the position of its tag,
// counted from 1; that of the writer's release index 0 is 12.
inline constexpr std::string_view kReleaseTags[] = {
    "V2R0",     "V2R1",       "V2R2",     "V2R3",       "V2R4",     "CXR4",     "CXR5",
    "CXR6",     "CXR7",       "V5R8",     "V5R9",       "V5R10",    "V5R11",    "V5R12",
    "V5R13",    "V5R14",      "V5R15",    "V5R16",      "V5R17",    "V5R18",    "V5R19",
    "2009Fall", "2011Spring", "2011Fall", "2012Spring", "2013Fall", "2014Fall", "2015Fall",
    "2016Fall", "2017Fall",   "2018Fall", "2019Fall",   "2020Fall", "2021Fall"};
inline constexpr int kFirstReleaseNumber = 12;

// What stands in the stream: the tag with a build code and date, later with the build's name. Only the tag is
// read. Where code and date are not known they are zeros; the last two names are taken to be that before
// them.
inline constexpr ByRelease<std::string_view> kVersionTexts{{0, "V5R10-0000"},
                                                           {1, "V5R11-TCX:XP"},
                                                           {2, "  V5R12-000:000000"},
                                                           {3, "  V5R13-000:000000"},
                                                           {4, "  V5R14-HCN:012004"},
                                                           {5, "  V5R15-HCN:102004"},
                                                           {6, "  V5R16-???:??200?"},
                                                           {7, "  V5R17-000:000000"},
                                                           {8, "  V5R18-FDN:102006"},
                                                           {9, "  V5R19-JMA:112007"},
                                                           {10, "www.3ds.com/2009Fall"},
                                                           {11, "2011Spring@3ds.com"},
                                                           {12, "2011Fall@3ds.com"},
                                                           {13, "2012Spring@xgm"},
                                                           {14, "2013Fall@ifwe"},
                                                           {15, "2014Fall@3DExperience"},
                                                           {16, "2015Fall@Prototype"},
                                                           {17, "2016Fall@3DExperience"},
                                                           {18, "2017Fall@3DExperience"},
                                                           {19, "2018Fall@3DExperience"},
                                                           {20, "2019Fall@3DExperience"},
                                                           {21, "2020Fall@3DExperience"},
                                                           {22, "2021Fall@3DExperience"}};

}  // namespace norvlumo
