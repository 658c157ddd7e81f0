// Spec objects and attributes keep what few of them carry in a record of details. These read its lists,
// whether or not the owner and its record exist.
#pragma once

#include <cstdint>
#include <vector>

#include "norvlumo/reader/core/base/lists.h"

template <typename Owner>
const typename Owner::Details* DetailsOf(const Owner* owner) {
  return owner == nullptr ? nullptr : owner->GetDetails();
}

template <typename Owner, typename T>
std::int32_t DetailCount(const Owner* owner, std::vector<T> Owner::Details::*list) {
  const auto* details = DetailsOf(owner);
  return details == nullptr ? 0 : static_cast<std::int32_t>((details->*list).size());
}

// Null outside the list.
template <typename Owner, typename T>
const T* DetailAt(const Owner* owner, std::vector<T> Owner::Details::*list, std::int32_t index) {
  const auto* details = DetailsOf(owner);
  return details == nullptr ? nullptr : norvlumo::ElementAt(details->*list, index);
}
