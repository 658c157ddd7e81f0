// The types of spec objects. Feature catalogs define them, and a document names a type by a raw link into its
// catalog. Before V5R23 the link holds the type's index, later two numbers that tell it apart. From V5R19 on,
// objects also store the name of their type. Literal types of magnitudes are in magnitudes.h.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "norvlumo/format/catalogs.h"

namespace norvlumo {

struct CatalogType {
  Catalog catalog;
  std::uint16_t index;
  const char* name;         // the late-type name, by which the reader knows it
  std::uint32_t first = 0;  // the two numbers; 0 where they are not known, or follow from a run of indexes
  std::uint32_t second = 0;
  const char* storedName = nullptr;  // where documents are known to store another

  constexpr std::string_view StoredName() const { return storedName != nullptr ? storedName : name; }
};

// In ascending order of catalog and index.
std::span<const CatalogType> CatalogTypes();
std::span<const CatalogType> CatalogTypes(int catalog);

// By which V5R23 and later know a type. The two numbers are its second and last word.
using TypeIdentifier = std::array<std::uint32_t, 4>;
// None where no document tells it. The types of magnitudes have theirs in magnitudes.h.
std::optional<TypeIdentifier> FindTypeIdentifier(Catalog catalog, std::uint32_t index);

// The index of a type.
std::optional<int> FindTypeByNumbers(int catalog, std::uint32_t first, std::uint32_t second);
std::optional<int> FindTypeByStoredName(int catalog, std::string_view name);

}  // namespace norvlumo
