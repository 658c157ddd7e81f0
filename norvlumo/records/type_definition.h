// How a document defines a type: by a link to its place in a feature catalog, as hex text.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "norvlumo/format/catalogs.h"
#include "norvlumo/format/release.h"
#include "norvlumo/format/type_table.h"

namespace norvlumo {

// An object of a catalog: a type, or what a value is made from.
struct CatalogObject {
  std::string_view name = {};  // by which a stream knows its types
  Catalog catalog = {};
  std::uint32_t index = 0;

  constexpr CatalogObject() = default;
  constexpr CatalogObject(std::string_view itsName, Catalog itsCatalog, std::uint32_t itsIndex)
      : name(itsName), catalog(itsCatalog), index(itsIndex) {}
  // A type, by the name that documents store.
  consteval CatalogObject(Catalog itsCatalog, std::string_view itsName)
      : name(itsName),
        catalog(itsCatalog),
        index(static_cast<std::uint32_t>(TypeNamed(itsCatalog, itsName))) {}
};

// By its index in the catalog. A later stream that keeps this form keeps the dates of V5R22.
std::string TypeDefinition(Catalog catalog, std::uint32_t index, Release release);

// V5R23 and later define a type not by its index, but by its identifier. None for a type whose identifier no
// document tells.
std::optional<std::string> DefinitionByIdentifier(std::string_view definition, Release release);

}  // namespace norvlumo
