/*
 * Saves what it can of faces that make no single shell, as separate sheet bodies.
 * SplitShellIntoBodies works in rounds: it takes the faces at the faulty curves out of the list,
 * gives them geometry of their own, and tries the rest again as one sheet, whose failure feeds the
 * next round. The isolated faces become sheets after the last round, and the current body is
 * restored at the end.
 */
#include "norvlumo/entities/topology/shell_split.h"

#include <algorithm>
#include <string>
#include <unordered_set>

#include "norvlumo/entities/bodies/body.h"
#include "norvlumo/entities/surfaces/surface.h"
#include "norvlumo/entities/topology/edge_curve.h"
#include "norvlumo/entities/topology/pcurves.h"

namespace norvlumo {
namespace {

struct Split {
  std::string label;  // in the names of its sheets
  std::vector<ShellFace> isolated;
};

// Takes the faces that use one of the edge curves out of the list.
std::vector<ShellFace> TakeFacesAt(std::vector<ShellFace>& faces, const std::vector<int>& edgeCurves) {
  // The stable partition moves faces without a faulty curve to the front and keeps the order
  // within both groups. Curves listed twice do no harm in the set.
  const std::unordered_set<int> curves(edgeCurves.begin(), edgeCurves.end());
  const auto isAtFault = [&](const LoopDraft::Use& use) { return curves.contains(use.edgeCurve); };
  const auto taken = std::stable_partition(faces.begin(), faces.end(), [&](const ShellFace& face) {
    return std::ranges::none_of(
        face.draft.loops, [&](const LoopDraft& loop) { return std::ranges::any_of(loop.uses, isAtFault); });
  });
  std::vector<ShellFace> isolated(std::make_move_iterator(taken), std::make_move_iterator(faces.end()));
  faces.erase(taken, faces.end());
  return isolated;
}

// Gives the face geometry of its own, a surface for each loop. Of its attributes it keeps the looks.
void Isolate(CCatV5Part& part, FaceDraft& face) {
  // Read before the loop below replaces the pcurves, since the surface is known through them.
  const int original = Find<PcurveEntity>(part, face.loops.front().uses.front().pcurve)->Surface();
  for (LoopDraft& loop : face.loops) {
    const int surface = Find<SurfaceEntity>(part, original)->Copy();
    for (LoopDraft::Use& use : loop.uses) {
      // The limits must be read while the use still names its old pcurve and edge curve; the new
      // border curve then gets the copied pcurve with these limits.
      const KvWLimit limits = Find<CEdgeCurve>(part, use.edgeCurve)->GetPCurveLimits(use.pcurve);
      use.pcurve = Find<PcurveEntity>(part, use.pcurve)->CopyOnto(surface);
      use.edgeCurve = MakeBorderCurve(part, use.pcurve, limits);
    }
  }
  *face.attributes = {.color = face.attributes->color, .transparency = face.attributes->transparency};
}

// Unlike TryPasses, it tries the second pass after any failure of the first. A body is made just
// for a finished shell; otherwise the caller gets the curves at fault of the second pass.
AssembledShell MakeSheetOf(CCatV5Part& part, std::span<const ShellFace> faces, const std::string& name) {
  AssembledShell shell = AssembleShell(part, faces, ShellKind::kSheet, AssemblyPass::kFirst);
  if (shell.id < 0) shell = AssembleShell(part, faces, ShellKind::kSheet, AssemblyPass::kSecond);
  if (shell.id > 0) std::make_shared<CSheetBody>(part)->Create({&shell.id, 1}, {}, name.c_str());
  return shell;
}

}  // namespace

void SplitShellIntoBodies(CCatV5Part& part, std::vector<ShellFace> faces, AssembledShell failure,
                          bool isSolid, const std::vector<int>& openFaces) {
  ShellBuild& build = *part.shellBuild;
  const int currentBody = part.currentBody;
  // Reads isSolid when called, so labels turn from "Solid1" to "Sheet2" once a seam has cleared
  // it.
  const auto newLabel = [&] { return (isSolid ? "Solid" : "Sheet") + std::to_string(++build.splitCount); };
  if (!openFaces.empty()) build.SetShellErrorDetails(openFaces, false);
  // Open faces alone name no curves, so the remaining faces are first tried as a sheet.
  if (failure.curvesAtFault.empty() && !faces.empty())
    failure = MakeSheetOf(part, faces, "MajorShell_" + newLabel());
  std::vector<Split> splits;
  // Ends when the rest became a sheet, no faces remain, or a failure names no curves.
  while (!failure.curvesAtFault.empty()) {
    // A seam in what is left counts as the fault of a new shell, which is a sheet.
    const bool isFirst = splits.empty() && openFaces.empty();
    if (!isFirst && failure.hasSeam) isSolid = false;
    Split& split = splits.emplace_back(Split{newLabel(), TakeFacesAt(faces, failure.curvesAtFault)});
    std::vector<int> numbers;
    for (ShellFace& face : split.isolated) {
      numbers.push_back(face.draft.number);
      Isolate(part, face.draft);
    }
    // The flag is false in the first round, and in later ones for a seam without open faces;
    // otherwise it is true.
    build.SetShellErrorDetails(numbers, !isFirst && (!failure.hasSeam || !openFaces.empty()));
    failure = faces.empty() ? AssembledShell() : MakeSheetOf(part, faces, "MajorShell_" + split.label);
  }

  int count = 0;
  // Goes from the last split to the first with one running count. If Solid1 has two faces and
  // Solid2 one, the names end in Solid2.1, Solid1.2 and Solid1.3.
  for (auto split = splits.rbegin(); split != splits.rend(); ++split) {
    for (const ShellFace& face : split->isolated) {
      MakeSheetOf(part, {&face, 1}, "IsolatedFace_" + split->label + "." + std::to_string(++count));
    }
  }
  MakeBodyCurrent(part, currentBody);
}

}  // namespace norvlumo
