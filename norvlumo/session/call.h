// How an exported operation runs. The module acts on the session's work document and traces its calls; the
// document interfaces act on the document that they hold and trace almost nothing. Each operation is written
// once, for a Call.
#pragma once

#include <cstdarg>
#include <utility>

#include "norvlumo/records/errors.h"
#include "norvlumo/session/session_log.h"

class CCatiaV5File;

namespace norvlumo {

struct Call {
  CCatiaV5File& document;
  bool traced;  // through the module

  void Trace(const char* format, ...) const NORVLUMO_PRINTF(2, 3) {
    std::va_list arguments;
    va_start(arguments, format);
    if (traced) TraceArguments(format, arguments);
    va_end(arguments);
  }
  int Return(int result) const { return traced ? TraceReturn(result) : result; }
};

// Runs the work of an exported operation: an exception becomes the operation's code.
template <typename Work>
int Guarded(int failureCode, Work&& work) noexcept {
  try {
    return std::forward<Work>(work)();
  } catch (...) {
    return failureCode;
  }
}

// The same for work that changes a document. What is left of it after an exception may not fit together, and
// so the close of that document fails. A value beyond a limit of the format only refuses its call.
template <typename Document, typename Work>
int GuardedChange(Document& document, int failureCode, Work&& work) noexcept {
  try {
    return std::forward<Work>(work)();
  } catch (const FormatLimitError&) {
    return failureCode;
  } catch (...) {
    document.isTorn = true;
    return failureCode;
  }
}

}  // namespace norvlumo
