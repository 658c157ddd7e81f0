// The 3D annotations and captures of a part. Their records are not written yet: each operation refuses before
// anything changes.
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/errors.h"

namespace {

constexpr int kNotWritten = -5603;

[[noreturn]] void Refuse() { throw norvlumo::UnsupportedError("a part cannot hold annotations yet"); }

}  // namespace

int CCatV5Part::SetAnnotation(KvWDrwDatumTarget*) { return kNotWritten; }
int CCatV5Part::SetAnnotation(KvWDrwDatumElement*) { return kNotWritten; }
int CCatV5Part::SetAnnotation(KvWDrwRoughness*) { return kNotWritten; }
int CCatV5Part::SetAnnotation(KvWDrwGeometricalTolerance*) { return kNotWritten; }
int CCatV5Part::SetAnnotation(KvWDrwNoteObjectAttribute*) { return kNotWritten; }
int CCatV5Part::SetAnnotation(KvWDrwFlagNote*) { return kNotWritten; }
int CCatV5Part::SetAnnotation(KvWDrwText*) { return kNotWritten; }

void CCatV5Part::PrepareAnnotations() { Refuse(); }
void CCatV5Part::CompleteAnnotationSet() { Refuse(); }
int CCatV5Part::WriteTPSView(const KvWPlane&, bool) { Refuse(); }
int CCatV5Part::WriteTPSCapture(const KvWCapture&, int) { Refuse(); }
