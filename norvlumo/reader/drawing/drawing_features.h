// Short ways to the types and values of a drawing's features. All functions take null.
#pragma once

#include <algorithm>
#include <optional>
#include <span>

#include "norvlumo/reader/core/spec/feature_types.h"
#include "norvlumo/reader/drafting/drafting_types.h"
#include "norvlumo/reader/drafting/feature_values.h"
#include "norvlumo/reader/drawing/view_transform.h"

namespace norvlumo::drawing {

using namespace drafting;

inline bool Is(const Object* feature, const SpecType& type) { return Object::IsOfType(feature, type); }
inline bool IsSketchElement(const Object* feature) {
  return Object::GetCatalogIndex(feature) == catalogs::kSketchElements;
}
// Not null, a literal or a reference.
inline bool IsFeature(const Object* object) {
  return CKvSpecBlock::FindFeature(Object::GetBlock(object), Object::GetId(object)) != nullptr;
}

inline std::span<Object* const> Members(const Object* feature) { return Listed(feature, "_FtrList"); }

inline std::int32_t RealCount(const Object* feature, const char* name) {
  return CountIn(feature, name, SpecValueKind::kDouble);
}
inline SpecValueKind KindOf(const Object* feature, const char* name) {
  return CKvSpecVal::GetValueKind(Object::FindValue(feature, name));
}

// Of the literal that the attribute refers to first.
inline std::optional<double> LiteralReal(const Object* feature, const char* name) {
  const CKvSpecVal* value = Object::GetLiteralValue(Referenced(feature, name));
  if (CKvSpecVal::CountOfKind(value, SpecValueKind::kDouble) == 0) return std::nullopt;
  return CKvSpecVal::GetDouble(value, 0);
}

inline bool IsFinite(const DrwPoint& point) { return std::isfinite(point[0]) && std::isfinite(point[1]); }

// The reals of "DataBloc", if they are just so many and all finite.
template <std::size_t kCount>
std::optional<std::array<double, kCount>> DataBloc(const Object* feature) {
  const CKvSpecVal* value = Object::FindValue(feature, "DataBloc");
  if (CKvSpecVal::CountOfKind(value, SpecValueKind::kDouble) != kCount) return std::nullopt;
  std::array<double, kCount> reals;
  for (std::int32_t i = 0; double& real : reals) {
    real = CKvSpecVal::GetDouble(value, i++);
    if (!std::isfinite(real)) return std::nullopt;
  }
  return reals;
}

// The answer of a getter: the output stays as it is without a value.
template <typename Value, typename Out>
CKv_ERROR Answer(const std::optional<Value>& value, Out& out, CKv_ERROR otherwise) {
  if (value) out = *value;
  return value ? CKV_DONE : otherwise;
}

// Hands out what `make` gives, and leaves null where it gives none or the memory is short.
template <typename Class, typename Make>
CKv_ERROR HandOut(std::unique_ptr<Class>& out, CKv_ERROR otherwise, Make make) noexcept {
  out.reset();
  return Guarded([&] { return DoneIf((out = make()) != nullptr, otherwise); });
}

// The id of the list's entry that an attribute names by its number, counted from 1.
inline CKv_ERROR AnswerCurrentId(const Object* owner, const char* current, const char* list,
                                 CKv_ERROR unusable, std::int32_t& id) {
  std::int32_t number = 0;
  if (const CKv_ERROR status = ReadInt(owner, current, number); status != CKV_DONE)
    return status == CKV_NOTHING ? unusable : status;
  const Object* entry = number > 0 ? Referenced(owner, list, number - 1) : nullptr;
  if (entry == nullptr) return CKV_OBJECT_MISSING;
  id = Object::GetSignedId(entry);
  return CKV_DONE;
}

}  // namespace norvlumo::drawing
