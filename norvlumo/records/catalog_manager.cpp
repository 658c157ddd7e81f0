#include "norvlumo/records/catalog_manager.h"

#include "norvlumo/format/by_release.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/feature_record.h"

namespace norvlumo {

void MakeCatalogManager(SpecEntry& entry, Release release) {
  constexpr ByRelease<std::uint32_t> kDataSize{
      {kR10, kFirstOlderData}, {kR17, kWithOwner}, {kR18, kTypeByName}};
  entry.data.size = kDataSize[release];
  entry.object.isManager = true;
  if (release < kR17) {
    entry.data.firstHex = "04FEFE";
    entry.data.AddHex(kCatalogManagerType, "FEFE");
  }
}

void WriteCatalogManager(const FeatureStream& target, const std::vector<Catalog>& listed) {
  const std::vector<int> links = target.links.List(target.stream, listed, target.release);
  FeatureRecord manager(target, {.name = "catalogManager",
                                 .className = kCatalogManagerType,
                                 .classKind = 1,
                                 .classFlags = kUnused,
                                 .objectClass = 20});
  manager.Attributes({{"catalogLinks", {0, kList | kLink}, FileLinksValue(links, target.release)}});
  MakeCatalogManager(manager.entry, target.release);
  manager.Append();
}

}  // namespace norvlumo
