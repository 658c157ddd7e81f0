// Short ways to the data blocks and attributes of drafting features and annotations. All of them take null.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "norvlumo/format/texts.h"
#include "norvlumo/reader/core/base/lists.h"
#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/core/base/reader_errors.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/core/spec/spec_lookups.h"

namespace norvlumo::drafting {

using namespace spec_lookups;

using Object = CKvSpecObject;
using Block = CKvSpecBlock;

// For the classes that hosts get, which stand outside the library's namespace.
using norvlumo::CountOf;
using norvlumo::ElementAt;
using norvlumo::TextOrEmpty;

inline bool IsInside(std::int64_t index, std::int64_t count) { return index >= 0 && index < count; }
inline CKv_ERROR DoneIf(bool isDone, CKv_ERROR otherwise = CKV_NOTHING) {
  return isDone ? CKV_DONE : otherwise;
}
// The queries in the braces are all asked, from left to right.
inline CKv_ERROR FirstFailure(std::initializer_list<CKv_ERROR> statuses) {
  for (const CKv_ERROR status : statuses) {
    if (status != CKV_DONE) return status;
  }
  return CKV_DONE;
}
template <typename List>
typename List::value_type ItemOr(const List& list, std::int64_t index,
                                 typename List::value_type missing = {}) {
  return IsInside(index, CountOf(list)) ? list[static_cast<std::size_t>(index)] : missing;
}
template <typename... Values>
bool IsOneOf(std::int32_t value, Values... values) {
  return ((value == values) || ...);
}

// No query throws.
template <typename Work>
CKv_ERROR Guarded(Work work) noexcept {
  return ReaderCall::Guarded(CKV_NOT_BUILT, work);
}
inline CKv_ERROR CopyText(std::string_view text, std::string& copy) noexcept {
  copy.clear();
  return Guarded([&] {
    copy = text;
    return CKV_DONE;
  });
}
// Null for want of memory.
template <typename Class, typename... Arguments>
std::unique_ptr<Class> New(Arguments&&... arguments) noexcept {
  return ReaderCall::Guarded(std::unique_ptr<Class>(),
                             [&] { return std::make_unique<Class>(std::forward<Arguments>(arguments)...); });
}

// Red stands in the highest byte; 255, which means no colour, gives black.
constexpr KvRgb ColorOfInteger(std::int32_t color) {
  return {(color >> 24) & 255, (color >> 16) & 255, (color >> 8) & 255};
}

// A data block. Outside its lists it gives 0, unless told otherwise, and empty texts.
class Data {
public:
  using Raw = CKvSpecDataBlock;
  Data(const Object* object, const char* name) : block_(Object::FindDataBlock(object, name)) {}

