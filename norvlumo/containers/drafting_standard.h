// The drafting standard of documents with 3D annotations: two entries of "Data". An entry is u16 1, its u16
// number of items and its u32 place; an item is its u16 place, its u16 type, its u32 length in words of 8
// bytes, and its data.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "norvlumo/format/release.h"
#include "norvlumo/session/drafting_content.h"

namespace norvlumo {

// All standards, the fonts and the formats.
std::vector<std::uint8_t> DraftingStandardEntry(Release release, std::span<const DraftingFont> fonts);
// The document's own standard, and what new dimensions begin with.
std::vector<std::uint8_t> DimensionDefaultsEntry(Release release);

}  // namespace norvlumo
