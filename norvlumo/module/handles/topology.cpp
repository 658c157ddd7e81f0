/*
 * Builds the topology of a body, from edge curves and vertices up to volumes and lumps, out of ids
 * that the host passes in. Vertices, edges and the old forms of loop, face and shell go through
 * OnWorkPart, which works on the current work document; the others go through CreateUnnamed with
 * trace, build and journal callbacks. The old way depends on order: creating a vertex sets
 * pending.hasVertices in the part's shellBuild, and the old face and shell calls return -1 while
 * that is false.
 */
#include "norvlumo/api/entities/topology.h"

#include "norvlumo/entities/topology/cells.h"
#include "norvlumo/entities/topology/drafts.h"
#include "norvlumo/entities/topology/shell_assembly.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/handles/argument_traces.h"

using norvlumo::CreateUnnamed;
using norvlumo::HostIds;
using norvlumo::Trace;
using norvlumo::TraceIds;

namespace {

// The calls of the old method act on the work document in both modes, and are not journalled. Document
// interfaces have none.
template <typename Work>
int OnWorkPart(CKvWEntity& handle, const Work& work) noexcept {
  // The outer guard covers fetching the work document, when no part is known yet; the inner
  // GuardedChange covers the work on the part. Both fall back to kFailed.
  return norvlumo::Guarded(codes::kFailed, [&] {
    // A handle that is already bound is refused before the work document is fetched, so nothing in
    // the part is touched.
    if (norvlumo::IsBound(norvlumo::HandleAccess::Entity(handle))) return norvlumo::kNoEntity;
    auto* part = dynamic_cast<CCatV5Part*>(&norvlumo::WorkDocument());
    return part == nullptr ? norvlumo::kNoEntity
                           : norvlumo::GuardedChange(*part, codes::kFailed, [&] { return work(*part); });
  });
}

// The braces hold two iterators, which select the range constructor. Each id is converted on its
// own, and a negative one wraps: -1 becomes 4294967295.
std::vector<std::uint32_t> RecordIds(std::span<const int> ids) { return {ids.begin(), ids.end()}; }

void TraceOriented(const char* countLabel, int count, const int* ids, const bool* orientations,
                   char between) {
  // The count is printed even when an array is null; the pairs need both arrays. Ids {7, 9} with
  // {true, false} and a blank between give "7 1" and "9 0". A count of zero or less prints no
  // pairs.
  Trace("%s: %d\n", countLabel, count);
  for (int i = 0; ids != nullptr && orientations != nullptr && i < count; ++i) {
    Trace("\t%d%c%d\n", ids[i], between, orientations[i]);
  }
}

}  // namespace

int CKvWEdgeCurve::CreateEntity(int pcurveCount, const int* pcurves, const KvWLimit& firstLimits,
                                const KvWLimit& secondLimits, double gap, double tolerance) {
  return CreateUnnamed<CEdgeCurve>(
      *this,
      [&] {
        Trace("CKvWEdgeCurve::CreateEntity\n");
        TraceIds("NumberOfPCurve", pcurveCount, pcurves);
        norvlumo::TracePair("LimitOFCurve1", firstLimits);
        norvlumo::TracePair("LimitOFCurve2", secondLimits);
        norvlumo::TraceReals({{"Gap", gap}, {"LocalTolerance", tolerance}});
      },
      [&](CEdgeCurve& curve) {
        // An edge curve needs at least one pcurve, so a count of 0 ends with -1 before Create is
        // called.
        if (pcurveCount == 0) return -1;
        const int id = curve.Create(HostIds(pcurveCount, pcurves), {firstLimits, secondLimits}, gap);
        // Only a positive id stands for a created curve; a refused one must not be noted. The
        // points on edge curves below follow the same rule.
        if (id > 0) NoteEdgeCurve(curve);
        return id;
      },
      [&](int result, CCatiaV5File& document) {
        CLogFile::EdgeCurve(pcurveCount, pcurves, firstLimits, secondLimits, gap, tolerance, result,
                            document);
      });
}

int CKvWPOEC::CreateEntity(int edgeCurve, KvWParamType end) {
  return CreateUnnamed<CPOEC>(
      *this, [&] { Trace("CKvWPOEC::CreateEntity\nEdgeCurveID: %d\nVertexType: %d\n", edgeCurve, end); },
      [&](CPOEC& point) {
        // The end is reduced to a bool: 0 gives false and any other value gives true.
        const int id = point.Create(edgeCurve, end != 0);
        if (id > 0) NotePointOnEdgeCurve(point);
        return id;
      },
      [&](int result, CCatiaV5File& document) { CLogFile::POEC(edgeCurve, result, document); });
}

