// The product structure that a part carries.
#pragma once

#include "norvlumo/part/feature_record.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/product_record.h"

namespace norvlumo {

inline ProductStructure ProductStructureOf(CCatV5Part& part) {
  return {part.FeaturesIn(part.specStreams.partProduct)};
}

}  // namespace norvlumo
