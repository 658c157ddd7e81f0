// What a host has said of a product: a tree of components, as the reader should show it.
#pragma once

#include <algorithm>
#include <array>
#include <list>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "tests/memory/contents.h"
#include "tests/memory/frame.h"

namespace norvlumo::memory {

// A product has a look of its own, and each of its instances may change some of it.
struct Look {
  std::optional<KvWColor> color;
  std::optional<int> transparency, lineType, lineThickness;
  bool isShown = true;
};

struct Component : Look {
  int id = 0;      // that of the step that added it
  int number = 0;  // under which the product knows it
  std::string file;
  bool isLost = false;  // another document has taken the place of the file
  KvPlacement placement = kIdentityPlacement;
  std::optional<std::string> name;
  std::set<std::string> saidOnce;   // what cannot be said again
  std::set<std::string> saidAbove;  // looks that a product outside the component's own gives it
  std::optional<SaidMaterial> material;
  std::string materialDocument;  // that of its own product
  std::optional<KvWFileProperties> properties;
  std::list<Component> children;  // those of its file, where that is a product
  bool isSaidInside = false;      // this product changes some of them

  std::string Label() const { return "component " + std::to_string(id); }
  // Any number of others can stand in a file of another format, which can have properties of its own.
  bool IsForeign() const { return file.ends_with(".igs") || file.ends_with(".cgr"); }
  // Looks as its own product has them now, but for those that are said above.
  void Follow(const Look& now) {
    const auto follow = [&](const char* said, auto look) {
      if (!saidAbove.contains(said)) this->*look = now.*look;
    };
    follow("colour", &Look::color);
    follow("transparency", &Look::transparency);
    follow("line-type", &Look::lineType);
    follow("line-thickness", &Look::lineThickness);
    follow("visibility", &Look::isShown);
  }
};

// The numbers of a component and of those below it, from 0, down to one that is meant.
using ComponentPath = std::vector<int>;

// Visits all that stands below a component, each before its own.
template <typename Visit>
void ForEachBelow(Component& component, const Visit& visit, const ComponentPath& path = {}) {
  for (int i = 0; Component & child : component.children) {
    ComponentPath to = path;
    to.push_back(i++);
    visit(child, to);
    ForEachBelow(child, visit, to);
  }
}

inline void Lose(const std::string& file, std::list<Component>& components) {
  for (Component& component : components) {
    component.isLost |= component.file == file;
    Lose(file, component.children);
  }
}

// What a product says of the parts in a component, when the component's file is written anew: it stays with
// their names.
inline void Follow(const std::string& file, const std::list<Component>& now,
                   std::list<Component>& components) {
  for (Component& component : components) {
    Follow(file, now, component.children);
    if (component.file != file) continue;
    std::list<Component> before = std::exchange(component.children, now);
    for (Component& child : component.children) {
      const auto older = std::ranges::find(before, child.name, &Component::name);
      if (!child.name || older == before.end()) continue;
      older->isLost = child.isLost;
      older->Follow(child);
      child = *older;
    }
  }
}

struct SceneChange {
  std::optional<KvWColor> color = {};
  std::optional<int> transparency = {};
  std::optional<KvPlacement> placement = {};
  bool isShown = true;
};

struct SaidScene {
  std::string name, image;
  KvWCamera camera;
  std::map<ComponentPath, SceneChange> changes;
};

struct SaidSection {
  std::string name;
  Frame plane;
  std::array<double, 3> size;  // width, height, thickness
  std::optional<int> layer;
  std::optional<KvWColor> color;
  std::vector<double> cut;  // coordinates of a line
};

struct SaidAttribute {
  std::string name;
  Value values;
  const Component* component;  // null for the product itself
  bool isOfReference;          // the component's file is a product of this document
};

// Three axes and the origin.
KvPlacement AnyPlacement(Choices& choices);
KvWTransform MatrixOf(const KvPlacement& placement);

}  // namespace norvlumo::memory
