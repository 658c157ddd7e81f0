#include "norvlumo/records/catalogs.h"

#include "norvlumo/format/by_release.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/feature_record.h"
#include "norvlumo/records/object_link.h"

namespace norvlumo {

std::string TypeDefinition(std::string_view catalog, std::uint32_t index, std::string_view mark) {
  return BareObjectLink(catalog, index, mark).erase(0, 2);  // its first byte is the object's reference flag
}

std::string IdentifiedTypeDefinition(std::string_view catalog, std::string_view identifier,
                                     std::string_view mark) {
  std::string definition = "3B0000001103";
  return definition.append(catalog)
      .append("1400000012000210")
      .append(identifier)
      .append("000C0000000000000000000004")
      .append(mark);
}

void MakeCatalogManager(SpecEntry& entry, Release release) {
  constexpr ByRelease<std::uint32_t> kDataSize{{kR10, kFirstOlderData}, {kR17, 4}, {kR18, 1}};
  entry.object.referenceFlag = SpecObjectRecord::kNoCatalogType;
  entry.data.size = kDataSize[release];
  entry.object.isManager = true;
  if (release < kR17) {
    entry.data.firstHex = "04FEFE";
    entry.data.AddHex(kCatalogManagerType, "FEFE");
  }
}

void WriteCatalogManager(const FeatureStream& target, std::span<const int> links) {
  FeatureRecord manager(target, {.name = "catalogManager",
                                 .className = kCatalogManagerType,
                                 .classKind = 1,
                                 .classFlags = 4,
                                 .objectClass = 20});
  manager.Attributes({{"catalogLinks", {0, "E018"}, FileLinksValue(links, target.release)}});
  MakeCatalogManager(manager.entry, target.release);
  manager.Append();
}

}  // namespace norvlumo
