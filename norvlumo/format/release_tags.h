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
// read; unknown digits are zeros and unknown letters x.
inline constexpr ByRelease<std::string_view> kVersionTexts{{0, "V5R10-0000"},
                                                           {1, "V5R11-000:00"},
                                                           {2, "  V5R12-000:000000"},
                                                           {3, "  V5R13-000:000000"},
                                                           {4, "  V5R14-000:000000"},
                                                           {5, "  V5R15-000:000000"},
                                                           {6, "  V5R16-000:000000"},
                                                           {7, "  V5R17-000:000000"},
                                                           {8, "  V5R18-000:000000"},
                                                           {9, "  V5R19-000:000000"},
                                                           {10, "2009Fall@xxxxxxxxxxx"},
                                                           {11, "2011Spring@xxxxxxx"},
                                                           {12, "2011Fall@xxxxxxx"},
                                                           {13, "2012Spring@xxx"},
                                                           {14, "2013Fall@xxxx"},
                                                           {15, "2014Fall@xxxxxxxxxxxx"},
                                                           {16, "2015Fall@xxxxxxxxx"},
                                                           {17, "2016Fall@xxxxxxxxxxxx"},
                                                           {18, "2017Fall@xxxxxxxxxxxx"},
                                                           {19, "2018Fall@xxxxxxxxxxxx"},
                                                           {20, "2019Fall@xxxxxxxxxxxx"},
                                                           {21, "2020Fall@xxxxxxxxxxxx"},
                                                           {22, "2021Fall@xxxxxxxxxxxx"}};

}  // namespace norvlumo
