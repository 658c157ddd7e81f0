#include "norvlumo/records/catalogs.h"

#include "norvlumo/format/by_release.h"
#include "norvlumo/records/object_link.h"

namespace norvlumo {

std::string TypeDefinition(std::string_view catalog, std::uint32_t index, std::string_view mark) {
  return BareObjectLink(catalog, index, mark).erase(0, 2);  // its first byte is the object's reference flag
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

}  // namespace norvlumo
