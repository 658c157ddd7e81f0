/*
 * Builds the cells of a body's boundary from the vertex up to the lump, each from ids that were
 * made before it. Each Create checks these ids with Find, keeps them and queues the cell, and
 * AppendRecords turns what was kept into records under the cell's id. Making a vertex, an edge or
 * a loop also tells the curves below that they are needed, so that those a shell left out are
 * written after all. Faces and shells leave marks in the part's pending shell build as well.
 */
#include "norvlumo/entities/topology/cells.h"

#include "norvlumo/entities/bodies/body_cells.h"
#include "norvlumo/entities/surfaces/surface.h"
#include "norvlumo/entities/topology/edge_curve.h"
#include "norvlumo/entities/topology/pcurves.h"

using norvlumo::AreAll;
using norvlumo::AreAllOnce;
using norvlumo::Find;
using norvlumo::GeometryRecords;
using norvlumo::SurfaceEntity;

int CVertex::Create(std::span<const int> points) {
  if (points.size() < 2) return codes::kTooFewPoints;
  if (!AreAll<CPOEC>(Part(), points)) return codes::kNotAPointOnEdgeCurve;
  // Waits until all points have passed, so that a refused call has noted no need.
  for (const int point : points) Find<CPOEC>(Part(), point)->NoteNeed();
  points_.assign(points.begin(), points.end());
  return Queue(2, 1);  // after the record of its points
}

void CVertex::AppendRecords(GeometryRecords& records) const {
  // The points have a record of their own, one number below the vertex: vertex 12 has them in
  // record 11. Create must queue both numbers together for this.
  AppendPointsOfVertex(records, geometryId_ - 1, points_);
  AppendVertex(records, geometryId_, geometryId_ - 1);
}

int CEdge::Create(int edgeCurve, int startVertex, int endVertex) {
  CEdgeCurve* curve = Find<CEdgeCurve>(Part(), edgeCurve);
  if (curve == nullptr) return codes::kNotAnEdgeCurve;
  if (!AreAll<CVertex>(Part(), std::array{startVertex, endVertex})) return codes::kNotAVertex;
  // An end that has no point yet holds 0.
  const auto [start, end] = curve->points;
  if (start == 0 || end == 0) return codes::kNotAPointOnEdgeCurve;

  const auto id = [](int number) { return static_cast<std::uint32_t>(number); };
  // The reversal is kept because the curve is written with rising limits: 4 to 1 goes out as 1 to
  // 4, and this flag tells that the edge starts at 4.
  record_ = {id(edgeCurve), {id(startVertex), id(endVertex)}, {id(start), id(end)}, curve->IsReversed()};
  curve->hasEdge = true;
  // Shared, not copied: what is said of the edge curve later on reaches the edge, too.
  if (curve->attributes != nullptr) attributes.push_back(curve->attributes);
  curve->NoteNeed();
  return Queue();
}

void CEdge::AppendRecords(GeometryRecords& records) const { AppendEdge(records, geometryId_, record_); }

void CEdge::Discard() { attributes.clear(); }

int CLoop::Create(norvlumo::LoopRecord loop) {
  if (loop.uses.size() < 2) return codes::kTooFewEdges;
  std::vector<const norvlumo::PcurveEntity*> strays;  // each edge sees to those of its own curve
  for (norvlumo::LoopRecord::Use& use : loop.uses) {
    const auto* pcurve = Find<norvlumo::PcurveEntity>(Part(), use.pcurve);
    if (pcurve == nullptr) return codes::kNotAPcurve;
    const CEdge* edge = Find<CEdge>(Part(), use.edge);
    if (edge == nullptr) return codes::kNotAnEdge;
    const CEdgeCurve& curve = *Find<CEdgeCurve>(Part(), edge->Record().curve);
    if (pcurve->edgeCurve != static_cast<int>(curve.GeometryId())) strays.push_back(pcurve);
    // Compares with the curve as it is written, rising. With limits 0 to 1 on the first pcurve and
    // 5 to 2 on the second, only the second falls, so its use gets false.
    use.runsAlong = curve.IsReversedOn(static_cast<int>(use.pcurve)) == curve.IsReversed();
  }
  if (Find<SurfaceEntity>(Part(), loop.surface) == nullptr) return codes::kNotASurface;
  for (const norvlumo::PcurveEntity* pcurve : strays) pcurve->NoteNeed();
  record_ = std::move(loop);
  return Queue();
}

void CLoop::AppendRecords(GeometryRecords& records) const { AppendLoop(records, geometryId_, record_); }

int CFace::Create(norvlumo::FaceRecord face, std::shared_ptr<norvlumo::CellAttributes> ofDraft) {
  CCatV5Part& part = Part();
  if (Find<SurfaceEntity>(part, face.surface) == nullptr) return codes::kNotASurface;
  if (face.loops.empty()) return codes::kNoLoops;
  if (!AreAllOnce<CLoop>(part, face.loops)) return codes::kNotALoop;

  record_ = std::move(face);
  attributes = ofDraft != nullptr ? std::move(ofDraft) : std::make_shared<norvlumo::CellAttributes>();
  // In the old method SetFaceColor colours the face that is noted here.
  part.shellBuild->pending.lastFace = attributes;
  return Queue();
}

void CFace::AppendRecords(GeometryRecords& records) const { AppendFace(records, geometryId_, record_); }

void CFace::Discard() { attributes = nullptr; }

int CShell::Create(norvlumo::ShellRecord shell) {
  CCatV5Part& part = Part();
  if (shell.faces.empty()) return codes::kNoFaces;
  if (!AreAllOnce<CFace>(part, shell.faces)) return codes::kNotAFace;

  record_ = std::move(shell);
  isOfOldMethod_ = part.shellBuild->pending.hasVertices;
  const int id = Queue();
  // Read after Queue, so that whatever Queue adds for the shell lies below the mark.
  part.shellBuild->pending.firstQueued = part.geometryQueue.size();
  return id;
}

void CShell::AppendRecords(GeometryRecords& records) const { AppendShell(records, geometryId_, record_); }

bool CShell::IsOpen() const {
  if (isOfOldMethod_ || record_.kind != norvlumo::ShellKind::kSheet) return false;
  const auto cells = norvlumo::BodyCells::OfShells(Part(), {&geometryId_, 1}, false);
  return std::ranges::any_of(cells.edges, [&](const auto& edge) { return cells.IsBorder(edge); });
}

int CVolume::Create(std::span<const int> shells) {
  if (shells.empty()) return codes::kNoShells;
  const auto isOpen = [&](int shell) { return Find<CShell>(Part(), shell)->IsOpen(); };
  // The order matters: isOpen uses what Find gives without a look, so every id must be known as a
  // shell first.
  if (!AreAllOnce<CShell>(Part(), shells) || std::ranges::any_of(shells, isOpen)) return codes::kNotAShell;
  shells_.assign(shells.begin(), shells.end());
  return Queue();
}

void CVolume::AppendRecords(GeometryRecords& records) const { AppendVolume(records, geometryId_, shells_); }

int CLump::Create(int volume) {
  if (Find<CVolume>(Part(), volume) == nullptr) return codes::kNotAVolume;
  volume_ = volume;
  return Queue();
}

void CLump::AppendRecords(GeometryRecords& records) const {
  AppendLump(records, geometryId_, static_cast<std::uint32_t>(volume_));
}
