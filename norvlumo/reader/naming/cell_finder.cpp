/*
 * Finds the faces, edges or vertices that a stored name, split into tokens, stands for. Find
 * either matches names to tags directly or resolves each face by its own name and those of its
 * neighbours, then gets edges and vertices from what the faces share. names_ turns a name into
 * candidate tags, and topology_ tells which edges bound a face and which vertices end an edge. A
 * name that stays ambiguous mostly yields an empty list, though a lone face name returns all its
 * candidates.
 */
#include "norvlumo/reader/naming/cell_finder.h"

#include <set>

#include "norvlumo/reader/brep/records/record_types.h"
#include "norvlumo/reader/core/spec/spec_walk.h"

namespace norvlumo {
namespace {

using Tags = CellFinder::Tags;
using Tokens = CellFinder::Tokens;

// The token before the role is not looked at here.
constexpr std::size_t kRole = 1;
constexpr std::size_t kFirstName = 2;

bool IsLetter(const NameToken& token, std::string_view letters) {
  return letters.find(token.letter) != letters.npos;
}

void AddOnce(Tags& tags, std::int32_t tag) {
  if (std::ranges::count(tags, tag) == 0) tags.push_back(tag);
}

// Wires and surfaces name their borders and vertices themselves, unless they are a solid that was moved.
// Where two of its faces meet, a surface names the edge by them, as solids do.
bool UsesDirectMatching(Tokens tokens, const CKvSpecObject* feature) {
  if (tokens.size() <= kFirstName) return false;
  if (IsLetter(tokens[kRole], "BW") || IsLetter(tokens[kFirstName], "BW")) return true;
  if (IsLetter(tokens[kRole], "I")) return false;
  // Follows a moved shape back to what was moved. A hybrid shape that moves nothing answers true;
  // reaching an object of another catalog answers false.
  for (SpecWalk at(feature); CKvSpecObject::GetCatalogIndex(at) == catalogs::kHybridShape;) {
    const auto moved = CKvSpecObject::GetReferencedObjects(at, "ToTransfor");
    if (moved.empty()) return true;
    at.MoveTo(moved.front());
  }
  return false;
}

// A list of faces that is asked, again and again, which of them share an edge with another face.
class FaceList {
public:
  // The loop runs over faces_ because the parameter has been moved from. Positions are indexed
  // rather than tags, so a face listed twice counts as two entries, which RefineByAdjacentPairs
  // relies on. The topology is kept by reference and must outlive the list.
  FaceList(Tags faces, CellTopology& topology) : faces_(std::move(faces)), topology_(topology) {
    for (std::size_t position = 0; position < faces_.size(); ++position) {
      for (const std::int32_t edge : topology.GetFaceEdges(faces_[position])) byEdge_.Add(edge, position);
    }
    byEdge_.Sort();
  }

  const Tags& Faces() const { return faces_; }
  // In the order of the list. A face touches itself.
  Tags Touching(std::int32_t face) const {
    Tags touching;
    for (const std::uint32_t position : FindTouching(face, faces_.size()))
      touching.push_back(faces_[position]);
    return touching;
  }
  // No more than so many are counted.
  std::size_t CountTouching(std::int32_t face, std::size_t most) const {
    return FindTouching(face, most).size();
  }

private:
  // The set makes a listed face that shares several edges with this one count once, and it puts
  // the positions in list order.
  std::set<std::uint32_t> FindTouching(std::int32_t face, std::size_t most) const {
    std::set<std::uint32_t> positions;
    for (const std::int32_t edge : topology_.GetFaceEdges(face)) {
      for (const auto& entry : byEdge_.All(edge)) {
        positions.insert(entry.position);
        if (positions.size() == most) return positions;
      }
    }
    return positions;
  }

