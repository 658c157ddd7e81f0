/*
 * Turns the drafts of a host's faces into one shell, in stages that build on each other.
 * BuildShell takes the drafts out of the pending build, and TryPasses checks them and runs
 * AssembleShell at most twice. Each pass is a fresh ShellAssembly whose steps fill shared tables:
 * fans give vertices, vertices give edges, edges go into loops and loops into faces. Those tables
 * are indexed by the curve numbers of EdgeUses, so the numbers and the order of faces must hold
 * for the whole pass. Where vertices do not work out, the curves at fault go on to
 * SplitShellIntoBodies.
 */
#include "norvlumo/entities/topology/shell_assembly.h"

#include <algorithm>
#include <array>
#include <new>

#include "norvlumo/entities/topology/cells.h"
#include "norvlumo/entities/topology/edge_in_space.h"
#include "norvlumo/entities/topology/loop_checks.h"
#include "norvlumo/entities/topology/pcurves.h"
#include "norvlumo/entities/topology/shell_split.h"
#include "norvlumo/part/geometry/graphic_attributes.h"
#include "norvlumo/session/call.h"

namespace norvlumo {
namespace {

// Each step gives 0, or the code of what failed.
class ShellAssembly {
public:
  ShellAssembly(CCatV5Part& part, std::span<const ShellFace> faces, ShellKind kind, AssemblyPass pass)
      : part_(part), faces_(faces), uses_(faces), shell_{.kind = kind} {
    // hasOnePcurve is filled below in step with curves_, so one curve number serves for both.
    rules_ = {.isSolid = kind != ShellKind::kSheet, .isSecondPass = pass == AssemblyPass::kSecond};
    curves_.reserve(uses_.CurveIds().size());
    for (const int id : uses_.CurveIds()) {
      CEdgeCurve& curve = *Find<CEdgeCurve>(part, id);
      curves_.push_back({.entity = curve, .id = id, .points = curve.points});
      rules_.hasOnePcurve.push_back(curve.Curve().curves.size() == 1);
    }
  }

  AssembledShell Run() {
    using Step = int (ShellAssembly::*)();
    if (HasTooManyCells()) return {codes::kTooManyCells};
    FindFans();
    for (const Step step :
         {&ShellAssembly::MakeVertices, &ShellAssembly::CheckForSeam, &ShellAssembly::MakeEdges,
          &ShellAssembly::CheckLoops, &ShellAssembly::MakeLoops, &ShellAssembly::MakeFaces}) {
      result_.id = (this->*step)();
      if (result_.id < 0) return result_;
    }
    // Reads shell_.faces, so it has to come before the move of shell_ in the next line.
    NoteIds();
    return {Make<CShell>(part_, std::move(shell_))};
  }

private:
  // Sheets name their borders, too.
  bool HasTooManyCells() const {
    if (part_.release >= kFirstWithManyCells) return false;
    std::size_t count = faces_.size();
    // A curve with a single use is a border. A sheet of 10 faces with 4 border curves counts 14, a
    // solid of 10 faces counts 10.
    for (std::uint32_t curve = 0; curve < curves_.size() && !rules_.isSolid; ++curve)
      count += uses_.UsesOf(curve).size() == 1;
    return count > kMostEarlyCells;
  }

  // Takes one place per fan, from its first member, since all its ends meet there.
  // JoinTouchingFans needs places and fans_ under the same indexes and drops the fans it merges,
  // so fan indexes are final only after this.
  void FindFans() {
    fans_ = FindVertexFans(uses_, rules_);
    std::vector<KvWVector> places;
    places.reserve(fans_.size());
    for (const VertexFan& fan : fans_)
      places.push_back(EdgeInSpace(part_, curves_[fan.front().curve].entity).At(fan.front().isEnd));
    JoinTouchingFans(uses_, places, fans_);
  }

  static constexpr std::size_t kNone = SIZE_MAX;
  struct Curve {
    CEdgeCurve& entity;
    int id;
    std::array<int, 2> points;
    // Indexes into fans_; isEnd selects the element, here and in points and vertices.
    std::array<std::size_t, 2> fans = {kNone, kNone};  // at its start and its end
    std::array<int, 2> vertices = {};
    // Stays 0 when the shell has a single fan, as MakeEdges then makes nothing.
    int edge = 0;
  };

