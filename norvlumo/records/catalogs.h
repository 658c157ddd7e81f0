// The feature catalogs that define the types of a spec stream, and the catalog manager, the first object of a
// stream, which lists the document's links to them.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "norvlumo/format/release.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {

struct FeatureStream;

// A document links a catalog by name to list it, and by identifier for the types of its objects.
struct Catalog {
  std::string_view file;
  std::string_view identifier = {};
  std::string_view extension = "feat";

  bool operator==(const Catalog&) const = default;
};

namespace catalogs {
inline constexpr Catalog kAnalysis{"AnalysisMaterial.feat", "80926F310000263D38A3DB44000A0813"};
inline constexpr Catalog kAxisSystems{"AxisSystem.feat", "8301432B000001B13918213200000001"};
inline constexpr Catalog kBrepAccess{"BrepAccess.feat", "808998C700004E46364C066900098F57"};
inline constexpr Catalog kCameras{"CATCamCatalog.feat", "B341DCFB000002153C6146340000000E"};
inline constexpr Catalog kCloudEditor{"CloudEditor.feat", "47C377F70000016B3C6922BB00000001"};
inline constexpr Catalog kDrafting{"DraftCatalog.feat", "5F9B5476000000DE35EFA7BF00000001"};
inline constexpr Catalog kHybridShape{"CATHybridShape.feat", "809BE8250000584B36FA40D80008119E"};
inline constexpr Catalog kLiterals{"Literals.feat", "8086F01C00006EF135DAEBC0000B71B7"};
inline constexpr Catalog kMaterial{"Material.feat", "690B9E1600001C2335DD39050004C6F9"};
inline constexpr Catalog kMaterialExtensions{"MaterialExt.feat", "80A9235500001388388C53D800072D45"};
inline constexpr Catalog kMechanicalModeler{"MechMod.feat", "09DC64110000011E35DC47A100000001"};
inline constexpr Catalog kNewScenes{"CATNewScenesStUp.CATfct", "47C7F87E000013C43EE0A87500000001", "CATfct"};
inline constexpr Catalog kObjectSpecs{"ObjectSpecsModeler.feat", "AC9606A2000001F53769F5C900000001"};
inline constexpr Catalog kProductModel{"ProductModel.feat", "09DC64110000011835DC4AA700000001"};
inline constexpr Catalog kScenes{"CATObjectSceneStUp.feat", "80A2BE370000312D37D91AF400050A8E"};
inline constexpr Catalog kSections{"CATSiMuStUpDocument.feat", "8094279300000CC5374EB4CB0007A06C"};
inline constexpr Catalog kShaders{"CATRmaCatalog.feat", "722230EF000012B045ACE64300000026"};
inline constexpr Catalog kSurfaces{"TTRSModelFeature.feat", "79D3139B00001C7C45BF10D300000002"};
inline constexpr Catalog kSketch{"WF2D.feat", "09DC6411000000EB35DC480000000001"};
// Those that no type names.
inline constexpr Catalog kAssemblyConstraints{"AsmCst.feat"};
inline constexpr Catalog kMaterialStartUps{"CATCoMaterialStartUps.feat"};
inline constexpr Catalog kWireframe{"WF3D.feat"};
}  // namespace catalogs

inline constexpr std::string_view kNoMark = "00000000";

// An object of a catalog: a type, or what a value is made from.
struct CatalogObject {
  std::string_view name = {};
  Catalog catalog = {};
  std::uint32_t index = 0;
  std::string_view mark = kNoMark;  // see TypeDefinition
};

// The definition of a type by its index in a catalog, hex. Some types have a mark of their own, 8 digits.
std::string TypeDefinition(std::string_view catalog, std::uint32_t index, std::string_view mark = kNoMark);
// That by a type's identifier, 32 digits.
std::string IdentifiedTypeDefinition(std::string_view catalog, std::string_view identifier,
                                     std::string_view mark);

inline constexpr std::string_view kCatalogManagerType = "CATCatalogManager";

// Gives an entry what all catalog managers have: no type of a catalog, and their data part.
void MakeCatalogManager(SpecEntry& entry, Release release);
// The first object of a stream of features. See DocumentLinks::List.
void WriteCatalogManager(const FeatureStream& target, std::span<const int> links);

}  // namespace norvlumo
