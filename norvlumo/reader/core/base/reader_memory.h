// Arrays that the reader hands out. They come from the host memory that the writer uses too, so the host may
// release any of them through either.
#pragma once

#include <cstdint>

#include "norvlumo/api/export.h"

// Zeroed elements, null for a negative count.
NORVLUMO_API std::uint8_t* AllocByteArray(std::int64_t count);
NORVLUMO_API std::int32_t* AllocIntArray(std::int64_t count);
NORVLUMO_API void** AllocPointerArray(std::int64_t count);
NORVLUMO_API double* NewDoubleArray(std::int64_t count);
