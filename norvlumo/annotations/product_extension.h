// What ties the set of a product's annotations to the product. The stream of their features begins with:
//
//   1 the catalog manager
//   2 the extension, which owns the set
//   3 its link to the set
//   4 the list of the product's extensions
#pragma once

#include <string_view>

#include "norvlumo/records/document_links.h"
#include "norvlumo/records/feature_record.h"

namespace norvlumo {

// The set must follow. The numbers are those of the product's links to the catalog of extensions.
void WriteAnnotationSetRecords(const FeatureStream& features);

}  // namespace norvlumo
