// Memory for the many small things that are read together and die together. They lie side by side in the
// order of their making, so that a walk over them stays quick when they have outgrown the cache, and the
// memory goes back in a few pieces. An arena must outlive all that it has made.
#pragma once

#include <cstddef>
#include <memory>
#include <new>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

namespace norvlumo {

// Owners of what an arena has made. They end its life and leave the memory.
struct DestroyInPlace {
  template <typename T>
  void operator()(T* object) const {
    object->~T();
  }
};
template <typename T>
using ArenaPtr = std::unique_ptr<T, DestroyInPlace>;

template <typename T>
class ArenaArray {
public:
  ArenaArray() = default;
  explicit ArenaArray(std::span<T> items) : items_(items) {}
  ArenaArray(ArenaArray&& other) noexcept : items_(std::exchange(other.items_, {})) {}
  ArenaArray& operator=(ArenaArray&& other) noexcept {
    std::swap(items_, other.items_);
    return *this;
  }
  ~ArenaArray() { std::destroy(items_.begin(), items_.end()); }

  std::span<T> Items() const { return items_; }

private:
  std::span<T> items_;
};

class Arena {
public:
  Arena() = default;
  Arena(const Arena&) = delete;
  Arena& operator=(const Arena&) = delete;

  template <typename T, typename... Arguments>
  ArenaPtr<T> Make(Arguments&&... arguments) {
    return ArenaPtr<T>(new (RoomFor<T>(1)) T(std::forward<Arguments>(arguments)...));
  }
  template <typename T>
  ArenaArray<T> MakeArray(std::size_t count) {
    const std::span<T> items(RoomFor<T>(count), count);
    std::uninitialized_value_construct(items.begin(), items.end());
    return ArenaArray<T>(items);
  }
  // The list is empty afterwards, and keeps its capacity.
  template <typename T>
  ArenaArray<T> Take(std::vector<T>& list) {
    const std::span<T> items(RoomFor<T>(list.size()), list.size());
    std::uninitialized_move(list.begin(), list.end(), items.begin());
    list.clear();
    return ArenaArray<T>(items);
  }
  // Plain values need no owner. These two are not initialised, and a copy.
  template <typename T>
  requires std::is_trivial_v<T> std::span<T> MakeValues(std::size_t count) {
    return {RoomFor<T>(count), count};
  }
  template <typename List>
  auto Keep(const List& list) {
    const auto kept = MakeValues<typename List::value_type>(list.size());
    std::uninitialized_copy(list.begin(), list.end(), kept.begin());
    return kept;
  }

private:
  template <typename T>
  T* RoomFor(std::size_t count) {
    static_assert(alignof(T) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__);
    const std::size_t size = count * sizeof(T);
    if (size == 0) return nullptr;
    if (std::align(alignof(T), size, free_, freeSize_) == nullptr) AddBlock(size);
    freeSize_ -= size;
    return static_cast<T*>(std::exchange(free_, static_cast<std::byte*>(free_) + size));
  }
  void AddBlock(std::size_t leastSize);

  std::vector<std::unique_ptr<std::byte[]>> blocks_;
  void* free_ = nullptr;  // in the last block
  std::size_t freeSize_ = 0;
  std::size_t totalSize_ = 0;
};

}  // namespace norvlumo
