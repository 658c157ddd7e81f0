// The tessellations that hosts give to sheets, solids and clouds.
#pragma once

#include "norvlumo/entities/feature_entity.h"

namespace norvlumo {

enum class TessellatedKind { kSheet, kSolid, kCloud };

// 0, or a code of cgr/tessellation_values.h. The entity is null in a CGR document; a part shows nothing of a
// tessellation without one.
int SetBodyVisualData(CCatiaV5File& document, const FeatureEntity* entity, TessellatedKind kind,
                      const KvWBodyTess* tessellation);

}  // namespace norvlumo
