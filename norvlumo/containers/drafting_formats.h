// How the drafting standard writes numbers and tolerances, and the frames that it puts around values.
#pragma once

#include <cstdint>

#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {

struct DraftingFormatCounts {
  std::uint32_t numbers, frames, tolerances;
};
extern const DraftingFormatCounts kDraftingFormatCounts;

// The lists, in the order of these counts.
void AppendDraftingFormats(ByteBuffer& buffer);

}  // namespace norvlumo
