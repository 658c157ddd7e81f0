// What a spec block asks of the document that it belongs to. Blocks that the product writer parses on their
// own have none.
#pragma once

#include <cstdint>
#include <span>

#include "norvlumo/api/export.h"

class CKvSpecBlock;

class NORVLUMO_API SpecDocument {
public:
  virtual ~SpecDocument() = default;

  // The block of "CATPrtCont", which knows the part's main body and which body uses which. Null until it is
  // read, and for drawings.
  virtual CKvSpecBlock* GetPartBlock() const = 0;
  // The kind byte and the 16-byte container identifier kept for a link number; empty when there is none.
  virtual std::span<const std::uint8_t> GetLinkIdentifier(std::int32_t link) const = 0;
  // Called for each axis system of a container, in stream order.
  virtual void NoteAxisSystem(std::uint32_t objectId) = 0;
};
