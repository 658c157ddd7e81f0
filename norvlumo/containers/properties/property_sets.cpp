// The property sets of a document: its summary, and the state of its links.
#include "norvlumo/containers/properties/property_sets.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/containers/document_containers.h"
#include "norvlumo/containers/properties/property_containers.h"
#include "norvlumo/containers/storage_tree.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/session/document.h"

using norvlumo::ForEachRelease;
using norvlumo::PropertySets;
using namespace norvlumo::releases;

namespace {

// One entry for each release from V5R10 to V5R32. The same text is written as "CATBuildLevel" and
// inside the save version, so the two agree.
constexpr ForEachRelease<std::string_view> kBuildDate{
    {kR10, "10-17-2002.11.00"}, {kR11, "07-23-2003.20.00"}, {kR12, "07-23-2003.20.00"},
    {kR13, "07-23-2003.20.00"}, {kR14, "07-28-2004.11.54"}, {kR15, "07-13-2005.18.00"},
    {kR16, "09-23-2005.19.30"}, {kR17, "07-06-2006.20.00"}, {kR18, "06-20-2007.21.12"},
    {kR19, "06-11-2008.20.00"}, {kR20, "10-29-2009.20.00"}, {kR21, "04-14-2011.20.00"},
    {kR22, "10-19-2011.20.00"}, {kR23, "10-18-2012.20.00"}, {kR24, "01-15-2014.20.00"},
    {kR25, "01-14-2015.21.30"}, {kR26, "10-09-2015.18.00"}, {kR27, "10-19-2016.20.00"},
    {kR28, "11-29-2017.20.00"}, {kR29, "10-11-2018.20.00"}, {kR30, "10-10-2019.20.00"},
    {kR31, "04-09-2020.20.10"}, {kR32, "10-14-2021.20.00"}};

// Each value stands between two marks of the same name, the second with its slash before the
// bracket. Only the release number and the build date vary; the service pack is written as 0.
std::string SaveVersion(Release release) {
  return "<Version>5/<Version><Release>" + std::to_string(Number(release)) +
         "/<Release><ServicePack>0/<ServicePack><BuildDate>" + std::string(kBuildDate[release]) +
         "/<BuildDate>";
}
std::string SaveVersionWithHotFix(Release release) { return SaveVersion(release) + "<HotFix>0/<HotFix>"; }

// No release reads the documents of a later one, but V5R16 those of V5R17.
std::string OldestReader(Release release) {
  // V5R17 gives "CATIAV5R16", V5R18 gives "CATIAV5R18".
  return "CATIAV5R" + std::to_string(Number(release == kR17 ? kR16 : release));
}

// Up to V5R13.
void WriteShortSummary(PropertySets& sets, Release release) {
  // The count goes out before the properties and PropertySets does not check it, so it must equal
  // the number of calls that follow.
  sets.Set("CATSummaryInformation", 4);
  sets.Text("CATPDMPersistence", "File");
  sets.Text("CATBuildLevel", kBuildDate[release]);
  sets.Text("MinimalVersionToRead", OldestReader(release));
  sets.Text("LastSaveVersion", SaveVersion(release));
}

// The form from V5R14 on. It has other properties than the short one, in another order, and its
// versions include the hot fix.
void WriteSummary(PropertySets& sets, Release release, std::uint32_t savedAt) {
  const bool hasState = release >= kR17, hasFirstRelease = release >= kR19;
  // Five properties are common to all these releases. V5R14 to V5R16 write 5, V5R17 and V5R18
  // write 6, and later ones 7. A property added below must be counted here too.
  sets.Set("CATSummaryInformation", 5U + (hasState ? 1 : 0) + (hasFirstRelease ? 1 : 0));
  sets.Text("LastSaveVersion", SaveVersionWithHotFix(release));
  sets.Text("MinimalVersionToRead", OldestReader(release));
  sets.Text("CATBuildLevel", kBuildDate[release]);
  sets.Text("CATPDMPersistence", "File");
  if (hasState) sets.Number("OMBDoc_0002", 0);
  sets.Number("OMBDocument_0001", savedAt);
  // The same text as "LastSaveVersion", so the document is marked as first saved by the release
  // that writes it now.
  if (hasFirstRelease) sets.Text("FirstStreamed", SaveVersionWithHotFix(release));
}

// The containers that can link to no other document, since they have no spec stream.
std::vector<std::string_view> ContainersWithoutLinks(const CCatiaV5File& document) {
  // The order is the outermost container, the compound one, then each held container followed by
  // its inner ones. Those with a spec stream are passed over.
  std::vector<std::string_view> names;
  const auto add = [&](const norvlumo::ContainerClass& container) {
    if (!container.HasSpecStream()) names.push_back(container.type);
  };
  add(document.OutermostContainer());
  add(norvlumo::part_containers::kCompound);  // every document has one of its class
  for (const norvlumo::HeldContainer* held : norvlumo::ContainersOf(document)) {
    add(held->container);
    std::ranges::for_each(held->inner, add);
  }
  return names;
}

void WriteLinkInformation(PropertySets& sets, const CCatiaV5File& document) {
  const std::vector<std::string_view> containers = ContainersWithoutLinks(document);
  sets.Set("CATContainerLinksUpdateInformation", 3);
  sets.Texts("CATContainersForLinksNotUpdated", containers);
  // Repeats the length of the list above as a u16, so both must come from the same vector.
  sets.Short("NbCATContainersForLinksNotUpdated", static_cast<std::uint16_t>(containers.size()));
  sets.Short("NbCATContainersForLinksUpdatedWithErrors", 0);
}

}  // namespace

int CCatPropertySets::Write(CCatiaV5File& document) {
  const Release release = document.release;
  const bool hasLinkInformation = release >= kR19;
  // The summary and the preview are there for every release, the link information from V5R19 on.
  // The number of sets is written at once and must match the sets added below.
  PropertySets sets(hasLinkInformation ? 3 : 2);
  if (release < kR14) {
    WriteShortSummary(sets, release);
  } else {
    WriteSummary(sets, release, document.identity.SavedAt());
  }
  // Only the name is written, without a count of properties. The next set or the end of the stream
  // follows directly, so no property may be added here.
  sets.EmptySet("CATPreview");
  if (hasLinkInformation) WriteLinkInformation(sets, document);
  AddStream(std::string(norvlumo::kPropertySets), sets.Take());
  document.AddPropertyContainer(norvlumo::kPropertySetsContainer, *this);
  return 0;
}
