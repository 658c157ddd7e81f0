// The features that every part holds from the start, the first objects of its main spec stream:
//
//    1 catalogManager
//    2 Part1, the root
//    3 xy-plane, 5 yz-plane, 7 zx-plane, each followed by its internal geometrical set
//    9 the main body
//   10 DefaultValuesBag
//   11 MechanicalPartProperties with 12 Volume, 13 WetArea, 14 Mass
//   15 a geometrical set, when the host asked for one as the first body
//
// They refer to each other by these numbers.
#include <string_view>

#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/catalog_manager.h"

using norvlumo::BodyKind;
using norvlumo::FeatureKind;
using norvlumo::FeatureRecord;
using norvlumo::IntegerValue;
using namespace norvlumo::attribute_forms;
using namespace norvlumo::releases;

namespace {

constexpr FeatureKind kRoot{.name = "Part1",
                            .className = "MechanicalPart",
                            .type = {norvlumo::catalogs::kMechanicalModeler, "MechanicalPart"}};

constexpr FeatureKind kInternalSet{.name = "GSMInternal",
                                   .className = "GSMInternal",
                                   .classFlags = norvlumo::kNumbered,
                                   .objectClass = 1,
                                   .type = {norvlumo::catalogs::kHybridShape, "GSMInternal"}};

constexpr FeatureKind kDefaultValuesBag{.name = "DefaultValuesBag",
                                        .className = "DefaultValuesBag",
                                        .classFlags = norvlumo::kNumbered | norvlumo::kUnused,
                                        .objectClass = 21,
                                        .type = {norvlumo::catalogs::kMechanicalModeler, "DefaultValuesBag"}};

constexpr int kDefaultValuesNumber = 10, kPropertiesNumber = 11;

void CreatePlane(CCatV5Part& part, std::string_view name) {
  const Release release = part.release;
  FeatureRecord plane(
      part, {.name = name, .className = "GSMPlane", .objectClass = 16, .type = norvlumo::kPlaneType});
  plane.Attributes({{"Type", {1, kSource | kInteger}, IntegerValue(30)},
                    {"TypeObject", {0, kSource | kComponent}},
                    {"Position", {0, kList | kSource | kReal | kUnset}}});
  if (release < kR17) plane.Attributes({{"VisuGraph", {2, kInteger}, IntegerValue(0x10000001)}});
  plane.Attributes({{"Activity", {1643, kSource | kReference | kUnset}},
                    {"NewActivity", {1645, kSource | kBoolean | kUnset}},
                    {"NO_MODIFY", {0, kInteger}},
                    {"FromExternalSpecification", {970, kSource | kComponent | kUnset}}});
  if (release < kR18) {
    plane.SetOwner(norvlumo::kPartRoot);
  } else {
    plane.SetLiteralOwner(norvlumo::kPartRoot);
  }
  plane.entry.data.Link("TypeObject", plane.number + 1);
  plane.entry.AddValue("FromArtToShape", "8382");
  plane.entry.AddValue("VPGlobal", "8EE9840100");
  const int number = plane.Append();
  part.AppendRootFeature(number);
  part.CreateInternalGeometricalSet(number);
}

}  // namespace

void CCatV5Part::BuildDefaultSpecTree() {
  norvlumo::WriteCatalogManager(*this, {});  // for UpdateCatalogLinks
  CreatePartRoot();
  for (const std::string_view plane : {"xy-plane", "yz-plane", "zx-plane"}) CreatePlane(*this, plane);
  const int mainBody = CreateMainBody();
  CreateDefaultValuesBag();
  CreateMechanicalPartProperties();
  currentBody = 1;
  currentSolidFeature = mainBody;
  if (mainBodyKind == BodyKind::kGeometricalSet) {
    CreateGeometricalSet(mainBodyProperties, 0, 0, false);
    currentBody = 2;
  } else if (mainBodyKind == BodyKind::kOrderedGeometricalSet) {
    CreateGeometricalSet(mainBodyProperties, mainBody, 0, true);
    currentBody = 2;
  }
}

void CCatV5Part::CreatePartRoot() {
  FeatureRecord root(*this, kRoot);
  root.Attributes({{"_FtrList", {0, kList | kSource | kComponent}},
                   {"_PartProperties", {1, kReference}},
                   {"_DefaultValuesObject", {1, kReference}},
                   {"_ReferencePlanes", {3, kList | kReference}},
                   {"CurrentFeature", {3, kReference}},
                   {"MainTool", {1, kReference}, kNoValue, "MechanicalTool"},
                   {"ExternalPartInputs", {920, kList | kSource | kReference | kUnset}}});
  root.SetNoOwner();
  SpecDataRecord& data = root.entry.data;
  data.Link("_FtrList", std::vector<int>());  // for AppendRootFeature
  data.Link("_PartProperties", kPropertiesNumber);
  data.Link("_DefaultValuesObject", kDefaultValuesNumber);
  data.Link("_ReferencePlanes", std::vector(std::begin(norvlumo::kPlanes), std::end(norvlumo::kPlanes)));
  data.Link("CurrentFeature", norvlumo::kMainBody);
  data.Link("MainTool", norvlumo::kMainBody);
  root.Append();
}

void CCatV5Part::CreateInternalGeometricalSet(int feature) {
  FeatureRecord set(*this, kInternalSet);
  set.entry.object.instanceNumber = 1;
  set.Attributes({{"Component", {0, kList | kComponent}}, {"_AlgorithmConfiguration", {1, kList | kByte}}});
  set.SetLiteralOwner(feature);
  set.Append();
}

void CCatV5Part::CreateDefaultValuesBag() {
  FeatureRecord bag(*this, kDefaultValuesBag);
  bag.entry.object.instanceNumber = SpecObjectRecord::kUncounted;
  if (release < kR12) bag.Attributes({{"CreationRelease", {1, kInteger}, IntegerValue(Number(release))}});
  bag.SetNoOwner();
  bag.Append();
}
