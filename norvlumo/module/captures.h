// The plane on which a capture shows its annotations.
#pragma once

#include <optional>

#include "norvlumo/api/values.h"

class CCatV5Part;

namespace norvlumo {

// The capture's own plane or that of the named view that it refers to. A capture without either takes the xy
// plane, or is not projected at all in releases that know no plane but the capture's own.
std::optional<KvWPlane> CapturePlane(const CCatV5Part& part, const KvWCapture& capture);

}  // namespace norvlumo
