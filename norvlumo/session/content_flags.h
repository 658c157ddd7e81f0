// What a document holds beyond the content that every document has. Each flag is set by the operation that
// first adds its content and never cleared; they decide which optional containers are written and shift the
// numbers of the streams that follow.
#pragma once

namespace norvlumo {

struct ContentFlags {
  bool fileProperties = false;
  bool parameters = false;
  bool entityParameters = false;
  bool annotations = false;
  bool addedProperties = false;  // product: some component has properties of its own
  bool materials = false;        // applied to a body, entity or component
  bool linkedMaterial = false;
  bool partNamedViews = false;
  bool productNamedViews = false;
  bool defaultCamera = false;
  bool selectionSets = false;
  bool sections = false;
  bool scenes = false;
};

}  // namespace norvlumo
