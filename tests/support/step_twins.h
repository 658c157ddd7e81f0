// The real parts whose solid lies beside them as a STEP file. The index.tsv of their folder names the true
// pairs.
#pragma once

#include <cstdlib>
#include <fstream>
#include <sstream>
#include <string>
#include <vector>

namespace norvlumo::testing {

struct StepTwin {
  std::string part;
  std::string step;
  int solidTag;
};

inline std::vector<StepTwin> StepTwins(const std::string& folder) {
  enum Column { kPath, kKind, kRelease, kContent, kTwin, kSolidTag, kCount };
  std::vector<StepTwin> twins;
  std::ifstream index(folder + "/index.tsv");
  for (std::string line; std::getline(index, line);) {
    std::vector<std::string> columns;
    std::istringstream row(line);
    for (std::string column; std::getline(row, column, '\t');) columns.push_back(column);
    const int tag = columns.size() == kCount ? std::atoi(columns[kSolidTag].c_str()) : 0;
    if (tag != 0) twins.push_back({folder + "/" + columns[kPath], folder + "/" + columns[kTwin], tag});
  }
  return twins;
}

}  // namespace norvlumo::testing
