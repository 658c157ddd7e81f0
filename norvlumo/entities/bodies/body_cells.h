// The faces and edges of a sheet or solid, and what their attributes become in the part. Features name them
// by labels: faces are numbered from 1 through all shells, in the order of their creation; the only face of a
// sheet has no label. The borders of a sheet go on from there, ordered by their faces. All other edges are
// named by the two faces that meet in them.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "norvlumo/part/geometry/graphic_attributes.h"
#include "norvlumo/part/geometry/shell_build.h"

class CCatV5Part;

namespace norvlumo {

struct BodyCells {
  struct Face {
    std::uint32_t id, label;
    std::shared_ptr<CellAttributes> attributes;
    bool isHeld = false;  // see AttributeCell
  };
  struct Edge {
    std::uint32_t id, label;             // 0 for an edge without one
    std::array<std::uint32_t, 2> faces;  // the numbers of the first two; of a face that has it twice, both
    std::vector<std::shared_ptr<CellAttributes>> attributes;
  };

  bool isSolid = false;
  std::vector<Face> faces = {};
  std::vector<Edge> edges = {};

  static BodyCells OfShells(const CCatV5Part& part, std::span<const std::uint32_t> shells, bool isSolid);

  // Whether a sheet has the edge in one face alone.
  bool IsBorder(const Edge& edge) const { return !isSolid && edge.faces[1] <= edge.faces[0]; }
  // The faces, and after each its borders.
  std::vector<AttributeCell> Named() const;
  // Some cell gets a feature, which the body's feature must list.
  bool NeedFeatures(Release release) const;
  // Fills selection sets and publications, and appends the features of cells after that of their body.
  void AddTopologyGroups(CCatV5Part& part, int body);
  // Leaves to other bodies of these faces how they look, which the part's tessellation keeps, too. All else
  // goes to one body. A volume takes nothing, but until another body does the names are free.
  void LeaveAttributes(CCatV5Part& part, bool isVolume) const;
  // The last of those groups.
  void AddAnnotations(CCatV5Part& part, int body) const;
};

}  // namespace norvlumo
