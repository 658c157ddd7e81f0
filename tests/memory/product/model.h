// What a host has said of a product: a tree of components, as the reader should show it.
#pragma once

#include <list>
#include <optional>
#include <string>

#include "tests/memory/contents.h"

namespace norvlumo::memory {

struct Component {
  int id = 0;      // that of the step that added it
  int number = 0;  // under which the product knows it
  std::string file;
  KvPlacement placement = kIdentityPlacement;
  std::optional<std::string> name;
  std::optional<KvWColor> color;
  std::optional<int> transparency, lineType, lineThickness;
  bool isShown = true;
  std::optional<SaidMaterial> material;
  std::string materialDocument;  // that of its own product
  std::optional<KvWFileProperties> properties;
  std::list<Component> children;  // those of its file, where that is a product

  std::string Text() const { return "component " + std::to_string(id); }
  // Any number of others can stand in a file of another format, which can have properties of its own.
  bool IsForeign() const { return file.ends_with(".igs") || file.ends_with(".cgr"); }
};

// Visits all that stands below, each before its own.
template <typename Visit>
void ForEachBelow(Component& component, const Visit& visit, int level = 1) {
  for (Component& child : component.children) {
    visit(child, level);
    ForEachBelow(child, visit, level + 1);
  }
}

}  // namespace norvlumo::memory
