// Ownership of the values that a host fills: plain fields, among them pointers that the value owns.
//
// A host hands memory over by setting such a field: a text from CopyText or the C allocator, an object from
// new, an array from new[]. The value releases it at its end, and copies of the value get their own copies.
#pragma once

#include <algorithm>
#include <cstddef>
#include <exception>
#include <memory>
#include <type_traits>
#include <utility>

#include "norvlumo/api/export.h"

namespace norvlumo {

// A zero-terminated copy that a value can own; null for null.
NORVLUMO_API char* CopyText(const char* text);
NORVLUMO_API void ReleaseText(char* text) noexcept;

// A type with owned fields tells them, with the number of values in arrays:
//   void ForEachOwned(auto own) { own(text); own(object); own(array, count); own(points, count, 3); }
// CopyOwned gives each field a copy of what it points at, ReleaseOwned releases that. A type that leaves
// fields to whatever value holds it tells those in ForEachHeld instead.

template <typename T, typename Own>
void OwnHeldFields(T& value, Own own) {
  if constexpr (requires { value.ForEachHeld(own); }) value.ForEachHeld(own);
}

template <typename T, typename Own>
void ForEachElement(T* array, std::size_t size, Own own) {
  for (std::size_t i = 0; i < size; ++i) {
    if constexpr (std::is_pointer_v<T>) {
      own(array[i]);
    } else {
      OwnHeldFields(array[i], own);
    }
  }
}

// Polymorphic objects are copied by Clone, which their families declare: the copy has the object's own class.
template <typename T>
T* CopyObject(const T& object) {
  if constexpr (std::is_polymorphic_v<T>) {
    return Clone(object);
  } else {
    return new T(object);
  }
}

// Goes on when memory runs out, so that in the end no field points at what the original owns: each has its
// copy or is null.
struct CopyOwned {
  std::exception_ptr& failure;

  void operator()(char*& text) const { Replace(text, CopyText); }

  template <typename T>
  void operator()(T*& object) const {
    Replace(object, [](const T* source) { return CopyObject(*source); });
    if (object != nullptr) OwnHeldFields(*object, *this);
  }

  template <typename T>
  void operator()(T*& array, int count, int valuesEach = 1) const {
    if (count <= 0 || valuesEach <= 0) array = nullptr;
    const std::size_t size = std::size_t(count) * std::size_t(valuesEach);
    Replace(array, [size](const T* source) {
      std::unique_ptr<T[]> copy(new T[size]);
      std::copy_n(source, size, copy.get());
      return copy.release();
    });
    if (array != nullptr) ForEachElement(array, size, *this);
  }

  template <typename T>
  void Replace(T*& field, auto copy) const {
    try {
      if (const T* source = std::exchange(field, nullptr)) field = copy(source);
    } catch (...) {
      failure = std::current_exception();
    }
  }
};

struct ReleaseOwned {
  void operator()(char*& text) const { ReleaseText(std::exchange(text, nullptr)); }

  template <typename T>
  void operator()(T*& object) const {
    if (object != nullptr) OwnHeldFields(*object, *this);
    delete std::exchange(object, nullptr);
  }

  template <typename T>
  void operator()(T*& array, int count, int /*valuesEach*/ = 1) const {
    if (array != nullptr && count > 0) ForEachElement(array, std::size_t(count), *this);
    delete[] std::exchange(array, nullptr);
  }
};

// Copies, moves and end of a value whose fields, with their ForEachOwned, stand in Fields.
template <typename Fields>
struct OwningValue : Fields {
  OwningValue() = default;
  OwningValue(const OwningValue& other) : Fields(other) {
    std::exception_ptr failure;
    this->ForEachOwned(CopyOwned{failure});
    if (!failure) return;
    this->ForEachOwned(ReleaseOwned());
    std::rethrow_exception(failure);
  }
  OwningValue(OwningValue&& other) noexcept : Fields(std::move(static_cast<Fields&>(other))) {
    static_cast<Fields&>(other) = Fields();
  }
  OwningValue& operator=(OwningValue other) noexcept {
    std::swap(static_cast<Fields&>(*this), static_cast<Fields&>(other));
    return *this;
  }
  ~OwningValue() { this->ForEachOwned(ReleaseOwned()); }
};

}  // namespace norvlumo
