// Prints the survey of each document as one line of JSON. The status is 0 when none has problems.
#include <cstdio>
#include <cstdlib>
#include <span>

#include "tests/survey/survey.h"

int main(int argumentCount, char** arguments) {
  if (argumentCount < 2) {
    std::fputs("usage: survey PATH...\n", stderr);
    return 2;
  }
  bool areSound = true;
  for (const char* path : std::span(arguments + 1, arguments + argumentCount)) {
    for (const std::string& file : norvlumo::testing::FindDocuments(path)) {
      const norvlumo::testing::Json survey = norvlumo::testing::SurveyDocument(file);
      areSound &= survey["problems"].Elements().empty();
      std::puts(survey.Print().c_str());
      std::fflush(stdout);
    }
  }
  return areSound && std::ferror(stdout) == 0 ? EXIT_SUCCESS : EXIT_FAILURE;
}
