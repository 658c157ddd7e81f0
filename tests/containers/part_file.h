// A part with fixed identifiers and the containers of any kind of content, which stay without records.
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "norvlumo/format/release.h"
#include "norvlumo/part/part_document.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {

class PartFile {
public:
  explicit PartFile(Release release, const ContentFlags& content = {}) : part(path, "") {
    part.release = release;
    part.content = content;
    part.documentIdentifier = ContainerIdentifier("F04075B50000052C4163D93100000001");
    part.productContainer = ContainerIdentifier("F04075B50000052C4163D93200000008");
    part.specContainer = ContainerIdentifier("F04075B50000052C4163D9330000028B");
    part.cgrContainer = ContainerIdentifier("F04075B50000052C4163D93E000003B0");
  }

  void Write() {
    part.BeginWrite();
    EXPECT_EQ(part.WriteAndCloseDocument(), 1);
  }

  ScratchDirectory directory;
  std::string path = directory.File("Part1.CATPart");
  CCatV5Part part;
};

}  // namespace norvlumo::testing
