// What a host can draw in a part, each kind with the call that makes it and the question whether a point lies
// on it.
#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "norvlumo/reader.h"
#include "tests/memory/choices.h"
#include "tests/memory/frame.h"
#include "tests/memory/part/attributes.h"
#include "tests/support/shape_host.h"

namespace norvlumo::memory {

// How far a point lies from what was said.
using Distance = std::function<double(const KvWVector&)>;
inline Distance NearestOf(std::vector<Distance> all) {
  return [all = std::move(all)](const KvWVector& point) {
    double nearest = all.front()(point);
    for (const Distance& distance : all) nearest = std::min(nearest, distance(point));
    return nearest;
  };
}

struct Shape {
  int result = -1;  // of the call
  Attributes attributes = {};
  Distance distance = {};
  std::vector<KvWVector> corners = {};  // of a curve that has any, from its start
  std::optional<CKvLine::Kind> lineKind = {};
  std::optional<double> volume = {};
  std::function<Shape(KvWAxisLine&, Choices&)> drawAxisLine = {};  // of a circle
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
