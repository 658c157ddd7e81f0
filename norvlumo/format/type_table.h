// The types of spec objects. Feature catalogs define them, and a document names a type by a raw link into its
// catalog. Before V5R23 the link holds the type's index, later two numbers that tell it apart. From V5R19 on,
// objects also store the name of their type. What literals measure is in magnitudes.h.
//
// Code names a type by its catalog and that stored name, which TypeNamed turns into the index:
//
//   constexpr SpecType kHole{kPartDesign, "Hole"};
//   if (CKvSpecObject::GetTypeIndex(operation) == TypeNamed(kPartDesign, "Remove")) ...
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "norvlumo/format/catalogs.h"
#include "norvlumo/format/type_rows.h"

namespace norvlumo {

// In ascending order of catalog and index.
constexpr std::span<const CatalogType> CatalogTypes() { return catalogs::kCatalogTypes; }
constexpr std::span<const CatalogType> CatalogTypes(int catalog) {
  const auto catalogOf = [](const CatalogType& type) -> int { return type.catalog; };
  return {std::ranges::lower_bound(CatalogTypes(), catalog, {}, catalogOf),
          std::ranges::upper_bound(CatalogTypes(), catalog, {}, catalogOf)};
}

// By which V5R23 and later know a type. The two numbers are its second and last word.
using TypeIdentifier = std::array<std::uint32_t, 4>;
// None where no document tells it. The types of magnitudes have theirs in magnitudes.h.
std::optional<TypeIdentifier> FindTypeIdentifier(Catalog catalog, std::uint32_t index);

// The index of a type.
std::optional<int> FindTypeByNumbers(int catalog, std::uint32_t first, std::uint32_t second);
constexpr std::optional<int> FindTypeByStoredName(int catalog, std::string_view name) {
  for (const CatalogType& type : CatalogTypes(catalog)) {
    if (type.StoredName() == name) return type.index;
  }
  return std::nullopt;
}
// Also that of a literal. Without such a type, the code doesn't compile.
consteval int TypeNamed(Catalog catalog, std::string_view name) {
  if (const auto index = FindTypeByStoredName(catalog, name)) return *index;
  for (const MagnitudeType& type : catalogs::kMagnitudeTypes) {
    if (catalog == catalogs::kLiterals && type.name == name) return type.index;
  }
  throw "the catalog has no type of this name";
}
// Of several, in ascending order.
template <typename... Names>
consteval auto TypesNamed(Catalog catalog, const Names&... names) {
  std::array<int, sizeof...(names)> types{};
  auto* type = types.begin();
  for (const std::string_view name : {std::string_view(names)...}) *type++ = TypeNamed(catalog, name);
  std::ranges::sort(types);
  return types;
}

}  // namespace norvlumo
