// The differences that are known and not mended yet. A line goes with its fault.
#pragma once

#include <algorithm>
#include <string_view>
#include <vector>

namespace norvlumo::memory {

inline bool IsKnownFault(std::string_view question) {
  // By a part of their question.
  static const std::vector<std::string_view> kFaults = {
      "mesh: colour of its body",  // the colour of an ordered set does not reach a mesh in a set within it
  };
  return std::ranges::any_of(kFaults,
                             [&](std::string_view fault) { return question.find(fault) != question.npos; });
}

}  // namespace norvlumo::memory
