/*
 * Keeps loops and faces as drafts in the pending shell build, and hands attributes to whatever was
 * made last. A loop draft is built from pcurves, a face draft from copies of loop drafts. In the
 * new method pending.lastAttributes steers the attributes: a face draft or an edge curve points it
 * at its own, a loop draft or a point sets it to null, and the attribute calls write through it.
 * So these calls must come before the next element is made.
 */
#include "norvlumo/entities/topology/drafts.h"

#include <algorithm>

#include "norvlumo/annotations/part_annotations.h"
#include "norvlumo/entities/bodies/cell_references.h"
#include "norvlumo/entities/surfaces/surface.h"
#include "norvlumo/entities/topology/cells.h"
#include "norvlumo/entities/topology/pcurves.h"
#include "norvlumo/session/display_ranges.h"

namespace norvlumo {
namespace {

// Whether a loop takes pcurves of neighbouring faces, though its edges have others on one surface. Hosts may
// make a surface for each pcurve. Equal planes are one, but equal round surfaces may have their seams apart.
bool LeavesItsFace(const CCatV5Part& part, std::span<const LoopDraft::Use> uses) {
  // Needs at least one use, and edge curves without a leading curve, so that curves holds pcurves
  // alone. AddLoopDraft sees to both.
  const auto surfaceOf = [&](auto pcurve) { return Find<PcurveEntity>(part, pcurve)->Surface(); };
  const auto pcurvesOf = [&](const LoopDraft::Use& use) -> const std::vector<std::uint32_t>& {
    return Find<CEdgeCurve>(part, use.edgeCurve)->Curve().curves;
  };
  const auto areAllOn = [&](int surface) {
    const SurfaceEntity& first = *Find<SurfaceEntity>(part, surface);
    return std::ranges::all_of(uses, [&](const LoopDraft::Use& use) {
      const int other = surfaceOf(use.pcurve);
      return other == surface || first.IsSamePlane(*Find<SurfaceEntity>(part, other));
    });
  };
  const auto canAllBeOn = [&](int surface) {
    return std::ranges::all_of(uses, [&](const LoopDraft::Use& use) {
      return std::ranges::count(pcurvesOf(use), surface, surfaceOf) > 0;
    });
  };
  // Say two edges both have pcurves on surfaces 1 and 2, and the loop takes the first edge's on 1
  // and the second's on 2. Not all lie on 1, yet all could, so the loop leaves its face. Where the
  // edges have no surface in common, it does not.
  return !areAllOn(surfaceOf(uses.front().pcurve)) &&
         std::ranges::any_of(pcurvesOf(uses.front()), canAllBeOn, surfaceOf);
}

// Where all its pcurves had an edge curve before, loops take those.
void NoteMadeAgain(const CEdgeCurve& curve) {
  const int id = static_cast<int>(curve.GeometryId());
  const auto taken = [&](std::uint32_t pcurve) {
    return Find<CEdgeCurve>(curve.Part(), Find<PcurveEntity>(curve.Part(), pcurve)->edgeCurve);
  };
  const std::vector<std::uint32_t>& pcurves = curve.Curve().curves;
  // Create has entered the curve on each pcurve that was free. If one of them names it, loops
  // reach it that way and nothing need be noted. So this must run after Create.
  if (std::ranges::count(pcurves, &curve, taken) != 0) return;
  for (const std::uint32_t pcurve : pcurves) {
    CEdgeCurve& older = *taken(pcurve);
    // Both pcurves may have the same older curve: curve 30 on pcurves 10 and 11, both held by
    // curve 20, is noted there once. The last entry is enough to look at, as the two turns follow
    // each other.
    const bool isNoted = !older.madeAgain.empty() && older.madeAgain.back() == id;
    if (!isNoted && curve.SharesStretch(older, static_cast<int>(pcurve))) older.madeAgain.push_back(id);
  }
}

}  // namespace

int AddLoopDraft(CCatV5Part& part, std::span<const int> pcurves, const bool* orientations, bool isOuter) {
  if (pcurves.empty() || orientations == nullptr) return -1;
  LoopDraft loop{.isOuter = isOuter};
  loop.uses.reserve(pcurves.size());
  // There must be one orientation for each pcurve, as both are read in step. The build changes
  // only after the last check.
  for (const int id : pcurves) {
    const PcurveEntity* pcurve = Find<PcurveEntity>(part, id);
    if (pcurve == nullptr || pcurve->edgeCurve == 0) return -1;
    if (Find<CEdgeCurve>(part, pcurve->edgeCurve)->HasLeadingCurve()) return -1;
    // A draft finds its edge curve by the pcurve alone, which could mean either stretch here.
    if (pcurve->otherStretch != 0) return codes::kNotAPcurve;
    loop.uses.push_back({id, pcurve->edgeCurve, *orientations++});
  }
  if (LeavesItsFace(part, loop.uses)) return codes::kNotAPcurve;
  ShellBuild& build = *part.shellBuild;
  const int number = build.TakeNumber();
  build.pending.lastAttributes = nullptr;
  build.pending.loops.emplace(number, std::move(loop));
  return number;
}

int AddFaceDraft(CCatV5Part& part, std::span<const int> loops, bool orientation) {
  ShellBuild& build = *part.shellBuild;
  if (loops.empty()) return codes::kNoLoops;
  if (HasRepeats(loops)) return codes::kNotALoop;
  FaceDraft face{.orientation = orientation, .attributes = std::make_shared<CellAttributes>()};
  for (const int number : loops) {
    const auto loop = build.pending.loops.find(number);
    if (loop == build.pending.loops.end()) return codes::kNotALoop;
    // A copy: the loop draft stays in the build, and another face may take it again.
    face.loops.push_back(loop->second);
  }
  const int number = face.number = build.TakeNumber();
  // Must come before the move below, which takes the attributes out of face.
  build.pending.lastAttributes = face.attributes;
  build.pending.faces.emplace(number, std::move(face));
  return number;
}

void NoteEdgeCurve(CEdgeCurve& curve) {
  ShellBuild& build = *curve.Part().shellBuild;
  build.pending.lastAttributes = curve.attributes = std::make_shared<CellAttributes>();
  build.lastElement = static_cast<int>(curve.GeometryId());
  NoteMadeAgain(curve);
}

void NotePointOnEdgeCurve(const CPOEC& point) {
  ShellBuild& build = *point.Part().shellBuild;
  // If the old pointer stayed, a colour set after the point would land on the face or edge curve
  // before it.
  build.pending.lastAttributes = nullptr;
  build.lastElement = static_cast<int>(point.GeometryId());
}

int SetFaceColor(CCatV5Part& part, const KvWColor& color) {
  ShellBuild& build = *part.shellBuild;
  const bool isOldMethod = build.pending.hasVertices;
  CellAttributes* attributes = (isOldMethod ? build.pending.lastFace : build.pending.lastAttributes).get();
  if (!IsColor(color)) return codes::kBadColor;
  if (attributes == nullptr) return isOldMethod ? -1 : codes::kNoFaceMadeLast;
  LinkBrepAccess(part);
  // Red and then blue both give 0, and red stays.
  if (!attributes->color) attributes->color = color;
  return 0;
}

int SetFaceTransparency(CCatV5Part& part, int transparency) {
  ShellBuild& build = *part.shellBuild;
  CellAttributes* attributes = build.pending.lastAttributes.get();
  // Checked before the value, so the old method gives -1 for a bad transparency, too. SetFaceColor
  // judges its colour first.
  if (build.pending.hasVertices) return -1;
  if (!IsTransparency(transparency)) return codes::kBadTransparency;
  if (attributes == nullptr) return codes::kNoFaceMadeLast;
  LinkBrepAccess(part);
  if (!attributes->transparency) attributes->transparency = transparency;
  return 0;
}

int AddFaceEdgeToSelectionSet(CCatV5Part& part, int set, int codeWithoutElement) {
  const PendingShell& pending = part.shellBuild->pending;
  if (pending.hasVertices) return -1;
  // Sets count from 1: with three in the part, 0 and 4 are refused.
  if (!IsInRange(set, 1, part.GetSelectionSetCount())) return codes::kSelectionRefused;
  if (pending.lastAttributes == nullptr) return codeWithoutElement;
  std::vector<int>& sets = pending.lastAttributes->selectionSets;
  if (std::ranges::find(sets, set) != sets.end()) return codes::kSelectionRefused;
  sets.push_back(set);
  return 0;
}

int SetFaceEdgePublication(CCatV5Part& part, const std::string& name, int codeWithoutElement) {
  const PendingShell& pending = part.shellBuild->pending;
  // A published name is refused in either method, with or without an element; a reserved one only
  // once there is an element. ReserveName comes after every check, so that a refused call reserves
  // nothing.
  if (part.IsPublishedName(name)) return codes::kBadPublicationName;
  if (pending.hasVertices) return -1;
  if (pending.lastAttributes == nullptr) return codeWithoutElement;
  if (part.IsReservedName(name)) return codes::kBadPublicationName;
  if (pending.lastAttributes->publication != nullptr) return codes::kPublishedBefore;
  pending.lastAttributes->publication = part.ReserveName(name);
  return 0;
}

int AddFaceEdgeAnnotation(CCatV5Part& part, AnnotationPointer annotation) {
  const ShellBuild& build = *part.shellBuild;
  if (build.pending.hasVertices || IsNull(annotation)) return -1;
  if (const int refusal = CheckAnnotation(annotation, {.takenLabels = &part.datumLabels, .isOnCell = true})) {
    return refusal;
  }
  Annotation copy = CopyAnnotation(annotation);
  // Without an element the annotation has still been checked, but it gets no number here.
  if (CellAttributes* attributes = build.pending.lastAttributes.get()) {
    LinkBrepAccess(part);
    attributes->annotations.push_back({std::move(copy), NumberAnnotation(part, annotation)});
    LogAnnotation(part, annotation, build.lastElement);
  }
  return part.GetAnnotationCount();
}

}  // namespace norvlumo
