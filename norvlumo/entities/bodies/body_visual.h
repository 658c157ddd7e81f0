// The tessellations that hosts give to bodies, and the annotations of solids in CGR documents. The body is
// null for a handle that has created none, as in a CGR document. No writer of them exists yet.
#pragma once

#include "norvlumo/entities/bodies/body.h"

namespace norvlumo {

inline int SetBodyVisualData(CCatiaV5File&, BodyEntity*, bool /*isSolid*/, const KvWBodyTess*) {
  return codes::kFailed;
}
inline int SetCGRAnnotation(CCatiaV5File&, BodyEntity*, const KvWCGRAnnotation*) { return codes::kFailed; }
inline int CreateCGRAnnotViewPlane(CCatiaV5File&, BodyEntity*, const KvWCGRViewPlane*) {
  return codes::kFailed;
}

}  // namespace norvlumo
