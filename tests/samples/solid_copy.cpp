/*
 * Turns a solid from the reader into nested volumes, shells, faces, loops and edge uses, writes
 * this model out through the writer's entities, and compares two such models. The constructor does
 * the reading and brings the uses of a loop into one common sense, whichever way the surface of
 * the face points. The search for obstacles, the writing and the comparison rely on that order.
 * Writing goes from the inside out, since each entity is made from the ids of those below it. A
 * comparison descends through both models in step and keeps the first mismatch.
 */
#include "tests/samples/solid_copy.h"

#include <algorithm>
#include <cmath>

#include "tests/samples/geometry_copy.h"

namespace norvlumo::testing {
namespace {

// A missing point is near nothing, not even another missing point, so curves that cannot be
// evaluated do not count as alike.
bool AreNear(const std::optional<Coordinates>& a, const std::optional<Coordinates>& b) {
  return a && b &&
         std::hypot((*a)[0] - (*b)[0], (*a)[1] - (*b)[1], (*a)[2] - (*b)[2]) <= ReadSolid::kTolerance;
}

// The writer takes arrays of bool, which a vector is not.
std::unique_ptr<bool[]> Flags(const auto& elements, auto flagOf) {
  auto flags = std::make_unique<bool[]>(elements.size());
  // The algorithm calls flagOf through std::invoke, so a pointer to a member such as
  // &Use::isForward works as well as a lambda.
  std::ranges::transform(elements, flags.get(), flagOf);
  return flags;
}

int SizeOf(const auto& list) { return static_cast<int>(list.size()); }

}  // namespace

// ---- Reading ----

ReadSolid::ReadSolid(const CKvGroup& group) {
  for (auto& member : group.GetMembers()) {
    // Keep moves the handle into owners_, so the entity lives as long as this solid. The cast
    // throws std::bad_cast if a member of the group is not a solid.
    for (auto& body : dynamic_cast<const CKvSolid&>(Keep(member)).GetBodies()) {
      // The reference stays valid because nothing is added to volumes_ until the skins of this
      // body are read.
      Volume& volume = volumes_.emplace_back();
      for (auto& skin : Keep(body).GetSkins()) volume.push_back(ReadShell(Keep(skin)));
    }
  }
}

ReadSolid::Shell ReadSolid::ReadShell(const CKvSkin& skin) {
  Shell shell;
  for (auto& member : skin.GetFaces()) {
    const CKvFace& source = Keep(member);
    Face face{source.CreateSurface(), source.IsReversedInSkin() == 1, {}};
    for (auto& loop : source.GetLoops()) face.loops.push_back(ReadLoop(Keep(loop), face.facesOutwards));
    shell.push_back(std::move(face));
    // Added in the same step as the face, so the n-th tag belongs to the n-th face counted through
    // all shells and volumes.
    faceTags_.push_back(source.GetTag());
  }
  return shell;
}

ReadSolid::Loop ReadSolid::ReadLoop(const CKvLoop& loop, bool facesOutwards) {
  Loop uses;
  for (auto& member : loop.GetSegments()) {
    const CKvCurveSegment& segment = Keep(member);
    // An orientation of 1 is forward on a face that faces outwards and backward on one that does
    // not, because the loop is run the other way there.
    Use use{.edge = segment.GetId(),
            .isForward = (segment.GetOrientation() == 1) == facesOutwards,
            .curveSense = loop.GetEdgeUseCurveSense(segment.GetId(), segment.GetIndex()),
            .vertices = {segment.GetStartVertexId(), segment.GetEndVertexId()},
            .points = {},
            .parameters = {segment.GetStartParameter(), segment.GetEndParameter()},
            .curve = segment.CreateCurve()};
    segment.GetStartPoint(use.points[0]);
    segment.GetEndPoint(use.points[1]);
    // The segment gives its ends in its own sense. For a backward use they are swapped, so that
    // index 0 is where the loop enters the edge: parameters 0 and 5 become 5 and 0.
    if (!use.isForward) {
      std::ranges::reverse(use.vertices);
      std::ranges::reverse(use.points);
      std::ranges::reverse(use.parameters);
    }
    uses.push_back(std::move(use));
  }
  // This turns the order of the uses, while the swap above turned each use in itself. Both are
  // needed for every use to end where the next one begins.
  if (loop.IsReversed() == facesOutwards) std::ranges::reverse(uses);
  return uses;
}

// ---- Obstacles ----

std::string ReadSolid::Obstacle() const {
  for (const Volume& volume : volumes_) {
    for (const Shell& shell : volume) {
      for (const Face& face : shell) {
        if (std::string obstacle = ObstacleOf(face); !obstacle.empty()) return obstacle;
      }
      // Asked only after the surfaces and curves of this shell have passed.
      if (HasFansThatTouch(shell)) return "faces that touch in a vertex or an edge alone";
    }
  }
  return "";
}

std::string ReadSolid::ObstacleOf(const Face& face) {
  const std::int32_t kind = face.surface->GetType();
  if (!WriterHasSurface(kind)) return "a surface of type " + std::to_string(kind);
  for (const Loop& loop : face.loops) {
    for (const Use& use : loop) {
      const std::int32_t type = use.curve->GetType();
      if (!WriterHasEdgeCurve(type)) return "an edge curve of type " + std::to_string(type);
    }
  }
  return "";
}

// The new method finds a vertex by going around it from face to face, and so makes one for each such round.
bool ReadSolid::HasFansThatTouch(const Shell& shell) {
  using EdgeEnd = std::pair<std::int32_t, bool>;
  // Keys are ends of edges: true for the end a forward use arrives at, false for the one it leaves
  // from. If edge 5 is followed by edge 7, both forward, {5, true} leads to {7, false}, which is
  // where the neighbouring face arrives when it runs edge 7 backward.
  std::map<EdgeEnd, EdgeEnd> next;
  std::map<std::int32_t, std::vector<EdgeEnd>> endsAtVertex;
  for (const Face& face : shell) {
    for (const Loop& loop : face.loops) {
      for (std::size_t i = 0; i < loop.size(); ++i) {
        const Use &arriving = loop[i], &leaving = loop[(i + 1) % loop.size()];
        const EdgeEnd end{arriving.edge, arriving.isForward};
        // An end that is already there means that two uses run the same edge in the same sense, so
        // more than two faces meet in it or their senses clash.
        if (!next.emplace(end, EdgeEnd{leaving.edge, !leaving.isForward}).second) return true;
        endsAtVertex[arriving.vertices[1]].push_back(end);
      }
    }
  }
  // Follows the ends around each vertex. Coming back to the first one before all have been visited
  // means that the vertex has several separate rounds: with six ends in two rounds of three, the
  // third step is back at the start.
  return std::ranges::any_of(endsAtVertex, [&](const auto& vertex) {
    const std::vector<EdgeEnd>& ends = vertex.second;
    EdgeEnd end = ends.front();
    for (std::size_t steps = 1; steps < ends.size(); ++steps) {
      if ((end = next[end]) == ends.front()) return true;
    }
    return false;
  });
}

// ---- Writing ----

void ReadSolid::Write(KvWBodyTess* picture) const {
  std::vector<int> lumps;
  for (const Volume& volume : volumes_) {
    std::vector<int> shells;
    // The first shell of a volume is written as its outside and the later ones as cavities.
    for (const Shell& shell : volume) shells.push_back(WriteShell(shell, !shells.empty()));
    const int id = Accepted(CKvWVolume().CreateEntity(SizeOf(shells), shells.data()), "a volume");
    lumps.push_back(Accepted(CKvWLump().CreateEntity(id), "a lump"));
  }
  CKvWSolidBody solid;
  Accepted(solid.CreateEntity(SizeOf(lumps), lumps.data(), nullptr, nullptr, false), "the solid");
  if (picture != nullptr) Accepted(solid.SetVisualData(picture), "its picture");
}

int ReadSolid::WriteShell(const Shell& shell, bool isCavity) {
  // Keyed by the address of the use, which holds because the shell does not change between the two
  // passes.
  std::map<const Use*, int> pcurves;
  std::map<std::int32_t, std::vector<PcurveCopy>> edges;
  for (const Face& face : shell) {
    const SurfaceCopy surface = CopySurface(*face.surface);
    for (const Loop& loop : face.loops) {
      for (const Use& use : loop) {
        // The indices undo the swap made in reading, so the curve gets its limits in its own
        // sense: a backward use that holds 5 and 0 passes 0, then 5.
        const PcurveCopy copy =
            CopyPcurve(dynamic_cast<const CKvEdge&>(*use.curve), use.parameters[!use.isForward],
                       use.parameters[use.isForward], surface);
        pcurves[&use] = copy.id;
        edges[use.edge].push_back(copy);
      }
    }
  }

  for (const auto& [edge, sides] : edges) {
    // An edge curve joins the pcurves of two faces, so all faces must have been visited first. An
    // edge with one side only makes at() throw.
    const int ids[] = {sides.at(0).id, sides.at(1).id};
    const int curve = Accepted(CKvWEdgeCurve().CreateEntity(2, ids, sides[0].limits, sides[1].limits, 0, 0),
                               "an edge curve");
    for (const int end : {0, 1}) Accepted(CKvWPOEC().CreateEntity(curve, KvWParamType(end)), "its point");
  }

  std::vector<int> faces;
  for (const Face& face : shell) {
    std::vector<int> loops;
    for (const Loop& loop : face.loops) {
      std::vector<int> ids;
      for (const Use& use : loop) ids.push_back(pcurves.at(&use));
      // The third argument is true for the first loop of the face alone. The array of flags is a
      // temporary that lasts until the call is over.
      loops.push_back(Accepted(
          CKvWLoop().CreateEntity(SizeOf(ids), ids.data(), loops.empty(), Flags(loop, &Use::isForward).get()),
          "a loop"));
    }
    faces.push_back(
        Accepted(CKvWFace().CreateEntity(SizeOf(loops), loops.data(), face.facesOutwards), "a face"));
  }
  // The flags are the opposite of those given to the faces, in the same order as the face ids.
  return Accepted(
      CKvWShell().CreateEntity(SizeOf(faces), faces.data(),
                               Flags(shell, [](const Face& face) { return !face.facesOutwards; }).get(), true,
                               isCavity),
      "a shell");
}

// ---- Comparing ----

// Goes through an original and its copy side by side, and keeps the first difference.
class ReadSolid::Pairing {
public:
  template <typename Element>
  void Compare(const std::vector<Element>& originals, const std::vector<Element>& copies) {
    // Lists of different sizes are not compared further, as the index would run past the shorter
    // one. A Loop is a vector too, but the plain overload for it is preferred to this template.
    if (!Require(originals.size() == copies.size(), "another number of members")) return;
    for (std::size_t i = 0; i < originals.size(); ++i) Compare(originals[i], copies[i]);
  }

