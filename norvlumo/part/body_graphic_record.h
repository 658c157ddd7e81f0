// How a body or an entity looks in the tessellation that a part can hold of itself.
#pragma once

#include <optional>

#include "norvlumo/records/graphic_properties.h"

namespace norvlumo {

struct BodyGraphicRecord {
  int featureId = -1;  // its object number
  int parent = -1;     // that of the body or part that holds it
  GraphicStyle style = {};
  std::optional<int> layer = {};
  bool shown = true;
};

}  // namespace norvlumo