  explicit operator bool() const { return block_ != nullptr; }
  const Raw* Get() const { return block_; }
  std::int32_t Ints() const { return block_ ? Raw::GetIntCount(block_) : 0; }
  std::int32_t Reals() const { return block_ ? Raw::GetDoubleCount(block_) : 0; }
  std::int32_t Texts() const { return block_ ? Raw::GetStringCount(block_) : 0; }
  std::int32_t Ids() const { return block_ ? Raw::GetObjectIdCount(block_) : 0; }
  std::int32_t Links() const { return block_ ? Raw::GetLinkIdCount(block_) : 0; }
  std::int32_t Buffers() const { return block_ ? Raw::GetBufferCount(block_) : 0; }
  std::int32_t Int(std::int32_t i, std::int32_t missing = 0) const {
    return IsInside(i, Ints()) ? Raw::GetInt(block_, i) : missing;
  }
  KvRgb Color(std::int32_t i) const { return ColorOfInteger(Int(i)); }
  double Real(std::int32_t i, double missing = 0) const {
    return IsInside(i, Reals()) ? Raw::GetDouble(block_, i) : missing;
  }
  std::string_view Text(std::int32_t i) const {
    return IsInside(i, Texts()) ? TextOrEmpty(Raw::GetString(block_, i)) : "";
  }
  std::int32_t Id(std::int32_t i) const { return IsInside(i, Ids()) ? Raw::GetObjectId(block_, i) : 0; }
  std::int32_t Link(std::int32_t i) const { return IsInside(i, Links()) ? Raw::GetLinkId(block_, i) : 0; }
  // What a buffer refers to, if it is a reference record of that size.
  std::int32_t BufferId(std::int32_t i, std::size_t size) const {
    const auto bytes = CKvByteBuffer::GetBytes(IsInside(i, Buffers()) ? Raw::GetBuffer(block_, i) : nullptr);
    return bytes.size() == size ? CKvRawData::GetReferencedId(bytes) : 0;
  }

private:
  const Raw* block_;
};

inline const Object* ObjectIn(const Block* block, std::int32_t id) {
  return Block::FindObject(block, static_cast<std::uint32_t>(id));
}
inline const Object* FeatureIn(const Block* block, std::int32_t id) {
  return Block::FindFeature(block, static_cast<std::uint32_t>(id));
}
inline const Object* ReferenceIn(const Block* block, std::int32_t id) {
  return Block::FindReference(block, static_cast<std::uint32_t>(id));
}
inline const Object* LiteralIn(const Block* block, std::int32_t id) {
  return Block::FindLiteral(block, static_cast<std::uint32_t>(id));
}

inline bool LacksValue(const Object* object, const char* name) {
  return Has(object, name) && Object::FindValue(object, name) == nullptr;
}
inline std::int32_t IntAt(const Object* object, const char* name, std::int32_t index = 0,
                          std::int32_t missing = 0) {
  return IsInside(index, CountIn(object, name, SpecValueKind::kInt))
             ? CKvSpecVal::GetInt(Object::FindValue(object, name), index)
             : missing;
}
inline double RealAt(const Object* object, const char* name, std::int32_t index = 0, double missing = 0) {
  return IsInside(index, CountIn(object, name, SpecValueKind::kDouble))
             ? CKvSpecVal::GetDouble(Object::FindValue(object, name), index)
             : missing;
}
template <std::size_t kCount>
std::array<double, kCount> RealsFrom(const Object* object, const char* name, std::int32_t first = 0) {
  std::array<double, kCount> reals;
  for (double& real : reals) real = RealAt(object, name, first++);
  return reals;
}
inline std::int32_t PropertyNumber(const Object* object, const char* name, std::int32_t missing) {
  const CKvSpecProperty* property = Object::FindProperty(object, name);
  return property == nullptr ? missing : property->GetNumber();
}
inline double RealOfLiteral(const Object* literal) {
  const CKvSpecVal* value = Object::GetLiteralValue(literal);
  return CKvSpecVal::CountOfKind(value, SpecValueKind::kDouble) > 0 ? CKvSpecVal::GetDouble(value, 0) : 0;
}
// Empty for a literal that holds no text.
inline std::string_view TextOfLiteral(const Object* literal) {
  const CKvSpecVal* value = Object::GetLiteralValue(literal);
  return CKvSpecVal::CountOfKind(value, SpecValueKind::kString) > 0
             ? TextOrEmpty(CKvSpecVal::GetText(value, 0))
             : "";
}
inline CKv_ERROR ReadLiteralText(const Object* literal, std::string& text) {
  text.clear();
  const CKvSpecVal* value = Object::GetLiteralValue(literal);
  if (value == nullptr) return CKV_VALUE_MISSING;
  if (CKvSpecVal::GetValueCount(value) == 0) return CKV_DONE;
  if (CKvSpecVal::GetValueKind(value) != SpecValueKind::kString) return CKV_WRONG_VALUE;
  return CopyText(TextOfLiteral(literal), text);
}
// The value stays where none is stored.
inline CKv_ERROR ReadInt(const Object* object, const char* name, std::int32_t& value) {
  if (object == nullptr) return CKV_OBJECT_MISSING;
  if (!Has(object, name)) return CKV_ATTRIBUTE_MISSING;
  value = IntAt(object, name, 0, value);
  return DoneIf(CountIn(object, name, SpecValueKind::kInt) > 0);
}

inline bool IsA(const Object* object, std::string_view lateType) {
  return TextOrEmpty(Object::GetLateType(object)) == lateType;
}

}  // namespace norvlumo::drafting
