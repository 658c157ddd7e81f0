// The steps of files.cpp that each system takes its own way. They are in files_posix.cpp and
// files_windows.cpp, with those functions of files.h that have nothing in common.
#pragma once

#include <cstdio>
#include <filesystem>
#include <optional>
#include <string>

namespace norvlumo::platform {

std::FILE* OpenNative(const std::filesystem::path& path, const char* mode);
// For reading and writing; null when the file exists.
std::FILE* MakeNewFile(const std::filesystem::path& path);
std::optional<std::filesystem::path> FullPath(const std::filesystem::path& path);
// The same text for all spellings of an absolute path that differ in case alone, where the system ignores it.
std::string CommonSpelling(std::string path);

}  // namespace norvlumo::platform
