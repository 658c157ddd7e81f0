// What the structure of a product shares with the one that a part carries: the definitions of their types,
// their catalog manager, and how they take the properties that a host gives.
#pragma once

#include <span>
#include <string_view>

#include "norvlumo/api/values/properties.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {
namespace product_types {

inline constexpr ByRelease<std::string_view> kProduct{
    {0,
     "2E000000110309DC64110000011835DC4AA7000000010700000005000902000000000C000000000000000000000400000000"},
    {13,
     "3B000000110309DC64110000011835DC4AA700000001140000001200021009DC64110000011835DC4AA700000004000C"
     "000000000000000000000434DF2345"}};
inline constexpr ByRelease<std::string_view> kBag{
    {0,
     "2E000000110309DC64110000011835DC4AA7000000010700000005000916000000000C000000000000000000000400000000"},
    {13,
     "3B000000110309DC64110000011835DC4AA700000001140000001200021080A2BF3D0000594137721378000C5B7E000C"
     "000000000000000000000478137237"}};
inline constexpr ByRelease<std::string_view> kShape{
    {0,
     "2E000000110309DC64110000011835DC4AA7000000010700000005000917000000000C000000000000000000000400000000"},
    {13,
     "3B000000110309DC64110000011835DC4AA700000001140000001200021080A2BF3D0000594137721378000C99C3000C"
     "00000000000000000000048EAD9943"}};
inline constexpr ByRelease<std::string_view> kBomManager{
    {0,
     "2E000000110309DC64110000011835DC4AA7000000010700000005000918000000000C000000000000000000000400000000"},
    {13,
     "3B000000110309DC64110000011835DC4AA7000000011400000012000210809BF5310000537137CA4E73000C696A000C"
     "0000000000000000000004734ECA37"}};
inline constexpr ByRelease<std::string_view> kParameterSet{
    {0,
     "2E00000011038086F01C00006EF135DAEBC0000B71B707000000050009B1000000000C0000000000000000000004E53F5D37"},
    {13,
     "3B00000011038086F01C00006EF135DAEBC0000B71B7140000001200021011EAD4E400000F70452BC6F7000000"
     "56000C000000000000000000000400000000"}};
inline constexpr ByRelease<std::string_view> kGeometry{
    {0,
     "2E000000110309DC64110000011835DC4AA7000000010700000005000905000000000C0000000000000000000004C14ADC35"},
    {13,
     "3B000000110309DC64110000011835DC4AA700000001140000001200021009DC64110000011835DC4AA7000000"
     "07000C000000000000000000000434DF2345"}};

}  // namespace product_types

inline void FillProductCatalogManager(SpecEntry& manager, std::string_view linksTypeCode, int releaseIndex) {
  manager.object.referenceFlag = 0x81;
  manager.object.AddAttribute("catalogLinks", linksTypeCode,
                              releaseIndex < 7 ? "858182E8016F83E8016F84E8016F85E8016FFE"
                                               : "858182E8016F8183E8016F8184E8016F8185E8016F81FE");
  manager.data.size = ByRelease<std::uint32_t>{{0, 222}, {7, 4}, {8, 1}}[releaseIndex];
  if (releaseIndex < 7) manager.data.firstHex = "04FEFE";
  manager.data.AddAttribute("CATCatalogManager", "FEFEFE").nameSpelling = SpecSpelling::kAlways;
}

inline std::span<const KvWAddedProperty> AddedProperties(const KvWFileProperties& properties) {
  if (properties.addedProperties == nullptr || properties.addedPropertyCount <= 0) return {};
  return {properties.addedProperties, static_cast<std::size_t>(properties.addedPropertyCount)};
}

// Null for an unknown source.
inline const char* SourceWord(const KvWFileProperties& properties) {
  return properties.source == KvW_MADE ? "made" : properties.source == KvW_BOUGHT ? "bought" : nullptr;
}

}  // namespace norvlumo