  // Between loops of two edges several fans are one vertex: only those that an edge takes make one.
  int MakeVertices() {
    // All fans are handed out before the first vertex is made, because a later fan can still
    // displace an earlier one at a curve's end.
    for (std::size_t fan = 0; fan < fans_.size(); ++fan) TakeFan(fan);
    std::vector<int> points;
    for (std::size_t fan = 0; fan < fans_.size(); ++fan) {
      const auto takesIt = [&](const FanMember& end) { return curves_[end.curve].fans[end.isEnd] == fan; };
      if (std::ranges::none_of(fans_[fan], takesIt)) continue;
      points.clear();
      // Points come from all members, even those whose end went to another fan; the vertex itself
      // is noted below just at the ends that took this one.
      for (const auto [curve, isEnd] : fans_[fan]) points.push_back(curves_[curve].points[isEnd]);
      const int vertex = Make<CVertex>(part_, points);
      if (vertex < 0) return vertex;
      for (const FanMember& end : fans_[fan]) {
        if (takesIt(end)) curves_[end.curve].vertices[end.isEnd] = vertex;
      }
    }
    return 0;
  }

  // Once a curve has both its fans they stay.
  void TakeFan(std::size_t fan) {
    // While one end is still open, a later fan replaces an earlier one at the same end. If fans 0
    // and 1 both hold the start and fan 2 the end, the curve goes from {0, none} to {1, none} to
    // {1, 2}, and fan 3 changes nothing.
    for (const auto [curve, isEnd] : fans_[fan]) {
      std::array<std::size_t, 2>& fans = curves_[curve].fans;
      if (fans[0] == kNone || fans[1] == kNone) fans[isEnd] = fan;
    }
    // A fan that begins and ends with the same curve claims the end named by its last member, even
    // if the curve already has both fans.
    const FanMember& last = fans_[fan].back();
    if (rules_.isSecondPass && fans_[fan].front().curve == last.curve)
      curves_[last.curve].fans[last.isEnd] = fan;
  }

  // Sets hasSeam, which keeps TryPasses from a second pass: the seam follows from the loops alone,
  // so another way of walking the fans would meet it again.
  int CheckForSeam() {
    const std::optional<std::uint32_t> seam = uses_.FindSeamEdge();
    result_.hasSeam = seam.has_value();
    return seam ? FailAt(*seam) : 0;
  }

  // A shell of one vertex gets none, which its loops then refuse.
  int MakeEdges() {
    if (fans_.size() == 1) return 0;
    for (std::uint32_t number = 0; number < curves_.size(); ++number) {
      Curve& curve = curves_[number];
      curve.edge = Make<CEdge>(part_, curve.id, curve.vertices[0], curve.vertices[1]);
      // Just this code is traced to the curves around a vertex, which makes a second pass or a
      // split possible. Other codes end the build as they are.
      if (curve.edge == codes::kNotAVertex) return FailAt(number);
      if (curve.edge < 0) return curve.edge;
    }
    return 0;
  }

  // Each edge shares a vertex with the next, unless a loop runs the wrong way round.
  int CheckLoops() {
    // After() wraps round, so the last use of a loop is compared with its first. Vertices {3, 5}
    // followed by {5, 8} share 5 and pass; {3, 5} followed by {7, 8} fail.
    for (std::uint32_t use = 0; use < uses_.Count(); ++use) {
      const std::array<int, 2>& own = curves_[uses_[use].curve].vertices;
      const std::array<int, 2>& next = curves_[uses_.After(use).curve].vertices;
      if (std::ranges::find_first_of(own, next) == own.end()) return FailAt(uses_[use].curve);
    }
    return 0;
  }

  // Lists the members of the first fan that holds the curve; a curve with both ends there is
  // listed twice. If no fan holds it the list stays empty, and TryPasses has nothing to split by.
  int FailAt(std::uint32_t curve) {
    const auto fan = std::ranges::find_if(fans_, [&](const VertexFan& members) {
      return std::ranges::count(members, curve, &FanMember::curve) > 0;
    });
    if (fan != fans_.end()) {
      for (const FanMember& member : *fan) result_.curvesAtFault.push_back(curves_[member.curve].id);
    }
    return codes::kNotAVertex;
  }

