// The colour and the transparency of a feature: its own, or that of a body or set above it. Callers differ in
// how far they look, so there is a query for each way.
#include "norvlumo/reader/core/spec/graphics/preset_colors.h"
#include "norvlumo/reader/core/spec/graphics/spec_graphics.h"

using namespace spec_graphics;

namespace {

// The names are not ranked: the record that stands first among the object's properties wins,
// whichever of the names it bears. Records without a colour are passed over, so a later one can
// still answer.
bool TakeFirstColor(const Object* object, Names names, KvRgb& color) {
  return Property::ReadColor(FindRecord(object, names, Property::HasColor), color);
}

// The walks below serve colour and transparency alike, through what an object's own mesh record says.
bool TakeMesh(const Object* object, KvRgb& color) {
  return TakeFirstColor(object, {"VPMesh", "MeshVisuAttr1"}, color);
}

// The test itself decodes into transparency, so of the search only its success matters. A record
// that yields 0 or less does not end it.
bool TakeMesh(const Object* object, std::int32_t& transparency) {
  const auto decodes = [&](const Property* record) {
    return Property::GetTransparency(record, transparency) > 0;
  };
  return FindRecord(object, {"VPMesh", "MeshVisuAttr1"}, decodes) != nullptr;
}

// From the object upwards. The last one asked is the first that ends the search.
template <typename Value, typename Test>
bool TakeMeshUpTo(const Object* object, Value& value, Test endsSearch) {
  for (SpecWalk at(object); at; at.Up()) {
    // The object is asked before the test is, so the one that ends the search still has its say. A
    // null object gives false without a single round.
    if (TakeMesh(at, value)) return true;
    if (endsSearch(at)) break;
  }
  return false;
}

template <typename Value>
bool FindMesh(const Object* object, Value& value, bool inherit) {
  // Without inherit the test holds at once and only the object itself is asked. With it the walk
  // climbs up to and including the first object that has a nameless property.
  return TakeMeshUpTo(object, value, [&](const Object* at) { return !inherit || HasNamelessProperty(at); });
}

template <typename Value>
bool TakeMeshOfBodies(const Object* object, Value& value) {
  // The value is filled in by the test. A body without a mesh value does not end the search, and
  // the object's own record is left out because the search starts at the father.
  const auto takes = [&](const Object* at) { return HasBodyIndex(at) && TakeMesh(ShowingBody(at), value); };
  return FindUpwards(Object::GetFather(object), takes) != nullptr;
}

// Up to the main body, which hands nothing down. A body that was used up leads on to the one that uses it.
template <typename Value>
bool TakeMeshOfTools(const Object* object, Value& value) {
  const auto hasMesh = [](const Object* at) { return Object::HasProperty(at, "VPMesh"); };
  // In a drawing nothing is inherited: the object needs a "VPMesh" of its own.
  if (IsInDrawing(object)) return hasMesh(object) && TakeMesh(object, value);
  const Block* part = PartBlockOf(object);
  if (part == nullptr) return false;
  const auto isEnd = [&](const Object* at) {
    return at == nullptr || Object::GetId(at) == Object::GetId(Block::GetMainTool(part));
  };

  for (SpecWalk at(object); !isEnd(at);) {
    const Object* father = Object::GetFather(at);
    // An object directly below the main body, or without a father, is read only if it has
    // "VPMesh". Further down, "MeshVisuAttr1" alone is enough.
    if ((hasMesh(at) || !isEnd(father)) && TakeMesh(at, value)) return true;
    // A missing "VisuOnOff" does not equal 0, so such a body does not count as used up.
    const bool isUsedUp = !isEnd(father) && !hasMesh(father) &&
                          HasIndexOf(father, spec_type::kMechanicalTool) &&
                          Object::FindInt(father, "VisuOnOff") == 0;
    // The used-up father is stepped over without being asked. If no body uses it, the walk ends
    // there.
    at.MoveTo(isUsedUp ? Block::FindParentToolBody(part, father) : father);
  }
  return false;
}

const Object* FirstListed(const Object* object) { return Object::GetReferencedObject(object, "_FtrList", 0); }

}  // namespace

