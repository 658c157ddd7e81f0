// The seven kinds of 3D annotations, in the order in which a body writes those of its cells.
#pragma once

#include <variant>

#include "norvlumo/api/values/annotations.h"

namespace norvlumo {

// One that is kept, and one that is referred to; a host's can be null.
using Annotation =
    std::variant<KvWDrwText, KvWDrwFlagNote, KvWDrwNoteObjectAttribute, KvWDrwGeometricalTolerance,
                 KvWDrwRoughness, KvWDrwDatumElement, KvWDrwDatumTarget>;
using AnnotationPointer =
    std::variant<KvWDrwText*, KvWDrwFlagNote*, KvWDrwNoteObjectAttribute*, KvWDrwGeometricalTolerance*,
                 KvWDrwRoughness*, KvWDrwDatumElement*, KvWDrwDatumTarget*>;

// The copy of one that waits for its body, and the number that it has in the part.
struct FiledAnnotation {
  Annotation value;
  int number;
};

}  // namespace norvlumo
