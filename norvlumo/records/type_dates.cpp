/*
 * Finds the date that ends a link to a catalog type, from two tables fixed at compile time. One
 * lists rows of types with dates of their own; the other holds, for some catalogs, dates that
 * their types can share. A lookup walks the rows of its catalog and stops at the first that fits
 * the type. That row alone decides whether its own dates apply or, from its commonFrom on, those
 * of the catalog. Shared dates are reached only through such a row, so a type without one gets
 * kNoDate even if its catalog has shared dates.
 */
#include "norvlumo/records/type_dates.h"

#include <algorithm>
#include <array>
#include <initializer_list>
#include <iterator>
#include <limits>
#include <utility>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/type_table.h"

namespace norvlumo {
namespace {

using namespace catalogs;

// What most types of a catalog have in common, from the release on that is named first.
struct CatalogDates {
  Catalog catalog;
  ByRelease<std::string_view> dates;
};
// A release that is not named keeps the date of the last named one before it: for kSections,
// 6800D543 of R17 holds up to R20. An explicit kNoDate ends a date again, as R18 does for
// kLiterals, where R29 then starts a new one. Each catalog that a row of kTypeDates joins through
// commonFrom must have an entry here, since the lookup uses the entry it finds without a fallback.
constexpr CatalogDates kCatalogDates[] = {
    {kLiterals,
     {{kR16, "8024EE42"},
      {kR17, "A5650844"},
      {kR18, kNoDate},
      {kR29, "01000000"},
      {kR30, kNoDate},
      {kR31, "01000000"}}},
    {kSketchElements,
     {{kR16, "2B526541"},
      {kR17, "800B2444"},
      {kR18, "5BE65D45"},
      {kR20, "CFE90A49"},
      {kR21, "8B722D4D"},
      {kR22, "8AA0704E"},
      {kR23, "9CCC974E"},
      {kR24, "4A7D8352"},
      {kR25, "8AAE9E53"},
      {kR27, "37621F57"},
      {kR28, "9E5B6759"},
      {kR29, "8E123E5C"},
      {kR31, "8801335E"}}},
    {kSections,
     {{kR17, "6800D543"},
      {kR21, "1F2E7A4B"},
      {kR23, "AD12BF50"},
      {kR25, "4F990654"},
      {kR26, "CC07A655"},
      {kR28, "6432E056"},
      {kR29, "10EEEA5A"}}},
    {kDrafting,
     {{kR21, "B99C6F4D"},
      {kR23, "2AA03750"},
      {kR25, "E8630D54"},
      {kR26, "D010CF56"},
      {kR28, "DCB3DC59"},
      {kR29, "AC3FBE5A"},
      {kR31, "DE3A665E"}}},
};

// What several types share. They have no date before the first release that is named.
struct TypeDates {
  // One past the last release that is written, so "release < commonFrom" holds for all of those
  // and such a row stays with its own dates.
  static constexpr Release kNever{Number(kLastWritten) + 1};
  // Zero also fills the unused places of a row, so it cannot stand for a listed type.
  static constexpr std::uint16_t kOthers = 0;

  Catalog catalog;
  // Nine places fit the longest row, one of kCameras. A longer list has to raise this number:
  // writing past the end is an error in a constant expression, so the build stops.
  std::array<std::uint16_t, 9> types{};  // their indexes; kOthers for all others of the catalog
  ByRelease<std::string_view> dates;
  Release commonFrom;  // from there on they have those of their catalog

  // Names become indexes during compilation, so a lookup compares only numbers. The order of the
  // names matters in one respect: the first gives the row its place in the sorted table.
  consteval TypeDates(Catalog itsCatalog, std::initializer_list<std::string_view> names,
                      const ByRelease<std::string_view>& itsDates, Release isCommonFrom = kNever)
      : catalog(itsCatalog), dates(itsDates), commonFrom(isCommonFrom) {
    auto* type = types.begin();
    // Only the lower 16 bits are kept, so the indexes of types listed here have to stay below
    // 65536.
    for (const std::string_view name : names) *type++ = static_cast<std::uint16_t>(TypeNamed(catalog, name));
  }
  // For types whose names are not known.
  consteval TypeDates(Catalog itsCatalog, std::initializer_list<std::uint16_t> indexes,
                      const ByRelease<std::string_view>& itsDates, Release isCommonFrom = kNever)
      : catalog(itsCatalog), dates(itsDates), commonFrom(isCommonFrom) {
    std::ranges::copy(indexes, types.begin());
  }