int CKvWVertex::CreateEntity(int pointCount, const int* points) {
  // Traced before OnWorkPart, so a call on a bound handle or without a part leaves its arguments
  // in the trace, too.
  Trace("CKvWVertex::CreateEntity\n");
  TraceIds("NumberOfPOECs", pointCount, points);
  return norvlumo::TraceReturn(OnWorkPart(*this, [&](CCatV5Part& part) {
    // Opens the way for the old face and shell calls, which test this flag before they do anything
    // else.
    part.shellBuild->pending.hasVertices = true;
    return norvlumo::Make<CVertex>(part, HostIds(pointCount, points));
  }));
}

int CKvWEdge::CreateEntity(int edgeCurve, int startVertex, int endVertex) {
  return OnWorkPart(*this, [&](CCatV5Part& part) {
    return norvlumo::Make<CEdge>(part, edgeCurve, startVertex, endVertex);
  });
}

// The entities of loops, faces and shells of the new method are never created: they tell the handle's part.

int CKvWLoop::CreateEntity(int pcurveCount, const int* pcurves, bool isOuter, const bool* orientations) {
  return CreateUnnamed<CLoop>(
      *this,
      [&] {
        Trace("CKvWLoop::CreateEntity\n");
        TraceOriented("NumberOfPCurves", pcurveCount, pcurves, orientations, ' ');
        Trace("LoopFlag: %d\n", isOuter);
      },
      [&](CLoop& loop) {
        // HostIds ties the count to the ids, but orientations goes along as a bare pointer. When
        // given, it must hold pcurveCount values, too.
        return norvlumo::AddLoopDraft(loop.Part(), HostIds(pcurveCount, pcurves), orientations, isOuter);
      },
      [&](int result, CCatiaV5File& document) {
        CLogFile::Loop(pcurveCount, pcurves, isOuter, orientations, result, document);
      });
}

int CKvWLoop::CreateEntity(int edgeCount, const int* pcurves, const int* edges, int surface, bool orientation,
                           bool isOuter, const bool* edgeOrientations, const bool* pcurveOrientations) {
  // The four arrays are read with one index, so a single null among them switches off all reading,
  // in the trace as well as in the record.
  const bool hasArrays =
      pcurves != nullptr && edges != nullptr && edgeOrientations != nullptr && pcurveOrientations != nullptr;
  Trace("CKvWLoop::CreateEntity--OldMethod\nNumberOfEdges: %d\n", edgeCount);
  for (int i = 0; hasArrays && i < edgeCount; ++i) {
    Trace("\t%d %d %d %d\n", pcurves[i], edges[i], edgeOrientations[i], pcurveOrientations[i]);
  }
  Trace("SurfaceID: %d\nOrientationOfLoop: %d\nLoopFlag: %d\n", surface, orientation, isOuter);
  return norvlumo::TraceReturn(OnWorkPart(*this, [&](CCatV5Part& part) {
    // Without the arrays, a count of 0 or 1 still goes on with a record that has no uses, and Make
    // decides on it. A count of 2 gives kNotAPcurve.
    if (!hasArrays && edgeCount > 1) return codes::kNotAPcurve;
    norvlumo::LoopRecord loop{static_cast<std::uint32_t>(surface), orientation, isOuter};
    for (int i = 0; hasArrays && i < edgeCount; ++i) {
      loop.uses.push_back({static_cast<std::uint32_t>(pcurves[i]), static_cast<std::uint32_t>(edges[i]),
                           edgeOrientations[i], pcurveOrientations[i]});
    }
    return norvlumo::Make<CLoop>(part, std::move(loop));
  }));
}

int CKvWFace::CreateEntity(int loopCount, const int* loops, bool orientation) {
  return CreateUnnamed<CFace>(
      *this,
      [&] {
        Trace("CKvWFace::CreateEntity\n");
        TraceIds("NumberOfLoops", loopCount, loops);
        Trace("OrientationOfFace: %d\n", orientation);
      },
      [&](CFace& face) {
        return norvlumo::AddFaceDraft(face.Part(), HostIds(loopCount, loops), orientation);
      },
      [&](int result, CCatiaV5File& document) {
        CLogFile::Face(loopCount, loops, orientation, result, document);
      });
}

