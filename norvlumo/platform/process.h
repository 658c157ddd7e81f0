// What the library asks of the running process.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace norvlumo::platform {

std::uint32_t ProcessId();
std::uint32_t ThreadId();

// The process that has made an object. One that is forked gets a copy of the object, and leaves its files
// alone.
class OwnerProcess {
public:
  bool IsRunning() const { return id_ == ProcessId(); }

private:
  std::uint32_t id_ = ProcessId();
};

std::optional<std::string> EnvironmentVariable(const char* name);
// A message box on Windows, which waits for the user; elsewhere standard error.
void ShowErrorMessage(const std::string& title, const std::string& text);

}  // namespace norvlumo::platform
