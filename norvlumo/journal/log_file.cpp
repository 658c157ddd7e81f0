#include "norvlumo/journal/log_file.h"

#include "norvlumo/api/session.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/session_state.h"

// The session's own object stands for the work document.
CLogFile::Document::Document(CCatV5Module* module)
    : file_(dynamic_cast<CCatiaV5File*>(module == FindSessionDocument(0) ? CCatiaV5Session::m_dsV5Write
                                                                         : module)) {
  if (file_ != nullptr && !file_->IsJournalOn()) file_ = nullptr;
}

void CLogFile::Document::WriteJournalEntity(std::string_view type, int id, std::string_view first,
                                            std::string_view second) const {
  if (file_ != nullptr) file_->WriteJournalEntity(type, id, first, second);
}
