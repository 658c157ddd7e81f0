/*
 * Turns visualization on for the work document and, if its journal is on, notes that there with
 * the result 0.
 */
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/operations.h"
#include "norvlumo/session/document.h"

int norvlumo::EnableVisualization(const Call& call) {
  call.Trace("CCatV5Module::EnableVisualization\n");
  call.Return(0);
  call.document.SetVisualization(true);
  if (call.document.IsJournalOn()) CLogFile::CGRVisualizationEnabled(true, 0, call.document);
  return 0;
}

int CCatiaV5File::EnableVisualization() { return norvlumo::OnWorkDocument(norvlumo::EnableVisualization); }
