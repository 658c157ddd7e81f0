// The survey of a document, as a target for libFuzzer.
#include <cstddef>
#include <cstdint>
#include <string>

#include "tests/support/scratch_directory.h"
#include "tests/survey/survey.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t size) {
  using namespace norvlumo::testing;
  static const ScratchDirectory folder;
  const std::string path = folder.File("Document.CATPart");
  WriteWholeFile(path, {reinterpret_cast<const char*>(bytes), size});
  SurveyDocument(path);
  return 0;
}
