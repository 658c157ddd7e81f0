// The write operations of a document for its four kinds of destination: the output file, the temporary
// geometry stream, a temporary stream passed by the caller, and a buffer. Each operation composes its bytes
// once and hands them on; each gives the number of bytes.
//
// Numbers follow the document's byte order: most significant byte first in the container layer, least
// significant first in spec, geometry and attribute streams. Hex texts and raw bytes are never reversed.
// Writers of whole streams compose them in a ByteBuffer of their own order and need none of this.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/session/output_file.h"
#include "norvlumo/session/temporary_stream.h"

class DocumentStreams {
public:
  norvlumo::OutputFile output;
  norvlumo::TemporaryStream geometryStream;
  bool bigEndian = true;
  bool rawBytes = false;
  std::uint32_t lastGeometryId = 114;  // of the last record header written, from which the next is told apart

  // Output file. At most nine bytes are reversed; longer runs are written raw.
  int WriteBytes(const void* bytes, int count);
  int WriteByte(std::uint8_t value);
  int WriteInt16(std::int16_t value);
  int WriteInt32(std::int32_t value);
  int WriteFloat(float value);
  int WriteDouble(double value);
  int WriteHexText(std::string_view hexText);
  int WriteCompactInt(std::int32_t value);
  int WriteCompactSize(std::int32_t value);
  int WriteCompactSizeOfKind(std::int32_t value, int releaseIndex);
  int WriteTextUtf16(std::string_view text);
  int WriteTimeRecord(std::uint32_t seconds);
  // Writes the length of a record that ends here into the field at an offset inside it.
  void PatchRecordLength(int offset, std::int32_t length);

  int WriteBytesToGeometryStream(const void* bytes, int count);
  int WriteByteToGeometryStream(std::uint8_t value);
  int WriteInt16ToGeometryStream(std::int16_t value);
  int WriteInt32ToGeometryStream(std::int32_t value);
  int WriteFloatToGeometryStream(float value);
  int WriteDoubleToGeometryStream(double value);
  int WriteHexTextToGeometryStream(std::string_view hexText);

  int WriteBytesToStream(norvlumo::TemporaryStream& stream, const void* bytes, int count);
  int WriteByteToStream(norvlumo::TemporaryStream& stream, std::uint8_t value);
  int WriteInt16ToStream(norvlumo::TemporaryStream& stream, std::int16_t value);
  int WriteInt32ToStream(norvlumo::TemporaryStream& stream, std::int32_t value);
  int WriteFloatToStream(norvlumo::TemporaryStream& stream, float value);
  int WriteDoubleToStream(norvlumo::TemporaryStream& stream, double value);
  int WriteHexTextToStream(norvlumo::TemporaryStream& stream, std::string_view hexText);
  int WriteCompactIntToStream(norvlumo::TemporaryStream& stream, std::int32_t value);
  int WriteCompactSizeToStream(norvlumo::TemporaryStream& stream, std::int32_t value);

  int WriteBytesToBuffer(norvlumo::ByteBuffer& buffer, const void* bytes, int count);
  int WriteByteToBuffer(norvlumo::ByteBuffer& buffer, std::uint8_t value);
  int WriteInt16ToBuffer(norvlumo::ByteBuffer& buffer, std::int16_t value);
  int WriteInt32ToBuffer(norvlumo::ByteBuffer& buffer, std::int32_t value);
  int WriteFloatToBuffer(norvlumo::ByteBuffer& buffer, float value);
  int WriteDoubleToBuffer(norvlumo::ByteBuffer& buffer, double value);
  int WriteHexTextToBuffer(norvlumo::ByteBuffer& buffer, std::string_view hexText);
  int WriteCompactIntToBuffer(norvlumo::ByteBuffer& buffer, std::int32_t value);
  int WriteCompactSizeToBuffer(norvlumo::ByteBuffer& buffer, std::int32_t value);
  void PatchRecordLengthInBuffer(norvlumo::ByteBuffer& buffer, int offset, std::int32_t length);
};
