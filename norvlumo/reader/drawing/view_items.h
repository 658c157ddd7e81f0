// Gathers what a view holds.
#pragma once

#include <cstdint>
#include <span>
#include <unordered_map>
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

// The features that hold a view's lists, such as its dress-up, are that view's alone. Where a damaged
// document gives one to several views, the first to ask keeps it, so that no list is read for each of them.
class ListHolders {
public:
  // The holder, or null if it is another view's.
  const CKvSpecObject* Claim(const CKvSpecObject* holder, const CKvSpecObject* view) {
    return views_.try_emplace(holder, view).first->second == view ? holder : nullptr;
  }

private:
  std::unordered_map<const CKvSpecObject*, const CKvSpecObject*> views_;  // by holder
};

ViewItems GatherViewItems(const CKvSpecObject* view, const CKvPartFeatureModel& model, ListHolders& holders);

}  // namespace norvlumo::drawing
