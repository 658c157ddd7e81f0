// A disk that fails when a test says so. It counts every call on a file that is open for writing: opening,
// writing, flushing, seeking, reading back, syncing, closing, renaming.
#pragma once

#include <cerrno>
#include <string>
#include <string_view>

namespace norvlumo::testing {

struct FailingDisk {
  long callsLeft = -1;       // before one fails; negative: none does
  bool staysBroken = false;  // all that follow it fail, too
  int error = ENOSPC;
  std::string_view failedCall = {};  // the first

  std::string fixedFolder = {};  // takes no new files
  bool isFull = false;           // those that it has cannot grow

  int filesGivenAway = 0;
};
inline FailingDisk disk;

}  // namespace norvlumo::testing
