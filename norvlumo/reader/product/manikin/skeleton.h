// The 99 segments of the human body, by their fixed numbers. Other numbers have no children and no freedom.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "norvlumo/reader/product/product_values.h"

namespace norvlumo::skeleton {

inline constexpr std::int32_t kSegmentCount = 99;

std::vector<std::int32_t> ChildrenOf(std::int32_t segment);
// The numbers of its degrees of freedom, under which a posture holds their angles.
std::vector<std::int32_t> DofsOf(std::int32_t segment);
std::optional<KvRgb> GetDefaultColor(std::int32_t segment);

}  // namespace norvlumo::skeleton
