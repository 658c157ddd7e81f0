// Where a CGR keeps its annotations. V5R14 to V5R16 have a container for the records of annotations, one
// for those of views, and an XML text with names and types. V5R17 to V5R19 have one packed XML text, with
// each record as Base64 inside.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "norvlumo/reader/cgr/annotations/annotation_set.h"
#include "norvlumo/reader/cgr/cgr_blocks.h"

namespace norvlumo {

// Nothing for a document without annotations. Throws a CKvException where they are damaged.
std::optional<CKvCGRAnnotationSet> BuildAnnotationSet(const CgrBlocks& blocks, Release release,
                                                      ByteOrder order);

// Base64 without filling: the short group stands first. A zero follows the bytes. Nothing for a wrong length.
std::optional<std::vector<std::uint8_t>> DecodeBuffer(std::string_view text);

}  // namespace norvlumo
