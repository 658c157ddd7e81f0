#include "norvlumo/journal/log_file.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/document.h"
#include "norvlumo/session/session_state.h"

static int EnableVisualization(const norvlumo::Call& call) {
  call.Trace("CCatV5Module::EnableVisualization\n");
  call.Return(0);
  call.document.SetVisualization(true);
  if (call.document.IsJournalOn()) CLogFile::CGRVisualizationEnabled(true, 0, call.document);
  return 0;
}

int CCatiaV5File::EnableVisualization() {
  return norvlumo::Guarded(-5603, [] { return ::EnableVisualization({norvlumo::WorkDocument(), true}); });
}
