// The typed value of an attribute or a literal: a list of integers, reals, strings or objects. Most values
// hold one element and a document has millions of them, so the first element needs no storage of its own.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>

#include "norvlumo/api/export.h"

class CKvSpecObject;

namespace norvlumo {

// A growable array of plain values that keeps a single one in place.
template <typename T>
class CompactList {
public:
  CompactList() : one_{} {}
  CompactList(CompactList&& other) noexcept
      : size_(std::exchange(other.size_, 0)), capacity_(std::exchange(other.capacity_, 1)) {
    if (capacity_ > 1) {
      many_ = other.many_;
    } else {
      one_ = other.one_;
    }
  }
  CompactList& operator=(CompactList&&) = delete;
  ~CompactList() {
    if (capacity_ > 1) delete[] many_;
  }

  std::int32_t Size() const { return static_cast<std::int32_t>(size_); }
  const T* Data() const { return capacity_ > 1 ? many_ : &one_; }
  bool Has(std::int64_t index) const { return index >= 0 && index < size_; }
  void Append(T value) {
    if (size_ == capacity_) {
      T* grown = new T[std::size_t{capacity_} * 2];
      std::copy(Data(), Data() + size_, grown);
      if (capacity_ > 1) delete[] many_;
      many_ = grown;
      capacity_ *= 2;
    }
    (capacity_ > 1 ? many_ : &one_)[size_++] = value;
  }

private:
  std::uint32_t size_ = 0;
  std::uint32_t capacity_ = 1;
  union {
    T one_;
    T* many_;
  };
};

}  // namespace norvlumo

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

template <typename T, SpecValueKind kind>
class SpecValueOf : public CKvSpecVal {
public:
  const norvlumo::CompactList<T>& Elements() const { return elements_; }

protected:
  norvlumo::CompactList<T> elements_;

private:
  SpecValueKind Kind() const final { return kind; }
  std::int32_t Count() const final { return elements_.Size(); }
};

class CKvSpecValInt final : public SpecValueOf<std::int32_t, SpecValueKind::kInt> {
public:
  void AddInt(std::int32_t element) { elements_.Append(element); }
};

class CKvSpecValDouble final : public SpecValueOf<double, SpecValueKind::kDouble> {
public:
  void AddDouble(double element) { elements_.Append(element); }
};

// Strings belong to the spec stream.
class CKvSpecValString final : public SpecValueOf<const char*, SpecValueKind::kString> {
public:
  void AddString(const char* element) { elements_.Append(element); }
};

class CKvSpecValSpecObject final : public SpecValueOf<CKvSpecObject*, SpecValueKind::kObject> {
public:
  void AddObject(CKvSpecObject* element) { elements_.Append(element); }
};
