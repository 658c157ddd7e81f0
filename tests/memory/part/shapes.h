// What a host can draw in a part, each kind with the call that makes it and the question whether a point lies
// on it.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "tests/memory/choices.h"
#include "tests/memory/frame.h"
#include "tests/memory/part/attributes.h"
#include "tests/support/shape_host.h"

namespace norvlumo::memory {

struct Shape {
  int result = -1;  // of the call
  Attributes attributes;
  std::function<double(const KvWVector&)> distance;   // of a point from what was said
  std::optional<std::array<KvWVector, 2>> ends = {};  // of a curve, from its start
};

struct Drawing {
  testing::ShapeHost host;
  Choices& choices;
  Frame frame;
  const char* name;
};

struct ShapeKind {
  const char* name;
  Shape (*draw)(const Drawing& drawing);
  bool hasPicture = true;  // before the host gives one
};

extern const std::vector<ShapeKind> kCurves, kSurfaces;

}  // namespace norvlumo::memory
