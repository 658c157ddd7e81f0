// The numbers of a drafting feature's attributes. All of them take a null feature.
#pragma once

#include "norvlumo/reader/core/spec/spec_object.h"

namespace norvlumo::drafting {

inline bool HasAttribute(const CKvSpecObject* feature, const char* name) {
  return CKvSpecObject::FindAttribute(feature, name) != nullptr;
}
inline int RealCount(const CKvSpecObject* feature, const char* name) {
  return CKvSpecVal::CountOfKind(CKvSpecObject::FindValue(feature, name), SpecValueKind::kDouble);
}
inline double RealOr(const CKvSpecObject* feature, const char* name, double missing = 0, int index = 0) {
  if (index < 0 || index >= RealCount(feature, name)) return missing;
  return CKvSpecVal::GetDouble(CKvSpecObject::FindValue(feature, name), index);
}
inline int IntOr(const CKvSpecObject* feature, const char* name, int missing = 0) {
  return CKvSpecObject::FindInt(feature, name).value_or(missing);
}
inline const CKvSpecObject* FirstObject(const CKvSpecObject* feature, const char* name) {
  const auto objects = CKvSpecObject::GetReferencedObjects(feature, name);
  return objects.empty() ? nullptr : objects.front();
}

// Red stands in the highest byte.
constexpr KvRgb ColorOfInteger(std::int32_t color) {
  return {(color >> 24) & 255, (color >> 16) & 255, (color >> 8) & 255};
}

}  // namespace norvlumo::drafting
