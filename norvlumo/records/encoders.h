// The value encodings of spec streams as hex text, and their byte forms for streams under construction.
// The reader's decoders stand in norvlumo/reader/core/spec/spec_stream.h.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {

// Compact integer: 81 to D0 for 0 to 79, D150 to E4FF for 80 to 5119, else 80 and four bytes. Never
// allocates.
std::string EncodeInteger(std::int32_t value);
// Tagged real: E7, E8 and E9 for 1, 0 and -1, else E6 and eight bytes.
std::string EncodeReal(double value);
// E6 and eight bytes, whatever the value.
std::string EncodeFullReal(double value);
// Reference to entry index of a name table: one byte below 254, else 32 and index - 51.
std::string EncodeNameIndex(std::int32_t index);
// Tagged byte list: every byte of the hex text as 3B 01 and the byte.
std::string EncodeCharArray(std::string_view hexText);
// A text's bytes as hex, with "_" for the bytes FE and FF, which streams use as marks.
std::string TextToHex(std::string_view text);
// The code of a CGR curve item's two line attributes.
std::string EncodeLineAttributes(int first, int second);
// The bytes of a hex text; a single digit stands for a byte of its own.
std::vector<std::uint8_t> HexTextToBytes(std::string_view hexText);
// The value with its four bytes in reverse order.
std::uint32_t SwapInt32(std::uint32_t value);

// The byte forms. Each gives the number of bytes appended.
std::size_t AppendInteger(ByteBuffer& buffer, std::int32_t value);     // as EncodeInteger
std::size_t AppendCompactInt(ByteBuffer& buffer, std::int32_t value);  // as EncodeNameIndex
// The DataSize of a release below V5R18, with the number of a type that is too large for the byte after it.
std::size_t AppendCompactSize(ByteBuffer& buffer, std::int32_t value);
// A text after its length: one byte, length + 1, for up to 48 characters, else 00 and four bytes.
std::size_t AppendCountedText(ByteBuffer& buffer, std::string_view text);
// A time value in seconds; 0 is written as none.
std::size_t AppendTimeRecord(ByteBuffer& buffer, std::uint32_t seconds);
// Every byte of the text and its terminator as 16-bit characters, widened with the sign.
std::size_t AppendTextUtf16(ByteBuffer& buffer, std::string_view text);

}  // namespace norvlumo

// The text with 01 and sixteen floats appended.
std::string AppendHexMatrix4x4(std::string text, const float (&matrix)[16]);
