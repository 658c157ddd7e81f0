// Volume, wetted area and mass of a part, objects 11 to 14 of its main spec stream. The part writes them as
// 0; whoever opens it computes them.
#include <string_view>

#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/parameter_literal.h"

using norvlumo::FeatureKind;
using norvlumo::FeatureRecord;
using namespace norvlumo::attribute_forms;
using namespace norvlumo::releases;

namespace {

constexpr FeatureKind kPropertiesKind{
    .name = "MechanicalPartProperties",
    .className = "MechanicalPartProperties",
    .objectClass = 16,
    .type = {norvlumo::catalogs::kMechanicalModeler, "MechanicalPartProperties"}};

struct Measure {
  std::string_view name;
  int magnitude;
};
constexpr Measure kMeasures[] = {{"Volume", KvW_VOL}, {"WetArea", KvW_AREA}, {"Mass", KvW_MASS}};

void CreateMeasure(CCatV5Part& part, const Measure& measure, int owner) {
  // Earlier releases take them for unused.
  const std::uint8_t flags = part.release < kR21 ? norvlumo::kUnused : 0;
  FeatureRecord record = norvlumo::LiteralRecord(
      part, measure.magnitude, {.name = measure.name, .classFlags = flags, .objectClass = 4},
      norvlumo::kComputed, false);
  record.entry.object.isDated = false;
  record.entry.object.literal->real = 0;
  if (part.release < kR18) {
    record.SetOwner(owner);
  } else {
    record.SetLiteralOwner(owner);
  }
  record.Append();
}

}  // namespace

void CCatV5Part::CreateMechanicalPartProperties() {
  FeatureRecord properties(*this, kPropertiesKind);
  properties.Attributes({{"_FtrList", {3, kList | kComponent}},
                         {"WetArea", {1, kOutput | kReference}},
                         {"ResultIN", {0, kSource | kReference}},
                         {"Volume", {1, kOutput | kReference}},
                         {"Density", {0, kSource | kReference | kUnset}},
                         {"Mass", {1, kOutput | kReference}}});
  if (release < kR17) {
    properties.SetOwner(norvlumo::kPartRoot);
  } else {
    properties.SetLiteralOwner(norvlumo::kPartRoot);
  }
  SpecDataRecord& data = properties.entry.data;
  const int volume = properties.number + 1, area = volume + 1, mass = area + 1;
  data.Link("_FtrList", std::vector{volume, mass, area});
  data.Link("WetArea", area);
  SpecLinkRecord& result = data.Link("ResultIN", norvlumo::kMainBody);
  if (!HasHybridDesign()) result.attribute = "ResultOUT";
  data.Link("Volume", volume);
  data.Link("Mass", mass);
  AppendRootFeature(properties.Append());
  for (const Measure& measure : kMeasures) CreateMeasure(*this, measure, properties.number);
}
