// The shapes of a product or part: "_BagRepsList" -> "_Reps" -> "_Shapes", a link to the file of each.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "norvlumo/reader/core/container/doc_prop.h"
#include "norvlumo/reader/product/assembly/product_objects.h"

namespace norvlumo::assembly {

// A path as files are opened by it, and as it is handed out.
struct FilePath {
  const char* stored = "";
  const char* shown = "";
};

// Keeps each text once, for as long as it lives.
class TextPool {
public:
  explicit TextPool(bool foldsLatin1) : foldsLatin1_(foldsLatin1) {}

  // Null stays null.
  const char* Keep(const char* text);
  // Folded to Latin-1 where the options ask for that.
  const char* KeepShown(const char* text);
  FilePath KeepPath(const char* path) { return {Keep(path), KeepShown(path)}; }

private:
  std::unordered_set<std::string> texts_;
  bool foldsLatin1_;
};

struct Representation {
  FilePath path;
  const char* name = nullptr;
  const char* linkName = nullptr;
};

struct Representations {
  std::vector<Representation> list;
  std::int32_t defaultIndex = -1;
};

// A product with several and no default has none.
Representations ReadRepresentations(const Object* product, CKvDocProp* links, TextPool& texts);
// Opens the part's file. A shape without a link is the part's own. Nothing for a part that cannot be read.
std::optional<Representations> ReadLinkedPartRepresentations(const char* path, TextPool& texts,
                                                             FileFinder& finder, ReaderError& error);

}  // namespace norvlumo::assembly
