#include "norvlumo/format/type_table.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace norvlumo {
namespace {

using namespace catalogs;

static_assert(std::ranges::is_sorted(kCatalogTypes, std::ranges::less_equal(), [](const CatalogType& type) {
  return std::pair(type.catalog, type.index);
}));

// Where a catalog numbers its types in the order of their indexes.
struct TypeRun {
  Catalog catalog;
  std::uint32_t firstIndex;
  std::uint32_t lastIndex;
  TypeIdentifier identifier;  // of the first; no third word where the types differ in it
};
constexpr TypeRun kTypeRuns[] = {
    {kHybridShape, 4, 4, {0x809BE825, 0x0000584B, 0x36FA40D9, 0x00011468}},
    {kHybridShape, 5, 5, {0x809BE825, 0x0000584B, 0x36FA40D9, 0x0001164C}},
    {kHybridShape, 9, 9, {0x809BE825, 0x0000584B, 0x36FA40D9, 0x0001203D}},
    {kHybridShape, 10, 10, {0x809BE825, 0x0000584B, 0x36FA40D9, 0x000122E8}},
    {kHybridShape, 17, 17, {0x809BE825, 0x0000584B, 0x36FA40D9, 0x00013DA8}},
    {kHybridShape, 24, 24, {0x809BE825, 0x0000584B, 0x36FA40D9, 0x00016036}},
    {kHybridShape, 38, 38, {0x809BE825, 0x0000584B, 0x36FA40D9, 0x0001D2E1}},
    {kHybridShape, 40, 40, {0x809BE825, 0x0000584B, 0x36FA40D9, 0x0001DF59}},
    {kHybridShape, 156, 156, {0, 0x00000CB4, 0x3ECB698A, 0x0000038E}},
    {kHybridShape, 172, 172, {0, 0x00000920, 0x3F98D689, 0x000003DC}},
    {kAxisSystems, 2, 2, {0x8301432B, 0x000001B1, 0x39182133, 0x0000000B}},
    {kLiterals, 177, 177, {0x11EAD4E4, 0x00000F70, 0x452BC6F7, 0x00000056}},
    {kMaterial, 3, 9, {0x72227A98, 0x00000EAC, 0x46DBD814, 0x00000738}},
    {kBrepAccess, 2, 2, {0x808998C7, 0x00004E46, 0x364C0669, 0x000EFA40}},
    {kBrepAccess, 4, 4, {0x808998C7, 0x00004E46, 0x364C0669, 0x000F039B}},
    {kBrepAccess, 5, 5, {0x808998C7, 0x00004E46, 0x364C0669, 0x000F08E7}},
    {kBrepAccess, 8, 8, {0, 0x0000079C, 0x3FB8D025, 0x00000010}},
    {kMechanicalModeler, 4, 28, {0x09DC6411, 0x0000011E, 0x35DC47A1, 0x00000007}},
    {kMechanicalModeler, 29, 32, {0x09DC6411, 0x0000011E, 0, 0x00000020}},
    {kMechanicalModeler, 33, 74, {0x09DC6411, 0x0000011E, 0x35DC47A9, 0x00000024}},
    {kMechanicalModeler, 77, 77, {0x8089999B, 0x00006FEF, 0x371F4B22, 0x00094C66}},
    {kMechanicalModeler, 106, 106, {0, 0x000001BB, 0x3D999548, 0x000002C3}},
    {kPartDesign, 2, 51, {0x09DC6411, 0x000000E9, 0x35DC4993, 0x00000006}},
    {kProductModel, 2, 2, {0x09DC6411, 0x00000118, 0x35DC4AA7, 0x00000004}},
    {kProductModel, 5, 5, {0x09DC6411, 0x00000118, 0x35DC4AA7, 0x00000007}},
    {kProductModel, 14, 14, {0x09DC6411, 0x00000118, 0x35DC4AC1, 0x00000010}},
    {kProductModel, 19, 19, {0xC7194B40, 0x0000015A, 0x36C2A7CC, 0x00000005}},
    {kProductModel, 22, 22, {0x80A2BF3D, 0x00005941, 0x37721378, 0x000C5B7E}},
    {kProductModel, 23, 23, {0x80A2BF3D, 0x00005941, 0x37721378, 0x000C99C3}},
    {kProductModel, 24, 24, {0x809BF531, 0x00005371, 0x37CA4E73, 0x000C696A}},
    {kSketchElements, 8, 21, {0x09DC6411, 0x000000EB, 0x35DC481F, 0x0000000B}},
    {kSketchElements, 28, 31, {0xAC961790, 0x00000115, 0x36E7C847, 0x00000007}},
    {kSections, 2, 2, {0x80D1443E, 0x00002CFC, 0x3A65AB02, 0x00034915}},
    {kSections, 10, 10, {0x80D1443E, 0x00002CFC, 0x3A65AB08, 0x000A0ADA}},
    {kSections, 13, 13, {0x80D1443E, 0x00002CFC, 0x3A65AB09, 0x000E4224}},
    {kSections, 14, 14, {0x80D1443E, 0x00002CFC, 0x3A65AB09, 0x000E5E5D}},
    {kCloudEditor, 2, 2, {0, 0x00000A98, 0x49A6B3A0, 0x00000520}},
    {kDrafting, 2, 77, {0x5F9B5476, 0x000000DE, 0x35EFA7D3, 0x00000008}},
    {kDrafting, 111, 123, {0xC70FC9DC, 0x00000151, 0x3741210B, 0x00000024}},
    {kDrafting, 124, 146, {0x83012A55, 0x00000694, 0x39802EC8, 0x00000009}},
    {kDrafting, 193, 193, {0xA553C227, 0x00000F2F, 0x3D076492, 0x00000278}},
    {kAnalysis, 2, 2, {0x80926F31, 0x000007BD, 0x390FE2F6, 0x0009B063}},
    {kAnalysis, 3, 3, {0x80926F31, 0x000007BD, 0x390FE2F6, 0x0009F535}},
    {kAnalysis, 4, 4, {0x80926F31, 0x000007BD, 0x390FE2F6, 0x000A2C40}},
    {kAnalysis, 6, 6, {0x80926F31, 0x000007BD, 0x390FE2F6, 0x000A99F6}},
    {kAnalysis, 7, 7, {0x80926F31, 0x000007BD, 0x390FE2F6, 0x000ABE8E}},
    {kMaterialExtensions, 2, 2, {0x80A92355, 0x00001388, 0x388C53D9, 0x0001CD21}},
    {kObjectSpecs, 1, 1, {0xAC9606A2, 0x000001F5, 0x3769F5C9, 0x00000005}},
    {kObjectSpecs, 2, 2, {0x80B8DBB2, 0x00001272, 0x395B8053, 0x000CCA38}},
    {kCameras, 2, 2, {0xB341DCFB, 0x00000215, 0x3C614634, 0x0000001A}},
    {kCameras, 3, 4, {0, 0x00000668, 0x3E2294F4, 0x0000025E}},
    {kCameras, 5, 17, {0, 0x00000668, 0x3E2294F4, 0x00000261}},
    {kShaders, 3, 6, {0x722230EF, 0x00000C84, 0x4616601B, 0x00000021}},
    {kShaders, 10, 10, {0x722230EF, 0x00000E6C, 0x4750215C, 0x00000032}},
    {kShaders, 21, 21, {0x5E64758A, 0x00000A80, 0x496EFF20, 0x0000002C}},
    {kNewScenes, 2, 3, {0x47C7F87E, 0x000013C4, 0x3EE0A875, 0x00000009}},
    {kSurfaces, 2, 2, {0x79D3139B, 0x00001C7C, 0x45BF10D3, 0x00000021}},
};

}  // namespace

std::optional<int> FindTypeByNumbers(int catalog, std::uint32_t first, std::uint32_t second) {
  for (const CatalogType& type : CatalogTypes(catalog)) {
    if (type.first != 0 && type.first == first && type.second == second) return type.index;
  }
  for (const TypeRun& run : kTypeRuns) {
    const std::uint32_t index = run.firstIndex + (second - run.identifier[3]);
    if (run.catalog == catalog && run.identifier[1] == first && index >= run.firstIndex &&
        index <= run.lastIndex) {
      return static_cast<int>(index);
    }
  }
  return std::nullopt;
}

std::optional<TypeIdentifier> FindTypeIdentifier(Catalog catalog, std::uint32_t index) {
  for (const TypeRun& run : kTypeRuns) {
    if (run.catalog != catalog || index < run.firstIndex || index > run.lastIndex) continue;
    if (run.identifier[2] == 0) return std::nullopt;
    TypeIdentifier identifier = run.identifier;
    identifier[3] += index - run.firstIndex;
    return identifier;
  }
  return std::nullopt;
}

}  // namespace norvlumo
