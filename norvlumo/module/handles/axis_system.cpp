#include "norvlumo/api/entities/axis_system.h"

#include "norvlumo/entities/bodies/axis_system.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/handles/handle_frame.h"

int CKvWAxisSystem::CreateEntity(KvWVector origin, KvWVector xAxis, KvWVector yAxis, KvWVector zAxis,
                                 const char* name, bool inBody) {
  std::shared_ptr<CCatV5Entity>& held = norvlumo::HandleAccess::Entity(*this);
  const std::shared_ptr<CCatV5Entity> before = held;
  const int id = norvlumo::CreateEntity<CAxisSystem>(
      *this, name, {.journalsStoredName = true, .isTraced = false, .keepsFailedEntity = true}, [] {},
      [&](CAxisSystem& entity, const char* stored) {
        return entity.Create(origin, {xAxis, yAxis, zAxis}, stored, inBody);
      },
      [&](const char* stored, int result, CCatiaV5File& document) {
        CLogFile::AxisSystem(origin, xAxis, yAxis, zAxis,
                             result == CAxisSystem::kNotOrthogonal ? name : stored, result, document);
      });
  // Axes that are refused leave the handle with the entity that it had.
  if (id == CAxisSystem::kNotOrthogonal) held = before;
  return id;
}
