/*
 * Hands norvlumo::CreateEntity three callbacks for one point: the first traces it, the second
 * builds the CPoint3D under the name it is passed, and the third journals the point with the
 * result and the document.
 */
#include "norvlumo/api/entities/point.h"

#include "norvlumo/entities/curves/point.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/handles/argument_traces.h"

int CKvWPoint3D::CreateEntity(const KvWVector& point, const char* name) {
  return norvlumo::CreateEntity<CPoint3D>(
      *this, name, {},
      [&] {
        norvlumo::Trace("CKvWPoint3D::CreateEntity\n");
        norvlumo::TraceVector("Point", point);
      },
      [&](CPoint3D& entity, const char* stored) { return entity.Create(point, stored); },
      [&](const char* journalled, int result, CCatiaV5File& document) {
        CLogFile::Point3D(point, journalled, result, document);
      });
}
