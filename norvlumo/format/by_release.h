// Values that change with the release a document is written for.
#pragma once

#include <array>
#include <cassert>
#include <cstddef>
#include <initializer_list>
#include <stdexcept>

#include "norvlumo/format/release.h"

namespace norvlumo {

// A table that names each value with the release from which it holds, the first with V5R10:
//   constexpr ByRelease<std::string_view> kDefinition{{kR10, "2E00"}, {kR23, "3B00"}};
//   kDefinition[release]
template <typename T>
class ByRelease {
public:
  struct Row {
    Release from;
    T value;
  };

  constexpr ByRelease(std::initializer_list<Row> rows) {
    for (const Row& row : rows) {
      for (std::size_t release = Place(row.from); release < values_.size(); ++release)
        values_[release] = row.value;
    }
  }

  constexpr const T& operator[](Release release) const {
    assert(IsWritten(release));
    return values_[Place(release)];
  }

private:
  static constexpr std::size_t Place(Release release) { return static_cast<std::size_t>(IndexOf(release)); }

  std::array<T, kReleaseCount> values_{};
};

// A table that has a row for each release. It does not compile when one is missing.
template <typename T>
class ForEachRelease : public ByRelease<T> {
public:
  using typename ByRelease<T>::Row;

  consteval ForEachRelease(std::initializer_list<Row> rows) : ByRelease<T>(rows) {
    if (rows.size() != kReleaseCount) throw std::logic_error("a release has no row");
    int index = 0;
    for (const Row& row : rows) {
      if (row.from != ReleaseOfIndex(index++)) throw std::logic_error("a release has no row of its own");
    }
  }
};

}  // namespace norvlumo
