// Annotations of CGR documents, and the planes that show them.
#pragma once

#include <vector>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "tests/memory/choices.h"

namespace norvlumo::memory {

struct SaidAnnotations {
  std::vector<KvWCGRViewPlane> planes;
  std::vector<KvWCGRAnnotation> annotations;  // a file without any has no planes
};

KvWCGRViewPlane AnyViewPlane(Choices& choices);
// It stands on one of so many planes.
KvWCGRAnnotation AnyAnnotation(Choices& choices, int planes);
// Large enough for all that a host draws: the library replaces others.
KvWBoundingSphere AnySphere(Choices& choices);

// Null where the reader finds none.
void Compare(StoryTeller& story, const SaidAnnotations& said, const CKvCGRAnnotationSet* read);
void Compare(StoryTeller& story, const std::string& where, const KvWBoundingSphere& said,
             const CKvBoundingSphere* read);

}  // namespace norvlumo::memory
