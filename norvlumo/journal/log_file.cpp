#include "norvlumo/journal/log_file.h"

#include "norvlumo/session/document.h"

CLogFile::Document::Document(CCatV5Module* module) : file_(dynamic_cast<CCatiaV5File*>(module)) {
  if (file_ != nullptr && !file_->IsJournalOn()) file_ = nullptr;
}

void CLogFile::Document::WriteJournalEntity(std::string_view type, int id, std::string_view first,
                                            std::string_view second) const {
  if (file_ != nullptr) file_->WriteJournalEntity(type, id, first, second);
}
