// The type of a spec object: a catalog and a type within it. Every object takes its type from its startup,
// which the stream names by a raw link into the catalog.
#pragma once

#include <cstdint>
#include <span>

#include "norvlumo/format/release.h"
#include "norvlumo/reader/core/spec/spec_document.h"

struct SpecType {
  static constexpr std::int32_t kUnknownCatalog = 38;
  static constexpr std::int32_t kBrokenCatalog = 39;

  std::int32_t catalog = kUnknownCatalog;
  std::int32_t index = -1;

  friend bool operator==(const SpecType&, const SpecType&) = default;
};

// The catalogs and types that the reader's rules test.
namespace spec_type {
inline constexpr std::int32_t kShapeCatalog = 0;       // wireframe and surfaces
inline constexpr std::int32_t kMechanicalCatalog = 8;  // the part, its bodies and sets
inline constexpr std::int32_t kPartDesignCatalog = 9;
inline constexpr std::int32_t kSketchElementCatalog = 12;

inline constexpr SpecType kGsmPlane{0, 40};
inline constexpr SpecType kAxisSystem{3, 2};
inline constexpr SpecType kMagnitude{5, 8};  // its property "CkeType" tells which
inline constexpr SpecType kDesignTable{5, 173};
inline constexpr SpecType kPositionedMaterial{6, 6};
inline constexpr SpecType kMechanicalPart{8, 4};
inline constexpr SpecType kSolid{8, 10};
inline constexpr SpecType kMechanicalTool{8, 62};
inline constexpr SpecType kOpenBody{8, 77};
inline constexpr SpecType kHybridBody{8, 106};
inline constexpr SpecType kProduct{10, 2};
inline constexpr SpecType kProductConnection{10, 31};
inline constexpr SpecType kSketch{11, 2};
inline constexpr SpecType kTechnoResultBody{16, 1};
inline constexpr SpecType kExtension{20, 2};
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
