// What ties the set of a product's annotations to the product. The stream of their features begins with:
//
//   1 the catalog manager
//   2 the extension, which owns the set
//   3 its link to the set
//   4 the list of the product's extensions
#pragma once

#include "norvlumo/records/feature_record.h"

namespace norvlumo {

// The set must follow.
void WriteAnnotationSetRecords(const FeatureStream& features);

}  // namespace norvlumo
