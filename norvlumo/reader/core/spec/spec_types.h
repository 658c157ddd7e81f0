// The type of a spec object: a catalog and a type within it. Every object takes its type from its startup,
// which the stream names by a raw link into the catalog.
#pragma once

#include <cstdint>
#include <iterator>
#include <span>
#include <string_view>

#include "norvlumo/format/catalogs.h"
#include "norvlumo/format/release.h"
#include "norvlumo/format/type_table.h"
#include "norvlumo/reader/core/spec/spec_document.h"

struct SpecType {
  // The reader asks for no type of the last catalog, so it stands for all unknown ones.
  static constexpr norvlumo::Catalog kUnknownCatalog = norvlumo::catalogs::kSurfaces;
  static constexpr norvlumo::Catalog kBrokenCatalog{std::size(norvlumo::kCatalogFiles)};
  static_assert(kUnknownCatalog + 1 == kBrokenCatalog);

  norvlumo::Catalog catalog = kUnknownCatalog;
  std::int32_t index = -1;

  constexpr SpecType() = default;
  constexpr SpecType(norvlumo::Catalog itsCatalog, std::int32_t itsIndex)
      : catalog(itsCatalog), index(itsIndex) {}
  // By the name that documents store.
  consteval SpecType(norvlumo::Catalog itsCatalog, std::string_view name)
      : catalog(itsCatalog), index(norvlumo::TypeNamed(itsCatalog, name)) {}

  friend bool operator==(const SpecType&, const SpecType&) = default;
};

// The types that the reader's rules test.
namespace spec_type {
inline constexpr SpecType kGsmPlane{norvlumo::catalogs::kHybridShape, "GSMPlane"};
inline constexpr SpecType kAxisSystem{norvlumo::catalogs::kAxisSystems, "AxisSystem"};
// Its property "CkeType" tells which.
inline constexpr SpecType kMagnitude{norvlumo::catalogs::kLiterals, "Magnitude"};
inline constexpr SpecType kDesignTable{norvlumo::catalogs::kLiterals, "DesignTable"};
inline constexpr SpecType kPositionedMaterial{norvlumo::catalogs::kMaterial, "PositionedMaterial"};
inline constexpr SpecType kMechanicalPart{norvlumo::catalogs::kMechanicalModeler, "MechanicalPart"};
inline constexpr SpecType kSolid{norvlumo::catalogs::kMechanicalModeler, "Solid"};
inline constexpr SpecType kMechanicalTool{norvlumo::catalogs::kMechanicalModeler, "MechanicalTool"};
inline constexpr SpecType kOpenBody{norvlumo::catalogs::kMechanicalModeler, "GSMTool"};
inline constexpr SpecType kHybridBody{norvlumo::catalogs::kMechanicalModeler, "HybridBody"};
inline constexpr SpecType kProduct{norvlumo::catalogs::kProductModel, "ASMPRODUCT"};
inline constexpr SpecType kProductConnection{norvlumo::catalogs::kProductModel, "PRDCONNECTION"};
inline constexpr SpecType kSketch{norvlumo::catalogs::kSketches, "PRTSketch"};
inline constexpr SpecType kTechnoResultBody{norvlumo::catalogs::kTechnoResults, "CATTechnoResultBody"};
inline constexpr SpecType kExtension{norvlumo::catalogs::kObjectSpecs, "CATSpecXMan"};
}  // namespace spec_type

// The type that a startup link names. A link without a catalog identifier takes it from the document's link
// of that number. From V5R23 on releases name the type by two numbers, earlier ones by its index. Where the
// numbers are not known, the name that the startup stores decides.
SpecType ClassifyStartup(std::span<const std::uint8_t> startupLink, std::int32_t linkNumber,
                         norvlumo::Release release, const SpecDocument* document,
                         const char* storedName = nullptr);
// -1 when the catalog has no such type.
std::int32_t LookupTypeIndex(std::int32_t catalog, std::uint32_t first, std::uint32_t second,
                             const char* storedName = nullptr);
// A type of a known catalog that the tables lack goes by its stored name. Null without either.
const char* GetLateTypeName(const SpecType& type, const char* storedName = nullptr);
