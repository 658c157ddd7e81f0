// How the geometry container tells the release that wrote it. The writer takes the texts by release, the
// reader finds the tag inside.
#pragma once

#include <cstdint>
#include <iterator>
#include <string_view>

#include "norvlumo/format/by_release.h"

namespace norvlumo {

// Every release that ever wrote the format, in order and without a gap.
inline constexpr std::string_view kReleaseTags[] = {
    "V2R0",     "V2R1",       "V2R2",     "V2R3",       "V2R4",     "CXR4",     "CXR5",
    "CXR6",     "CXR7",       "V5R8",     "V5R9",       "V5R10",    "V5R11",    "V5R12",
    "V5R13",    "V5R14",      "V5R15",    "V5R16",      "V5R17",    "V5R18",    "V5R19",
    "2009Fall", "2011Spring", "2011Fall", "2012Spring", "2013Fall", "2014Fall", "2015Fall",
    "2016Fall", "2017Fall",   "2018Fall", "2019Fall",   "2020Fall", "2021Fall"};
// The reader counts them back from kLastWritten; the first is number -1.
static_assert(std::ssize(kReleaseTags) == Number(kLastWritten) + 2, "a release has no tag");

// What stands in the stream: the tag with a build code and date, later with the build's name. Only the tag is
// read. Where code and date are not known they are zeros; the last name is taken to be that before it.
inline constexpr ForEachRelease<std::string_view> kVersionTexts{{kR10, "V5R10-TYCX"},
                                                                {kR11, "V5R11-TCX:XP"},
                                                                {kR12, "  V5R12-000:000000"},
                                                                {kR13, "  V5R13-000:000000"},
                                                                {kR14, "  V5R14-HCN:012004"},
                                                                {kR15, "  V5R15-HCN:102004"},
                                                                {kR16, "  V5R16-???:??200?"},
                                                                {kR17, "  V5R17-JMA:052006"},
                                                                {kR18, "  V5R18-FDN:102006"},
                                                                {kR19, "  V5R19-JMA:112007"},
                                                                {kR20, "www.3ds.com/2009Fall"},
                                                                {kR21, "2011Spring@3ds.com"},
                                                                {kR22, "2011Fall@3ds.com"},
                                                                {kR23, "2012Spring@xgm"},
                                                                {kR24, "2013Fall@ifwe"},
                                                                {kR25, "2014Fall@3DExperience"},
                                                                {kR26, "2015Fall@Prototype"},
                                                                {kR27, "2016Fall@3DExperience"},
                                                                {kR28, "2017Fall@3DExperience"},
                                                                {kR29, "2018Fall@3DExperience"},
                                                                {kR30, "2019Fall@3DExperience"},
                                                                {kR31, "2020Fall@3DExperience"},
                                                                {kR32, "2021Fall@3DExperience"}};

// The level of the modeller with which most documents of a release were saved. Geometry streams tell it, the
// bodies in them, names of cells, and the algorithms of features.
inline constexpr ForEachRelease<std::uint16_t> kModellerLevel{
    {kR10, 0x100},  {kR11, 0x209},  {kR12, 0x209},  {kR13, 0x2A8},  {kR14, 0x397},  {kR15, 0x60C},
    {kR16, 0x64B},  {kR17, 0x7C4},  {kR18, 0xA8F},  {kR19, 0xBEF},  {kR20, 0xDEB},  {kR21, 0xFEA},
    {kR22, 0x1089}, {kR23, 0x1270}, {kR24, 0x149F}, {kR25, 0x16AA}, {kR26, 0x1AFD}, {kR27, 0x1C3A},
    {kR28, 0x1D97}, {kR29, 0x2240}, {kR30, 0x224E}, {kR31, 0x2403}, {kR32, 0x2403}};

}  // namespace norvlumo
