// How the examples end: what they printed has arrived, and what they could not read is told.
#pragma once

#include <norvlumo/reader.h>

#include <cstdio>
#include <cstdlib>
#include <string>

#include "printable.h"

// False when some of it did not arrive: a full disk may show only here.
inline bool CloseOutput(std::FILE* file) {
  const bool isWritten = std::ferror(file) == 0;
  return std::fclose(file) == 0 && isWritten;
}

// The status of a program that has printed all it has to say.
inline int Finish(int status) {
  if (CloseOutput(stdout)) return status;
  std::fputs("the output cannot be written\n", stderr);
  return EXIT_FAILURE;
}

// Why a document did not open. A whole one of another kind has no failure.
inline std::string FailureOf(const std::string& path, const char* ofOtherKind) {
  const WholeDocument document(path);
  return document.IsWhole() ? ofOtherKind : Printable(document.GetFailure());
}
