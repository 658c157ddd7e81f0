// What is worked out when it is first asked for, and then kept.
//
// When making it throws, nothing is kept, and the next who asks makes it: a value that is put there first and
// filled then would count as whole when memory runs out.
#pragma once

#include <atomic>
#include <cstddef>
#include <memory>
#include <optional>

namespace norvlumo {

template <typename Value, typename Make>
Value& MadeOnce(std::optional<Value>& kept, Make make) {
  if (!kept) kept = make();
  return *kept;
}

// The value that a map keeps for a key.
template <typename Map, typename Make>
typename Map::mapped_type& MadeOnce(Map& map, const typename Map::key_type& key, Make make) {
  const auto kept = map.find(key);
  return kept != map.end() ? kept->second : map.emplace(key, make()).first->second;
}

// For threads that ask side by side. Each may make the value, none waits for another, and all get what the
// first of them has made.
template <typename Value>
class SharedValue {
public:
  SharedValue() = default;
  template <typename Made>
  SharedValue(std::unique_ptr<Made> made) : value_(made.release()) {}
  SharedValue(SharedValue&& other) noexcept : value_(other.Release()) {}
  SharedValue& operator=(SharedValue&& other) noexcept {
    Value* const taken = other.Release();
    delete Release();
    value_ = taken;
    return *this;
  }
  ~SharedValue() { delete get(); }

  Value* get() const { return value_; }  // null until one is kept
  Value& operator*() const { return *value_; }
  bool operator==(std::nullptr_t) const { return value_ == nullptr; }

  // Gives the one that is kept from here on.
  Value* Keep(std::unique_ptr<Value> made) const {
    Value* kept = nullptr;
    return value_.compare_exchange_strong(kept, made.get()) ? made.release() : kept;
  }

private:
  Value* Release() {
    Value* const value = value_.load(std::memory_order_relaxed);
    value_.store(nullptr, std::memory_order_relaxed);
    return value;
  }

  mutable std::atomic<Value*> value_ = nullptr;
};

template <typename Value, typename Make>
Value& MadeOnce(const SharedValue<Value>& kept, Make make) {
  Value* const value = kept.get();
  return value != nullptr ? *value : *kept.Keep(std::make_unique<Value>(make()));
}

// A mark that such threads set and look at.
class SharedFlag {
public:
  SharedFlag() = default;
  SharedFlag(const SharedFlag& other) noexcept : isSet_(bool(other)) {}
  SharedFlag& operator=(const SharedFlag& other) noexcept { return *this = bool(other); }
  SharedFlag& operator=(bool isSet) noexcept {
    isSet_.store(isSet, std::memory_order_release);
    return *this;
  }
  operator bool() const { return isSet_; }

private:
  std::atomic<bool> isSet_ = false;
};

}  // namespace norvlumo
