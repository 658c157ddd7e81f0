// The feature catalogs: files that come with every V5 and define the types of spec objects. A document links
// a catalog by name to list it, and by identifier for the types of its objects.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <iterator>
#include <optional>
#include <string_view>

namespace norvlumo {

namespace catalogs {
// The numbers count from 0 and are at the same time the places of the rows in kCatalogFiles, so a
// new catalog goes into both lists at the same position. The enumeration is unscoped inside its
// own namespace: the using declaration below brings out the type alone, and the enumerators are
// still written with catalogs:: in front.
enum Catalog : std::uint8_t {
  kHybridShape,  // wireframe and surfaces
  kUserFeatures,
  kWireframe,
  kAxisSystems,
  kRules,
  kLiterals,  // parameters, and the types of their values
  kMaterial,
  kBrepAccess,         // references to cells
  kMechanicalModeler,  // the part, its bodies and sets
  kPartDesign,
  kProductModel,
  kSketches,
  kSketchElements,
  kSections,  // and measures
  kCloudEditor,
  kDrafting,  // and annotations
  kTechnoResults,
  kTechnoFeatures,
  kAnalysis,
  kMaterialExtensions,
  kObjectSpecs,
  kComposites,
  kBores,
  kCameras,
  kSheetMetalParts,
  kSheetMetalFeatures,
  kSheetMetalModeler,
  kWelds,
  kAssemblyFeatures,
  kShaders,
  kScenes,
  kNewScenes,
  kSheetMetalDesign,
  kAssemblyConstraints,
  kTolerancing,
  kIndicators,
  kStyling,  // its types are known by index only
  kManikins,
  kSurfaces,  // of annotations
};
}  // namespace catalogs
using catalogs::Catalog;

// A row of the table. It owns nothing: both texts are views, which the table points at string
// literals that live as long as the program.
struct CatalogFile {
  Catalog catalog;
  // Compared as text and not as a number, so the digits have to be written as the table has them,
  // with capital letters and leading zeros.
  std::string_view identifier;  // 32 hex digits
  // The default lets a row end after its identifier, as that of kBores does. Whoever lists
  // catalogs by name has to expect an empty one.
  std::string_view name = {};   // none where no document tells it

