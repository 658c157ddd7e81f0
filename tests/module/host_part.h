// Parts as hosts make them, and what must hold for the file of each.
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <set>
#include <string>

#include "norvlumo/format/release.h"
#include "norvlumo/norvlumo.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/containers/written_file.h"

namespace norvlumo::testing {

// Of a part that begins with a part body, number 1, and a geometrical set, number 2. The path must outlive
// them.
inline KvWPartOpt PartOptions(const std::string& path, Release release) {
  KvWPartOpt options;
  options.filePath = path.c_str();
  options.release = KvWV5Rx(IndexOf(release));
  options.bodyProperties = new KvWBodyProp;
  options.bodyProperties->bodyType = 0;
  return options;
}

inline KvWParameter IntegerParameter(const char* name) {
  KvWParameter parameter;
  parameter.name = CopyText(name);
  parameter.values.integerValues = new int[1]{7};
  parameter.values.valueCount = parameter.currentValue = 1;
  return parameter;
}

inline std::set<std::string> FilesIn(const ScratchDirectory& folder) {
  std::set<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator(folder.Path())) {
    names.insert(file.path().filename().string());
  }
  return names;
}

// Its directory agrees with its streams, and the reader loads all of them.
inline void ExpectSoundPart(const std::string& path) {
  ExpectNumbersToAgree(WrittenFile(path));
  EXPECT_EQ(WholeDocument(path).GetFailure(), "");
}

}  // namespace norvlumo::testing
