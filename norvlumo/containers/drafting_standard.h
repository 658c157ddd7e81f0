// The drafting standard "ISO" of documents with 3D annotations: two entries of "Data". An entry is u16 1, its
// u16 number of items and its u32 place; an item is its u16 place, its u16 type, its u32 length in words of
// 8 bytes, and its data. The settings in the items are not known and stay zeros, but for the fonts.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace norvlumo {

// The descriptors of the document's own fonts are hex text, 80 bytes each.
std::vector<std::uint8_t> DraftingStandardEntry(std::span<const std::string> fontDescriptors);
std::vector<std::uint8_t> DraftingSymbolsEntry(std::size_t fontCount);

}  // namespace norvlumo
