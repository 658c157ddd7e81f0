// What the reader's queries answer when there is nothing to answer. Callers chain queries and test the end.
#pragma once

#include <cstdint>

namespace norvlumo {

inline constexpr std::int32_t kNotFound = -2147483647;  // 0x80000001
inline constexpr double kMissingReal = -1e38;

}  // namespace norvlumo
