// Arrays that the reader hands out. They come from the host memory that the writer uses too, so the host may
// release any of them through either.
#pragma once

#include <cstdint>

// Zeroed elements, null for a negative count.
std::uint8_t* AllocByteArray(std::int64_t count);
std::int32_t* AllocIntArray(std::int64_t count);
void** AllocPointerArray(std::int64_t count);
double* NewDoubleArray(std::int64_t count);
