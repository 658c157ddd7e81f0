// A static value that stays until the process ends: threads, and static objects of the host, may use the
// library when those of its own would be gone.
//
//   static const Lasting kCodes = FillCodes();
//   return kCodes->find(name);
#pragma once

#include <memory>
#include <utility>

namespace norvlumo {

template <typename T>
class Lasting {
public:
  Lasting() : value_() {}
  Lasting(T value) : value_(std::move(value)) {}
  Lasting(const Lasting&) = delete;
  Lasting& operator=(const Lasting&) = delete;

  // On Windows a library's objects go after those of its host, and a plugin that is loaded again and again
  // would leave them behind each time.
  ~Lasting() {
#ifdef _WIN32
    std::destroy_at(&value_);
#endif
  }

  T& operator*() { return value_; }
  const T& operator*() const { return value_; }
  T* operator->() { return &value_; }
  const T* operator->() const { return &value_; }

private:
  union {
    T value_;
  };
};

}  // namespace norvlumo
