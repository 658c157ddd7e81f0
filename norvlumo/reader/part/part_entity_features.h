// Answers what the entities of a part ask about their features.
#pragma once

#include <memory>

#include "norvlumo/reader/brep/entity_context.h"

class CKvPartInside;

namespace norvlumo {

// Of a part whose load is finished.
std::unique_ptr<EntityFeatures> NewEntityFeatures(CKvPartInside& part);

}  // namespace norvlumo
