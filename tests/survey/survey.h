// The survey of a document: a host that opens a file with every load option on, asks all that the exported
// interface can be asked, and names what does not add up. The program `survey`, the tests of real documents
// and of damaged files, and the fuzzer all run it.
#pragma once

#include <string>
#include <vector>

#include "tests/survey/json.h"

namespace norvlumo::testing {

// An object with "file", "problems", and a key for each thing that the document has.
Json SurveyDocument(const std::string& path);

// The files with the extension of a V5 document below a folder, in order; any other path stands for itself.
std::vector<std::string> FindDocuments(const std::string& path);

}  // namespace norvlumo::testing
