// The text of a name as the codes of a compressed identifier, and back. The form is told in persistent_id.h.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace norvlumo {

// Of a group, which is a name without its "2", in the compressed spelling.
std::vector<std::int32_t> EncodeNameCodes(std::string_view group);
// Empty for a list that is cut.
std::string DecodeNameCodes(std::span<const std::int32_t> list);

}  // namespace norvlumo
