// Volume, wetted area and mass of a part, objects 11 to 14 of its main spec stream. The part writes them as
// 0; whoever opens it computes them.
#include <string>
#include <string_view>

#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/parameter_literal.h"

using norvlumo::ByRelease;
using norvlumo::FeatureKind;
using norvlumo::FeatureRecord;
using norvlumo::FeatureType;
using namespace norvlumo::releases;

namespace {

constexpr FeatureType kPropertiesType{
    "MechanicalPartProperties",
    norvlumo::kPartCatalog,
    {{kR10,
      "2E000000110309DC64110000011E35DC47A1000000010700000005000945000000000C000000000000000000000400000000"},
     {kR23,
      "3B000000110309DC64110000011E35DC47A100000001140000001200021009DC64110000011E35DC47A900000048000C"
      "0000000000000000000004A947DC35"}}};
constexpr FeatureKind kProperties{.name = "MechanicalPartProperties",
                                  .typeCode = "802F2A0000",
                                  .className = "MechanicalPartProperties",
                                  .objectClass = 16,
                                  .type = kPropertiesType};

struct Property {
  std::string_view name;
  int magnitude;
  std::string_view objectId;
  std::uint32_t olderType;  // id of the type below V5R18
};
constexpr Property kVolume{"Volume", KvW_VOL, "802567598F", 116};
constexpr Property kWetArea{"WetArea", KvW_AREA, "802767598F", 132};
constexpr Property kMass{"Mass", KvW_MASS, "802867598F", 148};

void CreateProperty(CCatV5Part& part, const Property& property) {
  const Release release = part.release;
  const norvlumo::ParamTypeInfo magnitude = norvlumo::GetParamTypeInfo(property.magnitude, release);
  const std::string definition = norvlumo::DefineParameterType(magnitude, release);
  FeatureRecord record(part, {.kind = norvlumo::ObjectKind::kLiteral,
                              .name = property.name,
                              .className = magnitude.magnitudeName,
                              .classFlags = 4,
                              .objectClass = 4,
                              .type = {property.name, norvlumo::kLiteralCatalog, {{kR10, definition}}}});
  record.Identify("81", "81", property.objectId);
  SpecLiteral& literal = *record.entry.object.literal;
  literal.hex = release < kR17 ? "FE829681" : "829681";
  literal.typeName = magnitude.magnitudeName;
  literal.real = 0;

  constexpr ByRelease<std::string_view> kOwner{{kR10, "8C83FE"}, {kR17, "8C83"}, {kR18, "8C"}};  // object 11
  record.entry.data.size = release < kR18 ? property.olderType : norvlumo::kOwnedData;
  if (release >= kR18) record.entry.data.firstHex = record.TypeNumber();
  record.entry.data.firstHex += kOwner[release];
  record.Append();
}

}  // namespace

void CCatV5Part::CreateMechanicalPartProperties() {
  // The main body, as its own record names its type.
  const std::string_view mainBody = specStreams.main.At(9).object.typeCode;
  const std::string resultIn = release < kR17 ? "E0F0E8D417" : std::string(mainBody) + "E8D417";

  FeatureRecord properties(*this, kProperties);
  if (HasHybridDesign() && release >= kR19) properties.entry.object.typeCode = "8052690000";
  properties.Identify();
  properties.Attributes({{"_FtrList", "E0EEE8E01A", "FEFE"},
                         {"WetArea", "E0EAE8C817", "FEFE"},
                         {"ResultIN", resultIn, "FEFE"},
                         {"Volume", "E0E9E8C817", "FEFE"},
                         {"Density", "81E9D41704", "FEFE"},
                         {"Mass", "E0EBE8C817", "FEFEFE"}});
  constexpr ByRelease<std::string_view> kOwnedByRoot{{kR10, "8383"}, {kR17, "83FE"}, {kR18, "83"}};
  properties.entry.data.size = release < kR18 ? 100 : norvlumo::kOwnedData;
  if (release >= kR18) properties.entry.data.firstHex = properties.TypeNumber();
  properties.entry.data.firstHex += kOwnedByRoot[release];
  properties.DataAttributes({{"_FtrList", "8481", release < kR17 ? "8D8F8E" : "8D818F818E81"},
                             {"WetArea", "8E"},
                             {"ResultIN", release < kR17 ? "FD8A4D" : "8A"},
                             {"Volume", "8D"},
                             {"Mass", "8FFE"}});
  const std::string typeCode = properties.entry.object.typeCode;
  AppendRootFeature(properties.Append(), typeCode);
}

void CCatV5Part::CreateVolumeLiteral() { CreateProperty(*this, kVolume); }
void CCatV5Part::CreateAreaLiteral() { CreateProperty(*this, kWetArea); }
void CCatV5Part::CreateMassLiteral() { CreateProperty(*this, kMass); }
