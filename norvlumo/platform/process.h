// What the library asks of the running process.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace norvlumo::platform {

std::uint32_t ProcessId();
std::uint32_t ThreadId();
std::optional<std::string> EnvironmentVariable(const char* name);

}  // namespace norvlumo::platform
