// 3D annotations: parts and products have operations of their own for them.
#include <type_traits>

#include "norvlumo/api/codes.h"
#include "norvlumo/module/operations.h"
#include "norvlumo/session/document.h"

namespace {

template <typename Annotation>
int OnAnnotatedDocument(Annotation* annotation) noexcept {
  return norvlumo::Guarded(codes::kFailed, [&] {
    CCatiaV5File& document = norvlumo::WorkDocument();
    constexpr bool kPartsOnly = std::is_same_v<Annotation, KvWDrwNoteObjectAttribute>;
    const bool accepted = document.IsPart() || (document.IsProduct() && !kPartsOnly);
    return accepted ? document.SetAnnotation(annotation) : codes::kWrongDocumentKind;
  });
}

}  // namespace

int CCatiaV5File::SetAnnotation(KvWDrwDatumTarget* annotation) { return OnAnnotatedDocument(annotation); }
int CCatiaV5File::SetAnnotation(KvWDrwDatumElement* annotation) { return OnAnnotatedDocument(annotation); }
int CCatiaV5File::SetAnnotation(KvWDrwRoughness* annotation) { return OnAnnotatedDocument(annotation); }
int CCatiaV5File::SetAnnotation(KvWDrwGeometricalTolerance* annotation) {
  return OnAnnotatedDocument(annotation);
}
int CCatiaV5File::SetAnnotation(KvWDrwNoteObjectAttribute* annotation) {
  return OnAnnotatedDocument(annotation);
}
int CCatiaV5File::SetAnnotation(KvWDrwFlagNote* annotation) { return OnAnnotatedDocument(annotation); }
int CCatiaV5File::SetAnnotation(KvWDrwText* annotation) { return OnAnnotatedDocument(annotation); }
