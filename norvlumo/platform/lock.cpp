#include "norvlumo/platform/lock.h"

#ifdef _WIN32
#include <windows.h>
#else
#include <pthread.h>
#endif

namespace norvlumo::platform {

#ifdef _WIN32

void Lock::lock() noexcept {
  static_assert(sizeof(SRWLOCK) == sizeof state_);
  AcquireSRWLockExclusive(reinterpret_cast<SRWLOCK*>(&state_));
}
void Lock::unlock() noexcept { ReleaseSRWLockExclusive(reinterpret_cast<SRWLOCK*>(&state_)); }

bool CallInForkedProcesses(void (*)()) { return true; }

#else

bool CallInForkedProcesses(void (*work)()) { return pthread_atfork(nullptr, nullptr, work) == 0; }

#endif

}  // namespace norvlumo::platform
