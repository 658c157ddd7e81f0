// Values that change with the release a document is written for.
#pragma once

#include <array>
#include <cstddef>
#include <initializer_list>

#include "norvlumo/format/release.h"

namespace norvlumo {

constexpr bool IsRelease(int releaseIndex) { return releaseIndex >= 0 && releaseIndex < kReleaseCount; }

// A table that names each value with the release index from which it holds, the first with 0:
//   constexpr ByRelease<std::string_view> kDefinition{{0, "2E00"}, {13, "3B00"}};
//   kDefinition[release]
template <typename T>
class ByRelease {
public:
  struct Row {
    int from;
    T value;
  };

  constexpr ByRelease(std::initializer_list<Row> rows) {
    for (const Row& row : rows) {
      for (std::size_t release = static_cast<std::size_t>(row.from); release < values_.size(); ++release) {
        values_[release] = row.value;
      }
    }
  }

  // The release must lie in 0 to 22, as that of every document does.
  constexpr const T& operator[](int release) const { return values_[static_cast<std::size_t>(release)]; }

private:
  std::array<T, kReleaseCount> values_{};
};

}  // namespace norvlumo
