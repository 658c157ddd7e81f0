#include "norvlumo/api/entities/axis_system.h"

#include "norvlumo/entities/bodies/axis_system.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/handles/handle_frame.h"

int CKvWAxisSystem::CreateEntity(KvWVector origin, KvWVector xAxis, KvWVector yAxis, KvWVector zAxis,
                                 const char* name, bool inBody) {
  const std::array axes{xAxis, yAxis, zAxis};
  const auto journal = [&](const char* given, int result, CCatiaV5File& document) {
    CLogFile::AxisSystem(origin, xAxis, yAxis, zAxis, given, result, document);
  };
  // These axes are refused whatever the work document is, and leave the handle as it was.
  if (norvlumo::IsOfSession(norvlumo::HandleAccess::Entity(*this)) && !CAxisSystem::AreOrthogonal(axes)) {
    return norvlumo::Guarded(norvlumo::codes::kFailed, [&] {
      CCatiaV5File& document = norvlumo::WorkDocument();
      if (document.IsJournalOn()) journal(name, codes::kNotOrthogonal, document);
      return codes::kNotOrthogonal;
    });
  }
  return norvlumo::CreateEntity<CAxisSystem>(
      *this, name, {.journalsStoredName = true, .isTraced = false, .keepsFailedEntity = true}, [] {},
      [&](CAxisSystem& entity, const char* stored) { return entity.Create(origin, axes, stored, inBody); },
      [&](const char* stored, int result, CCatiaV5File& document) {
        journal(result == codes::kNotOrthogonal ? name : stored, result, document);
      });
}
