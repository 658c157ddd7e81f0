// How features look, in the reader's tree and in the picture that a part keeps of itself.
#pragma once

#include <utility>
#include <vector>

#include "tests/memory/part/model.h"
#include "tests/memory/part/seen_part.h"

namespace norvlumo::memory {

// Features as they were said and found again.
using FoundFeatures = std::vector<std::pair<const Feature*, const SeenNode*>>;

void CompareLooks(StoryTeller& story, const SaidPart& part, const Feature& feature, const SeenNode& node);
void CompareAxisSystems(StoryTeller& story, CKvPart& read, const FoundFeatures& features);
void ComparePicture(StoryTeller& story, const SaidPart& part, CKvPart& read, const FoundFeatures& features);

}  // namespace norvlumo::memory