  // The first place is enough to tell, because a row for named types fills it with the index of a
  // type.
  constexpr bool IsOfOthers() const { return types.front() == kOthers; }
};

// A row joins its catalog's dates only at a release from which both agree for good.
// HatchingPattern matches kDrafting from R21 to R25, but has 374FF155 instead of D010CF56 at R26,
// so it joins at R28. DrwStandard differs just at R29, AB3FBE5A against AC3FBE5A, and therefore
// lists all its dates and never joins. Before the first release that a row names, its types have
// no date: GSMTriDim gets one from R23 on.
constexpr TypeDates kTypeDates[] = {
    {kHybridShape, {"GSMMonoDim", "GSMBiDim", "GSMPoint", "GSMPlane"}, {{kR14, "D940FA36"}}},
    {kHybridShape, {"GSMInternal"}, {{kR14, "D940FA36"}, {kR15, "4F640742"}}},
    {kHybridShape, {"GSMLine", "GSMCircle"}, {{kR14, "4DB3C640"}}},
    {kHybridShape, {"GSMDirection"}, {{kR14, "D940FA36"}, {kR18, "4F640742"}}},
    {kHybridShape, {"GSMAxisLine"}, {{kR14, "8A69CB3E"}}},
    {kHybridShape, {"GSMTriDim"}, {{kR23, "89D6983F"}}},
    {kAxisSystems,
     {"AxisSystem"},
     {{kR14, "B4F3E43D"}, {kR18, "72866444"}, {kR21, "D675CA4C"}, {kR23, "D112AA4F"}, {kR26, "C8135255"}}},
    {kLiterals, {"Real", "Integer", "String"}, {{kR14, "6EA95E36"}}, kR18},
    {kLiterals, {"Boolean"}, {{kR14, "6EA95E36"}}, kR17},
    {kLiterals, {"ANGLE"}, {{kR14, "80E62940"}}, kR16},
    {kLiterals, {"MASS"}, {{kR14, "80E62940"}, {kR15, "CB0EA641"}}, kR16},
    {kLiterals, {"ParameterSet"}, {{kR14, "E53F5D37"}}, kR19},
    {kLiterals, {TypeDates::kOthers}, {{kR14, "54263E40"}}, kR16},
    {kMaterial,
     {"LibraryFeature", "FamilyFeature", "MaterialFeature", "PositionedMaterial"},
     {{kR14, "C2A6D63A"}, {kR18, "14D8DB46"}}},
    {kMaterial, {"RenderingPositionedMaterial"}, {{kR14, "4FD3C136"}, {kR18, "14D8DB46"}}},
    {kMaterial, {"PlasticMaterial"}, {{kR14, "2521843E"}, {kR18, "14D8DB46"}, {kR23, "247D4951"}}},
    {kBrepAccess, {"BrpBRedge"}, {{kR14, "B754713B"}}},
    {kBrepAccess, {"BrpIRedge", "BrpRsur"}, {{kR14, "69064C36"}}},
    {kBrepAccess, {"ShortBrpLocation"}, {{kR14, "25D0B83F"}}},
    {kMechanicalModeler, {"MechanicalPart"}, {{kR14, "6F142D3E"}, {kR16, "E4EF0143"}, {kR19, "F9D23248"}}},
    {kMechanicalModeler, {"Solid"}, {{kR14, "E788B93B"}}},
    {kMechanicalModeler, {"FeatureRSUR", "FeatureREDGE", "FeatureBORDERREDGE"}, {{kR14, "A147DC35"}}},
    {kMechanicalModeler,
     {"MechanicalTool"},
     {{kR14, "4895993D"},
      {kR17, "FF012044"},
      {kR18, "18015746"},
      {kR19, "F9D23248"},
      {kR20, "408CF049"},
      {kR21, "66E0364D"},
      {kR22, "40AA704E"},
      {kR24, "91765552"},
      {kR28, "86489555"},
      {kR29, "55DCB05A"}}},
    {kMechanicalModeler, {"DefaultValuesBag", "MechanicalPartProperties"}, {{kR14, "A947DC35"}}},
    {kMechanicalModeler,
     {"GSMTool", "HybridBody"},
     {{kR14, "4895993D"},
      {kR17, "FF012044"},
      {kR18, "18015746"},
      {kR19, "F9D23248"},
      {kR20, "408CF049"},
      {kR21, "66E0364D"},
      {kR22, "40AA704E"},
      {kR24, "91765552"},
      {kR25, "44127F53"},
      {kR26, "86489555"},
      {kR29, "55DCB05A"},
      {kR30, "D077DE5C"},
      {kR31, "72D4E85D"}}},
    {kProductModel,
     {"ASMPRODUCT"},
     {{kR14, "164C9C3D"},
      {kR16, "1F0B0343"},
      {kR17, "8EAD9943"},
      {kR18, "34DF2345"},
      {kR25, "AE44B653"},
      {kR26, "EA2A3558"},
      {kR27, "C81C3558"}}},
    {kProductModel,
     {"ASMGEOMETRY"},
     {{kR14, "C14ADC35"}, {kR18, "34DF2345"}, {kR25, "AE44B653"}, {kR26, "EA2A3558"}, {kR29, "C81C3558"}}},
    {kProductModel, {"CONNECTOR", "PUBLISHING"}, {{kR14, "CBFD2F3E"}}},
    {kProductModel, {"PRDBAGREP"}, {{kR14, "78137237"}}},
    {kProductModel, {"PRDREP"}, {{kR14, "78137237"}, {kR17, "8EAD9943"}}},
    {kProductModel, {"BOMManager"}, {{kR14, "734ECA37"}}},
    {kSketchElements, {"2DAxis_HDirection", "2DAxis_VDirection"}, {{kR14, "1F48DC35"}}, kR16},
    {kSketchElements, {"SolveManager"}, {{kR14, "2CCA283B"}}, kR17},
    {kSketchElements, {"SketchSupport"}, {{kR14, "48E7573D"}}, kR17},
    {kSketchElements, {"2DAxis_Origin"}, {{kR14, "47C8E736"}}, kR16},
    {kSections, {"List", "SECTION_RESULT"}, {{kR14, "456CC840"}}, kR17},
    {kSections, {"INTERFERENCE"}, {{kR14, "D511703F"}}, kR17},
    {kSections, {"SECTIONPLANE"}, {{kR14, "1C01C23A"}}, kR17},
    {kCloudEditor, {"CLDGeom"}, {{kR14, "1E113448"}, {kR21, "A0B3A649"}}},
    {kDrafting, {"DrwDressUp"}, {{kR14, "C4493F40"}, {kR20, "83DAB94A"}, {kR29, "AC3FBE5A"}}},
    {kDrafting,
     {"View"},
     {{kR14, "B6406D40"}, {kR18, "B409F545"}, {kR19, "21F03348"}, {kR20, "BB19C74B"}},
     kR21},
    {kDrafting,
     {"DrwAssociativePosition"},
     {{kR14, "EFE9A43A"}, {kR18, "B409F545"}, {kR19, "21F03348"}, {kR20, "83DAB94A"}},
     kR21},
    {kDrafting, {"DrwAssociativeOrientation"}, {{kR14, "C4493F40"}, {kR20, "83DAB94A"}}, kR21},
    {kDrafting, {"DrwSubText"}, {{kR10, "C52E8039"}, {kR14, "D3A7EF35"}}, kR21},
    {kDrafting, {"DrwTextStyle"}, {{kR14, "D3A7EF35"}}, kR21},
    {kDrafting, {"DrwLeader"}, {{kR14, "39D3A73E"}, {kR19, "21F03348"}, {kR20, "83DAB94A"}}, kR21},
    {kDrafting, {"DrwDatumTarget"}, {{kR23, "D3A7EF35"}, {kR29, "AB3FBE5A"}}},
    {kDrafting, {"DrwAnnFrame"}, {{kR19, "21F03348"}}, kR21},
    {kDrafting, {"DrwDatumFeature", "DrwMappingTable"}, {{kR14, "D3A7EF35"}, {kR29, "AB3FBE5A"}}},
    {kDrafting,
     {"HatchingPattern"},
     {{kR14, "D3A7EF35"},
      {kR18, "896F1847"},
      {kR19, "21F03348"},
      {kR20, "83DAB94A"},
      {kR21, "B99C6F4D"},
      {kR23, "2AA03750"},
      {kR25, "E8630D54"},
      {kR26, "374FF155"}},
     kR28},
    {kDrafting,
     {"DrwText"},
     {{kR14, "54F2A03F"}, {kR18, "B409F545"}, {kR19, "21F03348"}, {kR20, "BB19C74B"}},
     kR21},
    {kDrafting,
     {"DrwFeatureMaterial"},
     {{kR14, "0B214137"},
      {kR18, "896F1847"},
      {kR19, "21F03348"},
      {kR20, "83DAB94A"},
      {kR21, "B99C6F4D"},
      {kR23, "2AA03750"},
      {kR25, "E8630D54"},
      {kR28, "DCB3DC59"},
      {kR29, "AB3FBE5A"},
      {kR31, "DE3A665E"}}},
    {kDrafting,
     {"DrwStandard"},
     {{kR14, "B6406D40"},
      {kR18, "B409F545"},
      {kR19, "21F03348"},
      {kR20, "BB19C74B"},
      {kR21, "B99C6F4D"},
      {kR23, "2AA03750"},
      {kR25, "E8630D54"},
      {kR26, "D010CF56"},
      {kR28, "DCB3DC59"},
      {kR29, "AB3FBE5A"},
      {kR31, "DE3A665E"}}},
    {kDrafting, {"DftGDT"}, {{kR21, "B99C6F4D"}}},
    {kDrafting, {"DftRough"}, {{kR10, "B6406D40"}, {kR21, "B99C6F4D"}}},
    {kAnalysis, {2, 3, 4, 6}, {{kR10, "F6E20F39"}, {kR23, "5CFEA753"}}},
    {kAnalysis, {5}, {{kR10, "F6E20F39"}}},
    {kAnalysis, {"SAMIsotropicMaterial"}, {{kR14, "23CF5E40"}, {kR23, "5CFEA753"}}},
    {kAnalysis,
     {"SAMOrthotropicMaterial", "SAMFiberMaterial", "SAMAnisotropicMaterial"},
     {{kR10, "23CF5E40"}}},
    {kAnalysis, {"SAMHoneyCombMaterial"}, {{kR10, "85786D40"}}},
    {kAnalysis, {"SAMOrthotropic3DMaterial"}, {{kR10, "4D7E7240"}}},
    {kMaterialExtensions, {"PositionedMaterialExtension"}, {{kR14, "D8538C38"}}},
    {kObjectSpecs, {"FeatExt"}, {{kR10, "C9F56937"}}},
    {kObjectSpecs, {"CATSpecXMan"}, {{kR14, "53805B39"}}},
    {kObjectSpecs, {10}, {{kR10, "F6FA9941"}}},
    {kCameras,
     {"CATCameraFeat"},
     {{kR14, "F494223E"},
      {kR23, "78D46A4F"},
      {kR25, "56929953"},
      {kR26, "FD155456"},
      {kR29, "DD3E845E"},
      {kR30, "DED0DE5C"},
      {kR31, "00267E5E"}}},
    {kCameras, {3, 8, 9, 10, 11, 12, 13, 15, 17}, {{kR29, "01000000"}, {kR30, kNoDate}}},
    {kCameras, {"KweViewAngle"}, {{kR14, "F494223E"}, {kR23, "8A1A394E"}}},
    {kCameras, {5, 6, 7, 14, 16}, {{kR14, "F494223E"}}},
    {kShaders, {TypeDates::kOthers}, {{kR10, "20FF6E49"}}},
    {kNewScenes, {"CATNewSceneFeat"}, {{kR13, "83204A3F"}, {kR14, "2E836140"}}},
    {kNewScenes, {"CATScenePrdDataFeat"}, {{kR13, "75A8E03E"}, {kR16, "71120243"}}},
    {kSurfaces, {2}, {{kR10, "D310BF45"}}},
};
// The lookup needs this order. Rows of a catalog must be adjacent for the binary search and the
// loop, and a row for all others must come last, since it fits each index and would hide the rows
// behind it. Only the first type of a row counts: for kAnalysis, {2, 3, 4, 6} stands before {5}
// because 2 is less than 5. Equal keys pass this check, and then the earlier row wins.
static_assert(std::ranges::is_sorted(kTypeDates, {}, [](const TypeDates& row) {
  return std::pair(row.catalog, row.IsOfOthers() ? std::numeric_limits<int>::max() : row.types.front());
}));

}  // namespace

// The result views text of the constant tables, so it stays valid for the whole run and the caller
// owns nothing.
std::string_view DateOfType(Catalog catalog, std::uint32_t index, Release release) {
  // For a catalog without rows this is the first row of a later catalog or the end of the table;
  // the loop condition catches both before a row is read.
  const TypeDates* row = std::ranges::lower_bound(kTypeDates, catalog, {}, &TypeDates::catalog);
  for (; row != std::end(kTypeDates) && row->catalog == catalog; ++row) {
    // The 16-bit entries are widened for the comparison, so an index of 65538 does not pass for 2.
    if (!row->IsOfOthers() && std::ranges::count(row->types, index) == 0) continue;
    // The release named by commonFrom already takes the shared dates. "Real" has commonFrom R18:
    // at R17 it gets 6EA95E36 from its row, at R18 the kNoDate of kLiterals, and at R29 01000000.
    // "Boolean" joins a release earlier and so has A5650844 at R17.
    const auto& dates = release < row->commonFrom
                            ? row->dates
                            : std::ranges::find(kCatalogDates, catalog, &CatalogDates::catalog)->dates;
    const std::string_view date = dates[release];
    // An empty date means that the release lies before the first one named. It becomes the eight
    // zeros, because links need a date of full length.
    return date.empty() ? kNoDate : date;
  }
  return kNoDate;
}

}  // namespace norvlumo
