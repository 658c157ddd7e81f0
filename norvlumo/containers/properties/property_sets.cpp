// The property sets of a document: its summary, and the state of its links.
#include "norvlumo/containers/properties/property_sets.h"

#include <string>
#include <string_view>

#include "norvlumo/containers/name_list.h"
#include "norvlumo/containers/properties/property_containers.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/session/document.h"

using norvlumo::ForEachRelease;
using norvlumo::PropertySets;
using namespace norvlumo::releases;

namespace {

constexpr ForEachRelease<std::string_view> kBuildDate{
    {kR10, "10-17-2002.11.00"}, {kR11, "10-17-2002.11.00"}, {kR12, "10-17-2002.11.00"},
    {kR13, "10-17-2002.11.00"}, {kR14, "10-17-2002.11.00"}, {kR15, "10-17-2002.11.00"},
    {kR16, "10-17-2002.11.00"}, {kR17, "07-06-2006.20.00"}, {kR18, "06-20-2007.21.12"},
    {kR19, "06-11-2008.20.00"}, {kR20, "10-29-2009.20.00"}, {kR21, "04-14-2011.20.00"},
    {kR22, "10-19-2011.20.00"}, {kR23, "10-18-2012.20.00"}, {kR24, "01-15-2014.20.00"},
    {kR25, "01-14-2015.21.30"}, {kR26, "10-09-2015.18.00"}, {kR27, "10-19-2016.20.00"},
    {kR28, "11-29-2017.20.00"}, {kR29, "10-11-2018.20.00"}, {kR30, "10-10-2019.20.00"},
    {kR31, "04-09-2020.20.10"}, {kR32, "10-14-2021.20.00"}};

std::string SaveVersion(Release release) {
  return "<Version>5/<Version><Release>" + std::to_string(Number(release)) +
         "/<Release><ServicePack>0/<ServicePack><BuildDate>" + std::string(kBuildDate[release]) +
         "/<BuildDate>";
}
std::string SaveVersionWithHotFix(Release release) { return SaveVersion(release) + "<HotFix>0/<HotFix>"; }

// V5R17 can be read by the release before it.
std::string OldestReader(Release release) {
  return "CATIAV5R" + std::to_string(Number(release == kR17 ? kR16 : release));
}

// Up to V5R16.
void WriteShortSummary(PropertySets& sets, Release release) {
  sets.Set("CATSummaryInformation", 4);
  sets.Text("CATPDMPersistence", "File");
  sets.Text("CATBuildLevel", kBuildDate[release]);
  sets.Text("MinimalVersionToRead", OldestReader(release));
  sets.Text("LastSaveVersion", SaveVersion(release));
}

void WriteSummary(PropertySets& sets, Release release, bool isPart, std::uint32_t savedAt) {
  // The release in which the document was first saved: missing in the earliest ones, and standing last, as
  // that of V5R24, in some.
  const bool first = isPart ? release >= kR20 : release >= kR21;
  const bool last = release >= kR25 && release <= kR27;
  sets.Set("CATSummaryInformation", first ? 7 : 6);
  if (first && !last) sets.Text("FirstStreamed", SaveVersionWithHotFix(release));
  sets.Text("LastSaveVersion", SaveVersionWithHotFix(release));
  sets.Text("MinimalVersionToRead", OldestReader(release));
  sets.Text("CATBuildLevel", kBuildDate[release]);
  sets.Text("CATPDMPersistence", "File");
  sets.Number("OMBDoc_0002", 0);
  sets.Number("OMBDocument_0001", savedAt);
  if (last) sets.Text("FirstStreamed", SaveVersionWithHotFix(kR24));
}

void WriteLinkInformation(PropertySets& sets, bool isPart) {
  sets.Set("CATContainerLinksUpdateInformation", 3);
  if (isPart) {
    sets.Texts("CATContainersForLinksNotUpdated",
               {"AppliCont", "CATCompoundCont", "CGMGeom", "CATMFBRP", "CATSeeBodyCont",
                "CATBRepModeContainer", "CATStdCont", "CATCGRCont"});
  } else {
    sets.Texts("CATContainersForLinksNotUpdated", {"CATCompoundCont"});
  }
  sets.Short("NbCATContainersForLinksNotUpdated", isPart ? 8 : 1);
  sets.Short("NbCATContainersForLinksUpdatedWithErrors", 0);
}

}  // namespace

int CCatPropertySets::Write(CCatiaV5File& document) {
  const Release release = document.release;
  // V5R19 counts a third set that only later ones write.
  PropertySets sets(release < kR19 ? 2 : 3);
  if (release < kR17) {
    WriteShortSummary(sets, release);
  } else {
    WriteSummary(sets, release, document.IsPart(), document.identity.SavedAt());
  }
  sets.EmptySet("CATPreview");
  if (release >= kR20) WriteLinkInformation(sets, document.IsPart());
  AddStream(std::string(norvlumo::kPropertySets), sets.Take());
  document.AddPropertyContainer(norvlumo::kPropertySetsContainer, *this);
  return 0;
}
