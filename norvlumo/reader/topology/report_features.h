// The cells of a sketch name the element that they stand for by a number, its "ReportName".
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "norvlumo/reader/brep/kv_entity.h"

namespace norvlumo {

// Types of the catalog of sketch elements: the sets that answer for the elements in them, and those elements.
struct ReportingSets {
  std::span<const std::int32_t> sets;
  std::span<const std::int32_t> elements;
  bool mustHaveList;  // a set without a list ends the search
};
extern const ReportingSets kSetsOfEdges;
extern const ReportingSets kSetsOfPoints;

// The cell lies in a sketch, and the features are loaded.
bool HasReportFeatures(const CKvEntity& cell);
// The element of the cell's sketch whose number stands in the flags of a node; 0 without one.
std::int32_t FindReportFeature(std::string_view flagText, const CKvEntity& cell, const ReportingSets& types);

}  // namespace norvlumo
