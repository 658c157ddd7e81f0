// Which bodies a part shows: the stream of "CATSeeBodyCont" lists their tags.
#pragma once

#include <cstdint>
#include <span>

#include "norvlumo/reader/brep/entity_context.h"

// Lists of tags, each after its count, little-endian. Of the five that real streams hold, the record keeps
// the first four, sorted. Throws a CKvException when the lists do not fill the bytes; no bytes leave the
// record as it is.
void LoadSeeBodyLists(std::span<const std::uint8_t> bytes, V5ContainerStruct& record);
// The fourth list counts at V5R10 only, and there the document has the last word.
bool IsTagInShownLists(std::int32_t tag, EntityContext& document);
// Parts without a tessellation of their own list shown bodies in the head of their geometry, too.
bool IsTagInNumberList(std::int32_t tag, const V5ContainerStruct& record);
// The body of an axis system is never shown.
bool GetEntityVisibility(std::int32_t entity, EntityContext& document);
