// The bulk of a mesh: vertices, normals, the indices of faces, the points of edges. It is encoded while the
// host's call lasts, block by block into a temporary stream; mesh_nodes.cpp puts ids and colours around it
// when the document is closed. The decoders are in reader/cgr/grammar.
//
//   kOld         before V5R14; a face has the sizes of strips and of fans before their own indices
//   kGrouped     flags tell what a face holds; all sizes come first
//   kSingleFace  in parts: a face as in kGrouped, its indices as counts, and the vertices after it
//
// An index takes one, two or three bytes, by the number of vertices, the most significant first.
#pragma once

#include <string_view>

#include "norvlumo/api/values/tessellation.h"
#include "norvlumo/cgr/mesh_cells.h"
#include "norvlumo/format/release.h"
#include "norvlumo/session/temporary_stream.h"
#include "norvlumo/session/visual_record.h"

namespace norvlumo {

inline constexpr std::string_view kMeshStreamPrefix = "cgrbody";

// Coordinates for each vertex, 0 for none.
constexpr int TextureDimensionOf(const KvWBodyTess& body) {
  return body.nVertices >= 3 && body.Dimension >= 1 && body.Dimension <= 3 ? body.Dimension : 0;
}

// After the bounds of a face: whether its surface looks the way of its shell.
constexpr std::uint8_t SideOf(bool isReversed) { return isReversed ? 1 : 255; }

// The body has its form, and a face and an edge for each of the cells; it learns where their bytes are.
void EncodeMesh(const KvWBodyTess& tessellation, std::span<const float> normals, const MeshCells& cells,
                Release release, TemporaryStream& stream, CBodyCGR& body);

}  // namespace norvlumo
