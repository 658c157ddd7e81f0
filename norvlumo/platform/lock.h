// A lock for std::lock_guard that can always be taken. On Windows std::mutex needs memory when it is first
// locked.
#pragma once

#include <mutex>

namespace norvlumo::platform {

#ifdef _WIN32
class Lock {
public:
  void lock() noexcept;
  void unlock() noexcept;

private:
  void* state_ = nullptr;
};
#else
using Lock = std::mutex;
#endif

// For a lock of the whole library: a forked process lacks the thread that held it, and would wait for ever.
// False when there is no memory to note the two, which are called around each fork.
bool HoldDuringForks(void (*lock)(), void (*unlock)());

}  // namespace norvlumo::platform
