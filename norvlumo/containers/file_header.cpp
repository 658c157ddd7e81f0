/*
 * Composes the header in a buffer of its own and appends it whole, with the directory's offset and
 * length as zeros at bytes 8 and 12.
 */
#include "norvlumo/containers/file_header.h"

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/session/output_file.h"

void norvlumo::AppendFileHeader(OutputFile& output, Release release) {
  ByteBuffer header;
  header.Text("V5_CFV2").U8(0).U32(0).U32(0).Hex("FFFFFFFFFFFFFFFF");
  header.Zeros(35).U8(release < kFirstWithUsers ? 0 : 2).Hex("5F0D0A00");
  output.Append(header.Bytes());
}
