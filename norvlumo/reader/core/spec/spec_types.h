// The type of a spec object: a catalog and a type within it. Every object takes its type from its startup,
// which the stream names by a raw link into the catalog.
#pragma once

#include <cstdint>
#include <iterator>
#include <span>

#include "norvlumo/format/catalogs.h"
#include "norvlumo/format/release.h"
#include "norvlumo/reader/core/spec/spec_document.h"

struct SpecType {
  // No type of the last catalog is known, so it stands for all unknown ones.
  static constexpr std::int32_t kUnknownCatalog = norvlumo::catalogs::kSurfaces;
  static constexpr std::int32_t kBrokenCatalog = std::size(norvlumo::kCatalogFiles);
  static_assert(kUnknownCatalog + 1 == kBrokenCatalog);

  std::int32_t catalog = kUnknownCatalog;
  std::int32_t index = -1;

  friend bool operator==(const SpecType&, const SpecType&) = default;
};

// The types that the reader's rules test.
namespace spec_type {
inline constexpr SpecType kGsmPlane{norvlumo::catalogs::kHybridShape, 40};
inline constexpr SpecType kAxisSystem{norvlumo::catalogs::kAxisSystems, 2};
inline constexpr SpecType kMagnitude{norvlumo::catalogs::kLiterals, 8};  // its property "CkeType" tells which
inline constexpr SpecType kDesignTable{norvlumo::catalogs::kLiterals, 173};
inline constexpr SpecType kPositionedMaterial{norvlumo::catalogs::kMaterial, 6};
inline constexpr SpecType kMechanicalPart{norvlumo::catalogs::kMechanicalModeler, 4};
inline constexpr SpecType kSolid{norvlumo::catalogs::kMechanicalModeler, 10};
inline constexpr SpecType kMechanicalTool{norvlumo::catalogs::kMechanicalModeler, 62};
inline constexpr SpecType kOpenBody{norvlumo::catalogs::kMechanicalModeler, 77};
inline constexpr SpecType kHybridBody{norvlumo::catalogs::kMechanicalModeler, 106};
inline constexpr SpecType kProduct{norvlumo::catalogs::kProductModel, 2};
inline constexpr SpecType kProductConnection{norvlumo::catalogs::kProductModel, 31};
inline constexpr SpecType kSketch{norvlumo::catalogs::kSketches, 2};
inline constexpr SpecType kTechnoResultBody{norvlumo::catalogs::kTechnoResults, 1};
inline constexpr SpecType kExtension{norvlumo::catalogs::kObjectSpecs, 2};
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
