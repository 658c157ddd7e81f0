// The first 64 bytes of a part, product or material document:
//
//   "V5_CFV2" 00   u32 offset and u32 length of the container directory, most significant byte first
//   8 bytes FF     36 zeros   5F 0D 0A 00
#pragma once

namespace norvlumo {

class OutputFile;

// The directory enters its place and length when it is appended.
void AppendFileHeader(OutputFile& output);

}  // namespace norvlumo
