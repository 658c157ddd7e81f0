// The fonts of 3D annotations. A host names a font as its user sees it; the mapping table of the drafting
// records finds it by file, code and number.
#pragma once

#include <string_view>

namespace norvlumo {

struct AnnotationFont {
  std::string_view displayName;
  std::string_view fileName;
  std::string_view code;
  int number;
};

// The font of annotations whose text properties name none, and of those that name an unknown one.
inline constexpr const char* kDefaultAnnotationFont = "Monospac821 BT";

// By exact display name.
const AnnotationFont& FindAnnotationFont(std::string_view displayName);

}  // namespace norvlumo
