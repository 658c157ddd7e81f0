#include "norvlumo/api/entities/bodies.h"

#include <algorithm>
#include <array>
#include <limits>

#include "norvlumo/api/entities/clouds.h"
#include "norvlumo/cgr/annotations.h"
#include "norvlumo/entities/bodies/body.h"
#include "norvlumo/entities/bodies/body_visual.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/journal/shape_blocks.h"
#include "norvlumo/module/handles/argument_traces.h"
#include "norvlumo/session/vectors.h"

using norvlumo::BodyEntity;
using norvlumo::HandleAccess;
using norvlumo::HostIds;
using norvlumo::TessellatedKind;
using norvlumo::Trace;

namespace {

KvWVector CornerOf(const double (&corner)[3]) { return {corner[0], corner[1], corner[2]}; }

// Of zeros for none, and for a void one, which starts at the greatest number and ends at the least.
KvWBoundingBox KnownBox(const KvWBoundingBox* box) {
  constexpr double kGreatest = std::numeric_limits<float>::max();
  const auto isVoidAlong = [&](int axis) {
    return box->min[axis] >= kGreatest && box->max[axis] <= -kGreatest;
  };
  const bool isNone = box == nullptr || std::ranges::all_of(std::array{0, 1, 2}, isVoidAlong);
  return isNone ? KvWBoundingBox() : *box;
}

void TraceBox(const KvWBoundingBox* box) {
  Trace(box == nullptr ? "NullBoundingBox\n" : "BoundingBox:\n");
  if (box == nullptr) return;
  for (const double* corner : {box->min, box->max})
    Trace("\t%14.8f %14.8f %14.8f\n", corner[0], corner[1], corner[2]);
}

// The old method ends with every call for a body, whatever comes of it.
void EndOldMethod(const BodyEntity& body) {
  static_cast<CCatV5Part*>(body.Document())->shellBuild->pending.hasVertices = false;
}

// With the box as the record has it, in single precision.
void JournalSheet(CCatiaV5File& document, std::span<const int> shells, const KvWBoundingBox& box,
                  const char* name, int id) {
  const auto rounded = [](const double(&corner)[3]) {
    const auto [x, y, z] = norvlumo::ToFloats(CornerOf(corner));
    return KvWVector{x, y, z};
  };
  const KvWVector minimum = rounded(box.min), maximum = rounded(box.max);
  norvlumo::EntryText text;
  text.Element("nShls", static_cast<int>(shells.size()))
      .Element("Shl", norvlumo::List(std::ssize(shells), shells.data()));
  AddBoundingBox(text, !norvlumo::IsZero(minimum) || !norvlumo::IsZero(maximum), minimum, maximum);
  document.WriteJournalEntity("CKvWSheetBody", id, norvlumo::NameElement(name), text);
}

// Before V5R14 the edges of solids cannot be told by indices alone.
bool NeedsEdgeCoordinates(const CCatiaV5File& document, const KvWBodyTess* tessellation) {
  if (document.cgrRelease >= norvlumo::kFirstNewCgrLayout || tessellation == nullptr) return false;
  return std::ranges::any_of(
      norvlumo::HostItems(tessellation->EdgeData, tessellation->nEdges), [](const KvWEdgeTess& edge) {
        return edge.IsIndicesType && edge.PointIndices != nullptr && edge.Coord == nullptr;
      });
}

int SetVisualDataOfBody(CKvWEntity& handle, TessellatedKind kind, const KvWBodyTess* tessellation) {
  const bool isSolid = kind != TessellatedKind::kSheet;  // clouds count as solids
  const std::shared_ptr<CCatV5Entity>& entity = HandleAccess::Entity(handle);
  return norvlumo::OnDocumentOf(entity, [&](CCatiaV5File& document) {
    int result = norvlumo::CheckForVisualData(document);
    const bool isTraced = result != codes::kNotWithCollections;
    if (!isTraced && kind == TessellatedKind::kCloud) return result;  // nor journalled
    if (result == 0 && isSolid && NeedsEdgeCoordinates(document, tessellation))
      return codes::kEdgesWithoutCoordinates;
    if (result == 0) {
      const auto* feature = dynamic_cast<const norvlumo::FeatureEntity*>(entity.get());
      result = norvlumo::TakeVisualData(
          document, [&] { return SetBodyVisualData(document, feature, kind, tessellation); });
    }
    if (isTraced)
      Trace("%s::SetVisualData\nReturn: %d\n", isSolid ? "CKvWSolidBody" : "CKvWSheetBody", result);
    if (document.IsJournalOn()) CLogFile::BodyVisualData(tessellation, result, document);
    return result;
  });
}

// An annotation or its plane. A null label leaves no trace.
template <typename Value>
int AddCgrValue(const std::shared_ptr<CCatV5Entity>& entity, const Value* value, const char* label,
                int (*add)(CCatiaV5File&, const Value*),
                void (*journal)(const Value*, int, CLogFile::Document)) {
  return norvlumo::OnDocumentOf(entity, [&](CCatiaV5File& document) {
    const int result = entity != nullptr || document.IsCgr() ? add(document, value) : -1;
    if (label != nullptr) Trace("CKvWSolidBody::%s\nReturn: %d\n", label, result);
    if (document.IsJournalOn()) journal(value, result, document);
    return result;
  });
}

}  // namespace

