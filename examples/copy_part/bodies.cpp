/*
 * Writes solids and sheets from the bottom up: surfaces, the curves on them, edges, loops, faces
 * and shells, and for a solid also volumes and lumps. Each shell has a ShellCopier of its own,
 * which first gathers the uses of every edge from all faces, so that neighbours come to share one
 * edge. Edges must be written before faces, since CopyFace looks up the curve ids that CopyEdge
 * has left in curves_.
 */
#include "bodies.h"

#include <algorithm>
#include <map>
#include <optional>

#include "geometry.h"

namespace {

int SizeOf(const auto& list) { return static_cast<int>(list.size()); }

// The writer takes arrays of bool, which a vector is not.
std::unique_ptr<bool[]> Flags(const auto& elements, auto flagOf) {
  auto flags = std::make_unique<bool[]>(elements.size());
  std::ranges::transform(elements, flags.get(), flagOf);
  return flags;
}

struct Look {
  explicit Look(const CKvEntity& entity) {
    entity.GetColor(color, isColored);
    entity.GetTransparency(transparency);
  }

  KvRgb color;
  bool isColored = false;
  std::int32_t transparency = 0;
};

// Good for one Copy: the maps are not emptied, so a second shell would write the edges of the
// first again. They point into the shell, which must stay unchanged meanwhile.
class ShellCopier {
public:
  int Copy(const Shell& shell, bool isSolid, bool isCavity) {
    for (const Face& face : shell) {
      const Side side{&face, CopySurface(face)};
      for (const Loop& loop : face.loops) {
        // Uses with the same segment id are one edge, sorted by direction: index 1 is forward, 0
        // backward. A closed box has 24 uses, which make 12 edges with one use on each side.
        for (const EdgeUse& use : loop.edges)
          edges_[use.segment->GetId()][use.isForward].push_back({&use, side});
      }
    }
    for (const auto& [edge, uses] : edges_) CopyEdge(uses[true], uses[false]);

    std::vector<int> faces;
    for (const Face& face : shell) faces.push_back(CopyFace(face));
    const auto areInwards = Flags(shell, [](const Face& face) { return !face.facesOutwards; });
    return Check(CKvWShell().CreateEntity(SizeOf(faces), faces.data(), areInwards.get(), isSolid, isCavity),
                 "a shell");
  }

private:
  struct Side {
    const Face* face;
    SurfaceCopy surface;
  };
  using Uses = std::vector<std::pair<const EdgeUse*, Side>>;

  // An edge has two faces at most. Where four meet, there are two edges in one place.
  void CopyEdge(const Uses& forward, const Uses& backward) {
    // The i-th forward use is paired with the i-th backward one. Two of each give two edges of two
    // curves, while a lone use, as at the rim of a sheet, gives an edge of one curve.
    for (std::size_t i = 0; i < std::max(forward.size(), backward.size()); ++i) {
      std::vector<int> ids;
      KvWLimit ends[2];
      for (const Uses* uses : {&forward, &backward}) {
        if (i >= uses->size()) continue;
        const auto& [use, side] = (*uses)[i];
        const CurveCopy copy = CopyCurve(*use, *side.face, side.surface);
        // The size of ids is the index of this curve, 0 or 1, so the ends must be stored before
        // the id is added.
        ends[ids.size()] = copy.ends;
        ids.push_back(curves_[use] = copy.id);
      }
      const int edge =
          Check(CKvWEdgeCurve().CreateEntity(SizeOf(ids), ids.data(), ends[0], ends[1], 0, 0), "an edge");
      for (const int end : {0, 1})
        Check(CKvWPOEC().CreateEntity(edge, KvWParamType(end)), "the end of an edge");
    }
  }

  int CopyFace(const Face& face) {
    std::vector<int> loops;
    for (const Loop& loop : face.loops) {
      std::vector<int> curves;
      // Throws for a use whose curve CopyEdge has not written.
      for (const EdgeUse& use : loop.edges) curves.push_back(curves_.at(&use));
      const auto areForward = Flags(loop.edges, [](const EdgeUse& use) { return use.isForward; });
      const bool isOuter = !loop.entity->IsSecondSignNegative();
      loops.push_back(
          Check(CKvWLoop().CreateEntity(SizeOf(curves), curves.data(), isOuter, areForward.get()), "a loop"));
    }
    CKvWFace copy;
    const int id = Check(copy.CreateEntity(SizeOf(loops), loops.data(), face.facesOutwards), "a face");
    const Look own(*face.entity);
    // Only what differs from the body is set. A red face in a red body gets no colour of its own,
    // but an uncoloured face in a red body is given V5's colour explicitly, or it would turn red
    // too.
    if (!ofBody_) ofBody_.emplace(face.entity->GetRootOwner());
    // A face without a colour has V5's own, also in a body with another.
    if ((own.isColored || ofBody_->isColored) && own.color != ofBody_->color)
      copy.SetColor({own.color.red, own.color.green, own.color.blue});
    if (own.transparency != ofBody_->transparency) copy.SetTransparency(own.transparency);
    return id;
  }

  std::map<std::int32_t, std::array<Uses, 2>> edges_;
  std::map<const EdgeUse*, int> curves_;
  std::optional<Look> ofBody_;  // asked once, for it may have to ask all faces
};

}  // namespace

std::unique_ptr<norvlumo::BodyHandle> CopySolid(const BodyFaces& solid, const char* name, bool isVolume) {
  std::vector<int> lumps;
  for (const auto& volume : solid.Volumes()) {
    std::vector<int> shells;
    // The flag is worked out before the shell is added, so it is false for the first, the outer
    // shell, and true for the cavities after it.
    for (const Shell& shell : volume) shells.push_back(ShellCopier().Copy(shell, true, !shells.empty()));
    const int id = Check(CKvWVolume().CreateEntity(SizeOf(shells), shells.data()), "a volume");
    lumps.push_back(Check(CKvWLump().CreateEntity(id), "a lump"));
  }
  auto copy = std::make_unique<CKvWSolidBody>();
  Check(copy->CreateEntity(SizeOf(lumps), lumps.data(), nullptr, name, isVolume), "a solid");
  return copy;
}

std::unique_ptr<norvlumo::BodyHandle> CopySheet(const BodyFaces& sheet, const char* name) {
  std::vector<int> shells;
  for (const auto& volume : sheet.Volumes()) {
    for (const Shell& shell : volume) shells.push_back(ShellCopier().Copy(shell, false, false));
  }
  auto copy = std::make_unique<CKvWSheetBody>();
  Check(copy->CreateEntity(SizeOf(shells), shells.data(), nullptr, name), "a sheet");
  return copy;
}
