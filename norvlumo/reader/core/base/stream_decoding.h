// Numbers of V5 streams. The cursor's byte order decides how multi-byte values are stored; readers of a
// container record's geometry take it from the record. What the bytes do not hold leaves cursor and target.
#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "norvlumo/format/byte_cursor.h"

// Each fills the target or answers false.
bool ReadDoubles(norvlumo::ByteCursor& bytes, std::span<double> values);
bool ReadFloats(norvlumo::ByteCursor& bytes, std::span<float> values);
bool ReadInt32s(norvlumo::ByteCursor& bytes, std::span<std::int32_t> values);
bool ReadInt16s(norvlumo::ByteCursor& bytes, std::span<std::int16_t> values);

// One to five bytes; the first tells the length, its bit 1 a value stored as its complement.
std::optional<std::int32_t> ReadCompactInt(norvlumo::ByteCursor& bytes);
// One to three bytes; the first also holds the value's high bits.
std::optional<std::int16_t> ReadCompactInt16(norvlumo::ByteCursor& bytes);
// One to five bytes; the first tells which of the value's four bytes follow, or is the value itself.
std::optional<std::uint32_t> ReadMaskedCompactInt(norvlumo::ByteCursor& bytes);

// The integer part, held to the range of the target.
std::int32_t TruncateToInt(double value);

// Reverse each of count values in place.
void SwapBytes32(void* values, std::size_t count);
void SwapBytes16(void* values, std::size_t count);
