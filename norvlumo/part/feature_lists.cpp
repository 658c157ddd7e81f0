// "_FtrList", the list by which a feature names what belongs to it. Bodies get their parameters into it and
// curves their materials when the part is closed, since hosts add them at any time.
#include <algorithm>
#include <set>

#include "norvlumo/part/part_document.h"

namespace {

constexpr std::string_view kList = "_FtrList";

// The last attribute of an object or data part ends with the mark of the list's end, so that others go in
// front of it.
void InsertBeforeLast(std::vector<SpecAttributeRecord>& attributes, std::string_view typeCode,
                      std::string_view value) {
  SpecAttributeRecord attribute;
  attribute.name = kList;
  attribute.typeCode = typeCode;
  attribute.value = value;
  attributes.insert(attributes.empty() ? attributes.end() : attributes.end() - 1, std::move(attribute));
}

// Without attributes the end is written by itself: below release index 7 it stands in the data part's text.
void RemoveEnd(SpecDataRecord& data, int releaseIndex) {
  if (releaseIndex < 7 && data.firstHex.ends_with("FE")) data.firstHex.resize(data.firstHex.size() - 2);
}

void AddToData(SpecDataRecord& data, std::string_view typeCode, const std::string& value, int releaseIndex) {
  const bool isFirst = data.attributes.empty();
  if (isFirst) RemoveEnd(data, releaseIndex);
  InsertBeforeLast(data.attributes, typeCode, isFirst ? value + "FE" : value);
}

std::set<int> Keys(const std::multimap<int, int>& lists) {
  std::set<int> keys;
  for (const auto& [key, value] : lists) keys.insert(key);
  return keys;
}

}  // namespace

void CCatV5Part::CompleteBodyParameterLists() {
  for (const int feature : Keys(bodyParameterSets)) {
    SpecEntry* body = specStreams.main.Find(static_cast<std::uint32_t>(feature));
    if (body == nullptr) continue;
    std::int32_t count = 0;
    std::string added;
    for (auto [set, end] = bodyParameterSets.equal_range(feature); set != end; ++set) {
      const SpecEntry* parameter = specStreams.main.Find(static_cast<std::uint32_t>(set->second));
      if (parameter == nullptr) continue;
      ++count;
      added += EncodeInteger(set->second);
      if (releaseIndex >= 7) added += parameter->object.typeCode;
    }

    auto& attributes = body->data.attributes;
    const auto list = std::ranges::find(attributes, kList, &SpecAttributeRecord::name);
    if (list == attributes.end()) {
      AddToData(body->data, EncodeInteger(count) + "81", added, releaseIndex);
      continue;
    }
    // The body's features are in the list already.
    for (const auto& [number, members] : bodies.All()) {
      if (members.featureId == feature) count += static_cast<std::int32_t>(members.members.size());
    }
    list->typeCode = EncodeInteger(count) + "81";
    list->value.insert(0, added);
  }
  bodyParameterSets.clear();
}

void CCatV5Part::CompleteCurveMaterialLists() {
  for (const int feature : Keys(entityLiterals)) {
    SpecEntry* curve = specStreams.main.Find(static_cast<std::uint32_t>(feature));
    if (curve == nullptr) continue;
    InsertBeforeLast(curve->object.attributes, releaseIndex < 7 ? "800F390000E8E01A" : "802C807C3DE8E01A",
                     curve->object.attributes.empty() ? "FEFEFE" : "FEFE");

    std::string list = EncodeInteger(static_cast<std::int32_t>(entityLiterals.count(feature))) + "81";
    for (auto [material, end] = entityLiterals.equal_range(feature); material != end; ++material) {
      list += EncodeInteger(material->second);
      if (releaseIndex >= 7) list += "81";
    }
    // These curves begin without attributes in their data part, and got that of the material behind the end.
    if (curve->object.name == "GSMMonoDim") RemoveEnd(curve->data, releaseIndex);
    AddToData(curve->data, list, "", releaseIndex);
  }
  entityLiterals.clear();
}
