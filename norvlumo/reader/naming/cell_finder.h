// From the tokens of a persistent name to the tags of cells, within the scope of one feature. Several faces
// often have one name, as the halves of one that a slot has cut; the names of their neighbours tell them
// apart.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "norvlumo/reader/naming/cell_topology.h"
#include "norvlumo/reader/naming/names/cell_names.h"
#include "norvlumo/reader/naming/names/stored_name.h"

namespace norvlumo {

struct FoundCells {
  enum Kind : std::int32_t { kNone = 0, kFaces = 1, kEdges = 2, kVertices = 3, kAny = 4 };

  Kind kind = kNone;
  std::vector<std::int32_t> tags = {};
};

class CellFinder {
public:
  using Tags = std::vector<std::int32_t>;
  using Tokens = std::span<const NameToken>;

  // A name that is told with references finds cells in the order of texts that have them, too. Given the tag
  // of the scope's solid, it also finds faces that only the whole ring of their neighbours tells apart; those
  // of colours are not found so.
  CellFinder(const ScopeNames& names, CellTopology& topology, bool withReferences = false,
             std::int32_t solidTag = 0)
      : names_(names), topology_(topology), withReferences_(withReferences), solidTag_(solidTag) {}

  // The feature is that of the scope, and may be null.
  FoundCells Find(Tokens tokens, const CKvSpecObject* feature, bool withVertices) const;
  // Whether the faces around a face of that body, and around those of its name that it touches, have the
  // names after the first, in that order from any of them on. Defined in neighbour_ring.cpp.
  bool IsCellNamed(Tokens tokens, std::int32_t face, std::int32_t body) const;

private:
  static constexpr std::size_t kMostFaces = 256;  // that are held against each other

  Tags ResolveDirect(Tokens tokens, bool withVertices) const;
  void AddCommonVertices(const Tags& first, const Tags& second, Tags& vertices) const;
  Tags FindFaces(Tokens subName) const;
  Tags FindFacesByRing(const Tags& candidates, Tokens neighbours) const;  // in neighbour_ring.cpp, too
  Tags CollectCommonEdges(const Tags& first, const Tags& second, bool onlyFirst) const;
  Tags FindVertex(const std::vector<Tags>& faces) const;

  const ScopeNames& names_;
  CellTopology& topology_;
  bool withReferences_;
  std::int32_t solidTag_;
};

}  // namespace norvlumo
