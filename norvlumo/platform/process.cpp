#include "norvlumo/platform/process.h"

#include <cstdio>
#include <cstdlib>

#ifdef _WIN32
#include <process.h>
#include <windows.h>
#else
#include <unistd.h>

#include <functional>
#include <thread>
#endif

namespace norvlumo::platform {

std::uint32_t ProcessId() {
#ifdef _WIN32
  return static_cast<std::uint32_t>(_getpid());
#else
  return static_cast<std::uint32_t>(getpid());
#endif
}

std::uint32_t ThreadId() {
#ifdef _WIN32
  return GetCurrentThreadId();
#else
  return static_cast<std::uint32_t>(std::hash<std::thread::id>{}(std::this_thread::get_id()));
#endif
}

std::optional<std::string> EnvironmentVariable(const char* name) {
  const char* value = std::getenv(name);
  if (value == nullptr) return std::nullopt;
  return std::string(value);
}

void ShowErrorMessage(const std::string& title, const std::string& text) {
#ifdef _WIN32
  MessageBoxA(nullptr, text.c_str(), title.c_str(), MB_OK | MB_ICONERROR | MB_TOPMOST);
#else
  std::fprintf(stderr, "%s\n%s", title.c_str(), text.c_str());
#endif
}

}  // namespace norvlumo::platform
