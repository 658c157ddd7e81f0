// "_FtrList", the list by which a feature names what belongs to it. Bodies get their parameters into it, and
// entities their parameters and materials, when the part is closed, since hosts add them at any time.
#include <map>
#include <string_view>
#include <utility>
#include <vector>

#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"

using namespace norvlumo::attribute_forms;

namespace {

constexpr std::string_view kFeatureList = "_FtrList";

// Gives each owner that has an entry the list of its literals, and forgets them.
void ForEachOwner(CCatV5Part& part, std::multimap<int, int>& literals, auto complete) {
  for (auto literal = literals.begin(); literal != literals.end();) {
    const int owner = literal->first;
    std::vector<int> list;
    for (; literal != literals.end() && literal->first == owner; ++literal) list.push_back(literal->second);
    if (SpecEntry* entry = part.specStreams.main.Find(static_cast<std::uint32_t>(owner))) {
      complete(*entry, std::move(list));
    }
  }
  literals.clear();
}

}  // namespace

void norvlumo::SetMembers(SpecEntry& body, std::vector<int> members) {
  body.data.Link(kFeatureList, std::move(members));
  body.object.FindAttribute(kFeatureList)->head.form = kList | kSource | kComponent;
}

// They stand in front of the features.
void CCatV5Part::CompleteBodyParameterLists() {
  ForEachOwner(*this, bodyParameterSets, [&](SpecEntry& entry, std::vector<int> literals) {
    if (SpecLinkRecord* features = entry.data.FindLink(kFeatureList)) {
      features->members.insert(features->members.begin(), literals.begin(), literals.end());
    } else {
      norvlumo::SetMembers(entry, std::move(literals));
    }
  });
}

void CCatV5Part::CompleteCurveMaterialLists() {
  ForEachOwner(*this, entityLiterals, [&](SpecEntry& entry, std::vector<int> literals) {
    // Bodies whose faces have features declare the list themselves.
    if (entry.object.FindAttribute(kFeatureList) == nullptr) {
      entry.object.AddAttribute(kFeatureList, {1, kList | kComponent});
    }
    entry.data.Link(kFeatureList, std::move(literals));
  });
}
