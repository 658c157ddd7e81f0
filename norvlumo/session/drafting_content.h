// What 3D annotations add to a document's list of containers.
#pragma once

#include <string>
#include <vector>

namespace norvlumo {

struct DraftingContent {
  std::vector<std::string> fontDescriptors;  // hex texts of 80 bytes, one for each font in use
  std::vector<std::string> elements;         // hex texts of the older drafting elements, from element 3 on
};

}  // namespace norvlumo