int CKvWSheetBody::CreateEntity(int shellCount, const int* shells, const KvWBoundingBox* box,
                                const char* name) {
  return norvlumo::CreateEntity<CSheetBody>(
      *this, name, {.journalsStoredName = true},
      [&] {
        Trace("CKvWSheetBody::CreateEntity\n");
        norvlumo::TraceIds("NumberOfShells", shellCount, shells);
        TraceBox(box);
      },
      [&](CSheetBody& sheet, const char* stored) {
        EndOldMethod(sheet);
        return sheet.Create(HostIds(shellCount, shells), KnownBox(box), stored);
      },
      [&](const char* journalled, int result, CCatiaV5File& document) {
        if (result > 0)
          JournalSheet(document, HostIds(shellCount, shells), KnownBox(box), journalled, result);
      });
}

int CKvWSolidBody::CreateEntity(int lumpCount, const int* lumps, const KvWBoundingBox* box, const char* name,
                                bool volume) {
  return norvlumo::CreateEntity<CSolidBody>(
      *this, name, {.tracesFailure = false},
      [&] {
        Trace("CKvWSolidBody::CreateEntity\n");
        norvlumo::TraceIds("NumberOfLumps", lumpCount, lumps);
        TraceBox(box);
      },
      [&](CSolidBody& solid, const char* stored) {
        EndOldMethod(solid);
        return solid.Create(HostIds(lumpCount, lumps), KnownBox(box), stored, volume);
      },
      [&](const char* journalled, int result, CCatiaV5File& document) {
        if (!document.IsPart()) return;
        CLogFile::Body(lumpCount, lumps, CornerOf(KnownBox(box).min), CornerOf(KnownBox(box).max), journalled,
                       result, document);
      });
}

int CKvWSheetBody::SetVisualData(KvWBodyTess* tessellation) {
  return SetVisualDataOfBody(*this, TessellatedKind::kSheet, tessellation);
}
int CKvWSolidBody::SetVisualData(KvWBodyTess* tessellation) {
  return SetVisualDataOfBody(*this, TessellatedKind::kSolid, tessellation);
}

int CKvWCloudMesh::SetVisualData(KvWBodyTess* tessellation) {
  return SetVisualDataOfBody(*this, TessellatedKind::kCloud, tessellation);
}

int CKvWCloudGeomBody::SetVisualData(KvWBodyTess* tessellation) {
  return SetVisualDataOfBody(*this, TessellatedKind::kCloud, tessellation);
}

int CKvWSolidBody::SetCGRAnnotation(KvWCGRAnnotation* annotation) {
  return AddCgrValue<KvWCGRAnnotation>(HandleAccess::Entity(*this), annotation, "SetCGRAnnotation",
                                       norvlumo::SetCGRAnnotation, CLogFile::CGRAnnotation);
}

int CKvWSolidBody::CreateCGRAnnotViewPlane(KvWCGRViewPlane* plane) {
  const std::shared_ptr<CCatV5Entity>& entity = HandleAccess::Entity(*this);
  return AddCgrValue<KvWCGRViewPlane>(entity, plane,
                                      norvlumo::IsBound(entity) ? nullptr : "CreateCGRAnnotViewPlane",
                                      norvlumo::CreateCGRAnnotViewPlane, CLogFile::CGRAnnotViewPlane);
}
