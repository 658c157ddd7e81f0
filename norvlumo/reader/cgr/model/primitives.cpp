/*
 * Answers the indexed and optional queries of faces and edges from the lists they hold. The face
 * getters share three helpers that turn a bad index into kNoCgrIndex or an empty list into 0.
 * Persistent names come from the owner, and edge points from the body's vertices.
 */
#include "norvlumo/reader/cgr/model/primitives.h"

#include "norvlumo/reader/cgr/cgr_owner.h"
#include "norvlumo/reader/naming/persistent_id.h"

using norvlumo::ElementAt;

namespace {

// The cast lets one comparison cover both ends: -1 becomes 4294967295, which is never below a
// 32-bit size.
std::uint32_t IndexAt(const norvlumo::PackedIndices& indices, std::int32_t index) {
  const auto position = static_cast<std::uint32_t>(index);
  return position < indices.Size() ? indices[position] : kNoCgrIndex;
}

std::uint32_t SizeAt(const CKvFaceGPInside::Runs& runs, std::int32_t index) {
  const std::uint32_t* size = ElementAt(runs.sizes, index);
  return size == nullptr ? kNoCgrIndex : *size;
}

// Lends the list's own storage, so the pointer lasts only while the list is unchanged. The
// division drops an incomplete triple: 7 floats count as 2.
std::int32_t HandOutTriples(const std::vector<float>& triples, std::int32_t& count,
                            const float*& coordinates) {
  if (triples.empty()) return 0;
  count = static_cast<std::int32_t>(triples.size() / 3);
  coordinates = triples.data();
  return 1;
}

}  // namespace

std::uint32_t CKvFaceGPInside::GetTriangleIndex(std::int32_t index) const {
  return IndexAt(triangles, index);
}
std::uint32_t CKvFaceGPInside::GetStripSize(std::int32_t strip) const { return SizeAt(strips, strip); }
std::uint32_t CKvFaceGPInside::GetStripIndex(std::int32_t index) const {
  return IndexAt(strips.indices, index);
}
std::uint32_t CKvFaceGPInside::GetFanSize(std::int32_t fan) const { return SizeAt(fans, fan); }
std::uint32_t CKvFaceGPInside::GetFanIndex(std::int32_t index) const { return IndexAt(fans.indices, index); }

std::int32_t CKvFaceGPInside::GetLocalVertices(std::int32_t& count, const float*& coordinates) const {
  return HandOutTriples(localVertices, count, coordinates);
}

std::int32_t CKvFaceGPInside::GetLocalNormals(std::int32_t& count, const float*& coordinates) const {
  return HandOutTriples(localNormals, count, coordinates);
}

std::int32_t CKvFaceGPInside::GetPersistentID(std::unique_ptr<CKvPersistentID>& persistentId) const {
  // Cleared first, so that an object from an earlier call can't pass for this face's name.
  persistentId.reset();
  return owner == nullptr ? 0 : owner->GetPersistentID(static_cast<std::uint32_t>(id), persistentId);
}

bool CKvEdgeGPInside::GetPointIndices(const std::uint32_t*& pointIndices) const {
  if (!indices.empty()) pointIndices = indices.data();
  return !indices.empty();
}

std::unique_ptr<CKvPointTess> CKvEdgeGPInside::GetPoint(std::int32_t index) const {
  const std::uint32_t* number = ElementAt(indices, index);
  // A bad index, an edge without a body and a vertex the body lacks all end in null.
  const float* vertex = number && body ? body->GetVertex(static_cast<std::int32_t>(*number)) : nullptr;
  if (vertex == nullptr) return nullptr;
  // The new point copies the position and belongs to the caller. Its attribute keeps the default,
  // not the edge's.
  return std::make_unique<CKvPointGPInside>(CgrVector{vertex[0], vertex[1], vertex[2]});
}
