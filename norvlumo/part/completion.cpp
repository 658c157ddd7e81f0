// What features of a part can only tell when everything is in it.
#include <map>
#include <stdexcept>
#include <string>
#include <unordered_set>
#include <vector>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/geometry/attribute_stream.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/graphic_properties.h"

using norvlumo::CaptureMembers;
using norvlumo::Datum;
using norvlumo::kPartRoot;
using norvlumo::kPlanes;
using namespace norvlumo::releases;

namespace {

constexpr int kCatalogManagerNumber = 1;

std::string EncodeCount(std::size_t count) { return norvlumo::EncodeInteger(static_cast<int>(count)); }

void DropRepeats(std::vector<int>& members) {
  std::unordered_set<int> seen;
  std::erase_if(members, [&](int member) { return !seen.insert(member).second; });
}

}  // namespace

void CCatV5Part::CompleteSpecRecords(bool withExtras) {
  if (defaultPlanesOff) {
    for (const int plane : kPlanes) norvlumo::Hide(specStreams.main.At(plane));
  }
  FinishBodyRecords();
  UpdateCatalogLinks();
  if (withExtras && displayProperties) AddPartRootProperties();
  if (annotationSet != 0) CompleteAnnotationSet();
  CompleteDatumTargetLinks();
  if (!annotatedCells.empty()) CompleteCellScopes();
  if (!withExtras) return;
  CompleteCaptureLinks();
  if (!entityLiterals.empty()) CompleteCurveMaterialLists();
  if (!bodyParameterSets.empty()) CompleteBodyParameterLists();
  if (!parameters.empty()) WriteParameterSet();
}

void CCatV5Part::UpdateCatalogLinks() {
  if (release < kR14 || content.materials) LinkFeatureCatalog(norvlumo::catalogs::kMaterialExtensions);
  specStreams.main.At(kCatalogManagerNumber).object.attributes.front().value =
      norvlumo::FileLinksValue(links.List(specStreams.main, featureCatalogs_, release), release);
}

void CCatV5Part::AppendRootFeature(int feature) {
  specStreams.main.At(kPartRoot).data.FindLink("_FtrList")->members.push_back(feature);
}

void CCatV5Part::AddPartRootProperties() {
  SpecEntry& root = specStreams.main.At(kPartRoot);
  if (displayProperties->visibility == KvW_HIDE) root.AddValue("VPGlobal", "8EEA84EFFF00");
  if (displayProperties->transparency != -1) {
    std::string value = "8EEA8422";
    norvlumo::AppendHexNumber(value, static_cast<std::uint8_t>(255 - displayProperties->transparency));
    root.AddValue("VPAsm", value + "02");
  }
  if (const auto literal = materialLiterals.find(kPartRoot); literal != materialLiterals.end()) {
    root.data.Link("MaterialLiteral", literal->second);
    root.object.AddAttribute("MaterialLiteral", norvlumo::kMaterialLiteral);
  }
}

void CCatV5Part::CompleteCellScopes() {
  const norvlumo::AttributeStream attributes{.release = release, .features = graphicAttributes};
  const std::map<std::uint32_t, std::uint32_t> scopes = attributes.Scopes();
  for (const int cell : annotatedCells) {
    SpecEntry& entry = specStreams.main.At(cell);
    const auto scope = scopes.find(static_cast<std::uint32_t>(entry.data.FindLink("Support")->object));
    if (scope == scopes.end()) continue;
    entry.object.FindAttribute(norvlumo::kCellScope)->value =
        norvlumo::IntegerValue(static_cast<int>(scope->second));
  }
}

void CCatV5Part::CompleteDatumTargetLinks() {
  constexpr std::size_t kTargets = 6;  // position of the value "TargetsBloc"
  for (const Datum& datum : datums) {
    if (!datum.hasGeometry || datum.featureId == 0) continue;
    SpecDataRecord& data = specStreams.main.At(datum.featureId).data;
    std::string targets = EncodeCount(datum.targets.size());
    for (const int target : datum.targets) targets += EncodeInteger(target);
    if (release >= kR17) {
      data.values.resize(kTargets + 1);
      data.values[kTargets] = targets + "8102";
    } else {
      data.AddHex("", (release == kR10 ? "87" : "88") + targets);
    }
  }
}

void CCatV5Part::CompleteCaptureLinks() {
  const bool isNamedApart = release >= kR21;           // before, its annotations begin with itself
  const std::size_t bodyBlock = isNamedApart ? 5 : 4;  // position of the value "PartBodyBloc"
  for (CaptureMembers& capture : captures) {
    SpecEntry& entry = specStreams.main.At(capture.featureId);
    DropRepeats(capture.bodies);
    DropRepeats(capture.annotations);
    // That of a face which no body took has no feature.
    std::erase_if(capture.annotations, [&](int id) { return !annotationFeatures.contains(id); });
    std::string annotations;
    for (const int id : capture.annotations) annotations += EncodeInteger(annotationFeatures.at(id));
    const std::string self = EncodeInteger(capture.featureId);
    const std::size_t count = capture.annotations.size();
    if (isNamedApart) {
      entry.data.values.at(0) = EncodeCount(count + 1) + annotations + "FE8102";
    } else if (release >= kR17) {
      entry.data.values.at(0) =
          EncodeCount(count == 0 ? 2 : count + 1) + self + annotations + (count == 0 ? "FE" : "") + "8102";
    } else {
      entry.data.links.at(0).hex = "82" + EncodeCount(count + (release == kR16 ? 2 : 1)) +
                                   (release == kR16 ? self : "") + annotations + "FE";
    }

    if (release >= kR16) {
      if (entry.object.list == nullptr) throw std::out_of_range("a capture has no values");
      std::string bodyLinks = EncodeCount(capture.bodies.size());
      for (const int body : capture.bodies) {
        bodyLinks += "81" + identity.LinkTo(norvlumo::part_containers::kSpec, body);
        if (release >= kR17) bodyLinks += "81";
      }
      entry.object.list->values.at(bodyBlock).type =
          release == kR16 ? bodyLinks + "81" : "8181818181" + bodyLinks + "4081";
      if (!capture.bodies.empty()) entry.attributeValues.at(0).value = "8382";
    }
    capture.annotations.clear();
    capture.bodies.clear();
  }
}
