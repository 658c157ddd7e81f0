// What leads to a feature, a face or an edge from elsewhere: publications, selection sets and annotations.
#pragma once

#include <map>
#include <string>

#include "norvlumo/reader.h"
#include "tests/memory/part/model.h"

namespace norvlumo::memory {

// The features of a part by the tags of their results, under which links find them.
class Targets {
public:
  void Add(int tag, const Feature& feature) { features_.emplace(tag, &feature); }
  // "circle 7", "face 3 of solid 8".
  std::string LabelOf(const CKvEntity* entity) const;

private:
  std::map<int, const Feature*> features_;
};

void ComparePublications(StoryTeller& story, const SaidPart& said, CKvPart& part, const Targets& targets);
void CompareSelectionSets(StoryTeller& story, const SaidPart& said, CKvPart& part, const Targets& targets);

}  // namespace norvlumo::memory
