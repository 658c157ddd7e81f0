// The typed value of an attribute or a literal: a list of integers, reals, strings or objects. Most values
// hold one element and a document has millions of them, so the first element needs no storage of its own.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include "norvlumo/api/export.h"
#include "norvlumo/platform/windows_macros.h"
#include "norvlumo/reader/core/base/compact_list.h"
#include "norvlumo/reader/core/base/integer_list.h"

class CKvSpecObject;

enum class SpecValueKind : std::int32_t { kInt = 0, kDouble = 1, kString = 2, kObject = 3, kNone = 4 };

// Queries answer on a null value too: kNone, 0 elements, -1, -1.0 and null. An element of the other number
// kind is converted; any other kind is missing.
class NORVLUMO_API CKvSpecVal {
public:
  CKvSpecVal() = default;
  CKvSpecVal(const CKvSpecVal&) = delete;
  CKvSpecVal& operator=(const CKvSpecVal&) = delete;
  virtual ~CKvSpecVal() = default;

  static SpecValueKind GetValueKind(const CKvSpecVal* value) {
    return value == nullptr ? SpecValueKind::kNone : value->Kind();
  }
  static std::int32_t GetValueCount(const CKvSpecVal* value) { return value == nullptr ? 0 : value->Count(); }
  // 0 for a value of another kind.
  static std::int32_t CountOfKind(const CKvSpecVal* value, SpecValueKind kind) {
    return GetValueKind(value) == kind ? GetValueCount(value) : 0;
  }
  static std::int32_t GetInt(const CKvSpecVal* value, std::int32_t index);
  static double GetDouble(const CKvSpecVal* value, std::int32_t index);
  static CKvSpecObject* GetObject(const CKvSpecVal* value, std::int32_t index);
  // Empty for any other kind. An element can be null.
  static std::span<CKvSpecObject* const> GetObjects(const CKvSpecVal* value);
  // Nothing for an empty string.
  static std::optional<std::string> GetString(const CKvSpecVal* value, std::int32_t index);
  // The same without a copy: null, or a text that lives as long as the block.
  static const char* GetText(const CKvSpecVal* value, std::int32_t index);

private:
  virtual SpecValueKind Kind() const = 0;
  virtual std::int32_t Count() const = 0;
};

template <typename List, SpecValueKind kind>
class SpecValueOf : public CKvSpecVal {
public:
  static constexpr SpecValueKind kKind = kind;

  const List& Elements() const { return elements_; }

protected:
  List elements_;

private:
  SpecValueKind Kind() const final { return kind; }
  std::int32_t Count() const final { return elements_.Size(); }
};

class CKvSpecValInt final : public SpecValueOf<norvlumo::IntegerList, SpecValueKind::kInt> {
public:
  void Reserve(std::size_t count) { elements_.Reserve(count); }
  void AddInt(std::int32_t element) { elements_.Append({&element, 1}); }
  void AddInts(std::span<const std::int32_t> elements) { elements_.Append(elements); }
};

class CKvSpecValDouble final : public SpecValueOf<norvlumo::CompactList<double>, SpecValueKind::kDouble> {
public:
  void AddDouble(double element) { elements_.Append(element); }
};

// Strings belong to the spec stream.
class CKvSpecValString final
    : public SpecValueOf<norvlumo::CompactList<const char*>, SpecValueKind::kString> {
public:
  void AddString(const char* element) { elements_.Append(element); }
};

class CKvSpecValSpecObject final
    : public SpecValueOf<norvlumo::CompactList<CKvSpecObject*>, SpecValueKind::kObject> {
public:
  void AddObject(CKvSpecObject* element) { elements_.Append(element); }
};

// Null for a value of another kind.
template <typename Value, typename AnyValue>
Value* SpecValueAs(AnyValue* value) {
  return CKvSpecVal::GetValueKind(value) == Value::kKind ? static_cast<Value*>(value) : nullptr;
}
