#include "norvlumo/session/session_log.h"

#include "norvlumo/platform/plain_print.h"
#include "norvlumo/session/session_state.h"

std::FILE* GetSessionLogFile() { return g_pSessionLog; }

namespace norvlumo {

void Trace(const char* format, ...) {
  std::va_list arguments;
  va_start(arguments, format);
  TraceArguments(format, arguments);
  va_end(arguments);
}

void TraceArguments(const char* format, std::va_list arguments) {
  if (std::FILE* log = GetSessionLogFile()) platform::PrintPlain(log, format, arguments);
}

}  // namespace norvlumo
