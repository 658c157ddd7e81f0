// Meshes of CGR documents: each face is a patch, flat or domed, of triangles, strips or fans.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "tests/memory/choices.h"
#include "tests/support/host_mesh.h"

namespace norvlumo::memory {

using Point = std::array<float, 3>;
using Triangle = std::array<Point, 3>;

struct SaidPatch {
  std::vector<Triangle> triangles = {};
  bool isFlat = true;
  std::optional<KvWColor> color = {};
  int transparency = 0;
};

struct SaidPolyline {
  std::vector<Point> points = {};
  std::optional<KvWColor> color = {};  // of an edge alone; those of meshes have none
};

struct SaidMesh {
  std::vector<SaidPatch> patches = {};
  std::vector<SaidPolyline> edges = {};
  std::vector<Point> points = {};
  std::optional<KvWCGRMaterial> material = {};
};

// The colour with which a host marks a face that has none.
inline constexpr KvWColor kNoColor{210, 210, 255}, kNoColorInCollection{255, 0, 255};

// Fills the host's arrays as well.
SaidMesh AnyMesh(Choices& choices, const KvWColor& noColor, testing::HostMesh& mesh);
SaidPolyline AnyPolyline(Choices& choices, testing::HostMesh& mesh);
KvWCGRMaterial AnyCgrMaterial(Choices& choices);

void Compare(StoryTeller& story, const std::string& where, const SaidMesh& said, const CKvBodyTess& read);
void Compare(StoryTeller& story, const std::string& where, const std::optional<KvWCGRMaterial>& said,
             const CKvMaterialInheritance* read);

}  // namespace norvlumo::memory