  // Gives what follows the last dot, without the dot: "CATfct" for "CATNewScenesStUp.CATfct",
  // "feat" for "WF3D.feat". Without a dot rfind answers npos, and adding 1 wraps round to 0, so
  // the whole name comes back, and an empty name gives an empty extension.
  constexpr std::string_view Extension() const { return name.substr(name.rfind('.') + 1); }
};

// By catalog.
inline constexpr CatalogFile kCatalogFiles[] = {
    {catalogs::kHybridShape, "809BE8250000584B36FA40D80008119E", "CATHybridShape.feat"},
    {catalogs::kUserFeatures, "AC9603670000005A37F35C4900000001", "CATUdfDesign.feat"},
    {catalogs::kWireframe, "09DC64110000003C35DC47D800000001", "WF3D.feat"},
    {catalogs::kAxisSystems, "8301432B000001B13918213200000001", "AxisSystem.feat"},
    {catalogs::kRules, "8086F2320000092637A85DF100051DC4", "KWERuleBase.feat"},
    {catalogs::kLiterals, "8086F01C00006EF135DAEBC0000B71B7", "Literals.feat"},
    {catalogs::kMaterial, "690B9E1600001C2335DD39050004C6F9", "Material.feat"},
    {catalogs::kBrepAccess, "808998C700004E46364C066900098F57", "BrepAccess.feat"},
    {catalogs::kMechanicalModeler, "09DC64110000011E35DC47A100000001", "MechMod.feat"},
    {catalogs::kPartDesign, "09DC6411000000E935DC497800000001", "PartDesign.feat"},
    {catalogs::kProductModel, "09DC64110000011835DC4AA700000001", "ProductModel.feat"},
    {catalogs::kSketches, "09DC64110000010335DC485300000001", "PRTSKETCH.feat"},
    {catalogs::kSketchElements, "09DC6411000000EB35DC480000000001", "WF2D.feat"},
    {catalogs::kSections, "8094279300000CC5374EB4CB0007A06C", "CATSiMuStUpDocument.feat"},
    {catalogs::kCloudEditor, "47C377F70000016B3C6922BB00000001", "CloudEditor.feat"},
    {catalogs::kDrafting, "5F9B5476000000DE35EFA7BF00000001", "DraftCatalog.feat"},
    {catalogs::kTechnoResults, "0000000000000C2C412B100D00000003"},
    {catalogs::kTechnoFeatures, "0000000000000C10412B10B400000005"},
    {catalogs::kAnalysis, "80926F310000263D38A3DB44000A0813", "AnalysisMaterial.feat"},
    {catalogs::kMaterialExtensions, "80A9235500001388388C53D800072D45", "MaterialExt.feat"},
    {catalogs::kObjectSpecs, "AC9606A2000001F53769F5C900000001", "ObjectSpecsModeler.feat"},
    {catalogs::kComposites, "D035803700000B143D6C4F8D00000010", "CATCoMaterialStartUps.feat"},
    {catalogs::kBores, "E9DF4E6400000B043FD0669700000001"},
    {catalogs::kCameras, "B341DCFB000002153C6146340000000E", "CATCamCatalog.feat"},
    {catalogs::kSheetMetalParts, "80FFF4F9000037723CBAA215000758BE", "CATSmNewCatalogueStartUps.feat"},
    {catalogs::kSheetMetalFeatures, "AC9607D50000012337287F5D00000001", "CATShfFeature.feat"},
    {catalogs::kSheetMetalModeler, "AC9607D5000000C537287F1800000001", "CATShmModeler.feat"},
    {catalogs::kWelds, "B349A257000004A13CB591DA00000002", "CATAsdWeld.feat"},
    {catalogs::kAssemblyFeatures, "94EB72E6000000E9395B4BA600000001", "CATAssyFeat.feat"},
    {catalogs::kShaders, "722230EF000012B045ACE64300000026", "CATRmaCatalog.feat"},
    {catalogs::kScenes, "80A2BE370000312D37D91AF400050A8E", "CATObjectSceneStUp.feat"},
    {catalogs::kNewScenes, "47C7F87E000013C43EE0A87500000001", "CATNewScenesStUp.CATfct"},
    {catalogs::kSheetMetalDesign, "80FFF4F9000037B23CBAA730000296AB", "CATSmdCatalogueStartUps.feat"},
    {catalogs::kAssemblyConstraints, "09DC64110000010B35DC49EA00000001", "AsmCst.feat"},
    {catalogs::kTolerancing, "47C379C900001B343E19B78100000001"},
    {catalogs::kIndicators, "0E86DC61000003485476E00F00000003"},
    {catalogs::kStyling, "94EB3D37000001523922BCDF0000000C", "CATStFeaturesStartUps.feat"},
    {catalogs::kManikins, "29753AC1000000C8399CF65400000001", "SWKHumanModel.feat"},
    {catalogs::kSurfaces, "79D3139B00001C7C45BF10D300000002", "TTRSModelFeature.feat"},
};
// Checks while compiling that the first row is catalog 0, the next one 1 and so on, which lets a
// catalog's number serve as index into the table. A row that is swapped with another, or left out
// before a later one, stops the build.
static_assert([] {
  std::size_t place = 0;
  return std::ranges::all_of(kCatalogFiles, [&](const CatalogFile& file) { return file.catalog == place++; });
}());

// Goes from an identifier to its catalog; the way back is the index into the table. An identifier
// that is not in the table gives nothing, so callers have to handle catalogs unknown here.
constexpr std::optional<Catalog> FindCatalog(std::string_view identifier) {
  // The projection makes the search compare the identifiers alone. It goes through the rows one by
  // one, which is enough for a table this short.
  const auto* found = std::ranges::find(kCatalogFiles, identifier, &CatalogFile::identifier);
  // When nothing matches, the pointer stands behind the last row and must not be followed, hence
  // the test before the catalog is read.
  return found == std::end(kCatalogFiles) ? std::nullopt : std::optional(found->catalog);
}

}  // namespace norvlumo
