// The links of a document as the stream "CATDocumentProperty" holds them: a header, the document itself, the
// documents that it links to, and the ids by which features name them. All of it is tagged:
//
//   E0 03 u32 22  u32 length of the locator  the locator, each octet after 3B 01
//   9F  22 u32  22 u32  23 u32  21 u16  21 u16  9F
//   ... E0 02 u32 22 u32 before each further document
//   22 or 24, then an id as u32, for each document but the first  9F
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "norvlumo/format/byte_order.h"

// One link.
struct DocumPropStruct {
  // A kind byte and the 16-byte identifier of a container of the linked document.
  using Identifier = std::array<std::uint8_t, 17>;

  std::optional<Identifier> identifier;
  std::string application;  // "CATIA" for documents that have an identifier
  std::optional<std::string> extension;
  std::optional<std::string> name;

  std::optional<std::string> resolvedPath;
  bool found = false;
  bool match = false;
  bool resolved = false;  // the path is final; a document that cannot be loaded has none
};

struct DocumentLinks {
  std::optional<DocumPropStruct> own;
  std::vector<DocumPropStruct> links;
  std::vector<std::int32_t> ids;  // in the order of the links
  // Where each record begins, that of the document itself first, and where the last whole one ends.
  std::vector<std::size_t> recordBounds;
  bool complete = false;  // false for a stream that is cut or malformed, which gives what it holds
};

DocumentLinks ReadDocumentLinks(std::span<const std::uint8_t> stream);

// Big-endian streams begin with 'T' or 'U'.
norvlumo::ByteOrder DocumentPropertyOrder(std::span<const std::uint8_t> stream);
enum class ShapeCheck { kOther, kShape, kMalformed };
// Whether the document itself is a "CATShape".
ShapeCheck CheckShape(std::span<const std::uint8_t> stream);
