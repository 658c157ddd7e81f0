// The types of spec objects. Feature catalogs define them, and a document names a type by a raw link into its
// catalog. Before release index 13 the link holds the type's index, later two numbers that tell it apart.
// Literal types of magnitudes are in magnitudes.h.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace norvlumo {

struct CatalogType {
  std::uint8_t catalog;
  std::uint16_t index;
  const char* name;
  std::uint32_t first = 0;  // the two numbers; 0 where they are not known
  std::uint32_t second = 0;
};

// The catalogs by number, each with its identifier as links hold it: 17 bytes, in hex.
std::span<const std::string_view> FeatureCatalogs();
inline constexpr int kLiteralCatalog = 5;

// In ascending order of catalog and index.
std::span<const CatalogType> CatalogTypes();

}  // namespace norvlumo