int CKvWFace::CreateEntity(int surface, int loopCount, const int* loops, bool orientation) {
  Trace("CKvWFace::CreateEntity--OldMethod\nSurfID: %d\n", surface);
  TraceIds("NumberOfLoops", loopCount, loops);
  Trace("OrientationOfFace: %d\n", orientation);
  return norvlumo::TraceReturn(OnWorkPart(*this, [&](CCatV5Part& part) {
    if (!part.shellBuild->pending.hasVertices) return -1;
    const auto face = std::make_shared<CFace>(part);
    // The handle receives the face before Create runs, so it holds the entity whatever code Create
    // returns.
    norvlumo::HandleAccess::Entity(*this) = face;
    return face->Create(
        {static_cast<std::uint32_t>(surface), RecordIds(HostIds(loopCount, loops)), orientation});
  }));
}

int CKvWShell::CreateEntity(int faceCount, const int* faces, const bool* orientations, bool solid,
                            bool cavity) {
  using norvlumo::ShellKind;
  // cavity counts only for solids: with solid false the kind is kSheet even if cavity is true. A
  // solid is kCavity or kOuter.
  const ShellKind kind = !solid ? ShellKind::kSheet : cavity ? ShellKind::kCavity : ShellKind::kOuter;
  // Lives outside the callbacks because build fills it and journal reads it, so build has to run
  // first. Until then both values are kNoEntity.
  norvlumo::BuiltShell built{norvlumo::kNoEntity, norvlumo::kNoEntity};
  return CreateUnnamed<CShell>(
      *this,
      [&] {
        Trace("CKvWShell::CreateEntity\n");
        TraceOriented("NumberOfFaces", faceCount, faces, orientations, '\t');
        Trace("SolidFlag: %d\n", solid);
      },
      [&](CShell& shell) {
        built = BuildShell(shell.Part(), HostIds(faceCount, faces), orientations, kind);
        return built.id;
      },
      [&](int, CCatiaV5File& document) {
        // The host gets built.id, but the entry records firstPassResult, which is why the result
        // passed in stays unnamed.
        CLogFile::Shell(faceCount, faces, orientations, solid, built.firstPassResult, document);
      });
}

int CKvWShell::CreateEntity(int faceCount, const int* faces, const bool* orientations) {
  Trace("CKvWShell::CreateEntityOldMethod\n");
  TraceOriented("NumberOfFaces", faceCount, faces, orientations, '\t');
  return norvlumo::TraceReturn(OnWorkPart(*this, [&](CCatV5Part& part) {
    if (!part.shellBuild->pending.hasVertices) return -1;
    const std::span<const bool> senses = norvlumo::HostItems(orientations, faceCount);
    // When there are no senses, the faces are dropped as well by passing null to HostIds, so the
    // record does not list faces without orientations.
    return norvlumo::Make<CShell>(
        part, norvlumo::ShellRecord{RecordIds(HostIds(faceCount, senses.empty() ? nullptr : faces)),
                                    {senses.begin(), senses.end()}});
  }));
}

int CKvWShell::GetLastErrDetails(KvWShellErrDetails*& details) {
  // Cleared first, so that the host finds null and no old pointer whenever the result is -1.
  details = nullptr;
  std::shared_ptr<CCatV5Entity> entity = norvlumo::HandleAccess::Entity(*this);
  // entity is a copy of the handle's pointer, so clearing it changes only which document is asked
  // and leaves the handle as it was.
  if (norvlumo::IsOfSession(entity)) entity = nullptr;
  return norvlumo::OnDocumentOf(entity, [&](CCatiaV5File& document) {
    // A document that is not a part leaves details null and thus ends in -1, just like a part
    // without error details.
    if (auto* part = dynamic_cast<CCatV5Part*>(&document)) details = part->shellBuild->GetShellErrorDetails();
    return details == nullptr ? -1 : 0;
  });
}

int CKvWVolume::CreateEntity(int shellCount, const int* shells) {
  return CreateUnnamed<CVolume>(
      *this,
      [&] {
        Trace("CKvWVolume::CreateEntity\n");
        TraceIds("NumberOfShells", shellCount, shells);
      },
      [&](CVolume& volume) { return volume.Create(HostIds(shellCount, shells)); },
      [&](int result, CCatiaV5File& document) { CLogFile::Volume(shellCount, shells, result, document); });
}

int CKvWLump::CreateEntity(int volume) {
  return CreateUnnamed<CLump>(
      *this, [&] { Trace("CKvWLump::CreateEntity\nVolumeID: %d\n", volume); },
      [&](CLump& lump) { return lump.Create(volume); },
      [&](int result, CCatiaV5File& document) { CLogFile::Lump(volume, result, document); });
}
