// Faces that are known by the names of all faces around them.
#include <set>

#include "norvlumo/reader/naming/cell_finder.h"

namespace norvlumo {
namespace {

// The face, and all of its name that it reaches over faces of that name.
std::set<std::int32_t> CollectSameNameNeighbours(std::int32_t face, const CKvMfBrpBody& body,
                                                 const ScopeNames& names) {
  const std::optional<NameId> name = names.FindNameOfTag(face);
  std::set<std::int32_t> group{face}, crossed;
  for (std::vector<std::int32_t> pending{face}; !pending.empty();) {
    const auto edges = body.GetFaceEdges(pending.back());
    pending.pop_back();
    for (const std::int32_t edge : edges) {
      if (!crossed.insert(edge).second) continue;
      for (const std::int32_t neighbour : body.GetEdgeFaces(edge)) {
        if (group.contains(neighbour) || names.FindNameOfTag(neighbour) != name) continue;
        group.insert(neighbour);
        pending.push_back(neighbour);
      }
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
  std::set<std::int32_t> met{start}, passed;
  std::vector<std::int32_t> ring;
  while (!rounds.empty()) {
    Round& round = rounds.back();
    if (round.done == round.edges.size()) {
      rounds.pop_back();
      continue;
    }
    const std::int32_t edge = round.edges[(round.first + round.done++) % round.edges.size()];
    if (passed.contains(edge)) continue;
    const std::vector<std::int32_t> faces = body.GetEdgeFaces(edge);
    const auto next = std::ranges::find_if(
        faces, [&](std::int32_t face) { return group.contains(face) && !met.contains(face); });
    if (next == faces.end()) {
      passed.insert(edge);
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

// From any face of the ring on. The document may list a name once that several faces have.
bool HasNames(const std::vector<std::int32_t>& ring, CellFinder::Tokens wanted, const ScopeNames& names) {
  using Name = std::optional<NameId>;
  constexpr int kMostStarts = 256;  // a damaged file may give all faces one name

  std::vector<Name> around;
  std::ranges::transform(ring, std::back_inserter(around),
                         [&](std::int32_t cell) { return names.FindNameOfTag(cell); });
  const bool isListedOnce = ring.size() != wanted.size();
  if (isListedOnce && std::set<Name>(around.begin(), around.end()).size() != wanted.size()) return false;
  const auto isNamed = [](const Name& name, const NameToken& token) {
    return IsGroup(token.name) && name == token.name;
  };
  const auto isFirst = [&](const Name& name) { return isNamed(name, wanted[0]); };
  auto start = std::ranges::find_if(around, isFirst);
  for (int i = 0; i < kMostStarts && start != around.end(); ++i) {
    std::vector<Name> asked(start, around.end());
    asked.insert(asked.end(), around.begin(), start);
    if (isListedOnce) {
      std::set<Name> met;
      std::erase_if(asked, [&](const Name& name) { return !met.insert(name).second; });
    }
    if (std::ranges::equal(asked, wanted, isNamed)) return true;
    start = std::find_if(start + 1, around.end(), isFirst);
  }
  return false;
}

}  // namespace

bool CellFinder::IsCellNamed(Tokens tokens, std::int32_t face, std::int32_t body) const {
  constexpr std::size_t kFirstNeighbour = 3;
  if (tokens.size() <= kFirstNeighbour || !names_.FindNameOfTag(face)) return false;
  const CKvMfBrpBody& view = topology_.FindBodyView(body);
  return HasNames(WalkNeighbourRing(CollectSameNameNeighbours(face, view, names_), view),
                  tokens.subspan(kFirstNeighbour), names_);
}

// Pieces that touch have one ring in a volume.
CellFinder::Tags CellFinder::FindFacesByRing(const Tags& candidates, Tokens neighbours) const {
  if (candidates.size() > kMostFaces) return {};
  const std::set<std::int32_t> wanted(candidates.begin(), candidates.end());
  std::set<std::int32_t> named;
  // The volumes of a damaged file may all have the same faces.
  std::size_t facesLeft = topology_.GetRecord().entities.size();
  for (const std::int32_t volume : topology_.GetVolumes(solidTag_)) {
    const CKvMfBrpBody& view = topology_.FindBodyView(volume);
    if (view.GetFaces().size() > facesLeft) break;
    facesLeft -= view.GetFaces().size();
    std::set<std::int32_t> met;
    for (const std::int32_t face : view.GetFaces()) {
      if (!wanted.contains(face) || met.contains(face)) continue;
      const std::set<std::int32_t> pieces = CollectSameNameNeighbours(face, view, names_);
      met.insert(pieces.begin(), pieces.end());
      if (HasNames(WalkNeighbourRing(pieces, view), neighbours, names_))
        named.insert(pieces.begin(), pieces.end());
    }
  }
  Tags cells;
  std::ranges::copy_if(candidates, std::back_inserter(cells),
                       [&](std::int32_t face) { return named.contains(face); });
  return cells;
}

}  // namespace norvlumo
