// The check of a face against the names of all faces around it.
#include <set>

#include "norvlumo/reader/naming/cell_finder.h"

namespace norvlumo {
namespace {

// The face, and all of its name that it reaches over faces of that name.
std::set<std::int32_t> CollectSameNameNeighbours(std::int32_t face, const CKvMfBrpBody& body,
                                                 const ScopeNames& names) {
  const std::optional<NameId> name = names.FindNameOfTag(face);
  std::set<std::int32_t> group{face};
  for (std::vector<std::int32_t> pending{face}; !pending.empty();) {
    const std::vector<std::int32_t> neighbours = body.GetAdjacentFaces(pending.back());
    pending.pop_back();
    for (const std::int32_t neighbour : neighbours) {
      if (names.FindNameOfTag(neighbour) == name && group.insert(neighbour).second)
        pending.push_back(neighbour);
    }
  }
  return group;
}

// Goes along the edges of a face, and over into another of the group wherever it meets one.
std::vector<std::int32_t> WalkNeighbourRing(const std::set<std::int32_t>& group, const CKvMfBrpBody& body) {
  struct Round {
    std::span<const std::int32_t> edges;
    std::size_t first;
    std::size_t done = 0;
  };
  const std::int32_t start = *group.rbegin();
  std::vector<Round> rounds{{body.GetFaceEdges(start), body.GetFaceEdges(start).size() - 1}};
  std::set<std::int32_t> met{start};
  std::vector<std::int32_t> ring;
  while (!rounds.empty()) {
    Round& round = rounds.back();
    if (round.done == round.edges.size()) {
      rounds.pop_back();
      continue;
    }
    const std::int32_t edge = round.edges[(round.first + round.done++) % round.edges.size()];
    const std::vector<std::int32_t> faces = body.GetEdgeFaces(edge);
    const auto next = std::ranges::find_if(
        faces, [&](std::int32_t face) { return group.contains(face) && !met.contains(face); });
    if (next == faces.end()) {
      std::ranges::copy_if(faces, std::back_inserter(ring),
                           [&](std::int32_t face) { return met.insert(face).second; });
    } else {
      met.insert(*next);
      const auto edges = body.GetFaceEdges(*next);
      rounds.push_back({edges, static_cast<std::size_t>(std::ranges::find(edges, edge) - edges.begin()) + 1});
    }
  }
  return ring;
}

}  // namespace

bool CellFinder::IsCellNamed(Tokens tokens, std::int32_t face, std::int32_t body) const {
  constexpr std::size_t kFirstNeighbour = 3;
  if (tokens.size() <= kFirstNeighbour || !names_.FindNameOfTag(face)) return false;
  const Tokens wanted = tokens.subspan(kFirstNeighbour);
  const CKvMfBrpBody& view = topology_.FindBodyView(body);
  Tags ring = WalkNeighbourRing(CollectSameNameNeighbours(face, view, names_), view);

  const auto isNamed = [&](std::int32_t cell, const NameToken& token) {
    return IsGroup(token.name) && names_.FindNameOfTag(cell) == token.name;
  };
  std::rotate(ring.begin(),
              std::ranges::find_if(ring, [&](std::int32_t cell) { return isNamed(cell, wanted[0]); }),
              ring.end());
  return std::ranges::equal(ring, wanted, isNamed);
}

}  // namespace norvlumo
