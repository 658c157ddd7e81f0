// Stands in for operations that are being written, so that everything links meanwhile. Each refuses. A
// definition elsewhere takes the place of the one here; remove the row with it.
#include <stdexcept>

#include "norvlumo/part/part_document.h"

#define PENDING [[gnu::weak]]

namespace {
[[noreturn]] void Refuse() { throw std::logic_error("not written yet"); }
}  // namespace

// clang-format off

PENDING void CCatV5Part::BuildDefaultSpecTree() { Refuse(); }
PENDING int CCatV5Part::CreateMechanicalBody(int, const KvWBodyProp&) { Refuse(); }
PENDING int CCatV5Part::CreateHybridBody(const KvWBodyProp&, int, int) { Refuse(); }
PENDING int CCatV5Part::CreateGeometricalSet(const KvWBodyProp&, int, int, bool) { Refuse(); }
PENDING int CCatV5Part::AddBodyParameters(const KvWParameter&, int) { Refuse(); }
PENDING int CCatV5Part::LinkFirstBodyMaterial(const KvWMaterialGeneric&) { Refuse(); }
PENDING int CCatV5Part::CreateSelectionSet(std::string_view) { Refuse(); }
PENDING void CCatV5Part::PrepareAnnotations() { Refuse(); }
PENDING int CCatV5Part::WriteTPSView(const KvWPlane&, bool) { Refuse(); }
PENDING int CCatV5Part::WriteTPSCapture(const KvWCapture&, int) { Refuse(); }
PENDING int CCatV5Part::WriteMainContainers() { Refuse(); }
PENDING int CCatV5Part::WriteOptionalContainers() { Refuse(); }
PENDING int CCatV5Part::WriteContainerDirectory() { Refuse(); }
// clang-format on
