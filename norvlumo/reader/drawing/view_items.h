// Gathers what a view holds.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "norvlumo/reader/core/spec/spec_object.h"

class CKvPartFeatureModel;

namespace norvlumo::drawing {

// It names its record by index, for the table may grow.
struct ViewItem {
  const CKvSpecObject* element;
  std::int32_t entity;  // -1 for a sketch element that holds its geometry itself
};

struct ViewItems {
  std::vector<ViewItem> generated;
  std::vector<ViewItem> secondary;
  std::span<const CKvSpecAttribute::SceneEntry> entries;
  std::vector<ViewItem> sketched;
  std::vector<const CKvSpecObject*> annotations;
};

ViewItems GatherViewItems(const CKvSpecObject* view, const CKvPartFeatureModel& model);

}  // namespace norvlumo::drawing
