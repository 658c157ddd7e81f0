// The graphic properties of a product's instances. An instance is a chain of connections, each the father of
// the one before, and the outermost that says something decides.
#include "norvlumo/reader/core/spec/graphics/preset_colors.h"
#include "norvlumo/reader/core/spec/graphics/spec_graphics.h"

using namespace spec_graphics;

namespace {

bool IsConnection(const Object* object) { return Object::IsOfType(object, spec_type::kProductConnection); }

// From the inside out. False when the chain ends without reaching anything else.
template <typename Visit>
bool VisitConnections(const Object* first, Visit visit) {
  SpecWalk at(first);
  for (; IsConnection(at); at.Up()) visit(at);
  return at != nullptr;
}

// From a connection without a record the search goes on to the next ancestor with one, whatever that is.
bool FindLineValue(const Object* object, bool (*decode)(const Property*, std::int32_t&),
                   std::int32_t& value) {
  if (object == nullptr) return false;
  value = -1;
  SpecWalk at(object);
  while (IsConnection(at)) {
    const Object* owner =
        FindUpwards(at, [](const Object* above) { return Object::FindProperty(above, "VPAsm") != nullptr; });
    std::int32_t decoded = -1;
    decode(Object::FindProperty(owner, "VPAsm"), decoded);
    if (decoded != -1) value = decoded;
    at.MoveTo(Object::GetFather(owner));
  }
  return at != nullptr;
}

bool NoConnectionHas(const Object* object, std::int32_t code) {
  bool hasCode = false;
  VisitConnections(object, [&](const Object* connection) {
    if ((Property::GetShowPickCode(FindRecord(connection, {"VPGlobal"})) & code) != 0) hasCode = true;
  });
  return object != nullptr && !hasCode;
}

}  // namespace

bool CKvSpecObject::GetAsmColor(const CKvSpecObject* object, KvRgb& color) {
  color = norvlumo::kPresetWhite;
  return Property::ReadColor(FindRecord(object, {"VPAsm"}, Property::IsValidAsmColor), color);
}

bool CKvSpecObject::HasValidAsmColor(const CKvSpecObject* object) {
  return Property::IsValidAsmColor(FindRecord(object, {"VPAsm"}));
}

bool CKvSpecObject::GetAsmColorInherited(const CKvSpecObject* object, KvRgb& color, bool& found) {
  found = GetAsmColor(object, color);
  return VisitConnections(GetFather(object), [&](const Object* connection) {
    if (KvRgb outer; GetAsmColor(connection, outer)) {
      color = outer;
      found = true;
    }
  });
}

bool CKvSpecObject::GetAsmLineThickness(const CKvSpecObject* object, std::int32_t& thickness) {
  return FindLineValue(object, Property::GetLineThickness, thickness);
}

bool CKvSpecObject::GetAsmLineType(const CKvSpecObject* object, std::int32_t& type) {
  return FindLineValue(object, Property::GetLineType, type);
}

bool CKvSpecObject::GetAsmTransparency(const CKvSpecObject* object, std::int32_t& transparency) {
  transparency = -1;
  return VisitConnections(object, [&](const Object* connection) {
    if (std::int32_t outer = 0; GetTransparency(connection, outer) > 0) transparency = outer;
  });
}

bool CKvSpecObject::IsAsmShown(const CKvSpecObject* object) {
  return NoConnectionHas(object, Property::kHiddenCode);
}

bool CKvSpecObject::IsAsmPickable(const CKvSpecObject* object) {
  return NoConnectionHas(object, Property::kNotPickableCode);
}
