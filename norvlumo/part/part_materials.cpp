// The material stream of a part. Its records are not written yet: each operation refuses before anything
// changes.
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/errors.h"

namespace {

[[noreturn]] void Refuse() { throw norvlumo::UnsupportedError("a part cannot hold materials yet"); }

}  // namespace

void CCatV5Part::RequireMaterialRecords() { Refuse(); }
int CCatV5Part::WriteMaterialRecords(const KvWMaterial&, int, int) { Refuse(); }
int CCatV5Part::WriteMaterialLinkRecords(const KvWMaterialAsLink&, int) { Refuse(); }
int CCatV5Part::LinkFirstBodyMaterial(const KvWMaterialGeneric&) { Refuse(); }