  // Walks faces, loops and uses in the very order in which EdgeUses numbered them, so that
  // position finds the curve of each use. Skipping or reordering a use here would give all later
  // ones the wrong edge.
  int MakeLoops() {
    std::uint32_t position = 0;
    faceRecords_.reserve(faces_.size());
    for (const ShellFace& face : faces_) {
      // The surface is that of the first pcurve, so a face needs at least one loop with one use.
      const int surface = Find<PcurveEntity>(part_, face.draft.loops.front().uses.front().pcurve)->Surface();
      FaceRecord& record = faceRecords_.emplace_back(
          FaceRecord{.surface = static_cast<std::uint32_t>(surface), .orientation = face.draft.orientation});
      for (const LoopDraft& draft : face.draft.loops) {
        LoopRecord loop{record.surface, record.orientation, draft.isOuter};
        loop.uses.reserve(draft.uses.size());
        for (const LoopDraft::Use& use : draft.uses) {
          const Curve& curve = curves_[uses_[position++].curve];
          // The last flag of the use tells whether its direction in the loop and that of the
          // pcurve agree: a forward use on a reversed pcurve gives false, a backward use on a
          // reversed one gives true.
          const bool rises = !curve.entity.IsReversedOn(use.pcurve);
          loop.uses.push_back({static_cast<std::uint32_t>(use.pcurve), static_cast<std::uint32_t>(curve.edge),
                               use.isForward, use.isForward == rises});
        }
        const int id = Make<CLoop>(part_, std::move(loop));
        if (id < 0) return id;
        record.loops.push_back(static_cast<std::uint32_t>(id));
      }
    }
    return 0;
  }

  // Uses up the records that MakeLoops left. Faces and orientations are appended in the order of
  // faces_, and NoteIds relies on that to pair ids with face numbers.
  int MakeFaces() {
    for (std::size_t i = 0; i < faces_.size(); ++i) {
      const int id = Make<CFace>(part_, std::move(faceRecords_[i]), faces_[i].draft.attributes);
      if (id < 0) return id;
      shell_.faces.push_back(static_cast<std::uint32_t>(id));
      shell_.orientations.push_back(faces_[i].orientation);
    }
    return 0;
  }

  void NoteIds() const {
    auto& visual = part_.shellBuild->visual;
    for (std::uint32_t number = 0; number < curves_.size(); ++number) {
      const Curve& curve = curves_[number];
      visual.edgeIds[curve.id] = curve.edge;
      if (!curve.entity.madeAgain.empty()) TakeWhatWasSaidAgain(number);
    }
    for (std::size_t i = 0; i < faces_.size(); ++i)
      visual.faceIds[faces_[i].draft.number] = static_cast<int>(shell_.faces[i]);
  }

  // Curves that were made again for this one are led to the same edge. The pcurves of all its uses
  // are handed over to find them.
  void TakeWhatWasSaidAgain(std::uint32_t number) const {
    const Curve& curve = curves_[number];
    std::vector<int> pcurves;
    for (const std::uint32_t use : uses_.UsesOf(number)) pcurves.push_back(uses_[use].pcurve);
    CEdge& edge = *Find<CEdge>(part_, curve.edge);
    edge.madeAgain = curve.entity.TakeMadeAgain(pcurves);
    for (const int id : edge.madeAgain) {
      part_.shellBuild->visual.edgeIds[id] = curve.edge;
      const auto* again = Find<CEdgeCurve>(part_, id);
      // An id without an edge curve, or one whose curve has an edge already, is still mapped
      // above, but adds no attributes.
      if (again != nullptr && !again->hasEdge) edge.attributes.push_back(again->attributes);
    }
  }

