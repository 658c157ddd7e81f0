#include "norvlumo/api/entities/axis_system.h"

#include "norvlumo/entities/bodies/axis_system.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/handles/handle_frame.h"

int CKvWAxisSystem::CreateEntity(KvWVector origin, KvWVector xAxis, KvWVector yAxis, KvWVector zAxis,
                                 const char* name, bool inBody) {
  return norvlumo::CreateEntity<CAxisSystem>(
      *this, name, {.journalsStoredName = true, .isTraced = false, .keepsFailedEntity = true}, [] {},
      [&](CAxisSystem& entity, const char* stored) {
        return entity.Create(origin, {xAxis, yAxis, zAxis}, stored, inBody);
      },
      [&](const char* stored, int result, CCatiaV5File& document) {
        CLogFile::AxisSystem(origin, xAxis, yAxis, zAxis,
                             result == CAxisSystem::kNotOrthogonal ? name : stored, result, document);
      });
}
