// The session text log: one line naming a call, one an argument, one its result. Written only while it is
// open.
#pragma once

#include <cstdarg>
#include <cstdio>

// The log's file, null while logging is off.
std::FILE* GetSessionLogFile();

namespace norvlumo {

#if defined(__GNUC__)
#define NORVLUMO_PRINTF(text, first) __attribute__((format(printf, text, first)))
#else
#define NORVLUMO_PRINTF(text, first)
#endif

// Writes to the log when it is open. A null text must be passed through OrNull.
void Trace(const char* format, ...) NORVLUMO_PRINTF(1, 2);
void TraceArguments(const char* format, std::va_list arguments) NORVLUMO_PRINTF(1, 0);

inline const char* OrNull(const char* text) { return text == nullptr ? "(null)" : text; }

// Traces the line of a result and hands it on.
inline int TraceReturn(int result) {
  Trace("Return: %d\n", result);
  return result;
}

}  // namespace norvlumo