  void Compare(const Face& original, const Face& copy) {
    Require(original.surface->GetType() == copy.surface->GetType(), "another kind of surface");
    Require(original.facesOutwards == copy.facesOutwards, "a face that is turned over");
    Compare(original.loops, copy.loops);
  }

  // The copy may begin at another edge.
  void Compare(const Loop& original, const Loop& copy) {
    if (!Require(original.size() == copy.size(), "a loop with another number of edges")) return;
    // Looks for the use in the copy that matches the first one of the original. If that is number
    // 2 of 4, the original's uses are held against 2, 3, 0 and 1.
    const auto first =
        std::ranges::find_if(copy, [&](const Use& use) { return RunAlike(original.front(), use); });
    if (!Require(first != copy.end(), "a loop that lies elsewhere")) return;
    for (std::size_t i = 0; i < original.size(); ++i) {
      const Use& use = copy[(static_cast<std::size_t>(first - copy.begin()) + i) % copy.size()];
      Require(RunAlike(original[i], use), "an edge that lies elsewhere");
      Require(LengthOf(use) >= LengthOf(original[i]) / 2, "an edge without length");
      Require(original[i].isForward == use.isForward, "an edge with another sense");
      Require(original[i].curveSense == use.curveSense, "a curve with another sense");
      // Ids may differ between the two solids, but each must keep the same partner throughout.
      Require(edges_.Pair(original[i].edge, use.edge), "other edges");
      Require(vertices_.Pair(original[i].vertices[0], use.vertices[0]), "other vertices");
    }
  }

