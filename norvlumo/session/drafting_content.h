// What 3D annotations add to a document's list of containers.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace norvlumo {

// A font in use, next to those that every document lists.
struct DraftingFont {
  std::string_view code;
  double slant = 0;  // in radians
  bool isProportional = false;
};

struct DraftingContent {
  std::vector<DraftingFont> fonts;
  std::vector<std::string> elements;  // hex texts of the older drafting elements, from element 3 on
};

}  // namespace norvlumo
