// The feature catalogs that define the types of a spec stream, and the catalog manager, the first object of a
// stream, which lists the document's links to them.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "norvlumo/format/release.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {

// Their identifiers.
namespace catalog_ids {
inline constexpr std::string_view kAnalysis = "80926F310000263D38A3DB44000A0813";
inline constexpr std::string_view kCameras = "B341DCFB000002153C6146340000000E";
inline constexpr std::string_view kDrafting = "5F9B5476000000DE35EFA7BF00000001";
inline constexpr std::string_view kHybridShape = "809BE8250000584B36FA40D80008119E";
inline constexpr std::string_view kLiterals = "8086F01C00006EF135DAEBC0000B71B7";
inline constexpr std::string_view kMaterial = "690B9E1600001C2335DD39050004C6F9";
inline constexpr std::string_view kMaterialExtensions = "80A9235500001388388C53D800072D45";
inline constexpr std::string_view kMechanicalModeler = "09DC64110000011E35DC47A100000001";
inline constexpr std::string_view kNewScenes = "47C7F87E000013C43EE0A87500000001";
inline constexpr std::string_view kObjectSpecs = "AC9606A2000001F53769F5C900000001";
inline constexpr std::string_view kProductModel = "09DC64110000011835DC4AA700000001";
inline constexpr std::string_view kScenes = "80A2BE370000312D37D91AF400050A8E";
inline constexpr std::string_view kSections = "8094279300000CC5374EB4CB0007A06C";
inline constexpr std::string_view kShaders = "722230EF000012B045ACE64300000026";
inline constexpr std::string_view kSketch = "09DC6411000000EB35DC480000000001";
}  // namespace catalog_ids

// The definition of a type by its index in a catalog, hex. Some types have a mark of their own, 8 digits.
std::string TypeDefinition(std::string_view catalog, std::uint32_t index, std::string_view mark = "00000000");

inline constexpr std::string_view kCatalogManagerType = "CATCatalogManager";

// Gives an entry what all catalog managers have: no type of a catalog, and their data part.
void MakeCatalogManager(SpecEntry& entry, Release release);

}  // namespace norvlumo
