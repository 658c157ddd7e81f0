// Counts the style runs of an RTF text before it is parsed.
#pragma once

#include <cstddef>
#include <map>
#include <string_view>

namespace norvlumo {

struct RtfRunPlan {
  std::size_t count = 0;
  std::map<int, std::size_t> paragraphRuns;  // the last run of each paragraph
};

RtfRunPlan PlanRtfRuns(std::string_view rtf);

}  // namespace norvlumo
