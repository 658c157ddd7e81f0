// A growable array of plain values that keeps a single one in place. It is for records that a document has
// in great numbers, whose lists are mostly short.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <utility>

namespace norvlumo {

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
  const T* begin() const { return Data(); }
  const T* end() const { return Data() + size_; }
  bool Has(std::int64_t index) const { return index >= 0 && index < size_; }
  const T& operator[](std::size_t index) const { return Data()[index]; }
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
