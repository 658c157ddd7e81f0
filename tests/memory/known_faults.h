// The differences that are known and not mended yet. A line goes with its fault.
#pragma once

#include <algorithm>
#include <string_view>
#include <vector>

namespace norvlumo::memory {

inline bool IsKnownFault(std::string_view question) {
  // By a part of their question.
  static const std::vector<std::string_view> kFaults = {
      " without a picture",        // colours and transparencies of faces are unset
      "solid: shown",              // a hidden solid of a hybrid body hides the others
      "tree: features in a body",  // the first of two solids is missing where one is hidden
      "publication of a ",         // with what leads to it
      "selection of a ",
      "note of a ",
      "parameters of a solid",
  };
  return std::ranges::any_of(kFaults,
                             [&](std::string_view fault) { return question.find(fault) != question.npos; });
}

}  // namespace norvlumo::memory