  Tags faces_;
  CellTopology& topology_;
  TagIndex byEdge_;
};

// One face, or two halves of one.
bool IsUnambiguous(const Tags& faces, CellTopology& topology) {
  return faces.size() == 1 ||
         (faces.size() == 2 && FaceList({faces[0]}, topology).CountTouching(faces[1], 1) > 0);
}

// A neighbour that only one candidate touches decides for it, and counts no more.
void RefineByNeighbours(const FaceList& candidates, std::vector<Tags>& neighbours, CellTopology& topology,
                        Tags& cells) {
  // With candidates 10, 11 and 12, a neighbour that touches only 11 puts 11 into cells and is
  // erased. One that touches 10 and 12 is erased only if these share an edge; one that touches
  // none or all three stays for the next step.
  std::erase_if(neighbours, [&](const Tags& faces) {
    Tags touched;
    for (const std::int32_t neighbour : faces) {
      for (const std::int32_t face : candidates.Touching(neighbour)) AddOnce(touched, face);
      if (touched.size() > 2) return false;
    }
    if (!IsUnambiguous(touched, topology)) return false;
    for (const std::int32_t face : touched) AddOnce(cells, face);
    return true;
  });
}

// The other neighbours decide together. A candidate counts once for each face of the first that it touches.
void RefineByAdjacentPairs(const Tags& candidates, std::span<const Tags> neighbours, CellTopology& topology,
                           Tags& cells) {
  Tags touching;
  const FaceList first(neighbours.front(), topology);
  for (const std::int32_t face : candidates) {
    // Three are as ambiguous as more.
    touching.insert(touching.end(), first.CountTouching(face, 3), face);
  }
  // A candidate passes if it touches two entries of the list, itself included. So one that touches
  // two faces of the neighbour is listed twice and passes alone, while one listed once needs
  // another candidate beside it.
  if (neighbours.size() == 1) {
    const FaceList all(touching, topology);
    std::set<std::int32_t> known(cells.begin(), cells.end());
    for (const std::int32_t face : touching) {
      if (all.CountTouching(face, 2) > 1 && known.insert(face).second) cells.push_back(face);
    }
    return;
  }
  for (const Tags& faces : neighbours.subspan(1)) {
    const FaceList following(faces, topology);
    std::erase_if(touching, [&](std::int32_t face) { return following.CountTouching(face, 1) == 0; });
  }
  // A single candidate listed twice passes, since a face touches itself; three entries fail even
  // if they are all the same.
  if (IsUnambiguous(touching, topology)) cells.insert(cells.end(), touching.begin(), touching.end());
}

}  // namespace

FoundCells CellFinder::Find(Tokens tokens, const CKvSpecObject* feature, bool withVertices) const {
  if (UsesDirectMatching(tokens, feature)) return {FoundCells::kAny, ResolveDirect(tokens, withVertices)};
  // Also catches names too short for either way, before tokens[kRole] is read.
  if (tokens.size() <= kFirstName || !IsLetter(tokens[kRole], "SIV")) return {};

  const char role = tokens[kRole].letter;
  std::vector<Tags> faces;
  // Each pass takes one face: its name, then its neighbours' names, up to the next 'S'. Edges and
  // vertices start one token later, past the first 'S'. With letters I, S, F, S, F from the role
  // on, the groups are the two F tokens. The exit comes before ++begin, which therefore never
  // passes the end.
  for (auto begin = tokens.begin() + (role == 'S' ? kFirstName : kFirstName + 1);; ++begin) {
    const auto end = std::ranges::find(begin, tokens.end(), 'S', &NameToken::letter);
    faces.push_back(FindFaces({begin, end}));
    if ((begin = end) == tokens.end()) break;
  }
  if (role == 'S') return {FoundCells::kFaces, faces[0]};
  if (role == 'V') return {FoundCells::kVertices, FindVertex(faces)};
  return {FoundCells::kEdges, faces.size() < 2 ? Tags{} : CollectCommonEdges(faces[0], faces[1], false)};
}

Tags CellFinder::FindFaces(Tokens subName) const {
  Tags candidates = subName.empty() ? Tags{} : names_.FindMatchingTags(subName.front().name, withReferences_);
  if (subName.size() == 1 || candidates.empty()) return candidates;
  std::vector<Tags> neighbours;
  for (const NameToken& token : subName.subspan(1)) {
    if (Tags faces = names_.FindMatchingTags(token.name, withReferences_); !faces.empty())
      neighbours.push_back(std::move(faces));
  }
  Tags cells;
  // The candidates are copied into the list because the second step needs them whole. The first
  // step erases the neighbours it has used, and only the rest go on.
  RefineByNeighbours({candidates, topology_}, neighbours, topology_, cells);
  if (!neighbours.empty()) RefineByAdjacentPairs(candidates, neighbours, topology_, cells);
  return cells.empty() && solidTag_ != 0 ? FindFacesByRing(candidates, subName.subspan(1)) : cells;
}

// Pair by pair of faces, in the order of the first face's edges.
Tags CellFinder::CollectCommonEdges(const Tags& first, const Tags& second, bool onlyFirst) const {
  const FaceList others(second, topology_);
  Tags edges;
  for (const std::int32_t face : first) {
    for (const std::int32_t other : others.Touching(face)) {
      const auto list = topology_.GetFaceEdges(other);
      const std::set<std::int32_t> otherEdges(list.begin(), list.end());
      for (const std::int32_t edge : topology_.GetFaceEdges(face)) {
        if (!otherEdges.contains(edge)) continue;
        edges.push_back(edge);
        if (onlyFirst) break;
      }
    }
  }
  return edges;
}

// The one in which as many edges end as faces meet. Two cells without a common edge are edges themselves.
Tags CellFinder::FindVertex(const std::vector<Tags>& faces) const {
  if (faces.size() > kMostFaces) return {};
  Tags edges;
  for (const Tags& first : faces) {
    for (const Tags& second : faces) {
      // Compared by address, so two equal lists still form a pair. Each pair is taken in both
      // orders, which can find two edges where the faces share several.
      if (&first == &second) continue;
      for (const std::int32_t edge : CollectCommonEdges(first, second, true)) AddOnce(edges, edge);
    }
  }
  if (edges.empty() && faces.size() == 2) {
    for (const Tags& cells : faces) {
      if (cells.size() == 1 && cells.front() != 0) edges.push_back(cells.front());
    }
  }
  Tags vertices;
  std::map<std::int32_t, std::size_t> counts;
  for (const std::int32_t edge : edges) {
    const auto ends = topology_.GetEnds(edge);
    if (!ends) return {};
    // Three faces that meet pairwise in three edges ending at vertex 7 give it a count of 3, which
    // is enough, while a far end with a count of 1 is not. Of several vertices that qualify, the
    // first met is taken.
    for (const std::int32_t vertex : *ends) ++counts[vertices.emplace_back(vertex)];
  }
  const auto found =
      std::ranges::find_if(vertices, [&](std::int32_t tag) { return counts[tag] >= faces.size(); });
  return found == vertices.end() ? Tags{} : Tags{*found};
}

// Needs at least three tokens, which UsesDirectMatching has made sure of. Longer names give
// results only for the roles S and V.
Tags CellFinder::ResolveDirect(Tokens tokens, bool withVertices) const {
  const auto tagsOf = [&](std::size_t token) { return names_.FindTagsOfName(tokens[token].name); };
  const char role = tokens[kRole].letter;
  if (tokens.size() == kFirstName + 1) return IsLetter(tokens[kRole], "BWS") ? tagsOf(kFirstName) : Tags{};

  // The further names of a face are those of its edges.
  Tags results;
  const Tags faces = role == 'S' ? tagsOf(kFirstName) : Tags{};
  for (std::size_t token = kFirstName + 1; token < tokens.size() && !faces.empty(); ++token) {
    const Tags edges = tagsOf(token);
    if (edges.empty()) continue;
    // The search stops short of the last face, which is taken untested when no earlier one has the
    // edge. With faces 4 and 9, an edge that is not on 4 gives 9. The list must not be empty, as
    // the loop condition ensures.
    const auto face = std::find_if(faces.begin(), faces.end() - 1, [&](std::int32_t candidate) {
      return std::ranges::count(topology_.GetFaceEdges(candidate), edges.front()) > 0;
    });
    if (topology_.IsOfType(*face, record_type::kFace)) AddOnce(results, *face);
  }

  // A vertex: "V", then two edges, each after a letter.
  if (withVertices && tokens.size() > 5 && role == 'V' && IsLetter(tokens[2], "BS") &&
      IsLetter(tokens[4], "BS")) {
    AddCommonVertices(tagsOf(3), tagsOf(5), results);
  }
  return results;
}

void CellFinder::AddCommonVertices(const Tags& first, const Tags& second, Tags& vertices) const {
  const auto isEdge = [&](std::int32_t tag) { return topology_.IsOfType(tag, record_type::kEdge); };
  for (const std::int32_t a : first) {
    for (const std::int32_t b : second) {
      if (!isEdge(a) || !isEdge(b)) continue;
      const auto ends = topology_.GetEnds(a);
      const auto otherEnds = topology_.GetEnds(b);
      // Ends that cannot be read stop the search, but vertices already added stay.
      if (!ends || !otherEnds) return;
      // At most one vertex for each pair: edges with ends 5, 6 and 6, 5 give 5, the first end of a
      // that b shares.
      const auto common = std::ranges::find_first_of(*ends, *otherEnds);
      if (common != ends->end()) vertices.push_back(*common);
    }
  }
}

}  // namespace norvlumo
