// The catalog manager, the first object of a spec stream, which lists the document's links to the feature
// catalogs.
#pragma once

#include <span>
#include <string_view>

#include "norvlumo/format/release.h"
#include "norvlumo/records/spec_records.h"

namespace norvlumo {

struct FeatureStream;

inline constexpr std::string_view kCatalogManagerType = "CATCatalogManager";

// Gives an entry what all catalog managers have: no type of a catalog, and their data part.
void MakeCatalogManager(SpecEntry& entry, Release release);
// The first object of a stream of features. See DocumentLinks::List.
void WriteCatalogManager(const FeatureStream& target, std::span<const int> links);

}  // namespace norvlumo
