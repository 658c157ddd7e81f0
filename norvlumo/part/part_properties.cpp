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
constexpr FeatureKind kPropertiesKind{.name = "MechanicalPartProperties",
                                      .className = "MechanicalPartProperties",
                                      .objectClass = 16,
                                      .type = kPropertiesType};

struct Property {
  std::string_view name;
  int magnitude;
  std::uint32_t olderType;  // id of the type below V5R18
};
constexpr Property kVolume{"Volume", KvW_VOL, 116};
constexpr Property kWetArea{"WetArea", KvW_AREA, 132};
constexpr Property kMass{"Mass", KvW_MASS, 148};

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
  record.entry.object.isDated = false;
  SpecLiteral& literal = *record.entry.object.literal;
  literal.hex = "829681";
  literal.typeName = magnitude.magnitudeName;
  literal.real = 0;

  constexpr ByRelease<std::string_view> kOwner{{kR10, "8C83"}, {kR18, "8C"}};  // object 11
  record.entry.data.size = release < kR18 ? property.olderType : norvlumo::kOwnedData;
  if (release >= kR18) record.entry.data.firstHex = record.TypeNumber();
  record.entry.data.firstHex += kOwner[release];
  record.Append();
}

}  // namespace

void CCatV5Part::CreateMechanicalPartProperties() {
  FeatureRecord properties(*this, kPropertiesKind);
  properties.Attributes({{"_FtrList", {3, "E01A"}, "FEFE"},
                         {"WetArea", {1, "C817"}, "FEFE"},
                         {"ResultIN", {0, "D417"}, "FEFE"},
                         {"Volume", {1, "C817"}, "FEFE"},
                         {"Density", {0, "D41704"}, "FEFE"},
                         {"Mass", {1, "C817"}, "FEFE"}});
  constexpr ByRelease<std::string_view> kOwnedByRoot{{kR10, "8383"}, {kR17, "83FE"}, {kR18, "83"}};
  SpecDataRecord& data = properties.entry.data;
  data.size = release < kR18 ? 100 : norvlumo::kOwnedData;
  if (release >= kR18) data.firstHex = properties.TypeNumber();
  data.firstHex += kOwnedByRoot[release];
  const int volume = properties.number + 1, area = volume + 1, mass = area + 1;
  data.Link("_FtrList", std::vector{volume, mass, area});
  data.Link("WetArea", area);
  SpecLinkRecord& result = data.Link("ResultIN", norvlumo::kMainBody);
  if (!HasHybridDesign()) result.attribute = "ResultOUT";
  data.Link("Volume", volume);
  data.Link("Mass", mass);
  AppendRootFeature(properties.Append());
}

void CCatV5Part::CreateVolumeLiteral() { CreateProperty(*this, kVolume); }
void CCatV5Part::CreateAreaLiteral() { CreateProperty(*this, kWetArea); }
void CCatV5Part::CreateMassLiteral() { CreateProperty(*this, kMass); }
