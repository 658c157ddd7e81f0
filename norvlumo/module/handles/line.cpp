#include "norvlumo/api/entities/line.h"

#include "norvlumo/entities/curves/line.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/handles/argument_traces.h"

using norvlumo::Trace;
using norvlumo::TraceVector;

int CKvWLine3D::CreateEntity(const KvWVector& start, const KvWVector& end, const char* name) {
  return norvlumo::CreateEntity<CLine3D>(
      *this, name, {.journalsStoredName = true},
      [&] {
        Trace("CKvWLine3D::CreateEntity\n");
        TraceVector("StartPoint", start);
        TraceVector("EndPoint", end);
      },
      [&](CLine3D& entity, const char* stored) { return entity.Create(start, end, stored); },
      [&](const char* journalled, int result, CCatiaV5File& document) {
        CLogFile::Line3D(start, end, journalled, result, document);
      });
}

int CKvWLine3D::CreateEntity(const KvWVector& point, const KvWVector& direction, KvW_InfiniteLineType type,
                             const char* name) {
  return norvlumo::CreateEntity<CLine3D>(
      *this, name, {.journalsStoredName = true},
      [&] {
        Trace("CKvWLine3D::CreateEntity(InfinteLine)\n");
        TraceVector("StartPoint", point);
        TraceVector("Direction", direction);
        Trace("KvW_InfiniteLineType: %d\n", type);
      },
      [&](CLine3D& entity, const char* stored) {
        return entity.CreateInfinite(point, direction, type, stored);
      },
      [&](const char* journalled, int result, CCatiaV5File& document) {
        CLogFile::Line3D(point, direction, journalled, result, document, true, type);
      });
}
