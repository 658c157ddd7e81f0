// The seven kinds of 3D annotations as hosts hand them in: what is refused, what is changed in them, how they
// are copied and journalled.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "norvlumo/session/annotation_kinds.h"

class CCatiaV5File;

namespace norvlumo {

AnnotationPointer PointerTo(Annotation& annotation);
inline bool IsNull(AnnotationPointer annotation) {
  return std::visit([](const auto* value) { return value == nullptr; }, annotation);
}
// Null for another kind.
template <typename Kind>
Kind* As(const AnnotationPointer& annotation) {
  Kind* const* pointer = std::get_if<Kind*>(&annotation);
  return pointer != nullptr ? *pointer : nullptr;
}

struct AnnotationChecks {
  const std::map<std::string, int, std::less<>>* takenLabels = nullptr;
  // A datum on a face or an edge is refused for its colour before its label, and for its leaders last.
  bool isOnCell = false;
  // Without geometry there are no semantic targets.
  bool hasGeometry = true;
};
// 0, or the code of the first thing that is wrong. Throws FormatLimitError for an address that is too long
// for its link.
int CheckAnnotation(AnnotationPointer annotation, const AnnotationChecks& checks);

// These take an annotation that has passed. Texts get blanks for control bytes, fonts without a size the
// default, but for datums and their targets. The copy has all of that; the host's value gets it in part,
// which hosts have always seen.
Annotation CopyAnnotation(AnnotationPointer annotation);
void AdjustAnnotation(AnnotationPointer annotation);

// The addresses of a note's hyperlinks.
std::vector<std::string_view> Hyperlinks(const LinkedNoteFields& note);

// In a part's journal, with the id of its entity or 0.
void LogAnnotation(CCatiaV5File& part, AnnotationPointer annotation, int id);

}  // namespace norvlumo
