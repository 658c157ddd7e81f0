// Releases in the messages of tests: V5R23.
#pragma once

#include <ostream>

#include "norvlumo/format/release.h"

namespace norvlumo {

inline std::ostream& operator<<(std::ostream& out, Release release) {
  return out << "V5R" << Number(release);
}

}  // namespace norvlumo
