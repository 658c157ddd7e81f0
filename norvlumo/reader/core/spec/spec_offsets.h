// Where the parts of a spec stream stand, for writers that change it in place. A block records these on
// request. Positions count bytes from the beginning of the stream; a length is that of a section's header.
#pragma once

#include <cstddef>

// The indexes in CKvSpecBlock::SectionOffsets::places. Each length follows the position of its section.
struct SpecSectionSlot {
  enum Value : std::size_t {
    kTextsPointer,  // where the position of the texts is stored
    kTexts,
    kTextsLength,
    kTextCountSize,  // the bytes that the number of texts takes
    kTypes,
    kTypesLength,
    kTypeCount,
    kObjects,
    kObjectsLength,
    kRelations,
    kRelationsLength,
    kProperties,
    kPropertiesLength,
    kTextsEnd,
    kObjectCount,
    kTypesEnd,
  };
};

// The places in CKvSpecObject::Details::offsets.
struct SpecObjectSlot {
  enum Value : std::size_t {
    kRecord,
    kRelations,
    kProperties,
    kPropertiesEnd,
    kAttributeDefinitions,
    kLiteralValue,
    kLiteralValueSize,
    kComponentCount,  // of a product's root: the properties in its bill of material
    kAttributeValues,
    kStartupNumber,
  };
};
