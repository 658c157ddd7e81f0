// The reader's growable arrays. Positions outside the array are reported on standard output and touch
// nothing; reading there gives a default element.
#pragma once

#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

namespace norvlumo {
void PrintRangeMessage(const char* message);
}

// Elements up to a capacity.
template <typename T>
class CUtTValVector {
public:
  // Starts with 100 default elements. The size of the inner vector is the capacity, so every slot
  // holds a constructed element and T needs a default constructor.
  CUtTValVector() : elements_(kStep) {}
  virtual ~CUtTValVector() = default;
  // Never moved: a vector without its elements would still count them.
  CUtTValVector(const CUtTValVector&) = default;
  CUtTValVector& operator=(const CUtTValVector&) = default;

  std::size_t Capacity() const { return elements_.size(); }
  void resize(std::size_t capacity) { elements_.resize(capacity); }

  T operator()(std::size_t index) const {
    // The limit is the capacity. In the counting vectors below, slots past the count can thus be
    // reached without a report.
    if (index < elements_.size()) return elements_[index];
    norvlumo::PrintRangeMessage("Out of range in T CUtTValVector::operator()(size_t)");
    return T();
  }
  T& operator()(std::size_t index) {
    return At(index, "Out of range in T& CUtTValVector::operator()(size_t)");
  }
  T& operator[](std::size_t index) {
    return At(index, "Out of range in T& CUtTValVector::operator[](size_t)");
  }

protected:
  static constexpr std::size_t kStep = 100;

  std::vector<T> elements_;

private:
  T& At(std::size_t index, const char* message) {
    if (index < elements_.size()) return elements_[index];
    norvlumo::PrintRangeMessage(message);
    // The spare is reset at each access, so a write outside the array is lost and the next such
    // read sees a default element again.
    return spare_ = T();
  }

  T spare_{};
};

// Elements up to a count that grows.
template <typename T>
class CUtTValBaseVector : public CUtTValVector<T> {
public:
  std::size_t Count() const { return count_; }
  const T* begin() const { return this->elements_.data(); }
  const T* end() const { return begin() + count_; }

  // Hides the version of the base class, because shrinking must also lower the count; otherwise
  // end() would point past the elements.
  void resize(std::size_t capacity) {
    CUtTValVector<T>::resize(capacity);
    count_ = std::min(count_, capacity);
  }
  void insertAt(std::size_t position, T value);
  // Goes through insertAt at the count, which is a valid position and so gives no report.
  virtual void append(T value) { insertAt(count_, std::move(value)); }
  T removeAt(std::size_t position) {
    return Remove(position, "Out of range in CUtTValBaseVector::removeAt(size_t)");
  }

protected:
  T Remove(std::size_t position, const char* message);

  std::size_t count_ = 0;
};

// The same with searches by value.
template <typename T>
class CUtTValOrderedVector : public CUtTValBaseVector<T> {
public:
  static constexpr std::size_t kNone = static_cast<std::size_t>(-1);

  // Gives the first match among the counted elements; kNone cannot be a real position.
  virtual std::size_t find(const T& value) const {
    const T* found = std::find(this->begin(), this->end(), value);
    return found == this->end() ? kNone : static_cast<std::size_t>(found - this->begin());
  }
  T removeAt(std::size_t position) {
    return this->Remove(position, "Out of range in CUtTValOrderedVector::removeAt(size_t)");
  }
  virtual bool remove(const T& value);
  // The number of elements removed.
  virtual std::size_t removeAll(const T& value);
};

// The value is taken by copy, so it may come from this vector even though growing moves the
// elements. A position past the count is reported and then treated as an append.
template <typename T>
void CUtTValBaseVector<T>::insertAt(std::size_t position, T value) {
  if (position > count_) {
    norvlumo::PrintRangeMessage("Out of range in CUtTValOrderedVector::insertAt(size_t,T)");
    position = count_;
  }
  auto& elements = this->elements_;
  // Grows by a fixed 100 slots when full. The iterators are taken only afterwards, since resizing
  // invalidates them.
  if (count_ == elements.size()) elements.resize(count_ + this->kStep);
  const auto first = elements.begin() + static_cast<std::ptrdiff_t>(position);
  const auto last = elements.begin() + static_cast<std::ptrdiff_t>(count_);
  // Shifts from the back because the ranges overlap: with a count of 3 and position 1, element 2
  // goes to slot 3, then element 1 to slot 2.
  std::move_backward(first, last, last + 1);
  *first = std::move(value);
  ++count_;
}

template <typename T>
T CUtTValBaseVector<T>::Remove(std::size_t position, const char* message) {
  if (position >= count_) {
    norvlumo::PrintRangeMessage(message);
    return T();
  }
  const auto first = this->elements_.begin() + static_cast<std::ptrdiff_t>(position);
  T removed = std::move(*first);
  // Closes the gap by moving the later elements down one slot. Only the count shrinks; the
  // capacity stays, and the freed slot keeps a moved-from element.
  std::move(first + 1, this->elements_.begin() + static_cast<std::ptrdiff_t>(count_), first);
  --count_;
  return removed;
}

template <typename T>
bool CUtTValOrderedVector<T>::remove(const T& value) {
  // The search is virtual, so an override of find decides which element goes. Only one is removed.
  const std::size_t position = find(value);
  if (position == kNone) return false;
  removeAt(position);
  return true;
}

template <typename T>
std::size_t CUtTValOrderedVector<T>::removeAll(const T& value) {
  const auto first = this->elements_.begin();
  const auto last = first + static_cast<std::ptrdiff_t>(this->count_);
  // The value may be an element of this vector.
  const auto kept = std::remove(first, last, T(value));
  // Removing 5 from 5, 2, 5, 3 moves 2 and 3 to the front; last - kept is 2, and the count drops
  // from 4 to 2. The order of the others is kept.
  const auto removed = static_cast<std::size_t>(last - kept);
  this->count_ -= removed;
  return removed;
}
