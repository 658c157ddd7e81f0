// What the library asks of the running process.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace norvlumo::platform {

std::uint32_t ProcessId();
std::uint32_t ThreadId();
std::optional<std::string> EnvironmentVariable(const char* name);
// A message box on Windows, which waits for the user; elsewhere standard error.
void ShowErrorMessage(const std::string& title, const std::string& text);

}  // namespace norvlumo::platform
