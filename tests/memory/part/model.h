// What a host has said of a part.
#pragma once

#include <algorithm>
#include <cmath>
#include <list>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "tests/memory/materials.h"
#include "tests/memory/parameters.h"
#include "tests/memory/part/cloud_members.h"
#include "tests/memory/part/shapes.h"

namespace norvlumo::memory {

struct Looks {
  std::optional<KvWColor> color;
  std::optional<int> transparency, layer;
  std::optional<LineStyle> lines, edges;
  bool isHidden = false;
  std::optional<SaidMaterial> material;
};

// What can be named from elsewhere: a feature, a face or an edge.
struct Named {
  std::optional<std::string> publication;
  std::vector<int> selectionSets;  // by their numbers, from 1
};

struct Cell : Named {
  KvWVector centre;
  std::optional<KvWColor> color, meshColor;
  std::optional<int> transparency;
};

enum BodyKind { kSet = 0, kHybridBody = 1, kPartBody = 2, kOrderedSet = 3 };

struct SaidBody {
  int id = 0;      // that of the step that made it
  int number = 0;  // under which the part knows it
  int kind = kSet;
  int parent = 0;  // a number; 0 is the part
  std::optional<std::string> name = {};
  Looks looks = {};
  std::optional<std::string> publication = {};
  std::vector<SaidParameter> parameters = {};
  int standsFor = 0;  // of a set of the library: the body that was current before

  bool IsSet() const { return kind == kSet || kind == kOrderedSet; }
  std::string Label() const { return "body " + std::to_string(number); }
  // With all that was said of it.
  std::string Description() const;
};

// Each feature has a place of its own on the x axis, as long as this, by which it is found again.
inline constexpr double kPlace = 100;
inline int PlaceOf(double x) { return static_cast<int>(std::floor(x / kPlace + 1e-4)); }

struct Feature : Named {
  // That of the step that made it, and its place on the x axis. An axis line has that of its circle, negated.
  int id = 0;
  std::string kind;
  int body = 0;  // a number; 0 is the part
  std::optional<std::string> name;
  Shape shape;
  Looks looks;
  std::vector<SaidParameter> parameters;
  std::vector<Cell> faces, edges;
  SaidCloud cloud;
  bool isInPicture = false;
  bool givesToBody = false;  // its layer and material, as the solid of a body does

  bool IsSolid() const { return kind == "solid"; }
  bool IsCloud() const { return !cloud.points.empty(); }
  bool IsAxisSystem() const { return kind == "axis system"; }
  std::string Label() const { return kind + ' ' + std::to_string(id); }
};

struct SelectionSet {
  int id;
  std::string name;
};

struct SaidCapture {
  KvWCapture value;
  std::set<int> annotations, bodies;  // by their numbers
};

struct SaidPart {
  int release = 0;  // 10 to 32
  bool isVisualised = false;
  bool showsPlanes = true;
  std::list<SaidBody> bodies;  // in the order of their numbers
  std::list<Feature> features;
  std::vector<SelectionSet> selectionSets;
  std::vector<SaidCapture> captures;
  std::map<int, std::string> layers;  // with the names that the host gave them
  std::vector<std::string> filters;
  std::string materialDocument;

  SaidBody* Find(int number) {
    const auto found = std::ranges::find(bodies, number, &SaidBody::number);
    return found == bodies.end() ? nullptr : &*found;
  }
  const SaidBody* Find(int number) const { return const_cast<SaidPart*>(this)->Find(number); }
  // A part body hides when all its solids do.
  bool HidesWithSolids(const SaidBody& body) const {
    const auto isShownSolid = [&](const Feature& f) {
      return f.body == body.number && f.IsSolid() && !f.looks.isHidden;
    };
    const auto isSolid = [&](const Feature& f) { return f.body == body.number && f.IsSolid(); };
    return body.kind == kPartBody && std::ranges::any_of(features, isSolid) &&
           std::ranges::none_of(features, isShownSolid);
  }
  // Asks a body and all that it stands in, until one answers.
  template <typename Ask>
  auto AskAbove(int body, Ask ask) const -> decltype(ask(SaidBody())) {
    for (const SaidBody* above = Find(body); above != nullptr; above = Find(above->parent)) {
      if (auto answer = ask(*above)) return answer;
    }
    return {};
  }
  bool IsShown(int body) const {
    return !AskAbove(body,
                     [&](const SaidBody& above) { return above.looks.isHidden || HidesWithSolids(above); });
  }
  bool IsShown(const Feature& feature) const { return !feature.looks.isHidden && IsShown(feature.body); }
};

}  // namespace norvlumo::memory
