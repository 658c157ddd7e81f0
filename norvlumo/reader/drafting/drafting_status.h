// Statuses that only annotations and drawings give.
#pragma once

#include "norvlumo/reader/core/base/reader_errors.h"

inline constexpr CKv_ERROR CKV_OUT_OF_RANGE{3};
inline constexpr CKv_ERROR CKV_NOT_BUILT{7};  // also for want of memory
inline constexpr CKv_ERROR CKV_HAS_SYMBOLS{17};
inline constexpr CKv_ERROR CKV_CONSTRUCTION_GEOMETRY{25};
