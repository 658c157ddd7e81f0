// Memory and disk that run out when a test says so.
#pragma once

#include <sys/resource.h>

#include <csignal>

namespace norvlumo::testing {

inline long allocationsLeft = -1;  // before one fails; negative: none does
inline bool staysShort = false;    // all that follow it fail, too
inline bool hasFailed = false;

// A disk that fills up, played by a limit on the size of files.
class FileSizeLimit {
public:
  explicit FileSizeLimit(rlim_t bytes) : handler_(std::signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &before_);
    const rlimit limit{bytes, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
  }
  ~FileSizeLimit() {
    setrlimit(RLIMIT_FSIZE, &before_);
    std::signal(SIGXFSZ, handler_);
  }
  FileSizeLimit(const FileSizeLimit&) = delete;
  FileSizeLimit& operator=(const FileSizeLimit&) = delete;

private:
  void (*handler_)(int);
  rlimit before_{};
};

}  // namespace norvlumo::testing
