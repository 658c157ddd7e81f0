// What a traversal visits, by the load option showFilter.
#pragma once

#include <cstdint>

#include "norvlumo/reader/brep/kv_entity.h"

namespace norvlumo {

inline bool PassesShowFilter(bool isShown, const CKvEntity& entity) {
  constexpr std::int32_t kHiddenOnly = 0;
  constexpr std::int32_t kAll = 2;
  const std::int32_t filter = entity.Table().options.showFilter;
  return filter == kAll || isShown == (filter != kHiddenOnly);
}

// An entity that the part keeps gets a new visitor for each traversal.
inline void TraverseKept(CKvEntity& entity) {
  entity.Traverse();
  entity.SetVisitor(nullptr);
}

}  // namespace norvlumo
