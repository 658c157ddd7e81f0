/*
 * Hands out numbers for loops and faces that are still drafts, and keeps the list of faces that a
 * split set apart.
 */
#include "norvlumo/part/geometry/shell_build.h"

#include <algorithm>

namespace norvlumo {

int ShellBuild::TakeNumber() {
  // lastElement may have moved on to an id: after number 12 and id 40 the next is 41.
  lastNumber_ = std::max(lastNumber_, lastElement) + 1;
  return lastElement = lastNumber_;
}

void ShellBuild::SetShellErrorDetails(const std::vector<int>& faces, bool append) {
  isolatedFaces_.reserve(isolatedFaces_.size() + faces.size());
  if (!append) isolatedFaces_.clear();
  isolatedFaces_.insert(isolatedFaces_.end(), faces.begin(), faces.end());
  // Holds a pointer into isolatedFaces_, so it is renewed after an insertion, which may move the
  // elements.
  errorDetails_ = {static_cast<int>(isolatedFaces_.size()), isolatedFaces_.data()};
}

}  // namespace norvlumo
