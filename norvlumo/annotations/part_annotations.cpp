// The 3D annotations and captures of a part. Their records are not written yet: each operation refuses before
// anything changes.
#include "norvlumo/api/result_codes.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/errors.h"

namespace {

[[noreturn]] void Refuse() { throw norvlumo::UnsupportedError("a part cannot hold annotations yet"); }

}  // namespace

int CCatV5Part::SetAnnotation(KvWDrwDatumTarget*) { return codes::kFailed; }
int CCatV5Part::SetAnnotation(KvWDrwDatumElement*) { return codes::kFailed; }
int CCatV5Part::SetAnnotation(KvWDrwRoughness*) { return codes::kFailed; }
int CCatV5Part::SetAnnotation(KvWDrwGeometricalTolerance*) { return codes::kFailed; }
int CCatV5Part::SetAnnotation(KvWDrwNoteObjectAttribute*) { return codes::kFailed; }
int CCatV5Part::SetAnnotation(KvWDrwFlagNote*) { return codes::kFailed; }
int CCatV5Part::SetAnnotation(KvWDrwText*) { return codes::kFailed; }

void CCatV5Part::PrepareAnnotations() { Refuse(); }
void CCatV5Part::CompleteAnnotationSet() { Refuse(); }
int CCatV5Part::WriteTPSView(const KvWPlane&, bool) { Refuse(); }
int CCatV5Part::WriteTPSCapture(const KvWCapture&, int) { Refuse(); }
