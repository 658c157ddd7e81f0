// Which cells of the geometry touch which, by their tags. It is read from the entity table on first use.
#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <span>
#include <vector>

#include "norvlumo/reader/core/base/arena.h"
#include "norvlumo/reader/core/base/tag_index.h"
#include "norvlumo/reader/core/container/container_record.h"

namespace norvlumo {

class CellTopology;

// The faces of one volume or group of skins. Bodies share faces and edges, so what borders on a face depends
// on the body. Lists have an entry for each use of an edge, and are empty for a tag of another body.
class CKvMfBrpBody {
public:
  CKvMfBrpBody(std::int32_t body, CellTopology& topology);

  std::span<const std::int32_t> GetFaces() const { return faces_; }
  std::span<const std::int32_t> GetFaceEdges(std::int32_t face) const;
  std::vector<std::int32_t> GetEdgeFaces(std::int32_t edge) const;

private:
  std::map<std::int32_t, std::span<const std::int32_t>> faceEdges_;
  std::vector<std::int32_t> faces_;
  TagIndex facesByEdge_;
};

class CellTopology {
public:
  explicit CellTopology(const V5ContainerStruct& record) : record_(record) {}

  const V5ContainerStruct& GetRecord() const { return record_; }
  // The entity index; -1 without one.
  std::int32_t FindEntity(std::int32_t tag);
  bool IsOfType(std::int32_t tag, std::int32_t type);
  // Loop by loop. Empty for a tag of anything else, and for the last of too many faces that share loops.
  std::span<const std::int32_t> GetFaceEdges(std::int32_t face);
  // The tags of the children 1 and 2, which for an edge are its vertices.
  std::optional<std::array<std::int32_t, 2>> GetEnds(std::int32_t tag);
  // The entity indexes of a solid's volumes.
  std::vector<std::int32_t> GetVolumes(std::int32_t solidTag);
  // Valid until another one is asked for.
  const CKvMfBrpBody& FindBodyView(std::int32_t entity);

private:
  const V5ContainerStruct& record_;
  std::optional<TagIndex> entitiesByTag_;
  Arena edges_;
  std::deque<std::span<const std::int32_t>> edgeLists_;
  std::vector<std::uint32_t> edgeListOfEntity_;  // counted from 1; 0 before the first question
  // Of the faces asked for. Real ones share few loops, so these are never more than the file has; in a
  // damaged file all faces may have the same.
  std::size_t childrenOfLoops_ = 0;
  std::map<std::int32_t, CKvMfBrpBody> bodies_;
};

}  // namespace norvlumo
