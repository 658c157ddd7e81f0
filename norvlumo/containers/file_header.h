// The first 64 bytes of a part, product or material document:
//
//   "V5_CFV2" 00   u32 offset and u32 length of the container directory, most significant byte first
//   8 bytes FF     35 zeros   from V5R15 on 02   5F 0D 0A 00
#pragma once

#include "norvlumo/format/release.h"

namespace norvlumo {

class OutputFile;

// From this release on the outermost container names a user in "Data", and the header tells so.
inline constexpr Release kFirstWithUsers = kR15;

// The directory enters its place and length when it is appended.
void AppendFileHeader(OutputFile& output, Release release);

}  // namespace norvlumo
