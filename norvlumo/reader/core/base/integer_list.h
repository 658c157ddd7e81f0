// A growable array of integers that takes a byte for each as long as none needs more, since the icon of a
// material has thousands. A single one is kept in place.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>

namespace norvlumo {

// Capacity and width together tell which member of the union is in use: capacity 1 means the
// integer in place, whatever the width says, and a larger one means an owned array of bytes or of
// whole integers. A list that has become wide stays so.
class IntegerList {
public:
  // Holds an index and no address into the storage, so it outlasts a move to a larger or wider
  // array, though not the list itself.
  class Iterator {
  public:
    using value_type = std::int32_t;
    using difference_type = std::ptrdiff_t;

    Iterator() = default;
    Iterator(const IntegerList& list, std::size_t index) : list_(&list), index_(index) {}
    std::int32_t operator*() const { return (*list_)[index_]; }
    Iterator& operator++() { return ++index_, *this; }
    Iterator operator++(int) { return {*list_, index_++}; }
    bool operator==(const Iterator&) const = default;

  private:
    const IntegerList* list_ = nullptr;
    std::size_t index_ = 0;
  };

  IntegerList() : one_{} {}
  IntegerList(const IntegerList&) = delete;
  IntegerList& operator=(const IntegerList&) = delete;
  ~IntegerList() { Free(); }

  std::int32_t Size() const { return static_cast<std::int32_t>(size_); }
  Iterator begin() const { return {*this, 0}; }
  Iterator end() const { return {*this, size_}; }
  bool Has(std::int64_t index) const { return index >= 0 && index < size_; }
  std::int32_t operator[](std::size_t index) const {
    if (capacity_ == 1) return one_;
    return isWide_ ? wide_[index] : narrow_[index];
  }

  // Makes room for that many in all.
  void Reserve(std::size_t count) {
    if (count > capacity_) Relocate(count, isWide_);
  }
  void Append(std::span<const std::int32_t> integers) {
    const std::size_t size = size_ + integers.size();
    const bool isWide = isWide_ || !std::ranges::all_of(integers, FitsByte);
    if (size > capacity_) {
      // Appending 5, 6 and 300 to an empty list asks for max(3, 2) = 3 places, wide because of the
      // 300.
      Relocate((std::max)(size, std::size_t{capacity_} * 2), isWide);
    } else if (isWide != isWide_ && capacity_ > 1) {
      // The capacity stays and the width changes. A list in place is left out, since its one
      // integer has full width already.
      Relocate(capacity_, isWide);
    }
    if (capacity_ == 1) {
      // At capacity 1 there is at most one integer to copy, and then the list was empty.
      std::ranges::copy(integers, &one_);
    } else if (isWide) {
      std::ranges::copy(integers, wide_ + size_);
    } else {
      std::ranges::transform(integers, narrow_ + size_, ToByte);
    }
    size_ = static_cast<std::uint32_t>(size) & kMostIntegers;
    isWide_ = isWide;
  }

private:
  static constexpr std::uint32_t kMostIntegers = 0x7FFFFFFF;  // that size_ can count

  static std::uint8_t ToByte(std::int32_t integer) { return static_cast<std::uint8_t>(integer); }
  // True from 0 to 255. -1 turns into 255, differs from itself, and so makes the list wide.
  static bool FitsByte(std::int32_t integer) { return integer == ToByte(integer); }

  template <typename T>
  T* CopyTo(T* room) const {
    // Reads by the old layout, so capacity, width and pointer must not change before the copy is
    // done.
    for (std::size_t i = 0; i < size_; ++i) room[i] = static_cast<T>((*this)[i]);
    return room;
  }
  // To room for more than one.
  void Relocate(std::size_t capacity, bool isWide) {
    if (isWide) {
      std::int32_t* wide = CopyTo(new std::int32_t[capacity]);
      // Comes after the allocation, so that the list is still whole if that throws, and before the
      // new capacity and width are set, because they choose what is deleted.
      Free();
      wide_ = wide;
    } else {
      std::uint8_t* narrow = CopyTo(new std::uint8_t[capacity]);
      Free();
      narrow_ = narrow;
    }
    capacity_ = static_cast<std::uint32_t>(capacity);
    isWide_ = isWide;
  }
  void Free() {
    if (capacity_ == 1) return;
    if (isWide_) {
      delete[] wide_;
    } else {
      delete[] narrow_;
    }
  }

  std::uint32_t size_ : 31 = 0;
  std::uint32_t isWide_ : 1 = false;  // one of them needs more than a byte
  std::uint32_t capacity_ = 1;
  union {
    std::int32_t one_;
    std::int32_t* wide_;
    std::uint8_t* narrow_;
  };
};

}  // namespace norvlumo
