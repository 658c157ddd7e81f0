// The property sets of a document: its summary, and the state of its links.
#include "norvlumo/containers/properties/property_sets.h"

#include <string>
#include <string_view>

#include "norvlumo/containers/name_list.h"
#include "norvlumo/containers/properties/property_containers.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/session/document.h"

using norvlumo::ByRelease;
using norvlumo::PropertySets;

namespace {

constexpr ByRelease<std::string_view> kBuildDate{
    {0, "10-17-2002.11.00"},  {7, "07-06-2006.20.00"},  {8, "06-20-2007.21.12"},  {9, "06-11-2008.20.00"},
    {10, "10-29-2009.20.00"}, {11, "04-14-2011.20.00"}, {12, "10-19-2011.20.00"}, {13, "10-18-2012.20.00"},
    {14, "01-15-2014.20.00"}, {15, "01-14-2015.21.30"}, {16, "10-09-2015.18.00"}, {17, "10-19-2016.20.00"},
    {18, "11-29-2017.20.00"}, {19, "10-11-2018.20.00"}, {20, "10-10-2019.20.00"}, {21, "04-09-2020.20.10"},
    {22, "10-14-2021.20.00"}};

std::string SaveVersion(int release) {
  return "<Version>5/<Version><Release>" + std::to_string(release + 10) +
         "/<Release><ServicePack>0/<ServicePack><BuildDate>" + std::string(kBuildDate[release]) +
         "/<BuildDate>";
}
std::string SaveVersionWithHotFix(int release) { return SaveVersion(release) + "<HotFix>0/<HotFix>"; }

// Release index 7 can be read by the release before it.
std::string OldestReader(int release) {
  return "CATIAV5R" + std::to_string(release == 7 ? 16 : release + 10);
}

// Up to release index 6.
void WriteShortSummary(PropertySets& sets, int release) {
  sets.Set("CATSummaryInformation", 4);
  sets.Text("CATPDMPersistence", "File");
  sets.Text("CATBuildLevel", kBuildDate[release]);
  sets.Text("MinimalVersionToRead", OldestReader(release));
  sets.Text("LastSaveVersion", SaveVersion(release));
}

void WriteSummary(PropertySets& sets, int release, bool isPart) {
  // The release in which the document was first saved: missing in the earliest ones, and standing last, as
  // that of release index 14, in some.
  const bool first = isPart ? release >= 10 : release >= 11;
  const bool last = release >= 15 && release <= 17;
  sets.Set("CATSummaryInformation", first ? 7 : 6);
  if (first && !last) sets.Text("FirstStreamed", SaveVersionWithHotFix(release));
  sets.Text("LastSaveVersion", SaveVersionWithHotFix(release));
  sets.Text("MinimalVersionToRead", OldestReader(release));
  sets.Text("CATBuildLevel", kBuildDate[release]);
  sets.Text("CATPDMPersistence", "File");
  sets.Number("OMBDoc_0002", 0);
  sets.Number("OMBDocument_0001", norvlumo::CurrentTimeStamp());
  if (last) sets.Text("FirstStreamed", SaveVersionWithHotFix(14));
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
  const int release = document.releaseIndex;
  // Release index 9 counts a third set that only later ones write.
  PropertySets sets(release < 9 ? 2 : 3);
  if (release < 7) {
    WriteShortSummary(sets, release);
  } else {
    WriteSummary(sets, release, document.IsPart());
  }
  sets.EmptySet("CATPreview");
  if (release >= 10) WriteLinkInformation(sets, document.IsPart());
  AddStream(std::string(norvlumo::kPropertySets), sets.Take());
  document.AddPropertyContainer(norvlumo::kPropertySetsContainer, *this);
  return 0;
}
