// Whether an object is shown and can be picked. "VPGlobal" tells; early releases have a record for each kind
// of geometry instead.
#include <span>

#include "norvlumo/reader/core/spec/graphics/spec_graphics.h"

using namespace spec_graphics;

namespace {

using Bytes = std::span<const std::uint8_t>;

Bytes BytesOf(const Property* property) { return CKvByteBuffer::GetBytes(Property::GetBytes(property)); }

// The two queries disagree on early records.
enum class Reading { kIsShown, kShowState };

// In a record of one byte a set lowest bit hides; in one of four it shows, if the show state is
// asked for. Four zero bytes are thus shown for kIsShown, but hidden for kShowState.
bool ShowsLine(Bytes record, Reading reading) {
  if (record.size() == 1) return (record[0] & 1) == 0;
  if (record.size() != 4) return true;
  if (reading == Reading::kShowState) return (record[0] & 1) != 0;
  return record[0] == 2 || record[1] == 0 || record[2] == 2 || record[3] == 0;
}

// The first record that can answer decides, and "VPGlobal" overrules the early ones. A mesh record
// counts only with exactly four bytes, by its second lowest bit.
bool Shows(const Object* object, Reading reading) {
  if (const Property* global = Object::FindProperty(object, "VPGlobal")) {
    return (Property::GetShowPickCode(global) & Property::kHiddenCode) == 0;
  }
  const Bytes line = BytesOf(Object::FindProperty(object, "LineicVisuAttr"));
  if (!line.empty()) return ShowsLine(line, reading);
  const Bytes mesh = BytesOf(Object::FindProperty(object, "MeshVisuAttr"));
  if (mesh.size() == 4) return (mesh[0] & 2) != 0;

  const Property* point = Object::FindProperty(object, "PointVisuAttr");
  // The mesh record cannot have four bytes here. With one byte its lowest bit hides; with any
  // other size the object is shown.
  if (point == nullptr) return reading == Reading::kIsShown || ShowsLine(mesh, reading);
  const Bytes marker = BytesOf(point);
  // The meaning of the bit turns with IsColorNumber: set shows when that is true, clear shows when
  // it is false.
  return marker.empty() || ((marker[0] & 1) != 0) == point->IsColorNumber();
}

}  // namespace

std::int32_t CKvSpecObject::GetShowPickCode(const CKvSpecObject* object) {
  constexpr std::int32_t kUnknown = 4;
  constexpr norvlumo::SpecVersion kVersionWithoutDefault = norvlumo::kSpecR17;

  if (const Property* global = FindRecord(object, {"VPGlobal"})) return Property::GetShowPickCode(global);
  const Block* block = GetBlock(object);
  if (block == nullptr || HasNamelessProperty(object)) return kUnknown;
  // With 0 neither the hidden nor the not pickable code is set.
  return block->GetSpecVersion() == kVersionWithoutDefault ? kUnknown : 0;
}

bool CKvSpecObject::IsShown(const CKvSpecObject* object) { return Shows(object, Reading::kIsShown); }
bool CKvSpecObject::GetShowState(const CKvSpecObject* object) { return Shows(object, Reading::kShowState); }

std::int32_t CKvSpecObject::IsVisuOn(const CKvSpecObject* object) {
  if (HasBodyIndex(object)) return FindInt(object, "VisuOnOff").value_or(1);
  // An object that is no body is off when its block has a tool path of some length for it.
  // ShowingBody takes 0 as used up.
  return Block::GetToolPathLength(GetBlock(object), GetSignedId(object)) > 0 ? 0 : 1;
}