  std::string difference;

private:
  struct OneToOne {
    bool Pair(std::int32_t original, std::int32_t copy) {
      // An existing entry is left as it is by emplace, so each id is held to its first partner.
      // After 3 with 8, the pair 3 with 9 fails in copies and 4 with 8 fails in originals.
      return copies.emplace(original, copy).first->second == copy &&
             originals.emplace(copy, original).first->second == original;
    }
    std::map<std::int32_t, std::int32_t> copies, originals;
  };

  static bool RunAlike(const Use& a, const Use& b) {
    // At the ends of their pieces, conics and their rational copies have the same parameters.
    const auto inner = [](const Use& use) {
      // Two arcs of a circle can share both ends, so a point a quarter of the way along tells them
      // apart.
      return use.curve->PointAt(std::lerp(use.parameters[0], use.parameters[1], 0.25));
    };
    return AreNear(a.points[0], b.points[0]) && AreNear(a.points[1], b.points[1]) &&
           AreNear(inner(a), inner(b));
  }

  // Along a few chords. Short edges lie where their originals do even if nothing is left of them.
  static double LengthOf(const Use& use) {
    constexpr int kChords = 4;
    double length = 0;
    std::optional<Coordinates> last;
    for (int i = 0; i <= kChords; ++i) {
      const auto point = use.curve->PointAt(
          std::lerp(use.parameters[0], use.parameters[1], static_cast<double>(i) / kChords));
      // A curve without a point here counts as having no length, so such a copy fails against an
      // original that has one.
      if (!point) return 0;
      if (last)
        length += std::hypot((*point)[0] - (*last)[0], (*point)[1] - (*last)[1], (*point)[2] - (*last)[2]);
      last = point;
    }
    return length;
  }

  bool Require(bool holds, const char* otherwise) {
    // Later mismatches often follow from the first, so they do not replace it.
    if (!holds && difference.empty()) difference = otherwise;
    return holds;
  }

  OneToOne edges_, vertices_;
};

std::string ReadSolid::DifferenceOf(const ReadSolid& copy) const {
  // One Pairing serves the whole solid, so the partners of edges and vertices hold across faces
  // and shells.
  Pairing pairing;
  pairing.Compare(volumes_, copy.volumes_);
  return pairing.difference;
}

}  // namespace norvlumo::testing
