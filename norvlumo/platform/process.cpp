#include "norvlumo/platform/process.h"

#include <cstdio>
#include <cstdlib>

#ifdef _WIN32
#include <process.h>
#include <windows.h>

#include "norvlumo/platform/files.h"
#include "norvlumo/platform/windows_text.h"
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
#ifdef _WIN32
  // The C runtime sees neither letters that the code page lacks nor what a host sets later.
  const std::wstring wideName(name, name + std::char_traits<char>::length(name));
  const auto value = FilledText(
      [&](wchar_t* text, DWORD size) { return GetEnvironmentVariableW(wideName.c_str(), text, size); });
  if (!value) return std::nullopt;
  return PathText(*value);
#else
  const char* value = std::getenv(name);
  if (value == nullptr) return std::nullopt;
  return std::string(value);
#endif
}

void ShowErrorMessage(const std::string& title, const std::string& text) {
#ifdef _WIN32
  MessageBoxA(nullptr, text.c_str(), title.c_str(), MB_OK | MB_ICONERROR | MB_TOPMOST);
#else
  std::fprintf(stderr, "%s\n%s", title.c_str(), text.c_str());
#endif
}

}  // namespace norvlumo::platform
