// The catalog manager, the first object of a spec stream, which lists the document's links to the feature
// catalogs.
#pragma once

#include <string_view>
#include <vector>

#include "norvlumo/format/catalogs.h"
#include "norvlumo/format/release.h"
#include "norvlumo/records/feature_stream.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {

inline constexpr std::string_view kCatalogManagerType = "CATCatalogManager";

// Gives an entry what all catalog managers have: no type of a catalog, and their data part.
void MakeCatalogManager(SpecEntry& entry, Release release);
// The first object of a stream of features. See DocumentLinks::List.
void WriteCatalogManager(const FeatureStream& target, const std::vector<Catalog>& listed);

}  // namespace norvlumo