// The first "VPLine" decides even if it has no colour; a second one is not tried. The result tells
// a colour that was read from the preset.
bool CKvSpecObject::GetLineColor(const CKvSpecObject* object, KvRgb& color) {
  color = norvlumo::kPresetWhite;
  return Property::ReadColor(FindRecord(object, {"VPLine"}), color);
}

bool CKvSpecObject::GetLineColorRecord(const CKvSpecObject* object, KvRgb& color) {
  color = norvlumo::kMissingColor;
  return Property::ReadColor(FindRecord(object, {"VPLine"}), color);
}

// Sets no preset first, unlike the line queries above, so the caller has to heed the result.
bool CKvSpecObject::GetMeshColorRecord(const CKvSpecObject* object, KvRgb& color) {
  return TakeFirstColor(object, {"VPMesh"}, color);
}

bool CKvSpecObject::GetMeshVisuColor(const CKvSpecObject* object, KvRgb& color) {
  return TakeFirstColor(object, {"MeshVisuAttr1"}, color);
}

// Whichever of the four comes first among the properties and has a colour is taken: a coloured
// "VPGlobal" before a coloured "VPMesh" wins.
bool CKvSpecObject::GetPointLineMeshColor(const CKvSpecObject* object, KvRgb& color) {
  return TakeFirstColor(object, {"VPPoint", "VPLine", "VPMesh", "VPGlobal"}, color);
}

bool CKvSpecObject::FindMeshColor(const CKvSpecObject* object, KvRgb& color, bool inherit) {
  return FindMesh(object, color, inherit);
}

// Asks the first listed feature, then the object's own records, then the ancestors from the father
// up. A nameless property on the object cuts off the ancestors, and the surface preset remains for
// when all fail.
bool CKvSpecObject::GetColor(const CKvSpecObject* object, KvRgb& color) {
  color = norvlumo::kPresetSurfaceColor;
  return TakeMesh(FirstListed(object), color) || GetPointLineMeshColor(object, color) ||
         (!HasNamelessProperty(object) && FindMeshColor(GetFather(object), color, true));
}

// The result is the reverse of done: false means that the matter is settled, true that only the
// preset was found.
bool CKvSpecObject::GetBodyMeshColor(const CKvSpecObject* object, KvRgb& color, bool& done) {
  if (done || !TakeMesh(object, color)) return GetInheritedMeshColor(object, color, done);
  done = true;
  return false;
}

// If done is already true on entry, no body is asked, color becomes the solid preset and the
// result is false.
bool CKvSpecObject::GetInheritedMeshColor(const CKvSpecObject* object, KvRgb& color, bool& done) {
  color = norvlumo::kPresetSolidColor;
  done = done || TakeMeshOfBodies(object, color);
  return !done;
}

bool CKvSpecObject::FindToolMeshColor(const CKvSpecObject* object, KvRgb& color) {
  return TakeMeshOfTools(object, color);
}

void CKvSpecObject::FindInheritedColor(const CKvSpecObject* object, std::uint32_t featureId,
                                       const char* propertyName, KvRgb& color, const char* alternateName) {
  constexpr std::int32_t kInheritingType = 1;

  for (SpecWalk at(Block::FindObject(PartBlockOf(object), featureId)); at;) {
    // A body or set goes on to the tool that encloses it in the part, not to its father. Without
    // such a tool the walk ends with it.
    const Object* next = IsTool(at) ? EnclosingTool(at) : GetFather(at);
    if (GetId(next) == 0) next = nullptr;
    // Within another tool a set of that type has no colour of its own.
    if (next == nullptr || !IsOpenBody(at) || FindInt(at, "_Type") != kInheritingType) {
      // Both names are tried on one object before the next is reached, so an alternate name close
      // by beats the proper name further up. If nobody has either, color stays as the caller set
      // it.
      for (const char* name : {propertyName, alternateName}) {
        if (Property::ReadColor(FindProperty(at, name), color)) return;
      }
    }
    at.MoveTo(next);
  }
}

