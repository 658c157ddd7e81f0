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
#include <string>
#include <string_view>

#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/catalogs.h"

using norvlumo::BodyKind;
using norvlumo::ByRelease;
using norvlumo::FeatureKind;
using norvlumo::FeatureRecord;
using norvlumo::FeatureType;
using norvlumo::InternalSetCodes;
using norvlumo::kPartCatalog;
using norvlumo::kShapeCatalog;
using namespace norvlumo::releases;

namespace {

constexpr FeatureKind kCatalogManager{.name = "catalogManager",
                                      .typeCode = "D848",
                                      .className = "CATCatalogManager",
                                      .classKind = 1,
                                      .classFlags = 4,
                                      .objectClass = 20};

constexpr FeatureType kRootType{
    "CATPart1",
    kPartCatalog,
    {{kR10,
      "2E000000110309DC64110000011E35DC47A1000000010700000005000904000000000C000000000000000000000400000000"},
     {kR23,
      "3B000000110309DC64110000011E35DC47A100000001140000001200021009DC64110000011E35DC47A100000007000C"
      "0000000000000000000004F9D23248"}}};
constexpr FeatureKind kRoot{
    .name = "Part1", .typeCode = "808D2A0000", .className = "MechanicalPart", .type = kRootType};

constexpr FeatureType kInternalSetType{
    "GSMInternal",
    kShapeCatalog,
    {{kR10,
      "2E0000001103809BE8250000584B36FA40D80008119E0700000005000909000000000C000000000000000000000400000000"},
     {kR23,
      "3B0000001103809BE8250000584B36FA40D80008119E1400000012000210809BE8250000584B36FA40D90001203D000C"
      "00000000000000000000044F640742"}}};
constexpr FeatureKind kInternalSet{.name = "GSMInternal",
                                   .className = "GSMInternal",
                                   .classFlags = 8,
                                   .objectClass = 1,
                                   .type = kInternalSetType};

constexpr FeatureType kDefaultValuesBagType{
    "DefaultValuesBag",
    kPartCatalog,
    {{kR10,
      "2E000000110309DC64110000011E35DC47A1000000010700000005000944000000000C000000000000000000000400000000"},
     {kR23,
      "3B000000110309DC64110000011E35DC47A100000001140000001200021009DC64110000011E35DC47A900000047000C"
      "0000000000000000000004A947DC35"}}};
constexpr FeatureKind kDefaultValuesBag{.name = "DefaultValuesBag",
                                        .typeCode = "802D2A0000",
                                        .className = "DefaultValuesBag",
                                        .classFlags = 12,
                                        .objectClass = 21,
                                        .type = kDefaultValuesBagType};

constexpr FeatureType kPlaneType{
    "xyzplane",
    kShapeCatalog,
    {{kR10,
      "2E0000001103809BE8250000584B36FA40D80008119E0700000005000928000000000C000000000000000000000400000000"},
     {kR23,
      "3B0000001103809BE8250000584B36FA40D80008119E1400000012000210809BE8250000584B36FA40D90001DF59000C000000"
      "0000000000000004D940FA36"}}};

struct PlaneCodes {
  std::string_view name;
  std::string_view typeCode;
  // Types of attributes.
  std::string_view type;
  std::string_view typeObject;
  ByRelease<std::string_view> position;
  std::string_view visuGraph;
  ByRelease<std::string_view> newActivity;
  std::string_view noModify;
  InternalSetCodes internalSet;
};

constexpr PlaneCodes kXYPlane{.name = "xy-plane",
                              .typeCode = "80312A0000",
                              .type = "E0A8E8D41C",
                              .typeObject = "80302A0000E8D41A",
                              .position = {{kR10, "81E9F40704"}},
                              .visuGraph = "E0ABE8C01C",
                              .newActivity = {{kR10, "D76DE9D40804"}},
                              .noModify = "E0ADE8C01C",
                              .internalSet = {"80302A0000", "8015234749", "801A67598F", "E0A5", "E0A7"}};
constexpr PlaneCodes kYZPlane{.name = "yz-plane",
                              .typeCode = "80332A0000",
                              .type = "E0B3E8D41C",
                              .typeObject = "80322A0000E8D41A",
                              .position = {{kR10, "81E9F40704"}},
                              .visuGraph = "E0B6E8C01C",
                              .newActivity = {{kR10, "D76DE9D40804"}},
                              .noModify = "E0B8E8C01C",
                              .internalSet = {"80322A0000", "8015234749", "801C67598F", "E0B0", "E0B2"}};
constexpr PlaneCodes kZXPlane{.name = "zx-plane",
                              .typeCode = "80352A0000",
                              .type = "E0BEE8D41C",
                              .typeObject = "80342A0000E8D41A",
                              .position = {{kR10, "81E9F40704"}, {kR17, "81E9D41704"}},
                              .visuGraph = "E0C1E8C01C",
                              .newActivity = {{kR10, "D76DE9D40804"}, {kR17, "D76DE9F40704"}},
                              .noModify = "E0C3E8C01C",
                              .internalSet = {"80342A0000", "8015234749", "801E67598F", "E0BB", "E0BD"}};

// An absent reference and, up to V5R16, the end of a data part without attributes.
constexpr ByRelease<std::string_view> kNoReference{{kR10, "FEFE"}, {kR17, "FE"}};

void CreatePlane(CCatV5Part& part, const PlaneCodes& codes) {
  const Release release = part.release;
  FeatureRecord plane(part, {.name = codes.name,
                             .typeCode = codes.typeCode,
                             .className = "GSMPlane",
                             .objectClass = 16,
                             .type = kPlaneType});
  plane.Identify();
  plane.Attributes({{"Type", codes.type, "9FFE"},
                    {"TypeObject", codes.typeObject, "FEFE"},
                    {"Position", codes.position[release], "FEFE"}});
  if (release < kR17) plane.Attributes({{"VisuGraph", codes.visuGraph, "8001000010FE"}});
  plane.Attributes({{"Activity", "D76BE9D41704", "FEFE"},
                    {"NewActivity", codes.newActivity[release], "FEFE"},
                    {"NO_MODIFY", codes.noModify, "FEFE"},
                    {"FromExternalSpecification", "D4CAE9D41A04", "FEFEFE"}});
  plane.entry.data.size = release < kR18 ? 36 : norvlumo::kOwnedData;
  plane.entry.data.firstHex = "8383";
  plane.DataAttributes({{"TypeObject", norvlumo::EncodeInteger(plane.number + 1) + "FE"}});
  plane.entry.AddValue("FromArtToShape", "8382");
  plane.entry.AddValue("VPGlobal", "8EE9840100");
  const int number = plane.Append();
  part.AppendRootFeature(number, codes.typeCode);
  part.CreateInternalGeometricalSet(number, codes.internalSet);
}

}  // namespace

