#include "norvlumo/records/type_dates.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <limits>
#include <utility>

#include "norvlumo/format/by_release.h"

namespace norvlumo {
namespace {

using namespace catalogs;

// What most types of a catalog have in common, from the release on that is named first.
struct CatalogDates {
  Catalog catalog;
  ByRelease<std::string_view> dates;
};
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
  Catalog catalog;
  std::array<std::uint16_t, 9> types;  // their indexes; none for all others of the catalog
  ByRelease<std::string_view> dates;
  Release commonFrom = kNever;  // from there on they have those of their catalog

  static constexpr Release kNever{Number(kLastWritten) + 1};
  constexpr bool IsOfOthers() const { return types.front() == 0; }
};

constexpr TypeDates kTypeDates[] = {
    {kHybridShape, {4, 5, 10, 40}, {{kR14, "D940FA36"}}},
    {kHybridShape, {9}, {{kR14, "D940FA36"}, {kR15, "4F640742"}}},
    {kHybridShape, {17, 24}, {{kR14, "4DB3C640"}}},
    {kHybridShape, {38}, {{kR14, "D940FA36"}, {kR18, "4F640742"}}},
    {kHybridShape, {156}, {{kR14, "8A69CB3E"}}},
    {kHybridShape, {172}, {{kR23, "89D6983F"}}},
    {kAxisSystems,
     {2},
     {{kR14, "B4F3E43D"}, {kR18, "72866444"}, {kR21, "D675CA4C"}, {kR23, "D112AA4F"}, {kR26, "C8135255"}}},
    {kLiterals, {3, 4, 5}, {{kR14, "6EA95E36"}}, kR18},
    {kLiterals, {44}, {{kR14, "6EA95E36"}}, kR17},
    {kLiterals, {60}, {{kR14, "80E62940"}}, kR16},
    {kLiterals, {72}, {{kR14, "80E62940"}, {kR15, "CB0EA641"}}, kR16},
    {kLiterals, {177}, {{kR14, "E53F5D37"}}, kR19},
    {kLiterals, {}, {{kR14, "54263E40"}}, kR16},
    {kMaterial, {3, 4, 5, 6}, {{kR14, "C2A6D63A"}, {kR18, "14D8DB46"}}},
    {kMaterial, {8}, {{kR14, "4FD3C136"}, {kR18, "14D8DB46"}}},
    {kMaterial, {9}, {{kR14, "2521843E"}, {kR18, "14D8DB46"}, {kR23, "247D4951"}}},
    {kBrepAccess, {2}, {{kR14, "B754713B"}}},
    {kBrepAccess, {4, 5}, {{kR14, "69064C36"}}},
    {kBrepAccess, {8}, {{kR14, "25D0B83F"}}},
    {kMechanicalModeler, {4}, {{kR14, "6F142D3E"}, {kR16, "E4EF0143"}, {kR19, "F9D23248"}}},
    {kMechanicalModeler, {10}, {{kR14, "E788B93B"}}},
    {kMechanicalModeler, {19, 21, 23}, {{kR14, "A147DC35"}}},
    {kMechanicalModeler,
     {62},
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
    {kMechanicalModeler, {68, 69}, {{kR14, "A947DC35"}}},
    {kMechanicalModeler,
     {77, 106},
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
     {2},
     {{kR14, "164C9C3D"},
      {kR16, "1F0B0343"},
      {kR17, "8EAD9943"},
      {kR18, "34DF2345"},
      {kR25, "AE44B653"},
      {kR26, "EA2A3558"},
      {kR27, "C81C3558"}}},
    {kProductModel,
     {5},
     {{kR14, "C14ADC35"}, {kR18, "34DF2345"}, {kR25, "AE44B653"}, {kR26, "EA2A3558"}, {kR29, "C81C3558"}}},
    {kProductModel, {14, 19}, {{kR14, "CBFD2F3E"}}},
    {kProductModel, {22}, {{kR14, "78137237"}}},
    {kProductModel, {23}, {{kR14, "78137237"}, {kR17, "8EAD9943"}}},
    {kProductModel, {24}, {{kR14, "734ECA37"}}},
    {kSketchElements, {8, 9}, {{kR14, "1F48DC35"}}, kR16},
    {kSketchElements, {10}, {{kR14, "2CCA283B"}}, kR17},
    {kSketchElements, {11}, {{kR14, "48E7573D"}}, kR17},
    {kSketchElements, {28}, {{kR14, "47C8E736"}}, kR16},
    {kSections, {2, 14}, {{kR14, "456CC840"}}, kR17},
    {kSections, {10}, {{kR14, "D511703F"}}, kR17},
    {kSections, {13}, {{kR14, "1C01C23A"}}, kR17},
    {kCloudEditor, {2}, {{kR14, "1E113448"}, {kR21, "A0B3A649"}}},
    {kDrafting, {13}, {{kR14, "C4493F40"}, {kR20, "83DAB94A"}, {kR29, "AC3FBE5A"}}},
    {kDrafting, {16}, {{kR14, "B6406D40"}, {kR18, "B409F545"}, {kR19, "21F03348"}, {kR20, "BB19C74B"}}, kR21},
    {kDrafting, {36}, {{kR14, "EFE9A43A"}, {kR18, "B409F545"}, {kR19, "21F03348"}, {kR20, "83DAB94A"}}, kR21},
    {kDrafting, {37}, {{kR14, "C4493F40"}, {kR20, "83DAB94A"}}, kR21},
    {kDrafting, {58}, {{kR10, "C52E8039"}, {kR14, "D3A7EF35"}}, kR21},
    {kDrafting, {59}, {{kR14, "D3A7EF35"}}, kR21},
    {kDrafting, {60}, {{kR14, "39D3A73E"}, {kR19, "21F03348"}, {kR20, "83DAB94A"}}, kR21},
    {kDrafting, {65}, {{kR23, "D3A7EF35"}, {kR29, "AB3FBE5A"}}},
    {kDrafting, {67}, {{kR19, "21F03348"}}, kR21},
    {kDrafting, {68, 70}, {{kR14, "D3A7EF35"}, {kR29, "AB3FBE5A"}}},
    {kDrafting,
     {73},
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
     {114},
     {{kR14, "54F2A03F"}, {kR18, "B409F545"}, {kR19, "21F03348"}, {kR20, "BB19C74B"}},
     kR21},
    {kDrafting,
     {120},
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
     {128},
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
    {kDrafting, {174}, {{kR21, "B99C6F4D"}}},
    {kDrafting, {193}, {{kR10, "B6406D40"}, {kR21, "B99C6F4D"}}},
    {kAnalysis, {2, 3, 4, 6}, {{kR10, "F6E20F39"}, {kR23, "5CFEA753"}}},
    {kAnalysis, {5}, {{kR10, "F6E20F39"}}},
    {kAnalysis, {7}, {{kR14, "23CF5E40"}, {kR23, "5CFEA753"}}},
    {kAnalysis, {8, 30, 52}, {{kR10, "23CF5E40"}}},
    {kAnalysis, {45}, {{kR10, "85786D40"}}},
    {kAnalysis, {67}, {{kR10, "4D7E7240"}}},
    {kMaterialExtensions, {2}, {{kR14, "D8538C38"}}},
    {kObjectSpecs, {1}, {{kR10, "C9F56937"}}},
    {kObjectSpecs, {2}, {{kR14, "53805B39"}}},
    {kObjectSpecs, {10}, {{kR10, "F6FA9941"}}},
    {kCameras,
     {2},
     {{kR14, "F494223E"},
      {kR23, "78D46A4F"},
      {kR25, "56929953"},
      {kR26, "FD155456"},
      {kR29, "DD3E845E"},
      {kR30, "DED0DE5C"},
      {kR31, "00267E5E"}}},
    {kCameras, {3, 8, 9, 10, 11, 12, 13, 15, 17}, {{kR29, "01000000"}, {kR30, kNoDate}}},
    {kCameras, {4}, {{kR14, "F494223E"}, {kR23, "8A1A394E"}}},
    {kCameras, {5, 6, 7, 14, 16}, {{kR14, "F494223E"}}},
    {kShaders, {}, {{kR10, "20FF6E49"}}},
    {kNewScenes, {2}, {{kR13, "83204A3F"}, {kR14, "2E836140"}}},
    {kNewScenes, {3}, {{kR13, "75A8E03E"}, {kR16, "71120243"}}},
    {kSurfaces, {2}, {{kR10, "D310BF45"}}},
};
static_assert(std::ranges::is_sorted(kTypeDates, {}, [](const TypeDates& row) {
  return std::pair(row.catalog, row.IsOfOthers() ? std::numeric_limits<int>::max() : row.types.front());
}));

}  // namespace

std::string_view DateOfType(Catalog catalog, std::uint32_t index, Release release) {
  const TypeDates* row = std::ranges::lower_bound(kTypeDates, catalog, {}, &TypeDates::catalog);
  for (; row != std::end(kTypeDates) && row->catalog == catalog; ++row) {
    if (!row->IsOfOthers() && std::ranges::count(row->types, index) == 0) continue;
    const auto& dates = release < row->commonFrom
                            ? row->dates
                            : std::ranges::find(kCatalogDates, catalog, &CatalogDates::catalog)->dates;
    const std::string_view date = dates[release];
    return date.empty() ? kNoDate : date;
  }
  return kNoDate;
}

}  // namespace norvlumo
