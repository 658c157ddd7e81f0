// Datums, datum targets and the roughness symbols of early releases once more, in the form of older drawings.
// Sizes count words of eight bytes; least significant byte first:
//
//   element   u32 size  u16 1  u16 count of sections  u32 number  sections
//   section   u16 place  u16 tag  u32 size  content, filled up with zeros
//
// Each gives hex text. Its size includes the word that "Data" puts in its place.
#pragma once

#include <string>

#include "norvlumo/api/values.h"
#include "norvlumo/format/release.h"

namespace norvlumo {

// Fonts are told by their numbers in the mapping table.
std::string DatumElement(const KvWDrwDatumElement& datum, int number, int font, Release release);
std::string TargetElement(const KvWDrwDatumTarget& target, int number, int font, Release release);
std::string RoughnessElement(const KvWDrwRoughness& roughness, int number, int font);

}  // namespace norvlumo
