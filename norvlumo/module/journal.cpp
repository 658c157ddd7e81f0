#include "norvlumo/api/codes.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/session_state.h"

// A journal tells a document's whole story or none: it opens before the first entity.
int CCatiaV5File::CreateV5LogFile(const char* journalPath) {
  return norvlumo::Guarded(codes::kFailed, [&] {
    CCatiaV5File& document = norvlumo::WorkDocument();
    if (document.IsJournalOn()) return codes::kJournalOnBefore;
    if (!document.entities.IsEmpty()) return codes::kEntitiesCameFirst;
    if (!document.IsPart() && !document.IsProduct() && !document.IsCgr()) return -1;
    return OpenJournal(document, journalPath, nullptr);
  });
}
