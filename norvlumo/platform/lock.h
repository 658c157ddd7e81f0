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

// To make a lock of the whole library anew: a forked process lacks the thread that held it, and would wait
// for ever. Nothing is locked around forks, since hosts may do that with locks of their own. False for want
// of memory.
bool CallInForkedProcesses(void (*work)());

}  // namespace norvlumo::platform
