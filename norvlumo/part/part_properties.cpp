// Volume, wetted area and mass of a part, objects 11 to 14 of its main spec stream. The part writes them as
// 0; whoever opens it computes them.
#include <string_view>

#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"

using norvlumo::ByRelease;
using norvlumo::FeatureKind;
using norvlumo::FeatureRecord;

namespace {

constexpr FeatureKind kProperties{
    .name = "MechanicalPartProperties",
    .typeCode = "802F2A0000",
    .className = "MechanicalPartProperties",
    .objectClass = 16,
    .type = {"MechanicalPartProperties",
             norvlumo::kPartCatalog,
             {{0,
               "2E000000110309DC64110000011E35DC47A1000000010700000005000945000000000C00000000000000000000040"
               "0000000"},
              {13,
               "3B000000110309DC64110000011E35DC47A100000001140000001200021009DC64110000011E35DC47A9000000480"
               "00C0000000000000000000004A947DC35"}}}};

constexpr FeatureKind kVolume{.kind = norvlumo::ObjectKind::kLiteral,
                              .name = "Volume",
                              .className = "VOLUME",
                              .classFlags = 4,
                              .objectClass = 4,
                              .type = {"Volume",
                                       norvlumo::kLiteralCatalog,
                                       {{0,
                                         "2E00000011038086F01C00006EF135DAEBC0000B71B7070000000500094F0000000"
                                         "00C000000000000000000000400000000"},
                                        {13,
                                         "3B00000011038086F01C00006EF135DAEBC0000B71B7140000001200021011EAD4E"
                                         "400000F70452BC6F70000003B000C000000000000000000000400000000"}}}};

constexpr FeatureKind kWetArea{.kind = norvlumo::ObjectKind::kLiteral,
                               .name = "WetArea",
                               .className = "AREA",
                               .classFlags = 4,
                               .objectClass = 4,
                               .type = {"WetArea",
                                        norvlumo::kLiteralCatalog,
                                        {{0,
                                          "2E00000011038086F01C00006EF135DAEBC0000B71B70700000005000959000000"
                                          "000C000000000000000000000400000000"},
                                         {13,
                                          "3B00000011038086F01C00006EF135DAEBC0000B71B7140000001200021011EAD4"
                                          "E400000F70452BC6F70000003D000C000000000000000000000400000000"}}}};

constexpr FeatureKind kMass{.kind = norvlumo::ObjectKind::kLiteral,
                            .name = "Mass",
                            .className = "MASS",
                            .classFlags = 4,
                            .objectClass = 4,
                            .type = {"Mass",
                                     norvlumo::kLiteralCatalog,
                                     {{0,
                                       "2E00000011038086F01C00006EF135DAEBC0000B71B70700000005000948000000000"
                                       "C000000000000000000000400000000"},
                                      {13,
                                       "3B00000011038086F01C00006EF135DAEBC0000B71B7140000001200021011EAD4E40"
                                       "0000F70452BC6F70000003A000C000000000000000000000400000000"}}}};

// Owner is object 11, the properties.
constexpr ByRelease<std::string_view> kOwner{{0, "8C83FE"}, {7, "8C83"}, {8, "8C"}};

void CreateProperty(CCatV5Part& part, const FeatureKind& kind, std::string_view objectId,
                    std::uint32_t olderType) {
  const int release = part.releaseIndex;
  FeatureRecord property(part, kind);
  property.Identify("81", "81", objectId);
  SpecLiteral& literal = *property.entry.object.literal;
  literal.hex = release < 7 ? "FE829681" : "829681";
  literal.typeName = kind.className;
  literal.real = 0;
  property.entry.data.size = release < 8 ? olderType : 18;
  if (release >= 8) property.entry.data.firstHex = property.TypeNumber();
  property.entry.data.firstHex += kOwner[release];
  property.Append();
}

}  // namespace

void CCatV5Part::CreateMechanicalPartProperties() {
  // The main body, as its own record names its type.
  const std::string_view mainBody = specStreams.main.Find(9)->object.typeCode;
  const std::string resultIn = releaseIndex < 7 ? "E0F0E8D417" : std::string(mainBody) + "E8D417";

  FeatureRecord properties(*this, kProperties);
  if (HasHybridDesign() && releaseIndex >= 9) properties.entry.object.typeCode = "8052690000";
  properties.Identify();
  properties.Attributes({{"_FtrList", "E0EEE8E01A", "FEFE"},
                         {"WetArea", "E0EAE8C817", "FEFE"},
                         {"ResultIN", resultIn, "FEFE"},
                         {"Volume", "E0E9E8C817", "FEFE"},
                         {"Density", "81E9D41704", "FEFE"},
                         {"Mass", "E0EBE8C817", "FEFEFE"}});
  constexpr ByRelease<std::string_view> kPartRoot{{0, "8383"}, {7, "83FE"}, {8, "83"}};
  properties.entry.data.size = releaseIndex < 8 ? 100 : 18;
  if (releaseIndex >= 8) properties.entry.data.firstHex = properties.TypeNumber();
  properties.entry.data.firstHex += kPartRoot[releaseIndex];
  properties.DataAttributes({{"_FtrList", "8481", releaseIndex < 7 ? "8D8F8E" : "8D818F818E81"},
                             {"WetArea", "8E"},
                             {"ResultIN", releaseIndex < 7 ? "FD8A4D" : "8A"},
                             {"Volume", "8D"},
                             {"Mass", "8FFE"}});
  const std::string typeCode = properties.entry.object.typeCode;
  AppendRootFeature(properties.Append(), typeCode);
}

void CCatV5Part::CreateVolumeLiteral() { CreateProperty(*this, kVolume, "802567598F", 116); }
void CCatV5Part::CreateAreaLiteral() { CreateProperty(*this, kWetArea, "802767598F", 132); }
void CCatV5Part::CreateMassLiteral() { CreateProperty(*this, kMass, "802867598F", 148); }
