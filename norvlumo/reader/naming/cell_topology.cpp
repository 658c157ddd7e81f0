/*
 * Answers questions about which cells touch which by going from a tag through a sorted index to an
 * entity, collecting grandchildren of a wanted type there, and turning these back into tags. A
 * body view builds on this: it asks the topology for the edges of each of its faces and indexes
 * them the other way round, from edge to face. Index, edge lists and views are made on first
 * request and then kept, so the record has to outlive the topology and must not change after the
 * first question.
 */
#include "norvlumo/reader/naming/cell_topology.h"

#include <set>

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/records/record_types.h"

namespace norvlumo {
namespace {

// The children of a type of all its children of another, each of these taken once.
std::vector<std::int32_t> Grandchildren(std::int32_t entity, std::int32_t childType, std::int32_t type,
                                        const V5ContainerStruct& record) {
  // Only the children are made unique. An entity below two different children, or twice below one,
  // is found twice, so an edge that a loop uses twice counts twice.
  std::vector<std::int32_t> found;
  std::set<std::int32_t> children;
  for (const std::int32_t child : GetEntityChildren(entity, record)) {
    if (GetEntityTypeCode(child, record) != childType || !children.insert(child).second) continue;
    for (const std::int32_t below : GetEntityChildren(child, record)) {
      if (GetEntityTypeCode(below, record) == type) found.push_back(below);
    }
  }
  return found;
}

std::vector<std::int32_t> TagsOf(std::vector<std::int32_t> entities, const V5ContainerStruct& record) {
  for (std::int32_t& entity : entities) entity = GetEntityTag(entity, record);
  return entities;
}

}  // namespace

CKvMfBrpBody::CKvMfBrpBody(std::int32_t body, CellTopology& topology)
    : faces_(TagsOf(Grandchildren(body, record_type::kShell, record_type::kFace, topology.GetRecord()),
                    topology.GetRecord())) {
  for (std::size_t position = 0; position < faces_.size(); ++position) {
    const auto edges = topology.GetFaceEdges(faces_[position]);
    // A face that two shells share is in the list twice, but only its first position gets edges.
    // Otherwise GetEdgeFaces would report more uses of an edge than there are.
    if (!faceEdges_.emplace(faces_[position], edges).second) continue;
    for (const std::int32_t edge : edges) facesByEdge_.Add(edge, position);
  }
  // Lookups by edge need the sorted index, so this has to follow the last Add.
  facesByEdge_.Sort();
}

std::span<const std::int32_t> CKvMfBrpBody::GetFaceEdges(std::int32_t face) const {
  const auto found = faceEdges_.find(face);
  return found == faceEdges_.end() ? std::span<const std::int32_t>() : found->second;
}

// If face 7 uses the edge twice and face 9 once, the result has three entries: 7 twice and 9.
std::vector<std::int32_t> CKvMfBrpBody::GetEdgeFaces(std::int32_t edge) const {
  std::vector<std::int32_t> faces;
  for (const auto& entry : facesByEdge_.All(edge)) faces.push_back(faces_[entry.position]);
  return faces;
}

std::int32_t CellTopology::FindEntity(std::int32_t tag) {
  if (!entitiesByTag_) {
    TagIndex index;
    index.Reserve(record_.entities.size());
    for (std::size_t entity = 0; entity < record_.entities.size(); ++entity) {
      index.Add(static_cast<std::int32_t>(record_.entities[entity].tag), entity);
    }
    index.Sort();
    entitiesByTag_ = std::move(index);
  }
  const auto entity = entitiesByTag_->First(tag);
  return entity ? static_cast<std::int32_t>(*entity) : -1;
}

bool CellTopology::IsOfType(std::int32_t tag, std::int32_t type) {
  return GetEntityTypeCode(FindEntity(tag), record_) == type;
}

std::span<const std::int32_t> CellTopology::GetFaceEdges(std::int32_t face) {
  const std::int32_t entity = FindEntity(face);
  if (entity < 0) return {};
  edgeListOfEntity_.resize(record_.entities.size());
  std::uint32_t& list = edgeListOfEntity_[static_cast<std::size_t>(entity)];
  // An empty list is stored as well, so a face without edges, or one refused below, is not worked
  // out again.
  if (list == 0) {
    std::size_t size = 0;
    for (const std::int32_t child : GetEntityChildren(entity, record_)) {
      if (GetEntityTypeCode(child, record_) == record_type::kLoop)
        size += GetEntityChildren(child, record_).size();
    }
    std::vector<std::int32_t> edges;
    // The table's number of children is a budget for all faces together. With 100 children and 90
    // spent, a face whose loops have 15 gets an empty list and spends nothing, while a later one
    // with 10 still fits.
    if (childrenOfLoops_ + size <= record_.children.size()) {
      childrenOfLoops_ += size;
      edges = TagsOf(Grandchildren(entity, record_type::kLoop, record_type::kEdge, record_), record_);
    }
    edgeLists_.push_back(edges_.Keep(edges));
    list = static_cast<std::uint32_t>(edgeLists_.size());
  }
  return edgeLists_[list - 1];
}

std::optional<std::array<std::int32_t, 2>> CellTopology::GetEnds(std::int32_t tag) {
  const auto children = GetEntityChildren(FindEntity(tag), record_);
  if (children.size() < 3) return std::nullopt;
  return std::array{GetEntityTag(children[1], record_), GetEntityTag(children[2], record_)};
}

std::vector<std::int32_t> CellTopology::GetVolumes(std::int32_t solidTag) {
  auto volumes = Grandchildren(FindEntity(solidTag), record_type::kLump, record_type::kVolume, record_);
  // A volume below two lumps is found twice, and unique removes only neighbours that are equal,
  // hence the sorting.
  std::ranges::sort(volumes);
  volumes.erase(std::unique(volumes.begin(), volumes.end()), volumes.end());
  return volumes;
}

const CKvMfBrpBody& CellTopology::FindBodyView(std::int32_t entity) {
  constexpr std::size_t kMostKept = 16;  // in a damaged file all bodies may have the same faces
  // All views go at once, which ends every reference handed out before. A body that is already
  // kept never causes this.
  if (bodies_.size() == kMostKept && !bodies_.contains(entity)) bodies_.clear();
  return bodies_.try_emplace(entity, entity, *this).first->second;
}

}  // namespace norvlumo
