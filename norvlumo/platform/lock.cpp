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

bool HoldDuringForks(void (*)(), void (*)()) { return true; }

#else

bool HoldDuringForks(void (*lock)(), void (*unlock)()) { return pthread_atfork(lock, unlock, unlock) == 0; }

#endif

}  // namespace norvlumo::platform
