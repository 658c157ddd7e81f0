// "_FtrList", the list by which a feature names what belongs to it. Bodies get their parameters into it, and
// entities their parameters and materials, when the part is closed, since hosts add them at any time.
#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "norvlumo/part/part_document.h"
#include "norvlumo/records/member_list.h"

using norvlumo::MemberList;
using namespace norvlumo::releases;

namespace {

constexpr std::string_view kFeatureList = "_FtrList";

// The last attribute of an object or data part ends with the mark of the list's end, so that others go in
// front of it.
void InsertBeforeLast(std::vector<SpecAttributeRecord>& attributes, std::string_view typeCode,
                      std::string_view value) {
  SpecAttributeRecord attribute;
  attribute.name = kFeatureList;
  attribute.typeCode = typeCode;
  attribute.value = value;
  if (attributes.empty()) attribute.value += "FE";
  attributes.insert(attributes.empty() ? attributes.end() : attributes.end() - 1, std::move(attribute));
}

// Without attributes the end is written by itself: below V5R17 it stands in the data part's text.
void RemoveEnd(SpecDataRecord& data, Release release) {
  if (release < kR17 && data.firstHex.ends_with("FE")) data.firstHex.resize(data.firstHex.size() - 2);
}

// Gives each owner that has an entry the list of its literals, and forgets them.
void ForEachOwner(CCatV5Part& part, std::multimap<int, int>& literals, auto complete) {
  for (auto literal = literals.begin(); literal != literals.end();) {
    const int owner = literal->first;
    MemberList list(part.release);
    for (; literal != literals.end() && literal->first == owner; ++literal) list.Add(literal->second);
    if (SpecEntry* entry = part.specStreams.main.Find(static_cast<std::uint32_t>(owner))) {
      complete(owner, *entry, list);
    }
  }
  literals.clear();
}

}  // namespace

void CCatV5Part::CompleteBodyParameterLists() {
  ForEachOwner(*this, bodyParameterSets, [&](int feature, SpecEntry& entry, MemberList& list) {
    auto& attributes = entry.data.attributes;
    const auto features = std::ranges::find(attributes, kFeatureList, &SpecAttributeRecord::name);
    if (features == attributes.end()) {
      if (attributes.empty()) RemoveEnd(entry.data, release);
      InsertBeforeLast(attributes, list.Head(), list.Members());
      return;
    }
    if (const norvlumo::Body* body = bodies.Find(FindBodyByRecordId(feature))) AddMembers(list, *body);
    features->typeCode = list.Head();
    features->value = list.Members() + (features + 1 == attributes.end() ? "FE" : "");
  });
}

void CCatV5Part::CompleteCurveMaterialLists() {
  ForEachOwner(*this, entityLiterals, [&](int, SpecEntry& entry, const MemberList& list) {
    // Bodies whose faces have features declare the list themselves.
    auto& declared = entry.object.attributes;
    if (std::ranges::find(declared, kFeatureList, &SpecAttributeRecord::name) == declared.end()) {
      InsertBeforeLast(declared, release < kR17 ? "800F390000E8E01A" : "802C807C3DE8E01A", "FEFE");
    }
    if (entry.data.attributes.empty()) RemoveEnd(entry.data, release);
    InsertBeforeLast(entry.data.attributes, list.Head() + list.Members(), "");
  });
}