// The result is a code, not a yes or no: GetInheritedTransparency tells 1 from 2. The first record
// of either name is taken untested.
std::int32_t CKvSpecObject::GetTransparency(const CKvSpecObject* object, std::int32_t& transparency) {
  transparency = 0;
  return Property::GetTransparency(FindRecord(object, {"VPAsm", "VPMesh"}), transparency);
}

bool CKvSpecObject::FindMeshTransparency(const CKvSpecObject* object, std::int32_t& transparency,
                                         bool inherit) {
  return FindMesh(object, transparency, inherit);
}

bool CKvSpecObject::FindToolMeshTransparency(const CKvSpecObject* object, std::int32_t& transparency) {
  return TakeMeshOfTools(object, transparency);
}

// Here and in GetMeshOrGlobalTransparency a record without a transparency is an answer too: opaque.
bool CKvSpecObject::GetFeatureTransparency(const CKvSpecObject* object, std::int32_t& transparency) {
  if (TakeMesh(FirstListed(object), transparency)) return true;
  // Cleared again, because the failed try above decodes into the same variable.
  transparency = 0;
  const auto answers = [&](const Property* record) {
    return Property::GetTransparency(record, transparency) != 0;
  };
  if (FindRecord(object, {"VPPoint", "VPLine", "VPMesh"}, answers) != nullptr) return true;
  return !HasNamelessProperty(object) && FindTransparencyUpToOpenBody(object, transparency);
}

bool CKvSpecObject::FindTransparencyUpToOpenBody(const CKvSpecObject* object, std::int32_t& transparency) {
  // The first ancestor that is not an open body is still asked, then the walk stops. For a feature
  // in set A in set B in body C, that is A, B and C, but nothing above C.
  return TakeMeshUpTo(GetFather(object), transparency, [](const Object* at) { return !IsOpenBody(at); });
}

bool CKvSpecObject::GetMeshOrGlobalTransparency(const CKvSpecObject* object, std::int32_t& transparency) {
  if (HasNamelessProperty(object)) return false;
  const auto properties = GetProperties(object);
  for (const std::string_view name : {"VPMesh", "VPGlobal"}) {
    // Searched from the back, so of several records with one name the last counts. If there is a
    // "VPMesh", its answer is final and "VPGlobal" is not looked at.
    const auto last = std::find_if(properties.rbegin(), properties.rend(), [&](const Property& record) {
      return name == Property::GetName(&record);
    });
    if (last != properties.rend()) return Property::GetTransparency(&*last, transparency) != 0;
  }
  return false;
}

bool CKvSpecObject::GetBodyTransparency(const CKvSpecObject* object, std::int32_t& transparency) {
  transparency = 0;
  // An object without a father has nothing to inherit and counts as answered, with 0. A null
  // object gives false.
  return object != nullptr && (GetFather(object) == nullptr || TakeMeshOfBodies(object, transparency));
}

// The root overrides all below it when its extended flags say so.
bool CKvSpecObject::GetInheritedTransparency(const CKvSpecObject* object, std::int32_t& transparency) {
  // Stays -1 only if no object is asked, since GetTransparency begins by setting 0.
  transparency = -1;
  const Object* root =
      FindUpwards(GetFather(object), [](const Object* at) { return GetFather(at) == nullptr; });
  // Code 1 counts only here, at the root. The walk below accepts nothing but code 2, and starts
  // with the object itself.
  if (root != nullptr && GetTransparency(root, transparency) == 1) return true;
  for (SpecWalk at(object); at;) {
    if (GetTransparency(at, transparency) == 2) return true;
    const Object* user = IsTool(at) ? EnclosingTool(at) : nullptr;
    at.MoveTo(user != nullptr ? user : GetFather(at));
  }
  return false;
}
