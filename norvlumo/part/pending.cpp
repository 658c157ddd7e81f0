// What a part cannot do yet with materials and annotations. Each operation refuses before anything changes. A
// definition elsewhere, be it a test's, takes the place of the one here; remove the row with the real one.
#include <stdexcept>

#include "norvlumo/part/part_document.h"

#define PENDING [[gnu::weak]]

namespace {
[[noreturn]] void Refuse() { throw std::logic_error("not written yet"); }
}  // namespace

// clang-format off

PENDING void CCatV5Part::RequireMaterialRecords() { Refuse(); }
PENDING int CCatV5Part::WriteMaterialRecords(const KvWMaterial&, int, int) { Refuse(); }
PENDING int CCatV5Part::WriteMaterialLinkRecords(const KvWMaterialAsLink&, int) { Refuse(); }
PENDING int CCatV5Part::LinkFirstBodyMaterial(const KvWMaterialGeneric&) { Refuse(); }
PENDING void CCatV5Part::PrepareAnnotations() { Refuse(); }
PENDING void CCatV5Part::CompleteAnnotationSet() { Refuse(); }
PENDING int CCatV5Part::SetAnnotation(KvWDrwDatumTarget*) { return -5603; }
PENDING int CCatV5Part::SetAnnotation(KvWDrwDatumElement*) { return -5603; }
PENDING int CCatV5Part::SetAnnotation(KvWDrwRoughness*) { return -5603; }
PENDING int CCatV5Part::SetAnnotation(KvWDrwGeometricalTolerance*) { return -5603; }
PENDING int CCatV5Part::SetAnnotation(KvWDrwNoteObjectAttribute*) { return -5603; }
PENDING int CCatV5Part::SetAnnotation(KvWDrwFlagNote*) { return -5603; }
PENDING int CCatV5Part::SetAnnotation(KvWDrwText*) { return -5603; }
PENDING int CCatV5Part::WriteTPSView(const KvWPlane&, bool) { Refuse(); }
PENDING int CCatV5Part::WriteTPSCapture(const KvWCapture&, int) { Refuse(); }
// clang-format on
