// The tessellations of hosts, where they enter: checked, and turned into what a document keeps.
#pragma once

#include <span>

#include "norvlumo/api/values/tessellation.h"
#include "norvlumo/cgr/mesh_cells.h"
#include "norvlumo/session/visual_record.h"

class CCatiaV5File;

namespace norvlumo {

// Each gives 0 when every count has its array and every index its vertex, else -5006. A body needs faces, or
// gives -7001; a sheet may have only edges.
int CheckTessellation(const KvWBodyTess* body, bool needsFaces);
int CheckTessellation(const KvWWireTess* wire);
int CheckMaterial(const KvWCGRMaterial& material);

struct ShownBody {
  bool isSolid = true;
  bool isCloud = false;
  const SolidCells* cells = nullptr;  // of a sheet or solid in a part
};
// By one colour hosts mark a face that has none. Another shows it, until its body gets one.
struct FaceColors {
  KvWColor none;
  KvWColor shown = {0, 0, 0};
};
// Of a tessellation that has been checked. Its arrays go into the document's mesh stream, or a WriteError is
// thrown.
CBodyCGR TakeTessellation(CCatiaV5File& document, const KvWBodyTess& tessellation, const FaceColors& colors,
                          const ShownBody& shown = {});

// With the points of its coordinates.
CgrPolyline PolylineOf(const KvWEdgeTess& edge);
// Ids below 1 are none.
constexpr std::uint32_t CellIdOf(int hostId) { return hostId > 0 ? static_cast<std::uint32_t>(hostId) : 0; }
constexpr KvWColor ColorOf(const unsigned char (&color)[3]) { return {color[0], color[1], color[2]}; }

}  // namespace norvlumo
