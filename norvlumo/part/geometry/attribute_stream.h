// The data of a container "CATMFBRP" around its scopes and nodes (see graphic_attributes.h). Least
// significant byte first:
//
//   u8 version  00  01 for the byte order  u32 0
//   u32 count and scopes  u32 count and nodes
//   graph of attributes: u32 length and head, u32 count and attributes, u16 count and further items
//
// The graph has no head. From V5R20 on it holds fixed attributes, and its items are their keys.
#pragma once

#include <cstdint>
#include <vector>

#include "norvlumo/format/release.h"

namespace norvlumo {

// Up to the first scope.
std::vector<std::uint8_t> AttributeStreamHead(Release release, std::uint32_t scopeCount);
// Behind the last node. The attributes take their keys from the first id on that no scope or node has.
std::vector<std::uint8_t> AttributeStreamEnd(Release release, std::uint32_t freeId);

// The whole stream of a container without scopes and nodes, as that among 3D annotations.
std::vector<std::uint8_t> EmptyAttributeStream(Release release);

}  // namespace norvlumo
