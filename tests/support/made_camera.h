// A camera of which a host has said no more than it must.
#pragma once

#include "norvlumo/api/values.h"

namespace norvlumo::testing {

inline constexpr KvWCamera kPlainCamera{.origin = {}, .sight = {1, 0, 0}, .zenith = {0, 0, 1}};

}  // namespace norvlumo::testing
