// Short ways to the attributes of spec objects, for the readers of parts, products, drawings and annotations.
// All of them take null.
#pragma once

#include <cstdint>
#include <span>

#include "norvlumo/reader/core/spec/spec_object.h"

namespace norvlumo::spec_lookups {

inline bool Has(const CKvSpecObject* object, const char* name) {
  return CKvSpecObject::FindAttribute(object, name) != nullptr;
}

// Empty unless the attribute lists objects. An element can be null.
inline std::span<CKvSpecObject* const> Listed(const CKvSpecObject* object, const char* name) {
  return CKvSpecObject::GetReferencedObjects(object, name);
}

// Null outside that list.
inline const CKvSpecObject* Referenced(const CKvSpecObject* object, const char* name,
                                       std::int32_t index = 0) {
  return CKvSpecObject::GetReferencedObject(object, name, index);
}

// 0 for a value of another kind.
inline std::int32_t CountIn(const CKvSpecObject* object, const char* name, SpecValueKind kind) {
  return CKvSpecVal::CountOfKind(CKvSpecObject::FindValue(object, name), kind);
}

// The block's; null for a text that is missing or empty.
inline const char* TextAt(const CKvSpecObject* object, const char* name, std::int32_t index = 0) {
  return CKvSpecVal::GetText(CKvSpecObject::FindValue(object, name), index);
}

// The first reference into another container, or null.
inline const CKvRawData* RawLinkOf(const CKvSpecObject* object, const char* name) {
  return CKvSpecAttribute::GetRawData(CKvSpecObject::FindAttribute(object, name), 0);
}

// The id of the object that it names there; 0 without one.
inline std::int32_t RawIdOf(const CKvSpecObject* object, const char* name) {
  return CKvRawData::GetReferencedId(RawLinkOf(object, name));
}

}  // namespace norvlumo::spec_lookups