void CCatV5Part::BuildDefaultSpecTree() {
  CreateCatalogManager();
  CreatePartRoot();
  CreateXYPlane();
  CreateYZPlane();
  CreateZXPlane();
  const int mainBody = CreateMainBody();
  CreateDefaultValuesBag();
  CreateMechanicalPartProperties();
  CreateVolumeLiteral();
  CreateAreaLiteral();
  CreateMassLiteral();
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

void CCatV5Part::CreateCatalogManager() {
  FeatureRecord manager(*this, kCatalogManager);
  manager.Identify();
  manager.Attributes({{"catalogLinks", "80171A0000E8E018"}});  // for UpdateCatalogLinks
  // From here on the first object of a stream ends with an identifier of its own, which counts.
  if (release >= kR21) NextSequenceNumber(1);
  norvlumo::MakeCatalogManager(manager.entry, release);
  manager.Append();
}

void CCatV5Part::CreatePartRoot() {
  FeatureRecord root(*this, kRoot, "CATPart1");
  root.Identify();
  root.Attributes({{"_FtrList", "808C2A0000E8F41A", "FEFE"},
                   {"_PartProperties", "E0F2E8C017", "FEFE"},
                   {"_DefaultValuesObject", "E0E7E8C017", "FEFE"},
                   {"_ReferencePlanes", "E0C9E8E017", "FEFE"},
                   {"CurrentFeature", "E0CFE8C017", "FEFE"},
                   {"MainTool", "E0CEE8C017", "FEFE", "MechanicalTool"},
                   {"ExternalPartInputs", "D498E9F41704", "FEFEFE"}});
  root.entry.data.size = release < kR18 ? 16 : norvlumo::kRootData;
  root.entry.data.firstHex = release < kR18 ? "FE" : root.TypeNumber();
  root.DataAttributes({{"_FtrList", "81"},  // for AppendRootFeature
                       {"_PartProperties", "8C"},
                       {"_DefaultValuesObject", "8B"},
                       {"_ReferencePlanes", "8481", release < kR17 ? "848688" : "848186818881"},
                       {"CurrentFeature", "8A"},
                       {"MainTool", "8AFE"}});
  root.Append();
}

void CCatV5Part::CreateXYPlane() { CreatePlane(*this, kXYPlane); }
void CCatV5Part::CreateYZPlane() { CreatePlane(*this, kYZPlane); }
void CCatV5Part::CreateZXPlane() { CreatePlane(*this, kZXPlane); }

void CCatV5Part::CreateInternalGeometricalSet(int feature, const InternalSetCodes& codes) {
  const std::string component = std::string(codes.component) + "E8E01A";
  const std::string algorithm = std::string(codes.algorithmConfiguration) + "E8E00A";
  FeatureRecord set(*this, kInternalSet);
  set.entry.object.typeCode = codes.typeCode;
  set.entry.object.rootMark = 1;
  set.Identify(codes.stamp, codes.stamp, codes.objectId);
  set.Attributes({{"Component", component, "FEFE"}, {"_AlgorithmConfiguration", algorithm, "FEFEFE"}});
  set.entry.data.size = release < kR18 ? 52 : norvlumo::kOwnedData;
  set.entry.data.firstHex = release < kR18 ? EncodeInteger(feature).append(kNoReference[release])
                                           : set.TypeNumber() + EncodeInteger(feature);
  set.Append();
}

void CCatV5Part::CreateDefaultValuesBag() {
  FeatureRecord bag(*this, kDefaultValuesBag);
  bag.Identify("80FE724749", "8015234749", "802367598F");
  bag.entry.object.extraHex = "80FFFFFFFF";
  if (release < kR17) bag.entry.object.dataBlock += "FE";  // no attributes
  bag.entry.data.size = release < kR18 ? 80 : norvlumo::kRootData;
  bag.entry.data.firstHex = release < kR18 ? std::string(kNoReference[release]) : bag.TypeNumber();
  bag.Append();
}
