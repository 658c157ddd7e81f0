#include "norvlumo/api/result_codes.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/session_state.h"

// A journal tells a document's whole story or none: it opens before the first entity.
int CCatiaV5File::CreateV5LogFile(const char* journalPath) {
  constexpr int kEntitiesCameFirst = -5403;
  constexpr int kJournalOnBefore = -5404;
  return norvlumo::Guarded(codes::kFailed, [&] {
    CCatiaV5File& document = norvlumo::WorkDocument();
    if (document.IsJournalOn()) return kJournalOnBefore;
    if (!document.entities.IsEmpty()) return kEntitiesCameFirst;
    if (!document.IsPart() && !document.IsProduct() && !document.IsCgr()) return -1;
    return OpenJournal(document, journalPath, nullptr);
  });
}
