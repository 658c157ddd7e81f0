// The thickness and the type of a feature's lines, or of its edges. Both are found in the same ways.
#include "norvlumo/reader/core/spec/graphics/spec_graphics.h"

using namespace spec_graphics;

namespace {

// What sets thickness apart from type, so that Inherit and Resolve can serve both. A value of -1
// from decode is taken as no value.
struct LineField {
  bool (*decode)(const Property*, std::int32_t&);
  std::int32_t edgeDefault;  // lines have 1
  bool skipsNestedSets;      // else only the innermost of them
};
// An edge for which no value is found therefore gets thickness 2, but type 1.
constexpr LineField kThicknessField{Property::GetLineThickness, 2, false};
constexpr LineField kType{Property::GetLineType, 1, true};

// The kinds of entities that callers ask for.
enum Mode : std::int32_t { kSurfaces = 1, kCurves = 2, kPoints = 3, kMixed = 4 };

const Property* LineRecordOf(const Object* object, bool edge) {
  return Object::FindProperty(object, edge ? "VPEdge" : "VPLine");
}

// Leaves the value when the object has none.
bool TakeOwnValue(const Object* object, const LineField& field, bool edge, std::int32_t& value) {
  // Decoded into a variable of its own, so that a failure shows as -1 and the default in value
  // survives.
  std::int32_t own = -1;
  field.decode(LineRecordOf(object, edge), own);
  if (own != -1) value = own;
  return own != -1;
}

bool IsPlane(const Object* object) { return Object::IsOfType(object, spec_type::kGsmPlane); }
bool IsSketch(const Object* object) { return Object::IsOfType(object, spec_type::kSketch); }

// Geometrical sets hand nothing down; a body that was used up inherits from the one that uses it.
const Object* NextToInherit(const Object* object, const LineField& field) {
  const Object* next = Object::GetFather(object);
  // A body without a father is not asked for its user, so the walk ends there.
  if (next != nullptr && Object::IsOfType(object, spec_type::kMechanicalTool)) {
    if (const Object* user = EnclosingTool(object)) next = user;
  }
  // For an object in set A in set B, the type passes both sets, while the thickness passes only A
  // and goes on to B.
  if (field.skipsNestedSets) return FindUpwards(next, [](const Object* at) { return !IsOpenBody(at); });
  return IsOpenBody(next) ? Object::GetFather(next) : next;
}

bool Inherit(const Object* object, const LineField& field, bool edge, std::int32_t& value) {
  if (object == nullptr) return false;
  value = edge ? field.edgeDefault : 1;
  // The search for the innermost body or set begins with the object itself. If it is an open body,
  // the object's own value or the default is final.
  const bool standsInSet = IsOpenBody(FindUpwards(object, IsTool));
  for (SpecWalk at(object); at;) {
    if (TakeOwnValue(at, field, edge, value) || standsInSet) return true;
    at.MoveTo(NextToInherit(at, field));
    // The part ends the search without being asked, and the default counts as an answer. Only a
    // chain that runs out before a part gives false.
    if (IsPart(at)) return true;
  }
  return false;
}

// Of all bodies only a hybrid one at the top of the part has a say.
bool IsHeard(const Object* object, bool edge) {
  return !Object::IsBody(object) ||
         (Object::IsOfType(object, spec_type::kHybridBody) && IsPart(Object::GetFather(object)) &&
          LineRecordOf(object, edge) != nullptr);
}

bool Resolve(const Object* object, const LineField& field, bool edge, std::int32_t mode,
             std::int32_t& value) {
  if (object == nullptr) return false;
  value = 1;
  const bool isFlat = IsPlane(object) || IsSketch(object);
  // Planes, sketches and curves have no edges, and surfaces or mixed geometry have no lines unless
  // the object is a plane or sketch. These cases and points get 1 at once.
  const bool hasNoSuchLines =
      edge ? isFlat || mode == kCurves : !isFlat && (mode == kSurfaces || mode == kMixed);
  if (mode == kPoints || hasNoSuchLines) return true;

  // Set only after the early return, so that an object without edges gets thickness 1 and not 2.
  if (edge) value = field.edgeDefault;
  for (SpecWalk at(object); at;) {
    if (TakeOwnValue(at, field, edge, value)) return true;
    // An edge record without a value does not end the search, but it resets the default: 1 for a
    // plane, otherwise that of the field.
    if (edge && LineRecordOf(at, edge) != nullptr) value = IsPlane(at) ? 1 : field.edgeDefault;
    // Nothing above a sketch is asked, so its lines without a value of their own get 1.
    if (IsSketch(at)) return true;
    // Bodies that are not heard are stepped over, so their records play no part in the result.
    at.MoveTo(FindUpwards(Object::GetFather(at), [&](const Object* above) { return IsHeard(above, edge); }));
    if (IsPart(at)) return true;
  }
  return false;
}

}  // namespace

// Reads the object's own record only and inherits nothing. Its decoder is also a different one
// from that of the queries below.
bool CKvSpecObject::GetLineThickness(const CKvSpecObject* object, std::int32_t& thickness) {
  return object != nullptr && Property::GetLineRecordThickness(FindProperty(object, "VPLine"), thickness);
}

bool CKvSpecObject::GetLineType(const CKvSpecObject* object, std::int32_t& type) {
  return object != nullptr && Property::GetLineRecordType(FindProperty(object, "VPLine"), type);
}

bool CKvSpecObject::GetInheritedLineThickness(const CKvSpecObject* object, bool edge,
                                              std::int32_t& thickness) {
  return Inherit(object, kThicknessField, edge, thickness);
}

bool CKvSpecObject::GetInheritedLineType(const CKvSpecObject* object, bool edge, std::int32_t& type) {
  return Inherit(object, kType, edge, type);
}

// Unlike GetInheritedLineThickness this heeds the kind of entity. The mode is compared with the
// values of Mode, and a number outside them rules out neither lines nor edges by itself.
bool CKvSpecObject::ResolveLineThickness(const CKvSpecObject* object, bool edge, std::int32_t mode,
                                         std::int32_t& thickness) {
  return Resolve(object, kThicknessField, edge, mode, thickness);
}

bool CKvSpecObject::ResolveLineType(const CKvSpecObject* object, bool edge, std::int32_t mode,
                                    std::int32_t& type) {
  return Resolve(object, kType, edge, mode, type);
}
