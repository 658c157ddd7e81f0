// The short name of the result codes, for the writer's own sources. Hosts get result_codes.h alone: they may
// have a `codes` of their own.
#pragma once

#include "norvlumo/api/result_codes.h"

namespace codes = norvlumo::codes;
