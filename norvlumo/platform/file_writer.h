// Appends to a file through a buffer of its own, and writes each block at its own place. A process that a
// host forks meanwhile has a copy of the C library's buffer, which it writes when it ends, and shares the
// position in the file: neither is used here. What such a process appends itself is refused.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdio>
#include <span>
#include <vector>

#include "norvlumo/platform/process.h"

namespace norvlumo::platform {

class FileWriter {
public:
  // Both give false when the disk refuses bytes; what follows must not look complete then.
  [[nodiscard]] bool Append(std::FILE* file, std::span<const std::uint8_t> bytes);
  // Writes what waits.
  [[nodiscard]] bool Flush(std::FILE* file);

private:
  static constexpr std::size_t kBlockSize = 1 << 12;

  bool Write(std::FILE* file, std::span<const std::uint8_t> bytes);

  std::vector<std::uint8_t> waiting_;
  std::uint64_t written_ = 0;
  OwnerProcess owner_;
};

}  // namespace norvlumo::platform
