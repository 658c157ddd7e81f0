// Folders in which linked documents are looked for. They hold for the whole process.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/reader_errors.h"

// The status of each path: 0 missing, 1 added, 2 known.
NORVLUMO_API CKv_ERROR AddSearchPaths(const std::vector<std::string>& paths,
                                      std::vector<std::int32_t>& status);
NORVLUMO_API const char* GetSearchPath(std::int32_t index);
NORVLUMO_API std::int32_t GetSearchPathCount();
NORVLUMO_API void ClearSearchPaths();