  CCatV5Part& part_;
  std::span<const ShellFace> faces_;
  const EdgeUses uses_;
  FanRules rules_;
  std::vector<Curve> curves_;  // as the uses number them
  std::vector<VertexFan> fans_;
  std::vector<FaceRecord> faceRecords_;
  ShellRecord shell_;
  AssembledShell result_;
};

// A draft serves one shell, once. Nothing when one is missing.
std::vector<ShellFace> TakeDrafts(PendingShell& pending, std::span<const int> numbers,
                                  const bool* orientations) {
  // The orientations run parallel to the numbers and must be at least as many. Extracting removes
  // the draft, so the numbers 4, 4 fail at the second 4 and the result is empty.
  std::vector<ShellFace> faces;
  if (orientations == nullptr) return faces;
  faces.reserve(std::min(numbers.size(), pending.faces.size()));
  for (const int number : numbers) {
    auto draft = pending.faces.extract(number);
    if (draft.empty()) return {};
    faces.push_back({std::move(draft.mapped()), *orientations++});
  }
  return faces;
}

// Seen from the matter all faces of a solid look the same way. Where a host's orientations say otherwise,
// those of the faces hold: each is the opposite of that in the shell.
void LetFacesAgree(std::vector<ShellFace>& faces) {
  // With draft orientations true, true, false and true for all three from the host, the third
  // differs, so all are reset to false, false, true. If none differs, the host's values stay.
  const auto isOpposite = [](const ShellFace& face) { return face.orientation != face.draft.orientation; };
  if (std::ranges::none_of(faces, isOpposite)) return;
  for (ShellFace& face : faces) face.orientation = !face.draft.orientation;
}

// The first pass's result is kept apart in first, so a shell made by the second pass still reports
// kNotAVertex for the first.
BuiltShell TryPasses(CCatV5Part& part, std::vector<ShellFace> faces, ShellKind kind) {
  LeaveOutPoles(part, faces);
  if (const int refusal = CheckLoops(part, faces)) return {refusal, refusal};
  const bool isSolid = kind != ShellKind::kSheet;
  if (isSolid) LetFacesAgree(faces);
  const std::vector<int> openFaces = TakeOpenFaces(part, faces);
  // Starts out as a failure: with clefts, borders of a solid or open faces no pass is tried, and
  // the faces go straight to the split.
  AssembledShell shell{.id = codes::kNotAVertex, .curvesAtFault = FindClefts(part, faces)};
  if (isSolid && openFaces.empty()) {
    const std::vector<int> borders = FindBorders(faces);
    shell.curvesAtFault.insert(shell.curvesAtFault.end(), borders.begin(), borders.end());
  }
  int first = shell.id;
  if (openFaces.empty() && shell.curvesAtFault.empty()) {
    shell = AssembleShell(part, faces, kind, AssemblyPass::kFirst);
    first = shell.id;
    if (shell.id == codes::kNotAVertex && !shell.hasSeam)
      shell = AssembleShell(part, faces, kind, AssemblyPass::kSecond);
    if (shell.id != codes::kNotAVertex) return {shell.id, first};
    // Without a curve at fault there are no faces to set apart, so a split has nothing to start
    // from.
    if (shell.curvesAtFault.empty()) return {-1, first};
  }
  // No rollback takes back the features of its sheets.
  const auto split = [&] {
    // Faces and shell are moved from here, so this can run just once. It gives kNotAVertex even
    // when sheets were made, since the host gets no single shell.
    SplitShellIntoBodies(part, std::move(faces), std::move(shell), isSolid, openFaces);
    return codes::kNotAVertex;
  };
  return {GuardedChange(part, codes::kFailed, split), first};
}

}  // namespace

AssembledShell AssembleShell(CCatV5Part& part, std::span<const ShellFace> faces, ShellKind kind,
                             AssemblyPass pass) {
  // What the pass queues lies behind this index, so a failed pass can be cut off without touching
  // what was queued before.
  const std::size_t firstQueued = part.geometryQueue.size();
  AssembledShell shell = ShellAssembly(part, faces, kind, pass).Run();
  if (shell.id < 0) DiscardQueued(part, firstQueued);
  return shell;
}

BuiltShell BuildShell(CCatV5Part& part, std::span<const int> faces, const bool* orientations,
                      ShellKind kind) {
  // No numbers at all give kNoFaces; a missing draft or null orientations leave drafts empty and
  // give kNotAFace.
  const int refusal = faces.empty() ? codes::kNoFaces : codes::kNotAFace;
  BuiltShell shell{refusal, refusal};
  try {
    std::vector<ShellFace> drafts = TakeDrafts(part.shellBuild->pending, faces, orientations);
    if (!drafts.empty()) shell = TryPasses(part, std::move(drafts), kind);
  } catch (const std::exception& failure) {
    shell = {codes::kFailed, codes::kFailed};
    // Nothing of it stays, but a part for which there was no memory lacks it.
    part.isTorn |= dynamic_cast<const std::bad_alloc*>(&failure) != nullptr;
  }
  // Also reached after a split, whose result is negative too.
  if (shell.id < 0) RollbackShellBuild(part);
  return shell;
}

}  // namespace norvlumo
